// The main window as the game's rooms see it: its state, its cursor and its wheel. Main thread only, but for
// IsMainThread.
#pragma once

#include <cstdint>

#include "base/Geometry.h"

class GameWindow;

/// Null before the window exists and after it was closed.
extern GameWindow* TheMainWindow;

/// What GameWindow::PostMessage carries to the main loop.
enum class MainWindowMessage : std::uint32_t {
    ToggleScreenMode = 0x8000,
    Quit = 0x8001,  ///< At once, without asking.
};
void PostToMainWindow(MainWindowMessage message);

/// Frames only run while all of these are true.
struct SAppReady {
    bool loopRunning = false;
    bool desktopUsable = false;
    bool modeInPlace = false;  ///< Not while the screen mode changes.
    bool notMinimised = false;
    bool All() const { return loopRunning && desktopUsable && modeInPlace && notMinimised; }
};

/// How the program stands, for the frame and for screens that adapt to it.
struct SAppState {
    SAppReady ready;
    bool windowFocused = false;
    bool justActivated = false;        ///< In the first frame after the focus came back.
    bool quitAccepted = false;         ///< The player agreed to quit: frames go on in the background until the end.
    bool fullScreenOnly = false;       ///< The desktop can't hold the window.
    bool cheat = false;                ///< Started with the option for testers; the scenario sees it.
    bool mouseMode = false;            ///< In this frame the player moves or presses the mouse.
    bool configuring = false;          ///< The settings dialog works beside the game: frames go on without the focus.
    bool adventureRunning = false;     ///< Play time counts.
    bool drawsOnlyWhatIsRead = false;  ///< For scripted runs: the window stays empty.
    std::uint32_t frameInterval = 0;   ///< ms; 0 leaves it to the settings.
};
extern SAppState TheAppState;

/// Frames run: the window is there, ready, and not paused in the background.
bool AppIsActive();
/// Shows the recorded exit error, if any, and ends the game without asking.
void AppRequestQuit();

/// The thread that called MarkMainThread.
bool IsMainThread();
void MarkMainThread();

// The cursor moves by itself to the default choice of a dialog, when the player wants that.
void CursorGlideStart(std::int32_t x, std::int32_t y);
/// True in the frame in which the movement ended or was cancelled.
bool CursorGlideUpdate(std::uint32_t elapsed);
void CursorGlideCancel();
bool CursorGlideIsActive();

/// Of this frame, positive away from the player.
std::int32_t GetMouseWheelNotches();
/// Whether these notches begin a new movement of the hand. Two fingers on a touchpad send dozens in one, some of them
/// after they have left it.
bool IsMouseWheelStart();
std::uint32_t GetWheelScrollLines();
void MouseWheelTurned(std::int32_t delta);       ///< 120 a notch.
void MouseWheelEndFrame(std::uint32_t elapsed);  ///< How long this frame was.

/// GameCursorShape is the game's own cursor; all other numbers show the system's arrow.
void SetCursorShape(std::uint32_t shape);
