#include "FuzzReader.h"
#include "savecontrol/ScenarioVariable.h"
#include "scenariocontrol/CdReader31.h"
#include "scenariocontrol/ParamAccess3.h"
#include "scenariocontrol/TevVariableDataBase.h"

namespace {

const FuzzReader script("script", [](const MemoryFile& input) {
    CCdReader3Factor loaded;
    if (Failed(loaded.Load(input.Bytes()))) {
        return;
    }
    CParamAccess3 access;
    access.cursor = CCdReader31(loaded);
    access.stack = {{{ParamType::Parameter, 0}}, {{ParamType::Integer, 1}}};
    for (std::size_t i = 0; i <= loaded.Records().size(); ++i) {
        access.cursor.SeekOffset(static_cast<std::uint32_t>(i * sizeof(SScenarioRecord)));
        access.ParamSetup(access.arguments, access.cursor.Current().count);
        for (SParamItem& argument : access.arguments) {
            access.GetInt(argument);
            access.GetValuePtr(argument);
        }
    }
});
const FuzzReader variableNames("variable-names", [](const MemoryFile& input) {
    CTevVariableDataBase variables;
    ScenarioVarFileParse(input.Bytes(), variables);
});
const FuzzReader savedVariables("saved-variables", [](const MemoryFile& input) {
    CScenarioVariableNameList names;
    names.Add(u"a", 0);
    CScenarioVariable store;
    store.Create(1, &names);
    File file = input.Open();
    store.ReadChunk(file);
});
const FuzzReader savedCalls("saved-calls", [](const MemoryFile& input) {
    ScriptParamStack stack;
    File file = input.Open();
    CParamAccess3::Read(file, stack);
});

}  // namespace
