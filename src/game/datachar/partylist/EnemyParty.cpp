#include "partylist/EnemyParty.h"

#include <algorithm>
#include <cstdlib>

#include "DataChar.h"
#include "GameTables.h"
#include "app/CrtRand.h"
#include "app/Log.h"

namespace {

constexpr std::size_t AdvSet = 0;
constexpr int PerThousand = 1000;

std::size_t DungeonSet(bool special) {
    return special ? 2 : 1;
}

HRESULT LoadPartySet(std::size_t set, std::u16string_view groups, std::u16string_view levels,
                     std::u16string_view parties) {
    const auto names = [](std::u16string_view name) { return CTableNames{std::u16string(name)}; };
    return TheGameTables().parties.LoadSet(set, names(groups), names(levels), names(parties));
}

HRESULT CreateParty(std::size_t set, std::u16string_view name, const PartyLevels& levels, PartyMembers& members) {
    members = {};
    const SParty* const party = TheGameTables().parties.Set(set).FindParty(name);
    if (!party) {
        return LogPrintHr(E_FAIL, Here(), LogType::Error, u"指定されたパーティ [%s] が存在しません。", name);
    }
    for (std::size_t i = 0; i < members.size(); ++i) {
        const SPartyElement& member = party->members[i];
        if (member.charName == u"none" || (set == AdvSet && levels[i] <= 0)) {
            continue;
        }
        TRY(CreateCharInfo(member.charName, levels[i], members[i]));
        EquipPartySkills(*members[i], member);
    }
    return S_OK;
}

using Drops = std::span<const SDropEntry>;

Drops SkillDrops(const SDropBlock& block, DropPart part) {
    return part == DropPart::First ? Drops(block).subspan(0, 3) : Drops(block).subspan(3, 2);
}

Drops ItemDrops(const SDropBlock& block, DropPart part) {
    return part == DropPart::First ? Drops(block).subspan(5, 5) : Drops(block).subspan(10, 2);
}

using Found = std::vector<const SDropEntry*>;

Found Roll(Drops entries, int bonus) {
    Found found;
    for (const SDropEntry& entry : entries) {
        const int chance = std::abs(int{entry.level});
        if (chance > 0 && CrtRand() % PerThousand < chance + bonus) {
            found.push_back(&entry);
        }
    }
    return found;
}

/// Whether it is found unidentified, if there is such a form of it.
bool IsUnidentified(const SDropEntry& entry) {
    return entry.level >= 0;
}

void LogMissing(const char16_t* text, const SDropEntry& entry) {
    LogPrint(Here(), LogType::Error, text, entry.name.View());
}

HRESULT CreateDropItem(const SDropEntry& entry, SDropList& drops) {
    CItemInfoCtrl& items = GetItemInfoCtrl();
    const SItemData* const definition = TheGameTables().items.Find(entry.name);
    if (!definition || ((definition->rules & ItemDefineFlag::OnlyOne) && items.FindAny(entry.name))) {
        return S_OK;
    }
    CItemInfo* item = nullptr;
    const bool isEquipment = IsEquipmentItem(entry.name);
    const HRESULT hr = isEquipment ? items.AddUniqueItemByName(entry.name, IsUnidentified(entry), &item, BagContainer)
                                   : items.AddItemByName(entry.name, IsUnidentified(entry), 1, &item, BagContainer);
    if (Failed(hr)) {
        LogMissing(u"ドロップアイテム「%s」がありません。", entry);
        return S_OK;
    }
    if (item) {
        drops.items.push_back(item->Hold());
        return isEquipment ? ApplyEnchantToItem(*item) : S_OK;
    }
    return S_OK;
}

HRESULT CreateDropSkill(const SDropEntry& entry, SDropList& drops) {
    CSkillInfo* const skill = GetSkillInfoCtrl().CreateSkill(entry.name, -1);
    if (!skill) {
        LogMissing(u"ドロップ技能「%s」がありません。", entry);
        return S_OK;
    }
    TRY(ApplyEnchantToSkill(*skill));
    if (IsUnidentified(entry) && skill->unjudgeName) {
        CItemInfo* item = nullptr;
        TRY(LogHr(GetItemInfoCtrl().AddSkillItem(*skill, true, &item, BagContainer)));
        if (item) {
            drops.skillItems.push_back(item->Hold());
        }
    }
    drops.skills.push_back(skill);
    return S_OK;
}

/// The stack that has the item's units now: another one if they were merged into it.
std::shared_ptr<CItemInfo> FollowUnits(const std::shared_ptr<CItemInfo>& item) {
    if (item->IsEmpty()) {
        for (const auto& [key, stack] : GetItemInfoCtrl().Stacks(BagContainer).Equal(item->GetKey())) {
            if (!stack->IsEmpty() && !stack->IsUnidentified()) {
                return stack->Hold();
            }
        }
    }
    return item;
}

void MergeBag(SDropList& drops) {
    GetItemInfoCtrl().MergeStacks(BagContainer, &GetSkillInfoCtrl());
    FollowDrops(drops);
    GetItemInfoCtrl().DeleteEmptyStacks(BagContainer, &GetSkillInfoCtrl());
}

}  // namespace

