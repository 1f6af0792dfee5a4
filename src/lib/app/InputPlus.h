// What the player does, once per frame: keyboard, mouse buttons, joysticks and pads become 64 virtual buttons.
// Screens ask TheInput and never look at a device themselves. Main thread only.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "base/Geometry.h"

/// Virtual buttons are bits; a mask may hold several. Which keys stand for them is the player's choice.
namespace Button {
inline constexpr std::uint64_t MouseLeft = 0x1, MouseRight = 0x2, MouseMiddle = 0x4;
inline constexpr std::uint64_t Up = 0x8, Down = 0x10, Left = 0x20, Right = 0x40;
inline constexpr std::uint64_t Confirm = 0x80, Cancel = 0x100, Menu = 0x200;
inline constexpr std::uint64_t PreviousPage = 0x400, NextPage = 0x800;
inline constexpr std::uint64_t FastForward = 0x1000;  ///< While held.
inline constexpr std::uint64_t Skip = 0x2000, Auto = 0x4000, Backlog = 0x8000;
inline constexpr std::uint64_t ToggleWindows = 0x10000;
inline constexpr std::uint64_t Settings = 0x80000, Save = 0x100000, Load = 0x200000;
inline constexpr std::uint64_t QuickSave = 0x400000, QuickLoad = 0x800000;
inline constexpr std::uint64_t Strafe = 0x1000000, Dash = 0x2000000;  ///< In the dungeon.

inline constexpr std::uint64_t AnyMouse = MouseLeft | MouseRight | MouseMiddle;
}  // namespace Button

/// A joystick as the input reads it: 64 inputs. Those of axes also have a level, from 0 at rest to 255.
class IInputDevice {
public:
    static constexpr std::size_t InputCount = 64;
    struct Inputs {
        std::array<bool, InputCount> down{};
        std::array<std::uint8_t, InputCount> level{};
    };

    virtual ~IInputDevice() = default;
    /// False when the device can't be read.
    virtual bool Poll(Inputs& inputs) = 0;
};

/// A held key repeats after the delay, then at every interval.
struct KeyRepeat {
    std::uint32_t delay = 400;  ///< ms
    std::uint32_t interval = 200;
};

/// Pushes, repeats and releases of a row of keys.
template <std::size_t N>
struct KeyRow {
    std::array<bool, N> down{};
    std::array<bool, N> pushed{};
    std::array<bool, N> repeat{};
    std::array<bool, N> released{};
    std::array<std::int32_t, N> countdown{};

    /// The keys in `notPushed` count as held, not as pushed.
    void Update(const std::array<bool, N>& now, KeyRepeat timing, std::uint32_t elapsed,
                std::span<const std::uint8_t> notPushed);
};

/// What CInputPlus::Update has to know of the frame.
struct SInputFrame {
    std::span<const std::uint8_t, 256> keys;  ///< 0x80 down, 0x01 switched on, by virtual-key code.
    bool readDevices = true;                  ///< The window has the focus.
    bool justActivated = false;               ///< Mouse and joystick buttons pressed so far aren't meant for the game.
    std::uint32_t elapsed = 0;                ///< ms
    bool readJoysticks = false;
    bool ignoreSliders = true;
};

class CInputPlus {
public:
    static constexpr std::size_t JoystickCount = 32;
    /// Devices of the key map: 0 the keyboard with the mouse buttons, then the joysticks, then four pads, whose buttons
    /// come in through AddButtons.
    static constexpr std::uint32_t DeviceCount = 37;

    bool SetClientSize(std::int32_t width, std::int32_t height);
    void SetKeyRepeat(std::uint32_t delay, std::uint32_t interval) { m_repeatTiming = {delay, interval}; }
    bool SetJoystick(std::uint32_t slot, IInputDevice* joystick);  ///< Not owned.
    void ClearJoysticks() { m_joysticks = {}; }
    void ClearKeyMap() { m_keyMap.clear(); }
    /// Several entries may share a mask, and a mask may hold several buttons.
    bool AddKeyMap(std::uint64_t mask, std::uint32_t device, std::uint32_t code);

    // Between the frames.
    void OnKeyDown(std::uint32_t virtualKey);      ///< Also a key that is up again before the frame counts as pushed.
    void OnMouseButton(std::uint32_t virtualKey);  ///< The same for a mouse button, which also ends the idle time.

    // In the frame, in this order.
    void SetMousePos(POINT position);
    void Update(const SInputFrame& frame);
    void AddButtons(std::uint64_t held, std::uint64_t pushed, std::uint64_t repeat, std::uint64_t released);
    void ClearState();      ///< After everybody has looked: what was pushed or repeated is over.
    void UpdateIdleTime();  ///< Last, so that 0 means: the mouse was used in this frame.

    // For a mask: any of its buttons.
    bool IsButtonDown(std::uint64_t mask) const { return (m_held & mask) != 0; }
    bool IsButtonPushed(std::uint64_t mask) const { return (m_pushed & mask) != 0; }
    bool IsButtonRepeat(std::uint64_t mask) const { return (m_repeat & mask) != 0; }
    bool IsButtonReleased(std::uint64_t mask) const { return (m_released & mask) != 0; }
    /// How far an axis of a joystick presses the lowest button of the mask, 0 to 255; anything else gives 0.
    std::uint8_t GetButtonValue(std::uint64_t mask) const;
    std::uint64_t GetHeld() const { return m_held; }
    std::uint64_t GetPushed() const { return m_pushed; }
    std::uint64_t GetRepeat() const { return m_repeat; }
    std::uint64_t GetReleased() const { return m_released; }
    /// Whether a key or a mouse button pushed any button in this frame. Joysticks and pads don't count.
    bool IsPushedByKeyOrMouse() const;

    /// In the 800 x 600 picture. It can lie outside while no mouse button is held.
    POINT GetMousePos() const { return m_mouse; }
    /// Milliseconds since the mouse was last used.
    std::uint32_t GetIdleTime() const { return m_idleTime; }

private:
    static constexpr std::size_t KeyCount = 256;
    using Joystick = KeyRow<IInputDevice::InputCount>;
    struct KeyMapEntry {
        std::uint64_t mask;
        std::uint8_t device;
        std::uint8_t code;
    };

    bool IsMouseInside() const;
    std::array<bool, KeyCount> ReadKeys(const SInputFrame& frame);
    void UpdateJoystick(std::size_t slot, const SInputFrame& frame);
    void UpdateButtonValues();
    std::uint64_t Collect(std::array<bool, KeyCount> KeyRow<KeyCount>::*keyTable,
                          std::array<bool, IInputDevice::InputCount> Joystick::*joystickTable) const;

    KeyRepeat m_repeatTiming;
    KeyRow<KeyCount> m_keys;
    std::array<bool, KeyCount> m_latched{};  // pressed since the last frame, and perhaps up again
    std::array<IInputDevice*, JoystickCount> m_joysticks{};
    std::array<Joystick, JoystickCount> m_joystickKeys{};
    std::array<std::array<std::uint8_t, IInputDevice::InputCount>, JoystickCount> m_levels{};
    std::vector<KeyMapEntry> m_keyMap;

    std::uint64_t m_held = 0;
    std::uint64_t m_pushed = 0;
    std::uint64_t m_repeat = 0;
    std::uint64_t m_released = 0;
    std::array<std::uint8_t, 64> m_values{};

    SIZE m_client;
    POINT m_mouse;
    std::optional<std::uint32_t> m_idleTick;
    std::uint32_t m_idleTime = 0;
};

extern CInputPlus TheInput;
