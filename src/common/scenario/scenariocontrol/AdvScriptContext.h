// What the commands and tasks of dungeon and field map need of the story, which lies above them. Handlers take it as a
// parameter: HRESULT Talk(ScriptCall& call, IAdvScriptContext& story, ...).
#pragma once

#include "tasksystem/TaskInfo.h"

class IAdvScriptContext : public ITaskWork {
public:
    virtual CTaskInfo* GetAdventureTask() const = 0;
    virtual CTaskInfo* GetScenarioTask() const = 0;  ///< The interpreter.
    // Null while they don't run.
    virtual CTaskInfo* GetDungeonTask() const = 0;
    virtual CTaskInfo* GetFieldMapTask() const = 0;
};
