#include "window/WindowState.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "dialogs/AboveGame.h"
#include "threads/Clock.h"
#include "window/KeyNames.h"

namespace {

constexpr std::int32_t WheelNotch = 120;
constexpr std::uint32_t LongPause = 500;  // ms
constexpr std::uint32_t Settling = 1000;  // ms; by then the window manager has given a window its frame
constexpr std::uint32_t Reaction = 250;   // ms that a player needs to see that the window has come back, and to click
constexpr std::int32_t Tremble = 4;       // pixels by which the mouse may move though the hand means to keep still

bool IsPress(const SDL_Event& event) {
    return (event.type == SDL_KEYDOWN && event.key.repeat == 0) || event.type == SDL_MOUSEBUTTONDOWN;
}

/// Modifier keys, and Tab, with which the party runs. A hand presses them and the key that they change in any order.
bool ChangesOthers(std::uint8_t key) {
    return key == VK_TAB || (key >= VK_LSHIFT && key <= VK_RMENU);
}

bool IsNear(POINT a, POINT b) {
    return std::abs(a.x - b.x) <= Tremble && std::abs(a.y - b.y) <= Tremble;
}

std::int32_t CeilDiv(std::int32_t a, std::int32_t b) {
    return a >= 0 ? (a + b - 1) / b : -(-a / b);
}
std::int32_t FloorDiv(std::int32_t a, std::int32_t b) {
    return -CeilDiv(-a, b);
}

}  // namespace

/// The keys that exist twice also count under their common code.
void GameWindow::State::SetKey(std::uint8_t key, bool down) {
    keys[key] = down ? KeyIsDown : 0;
    struct Pair {
        std::uint8_t left, right, common;
    };
    static constexpr Pair Pairs[] = {
        {VK_LSHIFT, VK_RSHIFT, VK_SHIFT}, {VK_LCONTROL, VK_RCONTROL, VK_CONTROL}, {VK_LMENU, VK_RMENU, VK_MENU}};
    for (const Pair& pair : Pairs) {
        if (key == pair.left || key == pair.right) {
            keys[pair.common] = keys[pair.left] | keys[pair.right];
        }
    }
}

void GameWindow::State::Press(std::uint8_t key, bool repeated) {
    SetKey(key, true);
    if (key == VK_XBUTTON1 || key == VK_XBUTTON2) {
        return;
    }
    const bool button = key == VK_LBUTTON || key == VK_RBUTTON || key == VK_MBUTTON;
    static constexpr std::uint8_t Common[] = {VK_SHIFT, VK_SHIFT, VK_CONTROL, VK_CONTROL, VK_MENU, VK_MENU};
    const std::uint8_t reported = key >= VK_LSHIFT && key <= VK_RMENU ? Common[key - VK_LSHIFT] : key;
    PushKey(button ? WindowEvent::Type::MouseDown : WindowEvent::Type::KeyDown, reported, repeated);
}

void GameWindow::State::MoveTo(POINT position) {
    WindowEvent event;
    event.type = WindowEvent::Type::MouseMove;
    event.position = position;
    waiting.push_back(event);
}

void GameWindow::State::SeeMouse(POINT inWindow) {
    mouse = ToClient(inWindow);
    mouseLost = false;
}

void GameWindow::State::SetFocused(bool focus) {
    if (focus == focused) {
        return;
    }
    focused = focus;
    focusedAt = collectedAt;
    if (!focus) {
        mouseLost = ((keys[VK_LBUTTON] | keys[VK_RBUTTON] | keys[VK_MBUTTON]) & KeyIsDown) != 0;
        keys = {};  // SDL lets go of the keyboard's, but nobody tells of a mouse button that comes up elsewhere
    }
    Push(focus ? WindowEvent::Type::FocusGained : WindowEvent::Type::FocusLost);
}

void GameWindow::State::SetMinimised(bool minimise) {
    if (minimise == minimised) {
        return;
    }
    minimised = minimise;
    Push(minimise ? WindowEvent::Type::Minimised : WindowEvent::Type::Restored);
}

void GameWindow::State::TakeWindowEvent(const SDL_WindowEvent& event) {
    switch (event.event) {
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            return SetFocused(true);
        case SDL_WINDOWEVENT_FOCUS_LOST:
            return SetFocused(false);
        case SDL_WINDOWEVENT_CLOSE:
            return Push(WindowEvent::Type::CloseRequested);
        case SDL_WINDOWEVENT_MINIMIZED:
            return SetMinimised(true);
        case SDL_WINDOWEVENT_RESTORED:
            return SetMinimised(false);
        case SDL_WINDOWEVENT_MAXIMIZED:
            if (GetDesktopInfo()) {  // or SDL would crash
                SDL_RestoreWindow(window);
            }
            return Push(WindowEvent::Type::MaximiseRequested);
        case SDL_WINDOWEVENT_LEAVE:
            return Push(WindowEvent::Type::MouseLeave);
        case SDL_WINDOWEVENT_SHOWN:
            ++exposures;
            return;
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            ++exposures;
            return KeepSize();
        case SDL_WINDOWEVENT_EXPOSED:
            ++exposures;
            return Push(WindowEvent::Type::Exposed);
        case SDL_WINDOWEVENT_MOVED:
            return TakeMove({event.data1, event.data2});
        default:
            return;
    }
}

