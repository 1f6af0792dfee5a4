// What callers set on the device, but for its targets. A state block is one copy of it, and so is what a draw
// remembers.
#pragma once

#include <array>
#include <memory>

#include "direct3d/Direct3D.h"

namespace direct3d {

inline constexpr std::uint32_t StageCount = 4;
inline constexpr std::uint32_t LightCount = 8;
inline constexpr std::uint32_t ClipPlaneCount = 6;

/// What has to be looked at again before the next draw.
enum Change : std::uint32_t {
    ChangeProgram = 1 << 0,
    ChangeRaster = 1 << 1,  ///< Blending, depth, culling and what else OpenGL itself does.
    ChangeTransforms = 1 << 2,
    ChangeColors = 1 << 3,  ///< Alpha reference, fog and texture factor.
    ChangeLights = 1 << 4,
    ChangeSamplers = 1 << 5,
    ChangeTarget = 1 << 6,
    ChangeAll = (1 << 7) - 1,
};

std::uint32_t ChangesOf(D3DRENDERSTATETYPE state);

struct DeviceState {
    /// As a device starts, for a target of this size.
    static DeviceState Initial(std::uint32_t width, std::uint32_t height);

    std::uint32_t Render(D3DRENDERSTATETYPE state) const { return render[state]; }
    bool IsOn(D3DRENDERSTATETYPE state) const { return render[state] != 0; }

    std::array<std::uint32_t, D3DRS_COUNT> render{};
    std::array<std::array<std::uint32_t, D3DTSS_COUNT>, StageCount> stages{};
    std::array<std::array<std::uint32_t, D3DSAMP_COUNT>, StageCount> samplers{};
    std::array<D3DMATRIX, D3DTS_COUNT> transforms;
    D3DVIEWPORT9 viewport;
    D3DMATERIAL9 material;
    std::array<D3DLIGHT9, LightCount> lights;
    std::array<bool, LightCount> isLightOn{};
    std::array<std::array<float, 4>, ClipPlaneCount> clipPlanes{};
    std::uint32_t fvf = 0;
    bool operator==(const DeviceState&) const = default;
};

/// The values, and the objects that draws take from.
struct FullDeviceState : DeviceState {
    FullDeviceState() = default;
    explicit FullDeviceState(const DeviceState& values) : DeviceState(values) {}

    std::array<std::shared_ptr<IDirect3DTexture9>, StageCount> textures;
    std::shared_ptr<IDirect3DVertexBuffer9> vertexBuffer;
    std::uint32_t vertexOffset = 0, vertexStride = 0;
    std::shared_ptr<IDirect3DIndexBuffer9> indexBuffer;
};

}  // namespace direct3d
