#include "AdvWork.h"
#include "ApsGeneral.h"
#include "Dungeon.h"
#include "DungeonControl.h"
#include "FieldMap.h"
#include "GameParts.h"
#include "Shop.h"
#include "ShopSaveData.h"
#include "app/Log.h"
#include "partylist/StdPartyInfo.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioFlow.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioTask.h"
#include "tasksystem/TaskUtility.h"
#include "textcontrol/ScenarioUtility.h"

namespace {

/// Before something else than the story takes the screen.
void EndFastText(CTWork_Adventure& adventure) {
    SetSkipState(false);
    ClearSkipAuto();
    adventure.HideWaitIcon();
}

bool Never() {
    return false;
}

/// Null when the party can go there.
const char16_t* FindObstacle() {
    if (TheStdParty.IsEmpty()) {
        return u"nobody is in the party";
    }
    return DungeonChoose() ? nullptr
                           : u"there is no dungeon at the place, or with the setting, that the story asks for";
}

/// The last command before the dungeon, whose own scripts run then. The story goes on at the label when the visit is
/// over.
HRESULT EnterDungeon(ScriptCall& call, CTWork_Adventure& adventure, const std::u16string& label) {
    EndFastText(adventure);
    if (TaskIsActive(adventure.GetDungeonTask())) {
        call.ReportMistake(Here(), u"地下城は既に起動しています。");
        return call.NextFrame();
    }
    if (Failed(ScenarioLabelExists(call.work.GetFileName(), label))) {
        call.ReportMistake(Here(), u"there is no label \"%s\" to go on from", label);
        return call.Next();
    }
    if (const char16_t* const obstacle = FindObstacle()) {
        call.ReportMistake(Here(), u"%s", obstacle);
        return call.GoTo({.label = label, .file = call.work.GetFileName()}, {});
    }
    adventure.StartDungeon(call.work.GetFileName(), label);
    return call.WaitUntil(Never);
}

/// The last command of a dungeon's event: the dungeon goes on. Outside of the dungeon, where a mistake or an older save
/// may have led into an event, it returns as from any call.
HRESULT EndEvent(ScriptCall& call, CTWork_Adventure& adventure) {
    if (!TaskIsActive(adventure.GetDungeonTask())) {
        call.ReportMistake(Here(), u"there is no dungeon whose event could end");
        return CurrentGameState().GetSceneParam().GetSceneCount() == 0 ? call.Next() : ScenarioReturn(&call.task);
    }
    if (TheStdParty.IsEmpty()) {
        call.ReportMistake(Here(), u"nobody is left in the party: the visit ends");
        DungeonReturnToSurface(adventure.GetDungeonTask());
    }
    EndFastText(adventure);
    TRY(adventure.UncoverPart());
    TRY(adventure.ForgetEventCalls());
    adventure.eventDone = true;
    adventure.autoWaitOff = false;
    return call.WaitUntil(Never);
}

HRESULT OpenFieldMap(ScriptCall& call, CTWork_Adventure& adventure) {
    EndFastText(adventure);
    if (TaskIsActive(adventure.GetFieldMapTask())) {  // scripts run beside it
        call.ReportMistake(Here(), u"移動マップは既に起動しています。");
        return call.NextFrame();
    }
    if (TaskIsActive(adventure.GetDungeonTask())) {
        call.ReportMistake(Here(), u"the party is still in the dungeon");
        return call.Next();
    }
    adventure.StartFieldMap();
    return call.NextFrame();
}

/// The player looks for the next place on the map, whose scene the story then goes to.
HRESULT ReturnToFieldMap(ScriptCall& call, CTWork_Adventure& adventure, const std::u16string& label) {
    EndFastText(adventure);
    if (!TaskIsActive(adventure.GetFieldMapTask())) {
        call.ReportMistake(Here(), u"there is no field map to return to");
        return call.Next();
    }
    if (!FieldMapHasPlaces(adventure.GetFieldMapTask())) {  // the player could never leave it
        call.ReportMistake(Here(), u"nothing waits on the field map: it forgets its events whenever one is chosen");
        adventure.CloseFieldMap();
        return call.NextFrame();
    }
    TRY(adventure.UncoverPart());
    TRY(adventure.HideWindow(true));
    TRY(adventure.SetFieldMapReturn(call.work.GetFileName(), label));
    return call.WaitUntil(Never);
}

HRESULT WaitForPart(ScriptCall& call, CTWork_Adventure& adventure, AfterWait next) {
    return call.WaitUntil([&adventure] { return !adventure.IsBusy(); }, next);
}

/// The kind says who the story sends there; all find the same shop.
HRESULT VisitShop(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t kind) {
    constexpr std::uint32_t Modes[] = {0, 1, 2, 0x10000000};
    const std::u16string& shop = CurrentGameState().Find(ShopSavePart)->shopName;
    if (!ShopFileExists(shop)) {
        call.ReportMistake(Here(), u"there is no shop \"%s\"", shop);
        return call.Next();
    }
    EndFastText(adventure);
    TRY(adventure.HideWindow(true));
    adventure.DisableSystemTray();
    const bool isKnown = kind >= 0 && kind < static_cast<std::int32_t>(std::size(Modes));
    if (!isKnown) {
        call.ReportMistake(Here(), u"モード指定 %u は無効な値です。", kind);
    }
    adventure.StartShop(Modes[isKnown ? kind : 0]);
    return WaitForPart(call, adventure, AfterWait::NextFrame);
}

HRESULT SetShop(ScriptCall& call, const JapaneseText& shop) {
    if (ShopFileExists(shop.text)) {
        CurrentGameState().Find(ShopSavePart)->shopName = shop.text;
    } else {
        call.ReportMistake(Here(), u"there is no shop \"%s\"", shop.text);
    }
    return call.Next();
}

template <void (CTWork_Adventure::*Open)()>
HRESULT OpenMenu(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t /*unused*/) {
    SetSkipState(false);
    ClearSkipAuto();
    (adventure.*Open)();
    return WaitForPart(call, adventure, AfterWait::SameFrame);
}

HRESULT ShowStaffRoll(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t roll) {
    SetSkipState(false);
    ScenarioDeleteAllSounds();
    TRY(adventure.ClearStage());
    TRY(adventure.HideWindow(false));
    TaskHide(adventure.GetTask(AdvTask::Tray));
    TRY(adventure.SuspendChildren());
    TRY(LogHr(TheGameParts.staffRoll(roll)));
    // The roll holds the game: when this is asked, it has ended.
    return call.WaitUntil([&adventure] { return Succeeded(LogHr(adventure.ResumeChildren())); }, AfterWait::NextFrame);
}

constexpr ScriptCommand Commands[] = {
    Command<ShowStaffRoll, SkipCheck::No>(167, "staff-roll"),
    LeavingCommand<EnterDungeon, SkipCheck::No>(341, "dungeon"),
    LeavingCommand<EndEvent, SkipCheck::No>(342, "event-end"),
    Command<OpenFieldMap, SkipCheck::No>(346, "field-map"),
    LeavingCommand<ReturnToFieldMap, SkipCheck::No>(349, "field-map-return"),
    Command<VisitShop, SkipCheck::No>(396, "shop"),
    Command<SetShop, SkipCheck::No>(424, "shop-name"),
    Command<OpenMenu<&CTWork_Adventure::BeginStatusMenu>, SkipCheck::No>(428, "status-menu"),
    Command<OpenMenu<&CTWork_Adventure::BeginItemStorage>, SkipCheck::No>(437, "item-storage"),
};

}  // namespace

std::span<const ScriptCommand> ApsGeneralPartCommands() {
    return Commands;
}
