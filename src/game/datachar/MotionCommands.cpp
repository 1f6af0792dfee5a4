#include "MotionCommands.h"

#include <cmath>
#include <cstring>

#include "direct3d/Direct3DX.h"

namespace {

constexpr float Radians = 0.017453292f;

template <typename Context>
void StartNothing(Context&, const SMotionKey&, CVectorTween&) {}
template <typename Context>
void UpdateNothing(Context&, const SMotionKey&, CVectorTween&, float) {}

/// From nothing to the key's vector.
template <typename Context>
void StartMove(Context&, const SMotionKey& key, CVectorTween& tween) {
    tween.Set(key.milliseconds / 1000, {}, key.GetVector(), key.GetMode());
}
template <typename Context>
void StartSteps(Context&, const SMotionKey& key, CVectorTween& tween) {
    tween.Set(key.GetStepSeconds(), {}, key.GetVector());
}
/// Whether a step's time is over; the next one begins.
bool EndsStep(const SMotionKey& key, CVectorTween& tween, float seconds) {
    if (tween.Step(seconds)) {
        return false;
    }
    tween.Set(key.GetStepSeconds(), {}, key.GetVector());
    return true;
}

// Texture coordinates.

void StartSpeeds(STextureMotion&, const SMotionKey& key, CVectorTween& tween) {
    const auto& [mode, unused, uFrom, uTo, vFrom, vTo, six, seven] = key.parameters;
    tween.Set(key.milliseconds / 1000, {uFrom, vFrom, 0}, {uTo, vTo, 0});
}
constexpr TMotionCommand<STextureMotion> TextureCommands[] = {
    {"wait", StartNothing, UpdateNothing},
    {"texMove", StartMove,
     [](STextureMotion& texture, const SMotionKey&, CVectorTween& tween, float seconds) {
         tween.Step(seconds);
         texture.Move(tween.Change().x, tween.Change().y);
     }},
    {"texMove2", StartSpeeds,
     [](STextureMotion& texture, const SMotionKey&, CVectorTween& tween, float seconds) {
         tween.Step(seconds);
         texture.Move(tween.Value().x * seconds, tween.Value().y * seconds);
     }},
    {"texStep", StartSteps,
     [](STextureMotion& texture, const SMotionKey& key, CVectorTween& tween, float seconds) {
         if (EndsStep(key, tween, seconds)) {
             texture.Move(key.parameters[2], key.parameters[3]);
         }
     }},
};

// Objects.

using Part = D3DVECTOR SObjectPlace::*;

template <Part part>
void UpdateOffset(SPlacedMotion& object, const SMotionKey&, CVectorTween& tween, float seconds) {
    tween.Step(seconds);
    object.offset.*part = object.offset.*part + tween.Change();
}
template <Part part>
void UpdateSteps(SPlacedMotion& object, const SMotionKey& key, CVectorTween& tween, float seconds) {
    if (EndsStep(key, tween, seconds)) {
        object.offset.*part = object.offset.*part + key.GetVector();
    }
}
template <Part part>
void Recover(SPlacedMotion& object, const SMotionKey&, CVectorTween&, float) {
    object.offset.*part = {};
    object.current.*part = object.base.*part;
}
constexpr Part Position = &SObjectPlace::position, Rotation = &SObjectPlace::rotation, Scale = &SObjectPlace::scale;

constexpr TMotionCommand<SPlacedMotion> ObjectCommands[] = {
    {"wait", StartNothing, UpdateNothing},
    {"move", StartMove, UpdateOffset<Position>},
    {"moveStep", StartSteps, UpdateSteps<Position>},
    {"rotate", StartMove, UpdateOffset<Rotation>},
    {"rotateStep", StartSteps, UpdateSteps<Rotation>},
    {"scale", StartMove, UpdateOffset<Scale>},
    {"scaleStep", StartSteps, UpdateSteps<Scale>},
    {"recoverPos", StartNothing, Recover<Position>, false},
    {"recoverRot", StartNothing, Recover<Rotation>, false},
    {"recoverScale", StartNothing, Recover<Scale>, false},
    {"skip", StartNothing, UpdateNothing, false},
};

// The camera.

constexpr TMotionCommand<SCameraMotion> CameraCommands[] = {
    {"wait", StartNothing, UpdateNothing},
    {"move",
     [](SCameraMotion& camera, const SMotionKey& key, CVectorTween& tween) {
         tween.Set(key.milliseconds / 1000, camera.eye, camera.eye + key.GetVector(), key.GetMode());
     },
     [](SCameraMotion& camera, const SMotionKey&, CVectorTween& tween, float seconds) {
         tween.Step(seconds);
         camera.eye = tween.Value();
         camera.LookByAngles();
         camera.SetView();
     }},
    {"rotate",
     [](SCameraMotion& camera, const SMotionKey& key, CVectorTween& tween) {
         const D3DVECTOR angles{camera.pitch, camera.yaw, camera.roll};
         tween.Set(key.milliseconds / 1000, angles, angles + key.GetVector(), key.GetMode());
     },
     [](SCameraMotion& camera, const SMotionKey&, CVectorTween& tween, float seconds) {
         tween.Step(seconds);
         camera.pitch = tween.Value().x;
         camera.yaw = tween.Value().y;
         camera.roll = tween.Value().z;
         camera.LookByAngles();
         camera.SetView();
     }},
    {"default", StartNothing,
     [](SCameraMotion& camera, const SMotionKey&, CVectorTween&, float) {
         camera.eye = camera.defaultEye;
         camera.LookByAngles();
         camera.SetView();
     },
     false},
    {"default", StartNothing,
     [](SCameraMotion& camera, const SMotionKey&, CVectorTween&, float) {
         camera.pitch = camera.defaultPitch;
         camera.yaw = camera.defaultYaw;
         camera.roll = camera.defaultRoll;
         camera.LookByAngles();
         camera.SetView();
     },
     false},
};

}  // namespace

