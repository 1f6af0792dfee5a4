#include "user/MixerHandy.h"

#include <algorithm>

#include "app/Log.h"
#include "sound/SoundDevice.h"

struct CMixerHandy::Line {
    MixerLine type;
    std::uint32_t volume = MaxVolume;
    bool held = false;
};

CMixerHandy::Line CMixerHandy::Lines[2] = {{MixerLine::Speakers}, {MixerLine::WaveOut}};

std::uint32_t CMixerHandy::CountLines(MixerLine type) {
    return static_cast<std::uint32_t>(std::ranges::count(Lines, type, &Line::type));
}

bool CMixerHandy::Init(MixerLine type, std::uint32_t mixer) {
    if (mixer >= MixerCount) {
        LogPrint(Here(), LogType::Error, u"error");
        return false;
    }
    if (m_initialised || type == MixerLine::None) {
        m_initialised = true;
        return true;
    }
    const auto free = std::ranges::find_if(Lines, [type](const Line& line) { return line.type == type && !line.held; });
    if (free == std::end(Lines)) {
        LogPrint(Here(), LogType::Information, u"CMixerHandy::Init( 目的のタイプがありません )\n");
        return false;
    }
    m_line = free;
    m_line->held = true;
    m_initialised = true;
    return true;
}

void CMixerHandy::Uninit() {
    if (m_line) {
        m_line->held = false;
    }
    m_line = nullptr;
    m_initialised = false;
}

bool CMixerHandy::GetVolume(std::uint32_t& volume) const {
    if (!m_line) {
        LogPrint(Here(), LogType::Error, u"error");
        return false;
    }
    volume = m_line->volume;
    return true;
}

bool CMixerHandy::SetVolume(std::uint32_t volume) {
    if (!m_line) {
        LogPrint(Here(), LogType::Error, u"error");
        return false;
    }
    m_line->volume = std::min(volume, MaxVolume);
    float gain = 1;
    for (const Line& line : Lines) {
        gain *= static_cast<float>(line.volume) / MaxVolume;
    }
    SoundDevice::SetOutputGain(gain);
    return true;
}
