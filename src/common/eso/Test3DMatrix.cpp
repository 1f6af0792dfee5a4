#include "Test3DMatrix.h"

#include <cmath>

#include "direct3d/Direct3DX.h"

namespace {

/// Maps 400 by 300 pixels on each side of the centre to the device's unit square.
constexpr float ScreenScaleX = 0.0025f, ScreenScaleY = 0.0033334f;

/// The same as pivot, scale, rotation and translation one after the other.
D3DMATRIX Place(const D3DVECTOR& pivot, const D3DVECTOR& scale, const D3DVECTOR& degrees, const D3DVECTOR& position) {
    D3DMATRIX matrix = EsoEulerToMatrix(degrees);
    const float scales[] = {scale.x, scale.y, scale.z};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            matrix.m[row][column] *= scales[row];
        }
    }
    const D3DVECTOR moved = position - D3DXVec3TransformNormal(pivot, matrix);
    matrix.m[3][0] = moved.x;
    matrix.m[3][1] = moved.y;
    matrix.m[3][2] = moved.z;
    return matrix;
}

}  // namespace

D3DMATRIX EsoEulerToMatrix(const D3DVECTOR& degrees) {
    const D3DVECTOR radians = degrees * D3DXToRadian(1);
    const float sx = std::sin(radians.x), cx = std::cos(radians.x);
    const float sy = std::sin(radians.y), cy = std::cos(radians.y);
    const float sz = std::sin(radians.z), cz = std::cos(radians.z);
    return {{{cz * cy, sz * cx + cz * sy * sx, sz * sx - sy * cz * cx, 0},
             {-sz * cy, cz * cx - sz * sy * sx, sy * sz * cx + cz * sx, 0},
             {sy, -sx * cy, cx * cy, 0},
             {0, 0, 0, 1}}};
}

D3DVECTOR CTest3DMatrix::GetWholeRotation() const {
    return m_baseRotation + m_rotation;
}

void CTest3DMatrix::Update(const CTest3DMatrix* base, const D3DVECTOR& origin) {
    m_world = Place(m_pivot, m_scale, GetWholeRotation(), m_position + origin);
    if (base) {
        m_world = D3DXMatrixMultiply(m_world, base->m_world);
    }
}

void CTest3DMatrix::UpdateScreen(const CTest3DMatrix* base, const D3DVECTOR& origin, bool isBaseScreenObject) {
    const D3DVECTOR position{m_position.x + origin.x, origin.y - m_position.y, m_position.z + origin.z};
    m_local = Place({m_pivot.x, -m_pivot.y, m_pivot.z}, {m_scale.x, m_scale.y, 1}, GetWholeRotation(), position);
    if (base) {
        m_local = D3DXMatrixMultiply(m_local, isBaseScreenObject ? base->m_local : base->m_world);
    }
    if (base && isBaseScreenObject) {
        m_local.m[3][2] = 0;
    }
    m_world = D3DXMatrixMultiply(m_local, D3DXMatrixScaling(ScreenScaleX, ScreenScaleY, 1));
}
