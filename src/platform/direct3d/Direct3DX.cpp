#include "direct3d/Direct3DX.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "direct3d/Device.h"

namespace {

float Dot(const D3DVECTOR& a, const D3DVECTOR& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}

D3DVECTOR Cross(const D3DVECTOR& a, const D3DVECTOR& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

D3DVECTOR Normalize(const D3DVECTOR& v) {
    const float length = D3DXVec3Length(v);
    return length > 0 ? v * (1 / length) : D3DVECTOR{};
}

std::uint8_t ToByte(float value) {
    return static_cast<std::uint8_t>(std::lround(std::clamp(value, 0.0f, 1.0f) * 255));
}

D3DMATRIX Perspective(float scaleX, float scaleY, float nearPlane, float farPlane) {
    const float depth = farPlane / (farPlane - nearPlane);
    return {{{scaleX, 0, 0, 0}, {0, scaleY, 0, 0}, {0, 0, depth, 1}, {0, 0, -nearPlane * depth, 0}}};
}

}  // namespace

float D3DXVec3Length(const D3DVECTOR& v) {
    return std::sqrt(Dot(v, v));
}

D3DMATRIX D3DXMatrixIdentity() {
    D3DMATRIX matrix;
    for (int i = 0; i < 4; ++i) {
        matrix.m[i][i] = 1;
    }
    return matrix;
}

D3DMATRIX D3DXMatrixMultiply(const D3DMATRIX& a, const D3DMATRIX& b) {
    D3DMATRIX product;
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) {
            for (int i = 0; i < 4; ++i) {
                product.m[row][column] += a.m[row][i] * b.m[i][column];
            }
        }
    }
    return product;
}

D3DMATRIX D3DXMatrixTranslation(float x, float y, float z) {
    return {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {x, y, z, 1}}};
}

D3DMATRIX D3DXMatrixScaling(float x, float y, float z) {
    return {{{x, 0, 0, 0}, {0, y, 0, 0}, {0, 0, z, 0}, {0, 0, 0, 1}}};
}

D3DMATRIX D3DXMatrixRotationX(float angle) {
    const float c = std::cos(angle), s = std::sin(angle);
    return {{{1, 0, 0, 0}, {0, c, s, 0}, {0, -s, c, 0}, {0, 0, 0, 1}}};
}

D3DMATRIX D3DXMatrixRotationY(float angle) {
    const float c = std::cos(angle), s = std::sin(angle);
    return {{{c, 0, -s, 0}, {0, 1, 0, 0}, {s, 0, c, 0}, {0, 0, 0, 1}}};
}

D3DMATRIX D3DXMatrixRotationZ(float angle) {
    const float c = std::cos(angle), s = std::sin(angle);
    return {{{c, s, 0, 0}, {-s, c, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};
}

D3DMATRIX D3DXMatrixRotationYawPitchRoll(float yaw, float pitch, float roll) {
    return D3DXMatrixMultiply(D3DXMatrixMultiply(D3DXMatrixRotationZ(roll), D3DXMatrixRotationX(pitch)),
                              D3DXMatrixRotationY(yaw));
}

D3DMATRIX D3DXMatrixInverse(const D3DMATRIX& matrix) {
    // Gauss and Jordan: what turns the matrix into the identity turns the identity into the inverse.
    D3DMATRIX left = matrix;
    D3DMATRIX right = D3DXMatrixIdentity();
    for (int column = 0; column < 4; ++column) {
        int pivot = column;
        for (int row = column + 1; row < 4; ++row) {
            pivot = std::abs(left.m[row][column]) > std::abs(left.m[pivot][column]) ? row : pivot;
        }
        const float divisor = left.m[pivot][column];
        if (divisor == 0) {
            return D3DXMatrixIdentity();
        }
        std::swap(left.m[pivot], left.m[column]);
        std::swap(right.m[pivot], right.m[column]);
        for (int i = 0; i < 4; ++i) {
            left.m[column][i] /= divisor;
            right.m[column][i] /= divisor;
        }
        for (int row = 0; row < 4; ++row) {
            const float factor = row == column ? 0 : left.m[row][column];
            for (int i = 0; i < 4; ++i) {
                left.m[row][i] -= factor * left.m[column][i];
                right.m[row][i] -= factor * right.m[column][i];
            }
        }
    }
    return right;
}

D3DMATRIX D3DXMatrixShadow(const float (&light)[4], const float (&plane)[4]) {
    const D3DVECTOR normal{plane[0], plane[1], plane[2]};
    const float length = D3DXVec3Length(normal);
    if (length == 0) {
        return D3DXMatrixIdentity();
    }
    float dot = 0;
    for (int i = 0; i < 4; ++i) {
        dot += plane[i] / length * light[i];
    }
    D3DMATRIX shadow;
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) {
            shadow.m[row][column] = (row == column ? dot : 0) - plane[row] / length * light[column];
        }
    }
    return shadow;
}

