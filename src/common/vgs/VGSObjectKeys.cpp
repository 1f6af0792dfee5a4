#include "VGSObjectKeys.h"

#include "VGSObject.h"

namespace {

constexpr std::size_t FirstValue = 2;  // of a key's parameters: x, y and z

enum class Way { Wait, Add, Set, Steps, Recover };

/// The part of the object that a command changes, and how. `tools/SceneKeys.cpp` has the commands' names.
struct Command {
    Way way = Way::Wait;
    D3DVECTOR SVGSTransform::*part = &SVGSTransform::position;
};
constexpr Command Commands[] = {
    {},
    {Way::Add, &SVGSTransform::position},
    {Way::Steps, &SVGSTransform::position},
    {Way::Set, &SVGSTransform::rotation},
    {Way::Steps, &SVGSTransform::rotation},
    {Way::Add, &SVGSTransform::scale},
    {Way::Steps, &SVGSTransform::scale},
    {Way::Recover, &SVGSTransform::position},
    {Way::Recover, &SVGSTransform::rotation},
    {Way::Recover, &SVGSTransform::scale},
};

/// Unknown commands wait.
Command CommandOf(const SVGSKey& key) {
    return key.command < std::size(Commands) ? Commands[key.command] : Command();
}

constexpr float D3DVECTOR::*Axes[] = {&D3DVECTOR::x, &D3DVECTOR::y, &D3DVECTOR::z};

}  // namespace

bool CVGSObjectPlayer::Start(const SVGSKey& key) {
    const auto [way, part] = CommandOf(key);
    const std::int64_t duration = key.Duration();
    m_motion.timer.Set(duration, 0, 1);
    m_motion.interval.Set(key.Interval(), 0, 1);
    for (std::size_t axis = 0; axis < std::size(Axes); ++axis) {
        const float start = way == Way::Set ? m_offset.*part.*Axes[axis] : 0;
        m_motion.values[axis].Set(duration, start, start + key.Real(FirstValue + axis), key.Pace());
    }
    return way != Way::Recover && duration != 0;
}

std::optional<std::int64_t> CVGSObjectPlayer::Step(const SVGSKey& key, std::int64_t elapsed) {
    const auto [way, part] = CommandOf(key);
    if (way == Way::Recover) {
        m_offset.*part = {};
        m_transform.*part = m_original.*part;
        return elapsed;
    }
    const bool isStep = way == Way::Steps && m_motion.StepInterval(elapsed, key.Interval());
    for (std::size_t axis = 0; axis < std::size(Axes); ++axis) {
        float& value = m_offset.*part.*Axes[axis];
        CVGSTween& tween = m_motion.values[axis];
        tween.Step(elapsed);
        if (way == Way::Add) {
            value += tween.Change();
        } else if (way == Way::Set) {
            value = tween.Current();
        } else if (isStep) {
            value += key.Real(FirstValue + axis);
        }
    }
    return m_motion.timer.Step(elapsed) ? std::optional(m_motion.timer.Overshoot()) : std::nullopt;
}
