#include "Curtain.h"

#include <algorithm>

#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"

void CCurtain::Advance(std::uint32_t elapsed) {
    constexpr float Time = 500;  // ms
    const float step = static_cast<float>(elapsed) / Time;
    m_light = std::clamp(m_light + (m_opens ? step : -step), 0.0f, 1.0f);
}

void CCurtain::Draw() const {
    MayFail(GsFillRect(TheGraphics, std::nullopt, {}, Black, static_cast<std::uint16_t>((1 - m_light) * 255)));
}
