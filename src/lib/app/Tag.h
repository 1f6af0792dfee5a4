#pragma once

#include <cstdint>

/// Four letters as the number that files store: MakeTag("LSD_").
constexpr std::uint32_t MakeTag(const char (&letters)[5]) {
    std::uint32_t tag = 0;
    for (int i = 3; i >= 0; --i) {
        tag = tag << 8 | static_cast<std::uint8_t>(letters[i]);
    }
    return tag;
}
