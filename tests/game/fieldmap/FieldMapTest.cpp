// The open map as a task below the story, with plain pictures.
#include "FieldMap.h"

#include "FieldMapArt.h"
#include "FieldMapDate.h"
#include "FieldMapDefData.h"
#include "GameSaveParts.h"
#include "PanelTest.h"
#include "SceneAssembler.h"
#include "dialogs/MessageBox.h"
#include "savecontrol/LocalSaveData.h"
#include "windowcontrol/ControlGuide.h"

namespace {

std::vector<std::u16string> chosen;

int TakeRequest(CTaskInfo& /*story*/, int message, std::intptr_t param) {
    if (message == TaskMsg_ChildEvent) {
        const auto& request = *TaskMsgRecord<const FieldMapParentRequest>(param);
        chosen.push_back(std::u16string(request.title) + u"/" + std::u16string(request.label));
    }
    return 0;
}

class FieldMap : public PanelTest {
protected:
    static constexpr std::uint16_t RootId = 2100, FirstIcon = 32;

    static void SetUpTestSuite() { JoinGameSaveParts(); }
    void SetUp() override {
        PanelTest::SetUp();
        ScriptMessageBoxAnswers({});
        PutPicture("fm", "image.wag", FieldMapArt::Edge);
        PutPicture("fm", "face.wag", FieldMapArt::Face.cx);
        m_folder.Put("gd/ControlGuide.png", EncodePng({512, 512, [](int, int) { return Pane; }}));
        ASSERT_EQ(TheControlGuide.Load(), S_OK);
        m_folder.Put("fm/town.dtax",
                     "Place \"Inn\" { Position 20 200; } Place \"Pier\" { Position 20 400; }"
                     "Alias \"Harbour\" { Place \"Pier\"; } Place \"Hidden\" { } Place \"Empty\" { }");
        Record().mapName = u"town";
        ASSERT_EQ(FieldMapLoadDefData(TheFieldMapDefinition), S_OK);
        TheTaskController->GetFirstRoot()->SetMessageHandler(TakeRequest);
        chosen.clear();
    }
    void TearDown() override {
        TheTaskController.reset();
        TheFieldMapDefinition.Reset();
        Record().Reset();
        TheControlGuide.Release();
        PanelTest::TearDown();
    }

    void PutPicture(const std::string& archive, const std::string& name, std::int32_t edge) {
        const auto side = static_cast<std::uint32_t>(edge);
        const WagEntry entry{.picture = EncodePng({side, side, [](int, int) { return Plate; }})};
        m_folder.Put(archive + "/" + name, MakeWag(FromUtf8(name), {&entry, 1}));
    }

    static CFieldMapSaveData& Record() { return *CurrentGameState().Find(FieldMapSavePart); }
    static void AddEvents(int count, std::u16string_view place) {
        for (int n = 0; n < count; ++n) {
            ASSERT_EQ(Record().AddEvent({1, 0, u"event", std::u16string(place), u"main", u"scene"}), S_OK);
        }
    }

    HRESULT Open() { return FieldMapTaskCreate(m_map, *TheTaskController->GetFirstRoot(), m_byMouse, 0); }
    /// Until the player can choose.
    void OpenAndWait() {
        ASSERT_EQ(Open(), S_OK);
        Wait(1000);
        ASSERT_TRUE(FieldMapIsFinished(m_map));
        ASSERT_EQ(FieldMapSetInputEnable(m_map, true), S_OK);
        Wait(300);
    }
    /// Ids of the places in the list, and of the faces on the map.
    static std::vector<std::uint16_t> Buttons() {
        const GsUIF::CItem* const root = GsUIF::TheUIControl.GetRootItem()->FindChild(RootId);
        std::vector<std::uint16_t> ids;
        for (std::size_t n = 0; root && n < root->GetChildCount(); ++n) {
            ids.push_back(root->GetChildAt(n)->GetId());
        }
        return ids;
    }
    static std::uint16_t FocusedButton() {
        const GsUIF::CItem* const focus = GsUIF::TheUIControl.GetFocusItem();
        return focus ? focus->GetId() : 0xFFFF;
    }
    void PressAndWait(std::uint64_t button) {
        Press(button);
        Frame();
        Wait(300);
    }

    TaskSlot m_map;
    bool m_byMouse = false;
};

using Ids = std::vector<std::uint16_t>;

}  // namespace

