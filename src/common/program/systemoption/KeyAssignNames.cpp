#include "systemoption/KeyAssignNames.h"

#include <algorithm>

#include "systemoption/KeyAssignInfo.h"
#include "text/Format.h"
#include "window/KeyCodes.h"

namespace {

struct KeyName {
    std::uint32_t key;
    std::u16string_view name;
};

constexpr auto KeyboardNames = std::to_array<KeyName>({
    {SKeyAssignKey::Unassigned, u"<未設定>"},
    {VK_BACK, u"BackSpace"},
    {VK_TAB, u"Tab"},
    {12, u"Clear"},
    {VK_RETURN, u"Enter"},
    {VK_SHIFT, u"Shift"},
    {VK_CONTROL, u"Ctrl"},
    {VK_MENU, u"Alt"},
    {VK_PAUSE, u"Pause"},
    {VK_ESCAPE, u"Esc"},
    {VK_CONVERT, u"Convert"},
    {VK_NONCONVERT, u"NonConvert"},
    {VK_SPACE, u"Space"},
    {VK_PRIOR, u"PageUp"},
    {VK_NEXT, u"PageDown"},
    {VK_END, u"End"},
    {VK_HOME, u"Home"},
    {VK_LEFT, u"←"},
    {VK_UP, u"↑"},
    {VK_RIGHT, u"→"},
    {VK_DOWN, u"↓"},
    {VK_INSERT, u"Insert"},
    {VK_DELETE, u"Delete"},
    {VK_HELP, u"Help"},
    {VK_APPS, u"Apps"},
    {VK_MULTIPLY, u"NumPad *"},
    {VK_ADD, u"NumPad +"},
    {VK_SUBTRACT, u"NumPad -"},
    {VK_DECIMAL, u"NumPad ."},
    {VK_DIVIDE, u"NumPad /"},
    {144, u"NumLock"},
    {VK_SCROLL, u"ScrollLock"},
    {VK_OEM_1, u";"},
    {VK_OEM_PLUS, u"="},
    {VK_OEM_COMMA, u","},
    {VK_OEM_MINUS, u"-"},
    {VK_OEM_PERIOD, u"."},
    {VK_OEM_2, u"/"},
    {VK_OEM_3, u"`"},
    {VK_OEM_4, u"["},
    {VK_OEM_5, u"\\"},
    {VK_OEM_6, u"]"},
    {VK_OEM_7, u"'"},
    {VK_OEM_102, u"<"},
});

constexpr std::uint32_t FirstJoystickButton = 32;
constexpr std::u16string_view JoystickButton = u"按鈕";
constexpr auto JoystickNames = std::to_array<std::u16string_view>({
    u"Ｘ軸(+)",     u"Ｘ軸(-)",     u"Ｙ軸(+)",   u"Ｙ軸(-)",   u"Ｚ軸(+)",   u"Ｚ軸(-)",     u"Ｘ回轉(+)",
    u"Ｘ回轉(-)",   u"Ｙ回轉(+)",   u"Ｙ回轉(-)", u"Ｚ回轉(+)", u"Ｚ回轉(-)", u"Slider 1(+)", u"Slider 2(+)",
    u"Slider 1(-)", u"Slider 2(-)", u"Pov1 ↑",    u"Pov2 ↑",    u"Pov3 ↑",    u"Pov4 ↑",      u"Pov1 →",
    u"Pov2 →",      u"Pov3 →",      u"Pov4 →",    u"Pov1 ↓",    u"Pov2 ↓",    u"Pov3 ↓",      u"Pov4 ↓",
    u"Pov1 ←",      u"Pov2 ←",      u"Pov3 ←",    u"Pov4 ←",
});
static_assert(JoystickNames.size() == FirstJoystickButton);

constexpr auto PadNames = std::to_array<std::u16string_view>({
    u"方向 ↑",    u"方向 ↓",    u"方向 ←",    u"方向 →",    u"Start",     u"Back",      u"左Stick按鈕", u"右Stick按鈕",
    u"LB",        u"RB",        u"A",         u"B",         u"X",         u"Y",         u"LT",          u"RT",
    u"左Stick ←", u"左Stick →", u"左Stick ↑", u"左Stick ↓", u"右Stick ←", u"右Stick →", u"右Stick ↑",   u"右Stick ↓",
});

bool ShowNumber(std::u16string& name, std::uint32_t number) {
    name = Format(u"[@%02x]", number);
    return false;
}

bool IsLetterOrDigit(std::uint32_t key) {
    return (key >= u'0' && key <= u'9') || (key >= u'A' && key <= u'Z');
}

/// Its modifiers, then the key; a key that is a modifier itself stands alone.
bool FullKeyboardName(std::u16string& name, const SKeyAssignKey& key) {
    name.clear();
    const std::uint32_t number = key.Number();
    if (number != VK_SHIFT && number != VK_CONTROL && number != VK_MENU) {
        name += key.ctrl ? u"Ctrl+" : u"";
        name += key.shift ? u"Shift+" : u"";
        name += key.alt ? u"Alt+" : u"";
    }
    std::u16string plain;
    const bool known = KeyboardKeyName(plain, number);
    name += plain;
    return known;
}

}  // namespace

bool KeyboardKeyName(std::u16string& name, std::uint32_t virtualKey) {
    if (IsLetterOrDigit(virtualKey)) {
        name.assign(1, static_cast<char16_t>(virtualKey));
        return true;
    }
    if (virtualKey >= VK_NUMPAD0 && virtualKey <= VK_NUMPAD9) {
        name = Format(u"NumPad %u", virtualKey - VK_NUMPAD0);
        return true;
    }
    if (virtualKey >= VK_F1 && virtualKey <= VK_F24) {
        name = Format(u"F%u", virtualKey - VK_F1 + 1);
        return true;
    }
    const auto found = std::ranges::find(KeyboardNames, virtualKey, &KeyName::key);
    if (found == KeyboardNames.end()) {
        return ShowNumber(name, virtualKey);
    }
    name = found->name;
    return true;
}

bool JoystickCodeName(std::u16string& name, std::uint32_t input) {
    constexpr std::uint32_t ButtonCount = 32;
    if (input >= FirstJoystickButton + ButtonCount) {
        return ShowNumber(name, input);
    }
    name = input < FirstJoystickButton ? std::u16string(JoystickNames[input])
                                       : Format(u"%s %u", JoystickButton, input - FirstJoystickButton + 1);
    return true;
}

bool XInputButtonName(std::u16string& name, std::uint32_t button) {
    if (button >= PadNames.size()) {
        return ShowNumber(name, button);
    }
    name = PadNames[button];
    return true;
}

bool KeyAssignKeyName(std::u16string& name, const SKeyAssignKey& key) {
    if (key.IsUnassigned()) {
        return KeyboardKeyName(name, key.code);
    }
    if (key.Device() == SKeyAssignKey::Keyboard) {
        return FullKeyboardName(name, key);
    }
    if (key.Device() < SKeyAssignKey::FirstPad) {
        return JoystickCodeName(name, key.Number());
    }
    if (key.Device() >= SKeyAssignKey::DeviceEnd) {
        name = u"no device";
        return true;
    }
    if (!XInputButtonName(name, key.Number())) {
        name = Format(u"Button %u", key.Number());
    }
    return true;
}
