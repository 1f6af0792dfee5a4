// Controllers of any make: up to eight axes, four hats and 32 buttons.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

/// A connected joystick, for Joystick::Open.
struct JoystickInfo {
    std::u16string name;
    std::int32_t instance = -1;  ///< Changes when it is connected anew.
};

/// Joysticks and game pads in an order that stays the same from one run to the next.
std::vector<JoystickInfo> ListJoysticks(std::size_t limit);

struct JoystickState {
    static constexpr std::int32_t AxisRange = 4096;  ///< Either way.
    static constexpr std::int32_t Centred = -1;

    std::array<std::int32_t, 8> axes{};  ///< X, Y, Z, the rotations about them, two sliders. Down is positive.
    std::array<std::int32_t, 4> hats{Centred, Centred, Centred, Centred};  ///< In hundredths of a degree from up.
    std::array<bool, 32> buttons{};
};

/// What happened since the last look.
struct JoystickEvent {
    enum class Kind { Axis, Hat, Button };
    Kind kind = Kind::Axis;
    std::uint32_t index = 0;
    std::int32_t value = 0;  ///< As in JoystickState.
};

/// One open joystick. The same one may be open several times.
class Joystick {
public:
    Joystick();
    ~Joystick();
    Joystick(Joystick&&) noexcept;
    Joystick& operator=(Joystick&&) noexcept;

    bool Open(const JoystickInfo& info);
    void Close();
    bool IsOpen() const { return m_device != nullptr; }

    /// False while the joystick is unplugged.
    bool Read(JoystickState& state);
    /// The first 32 events since the last call, oldest first.
    std::vector<JoystickEvent> TakeEvents();

    bool HasForce() const;
    /// Pushes with a strength of up to 10000 along (x, y), for so many ms or until the next call. Joysticks that can
    /// only shake do that.
    bool SetForce(std::int32_t strength, std::int32_t x, std::int32_t y, std::uint32_t duration);
    void StopForce();

private:
    class Device;
    std::unique_ptr<Device> m_device;
};
