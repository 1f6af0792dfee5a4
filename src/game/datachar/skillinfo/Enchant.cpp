#include "skillinfo/Enchant.h"

#include <algorithm>

#include "NamedTable.h"

namespace {

using enum EnchantMode;

constexpr SEnchantVariant Values[] = {{25, Add}, {25, Add}, {10, Factor}, {10, Factor}};
constexpr SEnchantVariant Approval[] = {{15, Add}, {15, Factor}};
constexpr SEnchantVariant GuardRates[] = {{10, Add}, {10, Factor}};
constexpr SEnchantVariant Duration[] = {{3, Add}, {3, Add}};
constexpr SEnchantVariant Shares[] = {{25, Factor}, {25, Factor}};
constexpr SEnchantVariant HeadCount[] = {{5, Factor}, {5, Factor}};
constexpr SEnchantVariant Charges[] = {{3, Factor}, {3, Factor}};

// The first kinds change one value when they add and another when they multiply.
constexpr SEnchantPlaces SkillTargets[] = {{0, 2}, {1, 3}, {4, 6}, {5, 7}};
constexpr SEnchantPlaces SharedTargets[] = {{0, 2}, {1, 3}, {4, 6}, {5, 7}, {8, 9}, {10, 11}, {12, 13}};
constexpr std::uint32_t FirstSkillKind = 6, FirstOwnSkillKind = 10, FirstSharedKind = 14, FirstShortKind = 21;

template <typename T>
void Change(T& value, std::int16_t amount, EnchantMode mode) {
    const std::int64_t increase = mode == Add ? amount : std::int64_t{amount} * value * 10 / 1000;
    value = static_cast<T>(value + increase);
}

std::int32_t& FindValue(SEnchantEffect& effect, std::uint32_t kind, EnchantMode mode) {
    const auto place = [mode](const SEnchantPlaces& target) { return mode == Add ? target.add : target.factor; };
    if (kind < FirstSkillKind) {
        return effect.itemMods[place(ItemEnchantPlaces[kind])];
    }
    if (kind < FirstOwnSkillKind) {
        return effect.opponentMods[place(SkillTargets[kind - FirstSkillKind])];
    }
    if (kind < FirstSharedKind) {
        return effect.ownMods[place(SkillTargets[kind - FirstOwnSkillKind])];
    }
    return effect.sharedMods[place(SharedTargets[kind - FirstSharedKind])];
}

std::span<std::int16_t> FindShorts(SEnchantEffect& effect, std::uint32_t kind) {
    const std::span shared(effect.sharedShortMods);
    const std::span own(effect.shortMods);
    switch (kind) {
        case 21:
            return shared.subspan(0, 1);
        case 22:
            return shared.subspan(6, 1);
        case 23:
            return shared.subspan(7, 1);
        case 24:
            return shared.subspan(1, 5);
        case 25:
            return shared.subspan(8, 1);
        case 26:
            return shared.subspan(9, 1);
        case 27:
            return own.subspan(1, 1);
        case 28:
            return own.subspan(2, 1);
        case 29:
            return own.subspan(0, 1);
        default:
            return std::span(effect.rateMods).subspan(kind - 30, 1);
    }
}

HRESULT MakeEffect(std::span<const std::int32_t> ids, const CEnchantInfoList& amounts, SEnchantEffect& effect) {
    SEnchantEffect made;
    for (const std::int32_t id : ids) {
        if (id == 0) {
            continue;
        }
        SEnchant enchant;
        TRY(DecodeEnchantId(id, enchant));
        TRY(ApplyEnchantToEffect(made, enchant, amounts.Get(enchant)));
    }
    effect = made;
    return S_OK;
}

template <std::size_t Categories>
HRESULT LoadKindChances(std::u16string_view entry, TEnchantKindChances<Categories>& chances) {
    TLsBinary2<SEnchantProbability> table;
    TRY(LoadTable(table, DataCharArchive, entry));
    chances = {};
    const std::size_t rows = std::min<std::size_t>(table.Elements().size(), SEnchant::Kinds);
    for (std::size_t row = 0; row < rows; ++row) {
        for (std::size_t category = 0; category < Categories; ++category) {
            const SEnchantKindChance& chance = table.Elements()[row].chances[category];
            if (0 <= chance.kind && chance.kind < static_cast<std::int32_t>(SEnchant::Kinds)) {
                chances[category][row] = chance;
            }
        }
    }
    return S_OK;
}

}  // namespace

