// A stack of items, or a single piece of equipment.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "app/LsBinary2.h"
#include "skillinfo/EnchantEffect.h"
#include "skillinfo/ItemData.h"

class CEnchantCtrl;
class CSkillInfoCtrl;
struct SUnjudgeName;

enum ItemContainer : std::int32_t { StorageContainer = 0, SpareContainer = 1, BagContainer = 2, ContainerCount = 3 };

/// Whoever points at a stack for longer, as battles do, keeps it with Hold: then it stays in its container, even empty.
class CItemInfo : public std::enable_shared_from_this<CItemInfo> {
public:
    enum Flag : std::uint32_t {
        Unidentified = 2,
        New = 1u << 30,     ///< Menus mark it as new.
        NewToo = 1u << 31,  ///< A second mark, which no menu shows.
    };
    static constexpr int StackLimit = 99;  ///< Worn pieces count too.
    static constexpr std::int32_t FirstUniqueIndex = 0x10000;
    static constexpr std::int32_t Stacks = -1;  ///< For InitFromDefine: units of this item share a stack.

    std::shared_ptr<CItemInfo> Hold() { return shared_from_this(); }
    bool IsHeld() const { return weak_from_this().use_count() > 1; }

    bool IsUnidentified() const { return (flags & Unidentified) && unjudgeName; }
    /// Refused for what has no unidentified name.
    void SetUnidentified(bool unidentified);
    /// Its own name only once it is identified.
    std::u16string_view GetShownName() const;
    /// The name under which CItemInfoCtrl holds it.
    std::u16string_view GetKey() const;
    /// Whether the item only stands for a random skill.
    bool HasRandomSkill() const;
    bool IsEmpty() const { return count + equippedCount <= 0; }

    // Five places; others are ignored, and hold nothing.
    void SetEnchant(std::size_t place, std::int32_t id);
    std::int32_t GetEnchant(std::size_t place) const;
    bool HasEnchant() const;

    /// Units in one stack, those that are worn among them.
    int GetLimit(std::int32_t inContainer) const;

    // The counts stay between 0 and what the stack can take.
    void AddCount(int units);
    void SubCount(int units);
    void PutBack() { ++count; }  ///< A unit that was just taken out: it has its place, whatever the limit.
    void AddEquippedCount(int units);
    void SubEquippedCount(int units);

    /// `index` is a unique one, or Stacks.
    void InitFromDefine(const SItemData& definition, std::int32_t index);
    void InitFromSkill(CSkillInfo& random, std::int32_t index);
    /// Calculates its values anew from the definition; with `enchants` also the effect of its enchantments. S_FALSE
    /// without a definition.
    HRESULT Redefine(const CEnchantCtrl* enchants = nullptr);

    HRESULT Write(CLsBinary2& out) const;
    /// S_FALSE when its definition or its skill is no longer known.
    HRESULT Read(CLsBinary2& in, const CSkillInfoCtrl& skills);

    SItemData data;                     ///< The definition's values, with enchantments.
    const SItemData* define = nullptr;  ///< Null when it stands for a random skill.
    const SUnjudgeName* unjudgeName = nullptr;
    std::int32_t container = -1;
    std::int32_t uniqueIndex = -1;  ///< From FirstUniqueIndex on for a single piece, else the definition's id.
    std::uint32_t flags = 0;
    std::int16_t count = 0;  ///< Without those that are worn.
    std::int16_t equippedCount = 0;
    SEnchantEffect effect;
    CSkillInfo* skill = nullptr;

private:
    void ApplyEnchant();
};
