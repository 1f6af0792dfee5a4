// The commands of the theater's scripts. Actors have numbers of the writer's choice; a command for one that isn't there
// is passed over. Times are milliseconds; angles, sizes and swings are hundredths. The last number of "stage" and the
// last two of "actor" do nothing.
//
//     stage "pier", 0                                    # its pictures load meanwhile
//     actor 1, "alicia.eso", "main", "", 1, 0, 0         # file, layer, picture or "", whether it repeats
//     stage-wait
//     stage-visible 1
//     actor-move 1, 0, 0, 0, 0                           # down to the floor: a new actor hangs in the air
//     actor-visible 1, 1
//     actor-play 1
//     actor-walk 1, 8, 500, -150, 0, 0, 2000             # height and time of a step, where to, how long
//     anchor 1                                           # until the story asks for it
#include <algorithm>

#include "EsoOnePlay.h"
#include "app/FrameTimer.h"
#include "app/Log.h"
#include "theater/AdvTheaterPlayer.h"

namespace {

using Opacity = TAdvTheaterEsoTween<float, &CAdvTheaterEso::GetOpacity, &CAdvTheaterEso::SetOpacity>;
using Transration = TAdvTheaterEsoTween<D3DVECTOR, &CAdvTheaterEso::GetPosition, &CAdvTheaterEso::SetPosition>;
using Scaling = TAdvTheaterEsoTween<D3DVECTOR, &CAdvTheaterEso::GetScale, &CAdvTheaterEso::SetScale>;
using Rotation = TAdvTheaterEsoTween<D3DVECTOR, &CAdvTheaterEso::GetRotation, &CAdvTheaterEso::SetRotation>;

std::uint32_t Time(std::int32_t milliseconds) {
    return static_cast<std::uint32_t>(std::max(milliseconds, 0));
}
float Hundredths(std::int32_t number) {
    return static_cast<float>(number) / 100;
}
D3DVECTOR Point(std::int32_t x, std::int32_t y, std::int32_t z) {
    return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)};
}

CAdvTheaterEso* FindActor(TheaterCall& call, std::int32_t id) {
    CAdvTheaterEso* const actor = call.player.FindActor(static_cast<std::uint32_t>(id));
    if (!actor) {
        call.ReportMistake(Here(), u"指定された id=%u の eso は存在していません。", id);
    }
    return actor;
}

/// For handlers whose first argument is an actor.
template <auto Function>
struct OnActor;
template <typename... Arguments, HRESULT (*Function)(TheaterCall&, CAdvTheaterEso&, Arguments...)>
struct OnActor<Function> {
    static HRESULT Run(TheaterCall& call, std::int32_t id, Arguments... arguments) {
        CAdvTheaterEso* const actor = FindActor(call, id);
        return actor ? Function(call, *actor, arguments...) : call.Next();
    }
};
template <auto Function>
constexpr ScriptCommandOf<TheaterCall> ActorCommand(std::uint16_t id, std::string_view name = {}) {
    return Command<OnActor<Function>::Run>(id, name);
}

HRESULT StopForGood(TheaterCall& call) {
    return call.End();
}

// Actors.

HRESULT AddActor(TheaterCall& call, std::int32_t id, const std::u16string& file, const std::u16string& layer,
                 const std::u16string& image, bool loops, std::int32_t /*flag*/, std::int32_t /*flag*/) {
    call.player.RemoveActor(static_cast<std::uint32_t>(id));
    TRY(call.player.AddActor(static_cast<std::uint32_t>(id), {file, layer, image, loops}));
    return call.Next();
}
HRESULT DoNothing(TheaterCall& call, std::int32_t /*value*/) {
    return call.Next();
}
HRESULT RemoveActor(TheaterCall& call, std::int32_t id) {
    call.player.RemoveActor(static_cast<std::uint32_t>(id));
    return call.Next();
}
HRESULT SetVisible(TheaterCall& call, CAdvTheaterEso& actor, bool visible) {
    actor.SetVisible(visible);
    return call.Next();
}
HRESULT Play(TheaterCall& call, CAdvTheaterEso& actor) {
    actor.Play();
    return call.Next();
}
HRESULT Stop(TheaterCall& call, CAdvTheaterEso& actor) {
    actor.Stop();
    return call.Next();
}

