// What saves keep of the party: who stands in its four places.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "savecontrol/SavePart.h"

class CStdPartyInfo;

class CStdPartySaveData {
public:
    static constexpr std::size_t PlaceCount = 4;

    struct Entry {
        std::u16string name;  ///< Of the character's definition; an empty place has none.
        std::int32_t id = 0;
        bool operator==(const Entry&) const = default;
    };

    void Clear() { entries = {}; }
    void SetFromPartyInfo(const CStdPartyInfo& party);
    HRESULT CopyFrom(const CStdPartySaveData& other) {
        *this = other;
        return S_OK;
    }
    bool operator==(const CStdPartySaveData&) const = default;

    HRESULT Write(File& file) const;
    /// The record stays as it was when something in the file is wrong.
    HRESULT Read(File& file);

    std::array<Entry, PlaceCount> entries;
};

inline constexpr SavePartKey<CStdPartySaveData> PartySavePart{SavePart::Party};
