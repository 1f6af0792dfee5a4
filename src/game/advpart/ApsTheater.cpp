#include "ApsTheater.h"

#include "AdvWork.h"
#include "app/Log.h"
#include "scenariocontrol/ScenarioInput.h"
#include "tasksystem/TaskUtility.h"
#include "theater/AdvTheater.h"

namespace {

/// Null without a theater: the commands are passed over then.
CAdvTheaterPlayer* GetPlayer(const CTWork_Adventure& adventure) {
    return AdvTheaterGetPlayer(adventure.GetTask(AdvTask::Theater));
}

HRESULT WaitForAdventure(ScriptCall& call, const CTWork_Adventure& adventure) {
    return call.WaitUntil([&adventure] { return !adventure.IsBusy(); });
}
HRESULT Open(ScriptCall& call, CTWork_Adventure& adventure) {
    TRY(adventure.BeginTheater());
    return WaitForAdventure(call, adventure);
}
HRESULT Close(ScriptCall& call, CTWork_Adventure& adventure) {
    TRY(adventure.EndTheater());
    return WaitForAdventure(call, adventure);
}

HRESULT Play(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t /*value*/, const std::u16string& script) {
    LogPrint(Here(), LogType::Information, u"theater : %s", script);
    CAdvTheaterPlayer* const player = GetPlayer(adventure);
    if (player && Failed(player->Start(script))) {
        call.ReportMistake(Here(), u"スクリプト \"%s\" を讀取できませんでした。", script);
    }
    return call.Next();
}
HRESULT Stop(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t /*value*/) {
    if (CAdvTheaterPlayer* const player = GetPlayer(adventure)) {
        player->Unload();
    }
    return call.Next();
}

HRESULT WaitForAnchor(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t /*value*/, std::int32_t anchor) {
    constexpr std::int32_t NoAnchor = -1;
    CAdvTheaterPlayer* const player = GetPlayer(adventure);
    if (player && anchor == NoAnchor) {
        call.ReportMistake(Here(), u"アンカーのＩＤに 0xffffffff は指定できません。");
    }
    if (!player || anchor == NoAnchor) {
        return call.Next();
    }
    player->RequestAnchor(static_cast<std::uint32_t>(anchor));
    return call.WaitUntil([player] {
        ScenarioCheckSkip();
        if (ScenarioIsSkipping() && !TaskIsQuitDialogActive()) {
            player->SetSkip(true);
        }
        if (player->IsWaitingForAnchor()) {
            return false;
        }
        player->ClearAnchor();
        player->SetSkip(false);
        return true;
    });
}

constexpr ScriptCommand Commands[] = {
    Command<Open>(333, "theater-open"),
    Command<Close>(334, "theater-close"),
    Command<Play, SkipCheck::No>(335, "theater-play"),
    Command<Stop, SkipCheck::No>(336, "theater-stop"),
    Command<WaitForAnchor>(337, "theater-anchor"),
};

}  // namespace

std::span<const ScriptCommand> ApsTheaterCommands() {
    return Commands;
}
