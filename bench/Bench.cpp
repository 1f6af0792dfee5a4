// kestrova_bench: ratios measured in one run, a line each. Each file here adds its lines through BenchLines.
#include "Bench.h"

#include <cstdio>

int main() {
    for (const BenchLine& line : BenchLines()) {
        std::printf("%-60s %s\n", line.name, line.measure().c_str());
    }
    return 0;
}
