// What save screens and rotations know of a slot: its head and its small picture.
#pragma once

#include <cstdint>

#include "directgraphics/Surface.h"
#include "files/File.h"
#include "savecontrol/LocalSaveHeader.h"

class CLocalSaveInfo {
public:
    /// No slot, no head, a black picture.
    HRESULT Reset();
    /// From the slot's file.
    HRESULT Load();
    /// From the start of a file that belongs to the slot.
    HRESULT Read(File& file);

    std::uint32_t slot = 0;
    SLocalSaveHeader header;
    CSSurface thumbnail;
};
