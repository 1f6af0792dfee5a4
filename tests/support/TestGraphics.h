// TheGraphics on a device without a screen, and small pictures to draw with it.
#pragma once

#include "TestDevice.h"
#include "directgraphics/Graphics.h"

/// What the game asks for, with point sampling.
SGraphicsSettings TestGraphicsSettings(GameWindow& window);

/// TheGraphics on a window, for fixtures. Drawing goes between BeginScene and EndScene, as in the game.
class TestScreen {
public:
    void OpenScreen();
    void CloseScreen();

    /// Begins a scene on a screen of one colour, in the default states.
    void BeginOn(COLORREF color);
    /// Ends the scene; the frame as drawn so far.
    Pixels EndAndRead();

    std::unique_ptr<GameWindow> m_window;
    std::shared_ptr<IDirect3D9> m_direct3d;
};

class GraphicsFixture : public testing::Test, protected TestScreen {
protected:
    void SetUp() override { OpenScreen(); }
    void TearDown() override { CloseScreen(); }
};

Pixels ReadPixels(const CTexture& texture);

/// A system texture of A8R8G8B8 whose texel at (x, y) is what the function says.
void PaintTexture(CSTexture& image, std::uint32_t edge,
                  const std::function<D3DCOLOR(std::uint32_t, std::uint32_t)>& at);
