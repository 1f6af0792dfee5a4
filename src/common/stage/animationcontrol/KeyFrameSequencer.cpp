#include "animationcontrol/KeyFrameSequencer.h"

#include <algorithm>

#include "app/Curves.h"

float SKeyFrameWindow::Spline(float atPrevious, float atCurrent, float atNext, float atAfter) const {
    const SSplineSegment segment{static_cast<float>(current.duration),
                                 static_cast<float>(next.duration),
                                 static_cast<float>(after.duration),
                                 atPrevious,
                                 atCurrent,
                                 atNext,
                                 atAfter};
    return SplineInterpolate(segment, static_cast<float>(fraction) / 0x10000);
}

bool CKeyFrameSequencer::Start(const CKeyFrameSequence& sequence) {
    *this = {};
    if (sequence.GetFrames().empty()) {
        return false;
    }
    m_sequence = &sequence;
    return true;
}

bool CKeyFrameSequencer::Advance(std::int32_t elapsed) {
    if (!m_sequence) {
        return false;
    }
    if (m_atEnd || elapsed <= 0) {
        return true;
    }
    m_time += elapsed;
    for (;;) {
        const std::int32_t length = m_sequence->GetFrames()[After(m_current, 1)].duration;
        if (m_atEnd || m_time < length) {
            return true;
        }
        m_time -= length;
        EnterNextSegment();
    }
}

void CKeyFrameSequencer::EnterNextSegment() {
    const std::size_t last = m_sequence->GetFrames().size() - 1;
    m_previous = m_current;
    m_current = After(m_current, 1);
    const bool isLast = m_current == last;
    if (isLast && m_sequence->GetPlay() == KeyFramePlay::Once) {
        m_previous = last;
        m_time = 0;
        m_atEnd = true;
    } else if (isLast && m_sequence->GetPlay() == KeyFramePlay::Repeat) {
        m_previous = 0;
        m_current = 0;
    }
}

std::size_t CKeyFrameSequencer::After(std::size_t index, std::size_t steps) const {
    const std::size_t count = m_sequence->GetFrames().size();
    return m_sequence->GetPlay() == KeyFramePlay::Loop ? (index + steps) % count : std::min(index + steps, count - 1);
}

SKeyFrameWindow CKeyFrameSequencer::GetWindow() const {
    const std::span<const CKeyFrameSequence::Frame> frames = m_sequence->GetFrames();
    const CKeyFrameSequence::Frame& next = frames[After(m_current, 1)];
    return {frames[m_previous], frames[m_current], next, frames[After(m_current, 2)],
            static_cast<std::int32_t>(std::int64_t{m_time} * 0x10000 / next.duration)};
}

std::int32_t CKeyFrameSequencer::GetPosition() const {
    return m_sequence ? m_sequence->GetFrames()[m_current].endTime + m_time : 0;
}
