#include "advobject/module/Vibrate.h"

#include <algorithm>
#include <vector>

#include "advobject/AdvObject.h"
#include "app/CrtRand.h"
#include "app/Log.h"
#include "text/Format.h"

namespace AdvObject {

namespace {

constexpr std::int64_t One = 0x10000;
constexpr std::size_t NoiseSize = 0x40000;
constexpr std::int32_t MaxRange = 0xFFFF;

/// The same noise in every run.
const std::vector<std::int8_t>& GetNoise() {
    static const std::vector<std::int8_t> noise = [] {
        CrtRandom random;
        std::vector<std::int8_t> values(NoiseSize);
        std::ranges::generate(values, [&random] { return static_cast<std::int8_t>(random.Next()); });
        return values;
    }();
    return noise;
}

/// A change of 100 doubles, one of -100 halves.
std::int32_t Scale(std::int32_t percent, std::int32_t change) {
    const std::int64_t scaled = change >= 0 ? percent + std::int64_t{percent} * change / 100
                                            : std::int64_t{percent} * 100 / (100 - std::int64_t{change});
    return static_cast<std::int32_t>(scaled);
}

}  // namespace

static_assert(sizeof(CModule_TempMotion_Vibrate::Param) == 56, "saves hold it as it is");

std::u16string CModule_TempMotion_Vibrate::Describe() const {
    const auto ranges = [](std::u16string_view name, const Ranges& r) {
        return Format(u"[ %s x=%d, y=%d, sx=%d, sy=%d, ang=%d ]", name, r[X], r[Y], r[ScaleX], r[ScaleY], r[Angle]);
    };
    return Format(u"TempMotion-Vibrate Option=0x%08x, Time=%u, Interval=%u, Speed=%u, %s %s", m_param.option,
                  m_param.time, m_param.interval, m_param.speed, ranges(u"BeginRange", m_param.begin),
                  ranges(u"EndRange", m_param.end));
}

void CModule_TempMotion_Vibrate::ReadState(ByteReader& in) {
    m_param = in.Read<Param>();
    for (Ranges* const ranges : {&m_param.begin, &m_param.end}) {
        std::ranges::transform(*ranges, ranges->begin(),
                               [](std::int32_t r) { return std::clamp(r, -MaxRange, MaxRange); });
    }
}

/// Without time, interval or speed it counts as over.
HRESULT CModule_TempMotion_Vibrate::Restart() {
    m_started = m_param.time != 0 && m_param.interval != 0 && m_param.speed != 0;
    if (!m_started) {
        LogPrint(Here(), LogType::Error, u"%s", Describe());
        return S_OK;
    }
    m_elapsed = 0;
    m_sinceMovement = 0;
    m_phase = 0;
    m_segment = 0;
    std::ranges::transform(m_param.begin, m_ranges.begin(), [](std::int32_t range) { return range * One; });
    m_targets = {};
    ChooseTargets();
    return S_OK;
}

bool CModule_TempMotion_Vibrate::Update(std::uint32_t elapsed) {
    if (m_started) {
        Step(elapsed);
        SObjectMotion& motion = GetOwner()->GetMotion();
        motion.position.x += GetOutput(X);
        motion.position.y += GetOutput(Y);
        motion.zoom.x = Scale(motion.zoom.x, GetOutput(ScaleX));
        motion.zoom.y = Scale(motion.zoom.y, GetOutput(ScaleY));
        if ((m_param.option & UniformScale) != 0) {
            motion.zoom.x = motion.zoom.y;
        }
        motion.rotation = (motion.rotation + GetOutput(Angle)) % 3600;
    }
    if (!IsRunning()) {
        ActOnEnd(m_param.option);
    }
    return true;
}

/// Chooses the next targets at random. The first one is the last of those before, so that the motion doesn't jump.
void CModule_TempMotion_Vibrate::ChooseTargets() {
    constexpr std::array<std::size_t, ChannelCount> places{0, 1, 3, 4, 5};  // from a random start in the noise
    constexpr std::int64_t full = One / 128;

    const std::vector<std::int8_t>& noise = GetNoise();
    m_targets.front() = m_targets.back();
    for (std::size_t i = 1; i < m_targets.size(); ++i) {
        const auto start = static_cast<std::size_t>(CrtRand());
        std::ranges::transform(places, m_targets[i].begin(),
                               [&](std::size_t place) { return noise[(start + place) % NoiseSize] * full; });
    }
}

void CModule_TempMotion_Vibrate::Step(std::uint32_t elapsed) {
    m_elapsed = static_cast<std::uint32_t>(std::min<std::uint64_t>(std::uint64_t{m_elapsed} + elapsed, m_param.time));
    m_sinceMovement += elapsed;
    if (m_sinceMovement < m_param.interval) {
        return;
    }
    m_sinceMovement = 0;
    m_phase += std::uint64_t{m_param.speed} * 0x80000 / 1000;
    if (m_phase >= One) {
        m_phase = 0;
        if (++m_segment == Segments) {
            m_segment = 0;
            ChooseTargets();
        }
    }
    const auto part = static_cast<std::int64_t>(std::uint64_t{m_elapsed} * 256 / m_param.time);
    for (std::size_t i = 0; i < ChannelCount; ++i) {
        const std::int64_t change = std::int64_t{m_param.end[i]} - m_param.begin[i];
        m_ranges[i] = m_param.begin[i] * One + (change * One * part >> 8);
    }
}

std::int32_t CModule_TempMotion_Vibrate::GetOutput(Channel channel) const {
    const std::int64_t from = m_targets[m_segment][channel];
    const std::int64_t to = m_targets[m_segment + 1][channel];
    const std::int64_t target = from + ((to - from) * static_cast<std::int64_t>(m_phase) >> 16);
    return static_cast<std::int32_t>((target * m_ranges[channel] >> 16) >> 16);
}

}  // namespace AdvObject
