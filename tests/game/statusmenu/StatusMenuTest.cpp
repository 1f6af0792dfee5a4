// The menu as a task over a game without a party, with plain pictures.
#include "StatusMenu.h"

#include "GameSaveParts.h"
#include "PanelTest.h"
#include "StatusMenuArt.h"
#include "StatusMenuWindow.h"
#include "StatusParamGraph.h"

namespace {

class StatusMenu : public PanelTest {
protected:
    static void SetUpTestSuite() { JoinGameSaveParts(); }
    void SetUp() override {
        PanelTest::SetUp();
        constexpr auto Edge = static_cast<std::uint32_t>(StatusMenuArt::Edge);
        const WagEntry sheet{.picture = EncodePng({Edge, Edge, [](int, int) { return Plate; }})};
        const WagEntry sheets[] = {sheet, sheet};
        m_folder.Put("gd/StatusMenuCommon.wag", MakeWag(u"StatusMenuCommon.wag", sheets));
    }

    HRESULT Open(std::uint32_t flags = 0) { return OpenStatusMenu(&m_menu, nullptr, {&m_result, {}, {}, flags}); }

    SStatusMenuResult m_result{.code = SStatusMenuResult::LoadSlot};
    TaskSlot m_menu;
};

}  // namespace

TEST_F(StatusMenu, HoldsTheGameUntilThePlayerLeaves) {
    ASSERT_EQ(Open(), S_OK);
    EXPECT_EQ(m_result.code, SStatusMenuResult::Closed);
    EXPECT_EQ(Open(), E_INVALIDARG) << "it is open";
    Wait(500);
    EXPECT_NE(m_menu.Get(), nullptr);
    Press(Button::Cancel);
    Frame();
    Wait(500);
    EXPECT_EQ(m_menu.Get(), nullptr);
}

TEST_F(StatusMenu, CanEndWhileItLoads) {
    for (int frames = 0; frames < 4; ++frames) {
        ASSERT_EQ(Open(), S_OK);
        for (int frame = 0; frame < frames; ++frame) {
            Frame();
        }
        TaskKill(m_menu);
        Frame();
    }
}

TEST(StatusMenuWindow, GrowsFromItsCorner) {
    CSmBaseWindow window;
    window.SetRect({10, 20, 110, 220});
    EXPECT_FALSE(window.IsVisible());
    window.Open();
    window.Update(50);
    EXPECT_EQ(window.GetRect(), (RECT{10, 20, 60, 120}));
    window.Update(50);
    EXPECT_EQ(window.GetRect(), (RECT{10, 20, 110, 220}));
    EXPECT_FALSE(window.IsMoving());
}

TEST(StatusParamGraph, GlidesFromWhereItWasGoing) {
    CStatusParamGraph graph;
    graph.Show({80}, 80);
    graph.Update(50);
    EXPECT_FLOAT_EQ(graph.GetLength(0), CStatusParamGraph::Length / 2);
    graph.Show({0}, 80);
    graph.Update(0);
    EXPECT_FLOAT_EQ(graph.GetLength(0), CStatusParamGraph::Length);
    graph.Update(100);
    EXPECT_FLOAT_EQ(graph.GetLength(0), 0);
}
