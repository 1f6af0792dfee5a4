// Writes picture containers.
#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "app/MosaicArea.h"

/// One entry. Pictures are whole PNG or JPEG files; what is empty is left out.
struct WagEntry {
    std::vector<std::byte> picture{};
    std::vector<std::byte> alpha{};       ///< Its first channel becomes the picture's alpha.
    std::vector<std::u16string> names{};  ///< At most three count; the first is the picture's.
    std::string comment{};
    std::vector<MosaicShape> mosaic{};
};

/// The container can only be read under this file name: its key is made from it.
std::vector<std::byte> MakeWag(std::u16string_view fileName, std::span<const WagEntry> entries);