/// Window managers maximise only windows that can change their size. So this one can, but asks for its own again.
void GameWindow::State::KeepSize() const {
    const bool isCovering = (SDL_GetWindowFlags(window) & (SDL_WINDOW_MAXIMIZED | SDL_WINDOW_FULLSCREEN)) != 0;
    if (!fullScreen && !isCovering) {
        AskForSize(window, ClientWidth, ClientHeight);
    }
}

/// A window that appears or leaves the full screen gets its frame some moments later, which moves it a little: until
/// then it is put back in its place, or it would wander each time.
void GameWindow::State::TakeMove(POINT position) {
    const bool isMaximised = PictureArea() != ClientRect;  // some window managers report the place before they say so
    if (fullScreen || minimised || isMaximised) {
        return;
    }
    if (!settlingSince || Clock::Now() - *settlingSince < Settling) {
        SDL_SetWindowPosition(window, framedPosition.x, framedPosition.y);
        return;
    }
    framedPosition = position;
}

void GameWindow::State::TakeKey(const SDL_KeyboardEvent& event) {
    std::uint8_t& reported = pressedAs[event.keysym.scancode];
    if (event.type == SDL_KEYUP) {
        SetKey(reported, false);
        reported = 0;
        return;
    }
    if (reported == 0) {
        reported = VirtualKeyFromSdl(event.keysym);
    }
    const bool forgotten = event.repeat != 0 && (keys[reported] & KeyIsDown) == 0;
    if (reported != 0 && !forgotten) {
        Press(reported, event.repeat != 0);
    }
}

/// The click that brings the window back isn't for the game, which never hears of it. Some window managers report it
/// before the focus, others up to a fifth of a second later. Where the focus follows the mouse, a real click in that
/// time is lost, too. To look whether a button is down then doesn't help: the click may be over, or not reported yet.
void GameWindow::State::TakeButton(const SDL_MouseButtonEvent& event) {
    SeeMouse({event.x, event.y});
    const std::uint8_t key = VirtualKeyFromSdlButton(event.button);
    const bool isForGame = focused && collectedAt - focusedAt >= Reaction;
    if (event.type == SDL_MOUSEBUTTONUP) {
        SetKey(key, false);
    } else if (key != 0 && isForGame) {
        Press(key, false);
    }
}

void GameWindow::State::TakeWheel(const SDL_MouseWheelEvent& event) {
    WindowEvent wheel;
    wheel.type = WindowEvent::Type::MouseWheel;
    wheel.wheel = static_cast<std::int32_t>(std::lround(event.preciseY * static_cast<float>(WheelNotch)));
    if (wheel.wheel != 0) {
        waiting.push_back(wheel);
    }
}

/// What an event presses or lets go; 0 for all others.
std::uint8_t GameWindow::State::KeyOf(const SDL_Event& event) const {
    switch (event.type) {
        case SDL_KEYDOWN:
        case SDL_KEYUP: {
            const std::uint8_t reported = pressedAs[event.key.keysym.scancode];
            return reported != 0 ? reported : VirtualKeyFromSdl(event.key.keysym);
        }
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            return VirtualKeyFromSdlButton(event.button.button);
        default:
            return 0;
    }
}

/// Whether the frame is to see the mouse where it was when something was pressed or let go. When the program itself has
/// moved the cursor, that is reported at once: later, it would look like a movement of the player's.
bool GameWindow::State::HoldsMouse() const {
    return !stalled && !placedCursor &&
           (pressed != 0 || HasComeUp(VK_LBUTTON) || HasComeUp(VK_RBUTTON) || HasComeUp(VK_MBUTTON));
}

/// Whether the event is for a later frame. However long a frame takes, it sees the keys and the mouse as they were at
/// one moment: Enter must not choose before Down has moved the focus, Shift not come up before the arrow was seen that
/// it changes, and a click counts where it was made. The pressed key itself may go on, or quick taps would pile up and
/// act when the hand has stopped.
/// After a long pause everything comes at once: whoever taps through it means what he has seen, not the screens that
/// come then.
bool GameWindow::State::MustWait(const SDL_Event& event) const {
    if (stalled) {
        return false;
    }
    if (event.type == SDL_MOUSEMOTION) {
        return HoldsMouse() && !IsNear(ToClient({event.motion.x, event.motion.y}), mouse);
    }
    const std::uint8_t key = KeyOf(event);
    if (IsPress(event)) {
        return !ChangesOthers(key) && (HasComeUp(key) || (pressed != 0 && key != pressed));
    }
    return ChangesOthers(key) && pressed != 0;
}

