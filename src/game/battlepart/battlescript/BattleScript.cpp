#include "battlescript/BattleScript.h"

#include <utility>

#include "app/Log.h"
#include "battlecommon/BattleCtrl.h"
#include "battlescript/BattleCall.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioLines.h"
#include "scenariocontrol/ScenarioTask.h"
#include "scenariocontrol/ScriptEffort.h"
#include "text/Text.h"

namespace {

/// Labels can run labels, of their own script or of others. Together they may do only so much in a frame.
class CNestedRun {
public:
    CNestedRun() {
        if (depth++ == 0) {
            effort.Begin();
        }
    }
    ~CNestedRun() { --depth; }
    CNestedRun(const CNestedRun&) = delete;
    CNestedRun& operator=(const CNestedRun&) = delete;

    static HRESULT Check() {
        constexpr int maxDepth = 16;
        return depth <= maxDepth ? effort.Check()
                                 : LogPrintHr(E_OUTOFMEMORY, Here(), LogType::Error, u"labels run each other for ever");
    }

    static inline CScriptEffort effort;

private:
    static inline int depth = 0;
};

/// The records of branches can say that the label lies in the running file, whatever file their arguments name. Tables
/// of labels never do.
bool StaysInFile(const SScenarioRecord& command) {
    constexpr std::uint16_t firstBranch = 11, lastBranch = 27, table = 19;
    constexpr std::uint32_t inFile = 1;
    return command.kind >= firstBranch && command.kind <= lastBranch && command.kind != table &&
           command.value >> 16 == inFile;
}

}  // namespace

HRESULT CBattleScript::Load(std::u16string_view name) {
    SRun before = std::exchange(m_run, {});
    const HRESULT hr = OpenFile(name);
    if (Failed(hr)) {
        m_run = std::move(before);
        return hr;
    }
    m_name = name;
    m_own = m_run.files;
    return S_OK;
}

void CBattleScript::Release() {
    m_name.clear();
    m_own.Clear();
    m_run = {};
}

bool CBattleScript::HasLabel(std::u16string_view label) {
    const SScenarioFileEntry* file = nullptr;
    return !m_name.empty() && Succeeded(m_own.Get(m_name, file)) &&
           CCdReader31(file->script).SeekLabel(ScenarioLabelKind::Entry, label);
}

HRESULT CBattleScript::Run(CTaskInfo& task, CWork_Battle& work, std::u16string_view label) {
    if (m_name.empty()) {
        return S_OK;
    }
    if (label.empty()) {
        return m_run.wait ? ReportStopped(Step(task, work), label) : S_OK;
    }
    m_run = {.files = m_own};
    if (Failed(OpenFile(m_name)) || !m_run.access.cursor.SeekLabel(ScenarioLabelKind::Entry, label)) {
        LogPrint(Here(), LogType::Information, u"Jump Scene Is Skip. [%s@%s]", label, m_name);
        return S_OK;
    }
    const HRESULT hr = Dispatch();
    return ReportStopped(Succeeded(hr) ? Step(task, work) : hr, label);
}

HRESULT CBattleScript::RunToEnd(CTaskInfo& task, CWork_Battle& work, std::u16string_view label) {
    CBattleCtrl& ctrl = TheBattleCtrl();
    constexpr std::uint32_t waits = BattleFlag::TextWaitsForClick | BattleFlag::TextWaitsTimed;
    const std::uint32_t before = ctrl.flags & waits;
    SRun outer = std::exchange(m_run, {});
    ctrl.Set(waits, false);

    const CNestedRun nested;
    HRESULT hr = Run(task, work, label);
    while (hr == S_FALSE && !m_run.hasWaited) {
        hr = Run(task, work, {});
    }
    if (hr == S_FALSE) {
        hr = S_OK;
        LogPrint(Here(), LogType::Error, u"nothing can wait in the label \"%s\" of the script \"%s\"", label, m_name);
    }

    ctrl.Set(waits, false);
    ctrl.Set(before);
    m_run = std::move(outer);
    return hr;
}

HRESULT CBattleScript::ReportStopped(HRESULT hr, std::u16string_view label) const {
    if (Succeeded(hr)) {
        return hr;
    }
    DebugErrorBox(Here(), DataFault::Error, DescribeScenarioPlace(m_run.file, m_run.access.cursor.GetOffset(), Archive),
                  u"Script Process Error. [%s@%s] hr%08x", label, m_name, hr);
    return S_OK;
}

HRESULT CBattleScript::Step(CTaskInfo& task, CWork_Battle& work) {
    const CNestedRun nested;
    const HRESULT hr = RunCommands(task, work);
    if (hr != S_FALSE) {
        m_run.callers.clear();
        m_run.wait = nullptr;
    }
    return hr;
}

HRESULT CBattleScript::RunCommands(CTaskInfo& task, CWork_Battle& work) {
    if (m_run.wait) {
        if (const HRESULT hr = m_run.wait(); hr != S_OK) {
            m_run.hasWaited = true;
            return hr;
        }
        m_run.wait = nullptr;
    }
    BattleCall call{task, work, *this, true};
    while (call.runAgain && !m_run.isAtEnd) {
        call.runAgain = false;
        TRY(CNestedRun::Check());
        TRY(m_run.handler(call));
    }
    return m_run.wait ? S_FALSE : S_OK;
}

