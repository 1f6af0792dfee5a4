#include "CockpitEffects.h"

#include <algorithm>

#include "DungeonSound.h"
#include "VGSSVTexture.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/QuadStates.h"

namespace {

constexpr std::int32_t Closed = 136, Above = -489;  // the shutter's top

constexpr std::int32_t Whole(std::uint32_t time) {
    return static_cast<std::int32_t>(time);
}

}  // namespace

SCockpitObject MakeObject(const SCockpitPiece& piece, const CVGSSVTexture& atlas) {
    return {.position = piece.position,
            .source = piece.source,
            .transform = {.scaleX = piece.scaleX, .scaleY = piece.scaleY},
            .texture = &atlas,
            .isVisible = true};
}

float BreatheLight(std::uint32_t time) {
    constexpr std::uint32_t Half = 1500;
    constexpr float Height = 0.4f;
    const std::uint32_t at = time % (2 * Half);
    return static_cast<float>(at <= Half ? at : 2 * Half - at) * Height / Half;
}

void CCockpitBanner::Setup(const CVGSSVTexture& atlas) {
    for (std::size_t i = 0; i < m_pieces.size(); ++i) {
        m_pieces[i] = MakeObject(CockpitArt::Banner[i], atlas);
    }
    m_lines.fill(MakeObject({{}, CockpitArt::BannerLine}, atlas));
    Stop();
}

void CCockpitBanner::Stop() {
    m_clock.Stop();
    m_isVisible = false;
}

void CCockpitBanner::Update(std::uint32_t elapsed) {
    constexpr std::int32_t Height = 128;
    constexpr std::int32_t Arrival = 250, Stay = 1500, Departure = 500;
    if (!m_clock.isRunning) {
        return;
    }
    const std::int32_t time = Whole(m_clock.time), leaving = time - Arrival - Stay;
    if (leaving >= Departure) {
        Stop();
        return;
    }
    m_isVisible = true;
    if (time < Arrival) {
        Place(time * Height / Arrival - Height, static_cast<float>(time) / Arrival);
    } else if (leaving < 0) {
        Place(0, 1);
    } else {
        Place(leaving * Height / Departure, static_cast<float>(Departure - leaving) / Departure);
    }
    m_clock.time += elapsed;
}

void CCockpitBanner::Place(std::int32_t offset, float alpha) {
    m_offset = offset;
    for (std::size_t i = 0; i < m_pieces.size(); ++i) {
        m_pieces[i].position.y = CockpitArt::Banner[i].position.y + offset;
        m_pieces[i].SetAlpha(alpha);
    }
}

void CCockpitBanner::MoveLines(std::int32_t upper, std::int32_t lower) {
    constexpr std::int32_t Middle = 300, Distance = 49;
    m_lines[0].position = {upper, Middle + m_offset - Distance};
    m_lines[1].position = {lower, Middle + m_offset + Distance};
}

HRESULT CCockpitBanner::Draw() const {
    if (!m_isVisible) {
        return S_FALSE;
    }
    TRY(DrawObjects(m_pieces));
    return DrawObjects(m_lines);
}

void CCockpitShutter::Setup(const CVGSSVTexture& picture, const CVGSSVTexture& hints) {
    m_shutter = {.source = CockpitArt::Shutter,
                 .transform = {.scaleX = CockpitArt::ShutterScaleX, .scaleY = CockpitArt::ShutterScaleY},
                 .texture = &picture};
    m_hint = {.source = CockpitArt::Hint(0),
              .transform = {.pivotX = -CockpitArt::HintOffset.x, .pivotY = -CockpitArt::HintOffset.y},
              .texture = &hints};
    m_clock.Stop();
    m_isDone = false;
}

void CCockpitShutter::SetHint(std::int32_t staging) {
    // Each hint is for the stagings from its number here up to the next one.
    constexpr std::int32_t First[] = {12, 18, 27, 36}, End = 40;
    static_assert(std::size(First) == CockpitArt::HintCount);
    const auto next = std::ranges::upper_bound(First, staging);
    m_hint.isVisible = next != std::begin(First) && staging < End;
    if (m_hint.isVisible) {
        m_hint.source = CockpitArt::Hint(static_cast<std::int32_t>(next - std::begin(First)) - 1);
    }
}

void CCockpitShutter::Start(CockpitShutter kind) {
    m_kind = kind;
    m_clock.Start();
    m_isDone = false;
    m_shutter.isVisible = true;
    m_shutter.position = m_hint.position = {0, Rises() ? Closed : Above};
}

