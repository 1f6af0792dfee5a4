#include "FocusLine.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <vector>

#include "EffectBlock.h"
#include "ScreenCopies.h"
#include "app/CrtRand.h"
#include "app/FrameTimer.h"
#include "direct3d/Direct3DX.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/GsSprite.h"
#include "directgraphics/Scene.h"
#include "directgraphics/ScreenCopy.h"
#include "window/GameWindow.h"

namespace {

constexpr SaveTag BlockTag = MakeTag("FCSL");
constexpr std::uint32_t SpawnInterval = 2;  // ms, of all presets
constexpr std::uint32_t Lifetime = 200;     // ms

struct Preset {
    std::uint32_t linesPerSpawn;
    float lengthMin, lengthMax;
    std::int32_t widthMin, widthMax;
    std::uint8_t alpha, blurStrength;
};
constexpr std::array<Preset, 12> Presets{{
    {2, 0.3f, 0.6f, 4, 10, 128, 128},
    {3, 0.5f, 0.7f, 4, 10, 148, 200},
    {4, 0.7f, 0.9f, 4, 10, 158, 255},
    {2, 0.3f, 0.6f, 8, 20, 128, 128},
    {4, 0.7f, 0.9f, 8, 20, 158, 200},
    {3, 0.5f, 0.7f, 8, 20, 148, 255},
    {2, 0.3f, 0.6f, 16, 40, 128, 128},
    {3, 0.5f, 0.7f, 16, 40, 148, 200},
    {4, 0.7f, 0.9f, 16, 40, 158, 255},
    {6, 0.2f, 0.5f, 4, 40, 128, 128},
    {6, 0.2f, 0.7f, 4, 40, 148, 200},
    {6, 0.2f, 1.0f, 4, 40, 158, 255},
}};

/// A wedge with its broad end out of sight.
struct Line {
    D3DVECTOR outside;
    D3DVECTOR way;   ///< From there to its point.
    D3DVECTOR half;  ///< Half its breadth.
    std::uint32_t age = 0;
};

/// Values out of scripts and saves become whole numbers that fit.
std::int32_t ToThousandths(double value) {
    constexpr double Largest = 1000;
    return std::isnan(value) ? 0 : static_cast<std::int32_t>(std::clamp(value, -Largest, Largest) * 1000);
}

std::int32_t RandomFrom(std::int32_t lowest, std::int32_t range) {
    return range != 0 ? lowest + CrtRand() % range : lowest;
}

class CFocusLine {
public:
    HRESULT Init(const SFocusLineParam& param);
    void Update(std::uint32_t elapsed);
    void Draw();
    void StopSpawning() { m_spawning = false; }
    bool IsEmpty() const { return m_lines.empty(); }

private:
    static constexpr std::size_t Capacity = 1000;
    static constexpr std::uint32_t BlurSteps = 3;

    void Spawn(std::uint32_t elapsed);
    Line MakeLine() const;
    GsQuad<SGsSpriteVertex> MakeQuad(const Line& line) const;
    void Flicker(std::uint32_t elapsed);
    void DrawBlur();

