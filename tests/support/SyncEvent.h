// An event that threads wait for.
#pragma once

#include <cstdint>
#include <initializer_list>

class SyncEvent {
public:
    enum class Reset { Automatic, Manual };
    static constexpr std::uint32_t Forever = 0xFFFFFFFF;

    explicit SyncEvent(Reset reset, bool signalled = false) : m_reset(reset), m_signalled(signalled) {}
    SyncEvent(const SyncEvent&) = delete;
    SyncEvent& operator=(const SyncEvent&) = delete;

    void Set();
    void Clear();
    /// False when the time ran out. An automatic event lets one waiter through for each Set.
    bool Wait(std::uint32_t milliseconds = Forever);

    /// The index of the first event that is set, or -1 when the time ran out.
    static int WaitAny(std::initializer_list<SyncEvent*> events, std::uint32_t milliseconds = Forever);

private:
    bool Take();

    const Reset m_reset;
    bool m_signalled;
};
