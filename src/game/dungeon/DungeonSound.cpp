#include "DungeonSound.h"

#include "app/StringUtility.h"
#include "soundcontrol/SoundControl.h"

void CDungeonSound::LoadAll() {
    constexpr int FirstFile = 101;
    m_sounds.clear();
    for (int number = 0; SoundIsAvailable() && number < static_cast<int>(DungeonSe::Count); ++number) {
        m_sounds.push_back(std::make_unique<CEsoSound>(FormatString(u"SE%d", FirstFile + number), u"dgse"));
    }
}

void CDungeonSound::Play(DungeonSe number) {
    const auto index = static_cast<std::size_t>(number);
    if (index < m_sounds.size()) {
        m_sounds[index]->Play();
    }
}
