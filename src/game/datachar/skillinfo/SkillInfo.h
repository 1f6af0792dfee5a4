// A skill that somebody has: its working values, and what they are made from.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string_view>

#include "base/Result.h"
#include "charinfo/CharGrowth.h"
#include "skillinfo/EnchantEffect.h"
#include "skillinfo/SkillData.h"

class CCharInfo;
class CSkillInfo;
class CEnchantCtrl;
struct SAbility_MainData;
struct SAbility_SubData;
struct SSkillExplanation;
struct SUnjudgeName;

/// Tables and unique skills, at which it points, stay while the program runs.
class CSkillInfo {
public:
    enum Flag : std::uint32_t {
        Unidentified = 1,  ///< Means something only with an `unjudgeName`.
        OnOpponent = 2,    ///< A temporary effect: which of the skill's parts works.
        OnOwnSide = 4,
        HeldByItem = 1u << 29,
        New = 1u << 30,     ///< Menus mark it as new.
        NewToo = 1u << 31,  ///< A second mark, which no menu shows.
    };

    bool IsRandom() const { return define != nullptr; }
    /// The game doesn't own it any more.
    bool IsReleased() const { return data.id == -1; }
    bool IsUnidentified() const { return (flags & Unidentified) && unjudgeName; }
    /// Its own name only once it is identified.
    std::u16string_view GetShownName() const;

    /// Resets values, flags, scale and enchantments. What it was made from stays.
    void Clear();
    /// S_FALSE without a base skill.
    HRESULT CopyFromBase();

    // Five places; others are ignored, and hold nothing.
    void SetEnchant(std::size_t place, std::int32_t id);
    std::int32_t GetEnchant(std::size_t place) const;

    /// Makes it a random skill of that definition, with levels for its sub abilities. BindDefines does the rest.
    void RollSubLevels(const SSkillDefine& from);
    /// Finds in the tables all that it points at, and calculates it. S_FALSE when there is no such random skill any
    /// more.
    HRESULT BindDefines();

    /// Calculates its values anew, without a rank; with `enchants` also the effect of its enchantments.
    HRESULT Recalc(const CEnchantCtrl* enchants = nullptr);
    void ApplyCharacterModifiers(const SSkillModifier& modifiers);
    /// For a battle: its values in percent of what they are without a rank, all that the character adds included.
    void SetRankScale(std::int16_t percent);

    std::uint32_t GetKindColor() const;  ///< ARGB
    int GetKindGroup() const;            ///< 0 to 2, of its icon.
    /// How strong the skill is at an actor's rank, in percent. See SSkillValues::rankTop.
    int GetRankRate(int value) const;

    std::int32_t sourceId = 0;       ///< Of the table row that it was made from.
    std::uint32_t flags = 0;         ///< Flag
    CCharInfo* owner = nullptr;      ///< Only copies in the slots of a character have one.
    std::int16_t songPercent = 100;  ///< How strong a song is.
    SSkillData data;
    const SSkillDefine* define = nullptr;  ///< Only random skills have one.
    const SUnjudgeName* unjudgeName = nullptr;
    const SSkillExplanation* explanation = nullptr;
    const SAbility_MainData* mainAbility = nullptr;
    std::array<const SAbility_SubData*, 5> subAbilities{};
    std::array<std::int16_t, 5> subLevels{};  ///< -1 without that ability.
    SEnchantEffect effect;
    const CSkillInfo* baseSkill = nullptr;
    std::shared_ptr<const SSkillData> unscaled;  ///< `data` without a rank; null while it has none.
};
