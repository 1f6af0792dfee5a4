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

/// The floor's number comes down over the view, stays a moment, and sinks away.
class CCockpitBanner {
public:
    void Setup(const CVGSSVTexture& atlas);
    void Start() { m_clock.Start(); }
    void Stop();
    void Update(std::uint32_t elapsed);
    void MoveLines(std::int32_t x);
    bool IsRunning() const { return m_clock.isRunning; }

    HRESULT Draw() const;
    std::uint16_t GetAlpha() const { return m_objects.front().alpha; }
    std::int32_t GetTop() const { return m_top; }  ///< Of its place; below it while negative.

private:
    void Place(std::int32_t top, float alpha);

    SCockpitClock m_clock;
    std::int32_t m_top = 0;
    std::array<SCockpitObject, 6> m_objects;  // the last two are the lines
};

/// The first three close over the view, the others open it again.
enum class CockpitShutter : std::int32_t { Fall0, Fall1, Fall2, Rise3, Rise4, Rise5 };

/// It closes over the view, with a hint on it.
class CCockpitShutter {
public:
    void Setup(const CVGSSVTexture& picture, const CVGSSVTexture& hints);
    void SetPicture(const CVGSSVTexture& picture) { m_shutter.texture = &picture; }
    /// For a staging; -1 for none.
    void SetHint(std::int32_t staging);
    void Start(CockpitShutter kind);
    void Update(std::uint32_t step, CDungeonSound& sound);
    bool IsDone() const { return m_isDone; }
    HRESULT Draw() const;
    POINT GetPosition() const { return m_shutter.position; }

private:
    void Place(POINT position);

    CockpitShutter m_kind{};
    SCockpitClock m_clock;
    bool m_isDone = false;
    SCockpitObject m_shutter, m_hint;
};

/// Large faces look into the window to announce something rare.
class CCockpitPortraits {
public:
    using Pictures = std::array<const CVGSSVTexture*, CockpitArt::Members>;

    void Setup(const Pictures& portraits, const CVGSSVTexture& exclamation);
    void Start(std::size_t member) { m_faces[member].Enter(State::Rises); }
    void End(std::size_t member);
    void Update(std::uint32_t step, CDungeonSound& sound);
    HRESULT Draw() const;

private:
    enum class State : std::uint8_t { Away, Rises, Stays, Sinks };
    struct Face {
        SCockpitObject portrait, exclamation;
        State state = State::Away;
        std::uint32_t time = 0;

        void Enter(State next) { state = next, time = 0; }
    };
    static void Update(Face& face, std::int32_t top, CDungeonSound& sound);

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
    std::array<SCockpitObject, 2> m_lamps;
};

/// What the luck that an item has brought still lasts, and whether the map tells the truth.
class CCockpitLuck {
public:
    void Setup(const CVGSSVTexture& atlas);
    void StartPulse() { m_pulse.Start(); }
    void StartFade() { m_fade.Start(); }
    void StopFade();
    bool IsFading() const { return m_fade.isRunning; }
    void ShowGitaiMark(bool visible) { m_disguise.isVisible = visible; }
    void Update(std::uint32_t elapsed);
    HRESULT Draw(bool hasLuck, bool showsLabels) const;
    std::uint16_t GetAlpha() const { return m_icons.front().alpha; }

private:
    SCockpitClock m_pulse, m_fade;
    SCockpitObject m_label, m_litLabel, m_disguise;
    std::array<SCockpitObject, 3> m_icons;
};
