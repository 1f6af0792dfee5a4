// Copies: frames read while they are drawn, conversions between formats, and updates of what changed.
#include "Direct3DPictures.h"

namespace {

class Direct3DCopy : public Direct3DPictures {
protected:
    std::shared_ptr<IDirect3DSurface9> Target() const {
        std::shared_ptr<IDirect3DSurface9> target;
        EXPECT_EQ(m_device->GetRenderTarget(0, target), D3D_OK);
        return target;
    }
};

TEST_F(Direct3DCopy, TakesTheHalfDrawnFrame) {
    const auto half = MakeTexture(1024, D3DPOOL_DEFAULT, D3DUSAGE_RENDERTARGET, D3DFMT_X8R8G8B8);
    const auto whole = MakeTexture(1024, D3DPOOL_DEFAULT, D3DUSAGE_RENDERTARGET);
    constexpr RECT Screen800{0, 0, 800, 600}, Screen400{0, 0, 400, 300};
    DrawQuad({0, 0, 800, 301}, Red);
    ASSERT_EQ(m_device->StretchRect(Target().get(), &Screen800, Level(half).get(), &Screen400, D3DTEXF_LINEAR), D3D_OK);
    ASSERT_EQ(m_device->StretchRect(Target().get(), &Screen800, Level(whole).get(), &Screen800, D3DTEXF_NONE), D3D_OK);
    DrawQuad({0, 0, 800, 600}, Blue);

    const Pixels small = ReadPixels(Level(half));
    EXPECT_EQ(small.At(399, 149), Red);
    EXPECT_TRUE(IsClose(small.At(399, 150), D3DCOLOR::Argb(255, 128, 0, 0)));  // One red row of two.
    EXPECT_EQ(small.At(399, 151), OpaqueBlack);
    EXPECT_EQ(ReadPixels(Level(whole)).At(799, 300), Red);
    EXPECT_EQ(ReadPixels(Level(whole)).At(0, 301), OpaqueBlack);
    EXPECT_EQ(Screen().At(0, 0), Blue);

    m_device->SetTexture(0, whole);  // And shows it again, upright.
    DrawQuad({0, 0, 1024, 1024});
    EXPECT_EQ(Screen().At(799, 300), Red);
    EXPECT_EQ(Screen().At(799, 301), OpaqueBlack);
}

TEST_F(Direct3DCopy, ConvertsFormatsInEveryDirection) {
    constexpr D3DCOLOR Color = D3DCOLOR::Argb(0, 255, 130, 0);
    struct Case {
        D3DFORMAT format;
        D3DCOLOR expected;
        int tolerance;
    };
    constexpr Case Cases[] = {
        {D3DFMT_A8R8G8B8, Color, 0},
        {D3DFMT_X8R8G8B8, D3DCOLOR::Argb(255, 255, 130, 0), 0},
        {D3DFMT_R5G6B5, D3DCOLOR::Argb(255, 255, 130, 0), 4},
        {D3DFMT_X1R5G5B5, D3DCOLOR::Argb(255, 255, 130, 0), 8},
        {D3DFMT_A1R5G5B5, Color, 8},
        {D3DFMT_A4R4G4B4, Color, 17},
        {D3DFMT_X4R4G4B4, D3DCOLOR::Argb(255, 255, 130, 0), 17},
    };
    std::shared_ptr<IDirect3DSurface9> memory, onDevice, narrowMemory, narrowOnDevice;
    m_device->CreateOffscreenPlainSurface(16, 16, D3DFMT_A8R8G8B8, D3DPOOL_SYSTEMMEM, memory);
    m_device->CreateOffscreenPlainSurface(16, 16, D3DFMT_A8R8G8B8, D3DPOOL_DEFAULT, onDevice);
    m_device->ColorFill(onDevice.get(), nullptr, Color);
    ASSERT_EQ(D3DXLoadSurfaceFromSurface(memory.get(), onDevice.get(), D3DX_FILTER_NONE), D3D_OK);

    for (const Case& test : Cases) {
        m_device->CreateOffscreenPlainSurface(16, 16, test.format, D3DPOOL_SYSTEMMEM, narrowMemory);
        m_device->CreateOffscreenPlainSurface(16, 16, test.format, D3DPOOL_DEFAULT, narrowOnDevice);
        for (const auto& source : {memory, onDevice}) {
            for (const auto& destination : {narrowMemory, narrowOnDevice}) {
                ASSERT_EQ(D3DXLoadSurfaceFromSurface(destination.get(), source.get(), D3DX_FILTER_NONE), D3D_OK);
                EXPECT_TRUE(IsClose(ReadPixels(destination).At(15, 15), test.expected, test.tolerance)) << test.format;
            }
        }
        ASSERT_EQ(m_device->StretchRect(onDevice.get(), nullptr, narrowOnDevice.get(), nullptr, D3DTEXF_NONE), D3D_OK);
        EXPECT_TRUE(IsClose(ReadPixels(narrowOnDevice).At(0, 0), test.expected, test.tolerance)) << test.format;
    }
}

TEST_F(Direct3DCopy, UpdatesOnlyWhatChanged) {
    const auto source = MakeTexture(64, D3DPOOL_SYSTEMMEM);
    const auto texture = MakeFilled(Blue, 64);
    D3DXFillTexture(source.get(), {1, 0, 0, 1});
    m_device->UpdateTexture(source.get(), texture.get());
    ASSERT_EQ(ReadPixels(Level(texture)).At(40, 40), Red);

    m_device->ColorFill(Level(texture).get(), nullptr, Blue);
    constexpr RECT First{4, 4, 8, 8}, Second{50, 50, 64, 64}, Unmarked{20, 20, 24, 24}, Outside{60, 60, 65, 64};
    D3DLOCKED_RECT locked;
    for (const RECT& area : {First, Second}) {
        ASSERT_EQ(source->LockRect(0, locked, &area, 0), D3D_OK);
        ASSERT_EQ(source->UnlockRect(0), D3D_OK);
    }
    ASSERT_EQ(source->LockRect(0, locked, &Unmarked, D3DLOCK_NO_DIRTY_UPDATE), D3D_OK);
    ASSERT_EQ(source->UnlockRect(0), D3D_OK);
    EXPECT_EQ(source->LockRect(0, locked, &Outside, 0), D3DERR_INVALIDCALL);
    ASSERT_EQ(m_device->UpdateTexture(source.get(), texture.get()), D3D_OK);

    const Pixels updated = ReadPixels(Level(texture));
    EXPECT_EQ(updated.At(4, 4), Red);
    EXPECT_EQ(updated.At(3, 4), Blue);
    EXPECT_EQ(updated.At(63, 50), Red);
    EXPECT_EQ(updated.At(22, 22), Blue);
    EXPECT_EQ(updated.At(30, 30), Blue);
}

TEST_F(Direct3DCopy, LocksWhatTheDeviceDrew) {
    DrawQuad({10, 10, 20, 20}, Red);
    D3DLOCKED_RECT locked;
    constexpr RECT Part{10, 10, 12, 12};
    ASSERT_EQ(Target()->LockRect(locked, &Part, 0), D3D_OK);
    auto* pixel = static_cast<D3DCOLOR*>(locked.pBits);
    EXPECT_EQ(*pixel, Red);
    *pixel = Green;
    ASSERT_EQ(Target()->UnlockRect(), D3D_OK);
    EXPECT_EQ(Screen().At(10, 10), Green);
    EXPECT_EQ(Screen().At(11, 10), Red);
}

TEST_F(Direct3DCopy, SamplesAreAveragedOnTheWayToTheScreen) {
    std::shared_ptr<IDirect3DSurface9> screen, samples, depth;
    m_device->GetBackBuffer(0, 0, D3DBACKBUFFER_TYPE_MONO, screen);
    constexpr auto FourSamples = static_cast<D3DMULTISAMPLE_TYPE>(4);
    ASSERT_EQ(m_direct3d->CheckDeviceMultiSampleType(0, D3DDEVTYPE_HAL, D3DFMT_X8R8G8B8, true, FourSamples), D3D_OK);
    ASSERT_EQ(m_device->CreateRenderTarget(800, 600, D3DFMT_X8R8G8B8, FourSamples, 0, false, samples), D3D_OK);
    ASSERT_EQ(m_device->CreateDepthStencilSurface(800, 600, D3DFMT_D16, FourSamples, 0, false, depth), D3D_OK);
    ASSERT_EQ(m_device->SetRenderTarget(0, samples), D3D_OK);
    ASSERT_EQ(m_device->SetDepthStencilSurface(depth), D3D_OK);
    m_device->Clear(D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER, OpaqueBlack, 1, 0);
    const ScreenVertex slope[] = {{-0.5f, -0.5f, 0, 1, OpaqueWhite, 0, 0, 0, 0},
                                  {99.5f, -0.5f, 0, 1, OpaqueWhite, 0, 0, 0, 0},
                                  {-0.5f, 49.5f, 0, 1, OpaqueWhite, 0, 0, 0, 0}};
    ASSERT_EQ(m_device->DrawPrimitiveUP(D3DPT_TRIANGLELIST, 1, slope, sizeof(ScreenVertex)), D3D_OK);
    ASSERT_EQ(m_device->StretchRect(samples.get(), nullptr, screen.get(), nullptr, D3DTEXF_LINEAR), D3D_OK);

    const Pixels resolved = ReadPixels(screen);
    std::size_t between = 0;
    for (const D3DCOLOR color : resolved.colors) {
        between += color != OpaqueWhite && color != OpaqueBlack;
    }
    EXPECT_GT(between, 20u);
    EXPECT_EQ(resolved.At(5, 5), OpaqueWhite);

    const auto half = MakeTexture(512, D3DPOOL_DEFAULT, D3DUSAGE_RENDERTARGET);
    constexpr RECT Half{0, 0, 400, 300};
    ASSERT_EQ(m_device->StretchRect(samples.get(), nullptr, Level(half).get(), &Half, D3DTEXF_LINEAR), D3D_OK);
    EXPECT_EQ(ReadPixels(Level(half)).At(2, 2), OpaqueWhite);
}

TEST_F(Direct3DCopy, ResetStartsAfresh) {
    m_device->SetRenderState(D3DRS_COLORWRITEENABLE, 0);
    D3DPRESENT_PARAMETERS parameters = TestPresentParameters(*m_window);
    const auto texture = MakeFilled(Green);
    ASSERT_EQ(m_device->Reset(parameters), D3D_OK);
    EXPECT_EQ(parameters.BackBufferFormat, D3DFMT_X8R8G8B8);
    m_device->SetRenderState(D3DRS_LIGHTING, 0);
    m_device->SetRenderState(D3DRS_CULLMODE, D3DCULL_NONE);
    m_device->SetFVF(ScreenVertex::Format);
    m_device->SetTexture(0, texture);
    DrawQuad({0, 0, 10, 10});
    EXPECT_EQ(Screen().At(5, 5), Green);
}

}  // namespace
