#include "FrameBench.h"

#include <SDL.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <optional>

#include "StartBench.h"
#include "files/Folders.h"
#include "text/Text.h"

namespace {

constexpr int Runs = 5;

using Moment = std::chrono::steady_clock::time_point;
Moment Now() {
    return std::chrono::steady_clock::now();
}
double SecondsSince(Moment start) {
    return std::chrono::duration<double>(Now() - start).count();
}

std::string Describe(double seconds, double bare) {
    char text[64];
    std::snprintf(text, sizeof text, "%.2f   (%.2f ms)", seconds / bare, seconds * 1000);
    return text;
}

/// Seconds until another process has shown its first picture in a bare OpenGL window.
std::optional<double> BareWindowTime() {
    const Moment start = Now();
    const pid_t child = fork();
    if (child == 0) {
        SDL_Init(SDL_INIT_VIDEO);
        SDL_Window* const window = SDL_CreateWindow("", 0, 0, 800, 600, SDL_WINDOW_OPENGL);
        const bool isOpen = window != nullptr && SDL_GL_CreateContext(window) != nullptr;
        SDL_GL_SwapWindow(window);
        _exit(isOpen ? 0 : 1);
    }
    int status = -1;
    waitpid(child, &status, 0);
    const double seconds = SecondsSince(start);
    return status == 0 ? std::optional(seconds) : std::nullopt;
}

/// Seconds until the program says that its first frame has run.
std::optional<double> FirstFrameTime(const std::string& command) {
    const Moment start = Now();
    FILE* const program = popen(command.c_str(), "r");
    const bool hasRun = std::fgetc(program) == '.';
    const double seconds = SecondsSince(start);
    return pclose(program) == 0 && hasRun ? std::optional(seconds) : std::nullopt;
}

}  // namespace

std::string MeasureFirstFrame() {
    const std::filesystem::path here = std::filesystem::path(ToUtf8(ProgramPath())).parent_path();
    const std::filesystem::path script = here / "first-frame-script";
    std::ofstream(script) << "draw everything\n1 say .\n";
    const std::string command = "KESTROVA_STORE='" + (here / "../game/store.ini").string() + "' KESTROVA_SCRIPT='" +
                                script.string() + "' '" + (here / "kestrova").string() + "'";
    double bare = 1e30;
    double full = 1e30;
    bool hasFailed = false;
    for (int run = 0; run < Runs && !hasFailed; ++run) {
        const std::optional<double> window = BareWindowTime(), program = FirstFrameTime(command);
        hasFailed = !window || !program;
        bare = std::min(bare, window.value_or(bare));
        full = std::min(full, program.value_or(full));
    }
    std::filesystem::remove(script);
    return hasFailed ? DidNotRun : Describe(full, bare);
}
