// How a battle begins: those who fight are set up, the stage is built behind a black plane, and one of them greets.
#include <vector>

#include "BattleBG.h"
#include "BattleCharScript.h"
#include "BattleDrawActPoint.h"
#include "BattleDrawApproval.h"
#include "BattleDrawCockpit.h"
#include "BattleDrawPhaseState.h"
#include "BattleFlow.h"
#include "BattlePartyEso.h"
#include "BattleStartString.h"
#include "app/CrtRand.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "windowcontrol/AdvWindow.h"

namespace {

constexpr std::array Planes{BattleSlot::PlaneBehind, BattleSlot::PlaneMiddle, BattleSlot::PlaneFront};

/// Each in turn has a chance. When nobody was lucky, it is the first.
CBattleChar* PickAny(const std::vector<CBattleChar*>& characters) {
    constexpr int percent = 100;
    for (CBattleChar* const character : characters) {
        if (CrtRand() % percent < percent / static_cast<int>(characters.size())) {
            return character;
        }
    }
    return characters.empty() ? nullptr : characters.front();
}

CBattleChar* PickWhoGreets(const CBattleCtrl& ctrl) {
    std::vector<CBattleChar*> enemies, own;
    for (CBattleChar* const character : ctrl.GetPlaces(1)) {
        if (character && character->data && character->data->define &&
            (character->data->define->defineFlags & CharDefineFlag::SpeaksFirst) != 0) {
            enemies.push_back(character);
        }
    }
    for (CBattleChar* const character : ctrl.GetPlaces(0)) {
        if (character && character->data) {
            own.push_back(character);
        }
    }
    return PickAny(enemies.empty() ? own : enemies);
}

}  // namespace

HRESULT CBattleFlow::Begin(CBattleParam& param) {
    SetBattleParam(&param);
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        TRY(SetupSide(side, true));
        if (Ctrl().CountMembers(side) == 1) {
            const SBattleSide& each = param.sides.at(static_cast<std::size_t>(side));
            TRY(Ctrl().RebuildSide(side));
            TRY(param.SetSideAi(side, true, each.aiScript, each.marker));
        }
        if (param.IsSpecialField()) {
            HideShadows(side);
        }
    }
    return GoOnLater(&CBattleFlow::Setup);
}

/// For fields without a ground. Where a partner fights for some of the side, the others stand on the second field: they
/// keep their shadows.
void CBattleFlow::HideShadows(std::int32_t side) {
    for (CBattleChar* const character : Ctrl().GetPlaces(side)) {
        const SCharDefineData* const define = character && character->data ? character->data->define : nullptr;
        if (define && (!Ctrl().HasFramePartner(side) || (define->defineFlags & CharDefineFlag::HasPartner) != 0)) {
            character->clips.SetHidesShadows(true);
        }
    }
}

HRESULT CBattleFlow::SetupSide(std::int32_t side, bool align) {
    const SBattleSide& from = Param().sides.at(static_cast<std::size_t>(side));
    CBattleCtrl& ctrl = Ctrl();
    TRY(ctrl.SetupFramePartner(side, from.rframeMode, from.partner));
    if (!from.rframeMode) {
        TRY(ctrl.SetupSharedPartner(side, from.evantineMode, from.partner));
    }
    const auto first = std::ranges::find_if(from.members, [](const CCharInfo* member) { return member != nullptr; });
    if (from.single) {
        if (first != from.members.end()) {
            TRY(ctrl.SetupMembers(side, 0, *first, true));
        }
        for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
            ctrl.ResetSelections(side, slot);
        }
    } else {
        for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
            TRY(ctrl.SetupMembers(side, slot, from.members.at(static_cast<std::size_t>(slot)), false));
            ctrl.ResetSelections(side, slot);
        }
    }
    TRY(ctrl.LinkPartner(side, align));
    return ctrl.CompactSide(side);
}

HRESULT CBattleFlow::CheckSide(std::int32_t side) {
    if (Ctrl().CountMembers(side) < 1 || Failed(Ctrl().ReplaceDownedFront(side))) {
        return LogPrintHr(E_FAIL, Here(), LogType::Error, u"Battle Character Is None.");
    }
    return S_OK;
}

HRESULT CBattleFlow::CheckParam() {
    const CBattleParam& param = Param();
    if (param.mode == -1 || param.initiative == BattleInitiative::None) {
        LogPrint(Here(), LogType::Error, param.mode == -1 ? u"Mode Is [%d]." : u"State Is [%d].", -1);
        return LogPrintHr(E_FAIL, Here(), LogType::Error, u"ParamError - Mode No.");
    }
    if (param.fieldIndex < 0 && param.fieldName.empty()) {
        return LogPrintHr(E_FAIL, Here(), LogType::Error, u"ParamError - Field Name.");
    }
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        TRY(CheckSide(side));
    }
    return LogHr(Ctrl().LoadAllCutins());
}

HRESULT CBattleFlow::Setup() {
    TRY(FindBattleObjects()->images.Load());
    Param().ResetProgress();
    TRY(CheckParam());
    return GoOn(&CBattleFlow::MakePlanes);
}

HRESULT CBattleFlow::MakePlanes() {
    for (const BattleSlot plane : Planes) {
        TRY(TMake_BattlePlaneFilter(m_task, plane));
    }
    TRY(TCtrlChild_BattlePlaneFilter_Set(BattleSlot::PlaneFront, PlaneState::Covered));
    return GoOn(&CBattleFlow::MakeWindow);
}

