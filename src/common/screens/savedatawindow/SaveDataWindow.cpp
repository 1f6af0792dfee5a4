#include "savedatawindow/SaveDataWindow.h"

#include "app/FrameTimer.h"
#include "app/Log.h"
#include "savecontrol/LocalSave.h"
#include "savecontrol/LocalSaveDeque.h"
#include "savecontrol/SaveThumbnail.h"
#include "savedatawindow/SaveDataWindowWork.h"
#include "soundcontrol/StaticSe.h"
#include "tasksystem/ModalScreen.h"
#include "tasksystem/TaskUtility.h"
#include "windowcontrol/Dialogs.h"

namespace {

constexpr std::uint32_t ScreenPriority = 1000;

class CTWork_SaveDataWindowInter final : public CModalScreen {
public:
    explicit CTWork_SaveDataWindowInter(SSaveDataWindowParam& param) : m_param(param) {}

private:
    HRESULT CreateScreen(CTaskInfo& root, TaskSlot& screen) override {
        CTaskInfo* const task = TaskCreate(&screen, u"save window");
        auto* const work =
            TaskAttachWork<CTWork_SaveDataWindow>(task, TaskReleaseWorkProc, m_param, [this] { HidePicture(); });
        task->SetMovePriority(ScreenPriority);
        task->SetDrawPriority(ScreenPriority);
        task->SetStep(WorkProc<&CTWork_SaveDataWindow::Step>);
        task->SetDrawProc(WorkProc<&CTWork_SaveDataWindow::Draw>);
        task->Show();
        return TaskStart(&root, task, work ? work->Create(*task) : E_FAIL);
    }

    SSaveDataWindowParam& m_param;
};

}  // namespace

HRESULT SaveDataWindowOpen(SSaveDataWindowParam& param) {
    TRY(ModalScreenOpen(std::make_unique<CTWork_SaveDataWindowInter>(param), u"save window"));
    TheFrameTimer.Skip();
    if (param.captureScreen && !param.noSave) {
        LogHr(SaveDataCaptureScreen());  // saves can do without a picture
    }
    return S_OK;
}

HRESULT SaveDataWindowQuickLoadQuery(std::int32_t& answer, bool* byMouse) {
    const std::uint32_t slot = AutoSaveGetNewestQuickSlot();
    if (slot == 0 || !LocalSaveCheckSlot(slot)) {  // loading a damaged one would lose the running game
        answer = 0;
        return S_OK;
    }
    return QueryDialogInterCreate(
        YesOrCancel({.text = u"將要進行快速讀取。是否決定要這麼做？", .confirm = Confirm::QuickLoad, .silent = true}),
        answer, byMouse);
}

HRESULT SaveDataWindowQuickSaveNotice(bool* byMouse) {
    PlaySystemSe(SystemSe::Saved);
    return MessageDialogInterCreate({.text = u"快速儲存結束", .confirm = Confirm::QuickSave}, byMouse);
}
