#include "app/CrtRand.h"

namespace {

thread_local CrtRandom sequence;

}  // namespace

void CrtSrand(std::uint32_t seed) {
    sequence = CrtRandom(seed);
}

int CrtRand() {
    return sequence.Next();
}
