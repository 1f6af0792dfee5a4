#include "dx/360Controller.h"

#include <algorithm>
#include <chrono>
#include <system_error>
#include <utility>

#include "app/InputPlus.h"
#include "app/Log.h"
#include "threads/Threads.h"

C360Controller ThePad;
C360KeyMap ThePadKeyMap;

namespace {

constexpr std::chrono::milliseconds PollInterval{5};
constexpr std::uint32_t LongestFrame = 10000;  // ms
constexpr std::int32_t Highest = 32767;
constexpr std::int16_t DefaultThreshold = 0x1999;
constexpr std::uint8_t PressedLevel = 85;      // a third of the way
constexpr std::uint32_t RealButtons = 0xFFFF;  // sticks and triggers may tremble at their limit

constexpr std::array<std::uint32_t, C360ButtonCount> ButtonMasks{
    PadButton::Up,
    PadButton::Down,
    PadButton::Left,
    PadButton::Right,
    PadButton::Start,
    PadButton::Back,
    PadButton::LeftStick,
    PadButton::RightStick,
    PadButton::LeftShoulder,
    PadButton::RightShoulder,
    PadButton::A,
    PadButton::B,
    PadButton::X,
    PadButton::Y,
    0x10000,
    0x20000,
    0x40000,
    0x80000,
    0x100000,
    0x200000,
    0x400000,
    0x800000,
    0x1000000,
    0x2000000,
};

/// The buttons that levels stand for, by level.
constexpr std::array<std::uint32_t, C360Controller::LevelCount> LevelMasks{
    0x40000, 0x80000, 0x100000, 0x200000, 0x400000, 0x800000, 0x1000000, 0x2000000, 0x10000, 0x20000,
};

}  // namespace

std::uint32_t C360ButtonMask(std::uint32_t index) {
    return index < ButtonMasks.size() ? ButtonMasks[index] : 0;
}

C360Controller::C360Controller(int pad) : m_pad(pad) {
    m_thresholds.fill(DefaultThreshold);
}

// The thread.

HRESULT C360Controller::StartThread() {
    StopThread();
    m_pad.Read();  // the first call starts SDL's part, which belongs to the main thread
    m_stopping = false;
    try {
        m_thread = std::thread(&C360Controller::ThreadMain, this);
    } catch (const std::system_error&) {
        return LogFail(E_FAIL);
    }
    return S_OK;
}

void C360Controller::StopThread() {
    if (!m_thread.joinable()) {
        return;
    }
    {
        const std::lock_guard lock(m_lock);
        m_stopping = true;
    }
    m_wake.notify_all();
    m_thread.join();
}

void C360Controller::ThreadMain() {
    LogPrint(Here(), LogType::Information, u"工作串連を開始します : ThreadID=0x%x", CurrentThreadId());
    std::unique_lock lock(m_lock);
    while (!m_wake.wait_for(lock, PollInterval, [this] { return m_stopping; })) {
        const std::uint32_t held = MaskOf(m_pad.Read());
        m_pressedAnew |= held & m_wasUp;
        m_wasHeld |= held;
        m_wasUp |= ~held;
    }
    LogPrint(Here(), LogType::Information, u"工作串連を終了します : ThreadID=0x%x", CurrentThreadId());
}

// A state as levels and buttons.

C360Controller::Levels C360Controller::LevelsOf(const SGamePadState& state) const {
    const std::array<std::int32_t, LevelCount> values{
        -state.leftX, state.leftX,  state.leftY,   -state.leftY,      -state.rightX,
        state.rightX, state.rightY, -state.rightY, state.leftTrigger, state.rightTrigger,
    };
    Levels levels{};
    for (std::size_t i = 0; i < LevelCount; ++i) {
        const std::int32_t threshold = m_thresholds[i];
        if (values[i] >= threshold) {
            levels[i] = static_cast<std::uint8_t>(std::min((values[i] - threshold) * 255 / (Highest - threshold), 255));
        }
    }
    return levels;
}

std::uint32_t C360Controller::MaskOf(const SGamePadState& state) const {
    const Levels levels = LevelsOf(state);
    std::uint32_t mask = state.buttons;
    for (std::size_t i = 0; i < LevelCount; ++i) {
        mask |= levels[i] >= PressedLevel ? LevelMasks[i] : 0;
    }
    return mask;
}

// The frame.

void C360Controller::Update(std::uint32_t elapsed, bool reactivated) {
    const SGamePadState state = m_pad.Read();
    const std::uint32_t now = MaskOf(state);
    const std::uint32_t heldBefore = std::exchange(m_held, now);
    {
        const std::lock_guard lock(m_lock);
        const std::uint32_t pressedAnew = std::exchange(m_pressedAnew, 0);
        const std::uint32_t wasHeld = std::exchange(m_wasHeld, 0) | now;
        const std::uint32_t wasUp = std::exchange(m_wasUp, ~now) | ~now;
        if (!reactivated) {
            // A button that was up since the last frame is released now, or two quick presses would be a long one. The
            // second press is for the next frame.
            const std::uint32_t mustComeUp = heldBefore & wasUp & RealButtons;
            m_held = wasHeld & ~mustComeUp;
            m_wasHeld = pressedAnew & mustComeUp;
        }
    }
    m_state = state;
    m_levels = LevelsOf(state);
    m_pressed = m_held & ~heldBefore;
    m_released = heldBefore & ~m_held;
    UpdateRepeat(heldBefore, std::min(elapsed, LongestFrame));
    if (reactivated) {
        m_pressed = m_released = m_repeat = m_repeating = 0;
        m_repeatTimers = {};
    }
}

void C360Controller::UpdateRepeat(std::uint32_t heldBefore, std::uint32_t elapsed) {
    m_repeat = m_pressed;
    for (std::size_t i = 0; i < C360ButtonCount; ++i) {
        const std::uint32_t mask = ButtonMasks[i];
        std::uint32_t& timer = m_repeatTimers[i];
        if ((heldBefore & m_held & mask) == 0) {
            m_repeating &= ~mask;
            timer = 0;
            continue;
        }
        timer += elapsed;
        if (timer >= ((m_repeating & mask) != 0 ? m_repeatInterval : m_repeatDelay)) {
            m_repeat |= mask;
            m_repeating |= mask;
            timer = 0;
        }
    }
}

void C360Controller::SetKeyRepeat(std::uint16_t delay, std::uint16_t interval) {
    constexpr std::uint16_t Limit = 0x8000;
    m_repeatDelay = delay < Limit ? delay : 0;
    m_repeatInterval = interval < Limit ? interval : 0;
}

HRESULT C360Controller::SetThreshold(std::uint32_t level, std::int32_t value) {
    if (level >= LevelCount) {
        return LogFail(E_INVALIDARG);
    }
    const std::lock_guard lock(m_lock);
    m_thresholds[level] = static_cast<std::int16_t>(std::clamp(value, 1, Highest - 1));
    return S_OK;
}

void C360KeyMap::Apply(CInputPlus& input, const C360Controller& pad) const {
    for (const Entry& entry : m_entries) {
        const auto buttonsFor = [&entry](std::uint32_t mask) {
            return (mask & entry.padButtons) != 0 ? entry.virtualButtons : 0;
        };
        input.AddButtons(buttonsFor(pad.GetHeld()), buttonsFor(pad.GetPressed()), buttonsFor(pad.GetRepeat()),
                         buttonsFor(pad.GetReleased()));
    }
}