void CCockpitShutter::Update(std::uint32_t step) {
    constexpr std::int32_t Moving = 250, Settled = 300, Overshoot = 2;
    constexpr float Acceleration = 0.01f, FallsFrom = -487;
    if (!m_clock.isRunning) {
        return;
    }
    const std::int32_t time = Whole(m_clock.time);
    m_isDone = time >= Settled;
    std::int32_t& top = m_shutter.position.y;
    if (time > 0 && time < Moving) {
        const float way = Acceleration * static_cast<float>(time * time);
        top = static_cast<std::int32_t>(Rises() ? Closed + Overshoot - way : FallsFrom + way);
    } else if (time >= Moving) {
        top = Rises() ? Above : m_isDone ? Closed : Closed + Overshoot;
    }
    if (m_isDone && Rises()) {
        m_shutter.isVisible = m_hint.isVisible = false;
    }
    m_hint.position = m_shutter.position;
    m_clock.time += step;
}

HRESULT CCockpitShutter::Draw() const {
    IDirect3DDevice9* const device = TheGraphics.GetDevice();
    if (!device) {
        return LogFail(E_NOT_INITIALISED);
    }
    device->SetSamplerState(0, D3DSAMP_MAGFILTER, D3DTEXF_LINEAR);
    device->SetSamplerState(0, D3DSAMP_MINFILTER, D3DTEXF_LINEAR);
    TRY(m_shutter.Draw());
    return m_hint.Draw();
}

void CCockpitPortraits::Setup(const CVGSSVTexture& exclamation,
                              const std::array<const CVGSSVTexture*, CockpitArt::Members>& portraits) {
    constexpr float Size = 0.8f, FirstMarkSize = 0.6f, PivotY = 64;
    for (std::size_t i = 0; i < m_faces.size(); ++i) {
        Face& face = m_faces[i];
        face = {};
        face.portrait = {.position = CockpitArt::Portraits[i], .transform = {.scaleX = Size, .scaleY = Size}};
        face.portrait.ShowWhole(*portraits[i]);
        face.exclamation = {.position = CockpitArt::Exclamations[i],
                            .transform = {.pivotY = PivotY, .scaleX = FirstMarkSize, .scaleY = FirstMarkSize}};
        face.exclamation.ShowWhole(exclamation);
    }
}

void CCockpitPortraits::End(std::size_t member) {
    if (m_faces[member].state != State::Away) {
        m_faces[member].Enter(State::Sinks);
    }
}

void CCockpitPortraits::Update(std::uint32_t step, CDungeonSound& sound) {
    constexpr std::int32_t FirstTop = 0, Top = 16;
    for (std::size_t i = 0; i < m_faces.size(); ++i) {
        m_faces[i].Update(i == 0 ? FirstTop : Top, sound);
        m_faces[i].time += step;
    }
}

void CCockpitPortraits::Face::Update(std::int32_t top, CDungeonSound& sound) {
    constexpr std::int32_t Height = 160, Moving = 400;
    const std::int32_t way = std::min(Whole(time), Moving) * Height / Moving;
    switch (state) {
        case State::Rises:
            portrait.position.y = top + Height - way;
            if (way == Height) {
                sound.Play(DungeonSe::RarePortrait);
                Enter(State::Stays);
            }
            break;
        case State::Stays: {
            constexpr std::int32_t Half = 250, Bob = 4;
            constexpr float Size = 0.6f, Growth = 0.1f;
            const std::int32_t at = Whole(time) % (2 * Half), swing = at <= Half ? at : 2 * Half - at;
            exclamation.transform.scaleX = exclamation.transform.scaleY =
                Size + Growth * static_cast<float>(swing) / Half;
            portrait.position.y = top + Bob * swing / Half;
            break;
        }
        case State::Sinks:
            portrait.position.y = top + way;
            if (way == Height) {
                Enter(State::Away);
            }
            break;
        case State::Away:
            break;
    }
    portrait.isVisible = state != State::Away;
    exclamation.isVisible = state == State::Stays;
}

