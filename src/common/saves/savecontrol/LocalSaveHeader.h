// What a slot save says about itself before its game state.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>

struct SLocalSaveHeader {
    static constexpr std::size_t TitleLength = 36;
    static constexpr std::size_t CommentLength = 64;
    static constexpr std::uint8_t GameClearFlag = 1;

    std::array<std::byte, 8> reserved{};
    std::uint64_t saveTime = 0;  ///< Local time in steps of 100 ns since 1601.
    std::uint64_t playTime = 0;  ///< Milliseconds.
    std::uint8_t difficulty = 0;
    std::uint16_t spare = 0;
    std::uint32_t bits = 0;  ///< Set by the scenario, as is the next value.
    std::uint8_t value = 0;
    std::uint8_t flags = 0;
    std::u16string title;
    std::u16string comment;
    std::uint32_t version = 0;  ///< Both versions are those of the file that was read.
    std::uint32_t version2 = 0;
    bool operator==(const SLocalSaveHeader&) const = default;
};