/// Nobody waits for an animation that stands still or never ends.
bool CanWaitFor(TheaterCall& call, const CAdvTheaterEso& actor) {
    if (!actor.IsPlaying()) {
        call.ReportMistake(Here(), u"指定された id=%u の eso は停止中なのでコマンドをスキップします。", actor.GetId());
    } else if (actor.IsLoop()) {
        call.ReportMistake(Here(), u"指定された id=%u の eso はループ再生になっているのでコマンドをスキップします。",
                           actor.GetId());
    }
    return actor.IsPlaying() && !actor.IsLoop();
}
HRESULT WaitForEnd(TheaterCall& call, CAdvTheaterEso& actor) {
    if (!CanWaitFor(call, actor)) {
        return call.Next();
    }
    return call.WaitUntil([&player = call.player, &actor] {
        if (player.IsSkipping()) {
            actor.ForceEnd();
        }
        return actor.HasEnded() ? S_OK : S_FALSE;
    });
}
HRESULT WaitForSpeech(TheaterCall& call, CAdvTheaterEso& actor) {
    if (!CanWaitFor(call, actor)) {
        return call.Next();
    }
    return call.WaitUntil([&actor] { return actor.IsSpeaking() || actor.HasEnded() ? S_OK : S_FALSE; });
}

HRESULT ReleasePictures(TheaterCall& call, std::int32_t owner) {
    if (owner != 0) {
        TheEsoTextures.ReleaseTexturesOf(owner);
    }
    return call.Next();
}

// Motions.

template <typename Motion, typename... Arguments>
HRESULT Move(TheaterCall& call, CAdvTheaterEso& actor, const Arguments&... arguments) {
    actor.SetMotion(std::make_unique<Motion>(actor, arguments...));
    return call.WaitUntil([&player = call.player, &actor] {
        if (player.IsSkipping()) {
            actor.FinishMotion();
        }
        return actor.IsMotionDone() ? S_OK : S_FALSE;
    });
}
HRESULT MoveTo(TheaterCall& call, CAdvTheaterEso& actor, std::int32_t x, std::int32_t y, std::int32_t z,
               std::int32_t duration) {
    return Move<Transration>(call, actor, Point(x, y, z), Time(duration));
}
HRESULT Scale(TheaterCall& call, CAdvTheaterEso& actor, std::int32_t x, std::int32_t y, std::int32_t duration) {
    return Move<Scaling>(call, actor, D3DVECTOR{Hundredths(x), Hundredths(y), 1}, Time(duration));
}
HRESULT Turn(TheaterCall& call, CAdvTheaterEso& actor, std::int32_t x, std::int32_t y, std::int32_t z,
             std::int32_t duration) {
    return Move<Rotation>(call, actor, D3DVECTOR{Hundredths(x), Hundredths(y), Hundredths(z)}, Time(duration));
}
HRESULT Fade(TheaterCall& call, CAdvTheaterEso& actor, std::int32_t opacity, std::int32_t duration) {
    return Move<Opacity>(call, actor, static_cast<float>(std::clamp(opacity, 0, 255)), Time(duration));
}
HRESULT Walk(TheaterCall& call, CAdvTheaterEso& actor, std::int32_t height, std::int32_t period, std::int32_t x,
             std::int32_t y, std::int32_t z, std::int32_t duration) {
    const CAdvTheaterEsoMotion_Walking::Steps steps{static_cast<float>(height), Time(period)};
    return Move<CAdvTheaterEsoMotion_Walking>(call, actor, steps, Point(x, y, z), Time(duration));
}
HRESULT MoveCamera(TheaterCall& call, CAdvTheaterEso& actor, std::int32_t preset, bool selectsAtEnd, bool isEased,
                   std::int32_t duration) {
    if (preset < 0 || preset >= actor.GetCameraCount()) {
        call.ReportMistake(Here(), u"第２引数：eso %u にインデックス %u のカメラは存在していません。", actor.GetId(),
                           preset);
        return call.Next();
    }
    const CAdvTheaterEsoMotion_CamPresetMove::Param param{preset, selectsAtEnd, isEased};
    return Move<CAdvTheaterEsoMotion_CamPresetMove>(call, actor, param, Time(duration));
}

