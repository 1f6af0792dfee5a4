// Moving through the story's scripts: jumps, calls that remember where to come back, and returns. Open calls are part
// of the scene state, so they survive saving.
#pragma once

#include <cstddef>
#include <string_view>

#include "base/Result.h"

class CTaskInfo;

/// Without a file the label lies in the running one; without a label the file starts at its beginning. Afterwards
/// ScenarioDispatchCurrent makes the command there current.
HRESULT ScenarioJump(CTaskInfo* task, std::u16string_view file, std::u16string_view label);
/// The return label marks the call command in the running file: ScenarioReturn goes on behind it.
HRESULT ScenarioCall(CTaskInfo* task, std::u16string_view file, std::u16string_view label,
                     std::u16string_view returnLabel);
/// Back to the command behind the last call; E_NO_MORE_ITEMS when no call is open.
HRESULT ScenarioReturn(CTaskInfo* task);
/// Forgets the latest open calls until only `left` remain.
HRESULT ScenarioForgetCalls(CTaskInfo* task, std::size_t left);
/// Whether the return labels of all open calls are still there: a save can be older than the scripts. Calls that are
/// open at the recovery point, too, don't count: going back there changes nothing about them.
bool ScenarioReturnLabelsExist();
/// Calls a script function with the current command's arguments: its label, a file or a number, the parameters, and the
/// return label.
HRESULT ScenarioCallFunction(CTaskInfo* task);

/// Whether the file has the entry label: S_OK, E_NOT_FOUND, or why the file can't be read. The running file stays.
HRESULT ScenarioLabelExists(std::u16string_view file, std::u16string_view label);
