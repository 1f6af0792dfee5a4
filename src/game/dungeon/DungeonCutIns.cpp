#include "DungeonCutIns.h"

#include "DataChar.h"
#include "DungeonVariables.h"
#include "app/Log.h"
#include "soundcontrol/SoundControl.h"

HRESULT AllDead(CDungeonCockpit& cockpit) {
    constexpr std::int32_t Bag = 2, Music = 44;
    RemoveUnidentifiedItems(Bag);
    DungeonSetVariable(DungeonVariable::AllDead, 1);
    if (const HRESULT hr = cockpit.LoadDefeat(); Failed(hr)) {
        return LogPrintHr(hr, Here(), LogType::Error, u" AllDead : 文字讀取失敗 name = %s", u"戰鬥_敗北畫面02");
    }
    SoundStopBgmExcept(0, 0);
    MayFail(SoundControlBgm(SoundAction::Play, Music, true, 0, SoundFullVolume));
    return S_OK;
}

bool HyperBattleCutin(SDungeonState& dungeon, CDungeonCockpit& cockpit) {
    constexpr std::u16string_view CutIn = u"hyper_battle.eso";
    if (dungeon.staging.step++ == 0) {
        cockpit.StartScreenCutIn(CutIn);
        return false;
    }
    if (cockpit.IsScreenCutInRunning()) {
        return false;
    }
    cockpit.StartWarningPulse();
    dungeon.encounter.isHyper = false;
    return true;
}
