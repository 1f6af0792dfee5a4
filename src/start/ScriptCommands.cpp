#include "ScriptCommands.h"

#include "ApsDialog.h"
#include "ApsGeneral.h"
#include "ApsSelection.h"
#include "ApsSound.h"
#include "ApsText.h"
#include "advobject/AdvObjectScript.h"
#include "scenariocontrol/ScriptMath.h"
#include "scenariocontrol/ScriptStd.h"

bool FillScriptCommandTable(CScriptCommandTable& table) {
    const std::span<const ScriptCommand> families[] = {
        ScriptStdCommands(), ScriptUnusedCommands(), ScriptMathCommands(), ObjectCommands(),  ObjectMotionCommands(),
        ApsDialogCommands(), ApsGeneralCommands(),   ApsSoundCommands(),   ApsTextCommands(), ApsSelectionCommands(),
    };
    table = CScriptCommandTable();
    bool allNew = true;
    for (const std::span<const ScriptCommand> family : families) {
        allNew = table.Add(family) && allNew;
    }
    return allNew;
}
