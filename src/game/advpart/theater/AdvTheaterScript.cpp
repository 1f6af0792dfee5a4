#include "theater/AdvTheaterScript.h"

#include "app/Log.h"
#include "scenariocontrol/ScenarioLines.h"

HRESULT TheaterCall::Next() {
    script.NextCommand();
    runAgain = true;
    return S_OK;
}

HRESULT TheaterCall::WaitUntil(std::function<HRESULT()> poll) {
    script.m_wait = std::move(poll);
    return S_OK;
}

HRESULT TheaterCall::End() {
    script.m_isRunning = false;
    return S_OK;
}

CParamAccess3& TheaterCall::Access() const {
    return script.m_access;
}

std::u16string TheaterCall::DescribePlace() const {
    return DescribeScenarioPlace(script.m_name, script.m_offset);
}

HRESULT CAdvTheaterScript::Load(std::u16string_view name) {
    constexpr std::uint32_t VariableCount = 1, FirstLocalId = 1;
    Reset();
    TRY(m_global.Create(VariableCount, nullptr));
    TRY(m_local.Create(VariableCount, nullptr));
    TRY(m_access.SetVariableStores(&m_global, &m_local, FirstLocalId));
    const SScenarioFileEntry* file = nullptr;
    if (const HRESULT hr = m_files.Get(name, file); Failed(hr)) {
        DebugMsgBox(Here(), 0, u"腳本ファイル \"%s\" が存在していません。\n[hr%08x]", name, hr);
        return hr;
    }
    m_name = name;
    m_access.cursor = CCdReader31(file->script);
    m_isRunning = true;
    DispatchCommand();
    return S_OK;
}

void CAdvTheaterScript::Reset() {
    m_isRunning = false;
    m_wait = nullptr;
    m_access = {};
    m_files.Clear();
}

void CAdvTheaterScript::Run(CAdvTheaterPlayer& player) {
    TheaterCall call{player, *this};
    do {
        call.runAgain = false;
        const bool hasWaited = m_wait != nullptr;
        const HRESULT hr = hasWaited ? m_wait() : m_handler ? m_handler(call) : LogFail(E_NOTIMPL);
        if (Failed(hr)) {
            call.ReportMistake(Here(), u"the command can't be done: hr%08x", hr);
        }
        if (Failed(hr) || (hasWaited && hr == S_OK)) {
            MayFail(call.Next());
        }
    } while (call.runAgain && m_isRunning);
}

void CAdvTheaterScript::DispatchCommand() {
    m_wait = nullptr;
    m_offset = m_access.cursor.GetOffset();
    m_handler = GetTheaterCommandTable().FindHandler(m_access.cursor.Current().kind);
}

void CAdvTheaterScript::NextCommand() {
    m_isRunning = !m_access.cursor.Next();
    if (m_isRunning) {
        DispatchCommand();
    }
}
