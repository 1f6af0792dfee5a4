// The menu as a task over a game without a party, with plain pictures.
#include "StatusMenu.h"

#include "GameSaveParts.h"
#include "PanelTest.h"
#include "StatusMenuArt.h"
#include "StatusMenuWindow.h"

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

bool Overlap(const RECT& a, const RECT& b) {
    return a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;
}

void ExpectApart(const std::vector<RECT>& pieces) {
    for (std::size_t a = 0; a < pieces.size(); ++a) {
        EXPECT_TRUE(pieces[a].right <= StatusMenuArt::Edge && pieces[a].bottom <= StatusMenuArt::Edge) << a;
        for (std::size_t b = 0; b < a; ++b) {
            EXPECT_FALSE(Overlap(pieces[a], pieces[b])) << a << " and " << b;
        }
    }
}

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

TEST(StatusMenuArt, PiecesLieApart) {
    using namespace StatusMenuArt;
    std::vector<RECT> common{Common::Frame,    Common::Background,  Common::SidePanel, Common::PlayTime,
                             Common::Colon,    Common::Money,       Common::BarArrow,  Common::BarArrowLit,
                             Common::BarThumb, Common::BarThumbLit, Common::BarLine,   Common::Cursor};
    common.insert(common.end(),
                  {Items::Button, Items::TurnBack, Items::TurnOn, Items::Details, Items::DetailsLit, Items::Slash,
                   Items::Times, Items::New, Items::Worn, Items::KeyItem, Items::UsedIcon, Items::WornIcon,
                   Items::MaterialIcon, Items::UnknownUsedIcon, Items::SkillIcon, Items::UnknownWornIcon});
    common.insert(common.end(), Items::Captions.begin(), Items::Captions.end());
    common.insert(common.end(), Items::Commands.begin(), Items::Commands.end());
    common.insert(common.end(), Items::Containers.begin(), Items::Containers.end());
    for (const std::array<RECT, 2>& badges : Items::MemberBadges) {
        common.insert(common.end(), badges.begin(), badges.end());
    }
    common.insert(common.end(), Common::Labels.begin(), Common::Labels.end());
    common.insert(common.end(), Common::Titles.begin(), Common::Titles.end());
    for (const SGsNumberCells& cells :
         {Common::SideDigits, Common::LargeDigits, Common::SmallDigits, Items::CountDigits}) {
        for (const SGsImageCell& digit : cells.digits) {
            common.push_back(GsRectFromPosSize(digit));
        }
    }
    ExpectApart(common);

    std::vector<RECT> members{Members::FirstBadge, Members::OtherBadge, Members::NameBand, Members::Level,
                              Members::Hp,         Members::Slash,      Members::NextLevel};
    members.insert(members.end(), Members::Bands.begin(), Members::Bands.end());
    for (std::size_t place = 0; place < Members::Pictures.size(); ++place) {
        const POINT picture = Members::Pictures[place], name = Members::Names[place];
        members.push_back(Piece(picture.x, picture.y, Members::Picture.cx, Members::Picture.cy));
        members.push_back(Piece(name.x, name.y, Members::NameLimit.cx, Members::NameLimit.cy));
        members.push_back(Members::Decorations[place].piece);
    }
    ExpectApart(members);
}
