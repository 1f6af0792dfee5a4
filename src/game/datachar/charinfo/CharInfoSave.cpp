// Characters in saves and in copies of a game state.
#include "GameTables.h"
#include "app/Log.h"
#include "charinfo/CharInfo.h"
#include "skillinfo/ItemInfoCtrl.h"
#include "skillinfo/SkillInfoCtrl.h"

namespace {

constexpr std::u16string_view NoItem = u"none";

/// A text that must fit into its field.
template <std::size_t Size>
HRESULT ReadName(CLsBinary2& in, TFixedText<Size>& name) {
    std::u16string text;
    const HRESULT hr = in.ReadStringW(text, name.Capacity);
    name = text;
    return LogHr(hr == E_FILE_CORRUPT ? E_BAD_CHUNK : hr);
}

HRESULT WriteItem(CLsBinary2& out, const CItemInfo* item) {
    TRY(out.WriteStringW(item ? item->GetKey() : NoItem));
    const auto index = static_cast<std::int16_t>(item ? item->uniqueIndex : -1);
    const auto container = static_cast<std::int16_t>(item ? item->container : -1);
    return out.WriteNumbers(index, container);
}

/// Null for an empty place, and when the item is no longer there.
HRESULT ReadItem(CLsBinary2& in, const CItemInfoCtrl& items, CItemInfo*& item) {
    TFixedText<64> name;
    std::int16_t index = -1, container = -1;
    TRY(ReadName(in, name));
    TRY(LogHr(in.ReadNumbers(index, container)));
    const bool isWorn = index >= 0 && container >= 0 && container < ContainerCount;
    item = isWorn ? items.Find(container, name, CItemInfo::FirstUniqueIndex + index) : nullptr;
    return S_OK;
}

}  // namespace

void CCharInfo::CopyFrom(const CCharInfo& source, const CSkillInfoCtrl& skills, const CItemInfoCtrl& items) {
    static_cast<SCharState&>(*this) = source;
    m_sealLevel = source.m_sealLevel;
    for (std::size_t i = 0; i < m_slots.size(); ++i) {
        CSkillInfo* const skill = skills.FindOwn(source.m_slots[i].source);
        m_slots[i] = skill ? source.m_slots[i] : CCharSkillData();
        m_slots[i].source = skill;
        m_slots[i].skill.owner = this;
    }
    for (std::size_t i = 0; i < m_equipment.size(); ++i) {
        const CItemInfo* const worn = source.GetEquippedItem(i);
        const CItemInfo* const item = worn ? items.FindOwn(*worn) : nullptr;
        m_equipment[i] = item ? *item : CItemInfo();
    }
    m_buffs.clear();
    for (auto [place, effect] : source.m_buffs) {
        effect.source = skills.FindOwn(&effect.skill);
        effect.skill.owner = effect.skill.owner == &source ? this : nullptr;
        m_buffs.emplace(place, std::move(effect));
    }
}

HRESULT CCharInfo::Write(CLsBinary2& out) const {
    out.ResetCrc();
    TRY(out.WriteStringW(define->key));
    TRY(out.WriteNumbers(status.level, exp, id, hp, abilityPoints, abilityPointsTotal));
    TRY(out.WriteCrc());
    for (const CCharSkillData& slot : m_slots) {
        TRY(slot.Write(out));
    }
    for (std::size_t i = 0; i < m_equipment.size(); ++i) {
        TRY(WriteItem(out, GetEquippedItem(i)));
    }
    TRY(out.WriteStringW(weaponLvKey));
    TRY(out.WriteStringW(weaponAbKey));
    return learning.Write(out);
}

HRESULT CCharInfo::Read(CLsBinary2& in, const CSkillInfoCtrl& skills, const CItemInfoCtrl& items) {
    TFixedText<64> key;
    std::int16_t level = 0;
    SCharStatus saved;
    std::int32_t points = 0, pointsTotal = 0;
    in.ResetCrc();
    TRY(ReadName(in, key));
    TRY(LogHr(in.ReadNumbers(level, saved.exp, saved.id, saved.hp, points, pointsTotal)));
    TRY(LogHr(in.CheckCrc()));

    const SGameTables& tables = TheGameTables();
    const SCharDefineData* const definition = tables.charDefines.Find(key);
    const CCharGrowthTable* const table = definition ? tables.charGrowths.Find(definition->growthName) : nullptr;
    if (!table) {
        return LogFail(E_FAIL);
    }
    TRY(Init(*definition, *table, level));
    exp = saved.exp;
    id = saved.id;
    hp = saved.hp;
    abilityPoints = points;
    abilityPointsTotal = pointsTotal;

    for (CCharSkillData& slot : m_slots) {
        TRY(slot.Read(in, skills, this));
    }
    for (CItemInfo& worn : m_equipment) {
        CItemInfo* item = nullptr;
        TRY(ReadItem(in, items, item));
        if (item && item->count > 0) {
            worn = *item;
            item->SubCount(1);
            item->AddEquippedCount(1);
        }
    }
    TRY(ReadName(in, weaponLvKey));
    TRY(ReadName(in, weaponAbKey));
    TRY(learning.Read(in));
    Recalc();             // only now all that counts is there
    ClampHpAndCharges();  // an update may have lowered what she can have
    return S_OK;
}
