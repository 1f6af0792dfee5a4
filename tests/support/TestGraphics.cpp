#include "TestGraphics.h"

#include "directgraphics/LockedPixels.h"

SGraphicsSettings TestGraphicsSettings(GameWindow& window) {
    SGraphicsSettings settings;
    settings.presentParams = TestPresentParameters(window);
    return settings;
}

void TestScreen::OpenScreen() {
    m_window = GameWindow::Create(u"Test", {0, 0});
    ASSERT_NE(m_window, nullptr);
    m_direct3d = Direct3DCreate9();
    ASSERT_NE(m_direct3d, nullptr);
    ASSERT_EQ(TheGraphics.Create(*m_direct3d, *m_window, TestGraphicsSettings(*m_window)), S_OK);
}

void TestScreen::CloseScreen() {
    TheGraphics.Release();
    m_direct3d.reset();
    m_window.reset();
}

void TestScreen::BeginOn(COLORREF color) {
    TheGraphics.SetFullViewport();
    TheGraphics.ApplyDefaultStates();
    TheGraphics.SetDefaultTransforms();
    TheGraphics.SetClearColor(color);
    TheGraphics.Clear();
    ASSERT_EQ(TheGraphics.BeginScene(), S_OK);
}

Pixels TestScreen::EndAndRead() {
    EXPECT_EQ(TheGraphics.EndScene(), S_OK);
    return ReadScreen(*TheGraphics.GetDevice());
}

Pixels ReadPixels(const CTexture& texture) {
    std::shared_ptr<IDirect3DSurface9> surface;
    EXPECT_EQ(texture.GetSurfaceLevel(0, surface), S_OK);
    return ReadPixels(surface);
}

void PaintTexture(CSTexture& image, std::uint32_t edge,
                  const std::function<D3DCOLOR(std::uint32_t, std::uint32_t)>& at) {
    ASSERT_EQ(image.CreateSystemMemory(TheGraphics, edge, D3DFMT_A8R8G8B8), S_OK);
    const LockedPixels pixels(image);
    ASSERT_EQ(pixels.Result(), S_OK);
    for (std::uint32_t y = 0; y < edge; ++y) {
        auto* row = reinterpret_cast<D3DCOLOR*>(pixels.Row(static_cast<std::int32_t>(y)));
        for (std::uint32_t x = 0; x < edge; ++x) {
            row[x] = at(x, y);
        }
    }
}
