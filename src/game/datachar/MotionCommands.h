// Keyframes that move texture coordinates, placed objects and a camera. A track runs its keys one after the other, and
// begins again after the last.
#pragma once

#include <array>
#include <bit>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "app/Tween.h"
#include "direct3d/Direct3D.h"

/// As scenes store it. All parameters are floats but the first, which holds an integer: the kind of movement (0 at
/// constant speed, 1 accelerating, 2 decelerating), or how many milliseconds a step takes.
struct SMotionKey {
    std::uint32_t command = 0;
    float milliseconds = 0;
    std::array<float, 8> parameters{};

    std::int32_t GetFirst() const { return std::bit_cast<std::int32_t>(parameters[0]); }
    TweenMode GetMode() const;
    float GetStepSeconds() const { return static_cast<float>(GetFirst()) / 1000; }
    D3DVECTOR GetVector() const { return {parameters[2], parameters[3], parameters[4]}; }
};
static_assert(sizeof(SMotionKey) == 40);

/// Three numbers that glide together from one value to another.
class CVectorTween {
public:
    void Set(float seconds, const D3DVECTOR& from, const D3DVECTOR& to, TweenMode mode = TweenMode::Linear);
    bool Step(float seconds);
    D3DVECTOR Value() const { return {m_axes[0].Value(), m_axes[1].Value(), m_axes[2].Value()}; }
    D3DVECTOR Change() const;  ///< By the last step.

private:
    std::array<CFloatTween, 3> m_axes;
};

template <typename Context>
struct TMotionCommand {
    std::string_view name;
    void (*start)(Context& context, const SMotionKey& key, CVectorTween& tween);
    void (*update)(Context& context, const SMotionKey& key, CVectorTween& tween, float seconds);
    bool takesTime = true;  ///< Else it is done at once, whatever the key says.
};

template <typename Context>
class TMotionTrack {
public:
    TMotionTrack(std::span<const TMotionCommand<Context>> commands, std::vector<SMotionKey> keys)
        : m_commands(commands), m_keys(std::move(keys)) {}

    /// When a key ends, the next one gets what is left of the time. Each key runs at most once in a call.
    void Update(Context& context, float seconds) {
        for (std::size_t i = 0; i < m_keys.size(); ++i) {
            const SMotionKey& key = m_keys[m_current];
            if (key.command >= m_commands.size()) {
                return;
            }
            const TMotionCommand<Context>& command = m_commands[key.command];
            if (!m_isStarted) {
                m_isStarted = true;
                m_time.Set(command.takesTime ? key.milliseconds / 1000 : 0, 0, 1);
                command.start(context, key, m_tween);
            }
            const bool runs = m_time.Step(seconds);
            command.update(context, key, m_tween, seconds);
            if (runs) {
                return;
            }
            seconds = m_time.Overshoot();
            m_isStarted = false;
            m_current = (m_current + 1) % m_keys.size();
        }
    }

private:
    std::span<const TMotionCommand<Context>> m_commands;
    std::vector<SMotionKey> m_keys;
    std::size_t m_current = 0;
    bool m_isStarted = false;
    CFloatTween m_time;
    CVectorTween m_tween;
};

struct STextureMotion {
    std::span<std::byte> vertices;
    std::size_t stride = 0;
    std::size_t textureSet = 0;        ///< Which of the two pairs of coordinates at the end of each vertex.
    std::vector<std::uint16_t> moved;  ///< The numbers of the vertices that move.

    void Move(float u, float v);
};

struct SObjectPlace {
    D3DVECTOR position, rotation, scale;
};
struct SPlacedMotion {
    SObjectPlace offset, base, current;
};

struct SCameraMotion {
    IDirect3DDevice9* device = nullptr;
    D3DMATRIX view, inverseView;
    D3DVECTOR eye, lookAt, shift;
    D3DVECTOR direction;  ///< From the point it looks at to the eye.
    float distance = 0;
    float pitch = 0, yaw = 0, roll = 0;  ///< In degrees.
    D3DVECTOR defaultEye;
    float defaultPitch = 0, defaultYaw = 0, defaultRoll = 0;

    void LookByAngles();
    void SetView();
};
void MotionCameraUpdateDirection(SCameraMotion& camera);

std::span<const TMotionCommand<STextureMotion>> TextureKeyCommands();
std::span<const TMotionCommand<SPlacedMotion>> ObjectKeyCommands();
std::span<const TMotionCommand<SCameraMotion>> CameraKeyCommands();
