#include "window/KeyNames.h"

#include <SDL_mouse.h>

#include <algorithm>
#include <span>

#include "window/KeyCodes.h"

namespace {

struct KeyPair {
    int from;
    std::uint8_t to;
};

/// By the character that the layout gives the key.
constexpr KeyPair Punctuation[] = {
    {';', VK_OEM_1},      {'=', VK_OEM_PLUS}, {',', VK_OEM_COMMA}, {'-', VK_OEM_MINUS},
    {'.', VK_OEM_PERIOD}, {'/', VK_OEM_2},    {'`', VK_OEM_3},     {'[', VK_OEM_4},
    {'\\', VK_OEM_5},     {']', VK_OEM_6},    {'\'', VK_OEM_7},
};

/// By the key's place on the keyboard.
constexpr KeyPair Places[] = {
    {SDL_SCANCODE_BACKSPACE, VK_BACK},
    {SDL_SCANCODE_TAB, VK_TAB},
    {SDL_SCANCODE_RETURN, VK_RETURN},
    {SDL_SCANCODE_KP_ENTER, VK_RETURN},
    {SDL_SCANCODE_PAUSE, VK_PAUSE},
    {SDL_SCANCODE_CAPSLOCK, VK_CAPITAL},
    {SDL_SCANCODE_ESCAPE, VK_ESCAPE},
    {SDL_SCANCODE_INTERNATIONAL4, VK_CONVERT},
    {SDL_SCANCODE_INTERNATIONAL5, VK_NONCONVERT},
    {SDL_SCANCODE_SPACE, VK_SPACE},
    {SDL_SCANCODE_PAGEUP, VK_PRIOR},
    {SDL_SCANCODE_PAGEDOWN, VK_NEXT},
    {SDL_SCANCODE_END, VK_END},
    {SDL_SCANCODE_HOME, VK_HOME},
    {SDL_SCANCODE_LEFT, VK_LEFT},
    {SDL_SCANCODE_UP, VK_UP},
    {SDL_SCANCODE_RIGHT, VK_RIGHT},
    {SDL_SCANCODE_DOWN, VK_DOWN},
    {SDL_SCANCODE_PRINTSCREEN, VK_SNAPSHOT},
    {SDL_SCANCODE_INSERT, VK_INSERT},
    {SDL_SCANCODE_DELETE, VK_DELETE},
    {SDL_SCANCODE_HELP, VK_HELP},
    {SDL_SCANCODE_LGUI, VK_LWIN},
    {SDL_SCANCODE_RGUI, VK_RWIN},
    {SDL_SCANCODE_APPLICATION, VK_APPS},
    {SDL_SCANCODE_KP_MULTIPLY, VK_MULTIPLY},
    {SDL_SCANCODE_KP_PLUS, VK_ADD},
    {SDL_SCANCODE_KP_MINUS, VK_SUBTRACT},
    {SDL_SCANCODE_KP_DIVIDE, VK_DIVIDE},
    {SDL_SCANCODE_NUMLOCKCLEAR, VK_NUMLOCK},
    {SDL_SCANCODE_SCROLLLOCK, VK_SCROLL},
    {SDL_SCANCODE_LSHIFT, VK_LSHIFT},
    {SDL_SCANCODE_RSHIFT, VK_RSHIFT},
    {SDL_SCANCODE_LCTRL, VK_LCONTROL},
    {SDL_SCANCODE_RCTRL, VK_RCONTROL},
    {SDL_SCANCODE_LALT, VK_LMENU},
    {SDL_SCANCODE_RALT, VK_RMENU},
    {SDL_SCANCODE_MODE, VK_RMENU},  // the right Alt where it gives keys a third character
    {SDL_SCANCODE_SEMICOLON, VK_OEM_1},
    {SDL_SCANCODE_EQUALS, VK_OEM_PLUS},
    {SDL_SCANCODE_COMMA, VK_OEM_COMMA},
    {SDL_SCANCODE_MINUS, VK_OEM_MINUS},
    {SDL_SCANCODE_PERIOD, VK_OEM_PERIOD},
    {SDL_SCANCODE_SLASH, VK_OEM_2},
    {SDL_SCANCODE_GRAVE, VK_OEM_3},
    {SDL_SCANCODE_LEFTBRACKET, VK_OEM_4},
    {SDL_SCANCODE_BACKSLASH, VK_OEM_5},
    {SDL_SCANCODE_RIGHTBRACKET, VK_OEM_6},
    {SDL_SCANCODE_APOSTROPHE, VK_OEM_7},
    {SDL_SCANCODE_NONUSBACKSLASH, VK_OEM_102},
};

/// The number pad's digits 0 to 9 and its point while number lock is off.
constexpr std::uint8_t PadWithoutNumLock[] = {VK_INSERT, VK_END,  VK_DOWN, VK_NEXT,  VK_LEFT,  VK_CLEAR,
                                              VK_RIGHT,  VK_HOME, VK_UP,   VK_PRIOR, VK_DELETE};

std::uint8_t Find(std::span<const KeyPair> table, int from) {
    const auto found = std::ranges::find(table, from, &KeyPair::from);
    return found != table.end() ? found->to : std::uint8_t{0};
}

/// 0 to 9, 10 for the point, -1 for all other keys.
int PadDigit(SDL_Scancode place) {
    if (place >= SDL_SCANCODE_KP_1 && place <= SDL_SCANCODE_KP_9) {
        return place - SDL_SCANCODE_KP_1 + 1;
    }
    return place == SDL_SCANCODE_KP_0 ? 0 : place == SDL_SCANCODE_KP_PERIOD ? 10 : -1;
}

/// The key's place on a usual keyboard: layouts may put Escape, Backspace or Ctrl on Caps Lock, or swap Ctrl and Alt.
SDL_Scancode UsualPlace(const SDL_Keysym& key) {
    if (key.sym == SDLK_ESCAPE) {
        return SDL_SCANCODE_ESCAPE;
    }
    if (key.sym == SDLK_BACKSPACE) {
        return SDL_SCANCODE_BACKSPACE;
    }
    const bool isNamedByPlace = key.sym > SDLK_SCANCODE_MASK;
    return isNamedByPlace ? static_cast<SDL_Scancode>(key.sym & ~SDLK_SCANCODE_MASK) : key.scancode;
}

}  // namespace

