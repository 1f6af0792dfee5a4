#include "FrameCost.h"

#include <SDL2/SDL_video.h>

#include <algorithm>
#include <cstdio>
#include <ctime>

#include "Counters.h"
#include "window/GameWindow.h"

namespace {

constexpr int FramesInRun = 20;
constexpr int Runs = 100;
constexpr double LongestSeconds = 5;     // of all runs
constexpr std::uint32_t PointSize = 64;  // enough for every vertex format

double ThreadCpuSeconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

struct FrameSeconds {
    /// Without presenting: there a software driver fills the pixels, which is the same work for everybody.
    double calls = 1e30;
    double all = 1e30;
};

/// The least of what was measured so far and what these frames take.
void MeasureFrames(IBenchFrame& frame, FrameSeconds& least) {
    double calls = 0;
    const double start = ThreadCpuSeconds();
    for (int count = 0; count < FramesInRun; ++count) {
        const double frameStart = ThreadCpuSeconds();
        frame.Draw();
        calls += ThreadCpuSeconds() - frameStart;
        frame.Present();
    }
    least = {std::min(least.calls, calls), std::min(least.all, ThreadCpuSeconds() - start)};
}

}  // namespace

DrawsNeeded::DrawsNeeded(IDirect3DDevice9& device) : m_device(device) {
    device.CreateVertexBuffer(PointSize, 0, 0, D3DPOOL_DEFAULT, m_point);
}

void DrawsNeeded::Draw() {
    m_device.SetStreamSource(m_point, 0, PointSize);
    m_device.DrawPrimitive(D3DPT_POINTLIST, 0, 1);
    void* point = nullptr;
    m_device.SetStreamSource(nullptr, 0, 0);
    m_point->Lock(0, 0, point, 0);
    m_point->Unlock();
}

std::uint8_t NextBlue() {
    static std::uint8_t blue = 0;
    return ++blue;
}

std::string CompareWithOpenGl(const std::function<std::unique_ptr<IBenchFrame>(GameWindow&)>& makeOurs,
                              const std::function<std::unique_ptr<IBenchFrame>(SDL_Window*)>& makeBare) {
    const std::unique_ptr<GameWindow> window = GameWindow::Create(u"Bench", {0, 0});
    if (window == nullptr) {
        return "no screen; SDL_VIDEODRIVER=offscreen does without";
    }
    const std::unique_ptr<IBenchFrame> ours = makeOurs(*window);
    FrameSeconds ourLeast, bareLeast;
    MeasureFrames(*ours, ourLeast);
    std::size_t objects = GlObjectsSoFar();
    std::size_t allocations = AllocationsSoFar();
    MeasureFrames(*ours, ourLeast);
    objects = GlObjectsSoFar() - objects;
    allocations = AllocationsSoFar() - allocations;

    // In turn, so that a busy machine troubles both alike. Each begins by making its own context current.
    const SDL_GLContext context = SDL_GL_CreateContext(window->Native());
    SDL_GL_SetSwapInterval(0);
    const std::unique_ptr<IBenchFrame> bare = makeBare(window->Native());
    const double start = ThreadCpuSeconds();
    for (int run = 0; run < Runs && ThreadCpuSeconds() - start < LongestSeconds; ++run) {
        SDL_GL_MakeCurrent(window->Native(), context);
        MeasureFrames(*bare, bareLeast);
        MeasureFrames(*ours, ourLeast);
    }
    SDL_GL_DeleteContext(context);
    char text[128];
    std::snprintf(text, sizeof text,
                  "%.2f, with its pixels %.2f (%.0f us; %zu allocations, %zu GL objects in %d frames)",
                  ourLeast.calls / bareLeast.calls, ourLeast.all / bareLeast.all, ourLeast.calls / FramesInRun * 1e6,
                  allocations, objects, FramesInRun);
    return text;
}
