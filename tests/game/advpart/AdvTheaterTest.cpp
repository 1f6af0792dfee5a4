#include <cmath>

#include "TheaterTest.h"

#include "ExitErrorReport.h"

namespace {

constexpr std::string_view Actors =
    "actor 1, \"red.eso\", \"main\", \"\", 0, 0, 0\n"
    "actor 2, \"green.eso\", \"main\", \"\", 1, 0, 0\n"
    "actor-visible 1, 1\n";

class AdvTheaterTest : public TheaterTest {
protected:
    void SetUp() override {
        TheaterTest::SetUp();
        ASSERT_EQ(AdvTheaterCreate({theater, nullptr, 0, 0x4000000}), S_OK);
        CEsoOnePlay::SetArchive(u"ef\\petals.arc", u"ef");  // as an effect over the screen does
        Frame();
    }
    CAdvTheaterPlayer& Player() { return *AdvTheaterGetPlayer(theater); }
    CAdvTheaterEso& Actor(std::uint32_t id) { return *Player().FindActor(id); }
    /// Its first frame takes no time.
    void Play(const std::string& script) {
        const std::string name = "scene" + std::to_string(++m_scenes);
        PutTheaterScript(name, std::string(Actors) + script);
        ASSERT_EQ(Player().Start(FromUtf8(name)), S_OK);
        Frame(0);
    }

private:
    int m_scenes = 0;
};

std::string Describe(const D3DVECTOR& v) {
    const auto round = [](float value) { return std::to_string(std::lround(value)); };
    return round(v.x) + " " + round(v.y) + " " + round(v.z);
}

}  // namespace

TEST_F(AdvTheaterTest, MotionsLeadFromWhatAnActorIsToWhatHeShallBe) {
    const auto position = [](const CAdvTheaterEso& actor) { return Describe(actor.GetPosition()); };
    const auto rotation = [](const CAdvTheaterEso& actor) { return Describe(actor.GetRotation()); };
    const auto scale = [](const CAdvTheaterEso& actor) { return Describe(actor.GetScale() * 100); };
    const auto opacity = [](const CAdvTheaterEso& actor) { return std::to_string(std::lround(actor.GetOpacity())); };
    const struct {
        std::string command;
        std::string (*look)(const CAdvTheaterEso& actor);
        std::array<std::string, 4> shown;  // at the start, after a quarter of 200 ms, after a half, and at the end
    } cases[] = {
        {"actor-move 1, 100, 328, -40, 200", position, {"0 128 0", "25 178 -10", "50 228 -20", "100 328 -40"}},
        {"actor-move 1, 100, 328, -40, 0", position, {"100 328 -40", "100 328 -40", "100 328 -40", "100 328 -40"}},
        {"actor-move 1, 100, 328, -40, -5", position, {"100 328 -40", "100 328 -40", "100 328 -40", "100 328 -40"}},
        {"actor-scale 1, 300, 50, 200", scale, {"100 100 100", "150 88 100", "200 75 100", "300 50 100"}},
        {"actor-turn 1, 0, 18000, 4000, 200", rotation, {"0 0 0", "0 45 10", "0 90 20", "0 180 40"}},
        {"actor-fade 1, -5, 200", opacity, {"255", "191", "127", "0"}},
        {"actor-fade 1, 300, 200", opacity, {"255", "255", "255", "255"}},
        {"actor-walk 1, 20, 100, 100, 128, 0, 200", position, {"0 128 0", "25 148 0", "50 128 0", "100 128 0"}},
        {"actor-walk 1, 20, 0, 100, 128, 0, 200", position, {"0 128 0", "25 128 0", "50 128 0", "100 128 0"}},
        {"actor-walk 1, 20, 400, 100, 128, 0, 100", position, {"0 128 0", "50 131 0", "100 138 0", "100 148 0"}},
        {"actor-swing 1, 1000, 200, 2000, 400, 0, 0", rotation, {"0 0 0", "14 0 10", "20 0 0", "0 0 0"}},
        {"actor-swing 1, 1000, 40, 0, 0, 0, 0", rotation, {"0 0 0", "0 0 10", "0 0 0", "0 0 0"}},
        {"actor-rock 1, 1000, 1000, 200, 200", rotation, {"0 0 0", "0 0 5", "0 0 10", "0 0 0"}},
        {"actor-rock 1, 1000, 900, 100, 200", rotation, {"0 0 0", "0 0 0", "0 0 0", "0 0 0"}},
    };
    for (const auto& [command, look, shown] : cases) {
        SCOPED_TRACE(command);
        Play(command);
        EXPECT_EQ(look(Actor(1)), shown[0]);
        Frame(50);
        EXPECT_EQ(look(Actor(1)), shown[1]);
        Frame(50);
        EXPECT_EQ(look(Actor(1)), shown[2]);
        Frame(100);
        EXPECT_EQ(look(Actor(1)), shown[3]);
    }
}

