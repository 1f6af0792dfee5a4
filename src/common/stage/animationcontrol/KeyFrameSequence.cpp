#include "animationcontrol/KeyFrameSequence.h"

#include <limits>

#include "app/Log.h"

namespace {

bool Refuse(std::u16string_view reason, std::size_t frame) {
    LogPrint(Here(), LogType::Error, reason, static_cast<std::uint32_t>(frame));
    return false;
}

}  // namespace

bool CKeyFrameSequence::Set(std::span<const std::int32_t> times, KeyFrameTimes meaning, KeyFramePlay play) {
    if (times.empty()) {
        LogPrint(Here(), LogType::Error, u"error");
        return false;
    }
    const bool arePositions = meaning == KeyFrameTimes::Positions;
    std::vector<Frame> frames;
    frames.reserve(times.size());
    std::int64_t end = 0;
    for (std::size_t i = 0; i < times.size(); ++i) {
        const std::int64_t length = arePositions && i > 0 ? times[i] - end : times[i];
        if (length <= 0) {
            return Refuse(arePositions && i > 1 ? u"フレーム %u の長さが前のフレーム以下です。"
                                                : u"フレーム %u の長さが 0 以下です。",
                          i);
        }
        end += i > 0 ? length : 0;
        if (length > MaxLength || end > std::numeric_limits<std::int32_t>::max()) {
            return Refuse(u"フレーム %u の長さが上限を超えています。", i);
        }
        frames.push_back({i, static_cast<std::int32_t>(length), static_cast<std::int32_t>(end)});
    }
    m_frames = std::move(frames);
    m_play = play;
    return true;
}

void CKeyFrameSequence::Clear() {
    m_frames.clear();
    m_play = KeyFramePlay::Once;
}
