#include "VGSCamera.h"

#include <cmath>

#include "direct3d/Direct3DX.h"

namespace {

constexpr float Aspect = 4.0f / 3;

}  // namespace

D3DMATRIX CVGSCamera::MakeView() const {
    const float roll = D3DXToRadian(m_roll);
    return D3DXMatrixLookAtLH(m_eye + m_shift, m_at + m_shift, {std::sin(roll), std::cos(roll), 0});
}

D3DMATRIX CVGSCamera::MakeProjection() const {
    return D3DXMatrixPerspectiveFovLH(lens.fieldOfView, Aspect, lens.nearPlane, lens.farPlane);
}

void CVGSCamera::Apply(IDirect3DDevice9& device) const {
    device.SetTransform(D3DTS_PROJECTION, MakeProjection());
    ApplyView(device);
}

void CVGSCamera::ApplyView(IDirect3DDevice9& device) const {
    device.SetTransform(D3DTS_VIEW, MakeView());
}
