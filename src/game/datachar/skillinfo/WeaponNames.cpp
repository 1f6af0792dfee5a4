#include "skillinfo/WeaponNames.h"

#include <algorithm>

namespace {

template <typename T>
const T* OrLogged(const T* found) {
    if (!found) {
        MayFail(LogFail(E_NOT_FOUND));
    }
    return found;
}

template <typename Name>
bool IsComplete(const Name& name) {
    if constexpr (requires { name.level; }) {
        return name.level != 0 && !name.id.empty() && !name.name.empty();
    } else {
        return !name.id.empty() && !name.name.empty();
    }
}

template <typename Set>
HRESULT LoadSet(std::map<std::u16string, Set, std::less<>>& sets, std::u16string_view name,
                const CItemDefineList& items) {
    const auto [place, isNew] = name.empty() ? std::pair{sets.end(), false} : sets.try_emplace(std::u16string(name));
    return isNew ? place->second.Load(std::u16string(name) + u".bin", items) : S_OK;
}

template <typename Sets>
auto FindSet(const Sets& sets, std::u16string_view name) {
    const auto found = sets.find(name);
    return OrLogged(found == sets.end() ? nullptr : &found->second);
}

bool HasLearned(const SWeaponNameAbDataElement& name, const CAbilityTree& tree, const LearnedLevels& learned) {
    return std::ranges::all_of(tree, [&](const auto& entry) {
        const CAbilityAcquisitionData& node = entry.second;
        if (node.order >= name.requiredLevels.size()) {
            MayFail(LogFail(E_INVALIDARG));
            return true;
        }
        const std::uint8_t needed = name.requiredLevels[node.order];
        return needed == 0 || learned(node.abilityName).value_or(0) >= needed;
    });
}

}  // namespace

template <typename Name>
HRESULT TWeaponNameSet<Name>::Load(std::u16string_view entry, const CItemDefineList& items) {
    TLsBinary2<Name> table;
    TRY(LoadTable(table, DataCharArchive, entry));
    return Build(table.Take(), entry, items);
}

template <typename Name>
HRESULT TWeaponNameSet<Name>::Build(std::vector<Name> names, std::u16string_view entry, const CItemDefineList& items) {
    m_names.clear();
    std::uint32_t mistakes = 0;
    for (Name& name : names) {
        name.item = items.Find(name.itemName);
        if (!name.item) {
            MayFail(LogFail(E_NOT_FOUND));
            ++mistakes;
            continue;
        }
        if (!IsComplete(name)) {
            return LogPrintHr(E_INVALIDARG, Here(), LogType::Error, u"%s: \"%s\" lacks something", entry, name.id);
        }
        m_names.push_back(name);
    }
    if (mistakes > 0) {
        DebugErrorBox(Here(), DataFault::Error, entry, u"武器名定義ファイル \"%s\" に %u 個のエラーがあります。", entry,
                      mistakes);
        return LogFail(E_FILE_CORRUPT);
    }
    return S_OK;
}

template <typename Name>
const Name* TWeaponNameSet<Name>::GetAt(std::size_t place) const {
    return OrLogged(place < m_names.size() ? &m_names[place] : nullptr);
}

template <typename Name>
const Name* TWeaponNameSet<Name>::FindById(std::u16string_view id) const {
    const auto found = std::ranges::find_if(m_names, [id](const Name& name) { return name.id == id; });
    return OrLogged(found == m_names.end() ? nullptr : &*found);
}

template class TWeaponNameSet<SWeaponNameLvDataElement>;
template class TWeaponNameSet<SWeaponNameAbDataElement>;

const SWeaponNameLvDataElement* CWeaponNameLvSet::FindByLevel(int level) const {
    const auto reached =
        std::find_if(Names().rbegin(), Names().rend(), [level](const auto& name) { return name.level <= level; });
    return reached != Names().rend() ? &*reached : Names().empty() ? nullptr : &Names().front();
}

const SWeaponNameAbDataElement* CWeaponNameAbSet::FindNext(std::u16string_view current, const CAbilityTree& tree,
                                                           const LearnedLevels& learned) const {
    const auto now = std::ranges::find_if(Names(), [current](const auto& name) { return name.id == current; });
    const int next = now == Names().end() ? 0 : now->grade + 1;
    const auto found = std::ranges::find_if(
        Names(), [&](const auto& name) { return name.grade == next && HasLearned(name, tree, learned); });
    return found == Names().end() ? nullptr : &*found;
}

HRESULT CWeaponNames::Load(const CCharDefineDataList& characters, const CItemDefineList& items) {
    Release();
    for (const auto& [key, character] : characters.ByName()) {
        TRY(LoadSet(m_lvSets, character->weaponLvSetName, items));
        TRY(LoadSet(m_abSets, character->weaponAbSetName, items));
    }
    return S_OK;
}

void CWeaponNames::Release() {
    m_lvSets.clear();
    m_abSets.clear();
}

const CWeaponNameLvSet* CWeaponNames::FindLvSet(std::u16string_view name) const {
    return FindSet(m_lvSets, name);
}

const CWeaponNameAbSet* CWeaponNames::FindAbSet(std::u16string_view name) const {
    return FindSet(m_abSets, name);
}
