#include "pads/PadLibrary.h"

void StartPadLibrary() {
    [[maybe_unused]] static const int started = [] {
        // The game decides itself when it listens; the settings read controllers while another window has the focus.
        SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
        return SDL_InitSubSystem(SDL_INIT_JOYSTICK | SDL_INIT_GAMECONTROLLER | SDL_INIT_HAPTIC);
    }();
}
