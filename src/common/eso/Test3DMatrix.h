// Where a scene object stands. A point goes through its pivot, scale, rotation and position, then through its parent.
#pragma once

#include "direct3d/Direct3D.h"

/// Degrees; a point turns about z first, then about y, then about x.
D3DMATRIX EsoEulerToMatrix(const D3DVECTOR& degrees);

class CTest3DMatrix {
public:
    void SetPosition(const D3DVECTOR& position) { m_position = position; }
    void SetScale(const D3DVECTOR& scale) { m_scale = scale; }
    void SetPivot(const D3DVECTOR& pivot) { m_pivot = pivot; }
    /// Added to the base rotation. GetRotation returns it without that.
    void SetRotation(const D3DVECTOR& degrees) { m_rotation = degrees; }
    void SetBaseRotation(const D3DVECTOR& degrees) { m_baseRotation = degrees; }

    const D3DVECTOR& GetPosition() const { return m_position; }
    const D3DVECTOR& GetScale() const { return m_scale; }
    const D3DVECTOR& GetPivot() const { return m_pivot; }
    const D3DVECTOR& GetRotation() const { return m_rotation; }
    D3DVECTOR GetWholeRotation() const;

    /// For an object in space. The origin is added to the position.
    void Update(const CTest3DMatrix* base, const D3DVECTOR& origin);
    /// For an object on the screen, in pixels from its centre, y downward.
    void UpdateScreen(const CTest3DMatrix* base, const D3DVECTOR& origin, bool isBaseScreenObject);

    const D3DMATRIX& GetWorld() const { return m_world; }
    /// Holds until the next update.
    void SetWorld(const D3DMATRIX& world) { m_world = world; }

private:
    D3DVECTOR m_position, m_rotation, m_baseRotation, m_pivot, m_scale{1, 1, 1};
    D3DMATRIX m_local;  // a screen object's place in pixels, for its children
    D3DMATRIX m_world;
};
