// What handlers of battle commands are called with. ScriptCommand.h tells how commands are made; here arguments may be
// left out at the end. A failure ends the run of the script.
#pragma once

#include <functional>

#include "battlecommon/BattleTask.h"
#include "scenariocontrol/ScriptCommandTable.h"

class CBattleScript;

namespace BattleCommandId {
inline constexpr std::uint16_t EndOfCases = 86, Case = 87;
}

struct BattleCall {
    static constexpr bool MayEndEarly = true;

    CTaskInfo& task;
    CWork_Battle& work;
    CBattleScript& script;
    bool runAgain = false;

    // A handler returns what one of these gives.

    /// The command is done; the next one runs at once.
    HRESULT Next();
    /// The run ends here.
    HRESULT End() const { return S_OK; }
    /// The script goes on there, or runs what is there and comes back.
    HRESULT GoTo(const ScriptPlace& place, const ScriptForm& form);
    HRESULT Return();
    /// The next command follows once this gives S_OK instead of S_FALSE; it is asked every frame from the next one on.
    HRESULT WaitUntil(std::function<HRESULT()> poll);

    /// The script goes on at the end of the block of cases, or with `cases` already at the next case.
    HRESULT SkipTo(bool cases);
    std::int32_t& SwitchValue() const;

    CParamAccess3& Access() const;
    const std::u16string& GetFileName() const;  ///< Without its ending.
};

using BattleCommand = ScriptCommandOf<BattleCall>;
using BattleCommandTable = CScriptTable<BattleCall>;

/// By ids; the assembler needs it, too.
const BattleCommandTable& GetBattleCommandTable();
