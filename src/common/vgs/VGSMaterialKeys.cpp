#include "VGSMaterialKeys.h"

#include <algorithm>

#include "VGSMesh.h"

namespace {

enum Command : std::uint32_t {
    Wait,
    TexMove,
    TexMove2,  ///< Moves at a speed that itself changes.
    TexStep,
    TexStepEx,
    UVRecover,
    AlphaChange,
    AlphaRecover,
};

/// What "texStepEx" has walked of the texture, in thousandths.
constexpr std::int64_t WholeTexture = 1000;

}  // namespace

bool CVGSMaterialPlayer::Start(const SVGSKey& key) {
    const std::int64_t duration = key.Duration();
    auto& [first, second, walked] = m_motion.values;
    m_motion.timer.Set(duration, 0, 1);
    m_motion.interval.Set(key.Interval(), 0, 1);
    walked.Set(WholeTexture, 0, 1);
    switch (key.command) {
        case TexMove:
            first.Set(duration, 0, key.Real(2), key.Pace());
            second.Set(duration, 0, key.Real(3), key.Pace());
            break;
        case TexMove2:
            first.Set(duration, key.Real(2), key.Real(3));
            second.Set(duration, key.Real(4), key.Real(5));
            break;
        case AlphaChange:
            first.Set(duration, 0, key.Real(2) * 255, key.Pace());
            break;
        case UVRecover:
        case AlphaRecover:
            return false;
        default:
            break;
    }
    return duration != 0;
}

std::optional<std::int64_t> CVGSMaterialPlayer::Step(const SVGSKey& key, std::int64_t elapsed) {
    auto& [first, second, walked] = m_motion.values;
    std::int64_t left = 0;
    switch (key.command) {
        case TexMove:
            first.Step(elapsed);
            second.Step(elapsed);
            Move(first.Change(), second.Change());
            break;
        case TexMove2: {
            const float seconds = static_cast<float>(elapsed) / 1000;
            first.Step(elapsed);
            second.Step(elapsed);
            Move(first.Current() * seconds, second.Current() * seconds);
            break;
        }
        case TexStep:
            if (m_motion.StepInterval(elapsed, key.Interval())) {
                Move(key.Real(2), key.Real(3));
            }
            left = m_motion.interval.Overshoot();
            break;
        case TexStepEx:
            if (m_motion.StepInterval(elapsed, key.Interval())) {
                StepArea(key);
            }
            break;
        case UVRecover:
            ForEachVertex([this](SVGSVertex& vertex, const SVGSVertex& original) {
                vertex.coordinates[m_set] = original.coordinates[0];
            });
            return elapsed;
        case AlphaChange: {
            const std::int64_t before = VGSToInteger(first.Current());
            first.Step(elapsed);
            Fade(VGSToInteger(first.Current()) - before);
            break;
        }
        case AlphaRecover:
            ForEachVertex([](SVGSVertex& vertex, const SVGSVertex& original) { vertex.color = original.color; });
            return elapsed;
        default:  // Unknown commands wait too.
            break;
    }
    return m_motion.timer.Step(elapsed) ? std::optional(left) : std::nullopt;
}

template <typename Change>
void CVGSMaterialPlayer::ForEachVertex(Change&& change) {
    for (const std::uint16_t index : m_moved) {
        change(m_vertices[index], m_originals[index]);
    }
    m_hasChanged = true;
}

void CVGSMaterialPlayer::Move(float u, float v) {
    if (u != 0 || v != 0) {
        ForEachVertex([&](SVGSVertex& vertex, const SVGSVertex&) {
            vertex.coordinates[m_set].u += u;
            vertex.coordinates[m_set].v += v;
        });
    }
}

/// One area further along a row of the texture, and at the row's end on to the next row; or along columns.
void CVGSMaterialPlayer::StepArea(const SVGSKey& key) {
    const bool isAlongU = key.parameters[1] == 0;
    const float along = key.Real(isAlongU ? 2 : 3);
    float across = 0;
    CVGSTween& walked = m_motion.values[2];
    if (walked.Step(VGSToInteger(along * WholeTexture))) {
        across = key.Real(isAlongU ? 3 : 2);
        walked.Set(WholeTexture, 0, 1);
    }
    Move(isAlongU ? along : across, isAlongU ? across : along);
}

void CVGSMaterialPlayer::Fade(std::int64_t change) {
    if (change == 0) {
        return;
    }
    ForEachVertex([change](SVGSVertex& vertex, const SVGSVertex&) {
        const D3DCOLOR color = vertex.color;
        const auto alpha = std::clamp<std::int64_t>(color.Alpha() + change, 0, 255);
        vertex.color = D3DCOLOR::Argb(static_cast<std::uint8_t>(alpha), color.Red(), color.Green(), color.Blue());
    });
}