HRESULT CBattleScript::OpenFile(std::u16string_view name) {
    const SScenarioFileEntry* file = nullptr;
    if (const HRESULT hr = m_run.files.Get(name, file); Failed(hr)) {
        DebugMsgBox(Here(), 0, u"腳本ファイル \"%s\" が存在していません。\n[ hr = %08x ]", name, hr);
        return hr;
    }
    if (CompareNoCase(m_run.file, name) != 0) {
        CNestedRun::effort.AddFile();
        m_run.file = name;
    }
    TRY(m_run.access.SetVariableStores(&GlobalVariables(), &CurrentGameState().GetVariables(), FirstLocalVariableId));
    m_run.access.cursor = CCdReader31(file->script);
    return S_OK;
}

HRESULT CBattleScript::Dispatch() {
    CCdReader31& cursor = m_run.access.cursor;
    CNestedRun::effort.AddCommand();
    m_run.isAtEnd = cursor.IsAtEnd();
    m_run.command = cursor.Current();
    m_run.handler = GetBattleCommandTable().FindHandler(m_run.command.kind);
    return m_run.handler ? S_OK : E_FAIL;
}

HRESULT CBattleScript::Advance(std::size_t records) {
    bool isAtEnd = false;
    for (; records > 0 && !isAtEnd; --records) {
        isAtEnd = m_run.access.cursor.Next();
    }
    TRY(Dispatch());
    m_run.isAtEnd = isAtEnd;
    return S_OK;
}

HRESULT CBattleScript::Jump(const ScriptPlace& place) {
    if (place.label.empty()) {
        return LogFail(E_INVALIDARG);
    }
    if (!place.file.empty()) {
        TRY(OpenFile(place.file));
    }
    if (!m_run.access.cursor.SeekLabel(ScenarioLabelKind::Entry, place.label)) {
        DebugMsgBox(Here(), 0, u"腳本ファイル \"%s\" 内にラベル \"%s\" が存在していません。", m_run.file, place.label);
        return LogFail(E_FAIL);
    }
    return Dispatch();
}

HRESULT CBattleScript::Call(const ScriptPlace& place, const std::u16string& returnLabel) {
    constexpr std::size_t maxDepth = 1000;
    if (returnLabel.empty()) {
        return LogFail(E_INVALIDARG);
    }
    if (m_run.callers.size() >= maxDepth) {
        return LogPrintHr(E_OUTOFMEMORY, Here(), LogType::Error, u"the script's calls never return");
    }
    SCaller caller{m_run.file, returnLabel};
    TRY(Jump(place));
    m_run.callers.push_back(std::move(caller));
    return S_OK;
}

HRESULT CBattleScript::Return() {
    if (m_run.callers.empty()) {
        return LogFail(E_NO_MORE_ITEMS);
    }
    const SCaller caller = std::move(m_run.callers.back());
    m_run.callers.pop_back();
    TRY(OpenFile(caller.file));
    CCdReader31& cursor = m_run.access.cursor;
    if (!cursor.SeekLabel(ScenarioLabelKind::Return, caller.returnLabel)) {
        return LogFail(E_FAIL);
    }
    return Advance(cursor.Current().count + std::size_t{1});
}

HRESULT BattleCall::Next() {
    const HRESULT hr = script.Advance(1);
    runAgain = Succeeded(hr);
    return hr;
}

HRESULT BattleCall::GoTo(const ScriptPlace& place, const ScriptForm& form) {
    ScriptPlace target = place;
    if (StaysInFile(script.m_run.command)) {
        target.file.clear();
    }
    const HRESULT hr = form.branch == ScriptBranch::Call ? script.Call(target, form.returnLabel) : script.Jump(target);
    runAgain = Succeeded(hr);
    return hr;
}

HRESULT BattleCall::Return() {
    const HRESULT hr = script.Return();
    runAgain = Succeeded(hr);
    return hr;
}

HRESULT BattleCall::WaitUntil(std::function<HRESULT()> poll) {
    TRY(Next());
    runAgain = false;
    script.m_run.wait = std::move(poll);
    script.m_run.hasWaited = false;
    return S_OK;
}

HRESULT BattleCall::SkipTo(bool cases) {
    const SScenarioRecord& command = script.m_run.command;
    HRESULT hr = script.Advance(1);
    while (Succeeded(hr) && !script.m_run.isAtEnd && command.kind != BattleCommandId::EndOfCases &&
           (!cases || command.kind != BattleCommandId::Case)) {
        hr = script.Advance(command.count + std::size_t{1});
    }
    runAgain = Succeeded(hr);
    return hr;
}

std::int32_t& BattleCall::SwitchValue() const {
    return script.m_run.switchValue;
}

CParamAccess3& BattleCall::Access() const {
    return script.m_run.access;
}

const std::u16string& BattleCall::GetFileName() const {
    return script.m_run.file;
}
