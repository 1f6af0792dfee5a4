#include "skillinfo/ItemInfo.h"

#include <algorithm>

#include "GameTables.h"

namespace {

constexpr std::size_t NameLimit = 64;

template <typename T>
void Add(T& value, std::int64_t amount) {
    value = static_cast<T>(value + amount);
}
/// In thousandths.
template <typename T>
void Scale(T& value, std::int64_t factor) {
    value = static_cast<T>(value * factor / SEnchantEffect::Factor);
}

/// In the order of `sharedMods`.
constexpr std::int32_t SSkillModifier::*SharedEnchantTargets[] = {
    &SSkillModifier::attackPower1,        &SSkillModifier::attackPower2,       &SSkillModifier::attackPower1Percent,
    &SSkillModifier::attackPower2Percent, &SSkillModifier::guardPower1,        &SSkillModifier::guardPower2,
    &SSkillModifier::guardPower1Percent,  &SSkillModifier::guardPower2Percent, &SSkillModifier::healPower,
    &SSkillModifier::healPowerPercent,    &SSkillModifier::flatGuard1,         &SSkillModifier::flatGuard2,
    &SSkillModifier::guardPercent1,       &SSkillModifier::guardPercent2};

}  // namespace

bool CItemInfo::HasRandomSkill() const {
    return skill && skill->IsRandom() && !(data.itemFlags & SItemData::SkillNotHeld);
}

void CItemInfo::SetUnidentified(bool unidentified) {
    const auto mark = [unidentified](std::uint32_t& word, std::uint32_t flag) {
        word = unidentified ? word | flag : word & ~flag;
    };
    if (unjudgeName) {
        mark(flags, Unidentified);
    }
    if (skill && skill->unjudgeName) {
        mark(skill->flags, CSkillInfo::Unidentified);
    }
}

std::u16string_view CItemInfo::GetShownName() const {
    return IsUnidentified() ? unjudgeName->name.View() : data.name.View();
}

std::u16string_view CItemInfo::GetKey() const {
    return HasRandomSkill() ? skill->data.key.View() : data.name.View();
}

void CItemInfo::SetEnchant(std::size_t place, std::int32_t id) {
    if (place < data.enchantSlots.size()) {
        data.enchantSlots[place] = id;
    }
}

std::int32_t CItemInfo::GetEnchant(std::size_t place) const {
    return place < data.enchantSlots.size() ? data.enchantSlots[place] : 0;
}

bool CItemInfo::HasEnchant() const {
    return std::ranges::any_of(data.enchantSlots, [](std::int32_t id) { return id != 0; });
}

int CItemInfo::GetLimit(std::int32_t inContainer) const {
    return inContainer == BagContainer ? std::max<int>(data.bagStackLimit, 1) : StackLimit;
}

/// In older saves a stack may hold more than the limit now allows: it keeps what it has.
void CItemInfo::AddCount(int units) {
    const int room = std::max(GetLimit(container) - equippedCount - count, 0);
    count = static_cast<std::int16_t>(count + std::min(units, room));
}

void CItemInfo::SubCount(int units) {
    count = static_cast<std::int16_t>(std::max(count - units, 0));
}

void CItemInfo::AddEquippedCount(int units) {
    equippedCount = static_cast<std::int16_t>(std::min(equippedCount + units, StackLimit - count));
}

void CItemInfo::SubEquippedCount(int units) {
    equippedCount = static_cast<std::int16_t>(std::max(equippedCount - units, 0));
}

void CItemInfo::InitFromDefine(const SItemData& definition, std::int32_t index) {
    define = &definition;
    data = definition;
    skill = definition.skill;
    uniqueIndex = index < 0 ? definition.id : index;
    unjudgeName = TheGameTables().unjudgeNames.FindItem(definition.unjudgeIndex);
}

void CItemInfo::InitFromSkill(CSkillInfo& random, std::int32_t index) {
    define = nullptr;
    data = {};
    data.name = random.data.name;
    data.id = static_cast<std::int16_t>(random.data.id);
    data.kind = ItemKind::Skill;
    data.bagStackLimit = 1;
    skill = &random;
    random.flags |= CSkillInfo::HeldByItem;
    uniqueIndex = index;
    unjudgeName = random.unjudgeName;
    SetUnidentified(random.flags & CSkillInfo::Unidentified);
}

