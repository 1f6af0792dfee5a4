// A place for a skill. Characters have thirteen; their temporary effects are copies of such places.
#pragma once

#include <array>
#include <cstdint>

#include "app/LsBinary2.h"
#include "skillinfo/SkillInfo.h"

class CSkillInfoCtrl;

class CCharSkillData {
public:
    using Shares = std::array<std::int16_t, 5>;  ///< Listeners who favour each heroine, and last those who favour none.

    /// Null empties the place.
    void SetSkill(CSkillInfo* from, bool fill = false, CCharInfo* owner = nullptr);
    void Clear() { SetSkill(nullptr); }
    bool IsEmpty() const { return source == nullptr; }

    /// The skill's values anew from its source, with the last modifiers or with other ones. A source that was released
    /// leaves the place empty.
    void Refresh() { Refresh(modifiers); }
    void Refresh(const SSkillModifier& newModifiers);
    void SetRate(std::int16_t percent);
    /// All but `used` and `modifiers`. The copy has no use experience.
    void CopyFrom(const CCharSkillData& other);

    int GetMaxCharges() const { return IsEmpty() ? 0 : skill.data.charges; }
    int RecoverCharges(int percent);  ///< Rounded up. Returns the charges to add, though there may not be room for all.
    void AddCharges(int count);
    bool HasMissingCharges() const { return charges < GetMaxCharges(); }
    /// False without a charge. Otherwise the duration of the skill's effect begins.
    bool UseCharge(bool consume);
    /// Whether the effect has ended; the place is empty then. One that starts below 0 never ends.
    bool TickDuration(int passed);
    /// With enough experience, or with `force`, the skill turns into its base skill.
    void AddExp(int amount, bool force = false);

    // False for an empty place.
    bool IsUsableAt(int approval) const;
    bool MeetsRequirements(const Shares& shares) const;
    bool HasUnmetNegativeRequirement(const Shares& shares) const;
    std::uint32_t GetChargeColorArgb() const;

    HRESULT Write(CLsBinary2& out) const;
    /// Empty when the skill is no longer known.
    HRESULT Read(CLsBinary2& in, const CSkillInfoCtrl& skills, CCharInfo* owner);

    bool used = false;
    std::int32_t charges = 0;
    std::int32_t turns = 0;  ///< How many phases the effect still lasts.
    std::int32_t useExp = 0;
    std::int16_t levelRate = 100;   ///< In percent. Nothing reads it.
    std::int16_t levelRate2 = 100;  ///< Only copied.
    CSkillInfo skill;               ///< The character's own copy of the source.
    CSkillInfo* source = nullptr;
    SSkillModifier modifiers;
};
