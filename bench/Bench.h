#pragma once

#include <chrono>
#include <string>
#include <vector>

struct BenchLine {
    const char* name;
    std::string (*measure)();
};

/// All lines, in the order in which they are printed.
const std::vector<BenchLine>& BenchLines();

/// Seconds that the work takes, the best of several runs.
template <typename Work>
double BestOf(int runs, Work&& work) {
    double best = 1e30;
    for (int run = 0; run < runs; ++run) {
        const auto start = std::chrono::steady_clock::now();
        work();
        const std::chrono::duration<double> spent = std::chrono::steady_clock::now() - start;
        best = spent.count() < best ? spent.count() : best;
    }
    return best;
}
