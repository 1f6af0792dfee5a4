#include "AdvWork.h"
#include "ApsGeneral.h"
#include "Game.h"
#include "app/Log.h"
#include "savecontrol/LocalSaveData.h"
#include "savedatawindow/SaveDataWindow.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioTask.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "text/Text.h"
#include "windowcontrol/Dialogs.h"

namespace {

// Recovery points: copies of the game from which it can go on.

/// Keeps the game as it is now. When it comes back, the script goes on at the label. What fails is only logged: the
/// story is more important.
template <HRESULT (CLocalSaveData::*Store)(), bool AlsoInDungeon>
HRESULT StoreRecoveryPoint(ScriptCall& call, CTWork_Adventure& adventure, const JapaneseText& label) {
    constexpr std::size_t MaxBytes = 128;
    if (!AlsoInDungeon && adventure.record.dungeonActive) {
        call.ReportMistake(Here(), u"adv 以外では復旧ポイントを設定できません。");
        return call.Next();
    }
    if (WideToMb(label.text, CodePage::Japanese).size() >= MaxBytes) {
        call.ReportMistake(Here(), u"名前が長すぎます。%u 文字（半角換算）以内にしてください。", MaxBytes);
    }
    MayFail(LogHr(CurrentGameState().GetSceneParam().SetLabelName(label.text)));
    MayFail(LogHr(TheTaskController->BroadcastSave()));
    MayFail(LogHr((TheLocalSaveData().*Store)()));
    return call.Next();
}

/// The adventure starts anew from there. Without a stored point the story goes on.
template <HRESULT (CTWork_Adventure::*Return)()>
HRESULT GoBack(ScriptCall& call, CTWork_Adventure& adventure) {
    const HRESULT hr = (adventure.*Return)();
    if (hr == E_NOT_FOUND) {
        call.ReportMistake(Here(), u"there is no recovery point to go back to");
        return call.Next();
    }
    TRY(LogHr(hr));
    return call.WaitUntil([] { return false; });
}

// The ends.

HRESULT ReturnToTitle(ScriptCall& call, CTWork_Adventure& adventure) {
    adventure.ReturnToTitle();
    return call.WaitUntil([] { return false; });
}

/// The last command of a scene that can be seen again. In the story itself it does nothing.
HRESULT EndRecollection(ScriptCall& call, CTWork_Adventure& adventure) {
    return adventure.IsRecollection() ? ReturnToTitle(call, adventure) : call.Next();
}
HRESULT AskRecollection(ScriptCall& call, CTWork_Adventure& adventure) {
    TRY(ScenarioSetResult(adventure.IsRecollection() ? 1 : 0));
    return call.Next();
}

struct CTevWork_ClearQuestion final : IScriptCommandWork {
    std::int32_t answer = 1;
};
struct CTevWork_ClearSave final : IScriptCommandWork {
    SSaveDataWindowParam screen{.noLoad = true, .noMenu = true, .gameClear = true, .captureScreen = true};
};

/// The command is over before the save screen opens, so that the saved game goes on behind it.
HRESULT OfferClearSave(ScriptCall& call) {
    if (TaskIsRootPending()) {
        return S_OK;
    }
    CTevWork_ClearQuestion* question = nullptr;
    TRY(call.GetPending(question));
    const bool isWanted = question->answer == AnswerYes;
    TRY(call.NextFrame());
    if (!isWanted) {
        return S_OK;
    }
    auto save = std::make_unique<CTevWork_ClearSave>();
    TRY(LogHr(SaveDataWindowOpen(save->screen)));
    call.work.SetPendingWork(std::move(save));  // the screen holds the game until it closes
    return S_OK;
}

HRESULT ClearGame(ScriptCall& call, CTWork_Adventure& adventure) {
    adventure.HideWaitIcon();
    TRY(LogHr(TheGame->OnGameClear(call.task)));
    CLocalSceneParam& scene = CurrentGameState().GetSceneParam();
    scene.SetSaveTitle(Format(u"破關記錄　%s", scene.GetSaveTitle()));
    auto item = std::make_unique<CTevWork_ClearQuestion>();
    TRY(LogHr(QueryDialogInterCreate({.text = u"是否要儲存破關記錄？\n遊戲選單的「尾聲」由這個記錄開始。",
                                      .labels = {u"是", u"否"},
                                      .defaultButton = AnswerYes},
                                     item->answer)));
    return call.Wait(std::move(item), OfferClearSave);
}

HRESULT SaveClearedGame(ScriptCall& call) {
    SetSkipState(false);
    ClearSkipAuto();
    return call.Wait(std::make_unique<CTevWork_ClearQuestion>(), OfferClearSave);
}

constexpr ScriptCommand Commands[] = {
    Command<ClearGame>(168, "game-clear"),
    Command<EndRecollection>(170, "scene-end"),
    Command<AskRecollection>(171, "ask-scene"),
    LeavingCommand<ReturnToTitle>(172, "to-title"),
    Command<SaveClearedGame, SkipCheck::No>(294, "save-cleared"),
    Command<StoreRecoveryPoint<&CLocalSaveData::StoreRecoveryPoint1, true>>(314, "recovery-point"),
    Command<StoreRecoveryPoint<&CLocalSaveData::StoreRecoveryPoint2, false>>(415, "recovery-point-2"),
    Command<GoBack<&CTWork_Adventure::RevertToRecoveryPoint1State>, SkipCheck::No>(417, "recover"),
    Command<StoreRecoveryPoint<&CLocalSaveData::StoreRecoveryPoint3, false>>(442, "retry-point"),
    Command<GoBack<&CTWork_Adventure::RetryFromRecoveryPoint3>, SkipCheck::No>(443, "retry"),
};

}  // namespace

std::span<const ScriptCommand> ApsGeneralFlowCommands() {
    return Commands;
}
