#include "scenariocontrol/ScenarioVariables.h"

#include <algorithm>

#include "DataFile.h"
#include "app/Log.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioFile.h"
#include "scenariocontrol/TevVariableDataBase.h"

namespace {

constexpr std::u16string_view VariableFile = u"sarvel.var";

HRESULT LoadDefinitions(CTevVariableDataBase& variables) {
    CPartialFile file;
    std::vector<std::byte> bytes;
    TRY(LogHr(OpenDataFile(file, ScenarioArchive, VariableFile)));
    TRY(LogHr(NameDataFile(file.ReadAll(bytes), ScenarioArchive, VariableFile)));
    return NameDataFile(ScenarioVarFileParse(bytes, variables), ScenarioArchive, VariableFile);
}

HRESULT CheckCounts(const CTevVariableDataBase& variables) {
    const auto locals = static_cast<std::uint32_t>(
        std::ranges::count_if(variables, [](const auto& variable) { return variable.second >= LocalVariableBit; }));
    if (variables.size() - locals > GlobalVariableCount) {
        return LogPrintHr(E_FAIL, Here(), LogType::Error,
                          u"グローバル腳本変数の個数が規定値を超えています。\n"
                          u"規定値を増やすか、使用する変数を減らしてください。");
    }
    if (locals > LocalVariableCount) {
        return LogPrintHr(E_FAIL, Here(), LogType::Error,
                          u"ローカル腳本変数の個数が規定値を超えています。\n"
                          u"規定値を増やすか、使用する変数を減らしてください。");
    }
    return S_OK;
}

HRESULT RegisterName(std::u16string_view name, std::uint16_t id) {
    const bool isLocal = id >= LocalVariableBit;
    const std::int32_t index = id & ~LocalVariableBit;
    if (static_cast<std::uint32_t>(index) >= (isLocal ? LocalVariableCount : GlobalVariableCount)) {
        return LogFail(E_FAIL);
    }
    return (isLocal ? LocalVariableNames() : GlobalVariableNames()).Add(name, index);
}

}  // namespace

HRESULT ScenarioVariablesInit() {
    ScenarioVariablesRelease();
    CTevVariableDataBase variables;
    HRESULT hr = LoadDefinitions(variables);
    hr = Succeeded(hr) ? CheckCounts(variables) : hr;
    hr = Succeeded(hr) ? GlobalVariables().Create(GlobalVariableCount, &GlobalVariableNames()) : hr;
    for (const auto& [name, id] : variables) {
        hr = Succeeded(hr) ? RegisterName(name, id) : hr;
    }
    if (Failed(hr)) {
        ScenarioVariablesRelease();
    }
    return hr;
}

void ScenarioVariablesRelease() {
    GlobalVariables().Release();
    GlobalVariableNames().Clear();
    LocalVariableNames().Clear();
}

std::int32_t* ScenarioFindVariable(std::u16string_view name) {
    std::int32_t* const local = CurrentGameState().GetVariables().FindValue(name);
    return local ? local : GlobalVariables().FindValue(name);
}

HRESULT ScenarioSetResult(std::int32_t value) {
    std::int32_t* const rv = ScenarioFindVariable(ScenarioResultName);
    if (!rv) {
        return LogFail(E_FAIL);
    }
    *rv = value;
    return S_OK;
}
