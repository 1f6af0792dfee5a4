#include "BattleInterruptChk.h"

#include <algorithm>

#include "BattleReactionSets.h"
#include "app/FrameTimer.h"
#include "app/Log.h"
#include "battlecommon/BattleDraw.h"
#include "battlecommon/BattleObjects.h"
#include "soundcontrol/StaticSe.h"

namespace {

constexpr std::uint32_t DarkenTime = 500, DecisionTime = 500, SlideTime = 250;  // ms
constexpr float Darkness = 96;
constexpr std::int32_t CutInEdge = 256, CutInTop = 230, CutInDistance = 120;
constexpr std::uint32_t FirstSound = 6, LastSound = 13;

}  // namespace

/// The picture darkens, and those who could react appear one after the other.
class CWork_BattleInterruptChkTask final : public CWork_Battle {
public:
    explicit CWork_BattleInterruptChkTask(ReactionKind window) : m_stack(window) { SetFade(DarkenTime, 0, Darkness); }

    STaskResult StepCheck(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);

private:
    struct SShown {
        CBattleChar* character = nullptr;
        CVGSSVTexture* picture = nullptr;
        CFloatTween x;
    };

    STaskResult StepDecide(CTaskInfo& task);
    STaskResult StepClose(CTaskInfo& task);
    void Show(CTaskInfo& task, CBattleChar& character);
    void HandOver(CTaskInfo& task);
    HRESULT DrawCandidates();

    CReactionStack m_stack;
    std::size_t m_current = 0;
    std::vector<SShown> m_shown;
    CFloatTween m_decision;
    std::uint32_t m_sound = FirstSound;
};

STaskResult CWork_BattleInterruptChkTask::StepCheck(CTaskInfo& task) {
    SReactionSet& set = m_stack.Current();
    m_current = 0;
    if (BattleGatherReactions(TheBattleCtrl(), *GetBattleParam(), set)) {
        for (const SReactionCandidate& candidate : set.candidates) {
            candidate.character->RunLabelToEnd(task, *this, u"InterruptBaloon");
            candidate.character->pictures.UpdateExtraImage();
        }
        Show(task, *set.candidates.front().character);
        task.SetStep(WorkProc<&CWork_BattleInterruptChkTask::StepDecide>);
        return TaskResult_Yield;
    }
    if (m_stack.GoOn()) {
        return TaskResult_Repeat;
    }
    SetFade(DarkenTime, fade.Value(), 0);
    task.SetStep(WorkProc<&CWork_BattleInterruptChkTask::StepClose>);
    return TaskResult_Yield;
}

void CWork_BattleInterruptChkTask::Show(CTaskInfo& task, CBattleChar& character) {
    character.RunLabelToEnd(task, *this, u"Interrupt");
    const auto before = static_cast<std::int32_t>(std::ranges::count_if(
        m_shown, [&](const SShown& each) { return each.character->place.side == character.place.side; }));
    const bool isOwn = character.place.side == 0;
    const std::int32_t from = isOwn ? 800 : -CutInEdge;
    const std::int32_t to = isOwn ? 590 - CutInDistance * before : -46 + CutInDistance * before;
    SShown shown{&character, character.pictures.PickCutin(), {}};
    shown.x.SetMs(SlideTime, static_cast<float>(from), static_cast<float>(to), TweenMode::Decelerating);
    m_shown.push_back(shown);
    m_decision.SetMs(DecisionTime, 0, 1);
    PlaySystemSe(m_sound);
    m_sound = std::min(m_sound + 1, LastSound);
}

