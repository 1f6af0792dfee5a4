#include "window/GameWindow.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <deque>
#include <utility>

#include "dialogs/GtkLoop.h"
#include "text/Text.h"
#include "threads/Clock.h"
#include "window/KeyCodes.h"
#include "window/KeyNames.h"
#include "window/PowerEvents.h"

namespace {

constexpr std::uint32_t TimerInterval = 100;  // ms
constexpr std::uint32_t DialogSlice = 10;     // ms between two looks at the dialogs' events while waiting
constexpr std::int32_t WheelNotch = 120;
constexpr std::uint8_t Down = 0x80;
constexpr std::uint8_t SwitchedOn = 0x01;

GameWindow::State* theWindow = nullptr;

/// Without a screen nobody manages windows: the focus and the minimised state then follow the calls.
bool IsHeadless() {
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    return driver == "offscreen" || driver == "dummy";
}

/// Connects to the screen at the first call. The connection, and OpenGL with it, stays until the process ends: drivers
/// don't take it well to be unloaded.
bool StartVideo() {
    static const bool started = [] {
        // X11 comes first, as for the dialogs: else neither window can belong to the other. Without a screen none of them
        // starts, while SDL's own choice would go on unseen.
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland,kmsdrm");
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
        SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");
        SDL_SetHint(SDL_HINT_VIDEO_MINIMIZE_ON_FOCUS_LOSS, "0");
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
        return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && SDL_GL_LoadLibrary(nullptr) == 0;
    }();
    return started;
}

void RequestOpenGl33() {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
}

std::uint8_t LockKeysOn(std::uint8_t key) {
    const int on = SDL_GetModState();
    const bool set = (key == VK_CAPITAL && (on & KMOD_CAPS)) || (key == VK_NUMLOCK && (on & KMOD_NUM)) ||
                     (key == VK_SCROLL && (on & KMOD_SCROLL));
    return set ? SwitchedOn : 0;
}

struct SurfaceDeleter {
    void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, SurfaceDeleter>;

struct CursorDeleter {
    void operator()(SDL_Cursor* cursor) const { SDL_FreeCursor(cursor); }
};
using Cursor = std::unique_ptr<SDL_Cursor, CursorDeleter>;

/// The surface reads the image's own pixels.
Surface SurfaceOf(const WindowImage& image) {
    if (image.pixels.size() < static_cast<std::size_t>(image.size.cx) * static_cast<std::size_t>(image.size.cy) ||
        image.pixels.empty()) {
        return nullptr;
    }
    return Surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint32_t*>(image.pixels.data()), image.size.cx,
                                                      image.size.cy, 32, image.size.cx * 4, SDL_PIXELFORMAT_ARGB8888));
}

bool IsPress(const SDL_Event& event) {
    return (event.type == SDL_KEYDOWN && event.key.repeat == 0) || event.type == SDL_MOUSEBUTTONDOWN;
}

/// A hand presses them together with the key that they change, in any order.
bool ChangesOthers(std::uint8_t key) {
    return key == VK_TAB || (key >= VK_LSHIFT && key <= VK_RMENU);
}

std::int32_t CeilDiv(std::int32_t a, std::int32_t b) {
    return a >= 0 ? (a + b - 1) / b : -(-a / b);
}
std::int32_t FloorDiv(std::int32_t a, std::int32_t b) {
    return -CeilDiv(-a, b);
}

}  // namespace

struct GameWindow::State {
    SDL_Window* window = nullptr;
    Uint32 postedEvent = 0;
    bool headless = false;

