#pragma once

#include "VGSIO.h"
#include "direct3d/Direct3D.h"

/// Scene files hold a camera's lens; where it stands is up to the program.
class CVGSCamera final : public CVGSIO {
public:
    static constexpr std::uint32_t Kind = MakeTag("CAME");

    struct Lens {
        float fieldOfView = 0.7597416f;  ///< Radians, from the top to the bottom.
        float nearPlane = 1;
        float farPlane = 2000;
        float kept[4] = {45, 75, 60, 150};  ///< In the file, but without effect.
    };

    void SetEye(const D3DVECTOR& point) { m_eye = point; }
    void SetAt(const D3DVECTOR& point) { m_at = point; }
    /// Moves the eye and what it looks at.
    void SetShift(const D3DVECTOR& shift) { m_shift = shift; }
    /// Degrees.
    void SetRoll(float roll) { m_roll = roll; }
    void CopyLens(const CVGSCamera& other) { lens = other.lens; }
    const D3DVECTOR& GetEye() const { return m_eye; }
    const D3DVECTOR& GetAt() const { return m_at; }

    D3DMATRIX MakeView() const;
    D3DMATRIX MakeProjection() const;
    void Apply(IDirect3DDevice9& device) const;
    void ApplyView(IDirect3DDevice9& device) const;

    Lens lens;

private:
    void ExchangeOwn(IVGSFields& fields) override { fields.Value(lens); }

    D3DVECTOR m_eye, m_at, m_shift;
    float m_roll = 0;
};
