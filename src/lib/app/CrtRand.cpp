#include "app/CrtRand.h"

namespace {

thread_local std::uint32_t state = 1;

}  // namespace

void CrtSrand(std::uint32_t seed) {
    state = seed;
}

int CrtRand() {
    state = state * 214013 + 2531011;
    return static_cast<int>(state >> 16) & CrtRandMax;
}
