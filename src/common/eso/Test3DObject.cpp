#include "Test3DObject.h"

#include <algorithm>
#include <utility>

#include "app/Log.h"
#include "dialogs/MessageBox.h"
#include "direct3d/Direct3DX.h"

namespace {

std::size_t heldObjects = 0;
bool limitWasLogged = false;

/// Throws shadows onto the floor that figures stand on.
const D3DMATRIX& ShadowMatrix() {
    constexpr float Light[] = {0, -0.3f, 0.2f, 0};
    constexpr float Floor[] = {0, -1, 0, -128};
    static const D3DMATRIX matrix = D3DXMatrixShadow(Light, Floor);
    return matrix;
}

D3DCOLOR Multiply(D3DCOLOR a, D3DCOLOR b) {
    const auto channel = [](std::uint8_t x, std::uint8_t y) { return static_cast<std::uint8_t>(x * y / 255); };
    return D3DCOLOR::Argb(channel(a.Alpha(), b.Alpha()), channel(a.Red(), b.Red()), channel(a.Green(), b.Green()),
                          channel(a.Blue(), b.Blue()));
}

void SetBlend(IDirect3DDevice9& device, EsoBlend blend) {
    const bool adds = blend == EsoBlend::Add || blend == EsoBlend::Subtract;
    device.SetRenderState(D3DRS_BLENDOP, blend == EsoBlend::Subtract ? D3DBLENDOP_REVSUBTRACT : D3DBLENDOP_ADD);
    device.SetRenderState(D3DRS_SRCBLEND, D3DBLEND_SRCALPHA);
    device.SetRenderState(D3DRS_DESTBLEND, adds ? D3DBLEND_ONE : D3DBLEND_INVSRCALPHA);
}

/// Argument 1 is the texture, argument 2 the colour.
void SetCombine(IDirect3DDevice9& device, EsoCombine combine) {
    constexpr struct {
        D3DTEXTUREOP color, alpha;
    } Operations[] = {{D3DTOP_SELECTARG1, D3DTOP_SELECTARG1},
                      {D3DTOP_SELECTARG2, D3DTOP_SELECTARG2},
                      {D3DTOP_MODULATE, D3DTOP_MODULATE},
                      {D3DTOP_SELECTARG2, D3DTOP_MODULATE}};
    const auto& operation = Operations[static_cast<std::size_t>(combine) - 1];
    device.SetTextureStageState(0, D3DTSS_COLOROP, operation.color);
    device.SetTextureStageState(0, D3DTSS_ALPHAOP, operation.alpha);
}

}  // namespace

EsoObject EsoGetNewObject() {
    if (heldObjects < EsoObjectLimit) {
        ++heldObjects;
        return EsoObject(new CTest3DObject);
    }
    if (!std::exchange(limitWasLogged, true)) {
        DebugMsgBox(Here(), MB_ICONSTOP, u"オブジェクト確保できません。最大を超えました。");
    }
    return nullptr;
}

void EsoObjectReturn::operator()(CTest3DObject* object) const {
    delete object;
    --heldObjects;
    limitWasLogged = limitWasLogged && heldObjects != 0;
}

std::size_t EsoCountObjects() {
    return heldObjects;
}

void CTest3DObject::SetAlpha(float alpha) {
    const auto byte = static_cast<std::uint8_t>(alpha > 0 ? std::min(alpha, 1.0f) * 255 : 0);
    m_color = D3DCOLOR::Argb(byte, m_color.Red(), m_color.Green(), m_color.Blue());
}

void CTest3DObject::ShowTexture(std::shared_ptr<CTestTexture> texture) {
    m_texture = std::move(texture);
    if (!m_texture || m_texture->GetEdge() == 0) {
        return;
    }
    const SIZE size = m_texture->GetSize();
    const auto setSize = [&](CTest3DObject& object) {
        object.quad.SetSize(static_cast<float>(size.cx), static_cast<float>(size.cy),
                            static_cast<float>(m_texture->GetEdge()), object.isScreenObject);
    };
    setSize(*this);
    if (m_shadow) {
        m_shadow->m_texture = m_texture;
        setSize(*m_shadow);
    }
}

