// Frames that equal the last one: nothing is drawn again, and whatever changes is seen all the same.
#include <epoxy/gl.h>

#include <chrono>
#include <cstring>
#include <functional>

#include "Direct3DPictures.h"
#include "direct3d/Image.h"

namespace {

constexpr D3DCOLOR Invisible = D3DCOLOR::Argb(0, 255, 255, 255);

class Direct3DStill : public Direct3DPictures {
protected:
    void SetUp() override {
        Direct3DPictures::SetUp();
        m_texture = MakeTexture(16, D3DPOOL_MANAGED);
        D3DXFillTexture(m_texture.get(), {0, 0, 1, 1});
        glGenQueries(1, &m_query);
        DrawFrame();
        DrawFrame();
    }

    /// A background, a picture and a small sign in a corner. Returns how many pixels OpenGL drew for it.
    GLuint DrawFrame(const std::function<void()>& between = [] {}) {
        glBeginQuery(GL_SAMPLES_PASSED, m_query);
        m_device->Clear(D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER, OpaqueBlack, 1, 0);
        m_device->SetTexture(0, nullptr);
        DrawQuad({0, 0, 800, 600}, Green);
        m_device->SetTexture(0, m_texture);
        DrawQuad({100, 100, 200, 200});
        m_device->SetTexture(0, nullptr);
        between();
        DrawQuad({700, 500, 710, 510}, m_sign);
        if (m_isSkipping) {
            m_device->SkipFrame();
        } else {
            EXPECT_EQ(m_device->Present(nullptr, nullptr), D3D_OK);
        }
        glEndQuery(GL_SAMPLES_PASSED);
        GLuint pixels = 0;
        glGetQueryObjectuiv(m_query, GL_QUERY_RESULT, &pixels);
        return pixels;
    }

    void ExpectPicture(D3DCOLOR picture) {
        const Pixels screen = Screen();
        EXPECT_EQ(screen.At(50, 50), Green);
        EXPECT_EQ(screen.At(150, 150), picture);
        EXPECT_EQ(screen.At(705, 505), m_sign);
        EXPECT_EQ(screen.At(720, 520), Green);
    }

