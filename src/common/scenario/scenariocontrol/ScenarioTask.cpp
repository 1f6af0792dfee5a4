#include "scenariocontrol/ScenarioTask.h"

#include "MsgBox.h"
#include "app/Log.h"
#include "savecontrol/LocalSaveData.h"
#include "savecontrol/ScenarioVariable.h"
#include "scenariocontrol/ScenarioLines.h"
#include "tasksystem/TaskUtility.h"
#include "text/Text.h"

namespace {

CLocalSceneParam& SceneState() {
    return CurrentGameState().GetSceneParam();
}

/// Whatever a command can't do, the story goes on behind it.
void PassOver(ScriptCall& call, HRESULT hr) {
    call.ReportMistake(Here(), u"the command can't be done: hr%08x", hr);
    MayFail(call.Next());
}

/// For a script that never waits: that is the only mistake that ends one.
void StopForGood(CTaskInfo& task, const CTWork_Scenario& work) {
    task.SetStep(TaskIdleProc);
    SScriptNeverWaits event;
    event.place = DescribeScenarioPlace(work.GetFileName(), SceneState().GetCursor());
    task.NotifyParent(event);
}

STaskResult ScenarioTaskUpdate(CTaskInfo& task) {
    CTWork_Scenario* work = nullptr;
    const HRESULT found = GetWork(&task, work);
    if (Failed(found)) {
        return TaskFail(found);
    }
    ScriptCall call{task, *work};
    work->BeginFrame();
    do {
        call.runAgain = false;
        if (Failed(work->CheckEffort())) {
            StopForGood(task, *work);
            break;
        }
        if (const HRESULT hr = work->GetHandler()(call); Failed(hr)) {
            PassOver(call, hr);
        }
    } while (call.runAgain);
    return TaskResult_Yield;
}

}  // namespace

CTWork_Scenario::CTWork_Scenario() : m_handler(ScenarioInvalidCommandHandler) {}

void CTWork_Scenario::SetHandler(ScriptHandler handler, ScriptHandler saved) {
    m_handler = handler;
    m_saved = saved;
}

HRESULT CTWork_Scenario::ResumeSavedHandler() {
    if (!m_saved) {
        return LogFail(E_NO_MORE_ITEMS);
    }
    SetHandler(m_saved);
    return S_OK;
}

HRESULT CTWork_Scenario::SetVariableStores(CScenarioVariable* global, CScenarioVariable* local,
                                           std::uint32_t firstLocalId) {
    const HRESULT hr = access.SetVariableStores(global, local, firstLocalId);
    if (Succeeded(hr)) {
        m_pending.reset();
        SetHandler(ScenarioInvalidCommandHandler);
    }
    return hr;
}

void CTWork_Scenario::SetCommandTable(const CScriptCommandTable* commands) {
    m_commands = commands;
    m_handler = ScenarioInvalidCommandHandler;
}

ScriptHandler CTWork_Scenario::GetCommandHandler(std::uint16_t id) const {
    const ScriptHandler handler = m_commands ? m_commands->FindHandler(id) : nullptr;
    return handler ? handler : ScenarioInvalidCommandHandler;
}

HRESULT CTWork_Scenario::OpenFile(std::u16string_view name, ScenarioLabelKind kind, std::u16string_view label) {
    CScenarioFile files = m_files;
    const SScenarioFileEntry* file = nullptr;
    const HRESULT hr = files.Get(name, file);
    if (Failed(hr)) {
        DebugMsgBox(Here(), 0, u"腳本ファイル \"%s\" が存在していません。\n[hr%08x]", name, hr);
        return hr;
    }
    CCdReader31 cursor(file->script);
    if (!label.empty() && !cursor.SeekLabel(kind, label)) {
        DebugMsgBox(Here(), 0, u"腳本ファイル \"%s\" 内にラベル \"%s\" が存在していません。", name, label);
        return LogFail(E_FAIL);
    }
    m_files = std::move(files);
    if (CompareNoCase(m_fileName, name) != 0) {
        m_effort.AddFile();
    }
    access.cursor = cursor;
    m_fileName = name;
    m_digest = file->digest;
    DispatchCommand();
    return S_OK;
}

void CTWork_Scenario::DispatchCommand() {
    m_effort.AddCommand();
    if (access.cursor.IsAtEnd()) {
        access.cursor.SeekOffset(0);
    }
    SetHandler(GetCommandHandler(access.cursor.Current().kind));
}

HRESULT CTWork_Scenario::DispatchCurrent() {
    DispatchCommand();
    m_pending.reset();
    CLocalSceneParam& scene = SceneState();
    scene.SetCursor(access.cursor.GetOffset());
    scene.SetCursor2(GetSourceLine());
    return S_OK;
}

