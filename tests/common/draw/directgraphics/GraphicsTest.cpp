#include "directgraphics/Graphics.h"

#include <thread>

#include "TestGraphics.h"
#include "direct3d/Direct3DX.h"
#include "directgraphics/GsSprite.h"

namespace {

constexpr D3DCOLOR Red{0xFFFF0000};
constexpr D3DCOLOR Nothing{0xFF000000};

class GraphicsTest : public GraphicsFixture {
protected:
    /// A pixel of the texture, drawn on a black screen.
    D3DCOLOR Draw(const CVTexture& texture) {
        CGsSprite sprite;
        sprite.Allocate(1);
        sprite.SetTexture(&texture);
        BeginOn(Black);
        sprite.AddSimple(0, 0, std::nullopt);
        sprite.FlushTo(TheGraphics);
        return EndAndRead().At(3, 3);
    }

    void MakeLinked() {
        PaintTexture(m_image, 64, [](std::uint32_t, std::uint32_t) { return Red; });
        ASSERT_EQ(TheGraphics.CreateVTextureFromImage(m_texture, m_image), S_OK);
    }

    CSTexture m_image;
    std::unique_ptr<CVTexture> m_texture;
};

}  // namespace

TEST_F(GraphicsTest, TexturesSurviveASwitchToFullScreenAndBack) {
    MakeLinked();
    std::unique_ptr<CVTexture> target;
    ASSERT_EQ(TheGraphics.CreateVTexture(target, 64, 1, BackBufferFormat, true), S_OK);
    target->FillColor(1, 0, 0, 1);
    std::string calls;
    TheGraphics.SetDeviceCallbacks([&](CGraphics&) { return calls += "lost ", true; },
                                   [&](CGraphics&) { return calls += "reset ", true; });

    for (const DisplayMode mode : {DisplayMode::FullScreen, DisplayMode::Window}) {
        ASSERT_EQ(TheGraphics.ChangeDisplayMode(mode, false), S_OK);
        EXPECT_EQ(TheGraphics.GetDisplayMode(), mode);
        EXPECT_TRUE(TheGraphics.WasDeviceReset());
        EXPECT_EQ(TheGraphics.GetWidth(), 800u);
        EXPECT_EQ(Draw(*m_texture), Red);
        EXPECT_EQ(Draw(*target), Nothing) << "A picture without a source comes back transparent";
    }
    EXPECT_EQ(calls, "lost reset lost reset ");
    TheGraphics.SetDeviceCallbacks(nullptr, nullptr);
}

TEST_F(GraphicsTest, AFailedModeChangeCanBeTriedAgain) {
    TheGraphics.SetDeviceCallbacks([](CGraphics&) { return false; }, nullptr);
    EXPECT_EQ(TheGraphics.ChangeDisplayMode(DisplayMode::Window, true), E_FAIL);
    TheGraphics.SetDeviceCallbacks(nullptr, nullptr);
    EXPECT_EQ(TheGraphics.ChangeDisplayMode(DisplayMode::Window, true), S_OK);
    BeginOn(Black);
    EndAndRead();
}

TEST_F(GraphicsTest, ATemporaryReleaseWaitsForTheEndOfTheFrame) {
    MakeLinked();
    EXPECT_EQ(m_texture->RequestTemporaryRelease(), S_OK);
    EXPECT_EQ(m_texture->RequestTemporaryRelease(), S_OK);
    EXPECT_TRUE(TheGraphics.IsTemporaryReleasePending());
    EXPECT_EQ(Draw(*m_texture), Red);

    ASSERT_EQ(TheGraphics.ProcessTemporaryReleases(), S_OK);
    EXPECT_FALSE(TheGraphics.IsTemporaryReleasePending());
    EXPECT_FALSE(m_texture->IsCreated());
    EXPECT_EQ(m_texture->RequestTemporaryRelease(), S_FALSE);

    // It stays away through a reset.
    ASSERT_EQ(TheGraphics.ChangeDisplayMode(DisplayMode::Window, true), S_OK);
    EXPECT_FALSE(m_texture->IsCreated());
    ASSERT_EQ(m_texture->RestoreTemporaryRelease(), S_OK);
    EXPECT_EQ(Draw(*m_texture), Red);
}

