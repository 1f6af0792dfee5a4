#include "ScriptCommands.h"

#include "ApsBackground.h"
#include "ApsBattle.h"
#include "ApsBustup.h"
#include "ApsCharacter.h"
#include "ApsDialog.h"
#include "ApsEffect.h"
#include "ApsGeneral.h"
#include "ApsObject3D.h"
#include "ApsSelection.h"
#include "ApsSound.h"
#include "ApsState.h"
#include "ApsText.h"
#include "ApsTheater.h"
#include "ApsTransition.h"
#include "DungeonScript.h"
#include "FieldMapScript.h"
#include "advobject/AdvObjectScript.h"
#include "scenariocontrol/ScriptMath.h"
#include "scenariocontrol/ScriptStd.h"

bool FillScriptCommandTable(CScriptCommandTable& table) {
    const std::span<const ScriptCommand> families[] = {
        ScriptStdCommands(),      ScriptUnusedCommands(),    ScriptMathCommands(),   ObjectCommands(),
        ObjectMotionCommands(),   ApsDialogCommands(),       ApsGeneralCommands(),   ApsGeneralFlowCommands(),
        ApsGeneralPartCommands(), ApsGeneralPartyCommands(), ApsSoundCommands(),     ApsTextCommands(),
        ApsTextWindowCommands(),  ApsTextStyleCommands(),    ApsSelectionCommands(), ApsBustupCommands(),
        ApsBackgroundCommands(),  ApsTransitionCommands(),   ApsEffectCommands(),    ApsCharacterCommands(),
        ApsObject3DCommands(),    ApsTheaterCommands(),      ApsBattleCommands(),    ApsStateCommands(),
        FieldMapCommands(),       DungeonCommands(),
    };
    table = CScriptCommandTable();
    bool allNew = true;
    for (const std::span<const ScriptCommand> family : families) {
        allNew = table.Add(family) && allNew;
    }
    return allNew;
}
