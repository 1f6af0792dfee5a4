#include "app/InputPlus.h"

#include <algorithm>
#include <bit>
#include <utility>

#include "app/Log.h"
#include "threads/Clock.h"
#include "window/KeyCodes.h"

namespace {

constexpr std::uint8_t KeyDown = 0x80;
constexpr std::uint8_t SwitchedOn = 0x01;
constexpr std::uint32_t LongestRepeatStep = 1000;      // ms
constexpr std::uint32_t LongestIdleTime = 0x10000000;  // ms
constexpr std::uint8_t MouseKeys[] = {VK_LBUTTON, VK_RBUTTON, VK_MBUTTON, VK_XBUTTON1, VK_XBUTTON2};
constexpr std::uint8_t LockKeys[] = {VK_CAPITAL, VK_NUMLOCK, VK_SCROLL};
constexpr std::size_t FirstSliderInput = 12;
constexpr std::size_t SliderInputCount = 4;

}  // namespace

CInputPlus TheInput;

template <std::size_t N>
void KeyRow<N>::Update(const std::array<bool, N>& now, KeyRepeat timing, std::uint32_t elapsed,
                       std::span<const std::uint8_t> notPushed) {
    const auto step = static_cast<std::int32_t>(std::min(elapsed, LongestRepeatStep));
    const std::array<bool, N> before = std::exchange(down, now);
    for (std::size_t key = 0; key < N; ++key) {
        pushed[key] = now[key] && !before[key];
        released[key] = before[key] && !now[key];
    }
    for (const std::uint8_t key : notPushed) {
        pushed[key] = false;
    }
    repeat = pushed;
    for (std::size_t key = 0; key < N; ++key) {
        if (!now[key] || !before[key]) {
            countdown[key] = static_cast<std::int32_t>(timing.delay);
        } else if ((countdown[key] -= step) <= 0) {
            countdown[key] = static_cast<std::int32_t>(timing.interval);
            repeat[key] = true;
        }
    }
}

bool CInputPlus::SetClientSize(std::int32_t width, std::int32_t height) {
    m_client = {width, height};
    return width >= 0 && height >= 0;
}

bool CInputPlus::SetJoystick(std::uint32_t slot, IInputDevice* joystick) {
    if (slot >= JoystickCount || joystick == nullptr) {
        LogPrint(Here(), LogType::Error, u"error");
        return false;
    }
    m_joysticks[slot] = joystick;
    return true;
}

bool CInputPlus::AddKeyMap(std::uint64_t mask, std::uint32_t device, std::uint32_t code) {
    if (device >= DeviceCount || code >= KeyCount) {
        LogPrint(Here(), LogType::Error, u"error");
        return false;
    }
    m_keyMap.push_back({mask, static_cast<std::uint8_t>(device), static_cast<std::uint8_t>(code)});
    return true;
}

void CInputPlus::OnKeyDown(std::uint32_t virtualKey) {
    if (virtualKey < KeyCount) {
        m_latched[virtualKey] = true;
    }
}

void CInputPlus::OnMouseButton(std::uint32_t virtualKey) {
    m_idleTime = 0;
    OnKeyDown(virtualKey);
}

void CInputPlus::UpdateIdleTime() {
    const std::uint32_t now = Clock::Now();
    const std::uint32_t passed = std::min(now - m_idleTick.value_or(now), LongestIdleTime);
    m_idleTime = std::min(m_idleTime + passed, LongestIdleTime);
    m_idleTick = now;
}

void CInputPlus::SetMousePos(POINT position) {
    const POINT before = m_mouse;
    m_mouse = position;
    if (IsButtonDown(Button::AnyMouse)) {
        m_mouse.x = std::clamp(m_mouse.x, 0, std::max(m_client.cx - 1, 0));
        m_mouse.y = std::clamp(m_mouse.y, 0, std::max(m_client.cy - 1, 0));
    }
    if (m_mouse != before) {
        m_idleTime = 0;
    }
}

bool CInputPlus::IsMouseInside() const {
    return m_mouse.x >= 0 && m_mouse.x < m_client.cx && m_mouse.y >= 0 && m_mouse.y < m_client.cy;
}

