#include <gtest/gtest.h>

#include "BloomTexture.h"
#include "CharacterCode.h"
#include "CursorAnimation.h"
#include "TestGraphics.h"

using BloomTexture = GraphicsFixture;

TEST(CursorAnimation, ASmallPulseEndsBeforeABigOneBegins) {
    using State = CCursorAnimation::State;
    CCursorAnimation cursor;
    EXPECT_EQ(cursor.SetState(State{4}), E_INVALIDARG);
    cursor.SetState(State::SmallPulse);
    cursor.Update(150);
    EXPECT_EQ(cursor.GetValue(), 50);
    cursor.SetState(State::BigPulse);
    cursor.Update(10);
    EXPECT_LE(cursor.GetValue(), 50);
    cursor.Update(299);
    EXPECT_EQ(cursor.GetValue(), 0);
    cursor.Update(300);
    EXPECT_EQ(cursor.GetValue(), 100);
    cursor.SetState(State::Fade);
    cursor.Update(100);
    EXPECT_EQ(cursor.GetValue(), 250);
    cursor.Update(100);
    cursor.Update(1);
    EXPECT_EQ(cursor.GetValue(), 0);
    cursor.SetState(State::Fade);  // it is idle again by itself
    cursor.Update(100);
    EXPECT_EQ(cursor.GetValue(), 250);
}

TEST_F(BloomTexture, CanBeMadeAnewAndDrawnInto) {
    CBloomTexture texture;
    EXPECT_EQ(texture.GetTexture(), nullptr);
    ASSERT_EQ(texture.Create(TheGraphics), S_OK);
    ASSERT_EQ(texture.Create(TheGraphics), S_OK);
    std::shared_ptr<IDirect3DSurface9> surface;
    ASSERT_EQ(texture.GetTexture()->GetSurfaceLevel(0, surface), S_OK);
    EXPECT_EQ(TheGraphics.GetDevice()->SetRenderTarget(0, surface), S_OK);
}

TEST(CharacterCode, FourCharactersHaveOne) {
    EXPECT_EQ(GameGetCharacterCode(0), u"CH001a");
    EXPECT_EQ(GameGetCharacterCode(3), u"CH004a");
    EXPECT_TRUE(GameGetCharacterCode(4).empty());
}
