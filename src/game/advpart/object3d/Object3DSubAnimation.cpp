#include "object3d/Object3DSubAnimation.h"

#include <algorithm>
#include <span>

#include "app/Log.h"
#include "user/DefFileFormA.h"

namespace {

using Animation = CObject3DSubAnimation;

enum class Rule { Any, Color, Range, Hundredths };

struct Reader {
    Animation::Keys keys;
    std::int32_t time = -1;  // of the latest key frame
    std::array<bool, Animation::ChannelCount> isSet{};
    std::array<Animation::Key, Animation::ChannelCount> block;

    HRESULT OnKeyFrame(const SDefStatement& statement);
    HRESULT OnKeyFrameEnd(const SDefStatement& statement);
    HRESULT OnChannel(Animation::Channel channel, std::span<const SDefArg> numbers, const SDefArg& curve, Rule rule);
};

std::int32_t NumberOf(const SDefArg& argument) {
    return static_cast<std::int32_t>(DefParseNumber(argument.text));
}

HRESULT Reader::OnKeyFrame(const SDefStatement& statement) {
    const std::int32_t next = NumberOf(statement[1]);
    if (next <= time) {
        return LogFail(E_FILE_CORRUPT);
    }
    time = next;
    isSet = {};
    return S_OK;
}

HRESULT Reader::OnKeyFrameEnd(const SDefStatement& /*statement*/) {
    if (std::ranges::count(isSet, true) == 0) {
        return LogFail(E_FILE_CORRUPT);
    }
    for (std::size_t channel = 0; channel < keys.size(); ++channel) {
        if (isSet[channel]) {
            keys[channel].push_back(block[channel]);
        }
    }
    return S_OK;
}

bool ReadCurve(std::u16string_view word, Animation::Curve& curve) {
    static constexpr std::u16string_view Words[] = {u"none", u"linear", u"spline"};
    const auto found = std::ranges::find(Words, word);
    curve = static_cast<Animation::Curve>(found - std::begin(Words));
    return found != std::end(Words);
}

HRESULT Reader::OnChannel(Animation::Channel channel, std::span<const SDefArg> numbers, const SDefArg& curve,
                          Rule rule) {
    constexpr std::int32_t Brightest = 255;
    Animation::Key key{.time = time};
    if (rule == Rule::Color) {
        key.values.back() = Brightest;
    }
    for (std::size_t i = 0; i < numbers.size(); ++i) {
        const std::int32_t number = NumberOf(numbers[i]);
        if (rule == Rule::Color && (number < 0 || number > Brightest)) {
            return LogFail(E_FILE_CORRUPT);
        }
        key.values[i] = static_cast<float>(number) / (rule == Rule::Hundredths ? 100.0f : 1);
    }
    if ((rule == Rule::Range && key.values[0] > key.values[1]) || !ReadCurve(curve.text, key.curve)) {
        return LogFail(E_FILE_CORRUPT);
    }
    block[channel] = key;
    isSet[channel] = true;
    return S_OK;
}

template <Animation::Channel channel, std::size_t count, Rule rule = Rule::Any>
HRESULT Read(const SDefStatement& statement, DefStatementKind, void* reader) {
    const std::span arguments = std::span(statement).subspan(1);
    return static_cast<Reader*>(reader)->OnChannel(channel, arguments.first(count), arguments[count], rule);
}

constexpr SDefKeyword ChannelRows[] = {{u"BgColor", u"nnnni", Read<Animation::BgColor, 4, Rule::Color>},
                                       {u"CamPosition", u"nnni", Read<Animation::CamPosition, 3>},
                                       {u"CamLookAt", u"nnni", Read<Animation::CamLookAt, 3>},
                                       {u"CamFov", u"ni", Read<Animation::CamFov, 1, Rule::Hundredths>},
                                       {u"CamRange", u"nni", Read<Animation::CamRange, 2, Rule::Range>},
                                       {u"FogColor", u"nnni", Read<Animation::FogColor, 3, Rule::Color>},
                                       {u"FogRange", u"nni", Read<Animation::FogRange, 2, Rule::Range>},
                                       {u"BloomBlur", u"ni", Read<Animation::BloomBlur, 1>},
                                       {u"BloomPower", u"ni", Read<Animation::BloomPower, 1>},
                                       {u"BloomShade", u"ni", Read<Animation::BloomShade, 1>},
                                       {u"FadeColor", u"nnnni", Read<Animation::FadeColor, 4, Rule::Color>},
                                       {DefEndBlock, u"", DefMember<&Reader::OnKeyFrameEnd>},
                                       {}};
constexpr SDefKeyword Schema[] = {{u"KeyFrame", u"n", DefMember<&Reader::OnKeyFrame>, ChannelRows}, {}};

/// Adds a key at the start and one at the end, where there are none.
void Complete(std::vector<Animation::Key>& keys, std::int32_t length) {
    if (keys.front().time != 0) {
        keys.insert(keys.begin(), keys.front())->time = 0;
    }
    if (keys.back().time != length) {
        keys.push_back(Animation::Key(keys.back()));
        keys.back().time = length;
    }
}

}  // namespace

