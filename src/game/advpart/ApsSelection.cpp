#include "ApsSelection.h"

#include "AdvWork.h"
#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "tasksystem/TaskPriorities.h"
#include "tasksystem/TaskUtility.h"
#include "textcontrol/TextFieldCharRender.h"
#include "windowcontrol/DestWindow.h"

namespace {

/// What the window with the choices uses.
class CTevWork_Dest : public IScriptCommandWork {
public:
    ~CTevWork_Dest() override { TaskKill(*window); }

    TaskSlot* window = nullptr;
    CTextFieldCharTextureBuffer glyphs;
    std::int32_t result = 0;
};

HRESULT WaitForChoice(ScriptCall& call) {
    CTWork_Adventure* adventure = nullptr;
    TRY(call.GetOwner(adventure));
    CTaskInfo* const window = adventure->GetTask(AdvTask::Choices);
    if (window) {
        bool taken = false;
        return DestIsRunning(window) ? S_OK : adventure->CheckSystemInput(taken, true);
    }
    CTevWork_Dest* dest = nullptr;
    TRY(call.GetPending(dest));
    TRY(ScenarioSetResult(dest->result + 1));
    adventure->SetWaitIconOnEmpty(false);
    return call.NextFrame();
}

HRESULT Choose(ScriptCall& call, CTWork_Adventure& adventure, const std::vector<SChoice>& choices) {
    constexpr std::uint32_t GlyphEdge = 512;
    for (const SChoice& choice : choices) {
        if (choice.text.size() > SChoice::MaxLength) {
            DebugMsgBox(Here(), 0, u"選択肢の文字が不正です。");
            return LogFail(E_FAIL);
        }
    }
    SetSkipState(false);
    ScenarioCancelAutoSkip();
    auto dest = std::make_unique<CTevWork_Dest>();
    TRY(dest->glyphs.Init(TheGraphics, {{GlyphEdge}}));
    dest->window = &adventure.Slot(AdvTask::Choices);
    TRY(DestCreate(adventure.Slot(AdvTask::Choices), adventure.GetAdventureTask(),
                   {.movePriority = MovePriority::Choices,
                    .drawPriority = DrawPriority::Choices,
                    .choices = choices,
                    .glyphs = &dest->glyphs,
                    .result = &dest->result,
                    .tray = &adventure.Slot(AdvTask::Tray)}));
    adventure.SetTrayBlockerHidden(TrayButtons::All);
    adventure.SetTextEndKind(TextEndKind::None);
    adventure.SetWaitIconOnEmpty(false);
    TRY(adventure.HideWindow(true));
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
        if (choice.usage < 0 || choice.usage > static_cast<std::int32_t>(ChoiceUsage::Hidden)) {
            DebugMsgBox(Here(), 0, u"条件の値が不正です。 usage=%u", choice.usage);
            return LogFail(E_FAIL);
        }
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
