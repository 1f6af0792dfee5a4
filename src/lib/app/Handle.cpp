#include "app/Handle.h"

#include "app/Log.h"

namespace {

constexpr std::uint32_t IndexBits = 12;
constexpr std::uint32_t IndexMask = (1u << IndexBits) - 1;
constexpr std::uint32_t MaxGeneration = 0xFFFFE;

}  // namespace

bool CHandleList::Create(std::uint32_t count) {
    if (count < 1 || count > MaxSlots) {
        LogFail(E_INVALIDARG);
        return false;
    }
    m_slots.assign(count, Slot{});
    m_start = 0;
    return true;
}

std::uint32_t CHandleList::Alloc() {
    const auto count = static_cast<std::uint32_t>(m_slots.size());
    for (std::uint32_t tried = 0; tried < count; ++tried) {
        const std::uint32_t index = (m_start + tried) % count;
        Slot& slot = m_slots[index];
        if (slot.inUse) {
            continue;
        }
        slot.inUse = true;
        slot.generation = slot.generation == MaxGeneration ? 1 : slot.generation + 1;
        m_start = (m_start + 1) % count;
        return index | slot.generation << IndexBits;
    }
    LogFail(E_FAIL);
    return Invalid;
}

bool CHandleList::Free(std::uint32_t handle) {
    const std::uint32_t index = handle & IndexMask;
    if (index >= m_slots.size() || !m_slots[index].inUse || m_slots[index].generation != handle >> IndexBits) {
        LogFail(E_INVALIDARG);
        return false;
    }
    m_slots[index].inUse = false;
    return true;
}

void CHandleList::FreeAll() {
    for (Slot& slot : m_slots) {
        slot.inUse = false;
    }
}

void CHandleList::Release() {
    m_slots.clear();
}
