// The one window, its events, and the keyboard and mouse behind it. Main thread only.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string_view>

#include "base/Geometry.h"

struct WindowEvent {
    enum class Type {
        None,
        FocusGained,
        FocusLost,
        CloseRequested,
        Minimised,
        Restored,
        MaximiseRequested,  ///< The window never grows: the game switches to full screen instead.
        DisplayChanged,
        Exposed,    ///< What the window shows was lost and must be presented again.
        KeyDown,    ///< key, repeated, alt, control
        MouseDown,  ///< key: VK_LBUTTON, VK_RBUTTON or VK_MBUTTON
        MouseMove,  ///< position
        MouseLeave,
        MouseWheel,  ///< wheel, in units of 120 a notch
        Timer,       ///< Every 100 ms once started.
        Suspend,     ///< The system goes to sleep. This and Resume come with the timer.
        Resume,
        Posted,  ///< message, value: what PostMessage handed over.
    };

    Type type = Type::None;
    std::uint8_t key = 0;
    bool repeated = false;
    bool alt = false;
    bool control = false;
    POINT position;
    std::int32_t wheel = 0;
    std::uint32_t message = 0;
    std::intptr_t value = 0;
};

/// A small picture for the cursor or the icon: 0xAARRGGBB, row by row.
struct WindowImage {
    SIZE size;
    POINT hotSpot;
    std::span<const std::uint32_t> pixels;
};

class GameWindow {
public:
    static constexpr std::int32_t ClientWidth = 800;
    static constexpr std::int32_t ClientHeight = 600;
    static constexpr RECT ClientRect{0, 0, ClientWidth, ClientHeight};

    /// Hidden, with an 800 x 600 client area, ready for an OpenGL 3.3 core context. Null when the system has no screen
    /// to offer. There is one window at a time.
    static std::unique_ptr<GameWindow> Create(std::u16string_view title, POINT position);
    ~GameWindow();
    GameWindow(const GameWindow&) = delete;
    GameWindow& operator=(const GameWindow&) = delete;

    void SetTitle(std::u16string_view title);
    void Show(bool show);
    // While there is no monitor (see GetDesktopInfo) these three do nothing: SDL would crash.
    void Raise();
    void Minimise();
    void Restore();
    /// Borderless over the whole desktop, or the framed window. Without a monitor SDL crashes here.
    bool SetFullScreen(bool fullScreen);

    bool IsMinimised() const;
    bool HasFocus() const;
    bool IsFullScreen() const;
    /// Where the 800 x 600 picture lies in the window, in its pixels: as large as fits, centred, with its own
    /// proportions.
    RECT GetPictureArea() const;
    /// How often what the window showed was lost: it must be presented again though it is still the same.
    std::uint32_t CountExposures() const;
    POINT GetPosition() const;  ///< Of the framed window, also while full screen.
    void SetPosition(POINT position);

    /// The next event of this frame. After the last one comes Type::None, and then it is time for a frame, which sees
    /// the keys and the mouse as these events have left them. What the player did next waits for the frame after it.
    WindowEvent PollEvent();
    /// Sleeps until there is an event or the time ran out; other event sources of the program run meanwhile.
    void WaitEvent(std::uint32_t milliseconds);
    /// From any thread.
    void PostMessage(std::uint32_t message, std::intptr_t value = 0);
    void StartTimer();
    void StopTimer();

    /// 256 bytes: 0x80 where the key or mouse button is down, 0x01 where a lock key is switched on.
    using KeyTable = std::array<std::uint8_t, 256>;
    KeyTable GetKeyTable() const;
    /// The key counts as up until it is pressed anew.
    void ForgetKey(std::uint8_t virtualKey);
    /// Switches the system's input method on beside the caret, in 800 x 600 units, or off without one. It begins off.
    void SetTextInput(const std::optional<RECT>& caret);
    /// In 800 x 600 units, whatever the window's size on the screen; may lie outside.
    POINT GetCursor() const;
    void SetCursor(POINT position);
    void ShowCursor(bool show);
    void SetCursorImage(const WindowImage& image);  ///< An empty picture gives the system's arrow.
    void SetBusyCursor();
    void SetIcon(const WindowImage& image);
    void HoldOffScreenSaver(bool hold);
    void HoldOffSleep(bool hold);

    /// The SDL window, for the drawing device.
    struct SDL_Window* Native() const;

    struct State;

private:
    GameWindow();
    std::unique_ptr<State> m_state;
};

/// Connects to the screen at the first call. The connection, and OpenGL with it, stays until the process ends: drivers
/// take long to load, and some fail when they are unloaded. False without a screen that OpenGL can draw on.
/// From then on windows and contexts are made for OpenGL 3.3.
bool StartVideo();

/// The size and the colour depth of the desktop.
struct DesktopInfo {
    std::int32_t width = 0, height = 0;  ///< Of all monitors together.
    std::uint32_t bitsPerPixel = 0;
    RECT workArea;  ///< Of the first monitor.
};
/// Nothing while there is no monitor.
std::optional<DesktopInfo> GetDesktopInfo();
std::optional<RECT> GetMonitorWorkArea(std::uint32_t monitor);

/// While a dialog has the player's attention: keeps the window alive and drops what is typed and clicked on it.
void ServeWindowBehindDialog();
/// Null while there is none.
struct SDL_Window* GetShownWindow();

// Input of scripted runs: events and key states as if a player had made them. Without a window nothing happens.
void InjectKey(std::uint8_t virtualKey, bool down);
void InjectMouseMove(POINT position);
void InjectEvent(const WindowEvent& event);
