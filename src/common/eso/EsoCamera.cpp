#include "EsoCamera.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "Test3DObject.h"
#include "app/CrtRand.h"
#include "app/FrameTimer.h"
#include "direct3d/Direct3DX.h"

namespace {

/// A vector as its length, its angle above the floor, and the one around the vertical axis.
struct Direction {
    float distance, elevation, azimuth;

    explicit Direction(const D3DVECTOR& way)
        : distance(D3DXVec3Length(way)), elevation(std::asin(way.y / distance)), azimuth(std::atan2(way.z, way.x)) {}
    D3DVECTOR Way() const {
        return D3DVECTOR{std::cos(azimuth) * std::cos(elevation), std::sin(elevation),
                         std::cos(elevation) * std::sin(azimuth)} *
               distance;
    }
};

/// Where the parent of a camera's target stands.
struct Reference {
    D3DVECTOR position, rotation;
};

Reference ReferenceOf(const CTest3DObject* target) {
    const CTest3DObject* const parent =
        target && target->hasFileParent ? target->transformLink.ParentObject() : nullptr;
    if (!parent) {
        return {};
    }
    const D3DVECTOR& pivot = parent->matrix.GetPivot();
    // A child's points count from its parent's top left corner, but EsoMoveCamera counted them from the layer's.
    const D3DVECTOR fromCorner{400 - parent->GetHalfWidth(), parent->GetHalfHeight() - 300, 0};
    const D3DVECTOR position = parent->matrix.GetPosition() + fromCorner - D3DVECTOR{pivot.x, pivot.y, 0};
    return {position, parent->matrix.GetWholeRotation()};
}

/// Whether a camera can look from one point to the other, with that direction upward.
bool IsView(const D3DVECTOR& eye, const D3DVECTOR& at, const D3DVECTOR& up) {
    constexpr float Shortest = 1e-4f, MostUpward = 0.999999f;
    const D3DVECTOR way = at - eye;
    const float length = D3DXVec3Length(way);
    const float along = std::abs(way.x * up.x + way.y * up.y + way.z * up.z);
    return std::isfinite(length) && length > Shortest && along < length * MostUpward;
}

float Between(float start, float target, float t) {
    return start + t * (target - start);
}

}  // namespace

void CEsoCamera::SetDirectControl(bool on) {
    m_directControl = on;
    if (on) {
        m_angles = m_baseAngles = {};
    }
}

void CEsoCamera::CopyFrom(const CEsoCamera& other) {
    m_pose = other.m_pose;
    m_angles = other.m_angles;
    m_baseAngles = other.m_baseAngles;
}

/// First the eye goes round the point that it looks at, as the target's parent turns. Then the angles turn the view.
void CEsoCamera::Update() {
    const Reference reference = m_directControl ? Reference{} : ReferenceOf(m_target);
    Direction toEye(m_pose.eye - m_pose.at);
    toEye.elevation += D3DXToRadian(reference.rotation.x);
    toEye.azimuth -= D3DXToRadian(reference.rotation.y);
    toEye.distance *= Distance / m_pose.zoom;
    const D3DVECTOR base = reference.position + m_pose.at + m_shakeOffset;
    const D3DVECTOR eye = base + toEye.Way();

    Direction view(base - eye);
    view.elevation += D3DXToRadian(m_angles.pitch + m_baseAngles.pitch);
    view.azimuth += D3DXToRadian(m_angles.yaw + m_baseAngles.yaw);
    const float roll = m_angles.roll + m_baseAngles.roll - reference.rotation.z;
    SetComputed(eye, eye + view.Way(), {std::sin(D3DXToRadian(roll)), std::cos(D3DXToRadian(roll)), 0}, roll);
}

