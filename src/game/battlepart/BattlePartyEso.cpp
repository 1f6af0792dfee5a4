#include "BattlePartyEso.h"

#include <algorithm>
#include <array>

#include "BattleCharTask.h"
#include "BattleFlow.h"
#include "EsoOnePlay.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "directgraphics/Scene.h"

namespace {

constexpr std::uint32_t FadeTime = 500;

struct SBattleStand {
    std::int32_t x = 0, y = 0, z = 0;
};
constexpr std::array<std::array<SBattleStand, BattleSlotCount>, BattleSideCount> Stands{
    {{{{-100, 0, 0}, {100, 0, 20}, {200, 0, 0}, {300, 0, -20}}},
     {{{100, 0, 0}, {-100, 0, 20}, {-200, 0, 0}, {-300, 0, -20}}}}};

}  // namespace

/// Draws all animations of the battle, and plays those that fill the whole picture.
class CWork_BattleCharESODraw final : public CWork_Battle {
public:
    HRESULT Play(CTaskInfo& task, std::u16string_view file, std::u16string_view layer, const SEsoNameChange& change);
    void Reset(CTaskInfo& task);

    STaskResult StepRun(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);

    bool isPlaying = false;

private:
    STaskResult StepWaitTextures(CTaskInfo& task);
    bool m_isRunning = false;
};

/// Stops whatever plays.
void CWork_BattleCharESODraw::Reset(CTaskInfo& task) {
    constexpr std::int32_t ownTextures = 3654789;
    m_isRunning = isPlaying = false;
    task.SetStep(WorkProc<&CWork_BattleCharESODraw::StepRun>);
    if (CEsoOnePlay* const player = TheBattleCtrl().GetSharedPlayer()) {
        player->Release();
        player->Initialize();
        player->SetTextureOwner(ownTextures);
    }
}

HRESULT CWork_BattleCharESODraw::Play(CTaskInfo& task, std::u16string_view file, std::u16string_view layer,
                                      const SEsoNameChange& change) {
    Reset(task);
    CEsoOnePlay::SetArchive(u"besg.arc", u"bscp");
    CEsoOnePlay& player = *TheBattleCtrl().GetSharedPlayer();
    TRY(LogHr(player.Load(file, layer, &change)));
    TRY(LogHr(player.LoadTextureList(false, true)));
    isPlaying = true;
    task.SetStep(WorkProc<&CWork_BattleCharESODraw::StepWaitTextures>);
    return S_OK;
}

STaskResult CWork_BattleCharESODraw::StepWaitTextures(CTaskInfo& task) {
    if (LogHr(TheBattleCtrl().GetSharedPlayer()->CheckTextureLoad()) != S_FALSE) {  // what isn't there isn't drawn
        m_isRunning = true;
        task.SetStep(WorkProc<&CWork_BattleCharESODraw::StepRun>);
    }
    return StepRun(task);
}

STaskResult CWork_BattleCharESODraw::StepRun(CTaskInfo& task) {
    CEsoOnePlay& player = *TheBattleCtrl().GetSharedPlayer();
    if (m_isRunning) {
        const std::uint32_t speed = TheInput.IsButtonDown(Button::FastForward) ? 8 : 1;
        if (player.Update(static_cast<std::int32_t>(TheFrameTimer.GetElapsed() * speed), false)) {
            m_isRunning = isPlaying = false;
            player.Release();
        }
    }
    const bool isSeen = m_isRunning || BattleSendEvent(task, SBattleEvent(BattleEvent::AnyCharBusy)) != 0;
    if (isSeen != task.Has(TaskFlag::Visible)) {
        TaskSetVisible(&task, isSeen);
    }
    return TaskResult_Yield;
}

STaskResult CWork_BattleCharESODraw::Draw(CTaskInfo& /*task*/) {
    CEsoOnePlay* const player = TheBattleCtrl().GetSharedPlayer();
    if (const CScene scene; scene && player) {
        player->Draw();
        TheGraphics.SetFullViewport();
    }
    return TaskResult_Yield;
}

namespace {

CWork_BattleCharESODraw* FindLayer() {
    return FindWork<CWork_BattleCharESODraw>(BattleGetTaskSlot(BattleSlot::CutIn));
}

}  // namespace

HRESULT TMake_BattleCharESODraw(CTaskInfo& parent) {
    if (CWork_BattleCharESODraw* const work = BattleTaskCreate<CWork_BattleCharESODraw>(BattleSlot::CutIn)) {
        CTaskInfo* const task = BattleGetTaskSlot(BattleSlot::CutIn);
        work->Reset(*task);
        task->SetDrawProc(WorkProc<&CWork_BattleCharESODraw::Draw>);
        TaskAttach(&parent, task);
    }
    return S_OK;
}

