#include "partylist/PartyTables.h"

#include <algorithm>

HRESULT CPartySet::Load(const CTableNames& groupEntries, const CTableNames& levelEntries,
                        const CTableNames& partyEntries) {
    Clear();
    TRY(m_appearances.Load(groupEntries));
    TNamedTable<SPartyAppearanceLV, &SPartyAppearanceLV::levelName> levels;
    TRY(levels.Load(levelEntries));
    for (SPartyAppearance& group : m_appearances.Records()) {
        if (const SPartyAppearanceLV* const found = levels.Find(group.levelKey)) {
            group.levels = *found;
        }
        m_inOrder.push_back(&group);
    }
    for (const std::u16string& entry : partyEntries) {
        TLsBinary2<SPartyElement> table;
        TRY(LoadTable(table, DataCharArchive, entry));
        std::span rows = table.Elements();
        for (SParty party; rows.size() >= party.members.size(); rows = rows.subspan(party.members.size())) {
            std::ranges::copy(rows.first(party.members.size()), party.members.begin());
            m_parties.push_back(party);
        }
    }
    return S_OK;
}

void CPartySet::Clear() {
    m_inOrder.clear();
    m_appearances.Clear();
    m_parties.clear();
}

const SParty* CPartySet::FindParty(std::u16string_view name) const {
    const auto found =
        std::ranges::find_if(m_parties, [name](const SParty& party) { return party.members[0].partyName == name; });
    return found == m_parties.end() ? nullptr : &*found;
}

HRESULT CPartyListCtrl::LoadSet(std::size_t set, const CTableNames& groupEntries, const CTableNames& levelEntries,
                                const CTableNames& partyEntries) {
    if (set >= m_sets.size()) {
        return LogFail(E_INVALIDARG);
    }
    const HRESULT hr = m_sets[set].Load(groupEntries, levelEntries, partyEntries);
    if (Failed(hr)) {
        ReleaseAll();
    }
    return hr;
}

void CPartyListCtrl::ReleaseAll() {
    for (CPartySet& set : m_sets) {
        set.Clear();
    }
}
