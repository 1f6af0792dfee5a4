#include "battlecommon/BattleObstacle.h"

#include "battlecommon/BattleObjects.h"
#include "battlecommon/BattleSkill.h"

std::u16string_view BattleFindObstacle(const CBattleChar& character, const CCharSkillData& skill) {
    const CBattleParam* const param = GetBattleParam();
    const SSkillData& data = skill.skill.data;
    const std::int32_t side = character.place.side, attack = SkillFlag::Active | SkillFlag::Attack;
    if (TheBattleCtrl().HasFramePartner(side) && (data.flags & attack) == attack && !character.partner) {
        return u"現在無法使用";
    }
    if (!character.data->IsSkillLevelUsable(&skill)) {
        return u"受到行動限制而無法使用";
    }
    if (TheBattleCtrl().Ap(side).GetFree() < data.activePoints) {
        return u"Active Point 不足";
    }
    if (param && !skill.MeetsRequirements(param->audience.shares)) {
        return u"聽眾值不足";
    }
    if (param && !skill.IsUsableAt(param->approval)) {
        return u"支持率不足";
    }
    return skill.charges > 0 ? u"" : u"已經沒有剩餘的使用次數";
}

bool BattleCanUseItem(const CBattleChar& character, const CItemInfo& item) {
    const CBattleParam* const param = GetBattleParam();
    if ((item.data.usableIn & UsePlace::Battle) == 0 || !item.skill || !param) {
        return false;
    }
    const SSkillData& skill = item.skill->data;
    const bool isForbidden = param->restrictFlaggedSkills && (skill.flags & SkillFlag::Restricted) != 0;
    const bool isThere = item.count > 0 || &item == character.useItem.get();
    return !isForbidden && isThere && TheBattleCtrl().Ap(character.place.side).GetFree() >= skill.activePoints;
}
