#include "app/XorShiftRand.h"

std::uint32_t XorShiftRand() {
    static std::uint32_t x = 123456789, y = 362436069, z = 521288629, w = 88675123;
    const std::uint32_t t = x ^ (x << 11);
    x = y;
    y = z;
    z = w;
    w = w ^ (w >> 19) ^ t ^ (t >> 8);
    return w;
}
