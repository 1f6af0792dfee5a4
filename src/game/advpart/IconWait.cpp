#include "IconWait.h"

#include "scenariocontrol/ScenarioInput.h"

void BeginIconWait(CTWork_Adventure& adventure) {
    SetSkipState(false);
    if (IsAutoMode()) {
        adventure.StartAutoWait();
    }
}

HRESULT CheckIconWait(CTWork_Adventure& adventure, bool& taken) {
    adventure.SetWaitIconOnEmpty(true);
    adventure.SetTextEndKind(TextEndKind::None);
    adventure.SetTrayBlockerHidden(TrayButtons::Modes);
    return adventure.CheckSystemInput(taken, true);
}

void EndIconWait(CTWork_Adventure& adventure) {
    adventure.SetWaitIconOnEmpty(false);
    adventure.EndRest();
}
