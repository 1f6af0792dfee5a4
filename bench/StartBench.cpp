#include "StartBench.h"

#include <SDL2/SDL_video.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fstream>

#include "BareQuads.h"
#include "Bench.h"
#include "window/GameWindow.h"

namespace fs = std::filesystem;

namespace {

constexpr double FrameRate = 60;

/// A click shortens the logo.
const std::string ToTheTitle = "50 click 400 300\nuntil title\n";

double Seconds(const timeval& time) {
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) * 1e-6;
}

ProgramUse RunProgram(const fs::path& program) {
    const pid_t child = fork();
    if (child == 0) {
        execl(program.c_str(), program.c_str(), nullptr);
        _exit(127);
    }
    int status = -1;
    rusage usage{};
    const bool ended = child > 0 && wait4(child, &status, 0, &usage) == child && status == 0;
    return {ended, usage.ru_maxrss, Seconds(usage.ru_utime) + Seconds(usage.ru_stime)};
}

}  // namespace

fs::path ProgramFolder() {
    return fs::read_symlink("/proc/self/exe").parent_path();
}

ProgramUse PlayProgram(const std::string& script, const fs::path& store) {
    const fs::path file = fs::temp_directory_path() / ("kestrova-bench-" + std::to_string(getpid()));
    std::ofstream(file) << "draw everything\n" << script;
    setenv("KESTROVA_SCRIPT", file.c_str(), 1);
    setenv("KESTROVA_STORE", store.c_str(), 1);
    const ProgramUse use = RunProgram(ProgramFolder() / "kestrova");
    fs::remove(file);
    return use;
}

namespace {

ProgramUse Play(const std::string& script) {
    return PlayProgram(script, ProgramFolder() / "../game/store.ini");
}

/// Share of one core, at 60 frames a second, of what the program does when it has come this far; -1 when it failed.
double ShareAfter(const std::string& script, int frames) {
    const ProgramUse before = Play(script + "+1 quit\n");
    const ProgramUse after = Play(script + "+" + std::to_string(frames) + " quit\n");
    return before.ended && after.ended ? (after.cpuSeconds - before.cpuSeconds) / frames * FrameRate : -1;
}

/// The same for a picture as large as the screen that bare OpenGL draws and presents in each frame.
double BareShare() {
    constexpr int Frames = 300;
    const std::unique_ptr<GameWindow> window = GameWindow::Create(u"", {});
    if (window == nullptr) {
        return -1;
    }
    const SDL_GLContext context = SDL_GL_CreateContext(window->Native());
    SDL_GL_SetSwapInterval(0);
    const QuadVertex corners[] = {{0, 0, 0, 1, 0xFFFFFFFF, 0, 0},
                                  {800, 0, 0, 1, 0xFFFFFFFF, 1, 0},
                                  {0, 600, 0, 1, 0xFFFFFFFF, 0, 1},
                                  {800, 600, 0, 1, 0xFFFFFFFF, 1, 1}};
    const std::vector<std::vector<QuadVertex>> quad{
        {corners[0], corners[1], corners[2], corners[1], corners[3], corners[2]}};
    BareQuads picture(window->Native(), quad);
    const std::clock_t start = std::clock();
    for (int frame = 0; frame < Frames; ++frame) {
        picture.Draw();
        picture.Present();
    }
    const double seconds = static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
    SDL_GL_DeleteContext(context);
    return seconds / Frames * FrameRate;
}

}  // namespace

std::string MeasureStart() {
    ProgramUse use{true};
    const double seconds = BestOf(3, [&] { use = use.ended ? Play(ToTheTitle + "+40 quit\n") : use; });
    if (!use.ended) {
        return DidNotRun;
    }
    char line[64];
    std::snprintf(line, sizeof(line), "%.2f s, %ld MB", seconds, use.kilobytes / 1024);
    return line;
}

std::string MeasureStillScreens() {
    constexpr const char* ToTheMessage = "+40 click 600 348\nuntil story\n+400 move 10 10\n";  // its icon blinks
    const double title = ShareAfter(ToTheTitle + "+200 move 10 10\n", 6000);
    const double story = ShareAfter(ToTheTitle + ToTheMessage, 2000);
    const double bare = BareShare();
    if (std::min({title, story, bare}) < 0) {
        return DidNotRun;
    }
    char line[96];
    std::snprintf(line, sizeof(line), "%.1f %%, %.1f %%, %.1f %%", title * 100, story * 100, bare * 100);
    return line;
}
