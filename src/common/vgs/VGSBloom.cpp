#include "VGSBloom.h"

#include <utility>

#include "app/Log.h"
#include "directgraphics/QuadStates.h"
#include "directgraphics/SpriteVertex.h"
#include "window/GameWindow.h"

namespace {

constexpr SGsRectF Screen{0, 0, GameWindow::ClientWidth, GameWindow::ClientHeight};
constexpr std::uint32_t AllChannels = 0xF, Colors = 0x7;

struct Blending {
    D3DBLEND source, destination;
    bool isTransparent = true;
};
constexpr Blending Opaque{D3DBLEND_SRCALPHA, D3DBLEND_INVSRCALPHA, false};
constexpr Blending Transparent{D3DBLEND_SRCALPHA, D3DBLEND_INVSRCALPHA};
constexpr Blending Add{D3DBLEND_SRCALPHA, D3DBLEND_ONE};
constexpr Blending Multiply{D3DBLEND_ZERO, D3DBLEND_SRCCOLOR};

/// A texture that is drawn into and from.
struct Canvas {
    std::shared_ptr<IDirect3DTexture9> texture;
    std::shared_ptr<IDirect3DSurface9> surface;
    SGsRectF area;

    HRESULT Take(const CVGSTexture& from) {
        texture = from.GetTexture();
        if (!texture) {
            return LogFail(E_INVALIDARG);
        }
        D3DSURFACE_DESC desc;
        TRY(LogHr(texture->GetLevelDesc(0, desc)));
        area = {0, 0, static_cast<float>(desc.Width), static_cast<float>(desc.Height)};
        return LogHr(texture->GetSurfaceLevel(0, surface));
    }
};

/// Draws elsewhere for a while. However that ends, the device goes on where it was.
class Detour {
public:
    explicit Detour(IDirect3DDevice9& device) : m_device(device) {}
    ~Detour() {
        MayFail(Return());
        m_device.SetRenderState(D3DRS_COLORWRITEENABLE, AllChannels);
        m_device.SetSamplerState(0, D3DSAMP_ADDRESSU, D3DTADDRESS_WRAP);
        m_device.SetSamplerState(0, D3DSAMP_ADDRESSV, D3DTADDRESS_WRAP);
        m_device.SetTexture(0, nullptr);
    }
    Detour(const Detour&) = delete;
    Detour& operator=(const Detour&) = delete;