std::array<bool, CInputPlus::KeyCount> CInputPlus::ReadKeys(const SInputFrame& frame) {
    std::array<bool, KeyCount> now = std::exchange(m_latched, {});
    for (std::size_t key = 0; key < KeyCount && frame.readDevices; ++key) {
        now[key] |= (frame.keys[key] & KeyDown) != 0 && std::ranges::find(LockKeys, key) == std::end(LockKeys);
    }
    for (const std::uint8_t lock : LockKeys) {
        now[lock] |= (frame.keys[lock] & SwitchedOn) != 0;
    }
    if (!IsMouseInside()) {
        for (const std::uint8_t button : MouseKeys) {
            now[button] = false;
        }
    }
    return now;
}

void CInputPlus::Update(const SInputFrame& frame) {
    if (frame.justActivated) {
        m_idleTick = Clock::Now();  // time away doesn't count as idle, or the cursor would hide at once
    }
    const std::span<const std::uint8_t> notPushed =
        frame.justActivated ? std::span<const std::uint8_t>(MouseKeys) : std::span<const std::uint8_t>();
    m_keys.Update(ReadKeys(frame), m_repeatTiming, frame.elapsed, notPushed);
    for (std::size_t slot = 0; slot < JoystickCount; ++slot) {
        UpdateJoystick(slot, frame);
    }
    m_held = Collect(&KeyRow<KeyCount>::down, &Joystick::down);
    m_pushed = Collect(&KeyRow<KeyCount>::pushed, &Joystick::pushed);
    m_repeat = Collect(&KeyRow<KeyCount>::repeat, &Joystick::repeat);
    m_released = Collect(&KeyRow<KeyCount>::released, &Joystick::released);
    UpdateButtonValues();
}

void CInputPlus::UpdateJoystick(std::size_t slot, const SInputFrame& frame) {
    if (!frame.readJoysticks || m_joysticks[slot] == nullptr) {
        m_joystickKeys[slot] = {};
        m_levels[slot] = {};
        return;
    }
    IInputDevice::Inputs inputs;
    if (!frame.readDevices || !m_joysticks[slot]->Poll(inputs)) {
        inputs = {};
    }
    if (frame.ignoreSliders) {
        std::fill_n(inputs.down.begin() + FirstSliderInput, SliderInputCount, false);
        std::fill_n(inputs.level.begin() + FirstSliderInput, SliderInputCount, std::uint8_t{0});
    }
    m_levels[slot] = inputs.level;
    Joystick& keys = m_joystickKeys[slot];
    keys.Update(inputs.down, m_repeatTiming, frame.elapsed, {});
    if (frame.justActivated) {
        keys.pushed = keys.repeat = keys.released = {};
    }
}

std::uint64_t CInputPlus::Collect(std::array<bool, KeyCount> KeyRow<KeyCount>::*keyTable,
                                  std::array<bool, IInputDevice::InputCount> Joystick::*joystickTable) const {
    std::uint64_t buttons = 0;
    for (const KeyMapEntry& entry : m_keyMap) {
        const bool isJoystick = entry.device >= 1 && entry.device <= JoystickCount;
        const bool set = entry.device == 0 ? (m_keys.*keyTable)[entry.code]
                                           : isJoystick && entry.code < IInputDevice::InputCount &&
                                                 (m_joystickKeys[entry.device - 1u].*joystickTable)[entry.code];
        buttons |= set ? entry.mask : 0;
    }
    return buttons;
}

void CInputPlus::UpdateButtonValues() {
    m_values = {};
    for (const KeyMapEntry& entry : m_keyMap) {
        if (entry.device < 1 || entry.device > JoystickCount || entry.code >= IInputDevice::InputCount) {
            continue;
        }
        const std::uint8_t level = m_levels[entry.device - 1u][entry.code];
        for (std::uint64_t rest = entry.mask; rest != 0; rest &= rest - 1) {
            std::uint8_t& value = m_values[static_cast<std::size_t>(std::countr_zero(rest))];
            value = std::max(value, level);
        }
    }
}

void CInputPlus::AddButtons(std::uint64_t held, std::uint64_t pushed, std::uint64_t repeat, std::uint64_t released) {
    m_held |= held;
    m_pushed |= pushed;
    m_repeat |= repeat;
    m_released |= released;
}

void CInputPlus::ClearState() {
    m_pushed = 0;
    m_repeat = 0;
}

std::uint8_t CInputPlus::GetButtonValue(std::uint64_t mask) const {
    return mask == 0 ? std::uint8_t{0} : m_values[static_cast<std::size_t>(std::countr_zero(mask))];
}

bool CInputPlus::IsPushedByKeyOrMouse() const {
    return std::ranges::any_of(
        m_keyMap, [this](const KeyMapEntry& entry) { return entry.device == 0 && m_keys.pushed[entry.code]; });
}
