// A drawing device without a screen, and pictures of what it drew.
#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "direct3d/Direct3D.h"
#include "window/GameWindow.h"

/// So that a failed comparison shows a colour as it is written.
void PrintTo(const D3DCOLOR& color, std::ostream* stream);

/// A surface's pixels, row 0 at the top.
struct Pixels {
    std::uint32_t width = 0;
    std::uint32_t height = 0;
    std::vector<D3DCOLOR> colors;

    /// Opaque black outside.
    D3DCOLOR At(std::int32_t x, std::int32_t y) const;
    /// Whether any pixel in the area has exactly this colour.
    bool Has(D3DCOLOR color, const RECT& area) const;
};

/// Reads any surface, converted to A8R8G8B8.
Pixels ReadPixels(const std::shared_ptr<IDirect3DSurface9>& surface);
/// The frame as drawn so far: render target 0.
Pixels ReadScreen(IDirect3DDevice9& device);
/// Writes the frame as drawn so far where a developer can look at it. False when the file can't be written.
bool SavePng(IDirect3DDevice9& device, const std::string& path);
bool SavePng(const Pixels& pixels, const std::string& path);

/// The present parameters that the game uses, for a window.
D3DPRESENT_PARAMETERS TestPresentParameters(GameWindow& window);

/// A window and a device of its own for each test.
class DeviceFixture : public testing::Test {
protected:
    void SetUp() override;
    void TearDown() override;

    Pixels Screen() const { return ReadScreen(*m_device); }

    std::unique_ptr<GameWindow> m_window;
    std::shared_ptr<IDirect3D9> m_direct3d;
    std::shared_ptr<IDirect3DDevice9> m_device;
};
