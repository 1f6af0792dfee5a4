#pragma once

#include <cstdint>
#include <ctime>

#include "app/Log.h"
#include "base/Result.h"

/// What scripts have done in one frame, in commands. A script that never waits would stop the whole game.
class CScriptEffort {
public:
    void Begin() {
        m_effort = 0;
        m_begin = std::clock();
    }
    void AddCommand() { ++m_effort; }
    void AddFile() { m_effort += FileEffort; }
    void AddMistake() { m_effort += FileEffort; }  ///< Its line in the log takes as long as loading a file.
    /// E_FAIL, with a line in the log, when it is too much.
    HRESULT Check() const {
        const bool looksAtTime =
            m_effort > Busy && m_effort % Glance == 0;  // looking at the clock takes longer than most commands
        const bool isTooMuch = m_effort > Limit || (looksAtTime && std::clock() - m_begin > Patience);
        return isTooMuch ? LogPrintHr(E_FAIL, Here(), LogType::Error, u"the script never waits") : S_OK;
    }

private:
    static constexpr std::uint32_t Busy = 5000;  ///< Some commands take long: from here on, time counts too.
    static constexpr std::uint32_t Glance = 100;
    static constexpr std::clock_t Patience = 10 * CLOCKS_PER_SEC;
#ifdef KESTROVA_FUZZ
    static constexpr std::uint32_t Limit = 2000;  // fuzz builds are slow
#else
    static constexpr std::uint32_t Limit = 1'000'000;
#endif
    static constexpr std::uint32_t FileEffort = 1000;  ///< Another file takes as long as this many commands.

    std::uint32_t m_effort = 0;
    std::clock_t m_begin = 0;  ///< CPU time: a message box that waits for the player takes none.
};
