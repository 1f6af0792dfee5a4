// What all pages of the status menu stand on: frames that open and close, and the ground with its rising lights.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "directgraphics/GsSprite.h"
#include "windowcontrol/GcBaseWindow.h"

/// A frame that grows from its top left corner. It begins closed.
class CSmBaseWindow {
public:
    /// From the common sheet, which must outlive the window.
    HRESULT Create(const CTexture& common);
    void SetRect(const RECT& rect);
    void Open() { m_motion.Set({1, 1}, {1, 1}, OpenTime); }
    void Close() { m_motion.Set({0, 0}, {1, 1}, OpenTime); }
    void Update(std::uint32_t elapsed);
    /// Nothing while it is closed.
    HRESULT Draw();

    bool IsVisible() const { return m_motion.GetCurrent().a > 0; }
    bool IsMoving() const { return m_motion.IsMoving(); }
    /// As large as it is now.
    RECT GetRect() const;

private:
    static constexpr std::uint32_t OpenTime = 100;  // ms

    void ApplyScale();

    RECT m_rect;
    CPolyWindow m_frame;
    CGcWindowMotion m_motion;
};

/// The same frame, but it moves and fades.
class CSmBaseWindowB : public CGcBaseWindowB {
public:
    HRESULT Create(const CTexture& common);
};

/// Lights that circle around an axis while they rise.
class CSimpleParticle {
public:
    struct SParticle {
        float y = 0, angle = 0, radius = 0;
        float speed = 0;  ///< Upwards is negative; in a second, like the next one.
        float spin = 0;
        float size = 0;
    };

    void Add(const SParticle& particle) { m_particles.push_back(particle); }
    /// Also removes those that have left the screen.
    void Update(std::uint32_t elapsed);
    HRESULT Draw(CGsSprite& sprites, POINT origin) const;
    std::size_t GetCount() const { return m_particles.size(); }

private:
    std::vector<SParticle> m_particles;
};

class CBgRenderer {
public:
    /// With lights it begins as if it had run for a while.
    HRESULT Create(const CVTexture& common, bool hasParticles);
    void Update(std::uint32_t elapsed);
    HRESULT Draw(const RECT& area, std::uint16_t alpha = 255);

private:
    const CVTexture* m_common = nullptr;
    CGsSprite m_sprites;
    CSimpleParticle m_particles;
    bool m_hasParticles = false;
    std::array<std::uint32_t, 2> m_timers{};
};
