#include <gtest/gtest.h>

#include "BloomTexture.h"
#include "TestGraphics.h"

using BloomTexture = GraphicsFixture;

TEST_F(BloomTexture, CanBeMadeAnewAndDrawnInto) {
    CBloomTexture texture;
    EXPECT_EQ(texture.GetTexture(), nullptr);
    ASSERT_EQ(texture.Create(TheGraphics), S_OK);
    ASSERT_EQ(texture.Create(TheGraphics), S_OK);
    std::shared_ptr<IDirect3DSurface9> surface;
    ASSERT_EQ(texture.GetTexture()->GetSurfaceLevel(0, surface), S_OK);
    EXPECT_EQ(TheGraphics.GetDevice()->SetRenderTarget(0, surface), S_OK);
}
