// Helpers beside the device: matrices and vectors (left-handed, row vectors; angles in radians) and copies between
// surfaces.
#pragma once

#include <functional>
#include <numbers>

#include "direct3d/Direct3D.h"

constexpr float D3DXToRadian(float degrees) {
    return degrees * (std::numbers::pi_v<float> / 180);
}

constexpr D3DVECTOR operator+(const D3DVECTOR& a, const D3DVECTOR& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
constexpr D3DVECTOR operator-(const D3DVECTOR& a, const D3DVECTOR& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
constexpr D3DVECTOR operator*(const D3DVECTOR& v, float factor) {
    return {v.x * factor, v.y * factor, v.z * factor};
}
float D3DXVec3Length(const D3DVECTOR& v);

D3DMATRIX D3DXMatrixIdentity();
D3DMATRIX D3DXMatrixMultiply(const D3DMATRIX& a, const D3DMATRIX& b);  ///< a first, then b.
D3DMATRIX D3DXMatrixTranslation(float x, float y, float z);
D3DMATRIX D3DXMatrixScaling(float x, float y, float z);
D3DMATRIX D3DXMatrixRotationX(float angle);
D3DMATRIX D3DXMatrixRotationY(float angle);
D3DMATRIX D3DXMatrixRotationZ(float angle);
D3DMATRIX D3DXMatrixRotationYawPitchRoll(float yaw, float pitch, float roll);  ///< Roll first, then pitch, then yaw.
D3DMATRIX D3DXMatrixInverse(const D3DMATRIX& matrix);  ///< The identity for a matrix that has no inverse.
/// Flattens what a light throws onto a plane (a, b, c, d). The light's w is 0 for a direction, 1 for a point.
D3DMATRIX D3DXMatrixShadow(const float (&light)[4], const float (&plane)[4]);
D3DMATRIX D3DXMatrixLookAtLH(const D3DVECTOR& eye, const D3DVECTOR& at, const D3DVECTOR& up);
D3DMATRIX D3DXMatrixPerspectiveFovLH(float fieldOfView, float aspect, float nearPlane, float farPlane);
/// The same by the size of the picture on the near plane.
D3DMATRIX D3DXMatrixPerspectiveLH(float width, float height, float nearPlane, float farPlane);
/// The point with w = 1, divided by the resulting w.
D3DVECTOR D3DXVec3TransformCoord(const D3DVECTOR& point, const D3DMATRIX& matrix);
/// A direction: without the matrix's translation.
D3DVECTOR D3DXVec3TransformNormal(const D3DVECTOR& direction, const D3DMATRIX& matrix);

inline constexpr std::uint32_t D3DX_FILTER_NONE = 1;
inline constexpr std::uint32_t D3DX_FILTER_LINEAR = 3;

/// Copies whole surfaces of any pool, converting the format. Without a filter only the common area is copied.
HRESULT D3DXLoadSurfaceFromSurface(IDirect3DSurface9* destination, IDirect3DSurface9* source, std::uint32_t filter);
/// Every texel of every level gets the colour.
HRESULT D3DXFillTexture(IDirect3DTexture9* texture, const D3DCOLORVALUE& color);