TEST_F(FieldMap, ShowsPlacesWhereSomethingWaits) {
    AddEvents(12, u"Inn");
    AddEvents(1, u"Harbour");
    AddEvents(1, u"Hidden");
    AddEvents(1, u"Moon");
    Record().SetPlaceShown(u"Hidden", false);
    Record().SetPlaceEvent({-1, -1, u"Rest", u"Inn", u"main", u"rest"});
    Record().SetPlaceEvent({-1, -1, u"Walk", u"Pier", u"main", u"walk"});
    OpenAndWait();
    // Nine of the inn's events; the pier's own one beside that which came by another name.
    EXPECT_EQ(Buttons(), (Ids{0, 1, 32, 33, 34, 35, 36, 37, 38, 39, 40, 41, 42, 1000, 1001}));
    EXPECT_EQ(CurrentGameState().GetSceneParam().GetSaveTitle(), u" 第1天 白天");
}

TEST_F(FieldMap, OpensWithAnUnknownFaceAndWithTooMany) {
    constexpr std::int32_t Unknown = 99;
    ASSERT_EQ(Record().AddEvent({1, Unknown, u"event", u"Inn", u"main", u"scene"}), S_OK);
    AddEvents(8, u"Inn");
    AddEvents(9, u"Pier");
    OpenAndWait();
    EXPECT_EQ(Buttons().size(), 2 + 18 + 2);
}

TEST_F(FieldMap, LeadsThroughTheListToAnEventAlthoughItCantSave) {
    AddEvents(1, u"Inn");
    AddEvents(2, u"Pier");
    Record().events.back().label = u"last";
    OpenAndWait();
    EXPECT_EQ(FocusedButton(), 0);
    PressAndWait(Button::Up);
    EXPECT_EQ(FocusedButton(), 1) << "the list is a ring";
    PressAndWait(Button::Confirm);
    EXPECT_EQ(FocusedButton(), FirstIcon + 1);
    PressAndWait(Button::Cancel);
    EXPECT_EQ(FocusedButton(), 1) << "back to where the player was";
    PressAndWait(Button::Confirm);
    PressAndWait(Button::Right);
    Press(Button::Confirm);
    Frame();
    Record().events.clear();  // whatever a script does meanwhile
    Wait(1000);
    EXPECT_EQ(chosen, (std::vector<std::u16string>{u"event/last"}));
    EXPECT_EQ(m_map.Get(), nullptr);
}

TEST_F(FieldMap, CountsTheGaugeUnlessThePlayerIsInAHurry) {
    Record().gaugeTarget = 50;
    ASSERT_EQ(Open(), S_OK);
    Wait(1500);
    EXPECT_EQ(Record().gaugeShown, 0);
    PressAndWait(Button::Confirm);
    EXPECT_EQ(Record().gaugeShown, 50);
}

TEST_F(FieldMap, KnowsWhatItsSceneDoesntHave) {
    constexpr std::string_view OneOfEach =
        "light sun direction 0 -1 0 diffuse 150 150 150 ambient 60 60 60\nfog haze start 100 end 200 color 0 0 0\n"
        "camera far view 43.5 near 10 far 9000\nglow soft blur 3 power 20 shade 0\n";
    m_folder.Put("fm/island.vgs", AssembleScene(OneOfEach, {}));
    m_folder.Put("fm/town.dtax", "Scene \"island.vgs\";");
    ASSERT_EQ(FieldMapLoadDefData(TheFieldMapDefinition), S_OK);
    ASSERT_EQ(Open(), S_OK);
    EXPECT_EQ(FieldMapSelectCamera(m_map, 3), S_FALSE) << "not yet";
    Wait(1000);
    for (const auto select : {FieldMapSelectCamera, FieldMapSelectLight, FieldMapSelectFog, FieldMapSelectBloom}) {
        EXPECT_EQ(select(m_map, 0), S_OK);
        EXPECT_EQ(select(m_map, 1), E_NOT_FOUND);
        EXPECT_GE(select(m_map, -1), S_OK);
        EXPECT_EQ(select(nullptr, 0), E_INVALIDARG);
    }
}

TEST(FieldMapDate, IsTheTitleOfSaves) {
    const struct {
        std::int32_t mode, period;
        std::u16string_view title;
    } cases[] = {{0, 0, u"Town"},
                 {1, 1, u"Town 第12天 夜晚"},
                 {2, 0, u"Town 剩餘12宇宙日 午前"},
                 {3, 0, u"Town 剩餘12日 白天"},
                 {1, 2, u"Town 第12天 "},
                 {9, 0, u"Town"}};
    CFieldMapSaveData record;
    record.title = u"Town";
    record.day = 12;
    for (const auto& [mode, period, title] : cases) {
        record.dateMode = mode;
        record.period = period;
        EXPECT_EQ(FieldMapFormatSaveTitle(record), title);
    }
}