D3DMATRIX D3DXMatrixLookAtLH(const D3DVECTOR& eye, const D3DVECTOR& at, const D3DVECTOR& up) {
    const D3DVECTOR z = Normalize(at - eye);
    const D3DVECTOR x = Normalize(Cross(up, z));
    const D3DVECTOR y = Cross(z, x);
    return {
        {{x.x, y.x, z.x, 0}, {x.y, y.y, z.y, 0}, {x.z, y.z, z.z, 0}, {-Dot(x, eye), -Dot(y, eye), -Dot(z, eye), 1}}};
}

D3DMATRIX D3DXMatrixPerspectiveFovLH(float fieldOfView, float aspect, float nearPlane, float farPlane) {
    const float height = 1 / std::tan(fieldOfView / 2);
    return Perspective(height / aspect, height, nearPlane, farPlane);
}

D3DMATRIX D3DXMatrixPerspectiveLH(float width, float height, float nearPlane, float farPlane) {
    return Perspective(2 * nearPlane / width, 2 * nearPlane / height, nearPlane, farPlane);
}

D3DVECTOR D3DXVec3TransformCoord(const D3DVECTOR& point, const D3DMATRIX& matrix) {
    const auto& m = matrix.m;
    const float w = point.x * m[0][3] + point.y * m[1][3] + point.z * m[2][3] + m[3][3];
    const D3DVECTOR turned = D3DXVec3TransformNormal(point, matrix);
    return {(turned.x + m[3][0]) / w, (turned.y + m[3][1]) / w, (turned.z + m[3][2]) / w};
}

D3DVECTOR D3DXVec3TransformNormal(const D3DVECTOR& direction, const D3DMATRIX& matrix) {
    const auto& m = matrix.m;
    const auto along = [&](int column) {
        return direction.x * m[0][column] + direction.y * m[1][column] + direction.z * m[2][column];
    };
    return {along(0), along(1), along(2)};
}

HRESULT D3DXLoadSurfaceFromSurface(IDirect3DSurface9* destination, IDirect3DSurface9* source, std::uint32_t filter) {
    if (destination == nullptr || source == nullptr) {
        return D3DERR_INVALIDCALL;
    }
    const std::shared_ptr<IDirect3DDevice9> device = destination->GetDevice();
    if (device == nullptr) {
        return D3DERR_INVALIDCALL;
    }
    return static_cast<direct3d::Device&>(*device).LoadSurface(*source, *destination, filter == D3DX_FILTER_LINEAR);
}

HRESULT D3DXFillTexture(IDirect3DTexture9* texture, const D3DCOLORVALUE& color) {
    if (texture == nullptr) {
        return D3DERR_INVALIDCALL;
    }
    const D3DCOLOR value = D3DCOLOR::Argb(ToByte(color.a), ToByte(color.r), ToByte(color.g), ToByte(color.b));
    direct3d::Image& image = static_cast<direct3d::Texture&>(*texture).GetImage();
    for (std::uint32_t level = 0; level < image.LevelCount(); ++level) {
        TRY(image.Fill(level, value));
    }
    return D3D_OK;
}