HRESULT LoadDungeonPartyTables1(std::u16string_view groups, std::u16string_view levels, std::u16string_view parties) {
    return LoadPartySet(DungeonSet(false), groups, levels, parties);
}

HRESULT LoadDungeonPartyTables2(std::u16string_view groups, std::u16string_view levels, std::u16string_view parties) {
    return LoadPartySet(DungeonSet(true), groups, levels, parties);
}

const SPartyAppearance* FindAdvPartyAppearance(std::u16string_view group) {
    return TheGameTables().parties.Set(AdvSet).FindAppearance(group);
}

const SPartyAppearance* FindDungeonPartyAppearance(bool special, std::u16string_view group) {
    return TheGameTables().parties.Set(DungeonSet(special)).FindAppearance(group);
}

std::span<const SPartyAppearance* const> GetDungeonPartyAppearanceInfo(bool special) {
    return TheGameTables().parties.Set(DungeonSet(special)).GetAppearances();
}

HRESULT CreateAdvParty(std::u16string_view party, const PartyLevels& levels, PartyMembers& members) {
    return CreateParty(AdvSet, party, levels, members);
}

HRESULT CreateDungeonParty(bool special, std::u16string_view party, const PartyLevels& levels, PartyMembers& members) {
    return CreateParty(DungeonSet(special), party, levels, members);
}

bool HasDropEntries(const SDropBlock& block, DropPart part) {
    const auto drops = [](const SDropEntry& entry) { return entry.level != 0; };
    return std::ranges::any_of(SkillDrops(block, part), drops) || std::ranges::any_of(ItemDrops(block, part), drops);
}

void FollowDrops(SDropList& drops) {
    std::ranges::transform(drops.items, drops.items.begin(), FollowUnits);
}

HRESULT CreateDrops(const SDropBlock& block, DropPart part, bool untilSomething, int bonus, SDropList& drops) {
    drops = {};
    if (!HasDropEntries(block, part)) {
        return S_OK;
    }
    if (untilSomething) {
        bonus = std::max(bonus, 0);  // else it might roll for ever
    }
    Found items, skills;
    do {
        items = Roll(ItemDrops(block, part), bonus);
        skills = Roll(SkillDrops(block, part), bonus);
    } while (untilSomething && items.empty() && skills.empty());
    if (items.empty() && skills.empty()) {
        return S_FALSE;
    }
    for (const SDropEntry* const entry : items) {
        TRY(CreateDropItem(*entry, drops));
    }
    for (const SDropEntry* const entry : skills) {
        TRY(CreateDropSkill(*entry, drops));
    }
    MergeBag(drops);
    return S_OK;
}
