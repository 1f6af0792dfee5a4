#include "pads/Joystick.h"

#include <algorithm>
#include <cstring>
#include <deque>
#include <mutex>
#include <optional>

#include "pads/PadLibrary.h"
#include "text/Text.h"

namespace {

constexpr std::size_t MaxAxes = 16;  // as the system numbers them; eight are used
constexpr std::size_t EventBufferSize = 32;

/// Controllers that can't steer a menu.
bool IsOtherKind(SDL_JoystickType type) {
    switch (type) {
        case SDL_JOYSTICK_TYPE_WHEEL:
        case SDL_JOYSTICK_TYPE_DANCE_PAD:
        case SDL_JOYSTICK_TYPE_GUITAR:
        case SDL_JOYSTICK_TYPE_DRUM_KIT:
        case SDL_JOYSTICK_TYPE_THROTTLE:
            return true;
        default:
            return false;
    }
}

/// What an axis of the system is to the game.
struct AxisRole {
    std::size_t axis = 0;
    bool isTrigger = false;  ///< Rests at its lowest value.

    std::int32_t Convert(std::int32_t value) const {
        constexpr std::int32_t Range = JoystickState::AxisRange;
        if (isTrigger) {
            return (value - INT16_MIN) * Range / (INT16_MAX - INT16_MIN);
        }
        return std::max(value * Range / INT16_MAX, -Range);
    }
};

/// Known controllers have the same order whichever driver reads them; others keep the driver's.
std::array<AxisRole, MaxAxes> RolesOfAxes(SDL_GameController* controller) {
    struct Known {
        SDL_GameControllerAxis axis;
        AxisRole role;
    };
    static constexpr Known KnownAxes[] = {
        {SDL_CONTROLLER_AXIS_LEFTX, {0, false}},      {SDL_CONTROLLER_AXIS_LEFTY, {1, false}},
        {SDL_CONTROLLER_AXIS_TRIGGERLEFT, {2, true}}, {SDL_CONTROLLER_AXIS_RIGHTX, {3, false}},
        {SDL_CONTROLLER_AXIS_RIGHTY, {4, false}},     {SDL_CONTROLLER_AXIS_TRIGGERRIGHT, {5, true}},
    };
    std::array<AxisRole, MaxAxes> roles;
    std::array<bool, MaxAxes> isKnown{};
    for (const Known& known : KnownAxes) {
        if (!controller) {
            break;
        }
        const SDL_GameControllerButtonBind bind = SDL_GameControllerGetBindForAxis(controller, known.axis);
        if (bind.bindType == SDL_CONTROLLER_BINDTYPE_AXIS && bind.value.axis < static_cast<int>(MaxAxes)) {
            const auto axis = static_cast<std::size_t>(bind.value.axis);
            roles[axis] = known.role;
            isKnown[axis] = true;
        }
    }
    std::size_t next = controller ? std::size(KnownAxes) : 0;
    for (std::size_t axis = 0; axis < MaxAxes; ++axis) {
        if (!isKnown[axis]) {
            roles[axis] = {next++, false};
        }
    }
    return roles;
}

std::int32_t AngleOfHat(std::uint8_t hat) {
    switch (hat) {
        case SDL_HAT_UP:
            return 0;
        case SDL_HAT_RIGHTUP:
            return 4500;
        case SDL_HAT_RIGHT:
            return 9000;
        case SDL_HAT_RIGHTDOWN:
            return 13500;
        case SDL_HAT_DOWN:
            return 18000;
        case SDL_HAT_LEFTDOWN:
            return 22500;
        case SDL_HAT_LEFT:
            return 27000;
        case SDL_HAT_LEFTUP:
            return 31500;
        default:
            return JoystickState::Centred;
    }
}

/// The motor of a force-feedback joystick: it pushes against the player's hand instead of shaking.
class ConstantForce {
public:
    explicit ConstantForce(SDL_Joystick* joystick) : m_haptic(SDL_HapticOpenFromJoystick(joystick)) {
        if (m_haptic && (SDL_HapticQuery(m_haptic.get()) & SDL_HAPTIC_CONSTANT) == 0) {
            m_haptic.reset();
        }
        if (m_haptic) {
            SDL_HapticEffect effect = Describe(0, 0, 0, 0);
            m_effect = SDL_HapticNewEffect(m_haptic.get(), &effect);
        }
    }

    bool IsAvailable() const { return m_effect >= 0; }
    bool Push(std::int32_t strength, std::int32_t x, std::int32_t y, std::uint32_t duration) {
        SDL_HapticEffect effect = Describe(strength, x, y, duration);
        return SDL_HapticUpdateEffect(m_haptic.get(), m_effect, &effect) == 0 &&
               SDL_HapticRunEffect(m_haptic.get(), m_effect, 1) == 0;
    }
    void Stop() { SDL_HapticStopEffect(m_haptic.get(), m_effect); }

private:
    struct Closer {
        void operator()(SDL_Haptic* haptic) const { SDL_HapticClose(haptic); }
    };

