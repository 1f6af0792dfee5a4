// A table that hands out numbers for things, so that an old number never passes for a newer thing.
#pragma once

#include <cstdint>
#include <vector>

/// A handle is the slot's index in bits 0 to 11 and the slot's generation above; it is never 0 and never Invalid.
class CHandleList {
public:
    static constexpr std::uint32_t Invalid = 0xFFFFFFFF;
    static constexpr std::uint32_t MaxSlots = 4095;

    bool Create(std::uint32_t count);
    /// Invalid when every slot is taken.
    std::uint32_t Alloc();
    /// False for a handle that isn't in use.
    bool Free(std::uint32_t handle);
    void FreeAll();
    void Release();

private:
    struct Slot {
        std::uint32_t generation = 1;
        bool inUse = false;
    };

    std::vector<Slot> m_slots;
    std::uint32_t m_start = 0;  // moves on with each handle, so that a freed slot rests for a while
};
