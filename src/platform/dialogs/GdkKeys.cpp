#include "dialogs/GdkKeys.h"

#include <SDL_keyboard.h>
#include <gdk/gdk.h>

#include <algorithm>
#include <string>
#include <string_view>

#include "window/KeyNames.h"

namespace {

struct KeyPlace {
    guint key;
    SDL_Scancode place;
};

/// Keys whose names differ between the two libraries; the number pad as it is without number lock.
constexpr KeyPlace Places[] = {
    {GDK_KEY_ISO_Left_Tab, SDL_SCANCODE_TAB},
    {GDK_KEY_Shift_L, SDL_SCANCODE_LSHIFT},
    {GDK_KEY_Shift_R, SDL_SCANCODE_RSHIFT},
    {GDK_KEY_Control_L, SDL_SCANCODE_LCTRL},
    {GDK_KEY_Control_R, SDL_SCANCODE_RCTRL},
    {GDK_KEY_Alt_L, SDL_SCANCODE_LALT},
    {GDK_KEY_Alt_R, SDL_SCANCODE_RALT},
    {GDK_KEY_ISO_Level3_Shift, SDL_SCANCODE_RALT},
    {GDK_KEY_Super_L, SDL_SCANCODE_LGUI},
    {GDK_KEY_Super_R, SDL_SCANCODE_RGUI},
    {GDK_KEY_Menu, SDL_SCANCODE_APPLICATION},
    {GDK_KEY_Print, SDL_SCANCODE_PRINTSCREEN},
    {GDK_KEY_Henkan, SDL_SCANCODE_INTERNATIONAL4},
    {GDK_KEY_Muhenkan, SDL_SCANCODE_INTERNATIONAL5},
    {GDK_KEY_KP_Enter, SDL_SCANCODE_KP_ENTER},
    {GDK_KEY_KP_Multiply, SDL_SCANCODE_KP_MULTIPLY},
    {GDK_KEY_KP_Add, SDL_SCANCODE_KP_PLUS},
    {GDK_KEY_KP_Subtract, SDL_SCANCODE_KP_MINUS},
    {GDK_KEY_KP_Divide, SDL_SCANCODE_KP_DIVIDE},
    {GDK_KEY_KP_Insert, SDL_SCANCODE_KP_0},
    {GDK_KEY_KP_End, SDL_SCANCODE_KP_1},
    {GDK_KEY_KP_Down, SDL_SCANCODE_KP_2},
    {GDK_KEY_KP_Next, SDL_SCANCODE_KP_3},
    {GDK_KEY_KP_Left, SDL_SCANCODE_KP_4},
    {GDK_KEY_KP_Begin, SDL_SCANCODE_KP_5},
    {GDK_KEY_KP_Right, SDL_SCANCODE_KP_6},
    {GDK_KEY_KP_Home, SDL_SCANCODE_KP_7},
    {GDK_KEY_KP_Up, SDL_SCANCODE_KP_8},
    {GDK_KEY_KP_Prior, SDL_SCANCODE_KP_9},
    {GDK_KEY_KP_Delete, SDL_SCANCODE_KP_PERIOD},
};

/// What the keys write in the United States, from the digits down. SDL calls their places by these characters.
constexpr std::string_view WritingKeys = "1234567890-=  qwertyuiop[]  asdfghjkl;'` \\zxcvbnm,./";
constexpr std::size_t FirstWritingKey = 10, KeyBesideShift = 94;  // as GDK's hardware_keycode

/// The place of a key that writes other characters in other layouts. Unknown for all other keys.
SDL_Scancode WritingPlaceOf(std::size_t hardwareKey) {
    if (hardwareKey == KeyBesideShift) {
        return SDL_SCANCODE_NONUSBACKSLASH;
    }
    const std::size_t index = hardwareKey - FirstWritingKey;
    return index < WritingKeys.size() ? SDL_GetScancodeFromName(std::string(1, WritingKeys[index]).c_str())
                                      : SDL_SCANCODE_UNKNOWN;
}

/// What the key gives without Shift and number lock.
guint PlainKey(const GdkEventKey& event) {
    const GdkKeymapKey key{event.hardware_keycode, 0, 0};  // of the first layout: in others, many keys have no entry
    const guint plain = gdk_keymap_lookup_key(gdk_keymap_get_for_display(gdk_display_get_default()), &key);
    return plain != 0 ? plain : gdk_keyval_to_lower(event.keyval);
}

SDL_Scancode PlaceOf(guint key) {
    const auto found = std::ranges::find(Places, key, &KeyPlace::key);
    if (found != std::end(Places)) {
        return found->place;
    }
    const gchar* const gdkName = gdk_keyval_name(key);
    std::string name = gdkName != nullptr ? gdkName : "";
    std::erase(name, '_');  // "Page_Up" is "PageUp"
    return SDL_GetScancodeFromName(name.c_str());
}

}  // namespace

std::uint8_t VirtualKeyFromGdk(const GdkEventKey& event) {
    const guint key = PlainKey(event);
    const bool isShift = key == GDK_KEY_Shift_L || key == GDK_KEY_ISO_Level3_Shift;  // some layouts have one on "<"
    SDL_Keysym converted{};
    converted.scancode = WritingPlaceOf(event.hardware_keycode);
    if (converted.scancode != SDL_SCANCODE_UNKNOWN && !isShift) {
        converted.sym = SDL_GetKeyFromScancode(converted.scancode);  // what the game's window sees
        return VirtualKeyFromSdl(converted);
    }
    const bool isOnNumberPad = key >= GDK_KEY_KP_Space && key <= GDK_KEY_KP_Equal;  // other keys write "/" and "-", too
    converted.scancode = PlaceOf(key);
    converted.sym = isOnNumberPad ? SDLK_UNKNOWN : static_cast<SDL_Keycode>(gdk_keyval_to_unicode(key));
    converted.mod = (event.state & GDK_MOD2_MASK) != 0 ? KMOD_NUM : KMOD_NONE;
    return VirtualKeyFromSdl(converted);
}