    static SDL_HapticEffect Describe(std::int32_t strength, std::int32_t x, std::int32_t y, std::uint32_t duration) {
        SDL_HapticEffect effect{};
        effect.type = SDL_HAPTIC_CONSTANT;
        effect.constant.direction.type = SDL_HAPTIC_CARTESIAN;
        effect.constant.direction.dir[0] = x;
        effect.constant.direction.dir[1] = y;
        effect.constant.length = duration;
        effect.constant.level = static_cast<Sint16>(strength * INT16_MAX / 10000);
        return effect;
    }

    std::unique_ptr<SDL_Haptic, Closer> m_haptic;
    int m_effect = -1;
};

}  // namespace

std::vector<JoystickInfo> ListJoysticks(std::size_t limit) {
    struct Found {
        SDL_JoystickGUID id;
        JoystickInfo info;
    };
    StartPadLibrary();
    const PadLock lock;
    SDL_JoystickUpdate();  // finds what was connected
    std::vector<Found> found;
    for (int device = 0; device < SDL_NumJoysticks(); ++device) {
        if (IsOtherKind(SDL_JoystickGetDeviceType(device))) {
            continue;
        }
        const char* name = SDL_JoystickNameForIndex(device);
        found.push_back(
            {SDL_JoystickGetDeviceGUID(device), {FromUtf8(name ? name : ""), SDL_JoystickGetDeviceInstanceID(device)}});
    }
    std::stable_sort(found.begin(), found.end(), [](const Found& a, const Found& b) {
        return std::memcmp(a.id.data, b.id.data, sizeof a.id.data) < 0;
    });
    std::vector<JoystickInfo> list;
    for (Found& joystick : found) {
        if (list.size() < limit) {
            list.push_back(std::move(joystick.info));
        }
    }
    return list;
}

class Joystick::Device {
public:
    static std::unique_ptr<Device> Open(std::int32_t listed) {
        StartPadLibrary();
        const PadLock lock;
        SDL_JoystickID instance = listed;
        if (const auto same = std::ranges::find(All(), listed, &Device::m_listed); same != All().end()) {
            if (!(*same)->IsAttached()) {
                (*same)->Reconnect();  // nobody reads it while another controller is chosen, or none
            }
            instance = (*same)->m_instance;
        }
        auto device = std::make_unique<Device>(listed);
        for (int index = 0; index < SDL_NumJoysticks(); ++index) {
            if (SDL_JoystickGetDeviceInstanceID(index) == instance && device->OpenIndex(index)) {
                return device;
            }
        }
        return nullptr;
    }

    explicit Device(std::int32_t listed) : m_listed(listed) {
        const PadLock lock;
        All().push_back(this);
        SDL_AddEventWatch(OnEvent, this);
    }
    ~Device() {
        SDL_DelEventWatch(OnEvent, this);
        const PadLock lock;
        std::erase(All(), this);
    }
    Device(const Device&) = delete;
    Device& operator=(const Device&) = delete;

    bool Read(JoystickState& state) {
        const PadLock lock;
        SDL_JoystickUpdate();
        if (!IsAttached() && !Reconnect()) {
            return false;
        }
        SDL_Joystick* joystick = m_joystick.get();
        state = {};
        const int axes = std::min(SDL_JoystickNumAxes(joystick), static_cast<int>(MaxAxes));
        for (int i = 0; i < axes; ++i) {
            const AxisRole& role = m_roles[static_cast<std::size_t>(i)];
            if (role.axis < state.axes.size()) {
                state.axes[role.axis] = role.Convert(SDL_JoystickGetAxis(joystick, i));
            }
        }
        for (std::size_t i = 0; i < state.hats.size() && static_cast<int>(i) < SDL_JoystickNumHats(joystick); ++i) {
            state.hats[i] = AngleOfHat(SDL_JoystickGetHat(joystick, static_cast<int>(i)));
        }
        for (std::size_t i = 0; i < state.buttons.size(); ++i) {
            state.buttons[i] = SDL_JoystickGetButton(joystick, static_cast<int>(i)) != 0;
        }
        return true;
    }

    std::vector<JoystickEvent> TakeEvents() {
        const std::lock_guard lock(m_eventLock);
        std::vector<JoystickEvent> events(m_events.begin(), m_events.end());
        m_events.clear();
        return events;
    }

    bool HasForce() const {
        return IsAttached() && (m_force->IsAvailable() || SDL_JoystickHasRumble(m_joystick.get()));
    }

