// The light scrambling of picture containers, for readers and writers alike.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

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

/// Four letters as the number that files store.
constexpr std::uint32_t WagTag(const char (&text)[5]) {
    std::uint32_t tag = 0;
    for (int i = 3; i >= 0; --i) {
        tag = tag << 8 | static_cast<std::uint8_t>(text[i]);
    }
    return tag;
}

namespace WagFormat {

inline constexpr std::uint32_t Container = WagTag("WAG@");
inline constexpr std::uint16_t Version = 0x0300;
inline constexpr std::size_t OwnerBlockSize = 64;
inline constexpr std::size_t HeaderSize = 74;  ///< Tag, version, owner block and entry count.
inline constexpr std::size_t CrcSize = 2;

inline constexpr std::uint32_t Entry = WagTag("DSET");
inline constexpr std::uint32_t Picture = WagTag("PICT");
inline constexpr std::uint32_t Alpha = WagTag("EXAL");
inline constexpr std::uint32_t Name = WagTag("FTAG");
inline constexpr std::uint32_t Comment = WagTag("CMNT");
inline constexpr std::uint32_t Mosaic = WagTag("MOZ_");
inline constexpr std::uint32_t SizeLimit = 0x80000000;  ///< Of blocks and of the number of blocks in an entry.
inline constexpr std::uint32_t CodecWordSize = 6;       ///< With its CRC, before a codec's stream.
inline constexpr std::uint32_t CodecPng = 0;
inline constexpr std::uint32_t CodecJpeg = 1;
inline constexpr int CodecShift = 16;

}  // namespace WagFormat