HRESULT CCockpitPortraits::Draw() const {
    IDirect3DDevice9* const device = TheGraphics.GetDevice();
    if (!device) {
        return LogFail(E_NOT_INITIALISED);
    }
    TRY(GsSetClip(*device, CockpitArt::Window));
    HRESULT hr = S_OK;
    for (SCockpitObject Face::*const part : {&Face::portrait, &Face::exclamation}) {
        for (const Face& face : m_faces) {
            hr = Succeeded(hr) ? (face.*part).Draw() : hr;
        }
    }
    TheGraphics.SetFullViewport();
    return hr;
}

void CCockpitLamps::Setup(const CVGSSVTexture& atlas) {
    for (std::size_t i = 0; i < m_lamps.size(); ++i) {
        m_lamps[i] = MakeObject({CockpitArt::Lamps[i], CockpitArt::Lamp}, atlas);
        m_lamps[i].blend = GsBlendAdd;
    }
    ShowObjects(m_lamps, false);
    m_clock.Stop();
}

void CCockpitLamps::Start(MazeObjectKind kind) {
    constexpr std::array<COLORREF, MazeObjectKindCount> Colors{
        COLORREF::Rgb(138, 138, 138), COLORREF::Rgb(200, 36, 220), COLORREF::Rgb(255, 116, 116),
        COLORREF::Rgb(238, 238, 53),  COLORREF::Rgb(75, 255, 75),  COLORREF::Rgb(246, 107, 46),
        COLORREF::Rgb(40, 80, 255)};
    for (SCockpitObject& lamp : m_lamps) {
        lamp.color = Colors[static_cast<std::size_t>(kind)];
    }
    m_clock.Start();
}

void CCockpitLamps::Update(std::uint32_t elapsed) {
    constexpr std::uint32_t Flicker = 100, Flickering = 400, Lit = 600, End = 800;
    if (!m_clock.isRunning) {
        return;
    }
    const std::uint32_t time = m_clock.time, at = time % Flicker;
    float light = 1;
    if (time > 0 && time < Flickering) {
        light = at < Flicker / 2 ? static_cast<float>(at) / (Flicker / 2) : 1 - static_cast<float>(at) / Flicker;
    } else if (time >= Lit && time < End) {
        light = 1 - static_cast<float>(time - Lit) / (End - Lit);
    }
    for (SCockpitObject& lamp : m_lamps) {
        lamp.SetAlpha(light);
    }
    ShowObjects(m_lamps, time < End);
    m_clock.time += elapsed;
    m_clock.isRunning = time < End;
}

void CCockpitLuck::Setup(const CVGSSVTexture& atlas) {
    constexpr COLORREF DisguiseColor = COLORREF::Rgb(192, 128, 255);
    m_label = MakeObject({CockpitArt::TruthPosition, CockpitArt::TruthLabel}, atlas);
    m_litLabel = MakeObject({CockpitArt::TruthPosition, CockpitArt::LitTruthLabel}, atlas);
    m_litLabel.isVisible = false;
    m_pieces = {MakeObject(CockpitArt::LuckMark, atlas), MakeObject(CockpitArt::LuckIcons[0], atlas),
                MakeObject(CockpitArt::LuckIcons[1], atlas)};
    m_disguise = m_pieces.front();
    m_disguise.color = DisguiseColor;
    m_disguise.isVisible = false;
    m_pulse.Stop();
    m_fade.Stop();
}

void CCockpitLuck::StopFade() {
    m_fade.Stop();
    for (SCockpitObject& piece : m_pieces) {
        piece.alpha = 255;
    }
}

void CCockpitLuck::Update(std::uint32_t elapsed) {
    constexpr std::uint32_t FadeTime = 1000;
    constexpr float LeastLight = 0.6f;
    m_litLabel.isVisible = m_pulse.isRunning;
    if (m_pulse.isRunning) {
        m_litLabel.SetAlpha(m_pulse.time == 0 ? 1 : LeastLight + BreatheLight(m_pulse.time));
        m_pulse.time += elapsed;
    }
    if (!m_fade.isRunning) {
        return;
    }
    for (SCockpitObject& piece : m_pieces) {
        piece.SetAlpha(static_cast<float>(FadeTime - m_fade.time) / FadeTime);
    }
    m_fade.time += elapsed;
    if (m_fade.time >= FadeTime) {
        StopFade();
    }
}

HRESULT CCockpitLuck::Draw(bool hasLuck, bool showsTruth) const {
    if (showsTruth) {
        TRY(m_label.Draw());
        TRY(m_litLabel.Draw());
    }
    TRY(m_disguise.Draw());
    return hasLuck || IsFading() ? DrawObjects(m_pieces) : S_OK;
}
