#include "VirtualJoystick.h"

#include <SDL.h>

#include "pads/PadLibrary.h"

namespace {

/// What a callback answers when all went well. From patch level 50 on, SDL 2 stands on SDL 3, which wants true.
int Success() {
    SDL_version version;
    SDL_GetVersion(&version);
    return version.patch < 50 ? 0 : 1;
}

}  // namespace

VirtualJoystick::VirtualJoystick(Kind kind) {
    StartPadLibrary();
    const bool isPad = kind == Kind::GamePad;
    SDL_VirtualJoystickDesc description{};
    description.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
    description.type = isPad ? SDL_JOYSTICK_TYPE_GAMECONTROLLER : SDL_JOYSTICK_TYPE_UNKNOWN;
    description.naxes = isPad ? SDL_CONTROLLER_AXIS_MAX : 2;
    description.nbuttons = isPad ? SDL_CONTROLLER_BUTTON_MAX : 4;
    description.nhats = isPad ? 0 : 1;
    description.name = "Virtual";
    description.userdata = this;
    description.Rumble = [](void* self, Uint16 low, Uint16 high) {
        static_cast<VirtualJoystick*>(self)->motors = {low, high};
        return Success();
    };
    const int index = SDL_JoystickAttachVirtualEx(&description);
    SDL_Joystick* joystick = SDL_JoystickOpen(index);
    m_joystick = joystick;
    m_instance = SDL_JoystickInstanceID(joystick);
    if (isPad) {
        SetAxis(SDL_CONTROLLER_AXIS_TRIGGERLEFT, INT16_MIN);
        SetAxis(SDL_CONTROLLER_AXIS_TRIGGERRIGHT, INT16_MIN);
    }
}

int VirtualJoystick::Index() const {
    for (int index = 0; index < SDL_NumJoysticks(); ++index) {
        if (SDL_JoystickGetDeviceInstanceID(index) == m_instance) {
            return index;
        }
    }
    return -1;
}

void VirtualJoystick::SetAxis(int axis, std::int16_t value) {
    SDL_JoystickSetVirtualAxis(static_cast<SDL_Joystick*>(m_joystick), axis, value);
    SDL_JoystickUpdate();
}

void VirtualJoystick::SetButton(int button, bool down) {
    SDL_JoystickSetVirtualButton(static_cast<SDL_Joystick*>(m_joystick), button, down);
    SDL_JoystickUpdate();
}

void VirtualJoystick::SetHat(std::uint8_t directions) {
    SDL_JoystickSetVirtualHat(static_cast<SDL_Joystick*>(m_joystick), 0, directions);
    SDL_JoystickUpdate();
}

void VirtualJoystick::Unplug() {
    if (!m_joystick) {
        return;
    }
    SDL_JoystickDetachVirtual(Index());
    SDL_JoystickClose(static_cast<SDL_Joystick*>(m_joystick));
    SDL_JoystickUpdate();
    m_joystick = nullptr;
}