void CTest3DObject::SetQuads(const CEsoQuad& newQuad) {
    quad = newQuad;
    if (m_shadow) {
        m_shadow->quad = newQuad;
    }
}

void CTest3DObject::CastShadow(CTest3DObject& layer) {
    if (!m_shadow) {
        m_shadow = EsoGetNewObject();
        if (!m_shadow) {
            return;
        }
        m_shadow->m_isShadow = true;
        m_shadow->combine = EsoCombine::TextureShape;
        m_shadow->m_color = D3DCOLOR::From(Black, 255);
        m_shadow->pass = 1;
        m_shadow->isVisible = isVisible;
        m_shadow->SetParent(layer);
    }
    ShowTexture(m_texture);
}

void CTest3DObject::ShowPictureOf(const CTest3DObject& child) {
    if (child.m_texture || !m_shownChild) {
        m_shownChild = &child;
    }
    if (child.m_texture && child.m_texture != m_texture) {
        ShowTexture(child.m_texture);
    }
}

const CTest3DObject* CTest3DObject::FindShownChild() const {
    const CTreeObjectLink* child = m_shownChild ? drawLink.LastChild() : nullptr;
    while (child && &child->Owner() != m_shownChild) {
        child = child->Previous();
    }
    return child ? m_shownChild : nullptr;
}

const std::shared_ptr<CTestTexture>& CTest3DObject::GetShownTexture() const {
    const CTest3DObject* const parent = drawLink.ParentObject();
    return parent && parent->isNestedRoot ? parent->m_texture : m_texture;
}

void CTest3DObject::Update() {
    const CTest3DObject* const parent = transformLink.ParentObject();
    m_inheritedColor = parent && inheritsColor ? Multiply(m_color, parent->m_inheritedColor) : m_color;
    if (m_isShadow) {
        return;
    }
    const CTest3DMatrix* const base = parent ? &parent->matrix : nullptr;
    const D3DVECTOR origin =
        parent && hasFileParent ? D3DVECTOR{-parent->m_halfWidth, parent->m_halfHeight, 0} : D3DVECTOR{};
    if (isScreenObject) {
        matrix.UpdateScreen(base, origin, parent && parent->isScreenObject);
        return;
    }
    matrix.Update(base, origin);
    if (m_shadow) {
        UpdateShadow();
    }
}

void CTest3DObject::UpdateShadow() {
    constexpr float AboveFloor = 1;
    D3DMATRIX world = matrix.GetWorld();
    if (const CTest3DObject* const shown = FindShownChild()) {
        world.m[3][0] += shown->matrix.GetPosition().x;
    }
    world = D3DXMatrixMultiply(world, ShadowMatrix());
    world.m[3][1] += AboveFloor;
    m_shadow->matrix.SetWorld(world);
    m_shadow->SetAlpha(static_cast<float>(m_inheritedColor.Alpha()) / 255);
}

void CTest3DObject::DrawSelf(IDirect3DDevice9& device) {
    if (!isVisible || !isActive) {
        return;
    }
    if (combine != EsoCombine::Color) {
        const std::shared_ptr<CTestTexture>& shown = GetShownTexture();
        if (!shown || !shown->GetTexture()) {
            return;
        }
        device.SetTexture(0, shown->GetTexture());
    }
    device.SetTransform(D3DTS_WORLD, matrix.GetWorld());
    SetBlend(device, blend);
    SetCombine(device, combine);
    device.SetRenderState(D3DRS_ZFUNC, testsDepth ? D3DCMP_LESSEQUAL : D3DCMP_ALWAYS);
    quad.SetColor(m_inheritedColor);
    quad.Draw(device);
}