HRESULT Swing(TheaterCall& call, CAdvTheaterEso& actor, std::int32_t z, std::int32_t periodZ, std::int32_t x,
              std::int32_t periodX, std::int32_t y, std::int32_t periodY) {
    using Axis = CAdvTheaterEsoMotion_Swing::Axis;
    actor.SetMotion(std::make_unique<CAdvTheaterEsoMotion_Swing>(actor, Axis{Hundredths(x), Time(periodX)},
                                                                 Axis{Hundredths(y), Time(periodY)},
                                                                 Axis{Hundredths(z), Time(periodZ)}));
    return call.Next();
}
HRESULT SwingAtRandom(TheaterCall& call, CAdvTheaterEso& actor, std::int32_t minAmplitude, std::int32_t maxAmplitude,
                      std::int32_t minPeriod, std::int32_t maxPeriod) {
    const CAdvTheaterEsoMotion_RandomSwing::Limits limits{Hundredths(minAmplitude), Hundredths(maxAmplitude),
                                                          Time(minPeriod), Time(maxPeriod)};
    if (limits.AreValid()) {
        actor.SetMotion(std::make_unique<CAdvTheaterEsoMotion_RandomSwing>(actor, limits));
    }
    return call.Next();
}
HRESULT EndMotion(TheaterCall& call, CAdvTheaterEso& actor) {
    actor.SetMotion(nullptr);
    return call.Next();
}

/// Two actors as the sides of something that turns: the second one takes the first one's place when he shows his back.
class RollingSwap {
public:
    RollingSwap(CAdvTheaterPlayer& player, CAdvTheaterEso& front, CAdvTheaterEso& back, float angle,
                std::uint32_t duration)
        : m_player(player),
          m_front(front),
          m_back(back),
          m_rotation(front.GetRotation()),
          m_angle(angle),
          m_duration(duration),
          m_isTurnedAway(IsTurnedAway()) {
        back.SetRotation(m_rotation);
        back.SetVisible(false);
    }

    HRESULT operator()() {
        if (!m_player.IsSkipping()) {
            m_elapsed = std::min(m_elapsed + TheFrameTimer.GetElapsed(), m_duration);
        }
        if (m_elapsed == m_duration || m_player.IsSkipping()) {
            m_front.SetRotation(m_rotation);
            m_back.SetRotation(m_rotation);
            Swap();
            return S_OK;
        }
        const float turned = m_angle * static_cast<float>(m_elapsed) / static_cast<float>(m_duration);
        m_front.SetRotation(m_rotation + D3DVECTOR{0, turned, 0});
        m_back.SetRotation(m_rotation + D3DVECTOR{0, turned - m_angle, 0});
        if (IsTurnedAway() != m_isTurnedAway) {
            Swap();
        }
        return S_FALSE;
    }

private:
    bool IsTurnedAway() const {
        const D3DVECTOR face = m_front.Turn({0, 0, -1});
        const D3DVECTOR view = m_front.GetPosition() - m_player.GetCameraEye();
        return face.x * view.x + face.y * view.y + face.z * view.z > 0;
    }
    void Swap() {
        if (!std::exchange(m_isSwapped, true)) {
            m_back.Play();
            m_back.SetVisible(true);
            m_front.SetVisible(false);
        }
    }

    CAdvTheaterPlayer& m_player;
    CAdvTheaterEso &m_front, &m_back;
    D3DVECTOR m_rotation;
    float m_angle;
    std::uint32_t m_duration, m_elapsed = 0;
    bool m_isTurnedAway;
    bool m_isSwapped = false;
};

HRESULT SwapActors(TheaterCall& call, std::int32_t first, std::int32_t second, bool toTheRight, bool copiesPlace,
                   std::int32_t duration) {
    if (first == second) {
        call.ReportMistake(Here(), u"第１引数-第２引数：同じＩＤは指定できません。");
        return call.Next();
    }
    CAdvTheaterEso* const front = FindActor(call, first);
    CAdvTheaterEso* const back = front ? FindActor(call, second) : nullptr;
    if (!back) {
        return call.Next();
    }
    if (copiesPlace) {
        back->SetPosition(front->GetPosition());
        back->SetScale(front->GetScale());
    }
    return call.WaitUntil(RollingSwap(call.player, *front, *back, toTheRight ? 180.0f : -180.0f, Time(duration)));
}

// The stage.

