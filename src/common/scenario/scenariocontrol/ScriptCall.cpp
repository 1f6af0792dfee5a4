#include "scenariocontrol/ScriptCall.h"

#include "app/Log.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioFlow.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioLines.h"
#include "scenariocontrol/ScenarioTask.h"
#include "scenariocontrol/ScriptParameters.h"

namespace {

class CScriptCondition : public IScriptCommandWork {
public:
    CScriptCondition(std::function<bool()> done, AfterWait next) : m_done(std::move(done)), m_next(next) {}
    bool IsDone() const { return m_done(); }
    HRESULT End(ScriptCall& call) const { return m_next == AfterWait::SameFrame ? call.Next() : call.NextFrame(); }

private:
    std::function<bool()> m_done;
    AfterWait m_next;
};

HRESULT PollCondition(ScriptCall& call) {
    CScriptCondition* condition = nullptr;
    TRY(call.GetPending(condition));
    return condition->IsDone() ? condition->End(call) : S_OK;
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
    const HRESULT hr = form.branch == ScriptBranch::Call
                           ? ScenarioCall(&task, place.file, place.label, form.returnLabel)
                           : ScenarioJump(&task, place.file, place.label);
    if (Failed(hr)) {
        ReportMistake(Here(), u"the script can't go to \"%s\" in \"%s\"", place.label,
                      place.file.empty() ? work.GetFileName() : place.file);
        return Next();
    }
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

HRESULT ScriptCall::WaitUntil(std::function<bool()> done, AfterWait next) {
    return Wait(std::make_unique<CScriptCondition>(std::move(done), next), PollCondition);
}

void ScriptCall::ReportMistakeV(const SSourceLocation& where, std::u16string_view format,
                                std::span<const FormatArg> args) const {
    work.CountMistake();
    DebugErrorBoxV(where, DataFault::Error,
                   DescribeScenarioPlace(work.GetFileName(), CurrentGameState().GetSceneParam().GetCursor()), format,
                   args);
}

CParamAccess3& ScriptCall::Access() const {
    return work.access;
}
void ScriptCall::CheckSkip() {
    if (!inputIsUsed) {
        ScenarioCheckSkip();
    }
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
