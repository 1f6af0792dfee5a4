// Enchantments of items and skills: what each kind, variant and level amounts to, and how often it is found.
//
// Each item or skill keeps up to five ids. An id holds kind, variant and level; 0 is an empty place.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

#include "app/Columns.h"
#include "base/Result.h"
#include "skillinfo/EnchantEffect.h"

class CItemInfo;
class CSkillInfo;

struct SEnchant {
    static constexpr std::uint32_t Kinds = 34;
    static constexpr std::uint32_t Variants = 4;  ///< At most.
    static constexpr std::uint32_t Levels = 25;   ///< At most.

    std::uint32_t kind = 0;
    std::uint32_t variant = 0;
    std::int32_t level = 0;

    bool operator==(const SEnchant&) const = default;
};

enum class EnchantMode : std::uint8_t { Add, Factor };

struct SEnchantVariant {
    std::int16_t levels;
    EnchantMode mode;
};
/// Empty for a kind that doesn't exist.
std::span<const SEnchantVariant> GetEnchantVariants(std::uint32_t kind);

/// A level beyond the last one is the last one.
std::int32_t MakeEnchantId(std::uint32_t kind, std::uint32_t variant, std::uint32_t level);
/// E_FAIL for a kind, a variant or a level that no id can have.
HRESULT DecodeEnchantId(std::int32_t id, SEnchant& enchant);

/// A number for each kind, variant and level: its amount, or its chance in percent.
class CEnchantInfoList {
public:
    static constexpr std::size_t RowCount = 110;  ///< The variants of all kinds together.

    /// A table that hasn't a row for each variant of each kind leaves the list at zero.
    HRESULT Load(std::u16string_view entry);
    void Release() { m_values = {}; }
    std::int16_t Get(const SEnchant& enchant) const;

private:
    using Levels = std::array<std::int16_t, SEnchant::Levels>;
    std::array<std::array<Levels, SEnchant::Variants>, SEnchant::Kinds> m_values{};
};

/// The levels of one variant, in tables.
struct SEnchantInfo {
    std::array<std::int16_t, SEnchant::Levels> levels{};

    static void Columns(auto& self, auto&& column) { column("levels", self.levels); }
};

/// How often a kind is found.
struct SEnchantKindChance {
    std::int32_t kind = 0;
    std::int16_t chance = 0;  ///< In percent.

    static void Columns(auto& self, auto&& column) {
        column("kind", self.kind);
        column("chance", self.chance);
    }
};
/// For each category; items have only the first four.
struct SEnchantProbability {
    std::int32_t unused = 0;
    std::array<SEnchantKindChance, 11> chances{};

    static void Columns(auto& self, auto&& column) {
        column("unused", self.unused);
        column("chances", self.chances);
    }
};
template <std::size_t Categories>
using TEnchantKindChances = std::array<std::array<SEnchantKindChance, SEnchant::Kinds>, Categories>;

class CEnchantCtrl {
public:
    static constexpr std::size_t SkillCategories = 11;
    static constexpr std::size_t ItemCategories = 4;

    // Entries of "dc.arc". The amounts are loaded once, the chances for each part of the dungeon; an empty name leaves
    // those for skills or for items as they are.
    HRESULT LoadParams(std::u16string_view skillEntry, std::u16string_view itemEntry);
    HRESULT LoadTables(std::u16string_view skillEntry, std::u16string_view itemEntry);
    HRESULT LoadProbabilities(std::u16string_view skillEntry, std::u16string_view itemEntry);
    void Release() { *this = {}; }

    // After a failure the effect is as it was.
    HRESULT MakeSkillEffect(std::span<const std::int32_t> ids, SEnchantEffect& effect) const;
    HRESULT MakeItemEffect(std::span<const std::int32_t> ids, SEnchantEffect& effect) const;

    // Give something new its enchantments, by the loaded chances. What belongs to no category gets none.
    void RollSkillEnchants(CSkillInfo& skill) const;
    void RollItemEnchants(CItemInfo& item) const;

    CEnchantInfoList skillAmounts, itemAmounts;
    CEnchantInfoList skillLevelChances, itemLevelChances;
    TEnchantKindChances<SkillCategories> skillKindChances{};
    TEnchantKindChances<ItemCategories> itemKindChances{};
};

HRESULT ApplyEnchantToEffect(SEnchantEffect& effect, const SEnchant& enchant, std::int16_t amount);