    std::deque<WindowEvent> waiting;
    KeyTable keys{};
    KeyTable seen{};           ///< The keys as the last frame saw them.
    std::uint8_t pressed = 0;  ///< The key or mouse button that this frame sees go down.
    bool collecting = false;   ///< What SDL had at the frame's beginning; what comes from then on is for the next one.
    bool behind = false;       ///< Something waits for the next frame.
    std::array<std::uint8_t, SDL_NUM_SCANCODES> pressedAs{};  ///< What a key's press was reported as.
    bool focused = false;
    bool minimised = false;
    bool fullScreen = false;
    std::uint32_t exposures = 0;
    bool timer = false;
    bool appearing = false;  ///< As a window, but the first report of its place is still to come.
    std::uint32_t lastTimer = 0;
    POINT framedPosition;
    POINT mouse;                        ///< In the picture, as this frame sees it.
    bool mouseLost = false;             ///< With the focus, while a button was down: SDL doesn't know where it is.
    std::optional<POINT> placedCursor;  ///< Where the program put the cursor, until the mouse reports a movement.
    Cursor cursor;
    std::optional<PowerEvents> power;

    ~State() {
        if (window != nullptr) {
            SDL_DestroyWindow(window);
        }
    }

    void Push(WindowEvent::Type type) {
        WindowEvent event;
        event.type = type;
        waiting.push_back(event);
    }
    void PushKey(WindowEvent::Type type, std::uint8_t key, bool repeated) {
        WindowEvent event;
        event.type = type;
        event.key = key;
        event.repeated = repeated;
        event.alt = (keys[VK_MENU] & Down) != 0;
        event.control = (keys[VK_CONTROL] & Down) != 0;
        waiting.push_back(event);
    }
    void SetKey(std::uint8_t key, bool down);
    void Press(std::uint8_t key, bool repeated);
    void MoveTo(POINT position);
    void SeeMouse(POINT inWindow);
    void SetFocused(bool focus);
    void SetMinimised(bool minimise);

    std::uint8_t KeyOf(const SDL_Event& event) const;
    bool HasComeUp(std::uint8_t key) const { return (seen[key] & ~keys[key] & Down) != 0; }
    bool MustWait(const SDL_Event& event) const;
    bool TakeNext();
    void EndFrame();
    void Take(const SDL_Event& event);
    void TakeWindowEvent(const SDL_WindowEvent& event);
    void KeepSize() const;
    void TakeMove(POINT position);
    void TakeKey(const SDL_KeyboardEvent& event);
    void TakeButton(const SDL_MouseButtonEvent& event);
    void TakeWheel(const SDL_MouseWheelEvent& event);
    void TakeTimer();

    POINT ReadMouse() const;
    RECT PictureArea() const;
    POINT ToClient(POINT inWindow) const;
    POINT ToWindow(POINT inClient) const;
};

