#include "app/FrameTimer.h"

#include <algorithm>
#include <utility>

#include "threads/Clock.h"

CFrameTimer TheFrameTimer;

std::uint32_t CFrameTimer::Update() {
    const std::uint32_t now = Clock::Now();
    if (m_first) {
        m_first = false;
        m_frameStart = m_frameEnd = now;
    }
    m_rawElapsed = m_frameEnd - m_frameStart;
    m_elapsed = m_skip ? 0 : std::min(m_rawElapsed, LongestFrame);
    m_skip = false;
    if (m_rawElapsed != 0) {  // else the start stays, and the next frame's time covers both
        m_totalRaw += m_rawElapsed;
        m_frameStart = now;
    }
    return now;
}

void CFrameTimer::EndFrame() {
    m_frameEnd = Clock::Now();
}
