#include "MainWindow.h"

#include <algorithm>
#include <atomic>
#include <utility>

#include "ExitErrorReport.h"
#include "GameCursor.h"
#include "systemoption/SystemInf.h"
#include "threads/Threads.h"
#include "window/GameWindow.h"

GameWindow* TheMainWindow = nullptr;
SAppState TheAppState;

namespace {

std::atomic<std::uint32_t> mainThread = 0;  // 0: any thread will do, as in tests

struct CursorGlide {
    std::uint32_t elapsed = 0;
    std::uint32_t duration = 0;  // 0: nothing moves
    POINT start;
    POINT target;
    bool cancelled = false;
};
CursorGlide glide;

struct MouseWheel {
    static constexpr std::int32_t Notch = 120;
    static constexpr std::uint32_t ResetTime = 1000;  // ms after which less than a notch is forgotten
    static constexpr std::uint32_t Pause = 130;       // ms without a notch between two movements of the hand

    std::int32_t notches = 0;
    std::int32_t remainder = 0;
    std::uint32_t idleTime = 0;
    std::uint32_t notchAge = Pause;  // ms since the last notch of an earlier frame
};
MouseWheel wheel;

std::int32_t Between(std::int32_t from, std::int32_t to, float share) {
    return static_cast<std::int32_t>(static_cast<float>(from) + share * static_cast<float>(to - from));
}

}  // namespace

void PostToMainWindow(MainWindowMessage message) {
    if (TheMainWindow != nullptr) {
        TheMainWindow->PostMessage(static_cast<std::uint32_t>(message));
    }
}

bool AppIsActive() {
    const bool paused = !TheAppState.windowFocused && TheSystemInf.IsPauseWhenInactive() && !TheAppState.quitAccepted &&
                        !TheAppState.configuring;
    return !paused && TheAppState.ready.All() && TheMainWindow != nullptr && !TheMainWindow->IsMinimised();
}

void AppRequestQuit() {
    ExitErrorReportShow();
    PostToMainWindow(MainWindowMessage::Quit);
}

bool IsMainThread() {
    const std::uint32_t marked = mainThread;
    return marked == 0 || marked == CurrentThreadId();
}

void MarkMainThread() {
    mainThread = CurrentThreadId();
}

void CursorGlideStart(std::int32_t x, std::int32_t y) {
    glide.elapsed = glide.duration = 0;
    if (TheSystemInf.IsCursorAutoMove() && TheMainWindow != nullptr) {
        glide.start = TheMainWindow->GetCursor();
        glide.target = {x, y};
        glide.duration = TheSystemInf.GetCursorMoveTime();
    }
}

bool CursorGlideUpdate(std::uint32_t elapsed) {
    bool ended = std::exchange(glide.cancelled, false);
    if (glide.duration > 0 && TheMainWindow != nullptr) {
        glide.elapsed = std::min(glide.elapsed + elapsed, glide.duration);
        ended |= glide.elapsed == glide.duration;
        const float share = static_cast<float>(glide.elapsed) / static_cast<float>(glide.duration);
        TheMainWindow->SetCursor(
            {Between(glide.start.x, glide.target.x, share), Between(glide.start.y, glide.target.y, share)});
    }
    if (ended) {
        glide.duration = 0;
    }
    return ended;
}

void CursorGlideCancel() {
    if (glide.duration > 0) {
        glide.duration = 0;
        glide.cancelled = true;
    }
}

bool CursorGlideIsActive() {
    return glide.duration > 0;
}

std::int32_t GetMouseWheelNotches() {
    return wheel.notches;
}

bool IsMouseWheelStart() {
    return wheel.notchAge >= MouseWheel::Pause;
}

std::uint32_t GetWheelScrollLines() {
    return 3;  // as desktops have it; there is no setting to read
}

void MouseWheelTurned(std::int32_t delta) {
    wheel.idleTime = 0;
    const std::int32_t total = wheel.remainder + delta;
    if (const std::int32_t notches = total / MouseWheel::Notch; notches != 0) {  // else the frame's earlier ones stay
        wheel.notches = notches;
    }
    wheel.remainder = total % MouseWheel::Notch;
}

void MouseWheelEndFrame(std::uint32_t elapsed) {
    // However long the frame was, the movement may go on in the next one.
    wheel.notchAge = wheel.notches != 0 ? std::min(elapsed, MouseWheel::Pause - 1)
                                        : std::min(wheel.notchAge + elapsed, MouseWheel::Pause);
    wheel.notches = 0;
    wheel.idleTime += elapsed;
    if (wheel.idleTime >= MouseWheel::ResetTime) {
        wheel.idleTime = 0;
        wheel.remainder = 0;
    }
}

void SetCursorShape(std::uint32_t shape) {
    if (TheMainWindow != nullptr) {
        TheMainWindow->SetCursorImage(shape == GameCursorShape ? GetGameCursor() : WindowImage{});
    }
}