TEST_F(GraphicsTest, AnswersOtherThreadsWithoutTouchingTheDevice) {
    MakeLinked();
    std::thread([&] {
        EXPECT_EQ(TheGraphics.BeginScene(), E_WRONG_STATE);
        EXPECT_EQ(TheGraphics.ChangeDisplayMode(DisplayMode::FullScreen, false), E_WRONG_STATE);
        EXPECT_EQ(m_texture->Update(true), S_FALSE);
        D3DLOCKED_RECT locked;
        EXPECT_EQ(m_image.LockRect(locked), D3DERR_INVALIDCALL);

        // But it may make and fill pictures.
        CSTexture other;
        ASSERT_EQ(other.CreateSystemMemory(TheGraphics, 32), S_OK);
        EXPECT_EQ(other.LockRect(locked), S_OK);
        EXPECT_EQ(other.UnlockRect(), S_OK);
        std::unique_ptr<CVTexture> video;
        EXPECT_EQ(TheGraphics.CreateVTexture(video, 32, 1, DefaultTextureFormat, false), S_OK);
    }).join();
    EXPECT_EQ(Draw(*m_texture), Red);
}

TEST_F(GraphicsTest, DrawsThroughAnAntiAliasedTarget) {
    SGraphicsSettings settings = TestGraphicsSettings(*m_window);
    settings.multiSampleType = static_cast<D3DMULTISAMPLE_TYPE>(4);
    ASSERT_EQ(TheGraphics.Create(*m_direct3d, *m_window, settings), S_OK);
    MakeLinked();
    for (int round = 0; round < 2; ++round) {
        Draw(*m_texture);
        CSSurface captured;
        ASSERT_EQ(captured.CreateSystemMemory(TheGraphics, 800, 600), S_OK);
        ASSERT_EQ(TheGraphics.CopyBackBufferToSurface(captured.GetSurface().get()), S_OK);
        EXPECT_EQ(ReadPixels(captured.GetSurface()).At(3, 3), Red);
        EXPECT_EQ(TheGraphics.Present(), S_OK);
        ASSERT_EQ(TheGraphics.ChangeDisplayMode(DisplayMode::Window, true), S_OK);
    }
}

TEST_F(GraphicsTest, ChecksWhatItIsCreatedWith) {
    SGraphicsSettings settings = TestGraphicsSettings(*m_window);
    settings.filterIndex = 7;
    EXPECT_EQ(TheGraphics.Create(*m_direct3d, *m_window, settings), E_INVALIDARG);
    EXPECT_NE(TheGraphics.GetDevice(), nullptr);

    settings.filterIndex = 6;
    ASSERT_EQ(TheGraphics.Create(*m_direct3d, *m_window, settings), S_OK);
    EXPECT_EQ(TheGraphics.GetMinFilter(), D3DTEXF_ANISOTROPIC);
    EXPECT_EQ(TheGraphics.ResolveTextureFormat(DefaultTextureFormat), D3DFMT_A8R8G8B8);
    EXPECT_EQ(TheGraphics.ResolveTextureFormat(BackBufferFormat), TheGraphics.GetBackBufferFormat());
    EXPECT_NE(TheGraphics.GetBackBufferFormat(), D3DFMT_UNKNOWN);
}

TEST_F(GraphicsTest, TexturesMayOutliveTheDevice) {
    MakeLinked();
    TheGraphics.Release();
    EXPECT_FALSE(m_texture->IsCreated());
    EXPECT_EQ(m_image.GetLinkedVTexture(0), nullptr);
    EXPECT_EQ(m_texture->Update(), S_FALSE);
    EXPECT_FALSE(TheGraphics.ReleaseVTexture(m_texture));
    EXPECT_EQ(TheGraphics.BeginScene(), E_FAIL);
    EXPECT_EQ(TheGraphics.Present(), E_NOT_INITIALISED);
}

TEST_F(GraphicsTest, MapsScenePointsToTheScreen) {
    const D3DMATRIX screen = MakeScreenTransform(D3DXMatrixIdentity(), D3DXMatrixIdentity());
    const D3DVECTOR corner = D3DXVec3TransformCoord({-1, 1, 0.5f}, screen);
    const D3DVECTOR middle = D3DXVec3TransformCoord({0, 0, 0.5f}, screen);
    EXPECT_FLOAT_EQ(corner.x, 0);
    EXPECT_FLOAT_EQ(corner.y, 0);
    EXPECT_FLOAT_EQ(middle.x, 400);
    EXPECT_FLOAT_EQ(middle.y, 300);
    EXPECT_FLOAT_EQ(middle.z, 0);
}
