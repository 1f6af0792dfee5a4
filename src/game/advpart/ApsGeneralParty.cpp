#include <algorithm>

#include "ApsCharacter.h"
#include "ApsGeneral.h"
#include "DataChar.h"
#include "GameTables.h"
#include "InventoryRules.h"
#include "app/Log.h"
#include "charinfo/AbilityLearning.h"

namespace {

/// The party has the unique skill no longer, wherever it was.
HRESULT LoseSkill(ScriptCall& call, const JapaneseText& skill, std::int32_t /*unused*/) {
    for (const auto& character : GetCharInfoList().Characters()) {
        UnequipSkillsByName(*character, skill.text);
    }
    GetSkillInfoCtrl().DeleteSkillCopies(skill.text);
    return call.Next();
}

/// A heroine gets back what her levels of the ability cost.
HRESULT ForgetAbility(ScriptCall& call, std::int32_t number, const std::u16string& ability) {
    if (CCharInfo* const heroine = FindHeroine(call, number)) {
        const std::int32_t points = SumAbilityCost(*heroine, ability);
        heroine->learning.Remove(ability);
        UnequipInvalidSkills(*heroine);
        heroine->RefundAbilityPoints(points);
        heroine->Recalc();
        heroine->ClampHpAndCharges();
    }
    return call.Next();
}

HRESULT GiveItem(ScriptCall& call, const std::u16string& item, std::int32_t count) {
    if (!TheGameTables().items.Find(item) || count < 1) {
        call.ReportMistake(Here(), u"%d of the item \"%s\" can't be given", count, item);
        return call.Next();
    }
    if (!IsEquipmentItem(item)) {
        TRY(GetItemInfoCtrl().AddItemByName(item, false, count, nullptr, BagContainer));
        return call.Next();
    }
    constexpr std::int32_t Most = CItemInfoCtrl::UniqueIndexCount;
    for (std::int32_t piece = 0; piece < std::min(count, Most); ++piece) {  // each is one of its own
        TRY(GetItemInfoCtrl().AddUniqueItemByName(item, false, nullptr, BagContainer));
    }
    return call.Next();
}

constexpr ScriptCommand Commands[] = {
    Command<LoseSkill, SkipCheck::No>(418, "skill-lose"),
    Command<ForgetAbility, SkipCheck::No>(419, "ability-forget"),
    Command<GiveItem, SkipCheck::No>(436, "item-give"),
};

}  // namespace

std::span<const ScriptCommand> ApsGeneralPartyCommands() {
    return Commands;
}
