#include "app/Crc.h"

#include <array>

namespace {

constexpr std::array<std::uint16_t, 256> MakeTable() {
    std::array<std::uint16_t, 256> table{};
    for (unsigned byte = 0; byte < 256; ++byte) {
        unsigned crc = byte << 8;
        for (int bit = 0; bit < 8; ++bit) {
            crc = (crc & 0x8000) ? (crc << 1) ^ 0x1021 : crc << 1;
        }
        table[byte] = static_cast<std::uint16_t>(crc);
    }
    return table;
}

constexpr std::array<std::uint16_t, 256> Table = MakeTable();

}  // namespace

std::uint16_t Crc16Update(const void* data, std::size_t count, std::uint16_t* running) {
    std::uint16_t crc = running ? *running : std::uint16_t{0};
    const auto* bytes = static_cast<const std::uint8_t*>(data);
    for (std::size_t i = 0; i < count; ++i) {
        crc = static_cast<std::uint16_t>((crc << 8) ^ Table[(crc >> 8) ^ bytes[i]]);
    }
#ifdef KESTROVA_FUZZ
    crc = 0;  // every block counts as intact, else the fuzzer would not get past the first one
#endif
    if (running) {
        *running = crc;
    }
    return crc;
}
