// A window and a drawing device for the lines that draw.
#pragma once

#include "directgraphics/Graphics.h"
#include "window/GameWindow.h"

struct BenchScreen {
    std::unique_ptr<GameWindow> window = GameWindow::Create(u"", {});
    std::shared_ptr<IDirect3D9> direct3D = Direct3DCreate9();
    CGraphics graphics;

    bool Open() { return OpenOn(graphics); }
    bool OpenOn(CGraphics& target) {
        SGraphicsSettings settings;
        settings.presentParams.BackBufferWidth = GameWindow::ClientWidth;
        settings.presentParams.BackBufferHeight = GameWindow::ClientHeight;
        settings.presentParams.Windowed = true;
        return window && direct3D && Succeeded(target.Create(*direct3D, *window, settings));
    }
};