TEST_F(AdvTheaterTest, CommandsWaitForWhatTheyBegan) {
    const struct {
        std::string script;
        int frames;    // of 100 ms, until the script has ended
        int skipping;  // the same while the player skips
    } cases[] = {
        {"actor-play 1\nactor-wait 1", 11, 1},
        {"actor-play 1\nactor-speech-wait 1", 6, 6},
        {"actor-play 1\nwait 700\nactor-speech-wait 1", 11, 6},  // the animation ends without another word
        {"actor-play 2\nactor-wait 2\nactor-speech-wait 2", 0, 0},
        {"actor-wait 1\nactor-speech-wait 1", 0, 0},
        {"actor-move 1, 5, 5, 5, 300", 4, 1},
        {"actor-fade 7, 5, 300", 0, 0},
        {"actor-swing 1, 500, 100, 0, 0, 0, 0\nactor-rest 1", 0, 0},
        {"actor-swap 1, 2, 1, 1, 300", 3, 1},
        {"actor-swap 1, 2, 1, 1, 0", 1, 1},
        {"actor-swap 1, 1, 1, 1, 300\nactor-swap 1, 7, 1, 1, 300", 0, 0},
        {"actor-camera 1, 1, 1, 1, 300", 4, 1},
        {"actor-camera 1, 2, 1, 1, 300", 0, 0},
        {"wait 300", 3, 1},
        {"wait -300", 1, 1},
        {"anchor 1", 1, 1},  // the story waits for another one
    };
    for (const auto& [script, frames, skipping] : cases) {
        for (const bool skips : {false, true}) {
            SCOPED_TRACE(script + (skips ? " skipping" : ""));
            Play(script);
            Player().SetSkip(skips);
            Player().RequestAnchor(9);
            int passed = 0;
            while (Player().IsWaitingForAnchor() && passed < 15) {
                Frame(100);
                ++passed;
            }
            EXPECT_EQ(passed, skips ? skipping : frames);
        }
    }
}

TEST_F(AdvTheaterTest, NearerActorsLieAboveFurtherOnesBeforeTheStage) {
    folder.Put(
        "data/btf/hall.vgs",
        AssembleScene("background wall color 0 0 255\ncamera main\nmaterial m\nmesh floor\n  plane m size 10 0 10\n"
                      "object floor mesh floor\n",
                      {}));
    folder.Put("data/btf/hall.wag", MakeWag(u"hall.wag", {}));
    for (const auto& [depth, upper] : {std::pair(-60, Red), std::pair(60, Green)}) {
        Play(
            "stage \"hall\", 0\nstage-wait\nstage-visible 1\nactor-visible 2, 1\n"
            "actor-move 1, 0, 128, " +
            std::to_string(depth) + ", 0");
        Frame();
        const Pixels screen = Frame();
        EXPECT_EQ(screen.At(400, 300), upper);
        EXPECT_EQ(screen.At(100, 100), Blue);
    }
}

TEST_F(AdvTheaterTest, WhatIsMissingIsToldAndPassedOver) {
    folder.Put("data/btf/blind.vgs", AssembleScene("background wall color 0 0 255", {}));
    folder.Put("data/btf/blind.wag", MakeWag(u"blind.wag", {}));
    const std::string missing[] = {
        "actor 3, \"none.eso\", \"main\", \"\", 0, 0, 0",
        "actor 3, \"red.eso\", \"main\", \"none.png\", 0, 0, 0",
        "stage \"none\", 0",
        "stage \"blind\", 0",
    };
    for (const std::string& command : missing) {
        PutTheaterScript("missing", command + "\nactor 4, \"red.eso\", \"main\", \"\", 0, 0, 0\n");
        ASSERT_EQ(Player().Start(u"missing"), S_OK);
        testing::internal::CaptureStderr();
        Player().Update(0);
        EXPECT_TRUE(testing::internal::GetCapturedStderr().starts_with("missing, 0x00000000: ")) << command;
        EXPECT_TRUE(Player().FindActor(4)) << command;
        Player().Unload();
    }
    EXPECT_EQ(Player().Start(u"none"), E_FILE_NOT_FOUND);
}

TEST_F(AdvTheaterTest, AnActorStandsWhereHisPictureHasItsOrigin) {
    std::vector<std::byte> picture = EncodePng({100, 200, [](int, int) { return Blue; }});
    AppendOrigin(picture, {20, 200});
    folder.Put("data/atsg/blue.png", picture);
    folder.Put("data/atcp/nobody.eso", MakeAnimation("layer main 800 600 1\nobject only"));
    Play(
        "actor 3, \"red.eso\", \"main\", \"blue.png\", 1, 0, 0\nactor-visible 1, 0\nactor-visible 3, 1\n"
        "actor-move 3, 0, 128, 0, 0\n"
        "actor 4, \"nobody.eso\", \"main\", \"blue.png\", 0, 0, 0\n"  // without an object that shows him
        "actor-turn 4, 0, 100, 0, 0");
    Frame();
    const Pixels screen = Frame();
    for (const auto& [x, y, color] : {std::tuple(385, 290, Blue), std::tuple(475, 110, Blue),
                                      std::tuple(375, 290, Nothing), std::tuple(385, 310, Nothing)}) {
        EXPECT_EQ(screen.At(x, y), color) << x << ", " << y;
    }
}

TEST_F(AdvTheaterTest, ItsScriptsNeitherJumpNorSpeak) {
    for (const char* const source : {"label a", "jump a", "> Good evening.", "actor-move 1"}) {
        EXPECT_THROW(PutTheaterScript("wrong", source), std::runtime_error) << source;
    }
}
