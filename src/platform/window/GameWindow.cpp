#include "window/GameWindow.h"

#include <SDL.h>

#include <algorithm>
#include <deque>
#include <utility>

#include "dialogs/GtkLoop.h"
#include "text/Text.h"
#include "threads/Clock.h"
#include "window/KeyCodes.h"
#include "window/WindowState.h"

namespace {

constexpr std::uint32_t DialogSlice = 10;  // ms between two looks at the dialogs' events while waiting
constexpr std::uint8_t SwitchedOn = 0x01;

GameWindow::State* theWindow = nullptr;

/// Without a screen nobody manages windows: the focus and the minimised state then follow the calls.
bool IsHeadless() {
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    return driver == "offscreen" || driver == "dummy";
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

/// The surface reads the image's own pixels.
Surface SurfaceOf(const WindowImage& image) {
    if (image.pixels.size() < static_cast<std::size_t>(image.size.cx) * static_cast<std::size_t>(image.size.cy) ||
        image.pixels.empty()) {
        return nullptr;
    }
    return Surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<std::uint32_t*>(image.pixels.data()), image.size.cx,
                                                      image.size.cy, 32, image.size.cx * 4, SDL_PIXELFORMAT_ARGB8888));
}

}  // namespace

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
        if ((SDL_GetWindowFlags(m_state->window) & SDL_WINDOW_HIDDEN) != 0) {
            m_state->settlingSince.reset();
        }
        SDL_ShowWindow(m_state->window);
    } else {
        SDL_HideWindow(m_state->window);
    }
    if (m_state->headless) {
        m_state->SetFocused(show);
    }
}

void GameWindow::Raise() {
    if (GetDesktopInfo()) {
        SDL_RaiseWindow(m_state->window);
    }
}

void GameWindow::Minimise() {
    if (m_state->headless) {
        m_state->SetMinimised(true);
        return m_state->SetFocused(false);
    }
    if (GetDesktopInfo()) {
        SDL_MinimizeWindow(m_state->window);
    }
}

void GameWindow::Restore() {
    if (m_state->headless) {
        m_state->SetMinimised(false);
        return m_state->SetFocused(true);
    }
    if (GetDesktopInfo()) {
        SDL_RestoreWindow(m_state->window);
    }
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
        state.settlingSince.reset();
        SDL_SetWindowSize(state.window, ClientWidth, ClientHeight);
        SDL_PumpEvents();  // tells SDL how wide the window's new frame is, which it needs to place the window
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
        state.BeginFrame();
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
        milliseconds = std::min(milliseconds, State::TimerInterval - std::min(sinceTimer, State::TimerInterval));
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

bool StartVideo() {
    static const bool started = [] {
        // X11 comes first, as for the dialogs: else neither window can belong to the other. Without a screen none of
        // them starts, while SDL's own choice would go on unseen.
        if (const char* const wanted = SDL_GetHint(SDL_HINT_VIDEODRIVER); wanted == nullptr || *wanted == '\0') {
            SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "x11,wayland,kmsdrm", SDL_HINT_OVERRIDE);
        }
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
        SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");
        SDL_SetHint(SDL_HINT_VIDEO_MINIMIZE_ON_FOCUS_LOSS, "0");
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0 || SDL_GL_LoadLibrary(nullptr) != 0) {
            return false;
        }
        RequestOpenGl33();
        return true;
    }();
    return started;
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
