#include "EsoAnimation.h"

#include "AnimationWriter.h"
#include "StageTest.h"

class EsoAnimationTest : public StageTest {
protected:
    void SetUp() override {
        StageTest::SetUp();
        folder.Put("data/ef/red/dot.png", EncodePng({100, 100, [](int, int) { return Red; }}));
        folder.Put("data/ef/blue/dot.png", EncodePng({100, 100, [](int, int) { return Blue; }}));
        const std::vector<std::byte> file = MakeAnimation(
            "layer 出力 800 600 0.2\nobject a\ntexture a dot.png\nshow a\n0..0.2 move a 100 100 0 to 700 100 0\n");
        folder.Put("data/ef/red.eso", file);
        folder.Put("data/ef/blue.eso", file);
        CreatePicture(1);  // green, in the middle
    }
    void TearDown() override {
        StageTest::TearDown();
        EXPECT_EQ(EsoCountObjects(), 0u);
        EXPECT_EQ(TheEsoTextures.Count(), 0u);
        CEsoOnePlay::StaticRelease();
    }
    void Start(const SEsoEffectParam& param) {
        ASSERT_EQ(EsoEffectStart(effect, nullptr, 0x10, 0xF0000000, param), S_OK);
    }

    TaskSlot effect;
};

TEST_F(EsoAnimationTest, PlaysOverTheStageAndEnds) {
    Start({.name = u"red", .endWhenDone = true});
    Frame();
    const Pixels screen = Frame();
    EXPECT_EQ(screen.At(100, 100), Red);
    EXPECT_EQ(screen.At(410, 310), Green);
    for (int frame = 0; frame < 3; ++frame) {
        Frame(100);
    }
    EXPECT_FALSE(effect);
    EXPECT_EQ(Frame().At(410, 310), Green);
}

TEST_F(EsoAnimationTest, LoopsWithoutAnEmptyFrameUntilAnotherOneTakesItsPlace) {
    Start({.name = u"red", .loop = true, .endWhenDone = true});
    Frame();
    for (int frame = 0; frame < 15; ++frame) {
        const Pixels screen = Frame(33);
        bool isShown = false;
        for (int x = 100; x <= 700; x += 40) {
            isShown = isShown || screen.At(x, 100) == Red;
        }
        EXPECT_TRUE(isShown) << frame;
    }
    Start({.name = u"blue"});
    Frame();
    EXPECT_EQ(Frame().At(100, 100), Blue);
    effect->Deactivate();
    Frame();
}

TEST_F(EsoAnimationTest, OneThatIsMissingKeepsNobodyWaiting) {
    Start({.name = u"none", .loop = true});
    Frame();
    EXPECT_FALSE(effect);
    EXPECT_EQ(EsoEffectStart(effect, nullptr, 0, 0, {}), E_INVALIDARG);
}
