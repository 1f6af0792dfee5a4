#include "theater/AdvTheaterMotion.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "app/CrtRand.h"
#include "app/Curves.h"
#include "theater/AdvTheaterEso.h"

namespace {

/// From 0 to 1; 1 for a duration of 0.
float PartOf(std::uint32_t elapsed, std::uint32_t whole) {
    return whole == 0 ? 1 : static_cast<float>(elapsed) / static_cast<float>(whole);
}

}  // namespace

void IAdvTheaterEsoTween::Update(std::uint32_t milliseconds) {
    if (IsRunning()) {
        m_elapsed = std::min(m_elapsed + milliseconds, m_duration);
        Show(PartOf(m_elapsed, m_duration));
    }
}

CAdvTheaterEsoMotion_CamPresetMove::CAdvTheaterEsoMotion_CamPresetMove(CAdvTheaterEso& actor, const Param& param,
                                                                       std::uint32_t duration)
    : IAdvTheaterEsoTween(actor, duration), m_param(param), m_start(actor.GetCameraState()) {
    const std::int32_t selected = actor.GetCameraIndex();
    actor.SelectCamera(param.preset);
    m_target = actor.GetCameraState();
    if (IsRunning() || !param.selectsAtEnd) {
        actor.SelectCamera(selected);
    }
    if (!IsRunning()) {
        actor.SetCameraState(m_target);
    }
}

void CAdvTheaterEsoMotion_CamPresetMove::Show(float part) {
    if (!IsRunning() && m_param.selectsAtEnd) {
        m_actor.SelectCamera(m_param.preset);
    }
    const float way = m_param.isEased ? SineEaseInOut(part) : part;
    m_actor.SetCameraState({m_start.eye + (m_target.eye - m_start.eye) * way,
                            m_start.at + (m_target.at - m_start.at) * way,
                            m_start.zoom + (m_target.zoom - m_start.zoom) * way});
}

CAdvTheaterEsoMotion_Walking::CAdvTheaterEsoMotion_Walking(CAdvTheaterEso& actor, const Steps& steps,
                                                           const D3DVECTOR& target, std::uint32_t duration)
    : IAdvTheaterEsoMotion(actor),
      m_start(actor.GetPosition()),
      m_target(target),
      m_lift(actor.Turn({0, steps.height, 0})),
      m_duration(duration),
      m_period(steps.period),
      m_isWalking(duration != 0) {
    if (!m_isWalking) {
        actor.SetPosition(target);
    }
}

void CAdvTheaterEsoMotion_Walking::Update(std::uint32_t milliseconds) {
    if (!m_isWalking) {
        return;
    }
    m_elapsed = std::min(m_elapsed + milliseconds, m_duration);
    m_stepElapsed += milliseconds;
    if (m_stepElapsed >= m_period) {
        m_isWalking = m_elapsed < m_duration;
        m_stepElapsed = m_isWalking && m_period != 0 ? m_stepElapsed % m_period : m_period;
    }
    const auto lift = static_cast<float>(1 - CosineWave(PartOf(m_stepElapsed, m_period)));
    m_actor.SetPosition(m_start + (m_target - m_start) * PartOf(m_elapsed, m_duration) + m_lift * lift);
}

void CAdvTheaterEsoMotion_Walking::Finish() {
    m_elapsed = m_duration;
    m_stepElapsed = m_period;
    Update(0);
}

CAdvTheaterEsoMotion_Swing::CAdvTheaterEsoMotion_Swing(CAdvTheaterEso& actor, const Axis& x, const Axis& y,
                                                       const Axis& z)
    : IAdvTheaterEsoMotion(actor),
      m_x{x, actor.GetRotation().x},
      m_y{y, actor.GetRotation().y},
      m_z{z, actor.GetRotation().z} {}

float CAdvTheaterEsoMotion_Swing::Swing::Step(std::uint32_t milliseconds) {
    constexpr float Least = 0.001f;
    if (period == 0 || amplitude <= Least) {
        return base;
    }
    elapsed = (elapsed + milliseconds) % period;
    return base + amplitude * std::sin(2 * std::numbers::pi_v<float> * PartOf(elapsed, period));
}

void CAdvTheaterEsoMotion_Swing::Update(std::uint32_t milliseconds) {
    m_actor.SetRotation({m_x.Step(milliseconds), m_y.Step(milliseconds), m_z.Step(milliseconds)});
}

bool CAdvTheaterEsoMotion_RandomSwing::Limits::AreValid() const {
    constexpr float Widest = 360;
    constexpr std::uint32_t Longest = 30000;
    return 0 < minAmplitude && minAmplitude <= maxAmplitude && maxAmplitude <= Widest && 0 < minPeriod &&
           minPeriod <= maxPeriod && maxPeriod <= Longest;
}

CAdvTheaterEsoMotion_RandomSwing::CAdvTheaterEsoMotion_RandomSwing(CAdvTheaterEso& actor, const Limits& limits)
    : IAdvTheaterEsoMotion(actor),
      m_limits(limits),
      m_base(actor.GetRotation().z),
      m_way(limits.maxAmplitude),
      m_duration(std::max(limits.maxPeriod / 2, 1u)) {}

void CAdvTheaterEsoMotion_RandomSwing::Update(std::uint32_t milliseconds) {
    m_elapsed = std::min(m_elapsed + milliseconds, m_duration);
    const D3DVECTOR rotation = m_actor.GetRotation();
    const float angle = m_base + m_start + m_way * SineEaseInOut(PartOf(m_elapsed, m_duration));
    m_actor.SetRotation({rotation.x, rotation.y, angle});
    if (m_elapsed == m_duration) {
        BeginSwing();
    }
}

/// To the other side of the base.
void CAdvTheaterEsoMotion_RandomSwing::BeginSwing() {
    constexpr int Steps = 256;
    const auto& [minAmplitude, maxAmplitude, minPeriod, maxPeriod] = m_limits;
    m_start += m_way;
    const float amplitude =
        minAmplitude + (maxAmplitude - minAmplitude) * static_cast<float>(CrtRand() % Steps) / Steps;
    m_way = (m_start > 0 ? -amplitude : amplitude) - m_start;
    m_elapsed = 0;
    m_duration = minPeriod + (maxPeriod - minPeriod) * static_cast<std::uint32_t>(CrtRand() % Steps) / Steps;
}
