#include "user/pelariaudio/PelariAudioPlayer.h"

#include <algorithm>

#include "app/Log.h"

namespace {

constexpr HRESULT E_LOOP_IN_STATIC = MakeResult(0x80070307);
constexpr std::uint32_t SampleBits = 16;

}  // namespace

HRESULT CPelariAudioPlayer::OpenPath(const Path& path, PelariLoad load) {
    CRWFile file;
    TRY(LogHr(file.Open(path, FileMode::Read)));
    std::uint32_t size = 0;
    TRY(LogHr(file.GetSize32(size)));
    return OpenHandle(file.GetHandle(), size, load);
}

HRESULT CPelariAudioPlayer::OpenFile(CPartialFile& file, PelariLoad load) {
    std::uint32_t size = 0;
    TRY(LogHr(file.GetSize32(size)));
    TRY(LogHr(file.Seek64(0, SeekFrom::Start)));
    return OpenHandle(file.GetHandle(), size, load);
}

HRESULT CPelariAudioPlayer::OpenHandle(const File& file, std::uint32_t size, PelariLoad load) {
    Close();
    if (size == 0) {
        return LogFail(E_INVALIDARG);
    }
    TRY(LogHr(m_file.Open(file, size)));
    const HRESULT hr = OpenStream(load);
    if (Failed(hr)) {
        Close();
    }
    return hr;
}

void CPelariAudioPlayer::Close() {
    Release();
    m_stream.Close();
    m_file.Close();
}

HRESULT CPelariAudioPlayer::OpenStream(PelariLoad load) {
    m_info = {};
    TRY(PelariReadStreamHeader(m_file, m_info));
    if (m_info.HasLoop() && load == PelariLoad::StaticOnly) {
        return LogFail(E_LOOP_IN_STATIC);
    }
    TRY(m_stream.Open(m_file, m_info.payloadStart, m_info.key));
    const SoundFormat format{m_stream.GetChannels(), m_stream.GetRate(), SampleBits};
    m_blockSize = format.BlockSize();
    m_pending = {};
    m_position = 0;
    m_atLoopEnd = false;
    const bool isStatic = load != PelariLoad::Stream && !m_info.HasLoop();
    TRY(Create(format, isStatic, m_stream.GetTotal()));
    if (isStatic) {  // all of it is decoded
        m_stream.Close();
        m_file.Close();
    }
    return S_OK;
}

HRESULT CPelariAudioPlayer::FillBuffer(std::span<std::byte> to, bool loop) {
    bool atLoopStart = false;  // it went back there, and has found no data since
    while (true) {
        const std::size_t count = std::min(to.size(), m_pending.size());
        std::ranges::copy(m_pending.first(count), to.begin());
        m_pending = m_pending.subspan(count);
        to = to.subspan(count);
        if (to.empty()) {
            return S_OK;
        }
        if (m_atLoopEnd) {
            if (atLoopStart || !SeekLoopStart()) {  // the loop points enclose no data
                FillSilence(to);
                return S_FALSE;
            }
            atLoopStart = true;
        }
        TRY(Decode(loop));
        atLoopStart = atLoopStart && m_pending.empty();
        if (m_pending.empty() && !loop) {
            FillSilence(to);
            return S_FALSE;
        }
    }
}

/// The next samples, cut at the loop's end. Without any, a loop goes back to its start.
HRESULT CPelariAudioPlayer::Decode(bool loop) {
    std::size_t got = 0;
    TRY(LogHr(m_stream.Read(m_decoded, got)));
    m_position += got;
    const std::uint64_t loopEnd = std::uint64_t{m_info.loopEnd} * m_blockSize;
    if (loop && loopEnd != 0 && m_position >= loopEnd) {
        got -= static_cast<std::size_t>(std::min<std::uint64_t>(got, m_position - loopEnd));
        m_position = loopEnd;
        m_atLoopEnd = true;
    }
    m_pending = std::span(m_decoded).first(got);
    m_atLoopEnd = m_atLoopEnd || (loop && got == 0);
    return S_OK;
}

/// False for a start that lies behind the data.
bool CPelariAudioPlayer::SeekLoopStart() {
    return m_info.loopStart < m_stream.GetTotal() && Succeeded(SeekSample(m_info.loopStart));
}

HRESULT CPelariAudioPlayer::SeekSample(std::uint32_t sample) {
    m_pending = {};
    m_atLoopEnd = false;
    TRY(LogHr(m_stream.Seek(sample)));
    m_position = std::uint64_t{sample} * m_blockSize;
    return S_OK;
}

std::uint32_t CPelariAudioPlayer::TellSample() const {
    return static_cast<std::uint32_t>((m_position - m_pending.size()) / m_blockSize);
}

HRESULT PelariLoadPackEntry(CPelariAudioPlayer& player, const Path& pack, std::uint32_t entry, PelariLoad load) {
    player.Close();
    CPartialFile file;
    TRY(PelariOpenPackEntryFile(file, pack, entry));
    return player.OpenFile(file, load);
}
