#include "user/wag/WagScrambling.h"

#include <algorithm>
#include <bit>

#include "app/DataKeys.h"

void WagScramble(std::span<std::byte> bytes, std::uint64_t position, std::span<const std::uint8_t> key) {
    const std::size_t length = key.size() - 1;
    std::size_t at = static_cast<std::size_t>(position % length);
    while (!bytes.empty()) {
        const std::size_t run = std::min(length - at, bytes.size());
        for (std::size_t i = 0; i < run; ++i) {
            bytes[i] ^= static_cast<std::byte>(key[at + i]);
        }
        bytes = bytes.subspan(run);
        at = 0;
    }
}

WagPadding WagPaddingOf(std::span<const std::uint8_t> headerKey) {
    constexpr int Rotation = DataKeys::PicturePaddingRotation;
    std::uint32_t before = DataKeys::PicturePaddingStart;
    std::uint32_t after = DataKeys::PicturePaddingStart;
    for (const std::uint32_t byte : headerKey) {
        before += byte;
        after -= byte;
    }
    for (const std::uint32_t byte : headerKey) {
        before = std::rotr(before ^ byte, Rotation);
        after = std::rotr(after, static_cast<int>(byte % 32));
    }
    for (const std::uint32_t byte : headerKey) {
        before = std::rotr(before ^ byte, Rotation);
        after = std::rotr(after ^ ~byte, Rotation);
    }
    return {before % DataKeys::PicturePaddingModulus, after % DataKeys::PicturePaddingModulus};
}

std::vector<std::uint8_t> WagOffsetKey(std::span<const std::uint8_t> headerKey, std::uint32_t entryCount) {
    std::vector<std::uint8_t> key(std::size_t{entryCount} * 4);
    const std::size_t length = headerKey.size();
    for (std::size_t i = 0; i < key.size(); ++i) {
        const std::size_t mixed = (headerKey[i % length] + i) ^ headerKey[(i + 1) % length];
        key[i] = static_cast<std::uint8_t>(mixed + entryCount);
    }
    return key;
}
