#include "dx/VorbisReader.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cerrno>

#include "app/Log.h"

struct VorbisReader::State {
    IRFile* file = nullptr;
    std::int64_t offset = 0;
    Key key{};
    OggVorbis_File stream{};

    std::size_t Read(void* to, std::size_t size, std::size_t count);
    int Seek(std::int64_t distance, int whence);
    long Tell();
};

namespace {

constexpr int IoError = 1;  ///< errno, by which the library tells a failed read from the end.

// Limits for what a stream claims: its buffers take as much memory as that needs.
constexpr long MaxRate = 192'000;
constexpr ogg_int64_t MaxFrames = 0x7FFFFFFF;

}  // namespace

HRESULT ResultFromVorbis(long result) {
    if (result >= 0) {
        return S_OK;
    }
    switch (result) {
        case OV_ENOSEEK:
            return E_SEEK;
        case OV_EBADLINK:
        case OV_EBADPACKET:
        case OV_ENOTAUDIO:
        case OV_EBADHEADER:
        case OV_ENOTVORBIS:
        case OV_HOLE:
            return E_FILE_CORRUPT;
        case OV_EINVAL:
            return E_INVALIDARG;
        case OV_EREAD:
            return E_READ_FAULT;
        case OV_EOF:
            return E_END_OF_FILE;
        default:
            return E_FAIL;
    }
}

std::size_t VorbisReader::State::Read(void* to, std::size_t size, std::size_t count) {
    std::uint64_t end = 0;
    std::int64_t position = 0;
    if (size == 0 || Failed(file->GetSize64(end)) || Failed(file->Tell64(position)) || position < offset) {
        errno = IoError;
        return 0;
    }
    const std::uint64_t left = end - std::min(end, static_cast<std::uint64_t>(position));
    count = static_cast<std::size_t>(std::min<std::uint64_t>(count, left / size));
    if (Failed(file->Read(to, size * count))) {
        errno = IoError;
        return 0;
    }
    const std::span<std::byte> bytes(static_cast<std::byte*>(to), size * count);
    auto place = static_cast<std::size_t>(position - offset);
    for (std::byte& byte : bytes) {
        byte ^= key[place++ % key.size()];
    }
    return count;
}

int VorbisReader::State::Seek(std::int64_t distance, int whence) {
    const HRESULT hr = file->Seek64(whence == SEEK_SET ? offset + distance : distance, static_cast<SeekFrom>(whence));
    return Succeeded(hr) ? 0 : -1;
}

long VorbisReader::State::Tell() {
    std::int64_t position = 0;
    return Succeeded(file->Tell64(position)) ? static_cast<long>(position - offset) : -1;
}

VorbisReader::VorbisReader() = default;
VorbisReader::~VorbisReader() {
    Close();
}

HRESULT VorbisReader::Open(IRFile& file, std::int64_t offset, const Key& key) {
    Close();
    auto state = std::make_unique<State>();
    state->file = &file;
    state->offset = offset;
    state->key = key;
    const ov_callbacks callbacks{
        .read_func = [](void* to, std::size_t size, std::size_t count,
                        void* source) { return static_cast<State*>(source)->Read(to, size, count); },
        .seek_func = [](void* source, ogg_int64_t distance,
                        int whence) { return static_cast<State*>(source)->Seek(distance, whence); },
        .close_func = nullptr,
        .tell_func = [](void* source) { return static_cast<State*>(source)->Tell(); }};
    TRY(LogHr(file.Seek64(offset, SeekFrom::Start)));
    if (const int result = ov_open_callbacks(state.get(), &state->stream, nullptr, 0, callbacks); result != 0) {
        return LogHr(ResultFromVorbis(result));
    }
    m_state = std::move(state);
    if (ov_info(&m_state->stream, -1)->rate > MaxRate || ov_pcm_total(&m_state->stream, -1) > MaxFrames) {
        Close();
        return LogFail(E_FILE_CORRUPT);
    }
    return S_OK;
}

void VorbisReader::Close() {
    if (m_state) {
        ov_clear(&m_state->stream);
        m_state.reset();
    }
}

bool VorbisReader::IsOpen() const {
    return m_state != nullptr;
}

std::uint32_t VorbisReader::GetChannels() const {
    return static_cast<std::uint32_t>(ov_info(&m_state->stream, -1)->channels);
}

std::uint32_t VorbisReader::GetRate() const {
    return static_cast<std::uint32_t>(ov_info(&m_state->stream, -1)->rate);
}

std::uint32_t VorbisReader::GetTotal() const {
    return static_cast<std::uint32_t>(std::max<ogg_int64_t>(0, ov_pcm_total(&m_state->stream, -1)));
}

HRESULT VorbisReader::Read(std::span<std::byte> to, std::size_t& got) {
    constexpr int LittleEndian = 0, BytesPerSample = 2, Signed = 1;
    const long result = ov_read(&m_state->stream, reinterpret_cast<char*>(to.data()), static_cast<int>(to.size()),
                                LittleEndian, BytesPerSample, Signed, nullptr);
    got = static_cast<std::size_t>(std::max(0L, result));
    return ResultFromVorbis(result);
}

HRESULT VorbisReader::Seek(std::uint64_t sample) {
    return ResultFromVorbis(ov_pcm_seek(&m_state->stream, static_cast<ogg_int64_t>(sample)));
}
