// A living character: of the party, or an enemy of the running battle.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <span>
#include <string>

#include "charinfo/AbilityLearningInfo.h"
#include "charinfo/CharSkillData.h"
#include "charinfo/CharTables.h"
#include "charinfo/ShareColor.h"
#include "skillinfo/ItemInfo.h"

class CItemInfoCtrl;
class CSkillInfoCtrl;
class CWeaponNameAbSet;
class CWeaponNameLvSet;

/// A character's values as they are now.
struct SCharStatus {
    SCharGrowth status;  ///< With all bonuses. `exp` is the experience at which the next level is reached.
    std::int32_t id = 0;
    std::uint32_t hp = 0;  ///< Of the character itself; see GetHp.
    std::int32_t exp = 0;  ///< All it has gathered.
};

/// All of a character that copies take over as it is.
struct SCharState : SCharStatus {
    const SCharDefineData* define = nullptr;
    const SCharSettingData* setting = nullptr;  ///< Null unless it was ready-made.
    const CCharGrowthTable* growth = nullptr;
    std::int32_t actionValue = -1;  ///< Where it moves after an action in battle: see SSkillValues::actorMove.
    std::int32_t abilityPoints = 0;
    std::int32_t abilityPointsTotal = 0;  ///< With those spent.
    CAbilityLearningInfo learning;
    TFixedText<8> weaponLvKey;   ///< The name that its weapon has by the character's level...
    TFixedText<30> weaponAbKey;  ///< ...and by what it has learned.
    const CWeaponNameLvSet* weaponLvSet = nullptr;
    const CWeaponNameAbSet* weaponAbSet = nullptr;
};

struct SCharLevelInfo {
    std::int32_t exp = 0;
    std::int32_t threshold = 0;   ///< At which the next level is reached.
    std::int32_t levelStart = 0;  ///< At which this one was.
    std::int32_t nextCost = 0;    ///< From this level to the next. At the last one it is 0, like `levelStart`.
};

/// After a change of the slots' skills, of effects, of what is learned or of the weapon's name, call Recalc. Other
/// changes call it themselves.
class CCharInfo : public SCharState {
public:
    static constexpr std::size_t SkillCount = 8;
    static constexpr std::size_t BattleItemCount = 2;
    static constexpr std::size_t SpecialSkillCount = 3;
    static constexpr std::size_t SlotCount = SkillCount + BattleItemCount + SpecialSkillCount;
    static constexpr std::size_t EquipmentCount = 3;
    static constexpr std::int32_t MaxAbilityPoints = 9999;

    CCharInfo() = default;
    CCharInfo(const CCharInfo&) = delete;
    CCharInfo& operator=(const CCharInfo&) = delete;

    /// Without HP: whoever makes a character heals it. E_FAIL for an empty growth table.
    HRESULT Init(const SCharDefineData& definition, const CCharGrowthTable& table, int level);
    /// Level and slots of a ready-made character; see EquipSkills.
    HRESULT InitFromSetting(const SCharSettingData& character, CSkillInfoCtrl& skills, bool makeCopies);

    // Levels count from 1, and end with the growth table.
    /// With the experience and the ability points of a character that grew up to it, and without HP.
    HRESULT SetLevel(int level);
    /// True when it reached a new level. `newWeaponName`, which may be null, tells whether its weapon has a new name.
    bool AddExp(std::int32_t amount, bool* newWeaponName = nullptr);
    bool CheckLevelUp(bool* newWeaponName = nullptr);
    SCharLevelInfo GetLevelInfo() const;

    // A character with a base has the base's HP (see SetBaseChar).
    std::uint32_t GetHp() const { return Root().hp; }
    std::int32_t GetMaxHp() const { return Root().status.maxHp; }
    bool IsDead() const { return GetHp() == 0; }
    std::int32_t CalcHpByPercent(std::int32_t percent) const;
    void AddHp(std::int32_t amount);
    /// A value above the maximum, or below 0, sets the maximum.
    void SetHp(std::int32_t value);
    void HealByPercent(std::int32_t percent) { AddHp(CalcHpByPercent(percent)); }
    void ClampHpAndCharges();
    std::uint32_t GetHpColorArgb() const { return GetShareColorArgb(GetHp(), GetMaxHp()); }

