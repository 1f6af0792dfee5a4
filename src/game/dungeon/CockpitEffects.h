// What moves in the cockpit, each with its own pictures and its own clock.
#pragma once

#include "CockpitArt.h"
#include "CockpitObject.h"
#include "DungeonMaze.h"
#include "DungeonTime.h"

class CDungeonSound;

struct SCockpitClock {
    bool isRunning = false;
    std::uint32_t time = 0;

    void Start() { *this = {true, 0}; }
    void Stop() { *this = {}; }
};

/// A piece of the atlas, at its place on the screen.
SCockpitObject MakeObject(const SCockpitPiece& piece, const CVGSSVTexture& atlas);
/// Rises from 0 to 0.4 and falls back within three seconds, again and again: for lights that pulse.
float BreatheLight(std::uint32_t time);

/// The floor's number comes down over the view, stays a moment, and sinks away.
class CCockpitBanner {
public:
    void Setup(const CVGSSVTexture& atlas);
    void Start() { m_clock.Start(); }
    void Stop();
    void Update(std::uint32_t elapsed);
    void MoveLines(std::int32_t upper, std::int32_t lower);

    HRESULT Draw() const;
    bool IsVisible() const { return m_isVisible; }
    std::uint16_t GetAlpha() const { return m_pieces.front().alpha; }
    /// How many pixels it is below its place; negative while it still comes down.
    std::int32_t GetOffset() const { return m_offset; }

private:
    void Place(std::int32_t offset, float alpha);

    SCockpitClock m_clock;
    bool m_isVisible = false;
    std::int32_t m_offset = 0;
    std::array<SCockpitObject, CockpitArt::Banner.size()> m_pieces;
    std::array<SCockpitObject, 2> m_lines;
};

/// The first three close over the view, the others open it again.
enum class CockpitShutter : std::int32_t { Fall0, Fall1, Fall2, Rise3, Rise4, Rise5 };
constexpr bool ShutterRises(CockpitShutter kind) {
    return kind >= CockpitShutter::Rise3;
}

class CCockpitShutter {
public:
    void Setup(const CVGSSVTexture& picture, const CVGSSVTexture& hints);
    void SetPicture(const CVGSSVTexture& picture) { m_shutter.texture = &picture; }
    /// The hint for a staging; -1 for none.
    void SetHint(std::int32_t staging);
    void Start(CockpitShutter kind);
    void Update(std::uint32_t step);
    /// Whether the movement that was started last is over.
    bool IsDone() const { return m_isDone; }
    HRESULT Draw() const;
    POINT GetPosition() const { return m_shutter.position; }
    bool IsVisible() const { return m_shutter.isVisible; }

private:
    bool Rises() const { return ShutterRises(m_kind); }

    CockpitShutter m_kind{};
    SCockpitClock m_clock;
    bool m_isDone = false;
    SCockpitObject m_shutter, m_hint;
};

/// Large faces look into the window to announce something rare.
class CCockpitPortraits {
public:
    void Setup(const CVGSSVTexture& exclamation,
               const std::array<const CVGSSVTexture*, CockpitArt::Members>& portraits);
    void Start(std::size_t member) { m_faces[member].Enter(State::Rises); }
    void End(std::size_t member);
    void Update(std::uint32_t step, CDungeonSound& sound);
    /// Sets the viewport back to the whole screen.
    HRESULT Draw() const;

private:
    enum class State : std::uint8_t { Away, Rises, Stays, Sinks };
    struct Face {
        void Enter(State next) { state = next, time = 0; }
        void Update(std::int32_t top, CDungeonSound& sound);

        SCockpitObject portrait, exclamation;
        State state = State::Away;
        std::uint32_t time = 0;
    };

    std::array<Face, CockpitArt::Members> m_faces;
};

/// Both ends of the frame flash in the colour of what the party has touched.
class CCockpitLamps {
public:
    void Setup(const CVGSSVTexture& atlas);
    void Start(MazeObjectKind kind);
    void Update(std::uint32_t elapsed);
    HRESULT Draw() const { return DrawObjects(m_lamps); }

private:
    SCockpitClock m_clock;
    std::array<SCockpitObject, CockpitArt::Lamps.size()> m_lamps;
};

/// How long the luck that an item has brought still lasts, and whether the map shows what things really are.
class CCockpitLuck {
public:
    void Setup(const CVGSSVTexture& atlas);
    void StartPulse() { m_pulse.Start(); }
    void StartFade() { m_fade.Start(); }
    void StopFade();
    bool IsFading() const { return m_fade.isRunning; }
    void ShowGitaiMark(bool visible) { m_disguise.isVisible = visible; }
    void Update(std::uint32_t elapsed);
    HRESULT Draw(bool hasLuck, bool showsTruth) const;
    std::uint16_t GetAlpha() const { return m_pieces.front().alpha; }

private:
    SCockpitClock m_pulse, m_fade;
    SCockpitObject m_label, m_litLabel, m_disguise;
    std::array<SCockpitObject, 3> m_pieces;
};