    SFocusLineParam m_param;
    std::int32_t m_lengthMin = 0;  ///< Thousandths of the way.
    std::int32_t m_lengthRange = 0;
    std::int32_t m_widthMin = 0;
    std::int32_t m_widthRange = 0;
    bool m_spawning = true;
    std::uint32_t m_spawnTimer = 0;
    std::uint32_t m_flickerTimer = 0;
    bool m_isNextNarrow = false;
    float m_blurStep = 1;
    std::vector<Line> m_lines;  ///< The oldest first.
    std::vector<GsQuad<SGsSpriteVertex>> m_quads;
    CGsSprite m_blur;
};

HRESULT CFocusLine::Init(const SFocusLineParam& param) {
    constexpr std::int32_t Widest = 0x7FFF;
    const auto isIn = [](std::uint32_t value, std::uint32_t largest) { return value >= 1 && value <= largest; };
    if (!isIn(param.spawnInterval, 1000) || !isIn(param.linesPerSpawn, 100) || !isIn(param.lifetime, 1000)) {
        return LogFail(E_INVALIDARG);
    }
    *this = {};
    m_param = param;
    m_lengthMin = ToThousandths(param.lengthMin);
    m_lengthRange = ToThousandths(double{param.lengthMax} - param.lengthMin);
    m_widthMin = std::clamp(param.widthMin, -Widest, Widest);
    m_widthRange = std::clamp(param.widthMax, -Widest, Widest) - m_widthMin;
    m_lines.reserve(Capacity);
    m_quads.reserve(Capacity);
    return m_blur.Allocate(2 * BlurSteps);
}

void CFocusLine::Update(std::uint32_t elapsed) {
    for (Line& line : m_lines) {
        line.age += elapsed;
    }
    std::erase_if(m_lines, [this](const Line& line) { return line.age >= m_param.lifetime; });
    if (m_spawning) {
        Spawn(elapsed);
    }
    if ((m_param.flags & SFocusLineParam::Flicker) != 0 && m_param.blurStrength != 0) {
        Flicker(elapsed);
    }
}

void CFocusLine::Spawn(std::uint32_t elapsed) {
    m_spawnTimer += elapsed;
    for (; m_spawnTimer >= m_param.spawnInterval; m_spawnTimer -= m_param.spawnInterval) {
        for (std::uint32_t i = 0; i < m_param.linesPerSpawn && m_lines.size() < Capacity; ++i) {
            m_lines.push_back(MakeLine());
        }
    }
}

Line CFocusLine::MakeLine() const {
    constexpr D3DVECTOR ScreenCentre{GameWindow::ClientWidth / 2, GameWindow::ClientHeight / 2};
    constexpr float TenthOfDegree = 2 * std::numbers::pi_v<float> / 3600;

    const float length = static_cast<float>(RandomFrom(m_lengthMin, m_lengthRange)) * 0.001f;
    const auto width = static_cast<float>(RandomFrom(m_widthMin, m_widthRange));
    const float angle = static_cast<float>(CrtRand() % 3600) * TenthOfDegree;

    const float distance = std::hypot(ScreenCentre.x + width, ScreenCentre.y + width);
    const D3DVECTOR centre{static_cast<float>(m_param.centre.x), static_cast<float>(m_param.centre.y)};
    const D3DVECTOR outside = ScreenCentre + D3DVECTOR{std::sin(angle), std::cos(angle)} * distance;
    const D3DVECTOR way = centre - outside;
    const float wayLength = std::max(std::hypot(way.x, way.y), 1.0f);
    return {outside, way * length, D3DVECTOR{-way.y, way.x} * (width / 2 / wayLength)};
}

void CFocusLine::Flicker(std::uint32_t elapsed) {
    constexpr std::uint32_t Interval = 29;  // ms
    m_flickerTimer += elapsed;
    if (m_flickerTimer > Interval) {
        m_flickerTimer = 0;
        m_blurStep = m_isNextNarrow ? 0.8f : 1.0f;
        m_isNextNarrow = !m_isNextNarrow;
    }
}

void CFocusLine::Draw() {
    if ((m_param.flags & SFocusLineParam::Blur) != 0) {
        DrawBlur();
    }
    if (m_lines.empty()) {
        return;
    }
    m_quads.clear();
    for (const Line& line : m_lines) {
        m_quads.push_back(MakeQuad(line));
    }
    MayFail(LogHr(
        GsDrawQuads(*TheGraphics.GetDevice(), std::nullopt, m_quads, nullptr, *GsGetBlendFunc(GsBlendNormal), 0)));
}

/// In its first half a line grows, in its second one it fades.
GsQuad<SGsSpriteVertex> CFocusLine::MakeQuad(const Line& line) const {
    const float progress = static_cast<float>(line.age) / static_cast<float>(m_param.lifetime);
    const float size = std::min(2 * progress, 1.0f);
    const auto opacity = static_cast<std::uint32_t>(std::min(2 * (1 - progress), 1.0f) * 255);
    const auto alpha = static_cast<std::uint8_t>(opacity * m_param.alpha / 255);

    const auto vertex = [this](const D3DVECTOR& place, std::uint8_t vertexAlpha) {
        return SGsSpriteVertex{.x = place.x,
                               .y = place.y,
                               .z = 0,
                               .rhw = 1,
                               .diffuse = D3DCOLOR::From(m_param.color, vertexAlpha),
                               .u = 0,
                               .v = 0};
    };
    const SGsSpriteVertex point = vertex(line.outside + line.way * size, 0);
    const SGsSpriteVertex outside = vertex(line.outside, alpha);
    const D3DVECTOR half = line.half * size;
    return {point, outside, vertex(line.outside + half, 0), point, vertex(line.outside - half, 0), outside};
}

/// Copies of the screen, a little smaller and larger about the centre.
void CFocusLine::DrawBlur() {
    constexpr float Falloff = 0.38f;

    if (Failed(CopyScreen())) {
        return;
    }
    MayFail(TheGraphics.SetConfiguredSampling(0));
    m_blur.SetTexture(TheScreenCopyTexture.get());
    for (std::uint32_t copy = 1; copy <= 2 * BlurSteps; ++copy) {
        const float distance = static_cast<float>((copy + 1) / 2) * m_blurStep;
        const float scale = (copy % 2 != 0 ? 100 - distance : 100 + distance) / 100;
        const float part = static_cast<float>(copy) / (2 * BlurSteps + 2);
        MayFail(m_blur.AddSprite(m_param.centre.x, m_param.centre.y, GameWindow::ClientRect,
                                 {.pivotX = static_cast<float>(m_param.centre.x),
                                  .pivotY = static_cast<float>(m_param.centre.y),
                                  .scaleX = scale,
                                  .scaleY = scale},
                                 White, GetCopyAlpha(m_param.blurStrength, part, Falloff)));
    }
    MayFail(m_blur.FlushTo(TheGraphics));
}

class CTWork_FocusLine final : public ITaskWork {
public:
    HRESULT Start(const SFocusLineParam& param, std::uint32_t duration, bool honoursSetting) {
        m_left = duration;
        m_isTimed = duration != 0;
        m_honoursSetting = honoursSetting;
        return m_lines.Init(param);
    }