/// Each is accepted after a moment.
STaskResult CWork_BattleInterruptChkTask::StepDecide(CTaskInfo& task) {
    const std::uint32_t elapsed = TheFrameTimer.GetElapsed();
    fade.StepMs(elapsed);
    for (SShown& shown : m_shown) {
        shown.x.StepMs(elapsed);
    }
    if (BattleIsSkipPressed(true)) {
        m_decision.Finish();
    }
    if (m_decision.StepMs(elapsed)) {
        return TaskResult_Yield;
    }
    const std::vector<SReactionCandidate>& candidates = m_stack.Current().candidates;
    if (++m_current < candidates.size()) {
        Show(task, *candidates[m_current].character);
        return TaskResult_Yield;
    }
    if (m_stack.GoOn()) {
        task.SetStep(WorkProc<&CWork_BattleInterruptChkTask::StepCheck>);
        return TaskResult_Yield;
    }
    SetFade(DarkenTime, fade.Value(), 0);
    task.SetStep(WorkProc<&CWork_BattleInterruptChkTask::StepClose>);
    return TaskResult_Yield;
}

STaskResult CWork_BattleInterruptChkTask::StepClose(CTaskInfo& task) {
    if (BattleIsSkipPressed(false)) {
        fade.Finish();
    }
    if (fade.StepMs(TheFrameTimer.GetElapsed())) {
        return TaskResult_Yield;
    }
    HandOver(task);
    return BattleTaskEndStep(task);
}

void CWork_BattleInterruptChkTask::HandOver(CTaskInfo& task) {
    CBattleCtrl& ctrl = TheBattleCtrl();
    m_stack.ForEachAccepted([&](const SReactionSet& set) {
        CBattleChar& character = *set.reacted;
        if (set.target) {
            set.target->reactionKind = set.parentKind == ReactionKind::None ? ReactionKind::Other : set.parentKind;
        }
        character.reactingTo = ctrl.chain.Current();
        character.linked = set.target;
        SBattleEvent event(BattleEvent::Reaction);
        event.character = &character;
        BattleSendEvent(task, event);
    });
    m_shown.clear();
    ctrl.ForEachMember([](CBattleChar& member) {
        member.pictures.SurrenderCutins();
        member.pictures.ReleaseExtraImage();
    });
}

HRESULT CWork_BattleInterruptChkTask::DrawCandidates() {
    const SBattleSprite cover[] = {{0, 0, 800, 600, {0, 0, 800, 600}, 0, static_cast<std::uint8_t>(fade.Value())}};
    TRY(BattleDrawSprites(nullptr, cover));
    for (const SShown& shown : m_shown) {
        const CTexture* const texture = shown.picture ? shown.picture->GetVTexture() : nullptr;
        if (texture) {
            const SBattleSprite picture[] = {{static_cast<std::int32_t>(shown.x.Value()),
                                              CutInTop,
                                              CutInEdge,
                                              CutInEdge,
                                              {0, 0, CutInEdge, CutInEdge}}};
            TRY(BattleDrawSprites(texture, picture));
        }
    }
    return DrawBottomPanel();
}

STaskResult CWork_BattleInterruptChkTask::Draw(CTaskInfo& /*task*/) {
    HRESULT hr = S_OK;
    if (const CBattleScene scene; scene) {
        hr = LogHr(DrawCandidates());
    }
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

bool BattleHasReactionCandidates(ReactionKind window) {
    SReactionSet set{.kind = window};
    return BattleGatherReactions(TheBattleCtrl(), *GetBattleParam(), set);
}

HRESULT TMake_BattleInterruptChkTask(CTaskInfo& parent, ReactionKind window) {
    if (BattleTaskCreate<CWork_BattleInterruptChkTask>(BattleSlot::Interrupt, {}, window)) {
        CTaskInfo* const task = BattleGetTaskSlot(BattleSlot::Interrupt);
        task->SetStep(WorkProc<&CWork_BattleInterruptChkTask::StepCheck>);
        task->SetDrawProc(WorkProc<&CWork_BattleInterruptChkTask::Draw>);
        task->Show();
        TaskAttach(&parent, task);
        TheBattleCtrl().ForEachMember([](CBattleChar& member) { member.pictures.UpdateCutinTextures(); });
    }
    BattleClearMessageWindow();
    return S_OK;
}
