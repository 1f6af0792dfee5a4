#include "StartBench.h"

#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "Bench.h"

namespace fs = std::filesystem;

namespace {

/// A click shortens the logo; the menu is there soon after.
constexpr const char* ToTheTitle = "50 click 400 300\n100 quit\n";

struct Use {
    bool ended = false;
    long kilobytes = 0;  ///< At most, at any time.
};

Use RunProgram(const fs::path& program) {
    const pid_t child = fork();
    if (child == 0) {
        execl(program.c_str(), program.c_str(), nullptr);
        _exit(127);
    }
    int status = -1;
    rusage usage{};
    const bool ended = child > 0 && wait4(child, &status, 0, &usage) == child && status == 0;
    return {ended, usage.ru_maxrss};
}

}  // namespace

std::string MeasureStart() {
    const fs::path bin = fs::read_symlink("/proc/self/exe").parent_path();
    const fs::path script = fs::temp_directory_path() / ("kestrova-bench-" + std::to_string(getpid()));
    std::ofstream(script) << ToTheTitle;
    setenv("KESTROVA_SCRIPT", script.c_str(), 1);
    setenv("KESTROVA_STORE", (bin / "../game/store.ini").c_str(), 1);
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Use use{true, 0};
    const double seconds = BestOf(3, [&] { use = use.ended ? RunProgram(bin / "kestrova") : use; });
    fs::remove(script);
    if (!use.ended) {
        return "the program did not run";
    }
    char line[64];
    std::snprintf(line, sizeof(line), "%.2f s, %ld MB", seconds, use.kilobytes / 1024);
    return line;
}
