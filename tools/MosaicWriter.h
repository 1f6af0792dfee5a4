#pragma once

#include <cstddef>
#include <span>
#include <vector>

#include "app/MosaicArea.h"

/// The block that says which parts of a picture are shown as mosaic.
std::vector<std::byte> MakeMosaicBlock(std::span<const MosaicShape> shapes);