    std::shared_ptr<IDirect3DTexture9> m_texture;
    D3DCOLOR m_sign = Red;
    bool m_isSkipping = false;

private:
    GLuint m_query = 0;
};

TEST_F(Direct3DStill, TheSameFrameIsNotDrawnAgain) {
    EXPECT_EQ(DrawFrame(), 0u);
    ExpectPicture(Blue);
}

TEST_F(Direct3DStill, ASmallChangeIsDrawnAlone) {
    m_sign = OpaqueWhite;
    const GLuint pixels = DrawFrame();
    EXPECT_GT(pixels, 0u);
    EXPECT_LT(pixels, 1000u);
    ExpectPicture(Blue);
}

TEST_F(Direct3DStill, ATextureThatChangedIsDrawn) {
    D3DXFillTexture(m_texture.get(), {1, 1, 1, 1});
    EXPECT_GT(DrawFrame(), 0u);
    ExpectPicture(OpaqueWhite);
}

TEST_F(Direct3DStill, ADrawShowsItsTextureAsItWasThen) {
    DrawFrame([&] {
        D3DXFillTexture(m_texture.get(), {1, 1, 1, 1});
        m_device->SetTexture(0, m_texture);
        DrawQuad({300, 100, 400, 200});
        m_device->SetTexture(0, nullptr);
    });
    ExpectPicture(Blue);
    EXPECT_EQ(Screen().At(350, 150), OpaqueWhite);
    DrawFrame();
    ExpectPicture(OpaqueWhite);
    EXPECT_EQ(Screen().At(350, 150), Green);
}

TEST_F(Direct3DStill, WhatElseCameOntoTheScreenGoesAgain) {
    std::shared_ptr<IDirect3DSurface9> screen;
    ASSERT_EQ(m_device->GetBackBuffer(0, 0, D3DBACKBUFFER_TYPE_MONO, screen), D3D_OK);
    const auto spill = [&] { m_device->ColorFill(screen.get(), nullptr, Red); };
    spill();
    DrawFrame();
    ExpectPicture(Blue);

    DrawFrame(spill);
    EXPECT_EQ(Screen().At(50, 50), Red);
    DrawFrame();
    ExpectPicture(Blue);
}

TEST_F(Direct3DStill, TheScreenCanBeReadWhileItIsDrawn) {
    for (int frame = 0; frame < 2; ++frame) {
        DrawFrame([&] {
            const Pixels half = Screen();
            EXPECT_EQ(half.At(150, 150), Blue);
            EXPECT_EQ(half.At(705, 505), Green);
        });
        ExpectPicture(Blue);
    }
    EXPECT_EQ(DrawFrame(), 0u);
}

TEST_F(Direct3DStill, OfSkippedFramesOnlyWhatIsReadIsDrawn) {
    const auto read = [&] { EXPECT_EQ(Screen().At(150, 150), OpaqueWhite); };
    for (const std::function<void()>& between : {std::function<void()>([] {}), std::function<void()>(read)}) {
        D3DXFillTexture(m_texture.get(), {1, 1, 1, 1});
        m_sign = OpaqueWhite;
        m_isSkipping = true;
        EXPECT_LE(DrawFrame(between), 800u * 600u + 100u * 100u) << "the sign is left out";
        m_isSkipping = false;
        DrawFrame();
        ExpectPicture(OpaqueWhite);
        D3DXFillTexture(m_texture.get(), {0, 0, 1, 1});
        DrawFrame();
        ExpectPicture(Blue);
    }
}

TEST_F(Direct3DStill, FramesKeepToTheScreensPaceThoughTheDriverDoesNotWait) {
    constexpr int Frames = 10, Shortest = 10;  // ms: no screen here is faster
    D3DPRESENT_PARAMETERS parameters{.PresentationInterval = D3DPRESENT_INTERVAL_ONE};
    ASSERT_EQ(m_device->Reset(parameters), D3D_OK);
    const auto start = std::chrono::steady_clock::now();
    for (int frame = 0; frame < Frames; ++frame) {
        m_device->Clear(D3DCLEAR_TARGET, frame % 2 == 0 ? Red : Green, 1, 0);
        EXPECT_EQ(m_device->Present(nullptr, nullptr), D3D_OK);
    }
    EXPECT_GE(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(Frames * Shortest));
}

TEST_F(Direct3DStill, IndexedPicturesAreComparedToo) {
    constexpr std::uint16_t Corners[] = {0, 1, 2, 2, 1, 3};
    const auto draw = [&] {
        const ScreenVertex corners[] = {{300, 100, 0, 1, m_sign, 0, 0, 0, 0},
                                        {400, 100, 0, 1, m_sign, 0, 0, 0, 0},
                                        {300, 200, 0, 1, m_sign, 0, 0, 0, 0},
                                        {400, 200, 0, 1, m_sign, 0, 0, 0, 0}};
        EXPECT_EQ(m_device->DrawIndexedPrimitiveUP(D3DPT_TRIANGLELIST, 4, 2, Corners, corners, sizeof corners[0]),
                  D3D_OK);
        EXPECT_EQ(m_device->DrawIndexedPrimitiveUP(D3DPT_TRIANGLELIST, 3, 2, Corners, corners, sizeof corners[0]),
                  D3DERR_INVALIDCALL);
    };
    EXPECT_GT(DrawFrame(draw), 0u);
    EXPECT_EQ(DrawFrame(draw), 0u);
    m_sign = OpaqueWhite;
    EXPECT_GT(DrawFrame(draw), 0u);
    EXPECT_EQ(Screen().At(399, 199), OpaqueWhite);
}

TEST_F(Direct3DStill, KeptVerticesAreDrawnWhenTheyChanged) {
    constexpr std::uint16_t Corners[] = {0, 1, 2};
    std::shared_ptr<IDirect3DVertexBuffer9> vertices;
    std::shared_ptr<IDirect3DIndexBuffer9> indexes;
    ASSERT_EQ(
        m_device->CreateVertexBuffer(3 * sizeof(ScreenVertex), 0, ScreenVertex::Format, D3DPOOL_MANAGED, vertices),
        D3D_OK);
    ASSERT_EQ(m_device->CreateIndexBuffer(sizeof Corners, 0, D3DPOOL_MANAGED, indexes), D3D_OK);
    const auto fill = [](auto& buffer, const auto& content) {
        void* to = nullptr;
        ASSERT_EQ(buffer->Lock(0, sizeof content, to, 0), D3D_OK);
        std::memcpy(to, &content, sizeof content);
        ASSERT_EQ(buffer->Unlock(), D3D_OK);
    };
    const auto paint = [&](D3DCOLOR color) {
        const ScreenVertex triangle[] = {{300, 100, 0, 1, color, 0, 0, 0, 0},
                                         {500, 100, 0, 1, color, 0, 0, 0, 0},
                                         {300, 300, 0, 1, color, 0, 0, 0, 0}};
        fill(vertices, triangle);
    };
    const auto draw = [&] {
        m_device->SetStreamSource(vertices, 0, sizeof(ScreenVertex));
        m_device->SetIndices(indexes);
        EXPECT_EQ(m_device->DrawIndexedPrimitive(D3DPT_TRIANGLELIST, 0, 0, 1), D3D_OK);
    };
    fill(indexes, Corners);
    paint(Red);
    EXPECT_GT(DrawFrame(draw), 0u);
    EXPECT_EQ(DrawFrame(draw), 0u);
    EXPECT_EQ(Screen().At(350, 150), Red);
    // A draw shows its vertices as they were then.
    DrawFrame([&] {
        draw();
        paint(OpaqueWhite);
    });
    EXPECT_EQ(Screen().At(350, 150), Red);
    EXPECT_GT(DrawFrame(draw), 0u);
    EXPECT_EQ(Screen().At(350, 150), OpaqueWhite);
}

TEST_F(Direct3DStill, SamplesThatStayAreAveragedOnce) {
    constexpr auto FourSamples = static_cast<D3DMULTISAMPLE_TYPE>(4);
    std::shared_ptr<IDirect3DSurface9> screen, samples;
    ASSERT_EQ(m_device->GetBackBuffer(0, 0, D3DBACKBUFFER_TYPE_MONO, screen), D3D_OK);
    ASSERT_EQ(m_device->CreateRenderTarget(800, 600, D3DFMT_X8R8G8B8, FourSamples, 0, false, samples), D3D_OK);
    ASSERT_EQ(m_device->SetRenderTarget(0, samples), D3D_OK);
    const auto show = [&] {
        EXPECT_EQ(m_device->StretchRect(samples.get(), nullptr, screen.get(), nullptr, D3DTEXF_LINEAR), D3D_OK);
    };
    const auto version = [&] { return static_cast<direct3d::Surface&>(*screen).GetImage().Version(); };
    DrawFrame();
    show();
    const std::uint64_t shown = version();
    EXPECT_EQ(DrawFrame(), 0u);
    show();
    EXPECT_EQ(version(), shown);

    m_sign = OpaqueWhite;
    DrawFrame();
    show();
    ExpectPicture(Blue);
    m_device->ColorFill(screen.get(), nullptr, Red);
    show();
    ExpectPicture(Blue);
}

/// The screen's corner goes into one texture, that into another with a sign on it, and this one back onto the screen.
TEST_F(Direct3DStill, WhatGoesThroughTexturesIsDrawnWhenItChanged) {
    constexpr auto FourSamples = static_cast<D3DMULTISAMPLE_TYPE>(4);
    std::shared_ptr<IDirect3DSurface9> screen, samples, depth, sampledDepth;
    ASSERT_EQ(m_device->GetBackBuffer(0, 0, D3DBACKBUFFER_TYPE_MONO, screen), D3D_OK);
    ASSERT_EQ(m_device->CreateRenderTarget(800, 600, D3DFMT_X8R8G8B8, FourSamples, 0, false, samples), D3D_OK);
    ASSERT_EQ(m_device->GetDepthStencilSurface(depth), D3D_OK);
    ASSERT_EQ(m_device->CreateDepthStencilSurface(800, 600, D3DFMT_D16, FourSamples, 0, false, sampledDepth), D3D_OK);
    const auto copy = MakeTexture(64, D3DPOOL_DEFAULT, D3DUSAGE_RENDERTARGET);
    const auto pass = MakeTexture(64, D3DPOOL_DEFAULT, D3DUSAGE_RENDERTARGET);
    D3DCOLOR sign = Red;
    std::int32_t left = 16;
    const auto glow = [&] {
        std::shared_ptr<IDirect3DSurface9> target;
        ASSERT_EQ(m_device->GetRenderTarget(0, target), D3D_OK);
        const RECT corner{100, 100, 200, 200};
        ASSERT_EQ(m_device->StretchRect(target.get(), &corner, Level(copy).get(), nullptr, D3DTEXF_NONE), D3D_OK);
        ASSERT_EQ(m_device->SetRenderTarget(0, Level(pass)), D3D_OK);
        m_device->Clear(D3DCLEAR_TARGET, OpaqueBlack, 1, 0);
        m_device->SetTexture(0, copy);
        DrawQuad({0, 0, 32, 64});
        m_device->SetTexture(0, nullptr);
        DrawQuad({left, 0, 32, 64}, sign);
        ASSERT_EQ(m_device->SetRenderTarget(0, target), D3D_OK);
        m_device->SetTexture(0, pass);
        DrawQuad({300, 100, 364, 164});
        m_device->SetTexture(0, nullptr);
    };
    const auto expect = [&](D3DCOLOR first, D3DCOLOR second) {
        EXPECT_EQ(Screen().At(305, 130), first);
        EXPECT_EQ(Screen().At(325, 130), second);
        EXPECT_EQ(Screen().At(350, 130), OpaqueBlack);
        ExpectPicture(Blue);
    };
    for (const auto& target : {screen, samples}) {
        const auto draw = [&] {
            const GLuint pixels = DrawFrame(glow);
            if (target == samples) {
                EXPECT_EQ(m_device->StretchRect(samples.get(), nullptr, screen.get(), nullptr, D3DTEXF_LINEAR), D3D_OK);
            }
            return pixels;
        };
        ASSERT_EQ(m_device->SetRenderTarget(0, target), D3D_OK);
        ASSERT_EQ(m_device->SetDepthStencilSurface(target == samples ? sampledDepth : depth), D3D_OK);
        sign = Red;
        left = 16;
        EXPECT_GT(draw(), 0u);
        EXPECT_EQ(draw(), 0u);
        expect(Blue, Red);

        left = 0;  // the sign grows to the left, in the texture `pass`
        EXPECT_GT(draw(), 800u * 600u);
        expect(Red, Red);
        EXPECT_EQ(draw(), 0u);

        // What else comes into a texture between two frames, or into the picture that is copied, is seen as well.
        m_device->ColorFill(Level(pass).get(), nullptr, Green);
        EXPECT_GT(draw(), 0u);
        expect(Red, Red);
        left = 16;
        D3DXFillTexture(m_texture.get(), {1, 1, 1, 1});
        EXPECT_GT(draw(), 0u);
        EXPECT_EQ(Screen().At(305, 130), OpaqueWhite);
        D3DXFillTexture(m_texture.get(), {0, 0, 1, 1});
    }
}

/// A window takes what lies below it, made small, and shows it beside the original.
TEST_F(Direct3DStill, ACopyOutOfTheUnfinishedPictureStaysWhileNothingBelowItChanges) {
    const auto copy = MakeTexture(64, D3DPOOL_DEFAULT, D3DUSAGE_RENDERTARGET);
    D3DCOLOR icon = Red;
    const auto window = [&] {
        std::shared_ptr<IDirect3DSurface9> target;
        ASSERT_EQ(m_device->GetRenderTarget(0, target), D3D_OK);
        const RECT below{100, 100, 200, 200}, half{0, 0, 50, 50};
        ASSERT_EQ(m_device->StretchRect(target.get(), &below, Level(copy).get(), &half, D3DTEXF_NONE), D3D_OK);
        m_device->SetTexture(0, copy);
        DrawQuad({300, 100, 364, 164});
        m_device->SetTexture(0, nullptr);
        DrawQuad({400, 100, 410, 110}, icon);
    };
    DrawFrame(window);
    DrawFrame(window);
    EXPECT_EQ(DrawFrame(window), 0u);
    icon = Green;
    EXPECT_LT(DrawFrame(window), 1000u) << "the icon alone";
    EXPECT_EQ(Screen().At(405, 105), Green);
    EXPECT_EQ(Screen().At(320, 120), Blue);

    D3DXFillTexture(m_texture.get(), {1, 1, 1, 1});
    DrawFrame(window);
    EXPECT_EQ(Screen().At(320, 120), OpaqueWhite) << "below the window";
    D3DXFillTexture(m_texture.get(), {0, 0, 1, 1});
    DrawFrame(window);
    m_device->ColorFill(Level(copy).get(), nullptr, Green);
    DrawFrame(window);
    EXPECT_EQ(Screen().At(320, 120), Blue) << "what somebody else put into the copy goes";
}

/// A window over a moving picture costs nothing while nobody looks; a copy that is made once is there later.
TEST_F(Direct3DStill, OfSkippedFramesCopiesAreMadeOnceOrWhenTheyAreSeen) {
    const auto copy = MakeTexture(1024, D3DPOOL_DEFAULT, D3DUSAGE_RENDERTARGET);
    const auto show = [&] {
        m_device->SetTexture(0, copy);
        DrawQuad({300, 100, 1324, 1124});
        m_device->SetTexture(0, nullptr);
    };
    const auto window = [&] {
        std::shared_ptr<IDirect3DSurface9> target;
        ASSERT_EQ(m_device->GetRenderTarget(0, target), D3D_OK);
        const RECT below{100, 100, 200, 200}, half{0, 0, 50, 50};
        ASSERT_EQ(m_device->StretchRect(target.get(), &below, Level(copy).get(), &half, D3DTEXF_LINEAR), D3D_OK);
        show();
    };
    m_isSkipping = true;
    DrawFrame();
    EXPECT_GT(DrawFrame(window), 0u);
    DrawFrame(show);
    DrawFrame([&] {
        show();
        EXPECT_EQ(Screen().At(320, 120), Blue) << "kept from two frames ago";
    });

    DrawFrame(window);
    D3DXFillTexture(m_texture.get(), {1, 1, 1, 1});
    EXPECT_EQ(DrawFrame(window), 0u);
    DrawFrame([&] {
        window();
        EXPECT_EQ(Screen().At(320, 120), OpaqueWhite);
    });
}

/// Without clearing, each frame adds to what the last one left in the texture.
TEST_F(Direct3DStill, WhatPilesUpInATextureGoesOn) {
    const auto pile = MakeTexture(64, D3DPOOL_DEFAULT, D3DUSAGE_RENDERTARGET);
    m_device->ColorFill(Level(pile).get(), nullptr, OpaqueBlack);
    const auto add = [&] {
        std::shared_ptr<IDirect3DSurface9> target;
        ASSERT_EQ(m_device->GetRenderTarget(0, target), D3D_OK);
        ASSERT_EQ(m_device->SetRenderTarget(0, Level(pile)), D3D_OK);
        m_device->SetRenderState(D3DRS_ALPHABLENDENABLE, 1);
        m_device->SetRenderState(D3DRS_DESTBLEND, D3DBLEND_ONE);
        DrawQuad({0, 0, 64, 64}, D3DCOLOR::Argb(0, 16, 0, 0));
        m_device->SetRenderState(D3DRS_ALPHABLENDENABLE, 0);
        ASSERT_EQ(m_device->SetRenderTarget(0, target), D3D_OK);
        m_device->SetTexture(0, pile);
        DrawQuad({300, 100, 364, 164});
        m_device->SetTexture(0, nullptr);
    };
    for (std::uint8_t frame = 1; frame <= 3; ++frame) {
        DrawFrame(add);
        EXPECT_EQ(Screen().At(330, 130), D3DCOLOR::Argb(255, static_cast<std::uint8_t>(16 * frame), 0, 0));
    }
}

TEST_F(Direct3DStill, WhatHasNoOpacityIsNotDrawn) {
    m_device->SetRenderState(D3DRS_ALPHATESTENABLE, 1);
    m_device->SetRenderState(D3DRS_ALPHAFUNC, D3DCMP_GREATEREQUAL);
    m_device->SetRenderState(D3DRS_ALPHAREF, 1);
    m_device->SetTextureStageState(0, D3DTSS_ALPHAOP, D3DTOP_MODULATE);
    m_device->SetTextureStageState(0, D3DTSS_ALPHAARG2, D3DTA_DIFFUSE);
    DrawFrame();
    EXPECT_EQ(DrawFrame([&] { DrawQuad({0, 0, 800, 600}, Invisible); }), 0u);
    ExpectPicture(Blue);
}

}  // namespace
