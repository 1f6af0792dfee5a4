#include "EsoSetPlay.h"

#include "EsoTest.h"

TEST_F(EsoTest, EventsSwitchLayersOnInSections) {
    SEsoEventSet events;
    for (const char* picture : {"red", "green"}) {
        const std::string source =
            std::string("layer main 800 600 1\nobject a\ntexture a ") + picture + ".png\nshow a\nmove a 400 300 0";
        ASSERT_EQ(EsoFileRead(MakeAnimation(source), u"main", {}, events.layers.emplace_back().file), EsoFileCode::Ok);
    }
    events.layers[0].position = {-200, 0, 0};
    events.events = {{.kind = EsoEventKind::Layer},
                     {.kind = EsoEventKind::Loop, .length = 100},
                     {.kind = EsoEventKind::ColorFade, .length = 10, .target = 1, .color = Red},
                     {.kind = EsoEventKind::Section, .startFrame = 40},
                     {.kind = EsoEventKind::Layer}};
    CEsoSetPlay player;
    player.Play(std::move(events), u"dgsg.arc");
    const auto step = [&](int frames) {
        bool ended = false;
        for (; frames > 0; --frames) {
            ended = player.Update(-1, false);
        }
        BeginOn(Black);
        TheEsoScene.Draw();
        return std::pair(ended, EndAndRead());
    };
    const auto [endedAtFirst, first] = step(38);
    EXPECT_FALSE(endedAtFirst);
    EXPECT_EQ(first.At(200, 300), Red);
    EXPECT_EQ(first.At(400, 300), Nothing);
    EXPECT_EQ(player.GetSpareObject(1).GetColor(), Red);
    const auto [endedLater, second] = step(5);
    EXPECT_FALSE(endedLater);
    EXPECT_EQ(second.At(200, 300), Nothing);
    EXPECT_EQ(second.At(400, 300), Green);
    const auto [ended, last] = step(40);
    EXPECT_TRUE(ended);
    EXPECT_EQ(last.At(400, 300), Nothing);
}
