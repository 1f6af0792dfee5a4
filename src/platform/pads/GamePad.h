// Controllers with the usual layout: two sticks, two triggers, a cross and the buttons A, B, X and Y.
#pragma once

#include <cstdint>
#include <memory>
#include <mutex>

/// Bits of SGamePadState::buttons.
namespace PadButton {
inline constexpr std::uint32_t Up = 0x1, Down = 0x2, Left = 0x4, Right = 0x8;
inline constexpr std::uint32_t Start = 0x10, Back = 0x20;
inline constexpr std::uint32_t LeftStick = 0x40, RightStick = 0x80;
inline constexpr std::uint32_t LeftShoulder = 0x100, RightShoulder = 0x200;
inline constexpr std::uint32_t A = 0x1000, B = 0x2000, X = 0x4000, Y = 0x8000;
}  // namespace PadButton

/// Sticks from -32768 to 32767, right and up positive; triggers from 0 to 32767.
struct SGamePadState {
    std::uint32_t buttons = 0;
    std::int16_t leftX = 0, leftY = 0, rightX = 0, rightY = 0;
    std::int16_t leftTrigger = 0, rightTrigger = 0;
};

/// The n-th controller that is connected. It may come and go. Any thread.
class GamePad {
public:
    explicit GamePad(int number = 0);
    ~GamePad();

    /// An idle state while none is connected.
    SGamePadState Read();
    /// The strength of the two motors, for so many ms or until the next call.
    void SetVibration(std::uint16_t left, std::uint16_t right, std::uint32_t duration);

private:
    class Controller;
    /// Made at the first use, since a GamePad may be a global object, made before main.
    Controller& GetController();

    int m_number;
    std::once_flag m_started;
    std::unique_ptr<Controller> m_controller;
};

/// Input of scripted runs: these buttons are down on every controller, connected or not, until the next call.
void InjectPadButtons(std::uint32_t buttons);
