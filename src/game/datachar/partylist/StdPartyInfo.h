// The party: who stands in its four places.
#pragma once

#include <array>
#include <cstddef>

#include "base/Result.h"

class CCharInfo;
class CStdPartySaveData;

class CStdPartyInfo {
public:
    static constexpr std::size_t PlaceCount = 4;

    void Clear() { m_members = {}; }
    /// Null empties the place.
    HRESULT SetMember(std::size_t place, CCharInfo* character);
    CCharInfo* GetMember(std::size_t place) const;
    HRESULT SwapMembers(std::size_t a, std::size_t b);
    /// From all places that it has.
    void RemoveMember(const CCharInfo* character);
    /// Whoever isn't there any more leaves a gap, and a line in the log.
    void SetFromSaveData(const CStdPartySaveData& data);
    const std::array<CCharInfo*, PlaceCount>& Members() const { return m_members; }
    bool IsEmpty() const { return m_members == std::array<CCharInfo*, PlaceCount>{}; }

private:
    std::array<CCharInfo*, PlaceCount> m_members{};
};

/// Its members belong to the current game state. Whoever replaces that sets the party anew.
extern constinit CStdPartyInfo TheStdParty;