void CEsoCamera::UpdateOrbit() {
    Direction toEye(m_pose.eye - m_pose.at);
    toEye.azimuth += D3DXToRadian(m_angles.yaw + m_baseAngles.yaw);
    toEye.elevation += D3DXToRadian(m_angles.pitch + m_baseAngles.pitch);
    const float roll = m_angles.roll + m_baseAngles.roll;
    const float sine = std::sin(D3DXToRadian(roll));
    SetComputed(m_pose.at + toEye.Way(), m_pose.at,
                {-sine * std::sin(toEye.azimuth), std::cos(D3DXToRadian(roll)), sine * std::cos(toEye.azimuth)}, roll);
}

void CEsoCamera::SetComputed(const D3DVECTOR& eye, const D3DVECTOR& at, const D3DVECTOR& up, float roll) {
    if (!IsView(eye, at, up)) {
        return;
    }
    const float side = m_mirror ? -1.0f : 1.0f;
    m_computedEye = {eye.x * side, eye.y, eye.z};
    m_computedAt = {at.x * side, at.y, at.z};
    m_computedUp = {up.x * side, up.y, up.z};
    m_computedRoll = roll * side;
}

void CEsoCamera::Bake() {
    Update();
    m_pose = {m_computedEye, m_computedAt, Distance};
    m_angles = m_baseAngles = {};
    m_mirror = false;
    m_target = nullptr;
}

D3DMATRIX CEsoCamera::GetViewMatrix() const {
    return D3DXMatrixLookAtLH(m_computedEye, m_computedAt, m_computedUp);
}

D3DMATRIX CEsoCamera::GetProjectionMatrix() {
    constexpr float FieldOfView = 0.7597f, Aspect = 4.0f / 3, Near = 10, Far = 40000;
    return D3DXMatrixPerspectiveFovLH(FieldOfView, Aspect, Near, Far);
}

void CEsoCamera::UpdateShake() {
    constexpr std::uint32_t StepTime = 33;
    const std::uint32_t now = TheFrameTimer.GetFrameStart();
    if (m_shakeCounter == 0) {
        m_shakeTime = now - StepTime;
    }
    for (; m_shakeCounter < m_shake.length && now - m_shakeTime >= StepTime; m_shakeTime += StepTime) {
        StepShake();
    }
}

void CEsoCamera::StepShake() {
    if (m_shakeCounter % std::max(m_shake.interval, 1) == 0) {
        const auto jump = [](std::int32_t amplitude) {
            const std::int32_t most = std::abs(amplitude);
            return most ? static_cast<float>(CrtRand() % (2 * most) - most) : 0;
        };
        const float x = jump(m_shake.x), y = jump(m_shake.y), z = jump(m_shake.z);
        m_shakeOffset = {x, y, z};
    }
    if (++m_shakeCounter == m_shake.length) {
        m_shakeOffset = {};
    }
}

CEsoCamera::Pose CEsoCamera::Glide::Step() {
    const float t = counter < length ? static_cast<float>(counter) / static_cast<float>(length) : 1;
    active = counter++ < length;
    return {start.eye + (target.eye - start.eye) * t, start.at + (target.at - start.at) * t,
            Between(start.zoom, target.zoom, t)};
}

void CEsoCamera::StartMove(const D3DVECTOR& eye, const D3DVECTOR& at, std::int32_t length) {
    m_move = {m_pose, {eye, at, m_pose.zoom}, 0, length, true};
}

void CEsoCamera::UpdateMove() {
    if (m_move.active) {
        const Pose pose = m_move.Step();
        m_pose.eye = pose.eye;
        m_pose.at = pose.at;
    }
}

void CEsoCamera::StartTransition(std::int32_t length) {
    m_transition = {m_pose, m_pose, 0, length, true};
    m_shown = m_pose;
}

void CEsoCamera::UpdateTransition() {
    if (!m_transition.active) {
        return;
    }
    const auto takeChange = [this](auto Pose::*part) {
        if (m_pose.*part != m_shown.*part) {
            m_transition.target.*part = m_pose.*part;
        }
    };
    takeChange(&Pose::eye);
    takeChange(&Pose::at);
    takeChange(&Pose::zoom);
    m_pose = m_shown = m_transition.Step();
}
