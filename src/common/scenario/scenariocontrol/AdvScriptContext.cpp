#include "scenariocontrol/AdvScriptContext.h"

#include "app/Log.h"
#include "scenariocontrol/ScenarioTask.h"

HRESULT AdvPartGetScriptContext(const CTaskInfo* scenario, IAdvScriptContext*& story) {
    CTWork_Scenario* work = nullptr;
    TRY(LogHr(GetWork(scenario, work)));
    story = dynamic_cast<IAdvScriptContext*>(work->GetOwner());
    return story ? S_OK : LogFail(E_FAIL);
}