HRESULT CBattleFlow::MakeWindow() {
    constexpr POINT place{0, 436};
    const SBattlePriorities priorities = BattleGetPriorities(BattleSlot::MessageWindow);
    TaskSlot& slot = BattleTaskSlot(BattleSlot::MessageWindow);
    TRY(LogHr(AdvWindowCreate(slot, &m_task,
                              {.movePriority = priorities.move,
                               .drawPriority = priorities.draw,
                               .pack = &TheBattleText(),
                               .faceEdge = 256})));
    TRY(LogHr(AdvWindowSetSkinByName(slot, u"Battle")));
    TRY(LogHr(TheBattleText().SetSkinName(u"Battle")));
    TRY(LogHr(AdvWindowSetPlacement(slot, place, SIZE{-1, -1})));
    TRY(TMake_BattleStartString(m_task));
    CBattleParam& param = Param();
    if (param.bgm < 0) {
        constexpr std::array<std::int32_t, 5> musicByMode{1, 4, 3, 41, 0};
        const auto mode = static_cast<std::size_t>(param.mode);
        param.bgm = mode < musicByMode.size() ? musicByMode.at(mode) : 1;
    }
    BattlePlayBgm(param.bgm);
    return GoOn(&CBattleFlow::LoadScript);
}

HRESULT CBattleFlow::LoadScript() {
    TRY(Ctrl().LoadCommonScript(Param().commonScript));
    return RunLabel(u"EM_Start", true, &CBattleFlow::ChooseField);
}

HRESULT CBattleFlow::ChooseField() {
    return RunLabel(u"EM_Start_BG", true, &CBattleFlow::MakeStage);
}

HRESULT CBattleFlow::MakeStage() {
    TRY(TMake_BattleBGTask(m_task));
    return GoOnLater(&CBattleFlow::WaitForResources);
}

HRESULT CBattleFlow::WaitForResources() {
    CBattleImages& images = FindBattleObjects()->images;
    HRESULT failure = S_OK;
    if (!images.IsLoaded(failure) || !TCtrlChild_BattleBG_IsReady()) {
        return LogHr(failure);
    }
    TRY(images.Update());
    return GoOn(&CBattleFlow::MakeLayers);
}

HRESULT CBattleFlow::MakeLayers() {
    TRY(TMake_BattleCharESODraw(m_task));
    TRY(TCtrlChild_BattleBG_Start());
    TRY(TMake_BattleDrawPartyESO(m_task, 1));
    TRY(TMake_VictoryCondition(m_task));
    return GoOnLater(&CBattleFlow::WaitForParty);
}

HRESULT CBattleFlow::WaitForParty() {
    constexpr std::uint32_t opening = 1200;
    if (!TCtrlChild_BattlePartyESO_IsReady()) {
        return S_OK;
    }
    TRY(TCtrlChild_BattlePlaneFilter_FadeTo(BattleSlot::PlaneFront, opening, PlaneState::Clear));
    return Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::ShowCondition);
}

HRESULT CBattleFlow::ShowCondition() {
    TRY(TCtrlChild_BattleVictoryCondition_Play());
    return GoOn(&CBattleFlow::Greet);
}

HRESULT CBattleFlow::Greet() {
    constexpr std::uint32_t greeting = 800, silence = 3000;
    if (!TCtrlChild_BattleBG_IsDrawing()) {
        return S_OK;
    }
    CBattleChar* const character = PickWhoGreets(Ctrl());
    SetFade(character ? greeting : silence, 0, 1);
    if (!character) {
        return GoOnLater(&CBattleFlow::StepOpening);
    }
    TRY(TMake_CharScript(m_task, *character, u"BtlStart"));
    return Await({&CBattleFlow::IsNextFrame, &CBattleFlow::IsCharScriptDone}, &CBattleFlow::WaitForRelease);
}

HRESULT CBattleFlow::WaitForRelease() {
    return TheInput.IsButtonDown(Button::MouseLeft | Button::MouseRight) ? S_OK : GoOnLater(&CBattleFlow::StepOpening);
}

HRESULT CBattleFlow::StepOpening() {
    constexpr std::uint32_t closing = 500;
    if (BattleIsSkipPressed(false)) {
        fade.Finish();
    }
    if (fade.StepMs(TheFrameTimer.GetElapsed())) {
        return S_OK;
    }
    TRY(TCtrlChild_BattlePlaneFilter_Fade(BattleSlot::PlaneFront, closing, PlaneState::Covered));
    return Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::MakeHud);
}

HRESULT CBattleFlow::MakeHud() {
    constexpr POINT approval{49, -4}, audience{189, 69};
    const CBattleParam& param = Param();
    TRY(TMake_BtlDrawApproval(m_task, approval));
    TRY(TCtrlChild_BattleApproval_Show(true, false));
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        TRY(TMake_BtlDrawCockpit(m_task, side, param.GetSideSingleFlag(side)));
        TRY(TCtrlChild_BattleCockpit_SetFrontSlot(side, 0, false));
        TRY(TCtrlChild_BattleCockpit_Show(side, true, false));
    }
    TRY(TMake_BattleDrawPhaseState(m_task));
    TRY(TCtrlChild_BattlePhaseState_Show(true));
    TRY(TMake_BattleAudience(m_task, audience));
    TRY(TCtrlChild_BattleAudience_Show(true, false));
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        TRY(TMake_ActPointName(m_task, side));
        TRY(TCtrlChild_BattleActPoint_Show(side, true, false));
    }
    BattleTaskEnd(BattleGetTaskSlot(BattleSlot::PartyEso));
    BattleTaskEnd(BattleGetTaskSlot(BattleSlot::VictoryCondition));
    return GoOnLater(&CBattleFlow::StartTurn);
}
