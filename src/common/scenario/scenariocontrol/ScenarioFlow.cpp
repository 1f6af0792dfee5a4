#include "scenariocontrol/ScenarioFlow.h"

#include <algorithm>

#include "app/Log.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioTask.h"
#include "text/Text.h"

namespace {

CLocalSceneParam& SceneState() {
    return CurrentGameState().GetSceneParam();
}

/// Stories don't always return from what they have called: some jump away. Such calls stay open, and in a long game
/// they would fill memory and saves.
void ForgetOldestCall(CTWork_Scenario& work) {
    const bool hadParameters = SceneState().GetScenes().front().withParameters != 0;
    SceneState().ForgetOldestScene();
    if (hadParameters && !work.access.stack.empty()) {
        work.access.stack.pop_back();
    }
}

/// Without a file in the running one, without a label to its beginning. On failure the script stays where it is.
HRESULT GoTo(CTaskInfo* task, CTWork_Scenario& work, std::u16string_view file, ScenarioLabelKind kind,
             std::u16string_view label) {
    if (!file.empty()) {
        TRY(ScenarioStartFileAtLabel(task, file, label, kind));
        SceneState().SetFileDigest(work.GetFileDigest());
        return S_OK;
    }
    CCdReader31& cursor = work.access.cursor;
    if (label.empty()) {
        cursor.SeekOffset(0);
    } else if (!cursor.SeekLabel(kind, label)) {
        DebugMsgBox(Here(), 0, u"腳本ファイル \"%s\" 内にラベル \"%s\" が存在していません。", work.GetFileName(),
                    label);
        return LogFail(E_FAIL);
    }
    SceneState().SetCursor(cursor.GetOffset());
    return S_OK;
}

/// The same, and remembers where the call comes from.
HRESULT Call(CTaskInfo* task, CTWork_Scenario& work, std::u16string_view file, ScenarioLabelKind kind,
             std::u16string_view label, std::u16string_view returnLabel) {
    constexpr std::size_t MaxDepth = 1000;
    const std::uint8_t hasParameters = kind == ScenarioLabelKind::Function ? 1 : 0;
    SSceneRecord caller{work.GetFileName(), std::u16string(returnLabel), work.GetSourceLine(), hasParameters};
    TRY(GoTo(task, work, file, kind, label));
    if (SceneState().GetSceneCount() >= MaxDepth) {
        ForgetOldestCall(work);
    }
    SceneState().PushScene(std::move(caller));
    return S_OK;
}

HRESULT PopCall(CTWork_Scenario& work, SSceneRecord& caller) {
    TRY(SceneState().PopScene(caller));
    if (caller.withParameters != 0) {
        work.access.PopParams();
    }
    return S_OK;
}

}  // namespace

HRESULT ScenarioJump(CTaskInfo* task, std::u16string_view file, std::u16string_view label) {
    CTWork_Scenario* work = nullptr;
    TRY(GetWork(task, work));
    return GoTo(task, *work, file, ScenarioLabelKind::Entry, label);
}

HRESULT ScenarioCall(CTaskInfo* task, std::u16string_view file, std::u16string_view label,
                     std::u16string_view returnLabel) {
    CTWork_Scenario* work = nullptr;
    TRY(GetWork(task, work));
    return Call(task, *work, file, ScenarioLabelKind::Entry, label, returnLabel);
}

HRESULT ScenarioReturn(CTaskInfo* task) {
    CTWork_Scenario* work = nullptr;
    TRY(GetWork(task, work));
    SSceneRecord caller;
    if (SceneState().GetSceneCount() == 0) {
        DebugMsgBox(Here(), 0, u"呼叫指令が空です。これ以上戻るこ與はできません。");
        return E_NO_MORE_ITEMS;
    }
    TRY(PopCall(*work, caller));
    const HRESULT hr = ScenarioStartFileAtLabel(task, caller.scenarioName, caller.label, ScenarioLabelKind::Return);
    if (Failed(hr)) {
        DebugMsgBox(Here(), 0, u"腳本ファイルを開けませんでした。");
        return hr;
    }
    SceneState().SetFileDigest(work->GetFileDigest());
    return work->NextCommand(nullptr, work->access.cursor.Current().count);
}

HRESULT ScenarioForgetCalls(CTaskInfo* task, std::size_t left) {
    CTWork_Scenario* work = nullptr;
    TRY(GetWork(task, work));
    SSceneRecord caller;
    while (SceneState().GetSceneCount() > left) {
        TRY(PopCall(*work, caller));
    }
    return S_OK;
}

HRESULT ScenarioCallFunction(CTaskInfo* task) {
    CTWork_Scenario* work = nullptr;
    TRY(GetWork(task, work));
    TRY(work->access.PushParams());
    SParamStackFactor& parameters = work->access.stack.front();
    constexpr std::size_t Label = 0, File = 1, Fewest = 3;
    const std::string* const label = parameters.size() < Fewest ? nullptr : work->access.GetString(parameters[Label]);
    const std::string* const returnLabel = label ? work->access.GetString(parameters.back()) : nullptr;
    const std::string* const file = returnLabel ? work->access.GetString(parameters[File]) : nullptr;
    const HRESULT hr = returnLabel ? Call(task, *work, file ? MbToWide(*file) : u"", ScenarioLabelKind::Function,
                                          MbToWide(*label), MbToWide(*returnLabel))
                                   : LogFail(E_FAIL);
    if (Failed(hr)) {
        work->access.PopParams();
    }
    return hr;
}

bool ScenarioReturnLabelsExist() {
    const CLocalSceneParam& point = TheLocalSaveData().GetPrivateDataSet().GetRecoveryPoint(1).GetSceneParam();
    return std::ranges::all_of(SceneState().GetScenes(), [&earlier = point.GetScenes()](const SSceneRecord& caller) {
        CCdReader3Factor script;
        return std::ranges::find(earlier, caller) != earlier.end() ||
               (Succeeded(LoadScenarioContainer(ScenarioArchive, caller.scenarioName, script)) &&
                script.FindLabel(ScenarioLabelKind::Return, caller.label));
    });
}

HRESULT ScenarioLabelExists(std::u16string_view file, std::u16string_view label) {
    CCdReader3Factor script;
    TRY(LogHr(LoadScenarioContainer(ScenarioArchive, file, script)));
    return script.FindLabel(ScenarioLabelKind::Entry, label) ? S_OK : E_NOT_FOUND;
}
