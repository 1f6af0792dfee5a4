#include "Bench.h"

const std::vector<BenchLine>& BenchLines() {
    static const std::vector<BenchLine> lines{};
    return lines;
}