HRESULT TCtrlChild_BattleCharESO_Play(std::u16string_view file, std::u16string_view layer, std::u16string_view from,
                                      std::u16string_view to) {
    CWork_BattleCharESODraw* const work = FindLayer();
    if (!work) {
        return LogFail(E_INVALIDARG);
    }
    const SEsoNameChange change{std::u16string(from), std::u16string(to)};
    return work->Play(*BattleGetTaskSlot(BattleSlot::CutIn), file, layer, change);
}

bool TCtrlChild_BattleCharESO_IsIdle() {
    const CWork_BattleCharESODraw* const work = FindLayer();
    return !work || !work->isPlaying;
}

void TCtrlChild_BattleCharESO_Stop() {
    if (!TCtrlChild_BattleCharESO_IsIdle()) {
        TheBattleCtrl().GetSharedPlayer()->StopAndEnd();
    }
}

void TCtrlChild_BattleCharESO_Reset() {
    if (CWork_BattleCharESODraw* const work = FindLayer()) {
        work->Reset(*BattleGetTaskSlot(BattleSlot::CutIn));
        TheBattleCtrl().GetSharedPlayer()->ReleaseOwnTextures();
    }
}

void TCtrlChild_BattleCharESO_End() {
    BattleTaskEnd(BattleGetTaskSlot(BattleSlot::CutIn));
}

/// One side, as it stands about. It changes when the line-up does.
class CWork_BattleDrawPartyESO final : public CWork_Battle {
public:
    explicit CWork_BattleDrawPartyESO(std::int32_t side) : m_side(side) {
        for (CFloatTween& alpha : m_alphas) {
            alpha.Set(0, 1, 1);
        }
    }

    STaskResult StepStart(CTaskInfo& task);
    static STaskResult Release(CTaskInfo& task);
    void Refresh(CTaskInfo& task);

    bool isReady = false;

private:
    using Shown = std::array<CBattleChar*, BattleSlotCount>;

    HRESULT StartAnimations(CTaskInfo& task);
    STaskResult StepWait(CTaskInfo& task);
    STaskResult StepFadeOut(CTaskInfo& task);
    STaskResult StepFadeIn(CTaskInfo& task);
    bool StepFades();
    void Place();
    static void EndAnimations();

    bool StandsAlone() const { return TheBattleCtrl().IsOneCharacter(m_side) || TheBattleCtrl().HasPartner(m_side); }
    /// Those who can be seen, each in his place. One who stands alone is in the first.
    Shown FindShown() const;
    /// Whose animations are loaded: everybody's where one stands for all, since anybody can take her place later.
    Shown FindReady() const { return TheBattleCtrl().HasPartner(m_side) ? TheBattleCtrl().GetPlaces(m_side) : m_shown; }

    std::int32_t m_side;
    Shown m_shown{};
    std::array<CFloatTween, BattleSlotCount> m_alphas;
    bool m_hasChanged = false;  // while the first ones still load
};

CWork_BattleDrawPartyESO::Shown CWork_BattleDrawPartyESO::FindShown() const {
    const CBattleCtrl& ctrl = TheBattleCtrl();
    Shown shown{};
    for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
        CBattleChar* const character = ctrl.GetChar(m_side, slot);
        if (!character || !character->data) {
            continue;
        }
        if (ctrl.HasFramePartner(m_side)) {
            shown[0] = character->partner ? character : shown[0];
        } else if (StandsAlone()) {
            shown[0] = slot == 0 ? character : shown[0];
        } else if (!character->IsDown()) {
            shown.at(static_cast<std::size_t>(slot)) = character;
        }
    }
    return shown;
}

void CWork_BattleDrawPartyESO::EndAnimations() {
    for (std::int32_t i = 0; i < BattleSideCount * BattleSlotCount; ++i) {
        TCtrlChild_BattleChar_End(BattleGetTaskSlot(BattleSlot::Characters + i));
    }
    TheBattleCtrl().ResetCharDisplay();
}

