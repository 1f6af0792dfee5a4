// What the tests of the drawing device share: colours, screen quads and filled textures.
#pragma once

#include "TestDevice.h"
#include "direct3d/Direct3DX.h"

inline constexpr D3DCOLOR Red = D3DCOLOR::Argb(255, 255, 0, 0);
inline constexpr D3DCOLOR Green = D3DCOLOR::Argb(255, 0, 255, 0);
inline constexpr D3DCOLOR Blue = D3DCOLOR::Argb(255, 0, 0, 255);
inline constexpr D3DCOLOR OpaqueWhite = D3DCOLOR::Argb(255, 255, 255, 255);
inline constexpr D3DCOLOR OpaqueBlack = D3DCOLOR::Argb(255, 0, 0, 0);

/// Equal up to the last bit, which drivers round as they like.
testing::AssertionResult IsClose(D3DCOLOR color, D3DCOLOR expected, int tolerance = 1);

struct ScreenVertex {
    static constexpr std::uint32_t Format = D3DFVF_XYZRHW | D3DFVF_DIFFUSE | D3DFVF_TEX2;
    float x, y, z, rhw;
    D3DCOLOR color;
    float u0, v0, u1, v1;
};

/// A black screen, prepared for flat drawing.
class Direct3DPictures : public DeviceFixture {
protected:
    void SetUp() override;

    /// Shows whole textures. As the drawing code does it: half a pixel off the corners.
    void DrawQuad(const RECT& area, D3DCOLOR color = OpaqueWhite);

    std::shared_ptr<IDirect3DTexture9> MakeTexture(std::uint32_t edge, D3DPOOL pool, std::uint32_t usage = 0,
                                                   D3DFORMAT format = D3DFMT_A8R8G8B8, std::uint32_t levels = 1);
    /// One that can be drawn from, in one colour.
    std::shared_ptr<IDirect3DTexture9> MakeFilled(D3DCOLOR color, std::uint32_t edge = 16);
    static std::shared_ptr<IDirect3DSurface9> Level(const std::shared_ptr<IDirect3DTexture9>& texture);
};