HRESULT LoadStage(TheaterCall& call, const std::u16string& name, std::int32_t /*flag*/) {
    TRY(call.player.LoadStage(name));
    return call.Next();
}
HRESULT WaitForStage(TheaterCall& call) {
    return call.WaitUntil([&player = call.player] { return player.CheckStageReady(); });
}
HRESULT ReleaseStage(TheaterCall& call) {
    call.player.ReleaseStage();
    return call.Next();
}
HRESULT SetStageVisible(TheaterCall& call, bool visible) {
    call.player.SetStageVisible(visible);
    return call.Next();
}

// Waits.

HRESULT WaitForAnchor(TheaterCall& call, std::int32_t anchor) {
    if (anchor == CAdvTheaterPlayer::AnyAnchor) {
        call.ReportMistake(Here(), u"第１引数：アンカー番号に 0 を指定できません。");
    }
    return call.WaitUntil([call, anchor] {
        CAdvTheaterPlayer& player = call.player;
        const bool isOurs = player.IsAnchorRequested(static_cast<std::uint32_t>(anchor));
        if (!isOurs && player.IsWaitingForAnchor()) {
            call.ReportMistake(Here(), u"here is anchor %d, and the story waits for %u", anchor, player.GetAnchor());
        }
        player.ClearAnchor();  // both would wait for ever
        return isOurs ? S_OK : S_FALSE;
    });
}
HRESULT Wait(TheaterCall& call, std::int32_t duration) {
    return call.WaitUntil([&player = call.player, left = Time(duration)]() mutable {
        const std::uint32_t elapsed = TheFrameTimer.GetElapsed();
        if (player.IsSkipping() || elapsed >= left) {
            return S_OK;
        }
        left -= elapsed;
        return S_FALSE;
    });
}

HRESULT ReportMissing(TheaterCall& call) {
    call.ReportMistake(Here(), u"このコマンドは実装されていません。");
    return call.Next();
}
HRESULT Missing2(TheaterCall& call, std::int32_t, std::int32_t) {
    return ReportMissing(call);
}
HRESULT Missing4(TheaterCall& call, std::int32_t, std::int32_t, std::int32_t, std::int32_t) {
    return ReportMissing(call);
}

constexpr ScriptCommandOf<TheaterCall> Commands[] = {
    Command<AddActor>(10, "actor"),
    Command<DoNothing>(11),
    Command<RemoveActor>(12, "actor-delete"),
    ActorCommand<SetVisible>(13, "actor-visible"),
    ActorCommand<Play>(14, "actor-play"),
    ActorCommand<Stop>(15, "actor-stop"),
    ActorCommand<WaitForEnd>(16, "actor-wait"),
    Command<ReleasePictures>(17, "pictures-release"),
    ActorCommand<WaitForSpeech>(18, "actor-speech-wait"),
    ActorCommand<MoveTo>(19, "actor-move"),
    ActorCommand<Scale>(20, "actor-scale"),
    ActorCommand<Turn>(21, "actor-turn"),
    ActorCommand<Fade>(22, "actor-fade"),
    ActorCommand<Walk>(23, "actor-walk"),
    ActorCommand<Swing>(24, "actor-swing"),
    ActorCommand<EndMotion>(25, "actor-rest"),
    ActorCommand<SwingAtRandom>(26, "actor-rock"),
    ActorCommand<EndMotion>(27),
    Command<SwapActors>(28, "actor-swap"),
    Command<Missing4>(29),
    Command<Missing4>(30),
    Command<Missing2>(31),
    Command<Missing4>(32),
    ActorCommand<MoveCamera>(33, "actor-camera"),
    Command<LoadStage>(34, "stage"),
    Command<WaitForStage>(35, "stage-wait"),
    Command<ReleaseStage>(36, "stage-delete"),
    Command<SetStageVisible>(37, "stage-visible"),
    Command<WaitForAnchor>(38, "anchor"),
    Command<Wait>(39, "wait"),
};
constexpr std::size_t CommandCount = 40;

}  // namespace

const CAdvTheaterScript::CommandTable& GetTheaterCommandTable() {
    static const CAdvTheaterScript::CommandTable table = [] {
        CAdvTheaterScript::CommandTable commands(CommandCount, StopForGood);  // for numbers without a command
        commands.Add(Commands);
        return commands;
    }();
    return table;
}
