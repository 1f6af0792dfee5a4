// A sound from a source of samples: whole in memory, or as a stream whose next seconds are decoded while it plays. The
// source is a derived class, which calls Release before its own parts go.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <span>

#include "base/Result.h"
#include "sound/SoundDevice.h"

class CDsBaseBuffer {
public:
    CDsBaseBuffer() = default;
    virtual ~CDsBaseBuffer();
    CDsBaseBuffer(const CDsBaseBuffer&) = delete;
    CDsBaseBuffer& operator=(const CDsBaseBuffer&) = delete;

    /// `total` is the sound's length in sample frames. E_PENDING without a sound device.
    HRESULT Create(const SoundFormat& format, bool isStatic, std::uint32_t total);
    void Release();

    /// From where it stands, or from the start once it has ended. E_PENDING when nothing was created.
    HRESULT Play(bool loop);
    void Stop();
    bool IsPlaying() const;
    /// Goes to the sample frame and waits there for Play.
    HRESULT Restart(std::uint32_t sample);
    /// The sample frame it stands at; of a stream, the first one in the quarter of the buffer that is playing.
    std::uint32_t GetPosition() const;

    // Hundredths of a decibel. Create and Release forget them.
    void SetVolume(std::int32_t volume);
    void SetPan(std::int32_t pan);

protected:
    // The source. These run on the thread that creates, plays or restarts the sound, or on the sound room's feeding
    // thread.

    /// Fills the whole area; S_FALSE when the data were over before that, and the rest is silence.
    virtual HRESULT FillBuffer(std::span<std::byte> to, bool loop) = 0;
    virtual HRESULT SeekSample(std::uint32_t sample) = 0;
    virtual std::uint32_t TellSample() const = 0;  ///< Of the sample that FillBuffer would begin with.

    void FillSilence(std::span<std::byte> to) const;

private:
    static constexpr std::size_t SegmentCount = 4;
    /// The buffer reports when the end of a segment is passed, by its index, and the end of the data by this one.
    static constexpr std::size_t EndOfData = SegmentCount;

    struct Segment {
        std::size_t offset = 0;
        std::size_t length = 0;
        std::uint32_t source = 0;  ///< Sample frame that its data begin with.
    };

    HRESULT FillWhole();
    void DivideIntoSegments();
    HRESULT PrepareStream(bool loop);
    HRESULT FillSegments(std::uint32_t sample);
    HRESULT FillSegment(std::size_t index);
    const Segment& SegmentAt(std::size_t cursor) const;
    std::int64_t BytesLeft() const;
    void WatchPositions();
    void OnPassed();
    void EndPlay();

    /// While a stream plays, whoever touches the source or the fields down to m_lastSegment holds it.
    mutable std::mutex m_lock;
    std::unique_ptr<SoundBuffer> m_buffer;
    bool m_isStream = false;
    std::uint32_t m_total = 0;
    std::array<Segment, SegmentCount> m_segments{};
    bool m_loop = false;                       ///< The segments are filled for a loop.
    bool m_ended = false;                      ///< The next play begins at the start.
    std::uint64_t m_roundsLeft = 0;            ///< How often the end's position is passed before the data end.
    std::optional<std::size_t> m_lastSegment;  ///< A loop ran out of data in it.
    std::int32_t m_volume = SoundBuffer::FullVolume;
    std::int32_t m_pan = 0;
};
