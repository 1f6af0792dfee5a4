#include "windowcontrol/AdvWindow.h"

#include "PanelTest.h"
#include "textcontrol/AdvTextInfoPack.h"

namespace {

class AdvWindowTest : public PanelTest {
protected:
    void SetUp() override {
        PanelTest::SetUp();
        LoadSkins();
        ASSERT_EQ(
            AdvWindowCreate(
                m_window, nullptr,
                {.drawPriority = 10, .control = &GsUIF::TheUIControl, .itemId = 200, .pack = &m_pack, .faceEdge = 64}),
            S_OK);
        EXPECT_EQ(AdvWindowSetPlacement(m_window, {}, SIZE{-1, 300}), E_FAIL) << "nobody has told the size yet";
        ASSERT_EQ(AdvWindowSetSkinByName(m_window, u"Normal"), S_OK);
        ASSERT_EQ(AdvWindowSetPlacement(m_window, POINT{100, 200}, SIZE{-1, -1}), S_OK);
        Frame();
    }

    static bool HasWhite(const Pixels& screen, const RECT& area) { return screen.Has({0xFFFFFFFF}, area); }

    CAdvTextInfoPack m_pack;
    TaskSlot m_window;
};

}  // namespace

TEST_F(AdvWindowTest, FadesInAndOutAndTakesTheLookOfItsSkin) {
    EXPECT_EQ(See().At(250, 250), Nothing);
    ASSERT_EQ(AdvWindowShow(m_window, true), S_OK);
    Frame(100);
    const Pixels half = See(100);
    EXPECT_NEAR(half.At(250, 250).Red(), Pane.Red() / 2, 2);
    EXPECT_TRUE(AdvWindowIsMoving(m_window));
    const Pixels shown = See(100);
    EXPECT_FALSE(AdvWindowIsMoving(m_window));
    EXPECT_EQ(shown.At(100, 200), Pane);
    EXPECT_EQ(shown.At(399, 299), Pane);
    EXPECT_EQ(shown.At(400, 299), Nothing);
    EXPECT_EQ(shown.At(110, 190), Nothing) << "nobody speaks";

    EXPECT_EQ(AdvWindowSetSkinByName(m_window, u"other"), E_FAIL);
    EXPECT_EQ(AdvWindowSetSkinByName(m_window, u"Other"), S_OK);
    EXPECT_EQ(See().At(250, 250), FaceColor);
    TheSystemInf.SetWindowOpacity(128);
    EXPECT_NEAR(See().At(250, 250).Blue(), FaceColor.Blue() / 2, 2);
    ASSERT_EQ(AdvWindowHide(m_window, false), S_OK);
    EXPECT_EQ(See().At(250, 250), Nothing);
}

TEST_F(AdvWindowTest, TextAppearsLittleByLittleBelowItsSpeaker) {
    ASSERT_EQ(AdvWindowShow(m_window, false), S_OK);
    const std::vector<std::string> page = Page({u"薇", u"一二三四五六"});
    ASSERT_EQ(AdvWindowSetText(m_window, {.records = page, .startsWithName = true}), S_OK);
    const RECT first{100, 200, 120, 225}, last{200, 200, 220, 225};
    for (int i = 0; i < 4; ++i) {
        Frame();
    }
    Pixels screen = See();
    EXPECT_EQ(screen.At(101, 181), Plate);
    EXPECT_TRUE(HasWhite(screen, first));
    EXPECT_FALSE(HasWhite(screen, last));
    EXPECT_FALSE(AdvWindowIsTextComplete(m_window));
    ASSERT_EQ(AdvWindowFinishText(m_window), S_OK);
    EXPECT_TRUE(HasWhite(See(), last));

    // The next page has neither name nor old text; a face comes and goes.
    ASSERT_EQ(AdvWindowRequestClear(m_window), S_OK);
    ASSERT_EQ(AdvWindowSetText(m_window, {.records = std::span(page).first(1)}), S_OK);
    ASSERT_EQ(AdvWindowSetFace(m_window, 1), S_OK);
    screen = See();
    EXPECT_EQ(screen.At(101, 181), Nothing);
    EXPECT_FALSE(HasWhite(screen, last));
    EXPECT_EQ(screen.At(395, 195), FaceColor);
    ASSERT_EQ(AdvWindowSetFace(m_window, 0), S_OK);
    EXPECT_EQ(See().At(395, 195), Nothing);
    ASSERT_EQ(AdvWindowSetFace(m_window, 1), S_OK);
    ASSERT_EQ(AdvWindowClearText(m_window), S_OK);
    EXPECT_EQ(See().At(395, 195), Nothing) << "it goes with the text";
}

TEST_F(AdvWindowTest, AfterALoadThePageIsThereAtOnce) {
    ASSERT_EQ(AdvWindowShow(m_window, false), S_OK);
    ASSERT_EQ(AdvWindowRefreshText(m_window), S_OK) << "an empty page";
    m_pack.startsWithName = true;
    for (const std::string& line : Page({u"薇", u"一二三四五六"})) {
        ASSERT_EQ(m_pack.text.AppendRecord(line, true), S_OK);
    }
    m_pack.UpdateCursor();
    for (int time = 0; time < 2; ++time) {
        ASSERT_EQ(AdvWindowRefreshText(m_window), S_OK);
        EXPECT_TRUE(AdvWindowIsTextComplete(m_window));
        EXPECT_TRUE(HasWhite(See(), {200, 200, 220, 225}));
    }
}
