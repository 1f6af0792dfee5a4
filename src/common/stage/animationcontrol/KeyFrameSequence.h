#pragma once

#include <cstdint>
#include <span>
#include <vector>

enum class KeyFramePlay : std::uint8_t {
    Once = 0,
    Repeat = 1,  ///< From the last frame at once back to the first.
    Loop = 2,    ///< From the last frame through one more segment back to the first.
};

/// What the times of keys mean. That of key 0 is always a length: of the segment from the last key back to it.
enum class KeyFrameTimes : std::uint8_t {
    Lengths,    ///< From the previous key to this one.
    Positions,  ///< From the start.
};

/// The times of an animation's key frames. The owner keeps their values, and finds them by the frames' indexes.
class CKeyFrameSequence {
public:
    static constexpr std::int32_t MaxLength = 0x7FFF;  ///< Of one segment, in milliseconds.

    struct Frame {
        std::size_t index = 0;
        std::int32_t duration = 0;  ///< Since the previous frame.
        std::int32_t endTime = 0;   ///< Since the start.
    };

    /// False, with the reason in the log and the old frames in place, when a segment is not 1 to MaxLength long.
    bool Set(std::span<const std::int32_t> times, KeyFrameTimes meaning, KeyFramePlay play);
    void Clear();

    std::span<const Frame> GetFrames() const { return m_frames; }
    KeyFramePlay GetPlay() const { return m_play; }
    std::int32_t GetLength() const { return m_frames.empty() ? 0 : m_frames.back().endTime; }

private:
    std::vector<Frame> m_frames;
    KeyFramePlay m_play = KeyFramePlay::Once;
};
