// The window's inner state: what the player does with it becomes events, and keys and a mouse as each frame sees them.
#pragma once

#include <SDL.h>

#include <array>
#include <cstdint>
#include <deque>
#include <memory>
#include <optional>

#include "window/GameWindow.h"
#include "window/KeyCodes.h"
#include "window/PowerEvents.h"

inline constexpr std::uint8_t KeyIsDown = 0x80;  ///< In a key table.

struct CursorDeleter {
    void operator()(SDL_Cursor* cursor) const { SDL_FreeCursor(cursor); }
};
using Cursor = std::unique_ptr<SDL_Cursor, CursorDeleter>;

struct GameWindow::State {
    static constexpr std::uint32_t TimerInterval = 100;  // ms

    SDL_Window* window = nullptr;
    Uint32 postedEvent = 0;
    bool headless = false;
    bool focused = false;
    bool minimised = false;
    bool fullScreen = false;
    std::uint32_t exposures = 0;
    POINT framedPosition;
    /// When the first collection began since it appeared or left the full screen.
    std::optional<std::uint32_t> settlingSince;
    Cursor cursor;
    std::optional<PowerEvents> power;

    std::deque<WindowEvent> waiting;
    bool timer = false;
    std::uint32_t lastTimer = 0;

    // What the next frame sees.
    KeyTable keys{};
    POINT mouse;                        ///< In the picture.
    bool mouseLost = false;             ///< With the focus, while a button was down: SDL doesn't know where it is.
    std::optional<POINT> placedCursor;  ///< Where the program put the cursor, until the mouse reports a movement.
    std::uint8_t pressed = 0;           ///< The key or mouse button that goes down.

    // It sees the events that SDL had when their collection began, up to one that must wait for a later frame.
    bool collecting = false;
    std::uint32_t collectedAt = 0;  ///< When a collection last began.
    std::uint32_t focusedAt = 0;    ///< When the one began in which the focus last came or went.
    bool stalled = false;           ///< The one before was long ago.
    bool behind = false;            ///< An event must wait.

    KeyTable seen{};                                          ///< The keys as the last frame saw them.
    std::array<std::uint8_t, SDL_NUM_SCANCODES> pressedAs{};  ///< What a key's press was reported as.

    ~State() {
        if (window != nullptr && SDL_GetNumVideoDisplays() > 0) {  // SDL would crash without a monitor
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
        event.alt = (keys[VK_MENU] & KeyIsDown) != 0;
        event.control = (keys[VK_CONTROL] & KeyIsDown) != 0;
        waiting.push_back(event);
    }
    void SetKey(std::uint8_t key, bool down);
    void Press(std::uint8_t key, bool repeated);
    void MoveTo(POINT position);
    void SeeMouse(POINT inWindow);
    void SetFocused(bool focus);
    void SetMinimised(bool minimise);

    std::uint8_t KeyOf(const SDL_Event& event) const;
    bool HasComeUp(std::uint8_t key) const { return (seen[key] & ~keys[key] & KeyIsDown) != 0; }
    bool HoldsMouse() const;
    bool MustWait(const SDL_Event& event) const;
    bool TakeNext();
    void BeginFrame();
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
