// The sound of a movie: samples wait here until the output has played what lies before them.
#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <vector>

#include "sound/SoundDevice.h"

class MovieSound {
public:
    /// What the output takes at once when it starts, in microseconds.
    static constexpr std::int64_t BufferTime = 1000000;

    /// Null without a sound output.
    static std::unique_ptr<MovieSound> Create();
    ~MovieSound();

    /// Samples that follow a silence, which is counted in samples too. Of the silence still to come when they arrive,
    /// no more than a few seconds are kept.
    void Push(std::size_t silence, const std::vector<std::int16_t>& samples);
    /// Microseconds of sound that wait.
    std::int64_t GetWaiting() const;

    void Run();
    void Stop();
    void SetVolume(std::int32_t volume) { m_buffer->SetVolume(volume); }
    /// Microseconds played so far. Sound that has run out counts as silence.
    std::int64_t GetPlayed() const;

private:
    explicit MovieSound(std::unique_ptr<SoundBuffer> buffer) : m_buffer(std::move(buffer)) {}

    void Refill();
    void FillPart(std::size_t part);

    std::unique_ptr<SoundBuffer> m_buffer;
    bool m_started = false;
    mutable std::mutex m_lock;  // guards what follows; the output's thread asks for more
    std::vector<std::byte> m_waiting;
    std::size_t m_missing = 0;  // bytes of silence played for samples that came too late
    std::size_t m_partsPlayed = 0;
};
