#include "StatusMenuWindow.h"

#include <cmath>
#include <numbers>
#include <span>

#include "StatusMenuArt.h"
#include "directgraphics/Graphics.h"

namespace {

namespace Art = StatusMenuArt::Common;

SPolyWindowSkin FrameSkin(const CTexture& common) {
    SPolyWindowSkin skin = PolyWindowCutFrame({Art::Frame.left, Art::Frame.top}, {Art::FrameBorder, Art::FrameBorder},
                                              {Art::FrameCentre, Art::FrameCentre}, &common);
    skin.parts.back().mode = PolyPartMode::Hidden;
    return skin;
}

constexpr float Pi = std::numbers::pi_v<float>;
constexpr CSimpleParticle::SParticle Often[] = {{0, 0.33f * Pi, 130, -50, 0.1f * Pi, 4},
                                                {0, Pi, 130, -50, 0.1f * Pi, 4},
                                                {0, 1.66f * Pi, 130, -50, 0.1f * Pi, 4},
                                                {80, Pi, 500, -60, 0.2f * Pi, 6},
                                                {0, Pi, 300, -100, 0.2f * Pi, 8}};
constexpr CSimpleParticle::SParticle Seldom[] = {{0, 0.5f * Pi, 70, -70, 0.3f * Pi, 10},
                                                 {0, 1.5f * Pi, 70, -70, 0.3f * Pi, 10}};
struct SEmitter {
    std::uint32_t interval;  // ms
    std::span<const CSimpleParticle::SParticle> seeds;
};
constexpr SEmitter Emitters[] = {{300, Often}, {600, Seldom}};

}  // namespace

// The frame.

HRESULT CSmBaseWindow::Create(const CTexture& common) {
    TRY(m_frame.SetSkin(FrameSkin(common)));
    ApplyScale();
    return S_OK;
}

void CSmBaseWindow::SetRect(const RECT& rect) {
    m_rect = rect;
    ApplyScale();
}

void CSmBaseWindow::Update(std::uint32_t elapsed) {
    if (m_motion.IsMoving()) {
        m_motion.Update(elapsed);
        ApplyScale();
    }
}

void CSmBaseWindow::ApplyScale() {
    const RECT rect = GetRect();
    m_frame.SetPosition({rect.left, rect.top});
    m_frame.SetSize({rect.Width(), rect.Height()});
}

RECT CSmBaseWindow::GetRect() const {
    const float scale = m_motion.GetCurrent().a;
    const auto part = [scale](std::int32_t length) {
        return static_cast<std::int32_t>(scale * static_cast<float>(length));
    };
    return {m_rect.left, m_rect.top, m_rect.left + part(m_rect.Width()), m_rect.top + part(m_rect.Height())};
}

HRESULT CSmBaseWindow::Draw() {
    return IsVisible() ? m_frame.Draw(TheGraphics) : S_OK;
}

HRESULT CSmBaseWindowB::Create(const CTexture& common) {
    TRY(CGcBaseWindowB::Create(common, FrameSkin(common)));
    SetOpacity(255);
    return S_OK;
}

// The lights.

void CSimpleParticle::Update(std::uint32_t elapsed) {
    constexpr float Limit = 800;
    const float seconds = static_cast<float>(elapsed) / 1000;
    for (SParticle& particle : m_particles) {
        particle.y += particle.speed * seconds;
        particle.angle += particle.spin * seconds;
    }
    std::erase_if(m_particles, [](const SParticle& particle) { return std::abs(particle.y) > Limit; });
}

HRESULT CSimpleParticle::Draw(CGsSprite& sprites, POINT origin) const {
    constexpr COLORREF Color{0xFF9696};
    constexpr SGsRectF Anything{0, 0, 1, 1};
    TRY(sprites.SetBlend(GsBlendMulti));
    for (const SParticle& particle : m_particles) {
        const float depth = -std::sin(particle.angle);  // 1 is next to the player
        const float size = particle.size * (depth > 0 ? depth + 1 : (depth + 1) / 2 + 0.5f);
        if (sprites.GetCount() == CGsSprite::MaxQuads) {
            break;
        }
        TRY(sprites.AddQuadF(static_cast<float>(origin.x) + particle.radius * std::cos(particle.angle),
                             static_cast<float>(origin.y) + particle.y, size, size, Anything, Color));
    }
    return S_OK;
}

// The ground.

HRESULT CBgRenderer::Create(const CVTexture& common, bool hasParticles) {
    constexpr std::uint32_t Steps = 100, StepTime = 100;
    m_common = &common;
    m_hasParticles = hasParticles;
    TRY(m_sprites.Allocate(CGsSprite::MaxQuads));
    for (std::uint32_t step = 0; step < Steps; ++step) {
        Update(StepTime);
    }
    return S_OK;
}

void CBgRenderer::Update(std::uint32_t elapsed) {
    for (std::size_t n = 0; m_hasParticles && n < m_timers.size(); ++n) {
        m_timers[n] += elapsed;
        if (m_timers[n] > Emitters[n].interval) {
            m_timers[n] = 0;
            for (const CSimpleParticle::SParticle& seed : Emitters[n].seeds) {
                m_particles.Add(seed);
            }
        }
    }
    m_particles.Update(elapsed);
}

HRESULT CBgRenderer::Draw(const RECT& area, std::uint16_t alpha) {
    constexpr POINT Axis{200, 600};
    m_sprites.SetTexture(m_common);
    TRY(m_sprites.SetBlend(GsBlendNormal));
    TRY(m_sprites.AddQuad(area.left, area.top, area.Width(), area.Height(), Art::Background, White, alpha));
    TRY(m_sprites.FlushTo(TheGraphics));
    if (m_hasParticles) {
        TheGraphics.EnableMultiSampleAntialias(true);
        TRY(m_particles.Draw(m_sprites, Axis));
        TRY(m_sprites.FlushTo(TheGraphics, area));
        TheGraphics.EnableMultiSampleAntialias(false);
        TheGraphics.SetFullViewport();
    }
    return S_OK;
}
