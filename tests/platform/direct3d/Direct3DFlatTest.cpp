// Flat drawing with vertices that are screen pixels: texels, clipping, blending and texture stages.
#include <epoxy/gl.h>

#include <thread>

#include "Direct3DPictures.h"

namespace {

class Direct3DFlat : public Direct3DPictures {};

D3DCOLOR TexelColor(std::uint32_t x, std::uint32_t y) {
    return D3DCOLOR::Argb(255, std::uint8_t(x * 16), std::uint8_t(y * 16), std::uint8_t((x ^ y) * 16));
}

/// Every texel of a 16 x 16 texture gets a colour of its own.
void FillTexels(IDirect3DTexture9& texture) {
    D3DLOCKED_RECT locked;
    ASSERT_EQ(texture.LockRect(0, locked, nullptr, 0), D3D_OK);
    for (std::uint32_t y = 0; y < 16; ++y) {
        auto* row =
            reinterpret_cast<D3DCOLOR*>(static_cast<std::byte*>(locked.pBits) + y * std::uint32_t(locked.Pitch));
        for (std::uint32_t x = 0; x < 16; ++x) {
            row[x] = TexelColor(x, y);
        }
    }
    ASSERT_EQ(texture.UnlockRect(0), D3D_OK);
}

/// Point sampling shows every texel on its own pixel, and nothing beside them.
void ExpectTexels(const Pixels& screen, POINT corner) {
    for (std::int32_t y = -1; y <= 16; ++y) {
        for (std::int32_t x = -1; x <= 16; ++x) {
            const bool isInside = x >= 0 && y >= 0 && x < 16 && y < 16;
            const D3DCOLOR expected = isInside ? TexelColor(std::uint32_t(x), std::uint32_t(y)) : OpaqueBlack;
            ASSERT_EQ(screen.At(corner.x + x, corner.y + y), expected) << x << ", " << y;
        }
    }
}

TEST_F(Direct3DFlat, ShowsEachTexelOfAQuadAtWholeCoordinates) {
    const auto source = MakeTexture(16, D3DPOOL_SYSTEMMEM);
    const auto texture = MakeTexture(16, D3DPOOL_DEFAULT);
    FillTexels(*source);
    ASSERT_EQ(m_device->UpdateTexture(source.get(), texture.get()), D3D_OK);
    m_device->SetTexture(0, texture);
    DrawQuad({100, 50, 116, 66});
    ExpectTexels(Screen(), {100, 50});

    EXPECT_EQ(m_device->Present(nullptr, nullptr), D3D_OK);
    ExpectTexels(Screen(), {100, 50});  // A screenshot may be taken after the frame, too.
}

TEST_F(Direct3DFlat, TexturesAreMadeAndFilledOnAnyThread) {
    std::shared_ptr<IDirect3DTexture9> kept, filled;
    std::thread([&] {
        kept = MakeTexture(16, D3DPOOL_DEFAULT);
        FillTexels(*kept);
        filled = MakeTexture(16, D3DPOOL_DEFAULT);
        EXPECT_EQ(D3DXFillTexture(filled.get(), {0, 1, 0, 1}), D3D_OK);
    }).join();
    m_device->SetTexture(0, kept);
    DrawQuad({100, 50, 116, 66});
    m_device->SetTexture(0, filled);
    DrawQuad({200, 50, 216, 66});
    const Pixels screen = Screen();
    ExpectTexels(screen, {100, 50});
    EXPECT_EQ(screen.At(205, 55), Green);

    std::thread([&] {  // What the device has already can't be fetched from elsewhere, but it can be given back.
        D3DLOCKED_RECT locked;
        EXPECT_EQ(kept->LockRect(0, locked, nullptr, 0), D3DERR_INVALIDCALL);
        kept.reset();
    })
        .join();
}

TEST_F(Direct3DFlat, AViewportCutsAndDoesNotScale) {
    ASSERT_EQ(m_device->SetViewport({.X = 110, .Y = 55, .Width = 20, .Height = 5}), D3D_OK);
    DrawQuad({100, 50, 200, 100}, Red);
    const Pixels screen = Screen();
    std::size_t count = 0;
    for (const D3DCOLOR color : screen.colors) {
        count += color == Red;
    }
    EXPECT_EQ(count, 100u);
    EXPECT_EQ(screen.At(110, 55), Red);
    EXPECT_EQ(screen.At(129, 59), Red);

    EXPECT_EQ(m_device->SetViewport({.X = 700, .Y = 0, .Width = 101, .Height = 600}), D3DERR_INVALIDCALL);
    EXPECT_EQ(m_device->SetViewport({.X = std::uint32_t(-10), .Y = 0, .Width = 20, .Height = 20}), D3DERR_INVALIDCALL);
    D3DVIEWPORT9 viewport;
    EXPECT_EQ(m_device->GetViewport(viewport), D3D_OK);
    EXPECT_EQ(viewport.X, 110u);
}

TEST_F(Direct3DFlat, Blends) {
    struct Case {
        const char* name;
        D3DBLEND source, destination;
        D3DBLENDOP operation;
        D3DCOLOR expected;
    };
    // A half-transparent colour over 0x808080.
    constexpr D3DCOLOR Drawn = D3DCOLOR::Argb(128, 200, 100, 0);
    constexpr Case Cases[] = {
        {"over", D3DBLEND_SRCALPHA, D3DBLEND_INVSRCALPHA, D3DBLENDOP_ADD, D3DCOLOR::Argb(255, 164, 114, 64)},
        {"add", D3DBLEND_SRCALPHA, D3DBLEND_ONE, D3DBLENDOP_ADD, D3DCOLOR::Argb(255, 228, 178, 128)},
        {"subtract", D3DBLEND_SRCALPHA, D3DBLEND_ONE, D3DBLENDOP_REVSUBTRACT, D3DCOLOR::Argb(255, 28, 78, 128)},
        {"multiply", D3DBLEND_DESTCOLOR, D3DBLEND_ZERO, D3DBLENDOP_ADD, D3DCOLOR::Argb(255, 100, 50, 0)},
        {"multiply from below", D3DBLEND_ZERO, D3DBLEND_SRCCOLOR, D3DBLENDOP_ADD, D3DCOLOR::Argb(255, 100, 50, 0)},
    };
    m_device->SetRenderState(D3DRS_ALPHABLENDENABLE, 1);
    m_device->SetTextureStageState(0, D3DTSS_ALPHAOP, D3DTOP_SELECTARG2);
    for (const Case& test : Cases) {
        m_device->Clear(D3DCLEAR_TARGET, D3DCOLOR::Argb(255, 128, 128, 128), 1, 0);
        m_device->SetRenderState(D3DRS_SRCBLEND, test.source);
        m_device->SetRenderState(D3DRS_DESTBLEND, test.destination);
        m_device->SetRenderState(D3DRS_BLENDOP, test.operation);
        DrawQuad({0, 0, 8, 8}, Drawn);
        EXPECT_TRUE(IsClose(Screen().At(4, 4), test.expected)) << test.name;
    }
}

TEST_F(Direct3DFlat, AlphaTestDropsPixels) {
    m_device->SetTextureStageState(0, D3DTSS_ALPHAOP, D3DTOP_SELECTARG2);
    m_device->SetRenderState(D3DRS_ALPHATESTENABLE, 1);
    m_device->SetRenderState(D3DRS_ALPHAFUNC, D3DCMP_GREATEREQUAL);
    m_device->SetRenderState(D3DRS_ALPHAREF, 128);
    DrawQuad({0, 0, 8, 8}, D3DCOLOR::Argb(127, 255, 0, 0));
    DrawQuad({8, 0, 16, 8}, D3DCOLOR::Argb(128, 255, 0, 0));
    m_device->SetRenderState(D3DRS_ALPHAREF, 1);
    DrawQuad({16, 0, 24, 8}, D3DCOLOR::Argb(1, 255, 0, 0));
    const Pixels screen = Screen();
    EXPECT_EQ(screen.At(4, 4), OpaqueBlack);
    EXPECT_EQ(screen.At(12, 4), Red);
    EXPECT_EQ(screen.At(20, 4), Red);
}

struct StageCase {
    const char* name;
    std::uint32_t operation, first, second;
    D3DCOLOR expected;
};

TEST_F(Direct3DFlat, StagesCombineTexturesAndColors) {
    constexpr D3DCOLOR Diffuse = D3DCOLOR::Argb(255, 200, 100, 0);
    const auto texture = MakeFilled(D3DCOLOR::Argb(51, 100, 200, 100));
    constexpr StageCase Cases[] = {
        {"texture", D3DTOP_SELECTARG1, D3DTA_TEXTURE, D3DTA_DIFFUSE, D3DCOLOR::Argb(255, 100, 200, 100)},
        {"colour", D3DTOP_SELECTARG2, D3DTA_TEXTURE, D3DTA_DIFFUSE, Diffuse},
        {"product", D3DTOP_MODULATE, D3DTA_TEXTURE, D3DTA_DIFFUSE, D3DCOLOR::Argb(255, 78, 78, 0)},
        {"double product", D3DTOP_MODULATE2X, D3DTA_TEXTURE, D3DTA_DIFFUSE, D3DCOLOR::Argb(255, 157, 157, 0)},
        {"sum", D3DTOP_ADD, D3DTA_TEXTURE, D3DTA_CURRENT, D3DCOLOR::Argb(255, 255, 255, 100)},
        {"by texture alpha", D3DTOP_BLENDTEXTUREALPHA, D3DTA_TEXTURE, D3DTA_CURRENT, D3DCOLOR::Argb(255, 180, 120, 20)},
        {"factor", D3DTOP_SELECTARG1, D3DTA_TFACTOR, D3DTA_CURRENT, D3DCOLOR::Argb(255, 1, 2, 3)},
    };
    m_device->SetTexture(0, texture);
    m_device->SetTextureStageState(0, D3DTSS_ALPHAOP, D3DTOP_DISABLE);
    m_device->SetRenderState(D3DRS_TEXTUREFACTOR, 0xFF010203);
    for (const StageCase& test : Cases) {
        m_device->SetTextureStageState(0, D3DTSS_COLOROP, test.operation);
        m_device->SetTextureStageState(0, D3DTSS_COLORARG1, test.first);
        m_device->SetTextureStageState(0, D3DTSS_COLORARG2, test.second);
        DrawQuad({0, 0, 8, 8}, Diffuse);
        EXPECT_TRUE(IsClose(Screen().At(4, 4), test.expected)) << test.name;
    }
}

/// The shape of one texture with the colours of another, as window layers are drawn.
TEST_F(Direct3DFlat, SecondTextureColorsTheShapeOfTheFirst) {
    m_device->SetTexture(0, MakeFilled(D3DCOLOR::Argb(128, 9, 9, 9)));
    m_device->SetTexture(1, MakeFilled(D3DCOLOR::Argb(7, 200, 100, 50)));
    m_device->SetRenderState(D3DRS_ALPHABLENDENABLE, 1);
    m_device->SetRenderState(D3DRS_SRCBLEND, D3DBLEND_SRCALPHA);
    m_device->SetRenderState(D3DRS_DESTBLEND, D3DBLEND_INVSRCALPHA);
    m_device->SetTextureStageState(0, D3DTSS_ALPHAOP, D3DTOP_MODULATE);
    m_device->SetTextureStageState(1, D3DTSS_COLOROP, D3DTOP_MODULATE);
    m_device->SetTextureStageState(1, D3DTSS_COLORARG2, D3DTA_DIFFUSE);
    DrawQuad({0, 0, 8, 8});
    EXPECT_TRUE(IsClose(Screen().At(4, 4), D3DCOLOR::Argb(255, 100, 50, 25)));
}

/// White, opaque in the part that fills the screen and invisible beside it.
void FillScreenPart(IDirect3DTexture9& texture, POINT hole) {
    D3DLOCKED_RECT locked;
    ASSERT_EQ(texture.LockRect(0, locked, nullptr, 0), D3D_OK);
    for (std::int32_t y = 0; y < 1024; ++y) {
        auto* row = reinterpret_cast<D3DCOLOR*>(static_cast<std::byte*>(locked.pBits) + y * locked.Pitch);
        for (std::int32_t x = 0; x < 1024; ++x) {
            const bool isOpaque = x < 800 && y < 600 && (x != hole.x || y != hole.y);
            row[x] = D3DCOLOR::From(White, isOpaque ? 255 : 0);
        }
    }
    ASSERT_EQ(texture.UnlockRect(0), D3D_OK);
}

TEST_F(Direct3DFlat, OnlyOpaquePicturesAreDrawnWithoutBlending) {
    constexpr POINT NoHole{-1, -1}, Hole{799, 300};
    m_device->SetRenderState(D3DRS_ALPHABLENDENABLE, 1);
    m_device->SetRenderState(D3DRS_SRCBLEND, D3DBLEND_SRCALPHA);
    m_device->SetRenderState(D3DRS_DESTBLEND, D3DBLEND_INVSRCALPHA);
    m_device->SetTextureStageState(0, D3DTSS_ALPHAOP, D3DTOP_MODULATE);
    m_device->SetTextureStageState(0, D3DTSS_ALPHAARG2, D3DTA_DIFFUSE);
    const auto texture = MakeTexture(1024, D3DPOOL_MANAGED);

    struct Case {
        const char* what;
        POINT hole;
        std::int32_t left;
        std::uint8_t alpha;
        bool blends;
        std::uint8_t right;  ///< What is seen at the right border, in the hole's row.
    };
    for (const Case& one : {Case{"opaque", NoHole, 0, 255, false, 255}, Case{"a hole", Hole, 0, 255, true, 0},
                            Case{"faded", NoHole, 0, 51, true, 51}, Case{"moved away", NoHole, -1, 255, true, 0},
                            Case{"moved in", NoHole, 1, 255, false, 255}}) {
        SCOPED_TRACE(one.what);
        FillScreenPart(*texture, one.hole);
        m_device->Clear(D3DCLEAR_TARGET, OpaqueBlack, 1, 0);
        m_device->SetTexture(0, texture);
        DrawQuad({one.left, 0, one.left + 1024, 1024}, D3DCOLOR::From(White, one.alpha));
        const Pixels screen = Screen();
        EXPECT_EQ(glIsEnabled(GL_BLEND) == GL_TRUE, one.blends);
        EXPECT_TRUE(IsClose(screen.At(799, 300), D3DCOLOR::Argb(255, one.right, one.right, one.right)));
    }
}

TEST_F(Direct3DFlat, AStateBlockBringsBackEverything) {
    std::shared_ptr<IDirect3DStateBlock9> block;
    ASSERT_EQ(m_device->CreateStateBlock(D3DSBT_ALL, block), D3D_OK);
    m_device->SetTexture(0, MakeFilled(Blue));
    m_device->SetRenderState(D3DRS_COLORWRITEENABLE, 4);
    m_device->SetViewport({.X = 5, .Y = 5, .Width = 1, .Height = 1});
    m_device->SetTextureStageState(0, D3DTSS_COLOROP, D3DTOP_SELECTARG1);
    ASSERT_EQ(block->Apply(), D3D_OK);
    DrawQuad({0, 0, 800, 600}, Red);
    const Pixels screen = Screen();
    EXPECT_EQ(screen.At(0, 0), Red);
    EXPECT_EQ(screen.At(799, 599), Red);
}

}  // namespace
