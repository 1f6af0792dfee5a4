#include "EsoSound.h"

#include <utility>

#include "DataFile.h"
#include "app/Log.h"
#include "dialogs/MessageBox.h"
#include "soundcontrol/SoundControl.h"
#include "systemoption/SystemInf.h"

namespace {

constexpr char16_t Substitute[] = u"se0000.ogg";
constexpr int PlayersOfOneSound = 3;  // so that it can overlap itself

HRESULT OpenSound(CPartialFile& file, std::u16string_view folder, std::u16string_view name) {
    if (Succeeded(OpenDataFile(file, std::u16string(folder) + u".arc", name))) {
        return S_OK;
    }
    return OpenLooseDataFile(file, folder, name);
}

}  // namespace

CEsoSounds TheEsoSounds;

CEsoSound::CEsoSound(std::u16string_view name, std::u16string_view folder) : m_name(name) {
    CArchiveReader file;
    HRESULT hr = OpenSound(file, folder, m_name + u".ogg");
    if (Succeeded(hr)) {
        hr = Open(file);
    }
    if (Succeeded(hr)) {
        return;
    }
    LogPrint(Here(), LogType::Error, u"SE load failed : %s", m_name);
    DebugMsgBox(Here(), MB_ICONSTOP, u"效果音讀取失敗\n 檔案名 = %s\n 讀取替代用SE", m_name);
    if (Succeeded(OpenLooseDataFile(file, CommonFolder, Substitute))) {
        MayFail(Open(file));
    }
}

HRESULT CEsoSound::Open(CPartialFile& file) {
    std::uint32_t size = 0;
    TRY(LogHr(file.GetSize32(size)));
    m_players.Create(PlayersOfOneSound);
    TRY(LogHr(m_players.GetFirst().OpenHandle(file.GetHandle(), size)));
    return m_players.DuplicateAll() ? S_OK : LogFail(E_FAIL);
}

void CEsoSound::Play() {
    if (TheSystemInf.IsSeEnabled()) {
        const auto volume = static_cast<std::int32_t>(TheSystemInf.GetVolume(SoundChannel::Se));
        m_players.PlayNext(VolumeToAttenuation(volume), false);
    }
}

std::shared_ptr<CEsoSound> CEsoSounds::Get(std::u16string_view name) {
    if (!SoundIsAvailable()) {
        return nullptr;
    }
    for (const std::shared_ptr<CEsoSound>& sound : m_sounds) {
        if (sound->GetName() == name) {
            return sound;
        }
    }
    if (m_sounds.size() < Limit) {
        return m_sounds.emplace_back(std::make_shared<CEsoSound>(name));
    }
    if (!std::exchange(m_fullWasLogged, true)) {
        LogPrint(Here(), LogType::Error, u"SE load failed : %s", name);
    }
    return nullptr;
}

void CEsoSounds::StopAll() {
    for (const std::shared_ptr<CEsoSound>& sound : m_sounds) {
        sound->Stop();
    }
}

void CEsoSounds::ReleaseAll() {
    StopAll();
    m_sounds.clear();
    m_fullWasLogged = false;
}
