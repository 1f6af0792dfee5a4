// Short effects stored as plain Ogg Vorbis, decoded once and played from memory.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "app/File.h"
#include "base/Result.h"
#include "sound/SoundDevice.h"

class COVStatic {
public:
    HRESULT OpenFile(const Path& path);
    /// `size` bytes from the file's position on; the file stays the caller's.
    HRESULT OpenHandle(const File& file, std::uint32_t size);
    /// Plays the same samples as the source, with a position and a volume of its own.
    bool DuplicateFrom(const COVStatic& source);

    void Play(bool loop);
    void Stop();  ///< Also goes back to the start.
    bool IsPlaying() const { return m_buffer && m_buffer->IsPlaying(); }
    /// Hundredths of a decibel, -10000 to 0; false for others.
    bool SetVolume(std::int32_t volume);

private:
    std::unique_ptr<SoundBuffer> m_buffer;
};

/// Copies of one effect, so that it can overlap itself.
class COVlist {
public:
    ~COVlist() { StopAll(); }

    /// Makes so many empty copies. Open the first one (GetFirst), then call DuplicateAll, which fills the others from
    /// it. When that fails, the list is empty.
    bool Create(int count);
    COVStatic& GetFirst() { return m_players.front(); }
    bool DuplicateAll();

    /// Takes the copy that has waited longest. A single copy is not interrupted.
    void PlayNext(std::int32_t volume, bool loop);
    void StopAll();

private:
    std::vector<COVStatic> m_players;
    std::size_t m_next = 0;
};
