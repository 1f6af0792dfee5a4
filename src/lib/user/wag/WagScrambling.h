// The light scrambling of picture containers, for readers and writers alike.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "app/Tag.h"

/// Scrambles or unscrambles bytes that lie at `position`, counted from the container's start. The key has at least two
/// bytes, and its last one is never used.
void WagScramble(std::span<std::byte> bytes, std::uint64_t position, std::span<const std::uint8_t> key);

/// Padding bytes before and after the table of entry offsets.
struct WagPadding {
    std::uint32_t before = 0;
    std::uint32_t after = 0;
};
WagPadding WagPaddingOf(std::span<const std::uint8_t> headerKey);

/// The key of the table of entry offsets, as long as the table.
std::vector<std::uint8_t> WagOffsetKey(std::span<const std::uint8_t> headerKey, std::uint32_t entryCount);

namespace WagFormat {

inline constexpr std::uint32_t Container = MakeTag("WAG@");
inline constexpr std::uint16_t Version = 0x0300;
inline constexpr std::size_t OwnerBlockSize = 64;
inline constexpr std::size_t HeaderSize = 74;  ///< Tag, version, owner block and entry count.
inline constexpr std::size_t CrcSize = 2;

inline constexpr std::uint32_t Entry = MakeTag("DSET");
inline constexpr std::uint32_t Picture = MakeTag("PICT");
inline constexpr std::uint32_t Alpha = MakeTag("EXAL");
inline constexpr std::uint32_t Name = MakeTag("FTAG");
inline constexpr std::uint32_t Comment = MakeTag("CMNT");
inline constexpr std::uint32_t Mosaic = MakeTag("MOZ_");
inline constexpr std::uint32_t SizeLimit = 0x80000000;  ///< Of blocks and of the number of blocks in an entry.
inline constexpr std::uint32_t CodecWordSize = 6;       ///< With its CRC, before a codec's stream.
inline constexpr std::uint32_t CodecPng = 0;
inline constexpr std::uint32_t CodecJpeg = 1;
inline constexpr int CodecShift = 16;

}  // namespace WagFormat
