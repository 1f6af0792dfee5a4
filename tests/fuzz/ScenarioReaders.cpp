#include <algorithm>

#include "FuzzReader.h"
#include "ScenarioAssembler.h"
#include "ScriptCommands.h"
#include "VariableWriter.h"
#include "savecontrol/ScenarioVariable.h"
#include "scenariocontrol/CdReader31.h"
#include "scenariocontrol/ParamAccess3.h"
#include "scenariocontrol/TevVariableDataBase.h"

namespace {

constexpr std::string_view Variables = "local rv\nlocal a\nglobal b\n";

FuzzSeeds MakeScripts() {
    constexpr std::string_view Source = R"(
        label start
        set a, 3
        if a > 2 jump start
        do greet with a, 1
        jump start
        function greet who, times
        add who, times
        return
        end
    )";
    CScriptCommandTable commands;
    FillScriptCommandTable(commands);
    return {AssembleScenario(Source, commands.Words(), ParseVariableSource(Variables))};
}

const FuzzReader script(
    "script",
    [](const MemoryFile& input) {
        constexpr std::size_t MostArguments = 100;  // room for thousands takes its time
        CCdReader3Factor loaded;
        if (Failed(loaded.Load(input.Bytes()))) {
            return;
        }
        CParamAccess3 access;
        access.cursor = CCdReader31(loaded);
        access.stack = {{{ParamType::Parameter, 0}}, {{ParamType::Integer, 1}}};
        for (std::size_t i = 0; i <= loaded.Records().size(); ++i) {
            access.cursor.SeekOffset(static_cast<std::uint32_t>(i * sizeof(SScenarioRecord)));
            access.ParamSetup(access.arguments, std::min<std::size_t>(access.cursor.Current().count, MostArguments));
            for (SParamItem& argument : access.arguments) {
                access.GetInt(argument);
                access.GetValuePtr(argument);
            }
        }
    },
    MakeScripts);
const FuzzReader variableNames(
    "variable-names",
    [](const MemoryFile& input) {
        CTevVariableDataBase variables;
        ScenarioVarFileParse(input.Bytes(), variables);
    },
    [] { return FuzzSeeds{WriteVariableFile(ParseVariableSource(Variables))}; });

}  // namespace