    HRESULT Begin(IDirect3DSurface9& copy) {
        TRY(LogHr(m_device.GetViewport(m_viewport)));
        TRY(LogHr(m_device.GetRenderTarget(0, m_target)));
        const RECT screen{0, 0, GameWindow::ClientWidth, GameWindow::ClientHeight};
        return LogHr(m_device.StretchRect(m_target.get(), &screen, &copy, nullptr, D3DTEXF_NONE));
    }
    HRESULT Return() {
        if (!m_target) {
            return S_OK;
        }
        TRY(LogHr(m_device.SetRenderTarget(0, std::exchange(m_target, nullptr))));
        return LogHr(m_device.SetViewport(m_viewport));
    }

private:
    IDirect3DDevice9& m_device;
    std::shared_ptr<IDirect3DSurface9> m_target;
    D3DVIEWPORT9 m_viewport;
};

void SetStates(IDirect3DDevice9& device) {
    GsSetQuadStates(device);
    device.SetFVF(SGsSpriteVertex::Format);
    device.SetRenderState(D3DRS_SHADEMODE, D3DSHADE_GOURAUD);
    device.SetRenderState(D3DRS_FILLMODE, D3DFILL_SOLID);
    device.SetRenderState(D3DRS_FOGENABLE, false);
    // Without alpha: the textures stay opaque, and each pass has the weight that it should.
    device.SetRenderState(D3DRS_COLORWRITEENABLE, Colors);
    for (const auto& [state, value] : {std::pair(D3DTSS_COLOROP, std::uint32_t{D3DTOP_MODULATE}),
                                       {D3DTSS_COLORARG1, D3DTA_TEXTURE},
                                       {D3DTSS_COLORARG2, D3DTA_DIFFUSE},
                                       {D3DTSS_ALPHAOP, D3DTOP_MODULATE},
                                       {D3DTSS_ALPHAARG1, D3DTA_TEXTURE},
                                       {D3DTSS_ALPHAARG2, D3DTA_DIFFUSE}}) {
        device.SetTextureStageState(0, state, value);
    }
    device.SetTextureStageState(1, D3DTSS_COLOROP, D3DTOP_DISABLE);
    device.SetSamplerState(0, D3DSAMP_ADDRESSU, D3DTADDRESS_MIRROR);
    device.SetSamplerState(0, D3DSAMP_ADDRESSV, D3DTADDRESS_MIRROR);
}

void SetFilter(IDirect3DDevice9& device, D3DTEXTUREFILTERTYPE filter) {
    device.SetSamplerState(0, D3DSAMP_MAGFILTER, filter);
    device.SetSamplerState(0, D3DSAMP_MINFILTER, filter);
}

/// The whole texture, stretched over the area.
HRESULT Draw(IDirect3DDevice9& device, const Canvas& from, const SGsRectF& area, const Blending& blending,
             std::uint8_t alpha = 255) {
    constexpr std::uint32_t LeastAlpha = 16;

    device.SetRenderState(D3DRS_SRCBLEND, blending.source);
    device.SetRenderState(D3DRS_DESTBLEND, blending.destination);
    device.SetRenderState(D3DRS_ALPHABLENDENABLE, blending.isTransparent);
    device.SetRenderState(D3DRS_ALPHATESTENABLE, blending.isTransparent);
    device.SetRenderState(D3DRS_ALPHAFUNC, D3DCMP_GREATEREQUAL);
    device.SetRenderState(D3DRS_ALPHAREF, LeastAlpha);
    device.SetTexture(0, from.texture);
    const GsQuad<SGsSpriteVertex> quad =
        GsMakeQuad<SGsSpriteVertex>(area.Moved(GsPixelShift, GsPixelShift), {0, 0, 1, 1}, D3DCOLOR::From(White, alpha));
    return LogHr(device.DrawPrimitiveUP(D3DPT_TRIANGLELIST, 2, quad.data(), sizeof quad.front()));
}

/// Bright parts stay bright, the others go dark.
HRESULT Square(IDirect3DDevice9& device, const Canvas& picture, const Canvas& squared) {
    constexpr D3DCOLOR Gray = D3DCOLOR::Argb(255, 64, 64, 64);

    TRY(LogHr(device.SetRenderTarget(0, squared.surface)));
    TRY(LogHr(device.Clear(D3DCLEAR_TARGET, Gray, 1, 0)));
    TRY(Draw(device, picture, picture.area, Opaque));
    TRY(Draw(device, picture, picture.area, Multiply));
    TRY(LogHr(device.SetRenderTarget(0, picture.surface)));
    return Draw(device, squared, squared.area, Transparent);
}

/// Draws one texture into the other, moved to and fro by ever smaller steps.
HRESULT Smear(IDirect3DDevice9& device, const Canvas& from, const Canvas& to, std::uint8_t blur, float x, float y) {
    constexpr std::uint8_t Before = 64, Behind = 32;

    TRY(LogHr(device.SetRenderTarget(0, to.surface)));
    for (float distance = blur; distance >= 1; --distance) {
        TRY(Draw(device, from, from.area.Moved(-distance * x, -distance * y), Transparent, Before));
        TRY(Draw(device, from, from.area.Moved(distance * x, distance * y), Transparent, Behind));
    }
    return S_OK;
}

/// Twice as bright.
HRESULT Double(IDirect3DDevice9& device, const Canvas& picture, const Canvas& doubled) {
    TRY(LogHr(device.SetRenderTarget(0, doubled.surface)));
    TRY(Draw(device, picture, picture.area, Transparent));
    return Draw(device, picture, picture.area, Add);
}

}  // namespace

/// `a` becomes the bright parts of the screen, blurred to the sides and then up and down; `b` is twice as bright. Then
/// `a` shades the screen, and `b` is added to it.
HRESULT CVGSBloom::Render(IDirect3DDevice9& device, const CVGSTexture& first, const CVGSTexture& second) const {
    Canvas a, b;
    TRY(a.Take(first));
    TRY(b.Take(second));
    Detour detour(device);
    TRY(detour.Begin(*a.surface));
    SetStates(device);
    SetFilter(device, D3DTEXF_POINT);
    TRY(Square(device, a, b));
    TRY(Smear(device, a, b, blur, 1, 0));
    TRY(Smear(device, b, a, blur, 0, 1));
    SetFilter(device, D3DTEXF_LINEAR);
    TRY(Double(device, a, b));
    TRY(detour.Return());
    if (shade > 0) {
        TRY(Draw(device, a, Screen, Transparent, shade));
    }
    return power > 0 ? Draw(device, b, Screen, Add, static_cast<std::uint8_t>(power * 255 / 256)) : S_OK;
}

void CVGSBloom::ExchangeOwn(IVGSFields& fields) {
    std::uint8_t reserved = 0;
    fields.Value(blur);
    fields.Value(power);
    fields.Value(shade);
    fields.Value(reserved);
}
