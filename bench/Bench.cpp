// kestrova_bench [WORDS]: what the program's work costs, a line each; with WORDS only the lines that have them in their
// name. Each file here adds its lines through BenchLines.
#include "Bench.h"

#include <cstdio>
#include <cstdlib>
#include <string_view>

int main(int argc, char** argv) {
    setenv("LP_NUM_THREADS", "0", 1);  // A software driver draws in this thread, not at moments of its own.
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    const std::string_view words = argc > 1 ? argv[1] : "";
    for (const BenchLine& line : BenchLines()) {
        if (std::string_view(line.name).find(words) != std::string_view::npos) {
            std::printf("%-60s %s\n", line.name, line.measure().c_str());
        }
    }
    return 0;
}
