#pragma once

#include <cstdint>

#include "app/Log.h"
#include "base/Result.h"

/// What scripts have done in one frame, in commands. A script that never waits would stop the whole game.
class CScriptEffort {
public:
    void Begin() { m_effort = 0; }
    void AddCommand() { ++m_effort; }
    void AddFile() { m_effort += FileEffort; }
    void AddMistake() { m_effort += FileEffort; }  ///< Its line in the log takes as long.
    /// E_FAIL, with a line in the log, when it is too much.
    HRESULT Check() const {
        return m_effort <= Limit ? S_OK : LogPrintHr(E_FAIL, Here(), LogType::Error, u"the script never waits");
    }

private:
#ifdef KESTROVA_FUZZ
    static constexpr std::uint32_t Limit = 20'000;  // there each command takes long
#else
    static constexpr std::uint32_t Limit = 1'000'000;
#endif
    static constexpr std::uint32_t FileEffort = 1000;  ///< Another file takes as long as this many commands.

    std::uint32_t m_effort = 0;
};
