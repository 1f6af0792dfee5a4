#include "charinfo/CharInfo.h"

#include <algorithm>
#include <limits>

#include "GameTables.h"
#include "app/Log.h"
#include "charinfo/CharWeaponNames.h"
#include "skillinfo/ItemInfoCtrl.h"
#include "skillinfo/SkillInfoCtrl.h"

namespace {

constexpr std::int32_t MaxHpChange = 9'999'999;
constexpr std::int32_t AllCharges = 100;

/// The set's first name, or none for a character whose weapon never changes.
template <typename Set, typename Key>
void StartWeaponName(const Set* set, Key& key) {
    key = {};
    if (set && !set->Names().empty()) {
        key = set->Names().front().id;
    }
}

CCharSkillData* At(std::span<CCharSkillData> slots, std::size_t slot) {
    return slot < slots.size() ? &slots[slot] : nullptr;
}

std::int32_t LimitPoints(std::int64_t points) {
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(points, 0, CCharInfo::MaxAbilityPoints));
}

}  // namespace

HRESULT CCharInfo::Init(const SCharDefineData& definition, const CCharGrowthTable& table, int level) {
    const CWeaponNames& names = TheGameTables().weaponNames;
    define = &definition;
    growth = &table;
    learning.Clear();
    weaponLvSet = definition.weaponLvSetName.empty() ? nullptr : names.FindLvSet(definition.weaponLvSetName);
    weaponAbSet = definition.weaponAbSetName.empty() ? nullptr : names.FindAbSet(definition.weaponAbSetName);
    StartWeaponName(weaponLvSet, weaponLvKey);
    StartWeaponName(weaponAbSet, weaponAbKey);
    return SetLevel(level);
}

HRESULT CCharInfo::InitFromSetting(const SCharSettingData& character, CSkillInfoCtrl& skills, bool makeCopies) {
    TRY(SetLevel(character.level));
    TakeWeaponNameOfLevel();
    Recalc();
    EquipSkills(character, skills, makeCopies);
    setting = &character;
    return S_OK;
}

// Levels

HRESULT CCharInfo::SetLevel(int level) {
    if (!growth || growth->empty()) {
        return LogFail(E_FAIL);
    }
    const int highest = static_cast<int>(std::min<std::size_t>(growth->size(), std::numeric_limits<int16_t>::max()));
    level = std::clamp(level, 1, highest);
    hp = 0;
    exp = SumExp(level);
    abilityPoints = abilityPointsTotal = 0;
    for (const SCharGrowth& row : std::span(*growth).first(static_cast<std::size_t>(level))) {
        AddAbilityPoints(row.abilityPoints);
    }
    status.level = static_cast<std::int16_t>(level);
    Recalc();
    return S_OK;
}

bool CCharInfo::HasNextLevel() const {
    return growth && std::cmp_less(status.level, growth->size()) &&
           status.level < std::numeric_limits<std::int16_t>::max();
}

std::int32_t CCharInfo::SumExp(int levels) const {
    std::int64_t sum = 0;
    for (int i = 0; i < levels && std::cmp_less(i, growth->size()); ++i) {
        sum += (*growth)[static_cast<std::size_t>(i)].exp;
    }
    return static_cast<std::int32_t>(sum);
}

bool CCharInfo::AddExp(std::int32_t amount, bool* newWeaponName) {
    constexpr std::int64_t Most = std::numeric_limits<std::int32_t>::max();
    exp = static_cast<std::int32_t>(std::clamp<std::int64_t>(std::int64_t{exp} + amount, 0, Most));
    return CheckLevelUp(newWeaponName);
}

bool CCharInfo::CheckLevelUp(bool* newWeaponName) {
    const std::int16_t before = status.level;
    const TFixedText<8> nameBefore = weaponLvKey;
    while (HasNextLevel() && exp >= status.exp) {
        ++status.level;
        AddAbilityPoints((*growth)[static_cast<std::size_t>(status.level) - 1].abilityPoints);
        TakeWeaponNameOfLevel();
        Recalc();
    }
    if (newWeaponName) {
        *newWeaponName = weaponLvKey != nameBefore;
    }
    return status.level > before;
}

void CCharInfo::TakeWeaponNameOfLevel() {
    if (const SWeaponNameLvDataElement* const name = FindNewLevelWeaponName(*this)) {
        weaponLvKey = name->id;
    }
}

SCharLevelInfo CCharInfo::GetLevelInfo() const {
    SCharLevelInfo info{.exp = exp, .threshold = status.exp};
    if (HasNextLevel()) {
        info.levelStart = SumExp(status.level);
        info.nextCost = (*growth)[static_cast<std::size_t>(status.level)].exp;
    }
    return info;
}

// HP

