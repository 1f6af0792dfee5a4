// Key animation: a track plays its keys one after the other, for ever.
#pragma once

#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

#include "VGSTween.h"

struct SVGSKey {
    std::uint32_t command = 0;
    float duration = 0;                         ///< Seconds.
    std::array<std::uint32_t, 8> parameters{};  ///< The interval or pace, a direction, and from the third on values.

    float Real(std::size_t n) const { return std::bit_cast<float>(parameters[n]); }
    /// Milliseconds. What is negative or no number counts as 0.
    std::int64_t Duration() const;
    std::int64_t Interval() const;  ///< Of commands that go in steps.
    VGSPace Pace() const;           ///< Of commands that go smoothly.
};
static_assert(sizeof(SVGSKey) == 40);

/// The nearest whole number towards 0 that 32 bits hold; 0 for what is no number.
std::int64_t VGSToInteger(float value);

/// What a running key has in motion.
struct SVGSMotion {
    CVGSTween timer;
    std::array<CVGSTween, 3> values;
    CVGSTween interval;

    /// True at the end of an interval, and the next one has begun.
    bool StepInterval(std::int64_t elapsed, std::int64_t length);
};

/// Knows the commands of a kind of keys.
class IVGSKeyPlayer {
public:
    virtual ~IVGSKeyPlayer() = default;
    /// False for a key that takes no time.
    virtual bool Start(const SVGSKey& key) = 0;
    /// Nothing while the key runs; at its end the time that is left for the next one.
    virtual std::optional<std::int64_t> Step(const SVGSKey& key, std::int64_t elapsed) = 0;
};

class CVGSKeyTrack {
public:
    CVGSKeyTrack() = default;
    /// With `startsLate` the first update only begins the second key.
    explicit CVGSKeyTrack(bool startsLate) : m_startsLate(startsLate) {}

    void Update(std::span<const SVGSKey> keys, IVGSKeyPlayer& player, std::int64_t elapsed);

private:
    void Advance(std::size_t count) {
        m_current = (m_current + 1) % count;
        m_isStarted = false;
    }

    std::size_t m_current = 0;
    bool m_startsLate = false;
    bool m_isStarted = false;
    bool m_takesTime = false;
};
