#include "menu/PopupMenu.h"

#include <gtest/gtest.h>

#include "directgraphics/Graphics.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "userinterface/UIFControl.h"

using namespace GsMenu;

namespace {

std::vector<int> heard;

int Listen(CTaskInfo& /*opener*/, int message, std::intptr_t param) {
    heard.push_back(message);
    if (message == TaskMsg_ChildEvent) {
        heard.push_back(TaskMsgRecord<SPopupMenuEvent>(param)->result);
    }
    return 0;
}

class PopupMenu : public testing::Test {
protected:
    PopupMenu() {
        control.ResetRoot();
        TheTaskController = std::make_unique<CTaskController>(control, graphics);
        opener = TaskCreate(nullptr, u"opener");
        popup = TaskCreate(nullptr, u"popup");
        TaskAttach(nullptr, opener);
        TaskAttach(opener, popup);
        opener->SetMessageHandler(Listen);
        heard.clear();
    }
    ~PopupMenu() override { TheTaskController.reset(); }

    CGraphics graphics;
    GsUIF::CControl control;
    CTaskInfo* opener = nullptr;
    CTaskInfo* popup = nullptr;
};

}  // namespace

TEST_F(PopupMenu, TellsItsOpenerAndEnds) {
    EXPECT_FALSE(IsPopupMenu(nullptr));
    EXPECT_FALSE(IsPopupMenu(popup));
    TaskAttachWork<CTWork_PopupMenu>(popup, TaskReleaseWorkProc, *popup);
    EXPECT_TRUE(IsPopupMenu(popup));
    ClosePopupMenu(popup);
    EXPECT_EQ(heard, (std::vector<int>{TaskMsg_ChildEvent, 0, TaskMsg_ChildActiveChanged}));
    EXPECT_FALSE(TaskIsActive(popup));
}

TEST_F(PopupMenu, HasTheFocusOfItsEntries) {
    GsUIF::IItemHandler handler;
    auto* const work = TaskAttachWork<CTWork_PopupMenu>(popup, TaskReleaseWorkProc, *popup);
    ASSERT_EQ(control.CreateItem(work->GetMenu(), nullptr, {.id = 1}, handler), S_OK);
    GsUIF::CItem* entry = nullptr;
    ASSERT_EQ(control.CreateButton(work->GetMenu().Get(), {.id = 2, .flags = GsUIF::ItemFlag::Selectable}, {}, &entry),
              S_OK);
    EXPECT_FALSE(PopupMenuHasFocus(popup));
    control.SetFocusItem(entry, false);
    EXPECT_TRUE(PopupMenuHasFocus(popup));
}