std::int32_t CCharInfo::CalcHpByPercent(std::int32_t percent) const {
    const std::int64_t part = std::int64_t{std::min(percent, 100)} * GetMaxHp() / 100;
    return static_cast<std::int32_t>(std::min<std::int64_t>(part, MaxHpChange));
}

void CCharInfo::AddHp(std::int32_t amount) {
    CCharInfo& root = Root();
    if (amount == 0) {
        return;
    }
    const std::int64_t sum = std::int64_t{root.hp} + std::clamp(amount, -MaxHpChange, MaxHpChange);
    const std::int64_t most = amount > 0 ? std::max(root.status.maxHp, 0) : sum;
    root.hp = static_cast<std::uint32_t>(std::max<std::int64_t>(std::min(sum, most), 0));
}

void CCharInfo::SetHp(std::int32_t value) {
    CCharInfo& root = Root();
    root.hp = std::min(static_cast<std::uint32_t>(value), static_cast<std::uint32_t>(std::max(root.status.maxHp, 0)));
}

void CCharInfo::ClampHpAndCharges() {
    CCharInfo& root = Root();
    root.hp = std::min(root.hp, static_cast<std::uint32_t>(std::max(root.status.maxHp, 0)));
    for (CCharSkillData& slot : m_slots) {
        slot.AddCharges(0);
    }
}

// Slots

HRESULT CCharInfo::SetSlot(std::span<CCharSkillData> slots, std::size_t slot, CSkillInfo* skill, bool fill) {
    if (slot >= slots.size()) {
        return LogFail(E_INVALIDARG);
    }
    slots[slot].SetSkill(skill, false, this);
    slots[slot].Refresh(GetSkillBaseValues());  // the character's values change how many charges there are
    slots[slot].charges = fill ? slots[slot].GetMaxCharges() : 0;
    return S_OK;
}

HRESULT CCharInfo::SetSkill(std::size_t slot, CSkillInfo* skill, bool fill) {
    return SetSlot(SkillSlots(), slot, skill, fill);
}

HRESULT CCharInfo::SetBattleItem(std::size_t slot, CSkillInfo* skill, bool fill) {
    return SetSlot(BattleItemSlots(), slot, skill, fill);
}

HRESULT CCharInfo::SetSpecialSkill(std::size_t slot, CSkillInfo* skill, bool fill) {
    return SetSlot(SpecialSkillSlots(), slot, skill, fill);
}

void CCharInfo::EquipSkills(const SSkillEntries& entries, CSkillInfoCtrl& skills, bool makeCopies) {
    const auto equip = [&](std::span<CCharSkillData> slots, std::span<const SSkillEntry> names) {
        for (std::size_t i = 0; i < slots.size(); ++i) {
            const auto& [name, level] = names[i];
            CSkillInfo* const copy = makeCopies && level > 0 ? skills.FindSkillCopy(name) : nullptr;
            const CSkillInfo* const wanted = FindUniqueSkill(name, level);
            if (copy && wanted && copy->data.level != level && copy->data.owner == define->charIndex) {
                *copy = *wanted;  // hers alone: she may have left it behind at another level
            }
            LogHr(SetSlot(slots, i, copy ? copy : skills.CreateSkill(name, level, makeCopies), true));
        }
    };
    equip(SkillSlots(), entries.skills);
    equip(BattleItemSlots(), entries.battleItems);
    equip(SpecialSkillSlots(), entries.specialSkills);
}

CCharSkillData* CCharInfo::GetSkillSlot(std::size_t slot) {
    return m_sharesSlots ? m_base->GetSkillSlot(slot) : At(SkillSlots(), slot);
}

CCharSkillData* CCharInfo::GetBattleItemSlot(std::size_t slot) {
    return m_sharesSlots ? m_base->GetBattleItemSlot(slot) : At(BattleItemSlots(), slot);
}

CCharSkillData* CCharInfo::GetSpecialSkillSlot(std::size_t slot) {
    return At(SpecialSkillSlots(), slot);
}

void CCharInfo::BindSkillSlots() {
    for (CCharSkillData& slot : m_slots) {
        slot.skill.owner = this;
    }
}

void CCharInfo::RecoverSkillCharges(std::int32_t percent) {
    percent = std::min(percent, AllCharges);
    if (m_base) {
        m_base->RecoverSkillCharges(percent);
    }
    for (CCharSkillData& slot : m_slots) {
        slot.RecoverCharges(percent);
    }
}

void CCharInfo::ResetSkillSlots() {
    if (m_base) {
        m_base->ResetSkillSlots();
    }
    for (CCharSkillData& slot : m_slots) {
        slot.used = false;
        slot.skill.SetRankScale(100);
    }
}