bool GameWindow::State::TakeNext() {
    if (!std::exchange(collecting, true)) {
        SDL_PumpEvents();
        const std::uint32_t now = Clock::Now();
        stalled = now - std::exchange(collectedAt, now) > LongPause;
        settlingSince = settlingSince.value_or(now);
    }
    SDL_Event event;
    if (SDL_PeepEvents(&event, 1, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) <= 0) {
        return false;
    }
    behind = MustWait(event);
    Uint32 first = SDL_FIRSTEVENT;
    Uint32 last = SDL_LASTEVENT;
    if (behind) {
        first = last = postedEvent;  // what the program tells itself doesn't wait
    }
    if (SDL_PeepEvents(&event, 1, SDL_GETEVENT, first, last) <= 0) {
        return false;
    }
    if (event.type == SDL_MOUSEMOTION && HoldsMouse()) {
        return true;  // the hand trembles: if that waited, quick clicks would pile up and act when the hand has stopped
    }
    if (const std::uint8_t key = KeyOf(event); IsPress(event) && !ChangesOthers(key)) {
        pressed = key;
    }
    Take(event);
    return true;
}

void GameWindow::State::BeginFrame() {
    if (!std::exchange(behind, false)) {
        mouse = ReadMouse();
    }
    seen = keys;
    if (pressed != 0) {
        seen[pressed] = KeyIsDown;  // also when it is up again
    }
    pressed = 0;
    collecting = false;
}

void GameWindow::State::Take(const SDL_Event& event) {
    switch (event.type) {
        case SDL_WINDOWEVENT:
            return TakeWindowEvent(event.window);
        case SDL_DISPLAYEVENT:
            return Push(WindowEvent::Type::DisplayChanged);
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            return TakeKey(event.key);
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            return TakeButton(event.button);
        case SDL_MOUSEMOTION:
            placedCursor.reset();
            SeeMouse({event.motion.x, event.motion.y});
            return MoveTo(mouse);
        case SDL_MOUSEWHEEL:
            return TakeWheel(event.wheel);
        default:
            break;
    }
    if (event.type == postedEvent) {
        WindowEvent posted;
        posted.type = WindowEvent::Type::Posted;
        posted.message = static_cast<std::uint32_t>(event.user.code);
        posted.value = reinterpret_cast<std::intptr_t>(event.user.data1);
        waiting.push_back(posted);
    }
}

/// The timer reports only when nothing else is waiting, and never makes up for lost ticks.
void GameWindow::State::TakeTimer() {
    const std::uint32_t now = Clock::Now();
    if (timer && now - lastTimer >= TimerInterval) {
        lastTimer = now;
        Push(WindowEvent::Type::Timer);
        if (power) {
            power->Serve();
        }
    }
}

POINT GameWindow::State::ReadMouse() const {
    POINT position;
    if ((SDL_GetMouseFocus() == window && !mouseLost) || headless) {
        SDL_GetMouseState(&position.x, &position.y);
    } else {
        POINT corner;
        SDL_GetGlobalMouseState(&position.x, &position.y);
        SDL_GetWindowPosition(window, &corner.x, &corner.y);
        position = {position.x - corner.x, position.y - corner.y};
    }
    return ToClient(position);
}

RECT GameWindow::State::PictureArea() const {
    int width = ClientWidth;
    int height = ClientHeight;
    SDL_GetWindowSize(window, &width, &height);
    width = std::max(width, 1);
    height = std::max(height, 1);
    const bool wide = width * ClientHeight > height * ClientWidth;
    const std::int32_t w = wide ? std::max(height * ClientWidth / ClientHeight, 1) : width;
    const std::int32_t h = wide ? height : std::max(width * ClientHeight / ClientWidth, 1);
    const std::int32_t left = (width - w) / 2;
    const std::int32_t top = (height - h) / 2;
    return {left, top, left + w, top + h};
}

POINT GameWindow::State::ToClient(POINT inWindow) const {
    const RECT area = PictureArea();
    return {FloorDiv((inWindow.x - area.left) * ClientWidth, area.Width()),
            FloorDiv((inWindow.y - area.top) * ClientHeight, area.Height())};
}

/// Rounded up, so that ToClient gives back the same point on a larger screen.
POINT GameWindow::State::ToWindow(POINT inClient) const {
    const RECT area = PictureArea();
    return {area.left + CeilDiv(inClient.x * area.Width(), ClientWidth),
            area.top + CeilDiv(inClient.y * area.Height(), ClientHeight)};
}
