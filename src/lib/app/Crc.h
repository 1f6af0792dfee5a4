// CRC-16 with polynomial 0x1021, most significant bit first. Files store it behind each block, high byte first, so that
// the CRC over an intact block with its stored CRC is 0.
#pragma once

#include <cstddef>
#include <cstdint>

/// Goes on from the running value, or from 0 without one, and stores the result there.
std::uint16_t Crc16Update(const void* data, std::size_t count, std::uint16_t* running = nullptr);
