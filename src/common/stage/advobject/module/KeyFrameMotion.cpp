#include "advobject/module/KeyFrameMotion.h"

#include <algorithm>

#include "advobject/AdvObject.h"
#include "app/Log.h"
#include "scenariocontrol/WrappedMath.h"
#include "systemoption/SystemInf.h"
#include "text/Format.h"

namespace AdvObject {

namespace {

using Motion = CModule_Animation_KeyFrameMotion;

constexpr std::int32_t LeadBack = 1000;     ///< ms from the last key to the first in a loop.
constexpr std::uint32_t MotionsEffect = 2;  ///< The settings' option that lets objects move.
constexpr std::int32_t FullTurn = 3600;
constexpr std::int32_t MaxOpacity = 256;

struct ChannelInfo {
    std::uint32_t option;
    std::size_t first;
    std::size_t end;
};
constexpr std::array<ChannelInfo, Motion::ChannelCount> Channels{{
    {Motion::MovesOffset, Motion::OffsetX, Motion::PositionX},
    {Motion::MovesPosition, Motion::PositionX, Motion::ZoomX},
    {Motion::MovesZoom, Motion::ZoomX, Motion::Rotation},
    {Motion::MovesRotation, Motion::Rotation, Motion::Opacity},
    {Motion::MovesOpacity, Motion::Opacity, Motion::ValueCount},
}};

Motion::Values GetValues(const CObject& object) {
    const POINT offset = object.GetOffset();
    const POINT position = object.GetPosition();
    const POINT zoom = object.GetZoom();
    return {offset.x, offset.y, position.x, position.y, zoom.x, zoom.y, object.GetRotation(), object.GetOpacity()};
}

/// Saves hold the opacity in 16 bits, all else in 32.
void WriteValue(ByteWriter& out, std::size_t index, std::int32_t value) {
    if (index == Motion::Opacity) {
        out.Write(static_cast<std::int16_t>(value));
    } else {
        out.Write(value);
    }
}
std::int32_t ReadValue(ByteReader& in, std::size_t index) {
    return index == Motion::Opacity ? in.Read<std::int16_t>() : in.Read<std::int32_t>();
}

/// Only what the options let move.
void WriteKey(ByteWriter& out, const Motion::Key& key, std::uint32_t option) {
    out.Write(key.time);
    if ((option & Motion::MovesPart) != 0) {
        out.Write(key.part);
    }
    for (std::size_t c = 0; c < Channels.size(); ++c) {
        if ((option & Channels[c].option) == 0) {
            continue;
        }
        for (std::size_t i = Channels[c].first; i < Channels[c].end; ++i) {
            WriteValue(out, i, key.values[i]);
        }
        out.Write(key.curves[c]);
    }
}

Motion::Key ReadKey(ByteReader& in, std::uint32_t option) {
    Motion::Key key;
    key.time = in.Read<std::int32_t>();
    if ((option & Motion::MovesPart) != 0) {
        key.part = in.Read<std::uint8_t>();
    }
    for (std::size_t c = 0; c < Channels.size(); ++c) {
        if ((option & Channels[c].option) == 0) {
            continue;
        }
        for (std::size_t i = Channels[c].first; i < Channels[c].end; ++i) {
            key.values[i] = ReadValue(in, i);
        }
        key.curves[c] = in.Read<Motion::Curve>();
    }
    return key;
}

}  // namespace

bool CModule_Animation_KeyFrameMotion::SetParam(Param param) {
    if (param.keys.empty() || param.keys.size() > MaxKeys) {
        LogFail(E_INVALIDARG);
        return false;
    }
    m_sequencer.Stop();
    m_param = std::move(param);
    return true;
}

std::u16string CModule_Animation_KeyFrameMotion::Describe() const {
    return Format(u"Animation-KeyFrameMotion Option=0x%08x, KeyFrames=%u", m_param.option,
                  static_cast<std::uint32_t>(m_param.keys.size()));
}

void CModule_Animation_KeyFrameMotion::WriteState(ByteWriter& out) const {
    out.Write(m_param.option);
    out.Write(static_cast<std::uint16_t>(m_param.keys.size()));
    for (const Key& key : m_param.keys) {
        WriteKey(out, key, m_param.option);
    }
    for (std::size_t i = 0; i < ValueCount; ++i) {
        WriteValue(out, i, m_param.base[i]);
    }
}

void CModule_Animation_KeyFrameMotion::ReadState(ByteReader& in) {
    Param param;
    param.option = in.Read<std::uint32_t>();
    const auto count = in.Read<std::uint16_t>();
    if (count == 0 || count > MaxKeys) {
        in.Fail();
    }
    while (in.Ok() && param.keys.size() < count) {
        param.keys.push_back(ReadKey(in, param.option));
    }
    for (std::size_t i = 0; i < ValueCount; ++i) {
        param.base[i] = ReadValue(in, i);
    }
    m_param = std::move(param);
}

HRESULT CModule_Animation_KeyFrameMotion::Restart() {
    if (m_param.keys.empty()) {
        return LogFail(E_NOT_INITIALISED);
    }
    if ((m_param.option & HasStarted) == 0) {
        TakeStart();
    }
    std::vector<std::int32_t> times(m_param.keys.size());
    std::ranges::transform(m_param.keys, times.begin(), &Key::time);
    const auto play = static_cast<KeyFramePlay>(std::min(m_param.option & PlayMask, 2u));
    return m_sequence.Set(times, KeyFrameTimes::Positions, play) && m_sequencer.Start(m_sequence) ? S_OK
                                                                                                  : LogFail(E_FAIL);
}

void CModule_Animation_KeyFrameMotion::TakeStart() {
    const Values now = GetValues(*GetOwner());
    const bool isRelative = (m_param.option & IsRelative) != 0;
    Key& start = m_param.keys.front();
    start.time = LeadBack;
    start.curves = {};
    start.values = isRelative ? Values{} : now;
    m_param.base = isRelative ? now : Values{};
    m_param.option |= HasStarted;
}

bool CModule_Animation_KeyFrameMotion::Update(std::uint32_t elapsed) {
    if (IsDone()) {
        return true;  // finished from outside: whoever did it may have placed the object anew
    }
    if (TheSystemInf.IsEffectOptionEnabled(MotionsEffect)) {
        Advance(static_cast<std::int32_t>(elapsed));
    } else if (m_sequence.GetPlay() == KeyFramePlay::Once) {
        Finish();
    }
    return true;
}

void CModule_Animation_KeyFrameMotion::Finish() {
    if (IsRunning()) {
        // With a single key the sequence's length is 0, but its one segment must be played.
        const std::span<const CKeyFrameSequence::Frame> frames = m_sequence.GetFrames();
        Advance(frames.size() > 1 ? m_sequence.GetLength() : frames.front().duration);
    }
}

void CModule_Animation_KeyFrameMotion::Advance(std::int32_t elapsed) {
    if (!m_sequencer.Advance(elapsed)) {
        return;  // restored, but not restarted yet
    }
    Apply();
    if (m_sequencer.IsAtEnd()) {
        SetDone();
    }
}

CModule_Animation_KeyFrameMotion::Values CModule_Animation_KeyFrameMotion::Interpolate(
    const SKeyFrameWindow& window) const {
    constexpr std::int32_t half = 0x7FFF;
    constexpr float Highest = 0x7FFFFF80;  // the last float below 2^31

    const Key& previous = m_param.keys[window.previous.index];
    const Key& current = m_param.keys[window.current.index];
    const Key& next = m_param.keys[window.next.index];
    const Key& after = m_param.keys[window.after.index];
    const auto interpolate = [&](Curve curve, std::size_t i) -> std::int32_t {
        const std::int32_t from = current.values[i];
        const std::int32_t to = next.values[i];
        switch (curve) {
            case Curve::Step:
                return window.fraction > half ? to : from;
            case Curve::Linear:
                return static_cast<std::int32_t>(from + ((std::int64_t{to} - from) * window.fraction >> 16));
            case Curve::Spline: {
                const float value = window.Spline(static_cast<float>(previous.values[i]), static_cast<float>(from),
                                                  static_cast<float>(to), static_cast<float>(after.values[i]));
                return static_cast<std::int32_t>(std::clamp(value, -Highest, Highest));  // it can leave the 32 bits
            }
            default:
                return from;
        }
    };
    Values values{};
    for (std::size_t c = 0; c < Channels.size(); ++c) {
        for (std::size_t i = Channels[c].first; i < Channels[c].end; ++i) {
            values[i] = WrapAdd(m_param.base[i], interpolate(next.curves[c], i));
        }
    }
    return values;
}

void CModule_Animation_KeyFrameMotion::Apply() {
    CObject& object = *GetOwner();
    const SKeyFrameWindow window = m_sequencer.GetWindow();
    const Values values = Interpolate(window);
    const auto moves = [this](std::uint32_t option) { return (m_param.option & option) != 0; };
    if (moves(MovesOffset)) {
        object.SetOffset({values[OffsetX], values[OffsetY]});
    }
    if (moves(MovesPosition)) {
        object.SetPosition({values[PositionX], values[PositionY]});
    }
    if (moves(MovesZoom)) {
        object.SetZoom({values[ZoomX], values[ZoomY]});
    }
    if (moves(MovesRotation)) {
        object.SetRotation(values[Rotation] % FullTurn);
    }
    if (moves(MovesOpacity)) {
        object.SetOpacity(std::clamp(values[Opacity], 0, MaxOpacity));
    }
    if (moves(MovesPart)) {
        object.SetImagePart(m_param.keys[window.current.index].part);
    }
}

}  // namespace AdvObject
