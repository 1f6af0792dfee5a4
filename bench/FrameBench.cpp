#include "FrameBench.h"

#include <SDL.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>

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

/// Seconds until another process shows its first picture in a bare OpenGL window.
double BareWindowTime() {
    const Moment start = Now();
    const pid_t child = fork();
    if (child == 0) {
        SDL_Init(SDL_INIT_VIDEO);
        SDL_Window* const window = SDL_CreateWindow("", 0, 0, 800, 600, SDL_WINDOW_OPENGL);
        SDL_GL_CreateContext(window);
        SDL_GL_SwapWindow(window);
        _exit(0);
    }
    waitpid(child, nullptr, 0);
    return SecondsSince(start);
}

/// Seconds until the program says that its first frame has run.
double FirstFrameTime(const std::string& command) {
    const Moment start = Now();
    FILE* const program = popen(command.c_str(), "r");
    std::fgetc(program);
    const double seconds = SecondsSince(start);
    pclose(program);
    return seconds;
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
    for (int run = 0; run < Runs; ++run) {
        bare = std::min(bare, BareWindowTime());
        full = std::min(full, FirstFrameTime(command));
    }
    std::filesystem::remove(script);
    return Describe(full, bare);
}