    // Slots. Null empties one; `fill` gives it all its charges. E_INVALIDARG for a slot that doesn't exist.
    HRESULT SetSkill(std::size_t slot, CSkillInfo* skill, bool fill);
    HRESULT SetBattleItem(std::size_t slot, CSkillInfo* skill, bool fill);
    HRESULT SetSpecialSkill(std::size_t slot, CSkillInfo* skill, bool fill);
    /// All slots, filled. Random skills are made; with `makeCopies` `skills` gets copies of the unique ones.
    void EquipSkills(const SSkillEntries& entries, CSkillInfoCtrl& skills, bool makeCopies);
    // Null for a slot that doesn't exist. Skills and battle items are the base's when the character shares its slots.
    CCharSkillData* GetSkillSlot(std::size_t slot);
    CCharSkillData* GetBattleItemSlot(std::size_t slot);
    CCharSkillData* GetSpecialSkillSlot(std::size_t slot);
    /// The character's own, never the base's: skills, battle items, special skills.
    std::span<CCharSkillData, SlotCount> Slots() { return m_slots; }
    std::span<const CCharSkillData, SlotCount> Slots() const { return m_slots; }
    void BindSkillSlots();
    void RecoverSkillCharges(std::int32_t percent);
    /// As before a battle: unused, and without the changes that ranks make.
    void ResetSkillSlots();
    bool IsSkillEquipped(const CSkillInfo* skill) const;
    /// False while an effect seals skills of that level.
    bool IsSkillLevelUsable(const CCharSkillData* slot) const;

    // Equipment. The slots hold copies; who wears what is counted by the stacks themselves.
    /// Null takes it off.
    HRESULT EquipItem(std::size_t slot, const CItemInfo* item);
    /// Null for an empty slot.
    const CItemInfo* GetEquippedItem(std::size_t slot) const;
    /// The stack that the piece belongs to.
    CItemInfo* GetEquippedItem(std::size_t slot, CItemInfoCtrl& items) const;

    /// The base is the partner who fights in this character's place: HP are the base's, and its values are added to the
    /// character's own. Null for none. E_INVALIDARG for one that has this character as its own base.
    HRESULT SetBaseChar(CCharInfo* base, bool shareSlots);
    const CCharInfo* GetBaseChar() const { return m_base; }
    /// Drops all pointers to a character that is about to be deleted.
    void Forget(const CCharInfo& other);

    // Effects that last for some phases. The caller recalculates the character afterwards.
    /// The effect is the skill's `own` part if `ownPart` is set, or if `own` is set and the skill is a song; else its
    /// `opponent` part.
    void AddBuff(const CCharSkillData& slot, bool own, bool ownPart);
    void TickBuffs();
    void ClearBuffs();
    /// The key is the number of effects that there were before, as text.
    const std::multimap<std::string, CCharSkillData>& Buffs() const { return m_buffs; }
    /// Notes where a skill sends the character, see `actionValue`. With `actorOnly` only if it used the skill itself.
    void TakeActionValue(const CCharSkillData& action, bool actorOnly);

    /// Damage of an attribute in percent.
    std::int16_t GetAttributeRate(std::size_t attribute) const;
    bool HasExtraDefineName() const { return define && !define->extraNames[0].empty(); }

    void SetAbilityPoints(std::int32_t points);
    void AddAbilityPoints(std::int32_t points);
    void SpendAbilityPoints(std::int32_t points);
    void RefundAbilityPoints(std::int32_t points);

    /// The status from scratch, then the slots' skills.
    void Recalc();
    /// What Recalc would make of the status.
    SCharStatus RecalcEquipment() const;
    /// The same without equipment, effects and base.
    SCharStatus RecalcStatus() const;
    const SSkillModifier& GetSkillBaseValues() const { return status; }
    /// What all effects add up to.
    SCharGrowth SumBuffBonuses() const;

    /// Makes it a copy of a character of another game state. `skills` and `items` are those of its own state.
    void CopyFrom(const CCharInfo& source, const CSkillInfoCtrl& skills, const CItemInfoCtrl& items);
    HRESULT Write(CLsBinary2& out) const;
    HRESULT Read(CLsBinary2& in, const CSkillInfoCtrl& skills, const CItemInfoCtrl& items);

private:
    const CCharInfo& Root() const { return m_base ? m_base->Root() : *this; }
    CCharInfo& Root() { return m_base ? m_base->Root() : *this; }
    HRESULT SetSlot(std::span<CCharSkillData> slots, std::size_t slot, CSkillInfo* skill, bool fill);
    std::span<CCharSkillData> SkillSlots() { return std::span(m_slots).first<SkillCount>(); }
    std::span<CCharSkillData> BattleItemSlots() { return std::span(m_slots).subspan<SkillCount, BattleItemCount>(); }
    std::span<CCharSkillData> SpecialSkillSlots() { return std::span(m_slots).last<SpecialSkillCount>(); }
    bool HasNextLevel() const;
    void TakeWeaponNameOfLevel();
    std::int32_t SumExp(int levels) const;
    std::int32_t FindSealLevel() const;

    std::array<CCharSkillData, SlotCount> m_slots;
    std::array<CItemInfo, EquipmentCount> m_equipment;
    std::multimap<std::string, CCharSkillData> m_buffs;
    CCharInfo* m_base = nullptr;
    bool m_sharesSlots = false;
    std::int32_t m_sealLevel = 0;
};
