#include "soundcontrol/StaticSe.h"

#include "AppFolders.h"
#include "MsgBox.h"
#include "app/Log.h"
#include "soundcontrol/SoundControl.h"
#include "systemoption/SystemInf.h"
#include "user/pelariaudio/PelariAudioPlayer.h"
#include "userinterface/UIFControl.h"

namespace {

using Players = std::array<CPelariAudioPlayer, SystemSeCount>;
std::unique_ptr<Players> players;

}  // namespace

bool PlaySystemSe(std::uint32_t number) {
    if (number >= SystemSeCount) {
        LogFail(E_INVALIDARG);
        return false;
    }
    StaticSePlay(number, false);
    return true;
}

void PlayFocusSe() {
    if (!GsUIF::TheUIControl.IsQuiet()) {
        PlaySystemSe(SystemSe::FocusMoved);
    }
}

void StaticSeLoad() {
    StaticSeRelease();
    if (!SoundIsAvailable()) {
        return;
    }
    players = std::make_unique<Players>();
    const Path pack = AppFolders().data + u"se0000.bin";
    for (std::uint32_t number = 0; number < SystemSeCount; ++number) {
        if (Failed(PelariLoadPackEntry((*players)[number], pack, number, PelariLoad::StaticOnly))) {
            LogPrint(Here(), LogType::Error, u"load failed : static se %u", number);
        }
    }
}

void StaticSeRelease() {
    players.reset();
}

bool StaticSePlay(std::uint32_t number, bool stopOthers) {
    if (number >= SystemSeCount) {
        LogFail(E_INVALIDARG);
        return false;
    }
    if (!players || !TheSystemInf.IsSystemSeEnabled()) {
        return true;
    }
    CPelariAudioPlayer& player = (*players)[number];
    if (stopOthers) {
        for (CPelariAudioPlayer& other : *players) {
            if (&other != &player) {
                other.Stop();
            }
        }
    }
    player.SetVolume(VolumeToAttenuation(static_cast<std::int32_t>(TheSystemInf.GetVolume(SoundChannel::SystemSe))));
    MayFail(player.Restart(0));  // a quick second press is heard, too
    if (Succeeded(player.Play(false))) {
        return true;
    }
    TheSystemInf.SetSystemSeEnabled(false);
    MsgBox(MB_ICONINFORMATION, u"無法播放「%s」（%d）。\n將「%s」靜音。", u"Static SE (system)", number, u"系統音");
    return false;
}

void StaticSeStop(std::int32_t number) {
    constexpr std::int32_t All = -1;
    if (number < All || number >= static_cast<std::int32_t>(SystemSeCount)) {
        LogFail(E_INVALIDARG);
        return;
    }
    for (std::uint32_t index = 0; players && index < SystemSeCount; ++index) {
        if (number == All || static_cast<std::uint32_t>(number) == index) {
            (*players)[index].Stop();
        }
    }
}
