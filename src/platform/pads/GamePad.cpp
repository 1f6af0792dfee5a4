#include "pads/GamePad.h"

#include <algorithm>
#include <atomic>

#include "pads/PadLibrary.h"

namespace {

std::atomic<std::uint32_t> injectedButtons = 0;

struct ButtonBit {
    SDL_GameControllerButton button;
    std::uint32_t bit;
};

constexpr ButtonBit ButtonBits[] = {
    {SDL_CONTROLLER_BUTTON_DPAD_UP, PadButton::Up},
    {SDL_CONTROLLER_BUTTON_DPAD_DOWN, PadButton::Down},
    {SDL_CONTROLLER_BUTTON_DPAD_LEFT, PadButton::Left},
    {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, PadButton::Right},
    {SDL_CONTROLLER_BUTTON_START, PadButton::Start},
    {SDL_CONTROLLER_BUTTON_BACK, PadButton::Back},
    {SDL_CONTROLLER_BUTTON_LEFTSTICK, PadButton::LeftStick},
    {SDL_CONTROLLER_BUTTON_RIGHTSTICK, PadButton::RightStick},
    {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, PadButton::LeftShoulder},
    {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, PadButton::RightShoulder},
    {SDL_CONTROLLER_BUTTON_A, PadButton::A},
    {SDL_CONTROLLER_BUTTON_B, PadButton::B},
    {SDL_CONTROLLER_BUTTON_X, PadButton::X},
    {SDL_CONTROLLER_BUTTON_Y, PadButton::Y},
};

/// SDL counts downwards. The lowest value has no opposite in 16 bits.
std::int16_t Upwards(std::int16_t value) {
    return static_cast<std::int16_t>(std::min(-int{value}, INT16_MAX));
}

}  // namespace

class GamePad::Controller {
public:
    explicit Controller(int number) : m_number(number) { StartPadLibrary(); }

    SGamePadState Read() {
        const PadLock lock;
        SDL_GameControllerUpdate();
        SDL_GameController* controller = Find();
        return controller ? ReadFrom(controller) : SGamePadState{};
    }

    void SetVibration(std::uint16_t left, std::uint16_t right, std::uint32_t duration) {
        const PadLock lock;
        if (SDL_GameController* controller = Find()) {
            SDL_GameControllerRumble(controller, left, right, duration);
        }
    }

private:
    struct Closer {
        void operator()(SDL_GameController* controller) const { SDL_GameControllerClose(controller); }
    };

    /// The open one, or the one that was connected meanwhile.
    SDL_GameController* Find() {
        if (m_controller && SDL_GameControllerGetAttached(m_controller.get())) {
            return m_controller.get();
        }
        m_controller.reset();
        int number = 0;
        for (int device = 0; device < SDL_NumJoysticks(); ++device) {
            if (SDL_IsGameController(device) && number++ == m_number) {
                m_controller.reset(SDL_GameControllerOpen(device));
                break;
            }
        }
        return m_controller.get();
    }

    static SGamePadState ReadFrom(SDL_GameController* controller) {
        SGamePadState state;
        for (const ButtonBit& entry : ButtonBits) {
            state.buttons |= SDL_GameControllerGetButton(controller, entry.button) ? entry.bit : 0;
        }
        state.leftX = SDL_GameControllerGetAxis(controller, SDL_CONTROLLER_AXIS_LEFTX);
        state.leftY = Upwards(SDL_GameControllerGetAxis(controller, SDL_CONTROLLER_AXIS_LEFTY));
        state.rightX = SDL_GameControllerGetAxis(controller, SDL_CONTROLLER_AXIS_RIGHTX);
        state.rightY = Upwards(SDL_GameControllerGetAxis(controller, SDL_CONTROLLER_AXIS_RIGHTY));
        state.leftTrigger = SDL_GameControllerGetAxis(controller, SDL_CONTROLLER_AXIS_TRIGGERLEFT);
        state.rightTrigger = SDL_GameControllerGetAxis(controller, SDL_CONTROLLER_AXIS_TRIGGERRIGHT);
        return state;
    }

    int m_number;
    std::unique_ptr<SDL_GameController, Closer> m_controller;
};

GamePad::GamePad(int number) : m_number(number) {}
GamePad::~GamePad() = default;

GamePad::Controller& GamePad::GetController() {
    std::call_once(m_started, [this] { m_controller = std::make_unique<Controller>(m_number); });
    return *m_controller;
}

SGamePadState GamePad::Read() {
    SGamePadState state = GetController().Read();
    state.buttons |= injectedButtons;
    return state;
}

void GamePad::SetVibration(std::uint16_t left, std::uint16_t right, std::uint32_t duration) {
    GetController().SetVibration(left, right, duration);
}

void InjectPadButtons(std::uint32_t buttons) {
    injectedButtons = buttons;
}
