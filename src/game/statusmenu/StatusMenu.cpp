#include "StatusMenu.h"

#include "DataChar.h"
#include "InventoryRules.h"
#include "StatusMenuWork.h"
#include "partylist/StdPartyInfo.h"
#include "savecontrol/SaveThumbnail.h"
#include "tasksystem/ModalScreen.h"
#include "tasksystem/TaskUtility.h"

namespace {

/// Holds the game while the menu is open.
class CTWork_StatusMenuInter final : public CModalScreen {
public:
    CTWork_StatusMenuInter(CTaskInfo* opener, const SStatusMenuParam& param)
        : m_opener(opener), m_param(param), m_caption(param.caption) {
        m_param.caption = m_caption;
    }
    /// At once, while the game's last picture is still to come.
    HRESULT StartLoad() { return m_resource.StartLoad(m_param.members); }

private:
    HRESULT CreateScreen(CTaskInfo& root, TaskSlot& screen) override {
        constexpr std::uint32_t Priority = 10;
        CTaskInfo* const task = TaskCreate(&screen, u"status menu");
        auto* const work = TaskAttachWork<CTWork_StatusMenu>(task, TaskReleaseWorkProc, m_opener, m_param, m_resource,
                                                             [this] { HidePicture(); });
        task->SetDrawPriority(Priority);
        return TaskStart(&root, task, work ? work->Init(*task) : E_FAIL);
    }

    CTaskInfo* const m_opener;
    SStatusMenuParam m_param;
    const std::u16string m_caption;
    CStatusMenuResource m_resource;
};

}  // namespace

HRESULT OpenStatusMenu(TaskSlot* slot, CTaskInfo* caller, const SStatusMenuParam& param) {
    if (!param.result) {
        return LogFail(E_INVALIDARG);
    }
    *param.result = {};
    auto screen = std::make_unique<CTWork_StatusMenuInter>(caller, param);
    TRY(screen->StartLoad());
    TRY(ModalScreenOpen(std::move(screen), u"status menu", slot));
    constexpr std::uint32_t Picture = StatusMenuFlag::MaySave | StatusMenuFlag::CaptureForSave;
    if ((param.flags & Picture) == Picture) {
        LogHr(SaveDataCaptureScreen());  // saves can do without a picture
    }
    return S_OK;
}

namespace {

/// Nobody can leave before enough is gone.
HRESULT OpenForNewThings(TaskSlot* slot, CTaskInfo* caller, SStatusMenuParam param, std::uint32_t page) {
    static SStatusMenuResult result;  // the menu can only close
    param.result = &result;
    param.members = TheStdParty.Members();
    param.flags = page | StatusMenuFlag::Overflow | StatusMenuFlag::OnePage;
    param.mode = UsePlace::Story;
    return OpenStatusMenu(slot, caller, param);
}

}  // namespace

HRESULT OpenStatusMenuForNewItems(TaskSlot* slot, CTaskInfo* caller, CNewAcquisitionItemList items) {
    const bool fits = GetContainerFreeSlots(GetItemInfoCtrl(), BagContainer, true) >= 0;
    return items.empty() || fits
               ? S_FALSE
               : OpenForNewThings(slot, caller, {.newItems = std::move(items)}, StatusMenuFlag::ItemPage);
}

HRESULT OpenStatusMenuForNewSkills(TaskSlot* slot, CTaskInfo* caller, CNewAcquisitionSkillList skills) {
    const bool fits = GetSkillStoreFreeSlots(GetSkillInfoCtrl(), true) >= 0;
    return skills.empty() || fits
               ? S_FALSE
               : OpenForNewThings(slot, caller, {.newSkills = std::move(skills)}, StatusMenuFlag::NewSkillPage);
}
