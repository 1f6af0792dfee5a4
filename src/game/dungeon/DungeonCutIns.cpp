#include "DungeonCutIns.h"

#include "DataChar.h"
#include "DungeonAreas.h"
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

HyperBattleNext HyperBattleCutin(SDungeonState& dungeon, CDungeonCockpit& cockpit) {
    constexpr std::u16string_view CutIn = u"hyper_battle.eso";
    if (dungeon.staging.step++ == 0) {
        cockpit.StartBattleCutIn(CutIn);
        return HyperBattleNext::Wait;
    }
    if (cockpit.IsBattleCutInRunning()) {
        return HyperBattleNext::Wait;
    }
    cockpit.StartWarningPulse();
    dungeon.encounter.isHyper = false;
    if (!std::exchange(dungeon.encounter.isBoss, false)) {
        return HyperBattleNext::Walk;
    }
    RecordFloorReached(dungeon.record.place, dungeon.record.floor);
    DungeonUpdatePlace4OpenArea();
    return HyperBattleNext::Stairs;
}
