// The time that the game lives by: one frame lasts as long as the previous one took.
#pragma once

#include <cstdint>

class CFrameTimer {
public:
    /// At the start of a frame; returns the current time.
    std::uint32_t Update();
    void EndFrame();

    /// Milliseconds for everything that moves: at most 100, and 0 after a stall that was announced.
    std::uint32_t GetElapsed() const { return m_elapsed; }
    std::uint32_t GetRawElapsed() const { return m_rawElapsed; }
    std::uint32_t GetTotalRaw() const { return m_totalRaw; }
    std::uint32_t GetFrameStart() const { return m_frameStart; }

    /// Before something that stalls the game for a moment: the next frame then takes no time, and nothing jumps.
    void Skip() { m_skip = true; }
    bool IsSkipSet() const { return m_skip; }

private:
    static constexpr std::uint32_t LongestFrame = 100;  // ms

    bool m_first = true;
    bool m_skip = false;
    std::uint32_t m_frameStart = 0;
    std::uint32_t m_frameEnd = 0;
    std::uint32_t m_rawElapsed = 0;
    std::uint32_t m_elapsed = 0;
    std::uint32_t m_totalRaw = 0;
};

extern CFrameTimer TheFrameTimer;