    bool SetForce(std::int32_t strength, std::int32_t x, std::int32_t y, std::uint32_t duration) {
        const PadLock lock;
        if (m_force->IsAvailable()) {
            return m_force->Push(strength, x, y, duration);
        }
        const auto speed = static_cast<std::uint16_t>(strength * UINT16_MAX / 10000);
        return SDL_JoystickRumble(m_joystick.get(), speed, speed, duration) == 0;
    }
    void StopForce() {
        const PadLock lock;
        if (m_force->IsAvailable()) {
            m_force->Stop();
        } else {
            SDL_JoystickRumble(m_joystick.get(), 0, 0, 0);
        }
    }

private:
    struct Closer {
        void operator()(SDL_Joystick* joystick) const { SDL_JoystickClose(joystick); }
        void operator()(SDL_GameController* controller) const { SDL_GameControllerClose(controller); }
    };

    /// All that are open, guarded by PadLock.
    static std::vector<Device*>& All() {
        static std::vector<Device*> devices;
        return devices;
    }

    bool IsAttached() const { return SDL_JoystickGetAttached(m_joystick.get()); }

    /// To the system, a joystick that was plugged in again is another one of the same make.
    bool Reconnect() {
        const SDL_JoystickGUID make = SDL_JoystickGetGUID(m_joystick.get());
        for (int index = 0; index < SDL_NumJoysticks(); ++index) {
            const SDL_JoystickGUID other = SDL_JoystickGetDeviceGUID(index);
            const SDL_JoystickID instance = SDL_JoystickGetDeviceInstanceID(index);
            const bool isTaken = std::ranges::any_of(All(), [this, instance](const Device* device) {
                return device->m_instance == instance && device->m_listed != m_listed;
            });
            if (!isTaken && std::memcmp(make.data, other.data, sizeof make.data) == 0 && OpenIndex(index)) {
                return true;
            }
        }
        return false;
    }

    bool OpenIndex(int index) {
        std::unique_ptr<SDL_Joystick, Closer> joystick(SDL_JoystickOpen(index));
        if (!joystick) {
            return false;
        }
        m_force.reset();  // before its joystick goes
        m_joystick = std::move(joystick);
        m_instance = SDL_JoystickInstanceID(m_joystick.get());
        const std::unique_ptr<SDL_GameController, Closer> controller(
            SDL_IsGameController(index) ? SDL_GameControllerOpen(index) : nullptr);
        m_roles = RolesOfAxes(controller.get());
        m_force.emplace(m_joystick.get());
        return true;
    }

    /// On whichever thread looks at the joysticks.
    static int OnEvent(void* self, SDL_Event* event) {
        static_cast<Device*>(self)->TakeEvent(*event);
        return 1;
    }

    void TakeEvent(const SDL_Event& event) {
        if (event.type == SDL_JOYAXISMOTION && event.jaxis.which == m_instance && event.jaxis.axis < MaxAxes) {
            const AxisRole& role = m_roles[event.jaxis.axis];
            if (role.axis < JoystickState{}.axes.size()) {
                Keep({JoystickEvent::Kind::Axis, static_cast<std::uint32_t>(role.axis),
                      role.Convert(event.jaxis.value)});
            }
        } else if (event.type == SDL_JOYHATMOTION && event.jhat.which == m_instance) {
            Keep({JoystickEvent::Kind::Hat, event.jhat.hat, AngleOfHat(event.jhat.value)});
        } else if ((event.type == SDL_JOYBUTTONDOWN || event.type == SDL_JOYBUTTONUP) &&
                   event.jbutton.which == m_instance) {
            Keep({JoystickEvent::Kind::Button, event.jbutton.button, event.jbutton.state});
        }
    }
    void Keep(const JoystickEvent& event) {
        const std::lock_guard lock(m_eventLock);
        if (m_events.size() < EventBufferSize) {
            m_events.push_back(event);
        }
    }

    std::unique_ptr<SDL_Joystick, Closer> m_joystick;
    SDL_JoystickID m_listed;         ///< Its number when the joysticks were listed.
    SDL_JoystickID m_instance = -1;  ///< Its number now.
    std::array<AxisRole, MaxAxes> m_roles;
    std::optional<ConstantForce> m_force;
    std::mutex m_eventLock;
    std::deque<JoystickEvent> m_events;
};

Joystick::Joystick() = default;
Joystick::~Joystick() = default;
Joystick::Joystick(Joystick&&) noexcept = default;
Joystick& Joystick::operator=(Joystick&&) noexcept = default;

bool Joystick::Open(const JoystickInfo& info) {
    m_device = Device::Open(info.instance);
    return IsOpen();
}

void Joystick::Close() {
    m_device.reset();
}

bool Joystick::Read(JoystickState& state) {
    return m_device && m_device->Read(state);
}

std::vector<JoystickEvent> Joystick::TakeEvents() {
    return m_device ? m_device->TakeEvents() : std::vector<JoystickEvent>();
}

bool Joystick::HasForce() const {
    return m_device && m_device->HasForce();
}

bool Joystick::SetForce(std::int32_t strength, std::int32_t x, std::int32_t y, std::uint32_t duration) {
    return m_device && m_device->SetForce(strength, x, y, duration);
}

void Joystick::StopForce() {
    if (m_device) {
        m_device->StopForce();
    }
}