/// The keys that exist twice also count under their common code.
void GameWindow::State::SetKey(std::uint8_t key, bool down) {
    keys[key] = down ? Down : 0;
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
    if (!focus) {
        mouseLost = ((keys[VK_LBUTTON] | keys[VK_RBUTTON] | keys[VK_MBUTTON]) & Down) != 0;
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
            SDL_RestoreWindow(window);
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

/// Window managers offer to maximise only what can change its size; this one doesn't, all the same.
void GameWindow::State::KeepSize() const {
    const bool isCovering = (SDL_GetWindowFlags(window) & (SDL_WINDOW_MAXIMIZED | SDL_WINDOW_FULLSCREEN)) != 0;
    if (!fullScreen && !isCovering) {
        SDL_SetWindowSize(window, ClientWidth, ClientHeight);
    }
}

/// A window that appears or leaves the full screen gets its frame only then, which moves it a little: it is put in its
/// place once more, or it would wander each time.
void GameWindow::State::TakeMove(POINT position) {
    if (fullScreen || minimised) {
        return;
    }
    if (std::exchange(appearing, false)) {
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
    const bool forgotten = event.repeat != 0 && (keys[reported] & Down) == 0;
    if (reported != 0 && !forgotten) {
        Press(reported, event.repeat != 0);
    }
}

void GameWindow::State::TakeButton(const SDL_MouseButtonEvent& event) {
    SeeMouse({event.x, event.y});
    const std::uint8_t key = VirtualKeyFromSdlButton(event.button);
    if (event.type == SDL_MOUSEBUTTONUP) {
        SetKey(key, false);
    } else if (key != 0) {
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

/// However long a frame takes, it sees the keys and the mouse as they were at one moment, and no press is lost between
/// two frames: Enter must not choose before Down has moved the focus, Shift not come up before the arrow was seen that it
/// changes, and a click counts where it was made. The pressed key itself may go on: tapped again and again in a long
/// pause, it counts once, and not in the screens that come then.
bool GameWindow::State::MustWait(const SDL_Event& event) const {
    if (event.type == SDL_MOUSEMOTION) {
        return pressed != 0 || HasComeUp(VK_LBUTTON) || HasComeUp(VK_RBUTTON) || HasComeUp(VK_MBUTTON);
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
    if (const std::uint8_t key = KeyOf(event); IsPress(event) && !ChangesOthers(key)) {
        pressed = key;
    }
    Take(event);
    return true;
}

void GameWindow::State::EndFrame() {
    if (!std::exchange(behind, false)) {
        mouse = ReadMouse();
    }
    seen = keys;
    if (pressed != 0) {
        seen[pressed] = Down;  // also when it is up again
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

GameWindow::GameWindow() : m_state(std::make_unique<State>()) {
    theWindow = m_state.get();
}

GameWindow::~GameWindow() {
    theWindow = nullptr;
}

std::unique_ptr<GameWindow> GameWindow::Create(std::u16string_view title, POINT position) {
    if (!StartVideo() || theWindow != nullptr) {
        return nullptr;
    }
    RequestOpenGl33();
    std::unique_ptr<GameWindow> made(new GameWindow);
    State& state = *made->m_state;
    state.window = SDL_CreateWindow(ToUtf8(title).c_str(), position.x, position.y, ClientWidth, ClientHeight,
                                    SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN | SDL_WINDOW_RESIZABLE);
    if (state.window == nullptr) {
        return nullptr;
    }
    SDL_StopTextInput();  // keys are commands here: no input method takes them
    state.postedEvent = SDL_RegisterEvents(1);
    state.headless = IsHeadless();
    state.framedPosition = position;
    if (!state.headless) {
        state.power.emplace(
            [&state](bool sleeps) { state.Push(sleeps ? WindowEvent::Type::Suspend : WindowEvent::Type::Resume); });
    }
    return made;
}

void GameWindow::SetTitle(std::u16string_view title) {
    SDL_SetWindowTitle(m_state->window, ToUtf8(title).c_str());
}

void GameWindow::Show(bool show) {
    if (show) {
        m_state->appearing |= (SDL_GetWindowFlags(m_state->window) & SDL_WINDOW_HIDDEN) != 0;
        SDL_ShowWindow(m_state->window);
    } else {
        SDL_HideWindow(m_state->window);
    }
    if (m_state->headless) {
        m_state->SetFocused(show);
    }
}

void GameWindow::Raise() {
    SDL_RaiseWindow(m_state->window);
}

void GameWindow::Minimise() {
    if (m_state->headless) {
        m_state->SetMinimised(true);
        return m_state->SetFocused(false);
    }
    SDL_MinimizeWindow(m_state->window);
}

void GameWindow::Restore() {
    if (m_state->headless) {
        m_state->SetMinimised(false);
        return m_state->SetFocused(true);
    }
    SDL_RestoreWindow(m_state->window);
}

bool GameWindow::IsMinimised() const {
    return m_state->minimised;
}
bool GameWindow::HasFocus() const {
    return m_state->focused;
}
bool GameWindow::IsFullScreen() const {
    return m_state->fullScreen;
}
std::uint32_t GameWindow::CountExposures() const {
    return m_state->exposures;
}
RECT GameWindow::GetPictureArea() const {
    return m_state->PictureArea();
}

bool GameWindow::SetFullScreen(bool fullScreen) {
    State& state = *m_state;
    if (fullScreen == state.fullScreen) {
        return true;
    }
    const bool before = std::exchange(state.fullScreen, fullScreen);  // first: moves reported from here on don't count
    if (SDL_SetWindowFullscreen(state.window, fullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0) != 0) {
        state.fullScreen = before;
        return false;
    }
    if (!fullScreen) {
        state.appearing = true;
        SDL_SetWindowSize(state.window, ClientWidth, ClientHeight);
        SDL_SetWindowPosition(state.window, state.framedPosition.x, state.framedPosition.y);
    }
    return true;
}

POINT GameWindow::GetPosition() const {
    return m_state->framedPosition;
}

void GameWindow::SetPosition(POINT position) {
    m_state->framedPosition = position;
    if (!m_state->fullScreen) {
        SDL_SetWindowPosition(m_state->window, position.x, position.y);
    }
}

WindowEvent GameWindow::PollEvent() {
    State& state = *m_state;
    while (state.waiting.empty() && state.TakeNext()) {
    }
    if (state.waiting.empty()) {
        ServeGtkEvents();
        state.TakeTimer();
    }
    if (state.waiting.empty()) {
        state.EndFrame();
        return {};
    }
    const WindowEvent next = state.waiting.front();
    state.waiting.pop_front();
    return next;
}

void GameWindow::WaitEvent(std::uint32_t milliseconds) {
    State& state = *m_state;
    if (state.timer) {
        const std::uint32_t sinceTimer = Clock::Now() - state.lastTimer;
        milliseconds = std::min(milliseconds, TimerInterval - std::min(sinceTimer, TimerInterval));
    }
    if (Clock::IsStepping()) {
        if (state.waiting.empty() && !SDL_PollEvent(nullptr)) {
            Clock::Sleep(milliseconds);
        }
        return;
    }
    const Uint64 end = SDL_GetTicks64() + milliseconds;
    for (Uint64 now = SDL_GetTicks64(); state.waiting.empty() && now < end; now = SDL_GetTicks64()) {
        ServeGtkEvents();
        const Uint64 left = end - now;
        const Uint64 slice = IsGtkStarted() ? std::min<Uint64>(left, DialogSlice) : left;
        if (SDL_WaitEventTimeout(nullptr, static_cast<int>(std::min<Uint64>(slice, 60'000))) != 0) {
            return;
        }
    }
}

void GameWindow::PostMessage(std::uint32_t message, std::intptr_t value) {
    SDL_Event event{};
    event.type = m_state->postedEvent;
    event.user.code = static_cast<Sint32>(message);
    event.user.data1 = reinterpret_cast<void*>(value);
    SDL_PushEvent(&event);
}

void GameWindow::StartTimer() {
    m_state->timer = true;
    m_state->lastTimer = Clock::Now();
}

void GameWindow::StopTimer() {
    m_state->timer = false;
}

GameWindow::KeyTable GameWindow::GetKeyTable() const {
    KeyTable keys = m_state->keys;
    for (const std::uint8_t lock : {VK_CAPITAL, VK_NUMLOCK, VK_SCROLL}) {
        keys[lock] |= LockKeysOn(lock);
    }
    return keys;
}

void GameWindow::ForgetKey(std::uint8_t virtualKey) {
    m_state->SetKey(virtualKey, false);
}

POINT GameWindow::GetCursor() const {
    return m_state->placedCursor.value_or(m_state->mouse);
}

void GameWindow::SetCursor(POINT position) {
    m_state->placedCursor = position;
    if (m_state->headless) {
        return m_state->MoveTo(position);
    }
    const POINT inWindow = m_state->ToWindow(position);
    SDL_WarpMouseInWindow(m_state->window, inWindow.x, inWindow.y);
}

void GameWindow::SetTextInput(const std::optional<RECT>& caret) {
    if (!caret) {
        SDL_StopTextInput();
        return;
    }
    const POINT start = m_state->ToWindow({caret->left, caret->top}),
                end = m_state->ToWindow({caret->right, caret->bottom});
    const SDL_Rect place{start.x, start.y, end.x - start.x, end.y - start.y};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}

void GameWindow::ShowCursor(bool show) {
    SDL_ShowCursor(show ? SDL_ENABLE : SDL_DISABLE);
}

void GameWindow::SetCursorImage(const WindowImage& image) {
    const Surface surface = SurfaceOf(image);
    Cursor cursor(surface ? SDL_CreateColorCursor(surface.get(), image.hotSpot.x, image.hotSpot.y) : nullptr);
    SDL_SetCursor(cursor ? cursor.get() : SDL_GetDefaultCursor());
    m_state->cursor = std::move(cursor);
}

void GameWindow::SetBusyCursor() {
    Cursor cursor(SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_WAITARROW));
    if (cursor) {
        SDL_SetCursor(cursor.get());
        m_state->cursor = std::move(cursor);
    }
}

void GameWindow::SetIcon(const WindowImage& image) {
    if (const Surface surface = SurfaceOf(image)) {
        SDL_SetWindowIcon(m_state->window, surface.get());
    }
}

void GameWindow::HoldOffScreenSaver(bool hold) {
    if (hold) {
        SDL_DisableScreenSaver();
    } else {
        SDL_EnableScreenSaver();
    }
}

void GameWindow::HoldOffSleep(bool hold) {
    if (m_state->power) {
        m_state->power->HoldOffSleep(hold);
    }
}

SDL_Window* GameWindow::Native() const {
    return m_state->window;
}

std::optional<DesktopInfo> GetDesktopInfo() {
    SDL_DisplayMode mode;
    if (!StartVideo() || SDL_GetDesktopDisplayMode(0, &mode) != 0) {
        return std::nullopt;
    }
    SDL_Rect all{};
    for (int monitor = 0; monitor < SDL_GetNumVideoDisplays(); ++monitor) {
        SDL_Rect bounds;
        if (SDL_GetDisplayBounds(monitor, &bounds) == 0) {
            SDL_UnionRect(&all, &bounds, &all);
        }
    }
    DesktopInfo info;
    info.width = all.w;
    info.height = all.h;
    const bool hasName = mode.format != SDL_PIXELFORMAT_UNKNOWN;  // formats with 30 bits have none
    info.bitsPerPixel = hasName ? SDL_BYTESPERPIXEL(mode.format) * 8 : 32;
    info.workArea = GetMonitorWorkArea(0).value_or(RECT{0, 0, all.w, all.h});
    return info;
}

std::optional<RECT> GetMonitorWorkArea(std::uint32_t monitor) {
    const int index = static_cast<int>(monitor);
    SDL_Rect area;
    if (!StartVideo() || SDL_GetDisplayUsableBounds(index, &area) != 0) {
        return std::nullopt;
    }
    if (SDL_RectEmpty(&area)) {  // with a panel between two screens, window managers name the area of one only
        SDL_GetDisplayBounds(index, &area);
    }
    return RECT{area.x, area.y, area.x + area.w, area.y + area.h};
}

SDL_Window* GetShownWindow() {
    const bool isShown = theWindow != nullptr && (SDL_GetWindowFlags(theWindow->window) & SDL_WINDOW_SHOWN) != 0;
    return isShown ? theWindow->window : nullptr;
}

void ServeWindowBehindDialog() {
    if (theWindow == nullptr) {
        return;
    }
    const auto isForDialog = [](const WindowEvent& event) {
        using enum WindowEvent::Type;
        return event.type == CloseRequested || event.type == KeyDown || event.type == MouseDown ||
               event.type == MouseWheel || event.type == MaximiseRequested;
    };
    std::deque<WindowEvent>& waiting = theWindow->waiting;
    const std::size_t before = waiting.size();
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        theWindow->Take(event);
    }
    waiting.erase(std::remove_if(waiting.begin() + static_cast<std::ptrdiff_t>(before), waiting.end(), isForDialog),
                  waiting.end());
}

void InjectKey(std::uint8_t virtualKey, bool down) {
    if (theWindow == nullptr) {
        return;
    }
    if (down) {
        theWindow->Press(virtualKey, false);
    } else {
        theWindow->SetKey(virtualKey, false);
    }
}

void InjectMouseMove(POINT position) {
    if (theWindow != nullptr) {
        theWindow->placedCursor = position;
        theWindow->MoveTo(position);
    }
}

void InjectEvent(const WindowEvent& event) {
    if (theWindow != nullptr) {
        theWindow->waiting.push_back(event);
    }
}
