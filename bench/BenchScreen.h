// A window and a drawing device for measurements that draw.
#pragma once

#include "directgraphics/Graphics.h"
#include "window/GameWindow.h"

struct BenchScreen {
    BenchScreen() = default;
    /// For what draws with TheGraphics, which is released by hand.
    explicit BenchScreen(CGraphics& used) : graphics(used) {}

    std::unique_ptr<GameWindow> window = GameWindow::Create(u"", {});
    std::shared_ptr<IDirect3D9> direct3D = Direct3DCreate9();
    CGraphics own;
    CGraphics& graphics = own;

    bool Open() { return OpenOn(graphics); }
    bool OpenOn(CGraphics& target) {
        SGraphicsSettings settings;
        settings.presentParams.BackBufferWidth = GameWindow::ClientWidth;
        settings.presentParams.BackBufferHeight = GameWindow::ClientHeight;
        settings.presentParams.Windowed = true;
        return window && direct3D && Succeeded(target.Create(*direct3D, *window, settings));
    }
};