TweenMode SMotionKey::GetMode() const {
    return GetFirst() == 1 ? TweenMode::Accelerating : GetFirst() == 2 ? TweenMode::Decelerating : TweenMode::Linear;
}

void CVectorTween::Set(float seconds, const D3DVECTOR& from, const D3DVECTOR& to, TweenMode mode) {
    m_axes[0].Set(seconds, from.x, to.x, mode);
    m_axes[1].Set(seconds, from.y, to.y, mode);
    m_axes[2].Set(seconds, from.z, to.z, mode);
}

bool CVectorTween::Step(float seconds) {
    bool runs = false;
    for (CFloatTween& axis : m_axes) {
        runs |= axis.Step(seconds);
    }
    return runs;
}

D3DVECTOR CVectorTween::Change() const {
    return Value() - D3DVECTOR{m_axes[0].Previous(), m_axes[1].Previous(), m_axes[2].Previous()};
}

void STextureMotion::Move(float u, float v) {
    constexpr std::size_t allSets = 16, oneSet = 8;
    for (const std::uint16_t vertex : moved) {
        const std::size_t place = (vertex + std::size_t{1}) * stride - allSets + textureSet * oneSet;
        std::array<float, 2> coordinates;
        static_assert(sizeof coordinates == oneSet);
        const std::span bytes = vertices.subspan(place, oneSet);
        std::memcpy(coordinates.data(), bytes.data(), oneSet);
        coordinates[0] += u;
        coordinates[1] += v;
        std::memcpy(bytes.data(), coordinates.data(), oneSet);
    }
}

void MotionCameraUpdateDirection(SCameraMotion& camera) {
    const D3DVECTOR way = camera.eye - camera.lookAt;
    camera.distance = D3DXVec3Length(way);
    camera.direction = camera.distance > 0 ? way * (1 / camera.distance) : D3DVECTOR{};
}

void SCameraMotion::LookByAngles() {
    constexpr D3DVECTOR ahead{0, 0, 100};
    const D3DMATRIX turn = D3DXMatrixRotationYawPitchRoll(yaw * Radians, pitch * Radians, 0);
    lookAt = eye + D3DXVec3TransformCoord(ahead, turn);
    MotionCameraUpdateDirection(*this);
}

void SCameraMotion::SetView() {
    const D3DVECTOR up{std::sin(roll * Radians), std::cos(roll * Radians), 0};
    view = D3DXMatrixLookAtLH(eye + shift, lookAt + shift, up);
    inverseView = D3DXMatrixInverse(view);
    if (device) {
        device->SetTransform(D3DTS_VIEW, view);
    }
}

std::span<const TMotionCommand<STextureMotion>> TextureKeyCommands() {
    return TextureCommands;
}

std::span<const TMotionCommand<SPlacedMotion>> ObjectKeyCommands() {
    return ObjectCommands;
}

std::span<const TMotionCommand<SCameraMotion>> CameraKeyCommands() {
    return CameraCommands;
}
