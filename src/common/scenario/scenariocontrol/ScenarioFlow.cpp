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

/// Remembers where a call comes from. Calls without a return would fill the memory.
HRESULT PushCall(const CTWork_Scenario& work, std::u16string_view returnLabel, std::uint8_t hasParameters) {
    constexpr std::size_t MaxDepth = 1000;
    if (SceneState().GetSceneCount() >= MaxDepth) {
        return LogPrintHr(E_OUTOFMEMORY, Here(), LogType::Error, u"the script's calls never return");
    }
    SceneState().PushScene({work.GetFileName(), std::u16string(returnLabel), work.GetSourceLine(), hasParameters});
    return S_OK;
}

HRESULT ChangeFile(CTaskInfo* task, CTWork_Scenario& work, std::u16string_view file) {
    const HRESULT hr = ScenarioStartFileAtOffset(task, file, 0);
    if (Failed(hr)) {
        DebugMsgBox(Here(), 0, u"腳本ファイル \"%s\" が存在していないか、無効なファイルです。", file);
        return hr;
    }
    SceneState().SetFileDigest(work.GetFileDigest());
    return S_OK;
}

}  // namespace

HRESULT ScenarioJump(CTaskInfo* task, std::u16string_view file, std::u16string_view label) {
    CTWork_Scenario* work = nullptr;
    TRY(GetWork(task, work));
    if (!file.empty()) {
        TRY(ChangeFile(task, *work, file));
    }
    CCdReader31& cursor = work->access.cursor;
    if (label.empty()) {
        cursor.SeekOffset(0);
    } else if (!cursor.SeekLabel(ScenarioLabelKind::Entry, label)) {
        DebugMsgBox(Here(), 0, u"腳本ファイル \"%s\" 内にラベル \"%s\" が存在していません。", work->GetFileName(),
                    label);
        return LogFail(E_FAIL);
    }
    SceneState().SetCursor(cursor.GetOffset());
    return S_OK;
}

HRESULT ScenarioCall(CTaskInfo* task, std::u16string_view file, std::u16string_view label,
                     std::u16string_view returnLabel) {
    CTWork_Scenario* work = nullptr;
    TRY(GetWork(task, work));
    TRY(PushCall(*work, returnLabel, 0));
    return ScenarioJump(task, file, label);
}

HRESULT ScenarioReturn(CTaskInfo* task) {
    CTWork_Scenario* work = nullptr;
    TRY(GetWork(task, work));
    SSceneRecord caller;
    if (SceneState().GetSceneCount() == 0) {
        DebugMsgBox(Here(), 0, u"呼叫指令が空です。これ以上戻るこ與はできません。");
        return E_NO_MORE_ITEMS;
    }
    TRY(SceneState().PopScene(caller));
    if (caller.flag != 0) {
        work->access.PopParams();
    }
    const HRESULT hr = ScenarioStartFileAtLabel(task, caller.scenarioName, caller.label, ScenarioLabelKind::Return);
    if (Failed(hr)) {
        DebugMsgBox(Here(), 0, u"腳本ファイルを開けませんでした。");
        return hr;
    }
    SceneState().SetFileDigest(work->GetFileDigest());
    return work->NextCommand(nullptr, work->access.cursor.Current().count);
}

HRESULT ScenarioCallFunction(CTaskInfo* task) {
    CTWork_Scenario* work = nullptr;
    TRY(GetWork(task, work));
    TRY(work->access.PushParams());
    const SParamStackFactor& parameters = work->access.stack.front();
    constexpr std::size_t Label = 0, File = 1, Fewest = 3;
    const std::string* const label = parameters.size() < Fewest ? nullptr : CParamAccess3::GetString(parameters[Label]);
    const std::string* const returnLabel = label ? CParamAccess3::GetString(parameters.back()) : nullptr;
    if (!returnLabel) {
        work->access.PopParams();
        return LogFail(E_FAIL);
    }
    TRY(PushCall(*work, MbToWide(*returnLabel), 1));
    const std::string* const file = CParamAccess3::GetString(parameters[File]);
    if (file) {
        TRY(ChangeFile(task, *work, MbToWide(*file)));
    }
    return work->access.cursor.SeekLabel(ScenarioLabelKind::Function, MbToWide(*label)) ? S_OK : LogFail(E_FAIL);
}

bool ScenarioCanReturn() {
    return std::ranges::all_of(SceneState().GetScenes(), [](const SSceneRecord& caller) {
        CCdReader3Factor script;
        return Succeeded(LoadScenarioContainer(ScenarioArchive, caller.scenarioName, script)) &&
               script.FindLabel(ScenarioLabelKind::Return, caller.label);
    });
}

HRESULT ScenarioLabelExists(std::u16string_view file, std::u16string_view label) {
    CCdReader3Factor script;
    TRY(LogHr(LoadScenarioContainer(ScenarioArchive, file, script)));
    return script.FindLabel(ScenarioLabelKind::Entry, label) ? S_OK : E_NOT_FOUND;
}
