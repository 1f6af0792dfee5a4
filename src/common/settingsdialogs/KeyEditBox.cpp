#include "KeyEditBox.h"

#include <algorithm>
#include <utility>

#include "systemoption/KeyAssignNames.h"
#include "window/KeyCodes.h"

namespace {

struct ModifierKey {
    std::uint8_t left, right, key;
    CKeyEditBox::Modifier modifier;
};
constexpr ModifierKey ModifierKeys[] = {
    {VK_LCONTROL, VK_RCONTROL, VK_CONTROL, CKeyEditBox::Ctrl},
    {VK_LSHIFT, VK_RSHIFT, VK_SHIFT, CKeyEditBox::Shift},
    {VK_LMENU, VK_RMENU, VK_MENU, CKeyEditBox::Alt},
};

const ModifierKey* FindModifier(std::uint8_t key) {
    const auto* const found = std::ranges::find_if(ModifierKeys, [key](const ModifierKey& modifier) {
        return key == modifier.left || key == modifier.right || key == modifier.key;
    });
    return found != std::end(ModifierKeys) ? found : nullptr;
}

}  // namespace

void CKeyEditBox::Attach(DialogControl& field, SettingDevice device, std::uint32_t modifiers,
                         std::span<CJoyStick> joysticks) {
    m_field = &field;
    m_device = device;
    m_modifiers = modifiers;
    m_joysticks = joysticks;
}

void CKeyEditBox::SetKey(const SKeyAssignKey& key) {
    m_key = key;
    std::u16string name;
    if (!key.IsUnassigned()) {
        KeyAssignKeyName(name, key);
    }
    m_field->SetText(name);
}

void CKeyEditBox::Take(const SKeyAssignKey& key) {
    if (key != m_key) {
        SetKey(key);
    }
}

void CKeyEditBox::OnKey(const DialogKey& key) {
    const ModifierKey* const modifier = FindModifier(key.key);
    if (modifier != nullptr && (m_modifiers & modifier->modifier) != 0) {
        m_held = key.down ? m_held | modifier->modifier : m_held & ~modifier->modifier;
    }
    if (m_device != SettingDevice::Keyboard || !key.down || key.repeated || key.key == 0) {
        return;
    }
    SKeyAssignKey taken = SKeyAssignKey::Of(SKeyAssignKey::Keyboard, modifier != nullptr ? modifier->key : key.key);
    if (modifier == nullptr) {
        taken.ctrl = (m_held & Ctrl) != 0;
        taken.shift = (m_held & Shift) != 0;
        taken.alt = (m_held & Alt) != 0;
    }
    std::u16string name;
    if (KeyAssignKeyName(name, taken)) {  // a key without a name can't be assigned
        Take(taken);
    }
}

void CKeyEditBox::Poll() {
    if (!m_field->HasFocus()) {
        return;
    }
    if (m_device == SettingDevice::Pad) {
        m_pad.Update(PollInterval, false);
        for (std::uint32_t button = 0; button < C360ButtonCount; ++button) {
            if ((m_pad.GetPressed() & C360ButtonMask(button)) != 0) {
                return Take(SKeyAssignKey::Of(SKeyAssignKey::FirstPad, button));
            }
        }
    } else if (m_device == SettingDevice::Joystick && m_joystick < m_joysticks.size()) {
        IInputDevice::Inputs inputs;
        if (!m_joysticks[m_joystick].Poll(inputs)) {
            return;
        }
        const CJoyStick::Inputs before = std::exchange(m_before, inputs);
        for (std::uint32_t input = 0; input < CJoyStick::InputCount; ++input) {
            if (inputs.down[input] && !before.down[input]) {  // a lever may rest at its end
                return Take(
                    SKeyAssignKey::Of(SKeyAssignKey::FirstJoystick + static_cast<std::uint32_t>(m_joystick), input));
            }
        }
    }
}
