// How the top task of a battle answers the events that the others send.
#include "BattleBG.h"
#include "BattleCharTask.h"
#include "BattleFlow.h"
#include "app/Log.h"

namespace {

HRESULT OnAnimation(CBattleFlow& flow, const SBattleEvent& event) {
    switch (event.Event()) {
        case BattleEvent::Camera:
            TCtrlChild_BattleBG_SetCamera(event.eye, event.at);
            return S_OK;
        case BattleEvent::CameraAngle:
            TCtrlChild_BattleBG_SetCameraAngle(event.angle);
            return S_OK;
        case BattleEvent::Scroll:
            TCtrlChild_BattleBG_AddScroll(event.value);
            return S_OK;
        case BattleEvent::Hit:
            return flow.OnHit();
        case BattleEvent::ShowResults:
            return flow.OnShowResults();
        case BattleEvent::ApplyEffect:
            return flow.OnApplyEffect(event.position);
        case BattleEvent::SecondHit:
            return flow.OnSecondHit();
        case BattleEvent::Flash:
            return flow.OnFlash();
        case BattleEvent::Hud:
            return flow.ShowHud(event.value == 0);
        default:
            return S_OK;
    }
}

bool IsAnyCharBusy() {
    for (std::int32_t i = 0; i < BattleCharacterCount; ++i) {
        if (TCtrlChild_BattleChar_IsBusy(BattleGetTaskSlot(BattleSlot::Characters + i))) {
            return true;
        }
    }
    return false;
}

}  // namespace

int BattleOnCharEvent(CTaskInfo& /*battle*/, const SBattleEvent& event) {
    CBattleFlow* const flow = CBattleFlow::Find();
    return flow ? static_cast<int>(LogHr(OnAnimation(*flow, event))) : 0;
}

int BattleOnCutInEvent(CTaskInfo& /*battle*/, const SBattleEvent& event) {
    return event.Event() == BattleEvent::AnyCharBusy && IsAnyCharBusy() ? 1 : 0;
}

int BattleOnInterruptEvent(CTaskInfo& /*battle*/, const SBattleEvent& event) {
    if (event.Event() != BattleEvent::Reaction || !event.character) {
        return 0;
    }
    CBattleCtrl& ctrl = TheBattleCtrl();
    ctrl.Set(BattleFlag::ReactionAccepted);
    const CCharSkillData* const skill = event.character->currentSkill;
    if (HoldsSkill(skill) && (skill->skill.data.usage & SkillUsage::Reaction) != 0) {
        ctrl.chain.Add(*event.character);
    }
    return 0;
}

int BattleOnMenuEvent(CTaskInfo& /*battle*/, const SBattleEvent& event) {
    CBattleFlow* const flow = CBattleFlow::Find();
    return flow ? static_cast<int>(LogHr(flow->OnMenuEvent(event))) : 0;
}