HRESULT CItemInfo::Redefine(const CEnchantCtrl* enchants) {
    if (!define) {
        return S_FALSE;
    }
    if (enchants) {
        TRY(LogHr(enchants->MakeItemEffect(data.enchantSlots, effect)));
    }
    const auto ids = data.enchantSlots;
    data = *define;
    data.enchantSlots = ids;
    ApplyEnchant();
    return S_OK;
}

void CItemInfo::ApplyEnchant() {
    SCharGrowth& worn = data.worn;
    std::int32_t* const values[] = {&data.hp,       &worn.attack1,  &worn.attack2,
                                    &worn.defence1, &worn.defence2, &worn.amplifier};
    for (std::size_t i = 0; i < std::size(ItemEnchantPlaces); ++i) {
        Add(*values[i], effect.itemMods[ItemEnchantPlaces[i].add]);
        Scale(*values[i], effect.itemMods[ItemEnchantPlaces[i].factor]);
    }
    constexpr SEnchantEffect neutral;
    for (std::size_t i = 0; i < effect.sharedMods.size(); ++i) {
        std::int32_t& value = worn.*SharedEnchantTargets[i];
        neutral.sharedMods[i] == 0 ? Add(value, effect.sharedMods[i]) : Scale(value, effect.sharedMods[i]);
    }
    for (std::size_t i = 0; i < worn.guardRates.size(); ++i) {
        Add(worn.guardRates[i], effect.sharedShortMods[i]);
    }
    Add(worn.duration, effect.sharedShortMods[9]);
    Scale(worn.shareChangesPercent, effect.shortMods[1]);
    Add(worn.headCountChange, effect.shortMods[2]);
    Add(worn.approvalChange, effect.shortMods[0]);
    for (std::size_t i = 0; i < data.chargesPercentByKind.size(); ++i) {
        Scale(data.chargesPercentByKind[i], effect.rateMods[i]);
    }
    Scale(worn.chargesPercent, effect.rateMods[3]);
}

HRESULT CItemInfo::Write(CLsBinary2& out) const {
    const bool isSkill = !define;
    out.ResetCrc();
    TRY(out.WriteNumbers(std::int16_t{isSkill}));
    TRY(out.WriteStringW(GetKey()));
    if (isSkill) {
        TRY(out.WriteNumbers(skill->data.id, std::int16_t{-1}));
    }
    const auto all =
        static_cast<std::int16_t>(count + equippedCount);  // characters wear theirs again when they are read
    TRY(out.WriteNumbers(uniqueIndex, flags, all, std::int16_t{0}, data.enchantSlots));
    return out.WriteCrc();
}

HRESULT CItemInfo::Read(CLsBinary2& in, const CSkillInfoCtrl& skills) {
    std::int16_t isSkill = 0, unused = 0;
    std::u16string name;
    std::int32_t skillId = 0, index = 0;
    std::uint32_t savedFlags = 0;
    std::array<std::int32_t, 5> enchants{};
    in.ResetCrc();
    TRY(in.ReadNumbers(isSkill));
    TRY(in.ReadStringW(name, NameLimit));
    if (isSkill) {
        TRY(in.ReadNumbers(skillId, unused));
    }
    TRY(in.ReadNumbers(index, savedFlags, count, equippedCount, enchants));
    TRY(in.CheckCrc());
    if (isSkill) {
        CSkillInfo* const random = skills.FindRandomSkill(name, skillId);
        if (!random) {
            return S_FALSE;
        }
        InitFromSkill(*random, index);
    } else {
        const SItemData* const definition = TheGameTables().items.Find(name);
        if (!definition) {
            return S_FALSE;
        }
        InitFromDefine(*definition, index < FirstUniqueIndex ? Stacks : index);  // an update may have changed the id
    }
    flags = savedFlags;
    data.enchantSlots = enchants;
    TRY(Redefine(&TheGameTables().enchants));
    return S_OK;
}