std::span<const SEnchantVariant> GetEnchantVariants(std::uint32_t kind) {
    struct Range {
        std::uint32_t last;
        std::span<const SEnchantVariant> variants;
    };
    static constexpr Range ranges[] = {{20, Values}, {21, Approval},  {25, GuardRates}, {26, Duration},
                                       {27, Shares}, {28, HeadCount}, {29, Duration},   {33, Charges}};
    const auto range = std::ranges::find_if(ranges, [kind](const Range& row) { return kind <= row.last; });
    return range == std::end(ranges) ? std::span<const SEnchantVariant>() : range->variants;
}

std::int32_t MakeEnchantId(std::uint32_t kind, std::uint32_t variant, std::uint32_t level) {
    const std::span variants = GetEnchantVariants(kind);
    if (variant < variants.size()) {
        level = std::min<std::uint32_t>(level, static_cast<std::uint32_t>(variants[variant].levels) - 1);
    }
    return static_cast<std::int32_t>(kind << 24 | (variant & 0xFF) << 16 | (level & 0xFFFF));
}

HRESULT DecodeEnchantId(std::int32_t id, SEnchant& enchant) {
    const auto bits = static_cast<std::uint32_t>(id);
    const SEnchant found{bits >> 24, bits >> 16 & 0xFF, static_cast<std::int16_t>(bits)};
    const std::span variants = GetEnchantVariants(found.kind);
    if (found.variant >= variants.size() || found.level < 0) {
        return LogFail(E_FAIL);
    }
    enchant = found;
    enchant.level = std::min<std::int32_t>(found.level, variants[found.variant].levels - 1);
    return S_OK;
}

HRESULT ApplyEnchantToEffect(SEnchantEffect& effect, const SEnchant& enchant, std::int16_t amount) {
    const std::span variants = GetEnchantVariants(enchant.kind);
    if (enchant.variant >= variants.size()) {
        return LogFail(E_INVALIDARG);
    }
    const EnchantMode mode = variants[enchant.variant].mode;
    if (enchant.kind < FirstShortKind) {
        Change(FindValue(effect, enchant.kind, mode), amount, mode);
        return S_OK;
    }
    for (std::int16_t& value : FindShorts(effect, enchant.kind)) {
        Change(value, amount, mode);
    }
    return S_OK;
}

HRESULT CEnchantInfoList::Load(std::u16string_view entry) {
    Release();
    TLsBinary2<SEnchantInfo> table;
    TRY(LoadTable(table, DataCharArchive, entry));
    const std::span rows = table.Elements();
    if (rows.size() != RowCount) {
        LogPrint(Here(), LogType::Error, u"%s - Enchant Is Invalid. (Count = %d)", u"", rows.size());
        return S_OK;
    }
    auto row = rows.begin();
    for (std::uint32_t kind = 0; kind < SEnchant::Kinds; ++kind) {
        for (std::size_t variant = 0; variant < GetEnchantVariants(kind).size(); ++variant) {
            m_values[kind][variant] = (row++)->levels;
        }
    }
    return S_OK;
}

std::int16_t CEnchantInfoList::Get(const SEnchant& enchant) const {
    return m_values.at(enchant.kind).at(enchant.variant).at(static_cast<std::size_t>(enchant.level));
}

HRESULT CEnchantCtrl::LoadParams(std::u16string_view skillEntry, std::u16string_view itemEntry) {
    TRY(skillAmounts.Load(skillEntry));
    return itemAmounts.Load(itemEntry);
}

HRESULT CEnchantCtrl::LoadTables(std::u16string_view skillEntry, std::u16string_view itemEntry) {
    if (!skillEntry.empty()) {
        TRY(skillLevelChances.Load(skillEntry));
    }
    return itemEntry.empty() ? S_OK : itemLevelChances.Load(itemEntry);
}

HRESULT CEnchantCtrl::LoadProbabilities(std::u16string_view skillEntry, std::u16string_view itemEntry) {
    HRESULT hr = skillEntry.empty() ? S_OK : LoadKindChances(skillEntry, skillKindChances);
    if (Succeeded(hr) && !itemEntry.empty()) {
        hr = LoadKindChances(itemEntry, itemKindChances);
    }
    if (Failed(hr)) {
        skillKindChances = {};
        itemKindChances = {};
    }
    return hr;
}

HRESULT CEnchantCtrl::MakeSkillEffect(std::span<const std::int32_t> ids, SEnchantEffect& effect) const {
    return MakeEffect(ids, skillAmounts, effect);
}

HRESULT CEnchantCtrl::MakeItemEffect(std::span<const std::int32_t> ids, SEnchantEffect& effect) const {
    return MakeEffect(ids, itemAmounts, effect);
}
