#include "ApsDialog.h"

#include "AdvWork.h"
#include "IconWait.h"
#include "Movie.h"
#include "app/InputPlus.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "scenariocontrol/ScriptText.h"
#include "tasksystem/TaskPriorities.h"
#include "tasksystem/TaskUtility.h"
#include "text/Text.h"
#include "windowcontrol/Dialogs.h"

namespace {

constexpr std::size_t LongestText = 1024;

std::u16string Unescape(std::u16string_view text) {
    return AdvScriptUnescape(text).substr(0, LongestText);
}

void StopModes() {
    SetSkipState(false);
    ClearSkipAuto();
}

/// A command that lasts as long as its screen. Whoever leaves the command ends the screen.
class CTevWork_Screen : public IScriptCommandWork {
public:
    ~CTevWork_Screen() override { TaskKill(task); }
    TaskSlot task;
};

HRESULT WaitForScreen(ScriptCall& call) {
    CTevWork_Screen* item = nullptr;
    TRY(call.GetPending(item));
    return TaskIsActive(item->task) ? S_OK : call.Next();
}

// Questions.

class CTevWork_Dialog final : public CTevWork_Screen {
public:
    std::int32_t answer = 0;
};

HRESULT WaitForAnswer(ScriptCall& call) {
    CTevWork_Dialog* item = nullptr;
    TRY(call.GetPending(item));
    if (TaskIsActive(item->task)) {
        return S_OK;
    }
    TRY(ScenarioSetResult(item->answer == AnswerYes ? 1 : 0));
    return call.Next();
}

template <std::uint32_t Confirmation>
HRESULT Ask(ScriptCall& call, CTWork_Adventure& adventure, const std::u16string& text,
            const std::optional<std::u16string>& yes, const std::optional<std::u16string>& no) {
    auto item = std::make_unique<CTevWork_Dialog>();
    const std::u16string question = Unescape(text);
    const std::u16string labels[] = {Unescape(yes.value_or(u"")), Unescape(no.value_or(u""))};
    TRY(QueryDialogEsCreate(item->task, &call.task,
                            {.text = question,
                             .labels = {labels[0], labels[1]},
                             .defaultButton = AnswerYes,
                             .confirm = Confirmation,
                             .drawPriority = DrawPriority::ScriptDialog},
                            item->answer, &adventure.byMouse));
    return call.Wait(std::move(item), WaitForAnswer);
}

// Messages.

HRESULT ShowMessage(ScriptCall& call, CTWork_Adventure& adventure, const std::u16string& text, MessageLines lines) {
    auto item = std::make_unique<CTevWork_Screen>();
    TRY(MessageDialogEsCreate(item->task, &call.task,
                              {.text = text, .lines = lines, .drawPriority = DrawPriority::ScriptDialog},
                              &adventure.byMouse));
    return call.Wait(std::move(item), WaitForScreen);
}

HRESULT Tell(ScriptCall& call, CTWork_Adventure& adventure, const std::u16string& text) {
    return ShowMessage(call, adventure, Unescape(text), MessageLines::Block);
}

HRESULT TellWithValues(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t lines, const std::u16string& format,
                       CParamCtrl3& arguments) {
    constexpr std::size_t FirstValue = 2, ValueLimit = 32;
    StopModes();
    if (lines < 0 || lines > static_cast<std::int32_t>(MessageLines::Spread)) {
        call.ReportMistake(Here(), u"第１引数の値が不正です。");
        lines = 0;
    }
    if (arguments.Count() > FirstValue + ValueLimit) {
        call.ReportMistake(Here(), u"only %u values can be told", ValueLimit);
    }
    std::vector<std::u16string> texts(ValueLimit);
    std::vector<FormatArg> values;
    for (std::size_t i = 0; i < ValueLimit && FirstValue + i < arguments.Count(); ++i) {
        if (const std::string* const text = arguments.GetString(FirstValue + i)) {
            texts[i] = MbToWide(*text);
            values.emplace_back(texts[i]);
        } else {
            values.emplace_back(arguments.GetInt(FirstValue + i).value_or(0));
        }
    }
    return ShowMessage(call, adventure, FormatV(Unescape(format), values).substr(0, LongestText),
                       static_cast<MessageLines>(lines));
}

// A movie.

HRESULT PlayMovie(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t number, bool isSkippable) {
    ClearSkipAuto();
    TRY(adventure.HideWindow(false));
    auto item = std::make_unique<CTevWork_Screen>();
    TRY(Movie2Create(item->task, &call.task, static_cast<std::uint32_t>(number), isSkippable));
    return call.Wait(std::move(item), WaitForScreen);
}

// A click.

class CTevWork_Button final : public IScriptCommandWork {
public:
    bool noHold = false;  ///< The key for fast-forwarding ends the wait even if it was held down before.
};

HRESULT WaitForClick(ScriptCall& call) {
    CTevWork_Button* item = nullptr;
    CTWork_Adventure* adventure = nullptr;
    TRY(call.GetPending(item));
    TRY(call.GetOwner(adventure));
    bool taken = false;
    TRY(CheckIconWait(*adventure, taken));
    bool byPlayer = false;
    const bool isOver = ScenarioIsPageAdvanceInput(&byPlayer) || IsAutoMode() || IsSkipMode();
    const bool isKeyHeld = TheInput.IsButtonDown(Button::FastForward) && !TheInput.IsButtonPushed(Button::FastForward);
    if (taken || !isOver || (isKeyHeld && !byPlayer && !item->noHold)) {
        return S_OK;
    }
    EndIconWait(*adventure);
    if (byPlayer) {
        ScenarioCancelAutoSkip();
        call.inputIsUsed = true;
    }
    return call.Next();
}

HRESULT BeginClickWait(ScriptCall& call, CTWork_Adventure& adventure, bool noHold) {
    if (!noHold) {
        ClearSkipAuto();
    }
    BeginIconWait(adventure);
    auto item = std::make_unique<CTevWork_Button>();
    item->noHold = noHold;
    return call.Wait(std::move(item), WaitForClick);
}

constexpr std::uint32_t ScriptConfirmation = 15;  ///< The settings' switch for questions of the story.

constexpr ScriptCommand Commands[] = {
    Command<BeginClickWait>(104, "click-wait"),   Command<PlayMovie>(173, "movie"),
    Command<Ask<Confirm::Always>>(295, "ask"),    Command<Tell>(296, "message"),
    Command<TellWithValues>(307, "message-with"), Command<Ask<ScriptConfirmation>>(332, "ask-again"),
};

}  // namespace

std::span<const ScriptCommand> ApsDialogCommands() {
    return Commands;
}
