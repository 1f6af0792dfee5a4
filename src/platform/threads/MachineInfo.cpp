#include "threads/MachineInfo.h"

#if defined(__x86_64__)
#include <cpuid.h>
#endif

#include <unistd.h>

#include <fstream>
#include <thread>

MachineInfo GetMachineInfo() {
    MachineInfo info;
    info.processors = std::thread::hardware_concurrency();
    info.processorMask = info.processors >= 32 ? 0xFFFFFFFF : (1u << info.processors) - 1;
#if defined(__x86_64__)
    info.architecture = 9;
    info.type = 8664;
    unsigned signature = 0, unused = 0;
    if (__get_cpuid(1, &signature, &unused, &unused, &unused) != 0) {
        info.level = (signature >> 8 & 0xF) + (signature >> 20 & 0xFF);
        info.revision = (signature >> 16 & 0xF) << 12 | (signature >> 4 & 0xF) << 8 | (signature & 0xF);
    }
#elif defined(__aarch64__)
    info.architecture = 12;
#else
    info.architecture = 0xFFFF;
#endif
    return info;
}

std::uint64_t GetMemoryInUse() {
    std::ifstream status("/proc/self/statm");
    std::uint64_t total = 0, resident = 0;  // pages
    status >> total >> resident;
    return resident * static_cast<std::uint64_t>(sysconf(_SC_PAGESIZE));
}
