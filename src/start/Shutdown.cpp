#include "Shutdown.h"

#include "Devices.h"
#include "MainWindow.h"
#include "MsgBox.h"
#include "SettingDialog.h"
#include "app/Log.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "textcontrol/Eudc.h"
#include "textcontrol/FontTable.h"
#include "window/GameWindow.h"

void SaveOrAsk(HRESULT (*save)(), std::u16string_view question) {
    for (HRESULT hr = save(); Failed(hr); hr = save()) {
        LogHrError(Here(), hr);
        if (MsgBox(MB_YESNO | MB_ICONQUESTION, u"%s", question) != IDYES) {
            return;
        }
    }
}

void ShutDown(SProgram& program) {
    if (program.window == nullptr) {
        ScenarioVariablesRelease();
        return;
    }
    SettingDialogClose();  // what was only tried must not be saved
    AppStopDevices(program);
    FontTableRemoveAll();
    EudcRelease();
    TheMainWindow = nullptr;
    program.window.reset();
}
