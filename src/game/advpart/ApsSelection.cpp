#include "ApsSelection.h"

#include "AdvWork.h"
#include "app/Log.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskPriorities.h"
#include "tasksystem/TaskUtility.h"
#include "windowcontrol/AutoSaveNotify.h"
#include "windowcontrol/DestWindow.h"

namespace {

struct CTevWork_Dest final : IScriptCommandWork {
    std::shared_ptr<SChoiceOutcome> outcome = std::make_shared<SChoiceOutcome>();
};

HRESULT WaitForChoice(ScriptCall& call) {
    CTWork_Adventure* adventure = nullptr;
    TRY(call.GetOwner(adventure));
    CTaskInfo* const window = adventure->GetTask(AdvTask::Choices);
    if (TaskIsActive(window)) {
        bool isTaken = false;
        return DestIsRunning(window) ? S_OK : adventure->CheckSystemInput(isTaken, true);
    }
    CTevWork_Dest* dest = nullptr;
    TRY(call.GetPending(dest));
    if (adventure->CanSaveNow()) {
        AutoSaveWithNotice(dest->outcome->thumbnail);  // loading it asks the same question again
    }
    adventure->EndRest();
    adventure->SetTrayBlockerHidden(TrayButtons::Modes);
    adventure->SetWaitIconOnEmpty(false);
    TRY(ScenarioSetResult(dest->outcome->result + 1));
    return call.NextFrame();
}

/// Fast text ends here where the player wants that.
void EndModes() {
    SetSkipState(false);
    SetAutoMode(IsAutoMode() && !TheSystemInf.IsCancelAutoAtChoices());
    SetSkipMode(IsSkipMode() && !TheSystemInf.IsCancelSkipAtChoices());
}

HRESULT Choose(ScriptCall& call, CTWork_Adventure& adventure, const std::vector<SChoice>& choices) {
    if (choices.empty() || choices.size() > SDestCreateParams::MaxChoices) {
        return LogFail(E_FAIL);
    }
    bool isSound = true;
    for (const SChoice& choice : choices) {
        if (choice.text.size() > SChoice::MaxLength) {
            call.ReportMistake(Here(), u"選択肢の文字が不正です。");
            isSound = false;
        }
        if (choice.usage > ChoiceUsage::Hidden) {
            call.ReportMistake(Here(), u"条件の値が不正です。 usage=%u", static_cast<std::uint32_t>(choice.usage));
            isSound = false;
        }
    }
    if (!isSound) {
        return LogFail(E_FAIL);
    }
    LogPrint(Here(), LogType::Information, u"choice : %s", choices.front().text);
    EndModes();
    auto dest = std::make_unique<CTevWork_Dest>();
    adventure.SetTrayBlockerHidden(TrayButtons::All);
    TRY(DestCreate(adventure.Slot(AdvTask::Choices), adventure.GetAdventureTask(),
                   {.movePriority = MovePriority::Choices,
                    .drawPriority = DrawPriority::Choices,
                    .choices = choices,
                    .outcome = dest->outcome,
                    .makesThumbnail = true,
                    .tray = &adventure.Slot(AdvTask::Tray)}));
    TRY(adventure.HideWindow(true));
    adventure.SetWaitIconOnEmpty(false);
    adventure.SetTextEndKind(TextEndKind::None);
    TRY(adventure.UpdateWaitIcon());
    return call.Wait(std::move(dest), WaitForChoice);
}

HRESULT ChoosePlain(ScriptCall& call, CTWork_Adventure& adventure,
                    const ScriptGroups<SChoice, std::u16string>& choices) {
    return Choose(call, adventure, choices.entries);
}

struct SConditionalChoice {
    std::u16string text;
    std::int32_t usage = 0;
};
HRESULT ChooseConditional(ScriptCall& call, CTWork_Adventure& adventure,
                          const ScriptGroups<SConditionalChoice, std::u16string, std::int32_t>& given) {
    std::vector<SChoice> choices;
    for (const SConditionalChoice& choice : given.entries) {
        choices.push_back({choice.text, static_cast<ChoiceUsage>(choice.usage)});
    }
    return Choose(call, adventure, choices);
}

constexpr ScriptCommand Commands[] = {
    Command<ChoosePlain>(100, "choose"),
    Command<ChooseConditional>(101, "choose-if"),
};

}  // namespace

std::span<const ScriptCommand> ApsSelectionCommands() {
    return Commands;
}
