#pragma once

#include <cstdint>

/// The processor, for the log.
struct MachineInfo {
    std::uint32_t processorMask = 0;
    std::uint32_t processors = 0;
    std::uint32_t architecture = 0;  ///< 9 for x86-64, 12 for 64-bit ARM, 0xFFFF for others.
    std::uint32_t type = 0;
    std::uint32_t level = 0;     ///< The family of an x86 processor.
    std::uint32_t revision = 0;  ///< Its model and stepping.
};
MachineInfo GetMachineInfo();

/// Bytes of memory that the program holds now.
std::uint64_t GetMemoryInUse();
