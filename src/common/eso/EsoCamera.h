// The camera that animations are seen through. It looks from its eye to a point. A zoom of 750 is the natural size,
// 1500 twice as near. The angles, in degrees, turn the view about the eye.
#pragma once

#include <cstdint>

#include "direct3d/Direct3D.h"

class CTest3DObject;

struct SEsoShake {
    std::int32_t interval = 1;  ///< Frames of the animation until the view jumps again.
    std::int32_t x = 0, y = 0, z = 0;
    std::int32_t length = 0;  ///< In frames of the animation.
};

class CEsoCamera {
public:
    static constexpr float Distance = 750;

    /// In front of the scene, at rest and without a target.
    void Reset() { *this = {}; }

    void SetEye(const D3DVECTOR& eye) { m_pose.eye = eye; }
    void SetAt(const D3DVECTOR& at) { m_pose.at = at; }
    const D3DVECTOR& GetEye() const { return m_pose.eye; }
    const D3DVECTOR& GetAt() const { return m_pose.at; }
    void SetPitch(float degrees) { m_angles.pitch = degrees; }
    void SetYaw(float degrees) { m_angles.yaw = degrees; }
    void SetRoll(float degrees) { m_angles.roll = degrees; }
    void SetBaseAngles(float pitch, float yaw, float roll) { m_baseAngles = {pitch, yaw, roll}; }
    void SetZoomValue(float zoom) { m_pose.zoom = zoom; }
    void SetZoom(float factor) { m_pose.zoom = factor * Distance; }
    float GetZoom() const { return m_pose.zoom / Distance; }
    void SetMirror(bool mirror) { m_mirror = mirror; }
    /// For an owner who moves the camera himself: it no longer follows its target, and forgets its angles.
    void SetDirectControl(bool on);

    /// The view moves and turns with the target's parent. Before the target dies, set another one or null.
    void SetTarget(const CTest3DObject* target) { m_target = target; }
    const CTest3DObject* GetTarget() const { return m_target; }
    /// The other one's view, not its target.
    void CopyFrom(const CEsoCamera& other);

    /// Computes what is seen. Where that makes no sense, as with an eye on the point that it looks at, the last view
    /// stays.
    void Update();
    /// The same, but pitch and yaw lead the eye around the point that it looks at.
    void UpdateOrbit();
    /// The computed view becomes the camera's own, without its roll and free of its target.
    void Bake();

    const D3DVECTOR& GetComputedEye() const { return m_computedEye; }
    const D3DVECTOR& GetComputedAt() const { return m_computedAt; }
    float GetComputedRoll() const { return m_computedRoll; }
    D3DMATRIX GetViewMatrix() const;
    static D3DMATRIX GetProjectionMatrix();

    void SetShake(const SEsoShake& shake) { m_shake = shake, m_shakeCounter = 0, m_shakeOffset = {}; }
    /// Call it in each frame of the game. However often that is, it steps 30 times a second, as animations do.
    void UpdateShake();

    /// Glides from its present place to another one within so many calls of UpdateMove; 0 jumps.
    void StartMove(const D3DVECTOR& eye, const D3DVECTOR& at, std::int32_t length);
    void UpdateMove();
    /// The view glides to whatever is set from now on, within so many calls of UpdateTransition.
    void StartTransition(std::int32_t length);
    void UpdateTransition();

private:
    struct Pose {
        D3DVECTOR eye{0, 0, -Distance}, at;
        float zoom = Distance;
    };
    struct Angles {
        float pitch = 0, yaw = 0, roll = 0;
    };
    struct Glide {
        Pose start, target;
        std::int32_t counter = 0, length = 0;
        bool active = false;
        Pose Step();
    };

    void StepShake();
    void SetComputed(const D3DVECTOR& eye, const D3DVECTOR& at, const D3DVECTOR& up, float roll);

    Pose m_pose;
    Angles m_angles, m_baseAngles;
    bool m_mirror = false;
    bool m_directControl = false;
    const CTest3DObject* m_target = nullptr;

    D3DVECTOR m_computedEye{0, 0, -Distance}, m_computedAt, m_computedUp{0, 1, 0};
    float m_computedRoll = 0;

    SEsoShake m_shake;
    std::int32_t m_shakeCounter = 0;
    std::uint32_t m_shakeTime = 0;
    D3DVECTOR m_shakeOffset;

    Glide m_move, m_transition;
    Pose m_shown;  // what the transition set last
};
