// The plain random generator of the whole system: results lie in 0..32767. Much of the game relies on that range and on
// the number and order of draws.
#pragma once

#include <cstdint>

inline constexpr int CrtRandMax = 0x7FFF;

/// The same generator with a sequence of its own.
class CrtRandom {
public:
    explicit CrtRandom(std::uint32_t seed = 1) : m_state(seed) {}
    int Next() {
        m_state = m_state * 214013 + 2531011;
        return static_cast<int>(m_state >> 16) & CrtRandMax;
    }

private:
    std::uint32_t m_state;
};

/// Each thread draws from a sequence of its own, so that background work never disturbs the game's.
void CrtSrand(std::uint32_t seed);
int CrtRand();
