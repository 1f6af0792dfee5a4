// Visits to the dungeon, as the sample tells them to whoever starts it with "cheat".
#include <gtest/gtest.h>

#include <optional>

#include "DungeonTables.h"
#include "Journey.h"
#include "TableWriter.h"

namespace {

const std::string Enter = ToStory + "+60 press Up\n+3 press Enter\n";  // the last of the list
const std::string FirstVisit = Enter + "+90 press Enter\nuntil log floor 1\n+120 move 400 590\n";
const std::string OrdinaryVisit = Enter + "+90 press Down\n+5 press Enter\nuntil log floor 1\n+120 move 400 590\n";
const std::string VisitOfTwo =
    Enter + "+90 press Down\n+5 press Down\n+5 press Enter\nuntil log floor 1\n+120 move 400 590\n";

/// One letter a move: f, b, l and r are steps and turns, F runs as far as it goes, e is Enter, and a dot waits.
std::string Walk(std::string_view moves) {
    std::string script;
    for (const char move : moves) {
        switch (move) {
            case 'F':
                script += "+18 hold Tab\n+1 press Up\n+40 release Tab\n";
                break;
            case '.':
                script += "+60 move 400 590\n";
                break;
            default:
                script += std::string("+18 press ") +
                          (move == 'f'   ? "Up"
                           : move == 'b' ? "Down"
                           : move == 'l' ? "Left"
                           : move == 'r' ? "Right"
                                         : "Enter") +
                          "\n";
        }
    }
    return script;
}

/// The end of the first floor: a run to the key that lies there, two pages about it, and a step.
const std::string ToStairs = "F..e..e..e.fff";

/// Through the whole of a small room by mouse, so that a question which opens on the way is left alone.
std::string WalkEverywhere() {
    constexpr int Columns = 7;
    const std::string aside = "+18 hold Shift\n+1 click ";
    std::string script;
    for (int i = 1; i < Columns; ++i) {
        script += aside + "653 399\n+18 release Shift\n";
    }
    for (int i = 0; i < Columns; ++i) {
        const std::string along = i % 2 == 0 ? "click 704 378\n" : "click 704 420\n";
        script += "+2 hold Tab\n+1 " + along + "+16 release Tab\n+2 " + along + aside + "753 399\n+18 release Shift\n";
    }
    return script + "+60 move 400 590\n";
}

template <typename Row>
std::string TableOf(const std::vector<Row>& rows) {
    return Text(MakeTable<Row>(rows));
}

/// Each random floor is a single room with stairs and so many enemies.
void UseRooms(Journey& journey, std::int32_t enemies) {
    constexpr std::int32_t Always = 100, Size = 9;
    SEnemyChoiceTable room{.size = Size, .objects = 1 + enemies, .stairs = 1, .enemies = enemies};
    room.stairsShown[2] = room.enemiesShown[1] = room.others[0] = room.blankShown[0] = Always;
    std::vector<SEnemyChoiceTable> rooms;
    for (room.id = 1; room.id <= 2; ++room.id) {
        rooms.push_back(room);
    }
    journey.ChangeData("data/DG/ENEMY_SYUTUGEN_TABLE_1.bin", TableOf(rooms));
}

/// The first visit's first floor is a straight way of these cells, from the start on.
void UseWay(Journey& journey, std::initializer_list<std::u16string_view> cells) {
    constexpr std::size_t Column = 20;
    constexpr std::u16string_view Wall = u"1";
    std::vector<SKoteiMapData> map(SKoteiMapData::Size);
    for (SKoteiMapData& line : map) {
        line.cells.fill(Wall);
    }
    std::size_t row = Column;
    for (const std::u16string_view cell : cells) {
        map[row--].cells[Column] = cell;
    }
    journey.ChangeData("data/DG/DUNGEON_MAP_999.bin", TableOf(map));
}

constexpr std::string_view Interrupt = "+1 click 471 337\n", NextFloor = "+1 click 157 337\n";

}  // namespace

