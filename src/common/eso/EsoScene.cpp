#include "EsoScene.h"

#include "app/Log.h"
#include "direct3d/Direct3DX.h"
#include "directgraphics/Graphics.h"

namespace {

void SetRenderStates(IDirect3DDevice9& device) {
    constexpr std::pair<D3DRENDERSTATETYPE, std::uint32_t> RenderStates[] = {
        {D3DRS_LIGHTING, false},        {D3DRS_SHADEMODE, D3DSHADE_FLAT},
        {D3DRS_ZENABLE, true},          {D3DRS_ZWRITEENABLE, true},
        {D3DRS_CULLMODE, D3DCULL_NONE}, {D3DRS_ALPHABLENDENABLE, true},
        {D3DRS_ALPHATESTENABLE, true},  {D3DRS_ALPHAREF, 0},
        {D3DRS_LASTPIXEL, true},        {D3DRS_ALPHAFUNC, D3DCMP_GREATER},
    };
    for (const auto& [state, value] : RenderStates) {
        device.SetRenderState(state, value);
    }
    device.SetTextureStageState(0, D3DTSS_COLORARG1, D3DTA_TEXTURE);
    device.SetTextureStageState(0, D3DTSS_COLORARG2, D3DTA_DIFFUSE);
    device.SetTextureStageState(0, D3DTSS_ALPHAARG1, D3DTA_TEXTURE);
    device.SetTextureStageState(0, D3DTSS_ALPHAARG2, D3DTA_DIFFUSE);
    device.SetSamplerState(0, D3DSAMP_MAGFILTER, D3DTEXF_LINEAR);
    device.SetSamplerState(0, D3DSAMP_MINFILTER, D3DTEXF_LINEAR);
    device.SetSamplerState(0, D3DSAMP_ADDRESSU, D3DTADDRESS_CLAMP);
    device.SetSamplerState(0, D3DSAMP_ADDRESSV, D3DTADDRESS_CLAMP);
}

/// Draws one pass of a tree. What comes last in the tree lies lowest: later siblings below earlier ones, children below
/// their parents.
class TreeDrawer {
public:
    TreeDrawer(IDirect3DDevice9& device, const D3DMATRIX& view, std::uint8_t pass)
        : m_device(device), m_view(view), m_pass(pass) {}

    void Draw(CTreeObjectLink& top) {
        CTreeObjectLink* node = &top;
        bool isShown = GoDown(node);
        for (;;) {
            if (isShown && node->Owner().pass == m_pass) {
                DrawObject(node->Owner());
            }
            if (node == &top) {
                return;
            }
            if (CTreeObjectLink* const previous = node->Previous()) {
                node = previous;
                isShown = GoDown(node);
            } else {
                node = node->Parent();
                isShown = true;
            }
        }
    }

private:
    /// Goes down to what is drawn first of a subtree. Stops at a node that isn't shown, and returns false.
    bool GoDown(CTreeObjectLink*& node) {
        while (SetViewport(node->Owner()) && !node->Owner().isTreeHidden) {
            if (!node->LastChild()) {
                return true;
            }
            node = node->LastChild();
        }
        return false;
    }

    bool SetViewport(const CTest3DObject& object) {
        return !object.viewport || Succeeded(LogHr(m_device.SetViewport(*object.viewport)));
    }

    void DrawObject(CTest3DObject& object) {
        if (m_hasScreenTransforms != object.isScreenObject) {
            static const D3DMATRIX Identity = D3DXMatrixIdentity();
            static const D3DMATRIX Projection = CEsoCamera::GetProjectionMatrix();
            m_device.SetTransform(D3DTS_VIEW, object.isScreenObject ? Identity : m_view);
            m_device.SetTransform(D3DTS_PROJECTION, object.isScreenObject ? Identity : Projection);
            m_hasScreenTransforms = object.isScreenObject;
        }
        object.DrawSelf(m_device);
    }

    IDirect3DDevice9& m_device;
    const D3DMATRIX& m_view;
    const std::uint8_t m_pass;
    std::optional<bool> m_hasScreenTransforms;
};

}  // namespace

CEsoScene TheEsoScene;

void CEsoScene::UpdateTree() {
    for (CTreeObjectLink* node = &root.transformLink; node; node = node->NextBelow(root.transformLink)) {
        node->Owner().Update();
    }
}

void CEsoScene::Draw() {
    UpdateTree();
    m_view = camera.GetViewMatrix();
    DrawPass(1);
    DrawPass(0);
}

void CEsoScene::DrawPass2() {
    DrawPass(2);
}

void CEsoScene::DrawPass(std::uint8_t pass) {
    IDirect3DDevice9* const device = TheGraphics.GetDevice();
    if (!device || !TheGraphics.SetFullViewport()) {
        LogFail(E_FAIL);
        return;
    }
    SetRenderStates(*device);
    TreeDrawer(*device, m_view, pass).Draw(root.drawLink);
}