std::uint8_t VirtualKeyFromSdl(const SDL_Keysym& key) {
    const SDL_Scancode place = UsualPlace(key);
    if (place >= SDL_SCANCODE_1 && place <= SDL_SCANCODE_0) {
        return static_cast<std::uint8_t>('0' + (place - SDL_SCANCODE_1 + 1) % 10);
    }
    if (place >= SDL_SCANCODE_F1 && place <= SDL_SCANCODE_F12) {
        return static_cast<std::uint8_t>(VK_F1 + (place - SDL_SCANCODE_F1));
    }
    if (place >= SDL_SCANCODE_F13 && place <= SDL_SCANCODE_F24) {
        return static_cast<std::uint8_t>(VK_F13 + (place - SDL_SCANCODE_F13));
    }
    if (const int digit = PadDigit(place); digit >= 0) {
        if ((key.mod & KMOD_NUM) == 0) {
            return PadWithoutNumLock[digit];
        }
        return static_cast<std::uint8_t>(digit == 10 ? VK_DECIMAL : VK_NUMPAD0 + digit);
    }
    if (key.sym >= 'a' && key.sym <= 'z') {
        return static_cast<std::uint8_t>(key.sym - 'a' + 'A');
    }
    if (const std::uint8_t found = Find(Punctuation, key.sym); found != 0) {
        return found;
    }
    if (place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_Z) {
        return static_cast<std::uint8_t>('A' + (place - SDL_SCANCODE_A));
    }
    return Find(Places, place);
}

std::uint8_t VirtualKeyFromSdlButton(std::uint8_t button) {
    switch (button) {
        case SDL_BUTTON_LEFT:
            return VK_LBUTTON;
        case SDL_BUTTON_RIGHT:
            return VK_RBUTTON;
        case SDL_BUTTON_MIDDLE:
            return VK_MBUTTON;
        case SDL_BUTTON_X1:
            return VK_XBUTTON1;
        case SDL_BUTTON_X2:
            return VK_XBUTTON2;
        default:
            return 0;
    }
}
