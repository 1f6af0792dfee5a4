#include "scenariocontrol/ScriptCall.h"

#include "app/Log.h"
#include "scenariocontrol/ScenarioFlow.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioTask.h"
#include "scenariocontrol/ScriptParameters.h"

namespace {

class CScriptCondition : public IScriptCommandWork {
public:
    explicit CScriptCondition(std::function<bool()> done) : m_done(std::move(done)) {}
    bool IsDone() const { return m_done(); }

private:
    std::function<bool()> m_done;
};

HRESULT PollCondition(ScriptCall& call) {
    CScriptCondition* condition = nullptr;
    TRY(call.GetPending(condition));
    return condition->IsDone() ? call.Next() : S_OK;
}

}  // namespace

HRESULT ScriptCall::Next() {
    const HRESULT hr = work.NextCommand();
    runAgain = Succeeded(hr);
    return hr;
}

HRESULT ScriptCall::NextFrame() {
    return work.NextCommand();
}

HRESULT ScriptCall::GoOnAtCursor() {
    const HRESULT hr = work.DispatchCurrent();
    runAgain = Succeeded(hr);
    return hr;
}

HRESULT ScriptCall::GoTo(const ScriptPlace& place, const ScriptForm& form) {
    TRY(form.branch == ScriptBranch::Call ? ScenarioCall(&task, place.file, place.label, form.returnLabel)
                                          : ScenarioJump(&task, place.file, place.label));
    return GoOnAtCursor();
}

HRESULT ScriptCall::Wait(ScriptHandler poll) {
    work.SetHandler(poll);
    return S_OK;
}

HRESULT ScriptCall::Wait(std::unique_ptr<IScriptCommandWork> item, ScriptHandler poll) {
    work.SetPendingWork(std::move(item));
    return Wait(poll);
}

HRESULT ScriptCall::WaitUntil(std::function<bool()> done) {
    return Wait(std::make_unique<CScriptCondition>(std::move(done)), PollCondition);
}

CParamAccess3& ScriptCall::Access() const {
    return work.access;
}
void ScriptCall::CheckSkip() {
    ScenarioCheckSkip();
}

IScriptCommandWork* ScriptCall::PendingItem() const {
    return work.GetPendingWork();
}
ITaskWork* ScriptCall::Owner() const {
    return work.GetOwner();
}

HRESULT ScriptCall::LogWrongPending() const {
    return LogFail(PendingItem() ? E_WRONG_TYPE : E_POINTER);
}
HRESULT ScriptCall::LogNoOwner() const {
    return LogFail(E_FAIL);
}
