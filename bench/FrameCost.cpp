#include "FrameCost.h"

#include <SDL2/SDL_video.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>

#include "Counters.h"
#include "window/GameWindow.h"

namespace {

constexpr int FramesInRun = 20;
constexpr int Runs = 100;

double ThreadCpuSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

/// Without presenting: there a software driver fills the pixels, which is the same work for everybody.
double CpuSecondsOfFrames(IBenchFrame& frame) {
    double seconds = 0;
    for (int count = 0; count < FramesInRun; ++count) {
        const double start = ThreadCpuSeconds();
        frame.Draw();
        seconds += ThreadCpuSeconds() - start;
        frame.Present();
    }
    return seconds;
}

}  // namespace

std::uint8_t NextBlue() {
    static std::uint8_t blue = 0;
    return ++blue;
}

std::string CompareWithOpenGl(const std::function<std::unique_ptr<IBenchFrame>(GameWindow&)>& makeOurs,
                              const std::function<std::unique_ptr<IBenchFrame>(SDL_Window*)>& makeBare) {
    setenv("LP_NUM_THREADS", "0", 1);  // A software driver's threads would be woken at its own moments.
    const std::unique_ptr<GameWindow> window = GameWindow::Create(u"Bench", {0, 0});
    if (window == nullptr) {
        return "no screen; SDL_VIDEODRIVER=offscreen does without";
    }
    const std::unique_ptr<IBenchFrame> ours = makeOurs(*window);
    CpuSecondsOfFrames(*ours);
    std::size_t objects = CountGlObjects();
    std::size_t allocations = CountAllocations();
    CpuSecondsOfFrames(*ours);
    objects = CountGlObjects() - objects;
    allocations = CountAllocations() - allocations;

    // In turn, so that a busy machine troubles both alike. Each begins by making its own context current.
    const SDL_GLContext context = SDL_GL_CreateContext(window->Native());
    SDL_GL_SetSwapInterval(0);
    const std::unique_ptr<IBenchFrame> bare = makeBare(window->Native());
    double ourSeconds = 1e30, bareSeconds = 1e30;
    for (int run = 0; run < Runs; ++run) {
        SDL_GL_MakeCurrent(window->Native(), context);
        bareSeconds = std::min(bareSeconds, CpuSecondsOfFrames(*bare));
        ourSeconds = std::min(ourSeconds, CpuSecondsOfFrames(*ours));
    }
    SDL_GL_DeleteContext(context);
    char text[128];
    std::snprintf(text, sizeof text, "%.2f (%.0f us a frame; %zu allocations, %zu GL objects in %d frames)",
                  ourSeconds / bareSeconds, ourSeconds / FramesInRun * 1e6, allocations, objects, FramesInRun);
    return text;
}
