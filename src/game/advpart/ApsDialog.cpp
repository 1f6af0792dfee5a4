#include "ApsDialog.h"

#include "AdvWork.h"
#include "MainWindow.h"
#include "Movie.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "scenariocontrol/ScriptText.h"
#include "tasksystem/TaskPriorities.h"
#include "tasksystem/TaskUtility.h"
#include "windowcontrol/Dialogs.h"

namespace {

struct CTevWork_Dialog final : IScriptCommandWork {
    TaskSlot task;
    std::int32_t answer = 0;
    bool byMouse = TheAppState.mouseMode;
};

HRESULT WaitForAnswer(ScriptCall& call) {
    CTevWork_Dialog* item = nullptr;
    TRY(call.GetPending(item));
    if (TaskIsActive(item->task)) {
        return S_OK;
    }
    TRY(ScenarioSetResult(item->answer == 1 ? 1 : 0));
    return call.Next();
}

/// "rv" becomes 1 for the first button, else 0.
HRESULT Ask(ScriptCall& call, const std::u16string& text, const std::optional<std::u16string>& yes,
            const std::optional<std::u16string>& no) {
    auto item = std::make_unique<CTevWork_Dialog>();
    const std::u16string question = AdvScriptUnescape(text);
    const std::u16string labels[] = {AdvScriptUnescape(yes.value_or(u"")), AdvScriptUnescape(no.value_or(u""))};
    TRY(QueryDialogEsCreate(item->task, &call.task,
                            {.text = question,
                             .labels = {labels[0], labels[1]},
                             .defaultButton = 1,
                             .drawPriority = DrawPriority::ScriptDialog},
                            item->answer, &item->byMouse));
    return call.Wait(std::move(item), WaitForAnswer);
}

struct CTevWork_Movie final : IScriptCommandWork {
    TaskSlot task;
};

HRESULT WaitForMovie(ScriptCall& call) {
    CTevWork_Movie* item = nullptr;
    TRY(call.GetPending(item));
    return TaskIsActive(item->task) ? S_OK : call.Next();
}

HRESULT PlayMovie(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t number, bool isSkippable) {
    ClearSkipAuto();
    TRY(adventure.HideWindow(false));
    auto item = std::make_unique<CTevWork_Movie>();
    TRY(Movie2Create(item->task, &call.task, static_cast<std::uint32_t>(number), isSkippable));
    return call.Wait(std::move(item), WaitForMovie);
}

constexpr ScriptCommand Commands[] = {
    Command<PlayMovie>(173, "movie"),
    Command<Ask>(295, "ask"),
};

}  // namespace

std::span<const ScriptCommand> ApsDialogCommands() {
    return Commands;
}