    STaskResult Step(CTaskInfo& task) {
        const std::uint32_t elapsed = TheFrameTimer.GetElapsed();
        m_lines.Update(elapsed);
        if (m_isTimed && elapsed < m_left) {
            m_left -= elapsed;
        } else if (m_isTimed) {
            Stop();
            if (m_lines.IsEmpty()) {
                task.Deactivate();
            }
        }
        return TaskResult_Yield;
    }

    STaskResult Draw(CTaskInfo& /*task*/) {
        if (!IsEffectShown(m_honoursSetting)) {
            return TaskResult_Yield;
        }
        if (const CScene scene; scene) {
            m_lines.Draw();
        }
        return TaskResult_Yield;
    }

    /// The lines that are there live on.
    void Stop() {
        m_isTimed = true;
        m_left = 0;
        m_lines.StopSpawning();
    }

private:
    CFocusLine m_lines;
    std::uint32_t m_left = 0;  ///< Milliseconds until no more lines come.
    bool m_isTimed = false;
    bool m_honoursSetting = false;
};

}  // namespace

HRESULT FocusLineSetPreset(SFocusLineParam& param, std::uint32_t preset, const std::optional<POINT>& centre,
                           COLORREF color, bool blur, bool flicker) {
    if (preset >= Presets.size()) {
        return LogFail(E_INVALIDARG);
    }
    const Preset& look = Presets[preset];
    const std::uint32_t flickering = flicker ? SFocusLineParam::Flicker : 0;
    param = {.flags = blur ? SFocusLineParam::Blur | flickering : 0,
             .centre = centre.value_or(POINT{GameWindow::ClientWidth / 2, GameWindow::ClientHeight / 2}),
             .spawnInterval = SpawnInterval,
             .linesPerSpawn = look.linesPerSpawn,
             .lifetime = Lifetime,
             .lengthMin = look.lengthMin,
             .lengthMax = look.lengthMax,
             .widthMin = look.widthMin,
             .widthMax = look.widthMax,
             .alpha = look.alpha,
             .color = color,
             .blurStrength = look.blurStrength};
    return S_OK;
}

HRESULT FocusLineStart(const SEffectPlace& place, std::uint32_t duration, const SFocusLineParam& param,
                       bool honoursSetting) {
    return EffectStart<CTWork_FocusLine>(place, param, duration, honoursSetting);
}

HRESULT FocusLineStop(CTaskInfo* task) {
    CTWork_FocusLine* effect = nullptr;
    TRY(GetWork(task, effect));
    effect->Stop();
    return S_OK;
}

HRESULT FocusLineSave(File& file, const SFocusLineParam& param) {
    return WriteEffectBlock(file, BlockTag, param);
}

HRESULT FocusLineLoad(File& file, SFocusLineParam& param) {
    return ReadEffectBlock(file, BlockTag, param);
}
