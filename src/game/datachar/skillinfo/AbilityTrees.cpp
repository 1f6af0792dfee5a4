#include "skillinfo/AbilityTrees.h"

#include <algorithm>
#include <array>

#include "GameTables.h"
#include "charinfo/CharInfo.h"

namespace {

struct TreeFiles {
    std::u16string_view character;
    std::u16string_view tree, lines;
    std::int32_t columns, rows;
};
constexpr std::array<TreeFiles, 4> Files{{
    {u"CH001a", u"AbilityTree001.bin", u"AbilityTreeLine001.bin", 23, 16},
    {u"CH002a", u"AbilityTree002.bin", u"AbilityTreeLine002.bin", 31, 16},
    {u"CH004a", u"AbilityTree003.bin", u"AbilityTreeLine003.bin", 24, 17},
    {u"CH003a", u"AbilityTree004.bin", u"AbilityTreeLine004.bin", 25, 16},
}};

std::array<SCharAbilityTree, Files.size()>& Trees() {
    static std::array<SCharAbilityTree, Files.size()> trees;
    return trees;
}

template <typename Find>
std::int32_t SumCosts(int level, const Find& find) {
    std::int32_t sum = 0;
    for (; level > 0; --level) {
        if (const auto* const row = find(level)) {
            sum += row->cost;
        }
    }
    return sum;
}

}  // namespace

HRESULT LoadAbilityTrees() {
    for (std::size_t i = 0; i < Files.size(); ++i) {
        SCharAbilityTree& tree = Trees()[i];
        TRY(LogHr(tree.tree.Load(Files[i].tree, TheGameTables().abilities)));
        TRY(LogHr(tree.lines.Load(Files[i].lines)));
        tree.columns = Files[i].columns;
        tree.rows = Files[i].rows;
    }
    return S_OK;
}

bool HasAbilityTree(const CCharInfo* character) {
    return character && character->define && std::ranges::any_of(Files, [character](const TreeFiles& files) {
               return character->define->key == files.character;
           });
}

const SCharAbilityTree* FindAbilityTreeEntry(std::u16string_view character) {
    for (std::size_t i = 0; i < Files.size(); ++i) {
        if (Files[i].character == character) {
            return &Trees()[i];
        }
    }
    MayFail(LogFail(E_NOT_FOUND));
    return nullptr;
}

std::int16_t GetAbilityLevelCost(std::u16string_view ability, int level) {
    const SAbilityLevel* const next = TheGameTables().abilities.Find(ability, level + 1);
    return next ? next->cost : std::int16_t{0};
}

std::u16string_view GetAbilityLevelName(std::u16string_view ability, int level) {
    const SAbilityLevel* const next = TheGameTables().abilities.Find(ability, level + 1);
    if (!next) {
        MayFail(LogFail(E_NOT_FOUND));
        return u"unknown";
    }
    return next->displayName;
}

std::int32_t SumAbilityCost(std::u16string_view ability, int level) {
    const CAbilityTables& abilities = TheGameTables().abilities;
    if (FindAbilityMainData(abilities.main, ability, level)) {
        return SumCosts(level, [&](int at) { return FindAbilityMainData(abilities.main, ability, at); });
    }
    if (FindAbilitySubData(abilities.sub, ability, level)) {
        return SumCosts(level, [&](int at) { return FindAbilitySubData(abilities.sub, ability, at); });
    }
    return 0;
}
