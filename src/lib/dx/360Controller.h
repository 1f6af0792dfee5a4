// The game pad as the game reads it: once per frame, with everything that was pressed since the last one.
#pragma once

#include <array>
#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <thread>
#include <vector>

#include "base/Result.h"
#include "pads/GamePad.h"

class CInputPlus;

/// Buttons have an index from 0 to 23, which the key assignment stores, and a bit in the controller's masks: first
/// those of PadButton, then the two triggers, then the left and the right stick pushed left, right, up and down.
inline constexpr std::uint32_t C360ButtonCount = 24;
/// 0 for an index that isn't a button's.
std::uint32_t C360ButtonMask(std::uint32_t index);

class C360Controller {
public:
    /// How far each stick is pushed left, right, up and down, and the two triggers.
    static constexpr std::size_t LevelCount = 10;
    using Levels = std::array<std::uint8_t, LevelCount>;

    explicit C360Controller(int pad = 0);
    ~C360Controller() { StopThread(); }
    C360Controller(const C360Controller&) = delete;
    C360Controller& operator=(const C360Controller&) = delete;

    /// From here on a short press between two frames isn't lost.
    HRESULT StartThread();
    void StopThread();

    /// Once per frame. After the game came back to the front, what was pressed or released meanwhile doesn't count.
    void Update(std::uint32_t elapsed, bool reactivated);

    /// First after the delay, then at every interval, in milliseconds.
    void SetKeyRepeat(std::uint16_t delay, std::uint16_t interval);
    /// Below its threshold, from 1 to 32766, a level is 0.
    HRESULT SetThreshold(std::uint32_t level, std::int32_t value);
    void SetVibration(std::uint16_t left, std::uint16_t right, std::uint32_t duration) {
        m_pad.SetVibration(left, right, duration);
    }

    // Masks of the last frame.
    std::uint32_t GetHeld() const { return m_held; }
    std::uint32_t GetPressed() const { return m_pressed; }
    std::uint32_t GetRepeat() const { return m_repeat; }
    std::uint32_t GetReleased() const { return m_released; }
    const SGamePadState& GetState() const { return m_state; }
    const Levels& GetLevels() const { return m_levels; }

private:
    Levels LevelsOf(const SGamePadState& state) const;
    std::uint32_t MaskOf(const SGamePadState& state) const;
    void UpdateRepeat(std::uint32_t heldBefore, std::uint32_t elapsed);
    void ThreadMain();

    GamePad m_pad;
    std::thread m_thread;
    std::mutex m_lock;  // guards what the thread reads and writes
    std::condition_variable m_wake;
    std::uint32_t m_wasHeld = 0;  // at one of the thread's looks since the last frame
    std::uint32_t m_wasUp = 0;
    std::uint32_t m_pressedAnew = 0;  // after it was up
    bool m_stopping = false;
    std::array<std::int16_t, LevelCount> m_thresholds;

    std::uint32_t m_held = 0;
    std::uint32_t m_pressed = 0;
    std::uint32_t m_released = 0;
    std::uint32_t m_repeat = 0;
    SGamePadState m_state;
    Levels m_levels{};
    std::array<std::uint32_t, C360ButtonCount> m_repeatTimers{};
    std::uint32_t m_repeating = 0;  // buttons that have repeated at least once
    std::uint32_t m_repeatDelay = 400;
    std::uint32_t m_repeatInterval = 200;
};

extern C360Controller ThePad;

/// Which buttons of the pad stand for which virtual buttons.
class C360KeyMap {
public:
    void Add(std::uint64_t virtualButtons, std::uint32_t padButtons) {
        m_entries.push_back({virtualButtons, padButtons});
    }
    void Clear() { m_entries.clear(); }
    /// Adds what the pad did in this frame to the input.
    void Apply(CInputPlus& input, const C360Controller& pad) const;

private:
    struct Entry {
        std::uint64_t virtualButtons;
        std::uint32_t padButtons;
    };
    std::vector<Entry> m_entries;
};

extern C360KeyMap ThePadKeyMap;
