// The place of characters, items and skills in saves, as long as the game has none of them: their lists, empty.
#pragma once

#include "savecontrol/SavePart.h"

class CEmptyCharSaveData {
public:
    HRESULT Write(File& file) const;
    /// E_BAD_VERSION for a save that holds characters, items or skills.
    HRESULT Read(File& file) const;
};

inline constexpr SavePartKey<CEmptyCharSaveData> CharactersSavePart{SavePart::Characters};
