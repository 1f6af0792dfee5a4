#include "skillinfo/AbilityTables.h"

namespace {

template <typename List>
auto FindLevel(const List& list, std::u16string_view name, int level) {
    for (const auto& [key, record] : list.ByName().Equal(name)) {
        if (record->level == level) {
            return record;
        }
    }
    return decltype(list.ByName().Get(name)){};
}

template <typename List>
int CountLevels(const List& list, std::u16string_view name) {
    int level = 0;
    while (FindLevel(list, name, level + 1)) {
        ++level;
    }
    return level;
}

}  // namespace

const SAbility_MainData* FindAbilityMainData(const CAbility_MainDataList& list, std::u16string_view name, int level) {
    return FindLevel(list, name, level);
}

const SAbility_SubData* FindAbilitySubData(const CAbility_SubDataList& list, std::u16string_view name, int level) {
    return FindLevel(list, name, level);
}

const SAbilityLevel* CAbilityTables::Find(std::u16string_view ability, int level) const {
    if (const SAbility_MainData* const row = FindLevel(main, ability, level)) {
        return row;
    }
    return FindLevel(sub, ability, level);
}

int CAbilityTables::HighestLevel(std::u16string_view ability, int level) const {
    if (FindLevel(main, ability, level)) {
        return CountLevels(main, ability);
    }
    return FindLevel(sub, ability, level) ? CountLevels(sub, ability) : 0;
}