HRESULT CObject3DSubAnimation::Load(const File& file, std::uint32_t size, bool isBinary) {
    Clear();
    Reader reader;
    TRY(DefFileFormRead(file, size, isBinary, Schema, nullptr, &reader));
    m_length = std::max(reader.time, 0);
    for (std::size_t channel = 0; channel < ChannelCount; ++channel) {
        std::vector<Key>& keys = reader.keys[channel];
        if (!keys.empty()) {
            Complete(keys, m_length);
            m_tracks[channel].keys = std::move(keys);
        }
    }
    const HRESULT hr = Restart();
    if (Failed(hr)) {
        Clear();
    }
    return hr;
}

void CObject3DSubAnimation::Clear() {
    m_length = 0;
    m_tracks = {};
}

HRESULT CObject3DSubAnimation::SetLoop(bool loops) {
    m_loops = loops;
    return Restart();
}

HRESULT CObject3DSubAnimation::Restart() {
    for (std::size_t channel = 0; channel < ChannelCount; ++channel) {
        Track& track = m_tracks[channel];
        if (track.keys.empty()) {
            continue;
        }
        std::vector<std::int32_t> times(track.keys.size());
        std::ranges::transform(track.keys, times.begin(), &Key::time);
        times.front() = 1;  // how long the way back from the end takes
        const KeyFramePlay play = m_loops ? KeyFramePlay::Repeat : KeyFramePlay::Once;
        if (!track.sequence.Set(times, KeyFrameTimes::Positions, play)) {
            return LogPrintHr(E_FAIL, Here(), LogType::Error, u"%s", ChannelRows[channel].name);
        }
    }
    StartAt(0);
    return S_OK;
}

void CObject3DSubAnimation::StartAt(std::int32_t milliseconds) {
    for (Track& track : m_tracks) {
        if (track.sequencer.Start(track.sequence)) {
            track.sequencer.Advance(milliseconds);
        }
    }
}

void CObject3DSubAnimation::Advance(std::uint32_t milliseconds) {
    constexpr std::uint32_t Most = 0x10000000;
    for (Track& track : m_tracks) {
        track.sequencer.Advance(static_cast<std::int32_t>(std::min(milliseconds, Most)));
    }
}

bool CObject3DSubAnimation::IsFinished() const {
    const auto isAtEnd = [](const Track& track) { return track.sequencer.IsAtEnd(); };
    return !IsLoaded() || (!m_loops && std::ranges::any_of(m_tracks, isAtEnd));
}

CObject3DSubAnimation::Values CObject3DSubAnimation::GetValues(Channel channel) const {
    const Track& track = m_tracks[channel];
    const SKeyFrameWindow window = track.sequencer.GetWindow();
    const Key& from = track.keys[window.current.index];
    Values values = from.values;
    for (std::size_t i = 0; i < values.size() && from.curve != Curve::None; ++i) {
        const float to = track.keys[window.next.index].values[i];
        values[i] = from.curve == Curve::Linear
                        ? from.values[i] + (to - from.values[i]) * static_cast<float>(window.fraction) / 0x10000
                        : window.Spline(track.keys[window.previous.index].values[i], from.values[i], to,
                                        track.keys[window.after.index].values[i]);
    }
    return values;
}