bool CCharInfo::IsSkillEquipped(const CSkillInfo* skill) const {
    const std::int32_t charIndex = define ? define->charIndex : -1;
    if (!skill || (charIndex != SCharDefineData::Heroines && charIndex != skill->data.owner)) {
        return false;
    }
    return std::ranges::any_of(m_slots, [skill](const CCharSkillData& slot) {
        return !slot.IsEmpty() && slot.source->data.key == skill->data.key &&
               slot.source->sourceId == skill->sourceId && slot.source->data.id == skill->data.id;
    });
}

bool CCharInfo::IsSkillLevelUsable(const CCharSkillData* slot) const {
    return slot && m_sealLevel < slot->skill.data.level;
}

// Equipment

HRESULT CCharInfo::EquipItem(std::size_t slot, const CItemInfo* item) {
    if (slot >= m_equipment.size()) {
        return LogFail(E_INVALIDARG);
    }
    m_equipment[slot] = item ? *item : CItemInfo();
    Recalc();
    return S_OK;
}

const CItemInfo* CCharInfo::GetEquippedItem(std::size_t slot) const {
    return slot < m_equipment.size() && m_equipment[slot].define ? &m_equipment[slot] : nullptr;
}

CItemInfo* CCharInfo::GetEquippedItem(std::size_t slot, CItemInfoCtrl& items) const {
    const CItemInfo* const worn = GetEquippedItem(slot);
    return worn ? items.FindOwn(*worn) : nullptr;
}

// Base and effects

HRESULT CCharInfo::SetBaseChar(CCharInfo* base, bool shareSlots) {
    for (const CCharInfo* character = base; character; character = character->m_base) {
        if (character == this) {
            return LogFail(E_INVALIDARG);
        }
    }
    m_base = base;
    m_sharesSlots = base && shareSlots;
    Recalc();
    return S_OK;
}

void CCharInfo::Forget(const CCharInfo& other) {
    for (auto& [place, effect] : m_buffs) {
        if (effect.skill.owner == &other) {
            effect.skill.owner = nullptr;
        }
    }
    if (m_base == &other) {
        LogHr(SetBaseChar(nullptr, false));
    }
}

void CCharInfo::AddBuff(const CCharSkillData& slot, bool own, bool ownPart) {
    CCharSkillData effect;
    effect.CopyFrom(slot);
    if (!effect.IsEmpty()) {
        const bool isOwnSong = own && (effect.skill.data.flags & SkillFlag::Song);
        if (isOwnSong) {
            effect.skill.owner = this;
        }
        effect.skill.flags &= ~(CSkillInfo::OnOpponent | CSkillInfo::OnOwnSide);
        effect.skill.flags |= isOwnSong || ownPart ? CSkillInfo::OnOwnSide : CSkillInfo::OnOpponent;
    }
    m_buffs.emplace(std::to_string(m_buffs.size()), std::move(effect));
}

void CCharInfo::TickBuffs() {
    for (auto effect = m_buffs.begin(); effect != m_buffs.end();) {
        effect = effect->second.TickDuration(1) ? m_buffs.erase(effect) : std::next(effect);
    }
}

void CCharInfo::ClearBuffs() {
    m_buffs.clear();
}

void CCharInfo::TakeActionValue(const CCharSkillData& action, bool actorOnly) {
    const bool isActor = action.skill.owner == this;
    if (actorOnly && !(isActor && action.used)) {
        return;
    }
    const std::int32_t value = isActor ? action.skill.data.actorMove : action.skill.data.targetMove;
    if (value != -1) {
        actionValue = value;
    }
}

std::int16_t CCharInfo::GetAttributeRate(std::size_t attribute) const {
    constexpr std::int16_t Normal = 100;
    if (!define || attribute >= status.attributeRate.size() || (status.effectFlags & SkillState::NormalAttributes)) {
        return Normal;
    }
    int rate = status.attributeRate[attribute];
    if (rate > Normal) {
        rate += status.weaknessBonus;
    }
    if (rate < Normal) {
        rate -= status.resistanceBonus;
    }
    return static_cast<std::int16_t>(std::clamp(rate, 0, 300));
}

// Ability points

void CCharInfo::SetAbilityPoints(std::int32_t points) {
    abilityPoints = abilityPointsTotal = points;
}

void CCharInfo::AddAbilityPoints(std::int32_t points) {
    abilityPoints = LimitPoints(std::int64_t{abilityPoints} + points);
    abilityPointsTotal = LimitPoints(std::int64_t{abilityPointsTotal} + points);
}

void CCharInfo::SpendAbilityPoints(std::int32_t points) {
    abilityPoints = std::max(abilityPoints - points, 0);
}

void CCharInfo::RefundAbilityPoints(std::int32_t points) {
    abilityPoints = std::min(abilityPoints + points, abilityPointsTotal);
}
