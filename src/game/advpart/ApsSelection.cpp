#include "ApsSelection.h"

#include <algorithm>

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

/// What is wrong with the choices is mended as well as it can be.
void Check(const ScriptCall& call, std::vector<SChoice>& choices) {
    if (choices.size() > SDestCreateParams::MaxChoices) {
        call.ReportMistake(Here(), u"only %u of %u choices can be shown", SDestCreateParams::MaxChoices,
                           choices.size());
        choices.resize(SDestCreateParams::MaxChoices);
    }
    for (SChoice& choice : choices) {
        if (choice.text.size() > SChoice::MaxLength) {
            call.ReportMistake(Here(), u"選択肢の文字が不正です。");
            choice.text.resize(SChoice::MaxLength);
        }
        if (choice.usage > ChoiceUsage::Hidden) {
            call.ReportMistake(Here(), u"条件の値が不正です。 usage=%u", static_cast<std::uint32_t>(choice.usage));
            choice.usage = ChoiceUsage::Disabled;
        }
    }
}

HRESULT Choose(ScriptCall& call, CTWork_Adventure& adventure, std::vector<SChoice> choices) {
    Check(call, choices);
    if (std::ranges::find(choices, ChoiceUsage::Selectable, &SChoice::usage) == choices.end()) {
        call.ReportMistake(Here(), u"there is nothing to choose: \"rv\" is 0");
        TRY(ScenarioSetResult(0));
        return call.Next();
    }
    for (const SChoice& choice : choices) {
        LogPrint(Here(), LogType::Information, u"choice : %s", choice.text);
    }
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
    return Choose(call, adventure, std::move(choices));
}

constexpr ScriptCommand Commands[] = {
    Command<ChoosePlain>(100, "choose"),
    Command<ChooseConditional>(101, "choose-if"),
};

}  // namespace

std::span<const ScriptCommand> ApsSelectionCommands() {
    return Commands;
}
