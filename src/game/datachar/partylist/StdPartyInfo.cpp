#include "partylist/StdPartyInfo.h"

#include <algorithm>

#include "DataChar.h"
#include "app/Log.h"
#include "partylist/StdPartySaveData.h"

constinit CStdPartyInfo TheStdParty;

namespace {

/// An update of the game may have renamed her. She still has her number, which nobody else has in the same game.
CCharInfo* FindSavedMember(const CStdPartySaveData::Entry& saved) {
    if (CCharInfo* const member = FindCharInfo(saved.name, saved.id)) {
        return member;
    }
    const auto characters = GetCharInfoList().Characters();
    const auto renamed = std::ranges::find_if(characters, [&saved](const auto& each) { return each->id == saved.id; });
    return renamed == characters.end() ? nullptr : renamed->get();
}

}  // namespace

HRESULT CStdPartyInfo::SetMember(std::size_t place, CCharInfo* character) {
    if (place >= PlaceCount) {
        return LogFail(E_INVALIDARG);
    }
    m_members[place] = character;
    return S_OK;
}

CCharInfo* CStdPartyInfo::GetMember(std::size_t place) const {
    if (place >= PlaceCount) {
        MayFail(LogFail(E_INVALIDARG));
        return nullptr;
    }
    return m_members[place];
}

HRESULT CStdPartyInfo::SwapMembers(std::size_t a, std::size_t b) {
    if (a >= PlaceCount || b >= PlaceCount) {
        return LogFail(E_INVALIDARG);
    }
    std::swap(m_members[a], m_members[b]);
    return S_OK;
}

void CStdPartyInfo::RemoveMember(const CCharInfo* character) {
    std::ranges::replace(m_members, const_cast<CCharInfo*>(character), nullptr);
}

void CStdPartyInfo::SetFromSaveData(const CStdPartySaveData& data) {
    Clear();
    for (std::size_t i = 0; i < PlaceCount; ++i) {
        const CStdPartySaveData::Entry& entry = data.entries[i];
        if (entry.name.empty()) {
            continue;
        }
        m_members[i] = FindSavedMember(entry);
        if (!m_members[i]) {
            LogPrint(Here(), LogType::Error, u"指定された角色 \"%s\" 0x%08x は存在していません。", entry.name,
                     entry.id);
        }
    }
}
