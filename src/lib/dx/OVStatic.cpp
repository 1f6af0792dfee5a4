#include "dx/OVStatic.h"

#include <algorithm>

#include "app/Log.h"
#include "dx/VorbisReader.h"

namespace {

/// Whatever rate a stream declares: the effects are made at this one.
constexpr std::uint32_t EffectRate = 44100;

/// What can't be decoded stays silent.
std::vector<std::byte> DecodeAll(VorbisReader& stream, std::size_t size) {
    constexpr std::size_t PartSize = 4096;
    std::vector<std::byte> samples(size);
    for (std::span<std::byte> rest = samples; !rest.empty();) {
        std::size_t got = 0;
        if (Failed(stream.Read(rest.first(std::min(rest.size(), PartSize)), got)) || got == 0) {
            break;
        }
        rest = rest.subspan(got);
    }
    return samples;
}

}  // namespace

HRESULT COVStatic::OpenFile(const Path& path) {
    CRWFile file;
    TRY(LogHr(file.Open(path, FileMode::Read)));
    std::uint32_t size = 0;
    TRY(LogHr(file.GetSize32(size)));
    return OpenHandle(file.GetHandle(), size);
}

HRESULT COVStatic::OpenHandle(const File& file, std::uint32_t size) {
    m_buffer.reset();
    CPartialFile window;
    TRY(LogHr(window.Open(file, size)));
    VorbisReader stream;
    if (const HRESULT hr = stream.Open(window, 0); Failed(hr)) {
        LogPrint(Here(), LogType::Error, u"ov_open_callbacks でエラー。 result = %08X\r\n", hr);
        return hr;
    }
    const SoundFormat format{.channels = stream.GetChannels(), .rate = EffectRate};
    const std::uint64_t bytes = std::uint64_t{stream.GetTotal()} * format.BlockSize();
    if (bytes > SoundBuffer::MaxSize) {
        LogPrint(Here(), LogType::Error, u"m_DecodeBuffer_Ptr にメモリが確保できない。\r\n");
        return E_OUTOFMEMORY;
    }
    m_buffer = SoundBuffer::Create(format, static_cast<std::size_t>(bytes));
    if (!m_buffer) {
        LogPrint(Here(), LogType::Error, u"DirectSoundBuffer または DirectSoundNotify の作成に失敗。\r\n");
        return E_FAIL;
    }
    m_buffer->Write(0, DecodeAll(stream, m_buffer->GetSize()));
    return S_OK;
}

bool COVStatic::DuplicateFrom(const COVStatic& source) {
    m_buffer = source.m_buffer ? source.m_buffer->Duplicate() : nullptr;
    return m_buffer != nullptr;
}

void COVStatic::Play(bool loop) {
    if (m_buffer) {
        m_buffer->Play(loop);
    }
}

void COVStatic::Stop() {
    if (m_buffer) {
        m_buffer->Stop();
        m_buffer->SetCursor(0);
    }
}

bool COVStatic::SetVolume(std::int32_t volume) {
    if (!m_buffer || volume < SoundBuffer::Silence || volume > SoundBuffer::FullVolume) {
        return false;
    }
    m_buffer->SetVolume(volume);
    return true;
}

bool COVlist::Create(int count) {
    m_next = 0;
    m_players.clear();
    m_players.resize(static_cast<std::size_t>(std::max(0, count)));
    return !m_players.empty();
}

bool COVlist::DuplicateAll() {
    for (std::size_t index = 1; index < m_players.size(); ++index) {
        if (!m_players[index].DuplicateFrom(m_players.front())) {
            m_players.clear();
            return false;
        }
    }
    return !m_players.empty();
}

void COVlist::PlayNext(std::int32_t volume, bool loop) {
    if (m_players.empty() || (m_players.size() == 1 && m_players.front().IsPlaying())) {
        return;
    }
    m_next %= m_players.size();
    COVStatic& player = m_players[m_next++];
    if (player.IsPlaying()) {
        player.Stop();
    }
    player.SetVolume(volume);
    player.Play(loop);
}

void COVlist::StopAll() {
    for (COVStatic& player : m_players) {
        if (player.IsPlaying()) {
            player.Stop();
        }
    }
}
