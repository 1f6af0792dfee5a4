#include "dx/JoyStick.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "app/Log.h"

CDI TheJoystickList;
std::array<CJoyStick, CDI::MaxDevices> TheJoysticks;

namespace {

constexpr std::int32_t DefaultThreshold = 819;  // a fifth of the way
constexpr std::uint8_t PressedLevel = 85;       // a third of the way

constexpr std::uint32_t FirstHatInput = 16;
constexpr std::uint32_t HatCount = 4;  // a hat's four directions lie this far apart
constexpr std::uint32_t FirstButtonInput = 32;

/// The inputs of an axis's positive and negative direction.
constexpr std::array<std::array<std::uint8_t, 2>, CJoyStick::AxisCount> AxisInputs{
    {{0, 1}, {2, 3}, {4, 5}, {6, 7}, {8, 9}, {10, 11}, {12, 14}, {13, 15}}};

std::uint8_t LevelOf(std::int32_t depth, std::int32_t threshold) {
    const std::int32_t level = (depth - threshold) * 254 / (JoystickState::AxisRange - threshold) + 1;
    return static_cast<std::uint8_t>(std::min(level, 255));
}

void AddHat(IInputDevice::Inputs& inputs, std::uint32_t hat, std::int32_t angle) {
    if (angle == JoystickState::Centred || hat >= HatCount) {
        return;
    }
    const auto press = [&inputs, hat](std::uint32_t direction) {
        inputs.down[FirstHatInput + direction * HatCount + hat] = true;
    };
    // Each direction reaches three quarters of the way to its neighbours, so that the diagonals press two.
    if (angle < 6750 || angle > 29249) {
        press(0);
    }
    if (angle >= 2250 && angle <= 15749) {
        press(1);
    }
    if (angle > 11249 && angle < 24750) {
        press(2);
    }
    if (angle > 20249 && angle < 33750) {
        press(3);
    }
}

}  // namespace

std::u16string_view ForceAxisModeName(ForceAxis mode) {
    switch (mode) {
        case ForceAxis::None:
            return u"None";
        case ForceAxis::ConstantX:
            return u"Constant X";
        case ForceAxis::ConstantY:
            return u"Constant Y";
    }
    return u"Unknown";
}

CJoyStick::CJoyStick() {
    for (auto& thresholds : m_thresholds) {
        thresholds.fill(DefaultThreshold);
    }
}

bool CJoyStick::Setup(const JoystickInfo& joystick) {
    if (!m_device.Open(joystick)) {
        LogPrint(Here(), LogType::Error, u"error");
        return false;
    }
    if (!m_device.HasForce()) {
        LogPrint(Here(), LogType::Information, u"joystick \"%s\" は ConstantForce をサポートしていません。",
                 joystick.name);
    }
    return true;
}

bool CJoyStick::Poll(Inputs& inputs) {
    inputs = {};
    JoystickState state;
    if (!m_device.Read(state)) {
        return false;
    }
    std::copy(state.buttons.begin(), state.buttons.end(), inputs.down.begin() + FirstButtonInput);
    for (std::uint32_t axis = 0; axis < AxisCount; ++axis) {
        AddAxis(inputs, axis, state.axes[axis]);
    }
    for (std::uint32_t hat = 0; hat < HatCount; ++hat) {
        AddHat(inputs, hat, state.hats[hat]);
    }
    // What came and went between two frames counts as well.
    for (const JoystickEvent& event : m_device.TakeEvents()) {
        AddEvent(inputs, event);
    }
    return true;
}

void CJoyStick::AddAxis(Inputs& inputs, std::uint32_t axis, std::int32_t value) const {
    const bool negative = value < 0;
    const std::int32_t threshold = m_thresholds[axis][negative];
    const std::int32_t depth = std::abs(value);
    if (depth <= threshold) {
        return;
    }
    const std::uint8_t input = AxisInputs[axis][negative];
    inputs.level[input] = std::max(inputs.level[input], LevelOf(depth, threshold));
    inputs.down[input] = inputs.level[input] >= PressedLevel;
}

void CJoyStick::AddEvent(Inputs& inputs, const JoystickEvent& event) const {
    switch (event.kind) {
        case JoystickEvent::Kind::Axis:
            AddAxis(inputs, event.index, event.value);
            break;
        case JoystickEvent::Kind::Hat:
            AddHat(inputs, event.index, event.value);
            break;
        case JoystickEvent::Kind::Button:
            if (const std::uint32_t input = FirstButtonInput + event.index; input < InputCount && event.value != 0) {
                inputs.down[input] = true;
            }
            break;
    }
}

HRESULT CJoyStick::SetAxisThreshold(std::uint32_t axis, bool positive, std::int32_t value) {
    if (axis >= AxisCount) {
        return LogFail(E_INVALIDARG);
    }
    m_thresholds[axis][positive ? 0 : 1] = std::clamp(value, 1, JoystickState::AxisRange - 1);
    return S_OK;
}

void CJoyStick::SetVibration(std::int32_t first, std::int32_t second, std::uint32_t duration) {
    m_duration = duration;
    m_motors[0].strength = std::abs(std::clamp(first, -ForceLimit, ForceLimit));
    m_motors[1].strength = std::abs(std::clamp(second, -ForceLimit, ForceLimit));
}

HRESULT CJoyStick::SetForceAxes(ForceAxis first, ForceAxis second) {
    if (first > ForceAxis::ConstantY || second > ForceAxis::ConstantY) {
        return LogFail(E_INVALIDARG);
    }
    m_motors[0].axis = first;
    m_motors[1].axis = second;
    UpdateForce();
    return S_OK;
}

void CJoyStick::UpdateForce() {
    std::int32_t x = 0, y = 0;
    bool any = false;
    for (const Motor& motor : m_motors) {
        if (motor.axis != ForceAxis::None) {
            std::int32_t& along = motor.axis == ForceAxis::ConstantX ? x : y;
            along = std::max(along, motor.strength);
            any = true;
        }
    }
    if (!any || !m_device.HasForce()) {
        return;
    }
    const auto strength = std::min(static_cast<std::int32_t>(std::hypot(x, y)), ForceLimit);
    if (!m_device.SetForce(strength, x, y, m_duration)) {
        LogPrint(Here(), LogType::Error, u"error");
    }
}

HRESULT CDI::Create() {
    m_devices = ListJoysticks(MaxDevices);
    for (const JoystickInfo& device : m_devices) {
        LogPrint(Here(), LogType::Information, u"InstName=\"%s\"", device.name);
    }
    m_created = true;
    return S_OK;
}

void CDI::Release() {
    m_devices.clear();
    m_created = false;
}

const JoystickInfo* CDI::GetDevice(std::uint32_t index) const {
    if (index >= m_devices.size()) {
        LogPrint(Here(), LogType::Error, u"error");
        return nullptr;
    }
    return &m_devices[index];
}
