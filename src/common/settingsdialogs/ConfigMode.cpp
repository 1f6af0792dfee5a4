#include "ConfigMode.h"

#include "MainWindow.h"
#include "SettingDialog.h"
#include "app/FrameTimer.h"
#include "app/Log.h"
#include "tasksystem/ModalScreen.h"
#include "tasksystem/TaskUtility.h"
#include "window/GameWindow.h"

namespace {

/// `configuring` lets frames go on while the dialog, not the game's window, has the keyboard. So the task below notices
/// that the dialog has closed.
class CTWork_ConfigInter final : public CModalScreen {
public:
    ~CTWork_ConfigInter() override { TheAppState.configuring = false; }

private:
    HRESULT CreateScreen(CTaskInfo& root, TaskSlot& screen) override {
        TheAppState.configuring = true;
        if (!SettingDialogOpenModeless()) {
            LogFail(E_FAIL);  // the wait ends at once
        }
        CTaskInfo* const wait = TaskCreate(&screen, u"settings");
        wait->SetStep([](CTaskInfo& task) {
            if (!SettingDialogIsOpen()) {
                task.Deactivate();
            }
            return TaskResult_Yield;
        });
        wait->SetReleaseCallback(TaskIdleProc);
        wait->Activate();
        return TaskAttach(&root, wait) ? S_OK : E_FAIL;
    }
    void OnScreenEnded() override {
        TheAppState.configuring = false;
        if (TheMainWindow != nullptr) {
            TheMainWindow->Raise();
        }
    }
};

}  // namespace

HRESULT ConfigModeStart() {
    TheFrameTimer.Skip();
    return ModalScreenOpen(std::make_unique<CTWork_ConfigInter>(), u"settings");
}
