#include "BackLog.h"

#include "BackLogArt.h"
#include "PanelTest.h"
#include "backlogcontrol/TextHistory.h"

namespace {

class BackLogTest : public PanelTest {
protected:
    void SetUp() override {
        PanelTest::SetUp();
        static const bool joined = (JoinTextRecordSavePart(), true);
        ASSERT_TRUE(joined);
        TextHistoryClear();
        PutPicture("Log.wag", {872, 608});
        TheSystemInf.SetScreenAnimation(false);
    }
    void TearDown() override {
        PanelTest::TearDown();
        BackLogReleaseTexture();
        TextHistoryClear();
    }

    static void AddPage(std::size_t lines) {
        const std::vector<std::string> records(lines, "text");
        ASSERT_EQ(TextHistoryAddText({.records = records}), S_OK);
    }
    void Open() {
        Frame();
        ASSERT_EQ(BackLogOpen(false), S_OK);
        for (int i = 0; i < 6; ++i) {
            Frame();
        }
        ASSERT_NE(Items(), nullptr);
    }
    static GsUIF::CItem* Items() { return GsUIF::TheUIControl.GetRootItem()->FindChild(1100); }
    static RECT PageAt(std::uint16_t n) { return Items()->FindChild(n)->GetScreenRect(); }
    static std::uint16_t GetFocus() {
        const GsUIF::CItem* const focus = GsUIF::TheUIControl.GetFocusItem();
        return focus ? focus->GetId() : 99;
    }
};

}  // namespace

TEST_F(BackLogTest, EachPageIsOneItemAndTheReturnButtonLiesBelowTheLast) {
    AddPage(3);
    AddPage(2);
    Open();
    EXPECT_EQ(PageAt(0), (RECT{130, 55, 750, 55 + 112}));
    EXPECT_EQ(PageAt(1), (RECT{130, 55 + 4 * 36, 750, 55 + 4 * 36 + 76}));
    EXPECT_EQ(GetFocus(), 1);
    Press(Button::Down);
    Frame();
    EXPECT_EQ(GetFocus(), 14);
    Press(Button::Confirm);
    for (int i = 0; i < 4; ++i) {
        Frame();
    }
    EXPECT_EQ(Items(), nullptr);
}

TEST_F(BackLogTest, KeysScrollALongHistoryLineByLineAndPageByPage) {
    for (int page = 0; page < 20; ++page) {
        AddPage(1);  // 39 lines with those between them
    }
    Open();
    EXPECT_EQ(GetFocus(), 6);
    EXPECT_EQ(PageAt(6).top, 55 + 13 * 36) << "the newest line lies in the last row";
    for (int line = 0; line < 6; ++line) {
        Press(Button::Up);
        Frame();
    }
    EXPECT_EQ(GetFocus(), 0);
    EXPECT_EQ(PageAt(0).top, 55 + 36);
    Press(Button::Up);
    Frame();
    EXPECT_EQ(PageAt(0).top, 55) << "an older page came into sight";
    Press(Button::Up);
    Frame();
    EXPECT_EQ(PageAt(0).top, 55 + 36) << "and then the line above it";
    for (int page = 0; page < 4; ++page) {
        Press(Button::PreviousPage);
        Frame();
    }
    EXPECT_EQ(PageAt(0).top, 55) << "the oldest line";
}
