// Sound output: buffers of samples that one thread mixes. A stream is a buffer played in a loop whose owner is told
// when the cursor passes chosen positions, and then writes new samples behind it. Sound goes on while the window has no
// focus.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

/// PCM. 8 bits are unsigned around 128, 16 bits signed.
struct SoundFormat {
    std::uint32_t channels = 2;  ///< 1 or 2.
    std::uint32_t rate = 44100;
    std::uint32_t bits = 16;  ///< 8 or 16.

    std::uint32_t BlockSize() const { return channels * bits / 8; }
};

struct SoundVoice;

/// One sound that can play. It may outlive the device and is silent then.
class SoundBuffer {
public:
    static constexpr std::int32_t Silence = -10000;
    static constexpr std::int32_t FullVolume = 0;
    static constexpr std::size_t MaxSize = 128 << 20;  ///< Bytes; twelve minutes. Longer sounds are streamed.

    /// Silent samples. Null without an open device, for another format, for no samples at all, or for too many.
    static std::unique_ptr<SoundBuffer> Create(const SoundFormat& format, std::size_t bytes);
    ~SoundBuffer();
    SoundBuffer(const SoundBuffer&) = delete;
    SoundBuffer& operator=(const SoundBuffer&) = delete;
    /// Plays the same samples with a cursor and volume of its own.
    std::unique_ptr<SoundBuffer> Duplicate() const;

    const SoundFormat& GetFormat() const;
    std::size_t GetSize() const;  ///< Bytes.
    /// Replaces samples, also while they play. What reaches beyond the end goes on at the start.
    void Write(std::size_t offset, std::span<const std::byte> samples);

    /// From the cursor on. Without a loop the buffer stops at its end by itself, with the cursor at 0.
    void Play(bool loop);
    void Stop();  ///< The cursor stays.
    bool IsPlaying() const;
    std::size_t GetCursor() const;  ///< Bytes.
    void SetCursor(std::size_t offset);

    // In hundredths of a decibel. Pan is -10000 (left only) to 10000 (right only).
    void SetVolume(std::int32_t volume);
    void SetPan(std::int32_t pan);

    /// `onPassed` runs on the room's own feeding thread, never twice at once, soon after the cursor has passed one of
    /// the offsets, again in every round. It asks TakePassed what happened. Setting positions forgets what was passed
    /// and waits for a running `onPassed` to end, so don't hold a lock that it needs.
    void SetPositions(std::vector<std::size_t> offsets, std::function<void()> onPassed);
    /// The index of the next position that was passed.
    std::optional<std::size_t> TakePassed();
    void ForgetPassed();

private:
    explicit SoundBuffer(std::shared_ptr<SoundVoice> voice) : m_voice(std::move(voice)) {}
    std::shared_ptr<SoundVoice> m_voice;
};

class SoundDevice {
public:
    static constexpr std::uint32_t Rate = 44100;

    static unsigned CountOutputs();
    static bool Open();
    static void Close();
    static bool IsOpen();

    /// What everything that is heard is multiplied by, from 0 to 1. It may be set before the device is open.
    static void SetOutputGain(float gain);

    /// Without a sound card and without threads: the output moves only by Step and Update.
    static void OpenStepped();
    /// Mixes so many frames and returns them, left and right in turn. Position handlers run in between.
    static std::vector<std::int16_t> Step(std::size_t frames);
    /// Once a frame. On a stepped clock, mixes what has passed on it since the last call; otherwise looks for another
    /// output when the one in use has gone.
    static void Update();
};
