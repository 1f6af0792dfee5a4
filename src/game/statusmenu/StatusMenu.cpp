#include "StatusMenu.h"

#include "GameParts.h"
#include "StatusMenuWork.h"
#include "savecontrol/SaveThumbnail.h"
#include "tasksystem/ModalScreen.h"

namespace {

/// Holds the game while the menu is open.
class CTWork_StatusMenuInter final : public CModalScreen {
public:
    CTWork_StatusMenuInter(CTaskInfo* opener, const SStatusMenuParam& param)
        : m_opener(opener), m_param(param), m_caption(param.caption) {
        m_param.caption = m_caption;
    }

private:
    HRESULT CreateScreen(CTaskInfo& root, TaskSlot& screen) override {
        constexpr std::uint32_t Priority = 10;
        CTaskInfo* const task = TaskCreate(&screen, u"status menu");
        auto* const work =
            TaskAttachWork<CTWork_StatusMenu>(task, TaskReleaseWorkProc, m_opener, m_param, [this] { HidePicture(); });
        const HRESULT hr = work ? work->Init(*task) : E_FAIL;
        if (Failed(hr)) {
            TaskDestroy(task);
            return LogHr(hr);
        }
        task->SetDrawPriority(Priority);
        return TaskAttach(&root, task) ? S_OK : E_FAIL;
    }

    CTaskInfo* const m_opener;
    SStatusMenuParam m_param;
    const std::u16string m_caption;
};

}  // namespace

HRESULT OpenStatusMenu(TaskSlot* slot, CTaskInfo* caller, const SStatusMenuParam& param) {
    if (!param.result) {
        return LogFail(E_INVALIDARG);
    }
    *param.result = {};
    if (!StatusMenuHasStartPage(param.flags)) {
        return PartIsMissing(u"page of the status menu");
    }
    TRY(ModalScreenOpen(std::make_unique<CTWork_StatusMenuInter>(caller, param), u"status menu", slot));
    constexpr std::uint32_t Picture = StatusMenuFlag::MaySave | StatusMenuFlag::CaptureForSave;
    if ((param.flags & Picture) == Picture) {
        LogHr(SaveDataCaptureScreen());  // saves can do without a picture
    }
    return S_OK;
}