TEST(Dungeon, HasTreasuresSpringsAndStairs) {
    Journey journey;
    const std::string script =
        FirstVisit + Walk("Fbbbrf") + "+90 screenshot chest.png\n" + Walk("e..e..FlFrFf") +
        "+90 screenshot spring.png\n" + Walk("e...llfffr" + ToStairs + "..") +
        "+1 screenshot stairs.png\n+1 press Enter\nuntil log floor 2\n+200 screenshot floor.png\n"
        "+1 quit\n";
    ASSERT_EQ(journey.Run(script, "cheat"), 0) << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
}

TEST(Dungeon, ASaveThatFailsLeavesThePartyOnTheStairs) {
    Journey journey;
    UseRooms(journey, 0);
    // A folder in the save's place.
    journey.Folder().Put("SaveData/Sarvel121.bin/full", "");
    ASSERT_EQ(journey.Run("answer yes\n" + OrdinaryVisit + WalkEverywhere() + std::string(Interrupt) +
                              "+120 screenshot again.png\n" + std::string(NextFloor) + "until log floor 2\n+1 quit\n",
                          "cheat"),
              0)
        << journey.Output();
}

TEST(Dungeon, AnInterruptedVisitGoesOnFromTheTitle) {
    Journey journey;
    UseRooms(journey, 0);
    ASSERT_EQ(journey.Run(VisitOfTwo + WalkEverywhere() + std::string(Interrupt) +
                              "until title\n+60 press Enter\nuntil log floor 2\n+150 screenshot later.png\n+1 quit\n",
                          "cheat"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
}

TEST(Dungeon, TheFloorBehindAPauseCountsAsReached) {
    Journey journey;
    UseRooms(journey, 0);
    journey.ChangeScript("QuestExec", "label start\ndungeon-floor-of rv, 1\nadd rv, 1000\nask-setting rv\nevent-end\n");
    ASSERT_EQ(journey.Run(OrdinaryVisit + WalkEverywhere() + std::string(Interrupt) +
                              "until title\n+60 press Enter\nuntil log val=1002\n+1 quit\n",
                          "cheat"),
              0)
        << journey.Output();
}

TEST(Dungeon, AVisitGoesOnAlthoughTheProgramJustEnded) {
    Journey journey;
    UseRooms(journey, 0);
    ASSERT_EQ(journey.Run(DrawEverything + OrdinaryVisit + WalkEverywhere() + std::string(NextFloor) +
                              "until log floor 2\n+1 quit\n",
                          "cheat"),
              0)
        << journey.Output();
    ASSERT_EQ(journey.Run("until title\n+60 press Enter\nuntil log floor 2\n+150 screenshot later.png\n+1 quit\n"), 0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
}

TEST(Dungeon, APartyThatIsBeatenWakesUpOutside) {
    Journey journey;
    UseRooms(journey, 30);
    const std::string script =
        OrdinaryVisit + Walk("FflFflFf") + "+400 click 255 576\n+60 click 347 350\n" +
        "until log beaten\n+160 screenshot beaten.png\n+1 press Enter\n+200 screenshot home.png\n"
        "+1 quit\n";
    ASSERT_EQ(journey.Run(script, "cheat"), 0) << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
}

TEST(Dungeon, AWarpABattleAndASwitchLieOnTheWayToTheStairs) {
    Journey journey;
    UseWay(journey, {u"始", u"送A", u"1", u"送a", u"敵", u"壁A", u"壁a", u"階"});
    const std::string script = FirstVisit + Walk("ff") +
                               // On the first visit nobody minds a battle that was given up.
                               "until log Battle : turn\n+60 click 255 576\n+60 click 347 350\n"
                               "until log back from a battle\n+90 screenshot back.png\n" +
                               Walk("f") + "+60 screenshot switch.png\n+1 press Enter\n+20 press Up\n+5 again\n" +
                               "until log floor 2\n+1 quit\n";
    ASSERT_EQ(journey.Run(script, "cheat"), 0) << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
}

/// A battle takes them away with the rest of the story's screen.
TEST(Dungeon, TheSystemButtonsAnswerAlsoAfterABattle) {
    Journey journey;
    UseWay(journey, {u"始", u"敵", u"M1"});
    journey.ChangeScript("QuestMessageSelect",
                         "label start\ndungeon-talk-open\ndungeon-text 1\n牆上有抓痕。\n\nevent-end\n");
    ASSERT_EQ(journey.Run(FirstVisit + Walk("f") +
                              "until log Battle : turn\n+60 click 255 576\n+60 click 347 350\n"
                              "until log back from a battle\n+90 press Up\n+150 screenshot text.png\n"
                              "+1 press Backspace\n+60 screenshot backlog.png\n+1 quit\n",
                          "cheat"),
              0)
        << journey.Output();
    constexpr std::uint32_t X = 250, Y = 300;  // a wall, then the backlog's dark ground
    EXPECT_LT(journey.GetScreenshot("backlog.png").At(X, Y).Green(),
              journey.GetScreenshot("text.png").At(X, Y).Green() / 2);
}

/// One fight before the next bonus battle.
TEST(Dungeon, AQuestsEnemyBringsNoBonusBattleNearer) {
    constexpr std::int32_t Always = 100;
    std::vector<SBTTable> bonuses{{.width = 1}, {.weights = {Always, Always, Always, Always}, .width = 1}};
    Journey journey;
    UseWay(journey, {u"始", u"0"});
    journey.ChangeData("data/DG/BT_TABLE.bin", TableOf(bonuses));
    journey.ChangeScript("QuestExec",
                         "label start\nquest-party \"Rats on the Stairs\", 100\n"
                         "dungeon-battles-to-bonus rv\nadd rv, 1000\nask-setting rv\nevent-end\n");
    journey.BeginStory("heroines-create\nparty-join 0\njump search in below\n");
    ASSERT_EQ(journey.Run(ToStory + "until log floor 1\n+150 press Up\nuntil log Battle : turn\n+1 hold Ctrl\n"
                                    "+20 click 724 576\n+10 click 330 576\n+10 again\nuntil log ends with 0\n"
                                    "until log val=1001\n+1 quit\n"),
              0)
        << journey.Output();
}

/// The first fight brings a false omen, which lasts for more than one.
TEST(Dungeon, AnOmenGoesOnAfterAPause) {
    constexpr std::int32_t Always = 100;
    std::vector<SBTTable> bonuses{{.width = 9},
                                  {.weights = {Always, Always, Always, Always}, .width = 1, .fakeOmen = Always}};
    Journey journey;
    UseWay(journey, {u"始", u"敵"});
    journey.ChangeData("data/DG/BT_TABLE.bin", TableOf(bonuses));
    journey.BeginStory("heroines-create\nparty-join 0\njump search in below\n");
    const std::string win =
        "+150 press Up\nuntil log Battle : turn\n+1 hold Ctrl\n+20 click 724 576\n+10 click 330 576\n+10 again\n"
        "until log back from a battle\n+1 release Ctrl\n";
    ASSERT_EQ(journey.Run(ToStory + "until log floor 1\n+150 screenshot calm.png\n" + win + "+300 kill\n"), 0)
        << journey.Output();
    ASSERT_EQ(journey.Run("until title\n+60 press Enter\nuntil log floor 1\n+150 screenshot omen.png\n" + win +
                          "+300 screenshot later.png\n+1 quit\n"),
              0)
        << journey.Output();
    constexpr std::uint32_t X = 10, Y = 60;  // the frame
    const D3DCOLOR omen = journey.GetScreenshot("omen.png").At(X, Y);
    EXPECT_NE(omen, journey.GetScreenshot("calm.png").At(X, Y));
    EXPECT_EQ(omen, journey.GetScreenshot("later.png").At(X, Y));
}

TEST(Dungeon, APortalLeadsDownAndABellLeadsHome) {
    Journey journey;
    const std::string script = Enter +
                               "+90 press Up\n+5 press Enter\n+150 press Up\n+5 press Left\n+3 press Enter\n"
                               "until log floor 6\n"
                               "+200 click 660 338\n+60 press Right\n+5 press Enter\n+30 press Enter\n"
                               // Outside: a line, then the way home.
                               "+250 press Enter\n+90 press Up\n+5 press Enter\nuntil title\n+1 quit\n";
    ASSERT_EQ(journey.Run(script, "cheat"), 0) << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
}

TEST(Dungeon, LeadsHomeAlsoBehindATrader) {
    Journey journey;
    UseWay(journey, {u"始", u"M1"});
    journey.ChangeScript("QuestMessageSelect",
                         "label start\nshop-name \"港口雜貨店\"\nshop 0\ndungeon-leave\nevent-end\n");
    ASSERT_EQ(journey.Run(FirstVisit + "+1 press Up\n+200 press Escape\n+20 press Enter\n+300 press Enter\n"
                                       "until log 再下去一次\n+1 quit\n",
                          "cheat"),
              0)
        << journey.Output();
}

/// The arrow keys are the shop's, or choose an answer. Afterwards nothing that the script leaves behind hides the dungeon.
TEST(Dungeon, ThePartyStandsStillWhileAScriptHasThePlayersKeys) {
    const std::string answer = "+1 press Enter\n";
    const struct {
        std::string commands, close;
    } cases[] = {{"shop-name \"港口雜貨店\"\nshop 0\n", "+1 press Escape\n+20 press Enter\n"},
                 {"shop-name \"港口雜貨店\"\nshop 0\n", "+1 click 700 300 right\n+20 click 700 300 right\n"},
                 {"choose \"往前\", \"等一下\"\n", answer},
                 {"ask \"往前嗎？\"\n", answer}};
    std::optional<D3DCOLOR> walked;
    for (const auto& [commands, close] : cases) {
        SCOPED_TRACE(commands + close);
        Journey journey;
        journey.ChangeScript("DungeonKaiwa_Doukutu", "label VoiceSelect\n" + commands + "fade-out 0, 0\nevent-end\n");
        ASSERT_EQ(
            journey.Run(OrdinaryVisit + Walk("llfbfbfbfbfbfbfbfb.") + "+1 screenshot before.png\n" + Walk("rfrf.") +
                            "+1 screenshot after.png\n" + close + Walk("..rf.") + "+1 screenshot gone.png\n+1 quit\n",
                        "cheat"),
            0)
            << journey.Output();
        constexpr std::uint32_t X = 250, Y = 460;  // wall or floor
        const D3DCOLOR before = journey.GetScreenshot("before.png").At(X, Y);
        EXPECT_EQ(journey.GetScreenshot("after.png").At(X, Y), before);
        const D3DCOLOR gone = journey.GetScreenshot("gone.png").At(X, Y);
        EXPECT_NE(gone, before);
        EXPECT_NE(gone, D3DCOLOR{0xFF000000}) << "the fade hides the dungeon";
        EXPECT_EQ(gone, walked.value_or(gone)) << "something else is there";
        walked = gone;
    }
}

/// A talk ends with choices when the party has already come to a chest, or to the stairs.
TEST(Dungeon, WhatLiesOnTheWayWaitsForTheAnswerToATalk) {
    constexpr std::int32_t Always = 100, Size = 9, Chests = 8;
    SEnemyChoiceTable room{.id = 1, .size = Size, .objects = 1 + Chests, .stairs = 1};
    room.stairsShown[2] = room.others[3] = room.treasureShown[3] = Always;
    std::vector<SEnemyChoiceTable> rooms{room, room};
    rooms[1].id = 2;
    const std::string left = "+18 hold Shift\n+1 press Left\n+18 release Shift\n";
    for (const std::string& way : {Walk("bb") + left, left + Walk("b") + left + Walk("bb")}) {
        SCOPED_TRACE(way);
        Journey journey;
        journey.ChangeData("data/DG/ENEMY_SYUTUGEN_TABLE_1.bin", TableOf(rooms));
        journey.BeginStory("heroines-create\nparty-join 0\njump cellar in below\n");
        journey.ChangeScript("DungeonKaiwa_Doukutu",
                             "label VoiceSelect\n牆上有抓痕。很深很深的抓痕，\n好像有什麼東西在這裡走過很多次。\n\n"
                             "choose \"左邊\", \"右邊\"\nadd rv, 1000\nask-setting rv\nevent-end\n");
        journey.ChangeScript("QuestExec", "label start\nask-setting 9\nevent-end\n");
        EXPECT_EQ(journey.Run(ToStory + "until log floor 1\n+150 move 400 590\n" + left + Walk("fbfbfbfbfbfb") + way +
                              "until log 右邊\n+100 press Down\n+5 press Enter\nuntil log val=1002\n"
                              "+100 press Enter\n+60 press Enter\nuntil log val=9\n+1 quit\n"),
                  0)
            << journey.Output();
    }
}

/// Its three potions are sold on the way, and one of them bought back.
TEST(Dungeon, AQuestIsTakenInTheShopAndReportedThere) {
    Journey journey;
    const std::string take =
        "+150 press Down\n+3 press Down\n+3 press Down\n+3 press Enter\n+20 press Down\n"
        "+3 press Enter\n+30 press Enter\n+30 press Escape\n+3 press Escape\n+3 press Escape\n";
    const std::string ringTheBell = "+100 click 660 338\n+60 press Right\n+5 press Enter\n+30 press Enter\n";
    const std::string sell =
        "+150 press Down\n+3 press Enter\n+20 press Enter\n+20 press Up\n+3 press Up\n"
        "+3 press Enter\n+30 press Escape\n";
    const std::string report = "+5 press Down\n+3 press Down\n+3 press Enter\n+20 press Down\n+3 press Enter\n";
    const std::string keep = "+30 press Escape\n+30 press Escape\n";  // it asks whether to give the quest up
    const std::string buyBack =
        "+5 press Up\n+3 press Up\n+3 press Up\n+3 press Enter\n+20 press Enter\n"
        "+20 press Enter\n+30 press Escape\n+5 press Down\n";
    const std::string script = Enter + "+90 press Up\n+5 press Up\n+5 press Enter\n" + take +
                               "+90 press Down\n+5 press Enter\nuntil log floor 1\n+150 press Enter\n" + ringTheBell +
                               "+250 press Enter\n+90 press Down\n+5 press Enter\n" + sell + report + keep + buyBack +
                               report + "+40 screenshot reward.png\n+1 quit\n";
    ASSERT_EQ(journey.Run(script, "cheat"), 0) << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    EXPECT_TRUE(journey.LogHas(u"quest 2 is reported")) << "after the delivery is complete again";
    EXPECT_TRUE(journey.LogHas(u"75 in the purse"));
}

TEST(Dungeon, ADamagedTableIsNamedToThePlayer) {
    constexpr int Failed = 1;
    const std::optional<std::string> missing, damaged = "not a table at all, though long enough for a header";
    std::vector<SKoteiMapData> impossible(SKoteiMapData::Size);
    impossible[0].cells[0] = u"敵？";
    const struct {
        std::string file;
        std::optional<std::string> content;
        std::string visit = FirstVisit;
    } cases[] = {{"DG/ENSYUTU_RARE_TABLE.bin", damaged},
                 {"DG/WALKFACE_TABLE.bin", "short"},
                 {"DG/DUNGEON_MAP_999.bin", missing},
                 {"DG/DUNGEON_MAP_999.bin", TableOf(impossible)},
                 {"DG/ENEMY_SYUTUGEN_DUNGEON_TABLE_1.bin", TableOf<SEnemyDungeonTable>({}), OrdinaryVisit},
                 {"DG/ENEMY_SYUTUGEN_TABLE_1.bin", TableOf<SEnemyChoiceTable>({{.id = 1}}), OrdinaryVisit},
                 {"dc/DNGApp01_001.bin", damaged}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.file);
        Journey journey;
        journey.ChangeData("data/" + c.file, c.content);
        EXPECT_EQ(journey.Run(c.visit, "cheat"), Failed) << journey.Output();
        EXPECT_TRUE(journey.LogHas(u"請重新安裝。\n\"" + FromUtf8(c.file).replace(2, 1, u".arc/")));
    }
}

TEST(Dungeon, LeadsOnAlthoughAnUpdateTookTheWayHome) {
    const std::string leave = "+1 click 660 338\n+60 press Enter\n+30 press Enter\n";
    const struct {
        std::string point, next;
    } cases[] = {{"recovery-point \"start\"\nlabel start\n", "until log val=7\n"}, {"", "until title\n"}};
    for (const auto& [point, next] : cases) {
        SCOPED_TRACE(next);
        Journey journey;
        journey.BeginStory("heroines-create\nparty-join 0\nitem-give \"歸途之鈴\", 2\n" + point +
                           "ask-setting 7\n海風帶著鹽味。\n\njump cellar in below\n");
        ASSERT_EQ(journey.Run(ToStory + "+100 press Enter\n+10 press Enter\nuntil log floor 1\n+200 close\n"
                                        "+20 press Left\n+2 press Enter\n"),
                  0)
            << journey.Output();
        journey.ChangeScript("below", "label start\nto-title\n");
        ASSERT_EQ(journey.Run("until title\n+60 press Enter\nuntil log floor 1\n+200 move 1 1\n" + leave + next +
                              "+1 quit\n"),
                  0)
            << journey.Output();
    }
}

/// Before its second floor is built.
TEST(Dungeon, AVisitIsOverWhenAScriptLeadsOutOfIt) {
    Journey journey;
    UseWay(journey, {u"始", u"階"});
    journey.BeginStory("heroines-create\nparty-join 0\nretry-point \"start\"\nlabel start\njump search in below\n");
    journey.ChangeScript("QuestExec",
                         "label start\ndungeon-floor rv\nif rv == 1 jump first\nretry\nlabel first\nevent-end\n");
    EXPECT_EQ(journey.Run(ToStory + "until log floor 1\n+150 press Up\n+150 press Enter\nuntil log repair\n"
                                    "until log floor 1\n+1 quit\n"),
              0)
        << journey.Output();
}

/// Although the lines before went on by themselves.
TEST(Dungeon, PagesWaitOnceAScriptAsksForIt) {
    Journey journey;
    UseWay(journey, {u"始", u"M1"});
    journey.BeginStory("heroines-create\nparty-join 0\njump search in below\n");
    journey.ChangeScript("QuestMessageSelect",
                         "label start\ndungeon-talk-open\n牆上有抓痕。\n\nask-setting 8\ndungeon-text 1\n"
                         "很深的抓痕。\n\nask-setting 9\ndungeon-text 1\n牆上有抓痕。\n\nask-setting 10\nevent-end\n");
    const std::string toTalk = ToStory + "until log floor 1\n+150 press Up\nuntil log val=8\n";
    ASSERT_EQ(journey.Run(toTalk + "+2000 quit\n"), 0) << journey.Output();
    EXPECT_FALSE(journey.LogHas(u"val=9"));
    EXPECT_EQ(journey.Run(toTalk + "+100 press F6\nuntil log val=10\n+1 quit\n"), 0)
        << "who reads automatically goes on";
}

TEST(Dungeon, HasRoomForAWholeScene) {
    Journey journey;
    UseWay(journey, {u"始", u"M1"});
    journey.BeginStory("heroines-create\nparty-join 0\njump search in below\n");
    journey.ChangeScript("QuestMessageSelect",
                         "label start\nbackground 0, 1, 0\nfigures 0, 1, 1, 1, 1, 225, 600, 1, 2, 2, 2, 575, 600\n"
                         "background-color 9, 4, 0, 0xFF0000\nask-setting 8\nwait 2000, 1\nevent-end\n");
    ASSERT_EQ(journey.Run(ToStory + "until log floor 1\n+150 press Up\nuntil log val=8\n+30 screenshot covered.png\n"
                                    "+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.GetScreenshot("covered.png").At(400, 300), D3DCOLOR{0xFF0000FF});
}

TEST(Dungeon, AQuestKnowsWhatLayOnTheFloor) {
    Journey journey;
    UseWay(journey, {u"始", u"M1"});
    journey.BeginStory("heroines-create\nparty-join 0\njump search in below\n");
    journey.ChangeScript("QuestExec",
                         "label start\nget-item-count rv, \"藥水\"\nadd rv, 1000\nask-setting rv\nevent-end\n");
    for (const std::string home : {"", "dungeon-leave\n"}) {
        journey.ChangeScript("QuestMessageSelect", "label start\nitem-give \"藥水\", 1\n" + home + "event-end\n");
        EXPECT_EQ(journey.Run(ToStory + "until log floor 1\n+150 press Up\nuntil log val=1001\n+1 quit\n"), 0)
            << journey.Output();
    }
}

/// The story has come there by a call, and so has the event in which the player saves.
TEST(Dungeon, TheStoryDoesNotReturnToAnEventThatWasSaved) {
    Journey journey;
    UseWay(journey, {u"始", u"M1"});
    journey.BeginStory(
        "heroines-create\nparty-join 0\nitem-give \"歸途之鈴\", 2\ncall search in below\n"
        "dungeon-visits rv\nadd rv, 1000\nask-setting rv\nto-title\n");
    journey.ChangeScript("QuestMessageSelect",
                         "label start\ndungeon-talk-open\ndungeon-text 1\ncall scratches\nask-setting 8\nevent-end\n"
                         "label scratches\n牆上有抓痕。\n\nreturn\n");
    ASSERT_EQ(journey.Run(ToStory + "until log floor 1\n+150 press Up\n+100 press F8\n+60 kill\n"), 0)
        << journey.Output();
    journey.ChangeScript("below", "label stairs\nreturn\n");
    ASSERT_EQ(journey.Run("until title\n+60 press Enter\nuntil log floor 1\n+200 click 660 338\n+60 press Enter\n"
                          "+30 press Enter\nuntil log val=1001\n+1 quit\n"),
              0)
        << journey.Output();
    EXPECT_FALSE(journey.LogHas(u"val=8"));
}

/// From the locked door over the foggy harbour and its shop to the key below the lighthouse, and on to an ending.
TEST(Dungeon, HoldsTheKeyOfTheLampRoom) {
    Journey journey;
    journey.BeginStory("heroines-create\nparty-join 0\nparty-join 1\njump door in below\n");
    const std::string toHarbour =
        ToStory +
        "+20 hold Ctrl\nuntil log 到燈塔底下找鑰匙\n+10 release Ctrl\n"
        "+30 press Enter\n+100 press Enter\n+60 press Enter\n+60 press Enter\n+60 press Enter\n";
    const std::string shop =
        "+300 press Up\n+5 press Up\n+5 press Enter\n+100 press Enter\n+200 screenshot shop.png\n"
        "+1 press Escape\n+5 press Escape\n";
    const std::string below =
        "+300 screenshot harbour.png\n+1 press Enter\n+100 press Enter\nuntil log floor 1\n+120 move 400 590\n";
    const std::string key =
        Walk("Fbbbrf.e..e.Flfrffl" + ToStairs) + "+100 screenshot stairs.png\n+1 press Right\n+5 press Enter\n";
    const std::string toTheEnd =
        "+200 screenshot key.png\n+5 hold Ctrl\nuntil log 打開燈室的門\n+10 release Ctrl\n+30 press Enter\n"
        "+5 hold Ctrl\nuntil log 把最珍貴的回憶\n+10 release Ctrl\n+30 press Enter\n"
        "+5 hold Ctrl\nuntil log 破關記錄\n+1 quit\n";
    ASSERT_EQ(journey.Run(toHarbour + shop + below + key + toTheEnd), 0) << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
}
