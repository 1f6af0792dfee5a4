#pragma once

#include "animationcontrol/KeyFrameSequence.h"

/// The segment that is being played runs from `current` to `next` and is as long as next's duration. A curve may look
/// at the frames on both sides.
struct SKeyFrameWindow {
    CKeyFrameSequence::Frame previous;
    CKeyFrameSequence::Frame current;
    CKeyFrameSequence::Frame next;
    CKeyFrameSequence::Frame after;
    std::int32_t fraction = 0;  ///< Of the segment, 0 to 0xFFFF.

    /// On the smooth curve through the values that the four frames have.
    float Spline(float atPrevious, float atCurrent, float atNext, float atAfter) const;
};

/// Walks along the frames of a sequence.
class CKeyFrameSequencer {
public:
    /// False for a sequence without frames. The sequence must stay as it is while it is played.
    bool Start(const CKeyFrameSequence& sequence);
    void Stop() { m_sequence = nullptr; }
    /// False when nothing was started.
    bool Advance(std::int32_t elapsed);

    bool IsRunning() const { return m_sequence != nullptr; }
    /// A sequence that plays once has reached its last frame, and stays there.
    bool IsAtEnd() const { return m_atEnd; }
    /// Only while it runs.
    SKeyFrameWindow GetWindow() const;
    /// Milliseconds from the first frame.
    std::int32_t GetPosition() const;

private:
    /// The frame that comes so many steps later: in a loop the first follows the last, else the last stays.
    std::size_t After(std::size_t index, std::size_t steps) const;
    void EnterNextSegment();

    const CKeyFrameSequence* m_sequence = nullptr;
    std::size_t m_previous = 0;
    std::size_t m_current = 0;
    std::int32_t m_time = 0;  ///< In the segment.
    bool m_atEnd = false;
};
