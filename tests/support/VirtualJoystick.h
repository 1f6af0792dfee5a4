// A joystick that tests plug in and move.
#pragma once

#include <array>
#include <cstdint>

class VirtualJoystick {
public:
    enum class Kind { GamePad, Other };  ///< With the usual layout, or with two axes, a hat and four buttons.

    explicit VirtualJoystick(Kind kind);
    ~VirtualJoystick() { Unplug(); }
    VirtualJoystick(const VirtualJoystick&) = delete;
    VirtualJoystick& operator=(const VirtualJoystick&) = delete;

    static constexpr const char16_t* Name = u"Virtual";

    // As the system numbers them; a change is seen at once.
    void SetAxis(int axis, std::int16_t value);
    void SetButton(int button, bool down);
    void SetHat(std::uint8_t directions);
    void Unplug();

    std::array<std::uint16_t, 2> motors{};  ///< What the program asked for last.

private:
    int Index() const;

    std::int32_t m_instance = -1;
    void* m_joystick = nullptr;  // open as long as it is plugged in
};
