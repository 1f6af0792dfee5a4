#include "textcontrol/TextFieldCharEffect.h"

#include <algorithm>

#include "app/CrtRand.h"

namespace {

class CTextFieldCharaEffectUnit_Vibration final : public CTextFieldCharaEffectUnit {
public:
    CTextFieldCharaEffectUnit_Vibration(std::int32_t amplitudeX, std::int32_t amplitudeY, std::uint32_t period)
        : m_amplitude{amplitudeX, amplitudeY}, m_period(period) {
        ChooseTarget();
    }

    void Apply(STextCharTransform& transform) override {
        transform.offsetX += m_offset.x;
        transform.offsetY += m_offset.y;
    }

    void Advance(std::uint32_t elapsed) override {
        m_elapsed += elapsed;
        if (m_elapsed >= m_period) {
            m_elapsed = 0;
            ChooseTarget();
        }
        const float way = m_period != 0 ? static_cast<float>(m_elapsed) / static_cast<float>(m_period) : 0;
        m_offset = {Between(m_from.x, m_to.x, way), Between(m_from.y, m_to.y, way)};
    }

private:
    static std::int32_t Random(std::int32_t amplitude) {
        return amplitude != 0 ? CrtRand() % (2 * amplitude + 1) - amplitude : 0;
    }
    static std::int32_t Between(std::int32_t from, std::int32_t to, float way) {
        return static_cast<std::int32_t>(static_cast<float>(from) + static_cast<float>(to - from) * way);
    }
    void ChooseTarget() {
        m_from = m_to;
        m_to.x = Random(m_amplitude.x);
        m_to.y = Random(m_amplitude.y);
    }

    POINT m_amplitude;
    std::uint32_t m_elapsed = 0;
    std::uint32_t m_period;
    POINT m_from, m_to, m_offset;
};

class CTextFieldCharaEffectUnit_Pump final : public CTextFieldCharaEffectUnit {
public:
    CTextFieldCharaEffectUnit_Pump(float scaleX, float scaleY, std::uint32_t duration)
        : m_startX(scaleX), m_startY(scaleY), m_duration(duration), m_scaleX(scaleX), m_scaleY(scaleY) {}

    void Apply(STextCharTransform& transform) override {
        transform.scaleX *= m_scaleX;
        transform.scaleY *= m_scaleY;
        Start();
    }

    void Advance(std::uint32_t elapsed) override {
        if (m_held) {
            return;
        }
        m_elapsed += std::min(elapsed, m_duration - m_elapsed);
        const float left = m_duration != 0 ? 1 - static_cast<float>(m_elapsed) / static_cast<float>(m_duration) : 1;
        m_scaleX = (m_startX - 1) * left + 1;
        m_scaleY = (m_startY - 1) * left + 1;
    }

    void Finish() override {
        m_scaleX = m_scaleY = 1;
        m_elapsed = m_duration;
        m_held = false;
    }

    void Start() override { m_held = false; }

private:
    float m_startX, m_startY;
    std::uint32_t m_elapsed = 0;
    std::uint32_t m_duration;
    float m_scaleX, m_scaleY;
    bool m_held = true;  ///< Until the character is seen.
};

}  // namespace

std::unique_ptr<CTextFieldCharaEffectUnit> CTextFieldCharaEffect::CreateUnit() const {
    return std::make_unique<CTextFieldCharaEffectUnit>();
}

std::unique_ptr<CTextFieldCharaEffectUnit> CTextFieldCharaEffect_Vibration::CreateUnit() const {
    return std::make_unique<CTextFieldCharaEffectUnit_Vibration>(m_amplitudeX, m_amplitudeY, m_period);
}

std::unique_ptr<CTextFieldCharaEffectUnit> CTextFieldCharaEffect_Pump::CreateUnit() const {
    return std::make_unique<CTextFieldCharaEffectUnit_Pump>(m_scaleX, m_scaleY, m_duration);
}
