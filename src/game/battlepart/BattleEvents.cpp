// What the top task does about what the others tell it.
#include "battlecommon/BattleCtrl.h"
#include "battlecommon/BattleTask.h"

int BattleOnCharEvent(CTaskInfo& /*battle*/, const SBattleEvent& /*event*/) {
    return 0;  // comes with the animations
}

int BattleOnInterruptEvent(CTaskInfo& /*battle*/, const SBattleEvent& event) {
    if (event.Event() != BattleEvent::Reaction || !event.character) {
        return 0;
    }
    CBattleCtrl& ctrl = TheBattleCtrl();
    ctrl.Set(BattleFlag::ReactionAccepted);
    const CCharSkillData* const skill = event.character->currentSkill;
    if (HoldsSkill(skill) && (skill->skill.data.valueF & SkillUsage::Reaction) != 0) {
        ctrl.chain.Add(*event.character);
    }
    return 0;
}

int BattleOnMenuEvent(CTaskInfo& /*battle*/, const SBattleEvent& /*event*/) {
    return 0;  // comes with the course of turns
}