HRESULT CTWork_Scenario::NextCommand(bool* wrapped, std::uint32_t extraCount) {
    if (extraCount != 0) {
        SeekSavedPosition();
    }
    bool anyWrapped = false;
    for (std::uint32_t step = 0; step <= extraCount; ++step) {
        anyWrapped = access.cursor.Next() || anyWrapped;
    }
    if (wrapped) {
        *wrapped = anyWrapped;
    }
    return DispatchCurrent();
}

void CTWork_Scenario::SeekSavedPosition() {
    access.cursor.SeekOffset(SceneState().GetCursor());
}

HRESULT ScenarioTaskCreate(const SScenarioTaskParam& param) {
    if (!param.slot || !param.commands) {
        return LogFail(E_INVALIDARG);
    }
    CTaskInfo* const task = TaskCreate(param.slot);
    CTWork_Scenario* const work = TaskAttachWork<CTWork_Scenario>(task);
    if (!work) {
        TaskDestroy(task);
        return LogFail(E_FAIL);
    }
    task->SetStep(ScenarioTaskUpdate);
    task->SetMovePriority(param.movePriority);
    if (!TaskAttach(param.parent, task)) {
        TaskDestroy(task);
        return LogFail(E_FAIL);
    }
    const HRESULT hr = work->SetVariableStores(param.globalVariables, param.localVariables, param.firstLocalId);
    if (Failed(hr)) {
        TaskDeactivateDetach(task);
        return hr;
    }
    work->SetCommandTable(param.commands);
    work->SetOwner(param.owner);
    return S_OK;
}

HRESULT ScenarioNextCommand(CTaskInfo* task, bool* wrapped, std::uint32_t extraCount) {
    CTWork_Scenario* work = nullptr;
    TRY(GetWork(task, work));
    return work->NextCommand(wrapped, extraCount);
}

HRESULT ScenarioDispatchCurrent(CTaskInfo* task) {
    CTWork_Scenario* work = nullptr;
    TRY(GetWork(task, work));
    return work->DispatchCurrent();
}

HRESULT ScenarioSeekSavedPosition(CTaskInfo* task) {
    CTWork_Scenario* work = nullptr;
    const HRESULT hr = GetWork(task, work);
    if (Succeeded(hr)) {
        work->SeekSavedPosition();
    }
    return hr;
}

namespace {

/// To be called with the cursor where the file is to start.
HRESULT FinishStart(CTWork_Scenario& work) {
    work.DispatchCommand();
    CLocalSceneParam& scene = SceneState();
    TRY(scene.SetScenarioName(work.GetFileName()));
    scene.SetCursor(work.access.cursor.GetOffset());
    scene.SetCursor2(work.GetSourceLine());
    return S_OK;
}

}  // namespace

HRESULT ScenarioStartFileAtOffset(CTaskInfo* task, std::u16string_view file, std::uint32_t offset) {
    CTWork_Scenario* work = nullptr;
    TRY(GetWork(task, work));
    TRY(LogHr(work->OpenFile(file)));
    work->access.cursor.SeekOffset(offset);
    return FinishStart(*work);
}

HRESULT ScenarioStartFileAtLabel(CTaskInfo* task, std::u16string_view file, std::u16string_view label,
                                 ScenarioLabelKind kind) {
    CTWork_Scenario* work = nullptr;
    TRY(GetWork(task, work));
    TRY(LogHr(work->OpenFile(file, kind, label)));
    return FinishStart(*work);
}

HRESULT ScenarioSetHandler(CTaskInfo* task, ScriptHandler handler, ScriptHandler saved) {
    CTWork_Scenario* work = nullptr;
    const HRESULT hr = GetWork(task, work);
    if (Succeeded(hr)) {
        work->SetHandler(handler, saved);
    }
    return hr;
}

HRESULT ScenarioResumeHandler(ScriptCall& call) {
    return call.work.ResumeSavedHandler();
}

const Md5Digest* ScenarioGetFileDigest(CTaskInfo* task) {
    CTWork_Scenario* work = nullptr;
    return Succeeded(GetWork(task, work)) ? &work->GetFileDigest() : nullptr;
}

bool ScenarioCompareFileDigest(CTaskInfo* task, const Md5Digest& digest) {
    const Md5Digest* const running = ScenarioGetFileDigest(task);
    return running && *running != digest;
}

HRESULT ScenarioInvalidCommandHandler(ScriptCall& /*call*/) {
    return LogFail(E_NOTIMPL);
}

HRESULT ScenarioNotImplementedHandler(ScriptCall& call) {
    SendMsgBoxToMainWindow(Here(), MB_ICONSTOP, u"這個指令還沒有實作。\n跳到下一個指令。\ninfo : %08x\n",
                           call.Access().cursor.GetOffset());
    LogFail(E_NOTIMPL);
    return call.NextFrame();
}
