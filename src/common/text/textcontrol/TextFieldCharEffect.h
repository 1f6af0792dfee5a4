// Effects that move the characters of a text field without touching its layout.
#pragma once

#include <cstdint>
#include <memory>

#include "base/Geometry.h"

struct STextCharTransform {
    std::int32_t offsetX = 0, offsetY = 0;
    float scaleX = 1, scaleY = 1;
    float rotation = 0;
};

/// The state of one character's effect.
class CTextFieldCharaEffectUnit {
public:
    virtual ~CTextFieldCharaEffectUnit() = default;

    /// Each time the character is drawn.
    virtual void Apply(STextCharTransform& /*transform*/) {}
    virtual void Advance(std::uint32_t /*elapsed*/) {}
    virtual void Finish() {}
    virtual void Start() {}
};

/// What a field holds: it makes a unit for each character.
class CTextFieldCharaEffect {
public:
    virtual ~CTextFieldCharaEffect() = default;
    virtual std::unique_ptr<CTextFieldCharaEffectUnit> CreateUnit() const;
};

/// Each character wanders from one random point near its place to the next.
class CTextFieldCharaEffect_Vibration final : public CTextFieldCharaEffect {
public:
    CTextFieldCharaEffect_Vibration(std::int32_t amplitudeX, std::int32_t amplitudeY, std::uint32_t period)
        : m_amplitudeX(amplitudeX), m_amplitudeY(amplitudeY), m_period(period) {}
    std::unique_ptr<CTextFieldCharaEffectUnit> CreateUnit() const override;

private:
    std::int32_t m_amplitudeX, m_amplitudeY;
    std::uint32_t m_period;
};

/// Each character starts enlarged and shrinks to its size, from the first time it is drawn.
class CTextFieldCharaEffect_Pump final : public CTextFieldCharaEffect {
public:
    CTextFieldCharaEffect_Pump(float scaleX, float scaleY, std::uint32_t duration)
        : m_scaleX(scaleX), m_scaleY(scaleY), m_duration(duration) {}
    std::unique_ptr<CTextFieldCharaEffectUnit> CreateUnit() const override;

private:
    float m_scaleX, m_scaleY;
    std::uint32_t m_duration;
};
