// How actors of the theater move: each has one motion at a time, which changes one thing about him. Times are
// milliseconds, angles degrees.
#pragma once

#include <cstdint>

#include "direct3d/Direct3DX.h"

class CAdvTheaterEso;

struct SAdvTheaterView {
    D3DVECTOR eye, at;
    float zoom = 1;
};

class IAdvTheaterEsoMotion {
public:
    explicit IAdvTheaterEsoMotion(CAdvTheaterEso& actor) : m_actor(actor) {}
    virtual ~IAdvTheaterEsoMotion() = default;

    virtual void Update(std::uint32_t milliseconds) = 0;
    /// To its end, if it has one.
    virtual void Finish() {}
    virtual bool IsRunning() const { return true; }

protected:
    CAdvTheaterEso& m_actor;
};

/// Leads the actor from what he is to something else; without a duration he is that at once.
class IAdvTheaterEsoTween : public IAdvTheaterEsoMotion {
public:
    IAdvTheaterEsoTween(CAdvTheaterEso& actor, std::uint32_t duration)
        : IAdvTheaterEsoMotion(actor), m_duration(duration) {}

    void Update(std::uint32_t milliseconds) final;
    void Finish() final { Update(m_duration); }
    bool IsRunning() const final { return m_elapsed < m_duration; }

protected:
    /// From 0 to 1.
    virtual void Show(float part) = 0;

private:
    const std::uint32_t m_duration;
    std::uint32_t m_elapsed = 0;
};

template <typename Value, Value (CAdvTheaterEso::*Get)() const, auto Set>
class TAdvTheaterEsoTween final : public IAdvTheaterEsoTween {
public:
    TAdvTheaterEsoTween(CAdvTheaterEso& actor, const Value& target, std::uint32_t duration)
        : IAdvTheaterEsoTween(actor, duration), m_start((actor.*Get)()), m_target(target) {
        if (!IsRunning()) {
            Show(1);
        }
    }

private:
    void Show(float part) override { (m_actor.*Set)(m_start + (m_target - m_start) * part); }

    const Value m_start, m_target;
};

/// The actor's camera glides from the present view to one of his others.
class CAdvTheaterEsoMotion_CamPresetMove final : public IAdvTheaterEsoTween {
public:
    struct Param {
        std::int32_t preset;
        bool selectsAtEnd;  ///< In the end the preset is selected, and moves on as his animation wants it.
        bool isEased;
    };
    /// The actor must have the preset.
    CAdvTheaterEsoMotion_CamPresetMove(CAdvTheaterEso& actor, const Param& param, std::uint32_t duration);

private:
    void Show(float part) override;

    const Param m_param;
    SAdvTheaterView m_start, m_target;
};

/// In steps that lift him, until the one is over in which he arrives.
class CAdvTheaterEsoMotion_Walking final : public IAdvTheaterEsoMotion {
public:
    struct Steps {
        float height = 0;
        std::uint32_t period = 0;  ///< 0: he glides.
    };
    CAdvTheaterEsoMotion_Walking(CAdvTheaterEso& actor, const Steps& steps, const D3DVECTOR& target,
                                 std::uint32_t duration);
    void Update(std::uint32_t milliseconds) override;
    void Finish() override;
    bool IsRunning() const override { return m_isWalking; }

private:
    const D3DVECTOR m_start, m_target;
    D3DVECTOR m_lift;
    const std::uint32_t m_duration, m_period;
    std::uint32_t m_elapsed = 0, m_stepElapsed = 0;
    bool m_isWalking;
};

/// To and fro about each axis, for ever.
class CAdvTheaterEsoMotion_Swing final : public IAdvTheaterEsoMotion {
public:
    struct Axis {
        float amplitude = 0;
        std::uint32_t period = 0;
    };
    CAdvTheaterEsoMotion_Swing(CAdvTheaterEso& actor, const Axis& x, const Axis& y, const Axis& z);
    void Update(std::uint32_t milliseconds) override;

private:
    struct Swing : Axis {
        float base;
        std::uint32_t elapsed = 0;
        float Step(std::uint32_t milliseconds);
    };
    Swing m_x, m_y, m_z;
};

/// From side to side, each time a little differently, for ever.
class CAdvTheaterEsoMotion_RandomSwing final : public IAdvTheaterEsoMotion {
public:
    struct Limits {
        float minAmplitude, maxAmplitude;
        std::uint32_t minPeriod, maxPeriod;
        bool AreValid() const;
    };
    /// The limits must be valid.
    CAdvTheaterEsoMotion_RandomSwing(CAdvTheaterEso& actor, const Limits& limits);
    void Update(std::uint32_t milliseconds) override;

private:
    void BeginSwing();

    const Limits m_limits;
    const float m_base;
    float m_start = 0, m_way;  // from the base
    std::uint32_t m_elapsed = 0, m_duration;
};