STaskResult CWork_BattleDrawPartyESO::StepStart(CTaskInfo& task) {
    EndAnimations();
    const HRESULT hr = StartAnimations(task);
    task.SetStep(TaskStepNext, WorkProc<&CWork_BattleDrawPartyESO::StepWait>);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

HRESULT CWork_BattleDrawPartyESO::StartAnimations(CTaskInfo& task) {
    m_shown = FindShown();
    for (CBattleChar* const character : FindReady()) {
        if (character) {
            character->Set(BattleCharFlag::Frozen, false);
            character->RunLabelToEnd(task, *this, u"WaitESO", true);
            character->clips.SetEsoAlpha(std::ranges::find(m_shown, character) != m_shown.end() ? 1.0f : 0.0f);
            TRY(BattleStartCharAnimTask(*task.GetParent(), *character, BattleLayer::Main));
        }
    }
    return S_OK;
}

STaskResult CWork_BattleDrawPartyESO::StepWait(CTaskInfo& task) {
    if (!BattleAreCharAnimsDone()) {
        return TaskResult_Yield;
    }
    isReady = true;
    for (CBattleChar* const character : FindReady()) {
        if (character) {
            character->clips.RestartLayerClip(BattleLayer::Main);
            MayFail(BattleResumeCharAnim(*character, BattleLayer::Main));
        }
    }
    Place();
    task.SetStep(TaskIdleProc);
    if (std::exchange(m_hasChanged, false)) {
        Refresh(task);
    }
    return TaskResult_Yield;
}

void CWork_BattleDrawPartyESO::Place() {
    const Shown now = FindShown();
    for (std::size_t slot = 0; slot < now.size(); ++slot) {
        CBattleChar* const character = now.at(slot);
        if (!character) {
            continue;
        }
        if (m_shown.at(slot) != character || m_alphas.at(slot).Value() < 1) {  // new, or just faded out
            m_alphas.at(slot).SetMs(FadeTime, 0, 1);
        }
        const SBattleStand place =
            StandsAlone() ? SBattleStand{} : Stands.at(static_cast<std::size_t>(m_side)).at(slot);
        character->clips.RelinkMainClip();
        character->clips.SetEsoPosition(place.x, place.y, place.z);
    }
    m_shown = now;
}

void CWork_BattleDrawPartyESO::Refresh(CTaskInfo& task) {
    if (!isReady) {
        m_hasChanged = true;
        return;
    }
    const Shown now = FindShown();
    for (std::size_t slot = 0; slot < now.size(); ++slot) {
        if (now.at(slot) != m_shown.at(slot)) {
            m_alphas.at(slot).SetMs(FadeTime, m_alphas.at(slot).Value(), 0);
        }
    }
    task.SetStep(WorkProc<&CWork_BattleDrawPartyESO::StepFadeOut>);
}

/// True while any runs.
bool CWork_BattleDrawPartyESO::StepFades() {
    bool runs = false;
    for (std::size_t slot = 0; slot < m_alphas.size(); ++slot) {
        runs = m_alphas.at(slot).StepMs(TheFrameTimer.GetElapsed()) || runs;
        if (m_shown.at(slot)) {
            m_shown.at(slot)->clips.SetEsoAlpha(m_alphas.at(slot).Value());
        }
    }
    return runs;
}

STaskResult CWork_BattleDrawPartyESO::StepFadeOut(CTaskInfo& task) {
    if (!StepFades()) {
        Place();
        task.SetStep(WorkProc<&CWork_BattleDrawPartyESO::StepFadeIn>);
    }
    return TaskResult_Yield;
}

STaskResult CWork_BattleDrawPartyESO::StepFadeIn(CTaskInfo& task) {
    if (!StepFades()) {
        task.SetStep(TaskIdleProc);
    }
    return TaskResult_Yield;
}

STaskResult CWork_BattleDrawPartyESO::Release(CTaskInfo& task) {
    EndAnimations();
    return BattleTaskReleaseProc(task);
}

HRESULT TMake_BattleDrawPartyESO(CTaskInfo& parent, std::int32_t side) {
    if (side != 0 && side != 1) {
        return LogFail(E_INVALIDARG);
    }
    if (BattleTaskCreate<CWork_BattleDrawPartyESO>(BattleSlot::PartyEso, {}, side)) {
        CTaskInfo* const task = BattleGetTaskSlot(BattleSlot::PartyEso);
        task->SetReleaseCallback(CWork_BattleDrawPartyESO::Release);
        task->SetStep(WorkProc<&CWork_BattleDrawPartyESO::StepStart>);
        TaskAttach(&parent, task);
    }
    return S_OK;
}

bool TCtrlChild_BattlePartyESO_IsReady() {
    const auto* const work = FindWork<CWork_BattleDrawPartyESO>(BattleGetTaskSlot(BattleSlot::PartyEso));
    return work && work->isReady;
}

void TCtrlChild_BattlePartyESO_Refresh() {
    CTaskInfo* const task = BattleGetTaskSlot(BattleSlot::PartyEso);
    if (auto* const work = FindWork<CWork_BattleDrawPartyESO>(task)) {
        work->Refresh(*task);
    }
}
