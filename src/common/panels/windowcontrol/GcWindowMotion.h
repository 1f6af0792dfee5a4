#pragma once

#include <cstdint>

/// Two values that go to their targets in a straight line, each at its own speed.
class CGcWindowMotion {
public:
    struct Pair {
        float a = 0, b = 0;
        bool operator==(const Pair&) const = default;
    };

    /// `speed` is how far each value goes within `duration` ms; its sign doesn't matter.
    void Set(const Pair& target, const Pair& speed, std::uint32_t duration);
    /// At once; a motion goes on from there.
    void SetCurrent(const Pair& current) { m_current = current; }
    void Stop() { m_duration = 0; }
    void Update(std::uint32_t elapsed);

    const Pair& GetCurrent() const { return m_current; }
    /// Until both values have arrived.
    bool IsMoving() const { return m_duration != 0; }

private:
    Pair m_current;
    Pair m_target;
    Pair m_speed;
    std::uint32_t m_duration = 0;
};
