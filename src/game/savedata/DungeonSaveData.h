// What saves keep of the dungeon: one record of fixed size, from the depth that was reached to the quests.
#pragma once

#include <array>
#include <cstddef>

#include "savecontrol/SavePart.h"

class CDungeonSaveData {
public:
    static constexpr std::size_t Size = 1080;

    CDungeonSaveData() { Reset(); }
    void Reset();
    bool operator==(const CDungeonSaveData&) const = default;

    HRESULT Write(File& file) const { return file.Write(m_record.data(), m_record.size()); }
    /// The record stays as it was when the file ends early.
    HRESULT Read(File& file);

private:
    std::array<std::byte, Size> m_record;
};

inline constexpr SavePartKey<CDungeonSaveData> DungeonSavePart{SavePart::Dungeon};
