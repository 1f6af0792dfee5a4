// Joysticks, which are read once per frame into 64 inputs, and their force feedback.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "app/InputPlus.h"
#include "base/Result.h"
#include "pads/Joystick.h"

/// Which way a motor pushes.
enum class ForceAxis : std::uint32_t { None = 0, ConstantX = 1, ConstantY = 2 };
std::u16string_view ForceAxisModeName(ForceAxis mode);

/// Inputs, whose numbers the key assignment stores: 0 to 15 the axes, 16 to 31 the hats, 32 to 63 the buttons.
class CJoyStick final : public IInputDevice {
public:
    static constexpr std::uint32_t AxisCount = 8;
    static constexpr std::int32_t ForceLimit = 10000;

    CJoyStick();

    bool Setup(const JoystickInfo& joystick);
    void Release() { m_device.Close(); }

    /// An unplugged joystick is idle, and false is returned.
    bool Poll(Inputs& inputs) override;
    /// After a time without Poll: what happened meanwhile was not meant for the game.
    void ForgetEvents() { m_device.TakeEvents(); }
    bool ReadState(JoystickState& state) { return m_device.Read(state); }

    /// Below its threshold, from 1 to 4095, a direction of an axis doesn't count.
    HRESULT SetAxisThreshold(std::uint32_t axis, bool positive, std::int32_t value);

    /// Strengths of the two motors, up to ForceLimit; UpdateForce sends them, for so many ms.
    void SetVibration(std::int32_t first, std::int32_t second, std::uint32_t duration);
    HRESULT SetForceAxes(ForceAxis first, ForceAxis second);
    void UpdateForce();
    void StopForce() { m_device.StopForce(); }

private:
    struct Motor {
        ForceAxis axis;
        std::int32_t strength = 0;
    };

    void AddAxis(Inputs& inputs, std::uint32_t axis, std::int32_t value) const;
    void AddEvent(Inputs& inputs, const JoystickEvent& event) const;

    Joystick m_device;
    std::array<std::array<std::int32_t, 2>, AxisCount> m_thresholds;  // positive, negative
    std::array<Motor, 2> m_motors{Motor{ForceAxis::ConstantX}, Motor{ForceAxis::ConstantY}};
    std::uint32_t m_duration = 0;
};

/// The joysticks that are connected, in a stable order.
class CDI {
public:
    static constexpr std::size_t MaxDevices = 16;

    HRESULT Create();
    void Release();
    bool IsCreated() const { return m_created; }
    std::uint32_t GetDeviceCount() const { return static_cast<std::uint32_t>(m_devices.size()); }
    /// Null when out of range.
    const JoystickInfo* GetDevice(std::uint32_t index) const;

private:
    std::vector<JoystickInfo> m_devices;
    bool m_created = false;
};

extern CDI TheJoystickList;
extern std::array<CJoyStick, CDI::MaxDevices> TheJoysticks;
