#include "app/File.h"

#include <algorithm>

#include "app/Crc.h"
#include "app/Log.h"

namespace {

constexpr std::uint64_t Limit32 = 0x7FFFFFFF;

}  // namespace

HRESULT IRFile::GetSize32(std::uint32_t& size) const {
    std::uint64_t whole = 0;
    TRY(GetSize64(whole));
    if (whole > Limit32) {
        return LogFail(E_OUTOFMEMORY);
    }
    size = static_cast<std::uint32_t>(whole);
    return S_OK;
}

HRESULT IRFile::Tell32(std::uint32_t& position) const {
    std::int64_t whole = 0;
    TRY(Tell64(whole));
    if (static_cast<std::uint64_t>(whole) > Limit32) {
        return LogFail(E_OUTOFMEMORY);
    }
    position = static_cast<std::uint32_t>(whole);
    return S_OK;
}

HRESULT IRFile::ReadCrc(void* to, std::size_t count, std::uint16_t& crc) {
    const HRESULT hr = Read(to, count);
    if (Succeeded(hr)) {
        Crc16Update(to, count, &crc);
    }
    return hr;
}

HRESULT IRFile::ReadMd5(void* to, std::size_t count, CMD5& digest) {
    const HRESULT hr = Read(to, count);
    return Failed(hr) || digest.Update(to, count) ? hr : LogFail(E_FAIL);
}

HRESULT IRFile::ReadAll(std::vector<std::byte>& content) {
    content.clear();
    std::uint32_t size = 0;
    TRY(Seek64(0, SeekFrom::Start));
    TRY(GetSize32(size));
    content.resize(size);
    const HRESULT hr = Read(content.data(), size);
    if (Failed(hr)) {
        content.clear();
    }
    return hr;
}

HRESULT IRFile::CalcMd5(Md5Digest& digest) {
    std::uint32_t left = 0;
    TRY(Seek64(0, SeekFrom::Start));
    TRY(GetSize32(left));
    CMD5 md5;
    std::array<std::byte, 0x4000> block;
    while (left > 0) {
        const auto count = std::min<std::uint32_t>(left, block.size());
        TRY(ReadMd5(block.data(), count, md5));
        left -= count;
    }
    digest = md5.GetDigest();
    return S_OK;
}

HRESULT IRWFile::WriteCrc(const void* from, std::size_t count, std::uint16_t& crc) {
    const HRESULT hr = Write(from, count);
    if (Succeeded(hr)) {
        Crc16Update(from, count, &crc);
    }
    return hr;
}

HRESULT IRWFile::WriteMd5(const void* from, std::size_t count, CMD5& digest) {
    const HRESULT hr = Write(from, count);
    return Failed(hr) || digest.Update(from, count) ? hr : LogFail(E_FAIL);
}

HRESULT CRWFile::Open(const Path& path, FileMode mode) {
    const HRESULT hr = m_file.Open(path, mode);
    if (Failed(hr)) {
        LogPrint(Here(), LogType::Error, u"error : hr=0x%08x, file=\"%s\" ", hr, path);
    }
    return hr;
}

HRESULT CRWFile::Attach(const File& source) {
    m_file.Close();
    if (!source.IsOpen()) {
        return LogFail(E_INVALIDARG);
    }
    return LogHr(source.Duplicate(m_file));
}

HRESULT CRWFile::GetSize64(std::uint64_t& size) const {
    return LogHr(m_file.GetSize(size));
}

HRESULT CRWFile::Tell64(std::int64_t& position) const {
    return LogHr(m_file.Tell(position));
}

HRESULT CRWFile::Seek64(std::int64_t distance, SeekFrom from) {
    return LogHr(m_file.Seek(distance, from));
}

HRESULT CRWFile::Read(void* to, std::size_t count) {
    return m_file.Read(to, count);
}

HRESULT CRWFile::Write(const void* from, std::size_t count) {
    return m_file.Write(from, count);
}

HRESULT CPartialFile::Open(const File& source, std::uint32_t size) {
    Close();
    if (!source.IsOpen()) {
        return LogFail(E_INVALIDARG);
    }
    File duplicate;
    TRY(LogHr(source.Duplicate(duplicate)));
    return Open(std::move(duplicate), size);
}

HRESULT CPartialFile::Open(File&& source, std::uint32_t size) {
    Close();
    if (!source.IsOpen()) {
        return LogFail(E_INVALIDARG);
    }
    std::uint64_t whole = 0;
    std::int64_t start = 0;
    TRY(LogHr(source.GetSize(whole)));
    TRY(LogHr(source.Tell(start)));
    if (static_cast<std::uint64_t>(start) + size > whole) {
        return LogFail(E_INVALIDARG);
    }
    m_file = std::move(source);
    m_start = start;
    m_size = size;
    return S_OK;
}

void CPartialFile::Close() {
    m_file.Close();
    m_start = 0;
    m_size = 0;
}

HRESULT CPartialFile::GetSize64(std::uint64_t& size) const {
    if (!m_file.IsOpen()) {
        return LogFail(E_INVALID_HANDLE);
    }
    size = m_size;
    return S_OK;
}

HRESULT CPartialFile::Tell64(std::int64_t& position) const {
    std::int64_t absolute = 0;
    TRY(LogHr(m_file.Tell(absolute)));
    if (absolute < m_start) {
        return LogFail(E_NEGATIVE_SEEK);
    }
    if (absolute - m_start > m_size) {
        return LogFail(E_END_OF_FILE);
    }
    position = absolute - m_start;
    return S_OK;
}

HRESULT CPartialFile::Seek64(std::int64_t distance, SeekFrom from) {
    std::int64_t base = from == SeekFrom::End ? m_size : 0;
    if (from == SeekFrom::Current) {
        std::int64_t absolute = 0;
        TRY(LogHr(m_file.Tell(absolute)));
        base = absolute - m_start;
    }
    if (distance < -base) {
        return LogFail(E_NEGATIVE_SEEK);
    }
    if (distance > m_size - base) {
        return LogFail(E_END_OF_FILE);
    }
    return LogHr(m_file.Seek(m_start + base + distance, SeekFrom::Start));
}

HRESULT CPartialFile::Read(void* to, std::size_t count) {
    std::int64_t position = 0;
    TRY(Tell64(position));
    if (count > m_size - static_cast<std::uint64_t>(position)) {
        return LogFail(E_END_OF_FILE);
    }
    const HRESULT hr = m_file.Read(to, count);
    // The file has shrunk below its window.
    return hr == E_END_OF_FILE ? LogFail(E_FAIL) : Failed(hr) ? LogHr(hr) : hr;
}

HRESULT ReadFileCrc(const File& file, void* to, std::size_t count, std::uint16_t& crc) {
    const HRESULT hr = file.Read(to, count);
    if (Failed(hr)) {
        return LogHr(hr);
    }
    Crc16Update(to, count, &crc);
    return hr;
}

HRESULT WriteFileCrc(const File& file, const void* from, std::size_t count, std::uint16_t& crc) {
    const HRESULT hr = file.Write(from, count);
    if (Failed(hr)) {
        return LogHr(hr);
    }
    Crc16Update(from, count, &crc);
    return hr;
}
