// A field that takes the next key, joystick input or pad button instead of text.
#pragma once

#include <cstdint>
#include <span>

#include "SettingPages.h"
#include "dx/360Controller.h"

class CKeyEditBox {
public:
    enum Modifier : std::uint32_t { None = 0, Ctrl = 1, Shift = 2, Alt = 4 };
    static constexpr std::uint32_t PollInterval = 50;  ///< ms

    /// Modifiers in the mask are also stored with the key that is pressed while they are held.
    void Attach(DialogControl& field, SettingDevice device, std::uint32_t modifiers, std::span<CJoyStick> joysticks);
    void SetJoystick(std::size_t number) { m_joystick = number; }
    const SKeyAssignKey& GetKey() const { return m_key; }
    void SetKey(const SKeyAssignKey& key);  ///< Its name appears in the field; an unassigned key empties it.

    void OnKey(const DialogKey& key);
    void Poll();  ///< Reads the pad or joystick, if the field has the focus. Call it every PollInterval.

private:
    void Take(const SKeyAssignKey& key);

    DialogControl* m_field = nullptr;
    SettingDevice m_device = SettingDevice::Keyboard;
    std::uint32_t m_modifiers = None;
    std::uint32_t m_held = None;
    std::span<CJoyStick> m_joysticks;
    std::size_t m_joystick = 0;
    CJoyStick::Inputs m_before;  ///< At the last look at the joystick.
    C360Controller m_pad;
    SKeyAssignKey m_key;
};
