// How the message window looks, where it stands, and whether it is there.
#include <algorithm>

#include "AdvWork.h"
#include "ApsText.h"
#include "TextLine.h"
#include "app/Log.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScriptCommand.h"
#include "tasksystem/TaskUtility.h"
#include "textcontrol/AdvTextInfoPack.h"
#include "textcontrol/ScenarioUtility.h"
#include "windowcontrol/AdvWindow.h"
#include "windowcontrol/SkinDatabase.h"
#include "windowcontrol/SystemTray.h"

namespace {

/// There is only one.
void CheckWindow(const ScriptCall& call, std::int32_t window) {
    if (window != 0) {
        call.ReportMistake(Here(), u"現状では個別に操作するこ與はできません。\n強制的に全てのWindowを対象與します。");
    }
}

/// Null, with a line in the log, when the scene has no window.
CAdvTextInfoPack* FindPage(const ScriptCall& call) {
    CAdvTextInfoPack* const page = ScenarioGetCurrentTextInfo();
    if (!page) {
        call.ReportMistake(Here(), u"現在のWindowが設定されていません。");
    }
    return page;
}

HRESULT WaitForMotion(ScriptCall& call, CTWork_Adventure& adventure, bool isSkippable) {
    const auto isOver = [&adventure, isSkippable] {
        ScenarioCheckSkip();
        if (isSkippable && ScenarioIsSkipping()) {
            adventure.StopWindowMotion();
        }
        return !adventure.IsWindowMoving();
    };
    return call.WaitUntil(isOver, AfterWait::NextFrame);
}

HRESULT OpenWindow(ScriptCall& call, CTWork_Adventure& adventure) {
    ScenarioClearTextInfo(AllMessageWindows);
    adventure.ClearWindowText();
    TRY(adventure.ShowWindow(true));
    adventure.SetTrayBlockerHidden(TrayButtons::Modes);
    TaskShow(adventure.GetTask(AdvTask::WaitIcon));
    return WaitForMotion(call, adventure, true);
}

HRESULT Hide(CTWork_Adventure& adventure, bool animate) {
    TRY(adventure.HideWindow(animate));
    ShowTextEnd(adventure, TextEndKind::None);
    return S_OK;
}

HRESULT CloseWindow(ScriptCall& call, CTWork_Adventure& adventure) {
    TRY(Hide(adventure, true));
    return WaitForMotion(call, adventure, true);
}

HRESULT ShowWindow(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t window, bool show, bool animate) {
    CheckWindow(call, window);
    TRY(show ? adventure.ShowWindow(animate) : Hide(adventure, animate));
    return call.Next();
}

HRESULT WaitForWindow(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t window, bool isSkippable) {
    CheckWindow(call, window);
    return WaitForMotion(call, adventure, isSkippable);
}

HRESULT FinishWindow(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t window) {
    CheckWindow(call, window);
    adventure.StopWindowMotion();
    return call.NextFrame();
}

/// Hidden buttons come back with the next text.
HRESULT ShowTray(ScriptCall& call, CTWork_Adventure& adventure, bool show) {
    ClearSkipAuto();
    show ? adventure.EnableSystemTray() : adventure.DisableSystemTray();
    return call.NextFrame();
}

HRESULT SelectWindow(ScriptCall& call, std::int32_t number) {
    if (number != 1) {
        call.ReportMistake(Here(), u"出力位置指定が不正です。");
        return call.Next();
    }
    TRY(CurrentGameState().GetSceneParam().SetCurrentWindow(0));
    return call.Next();
}

HRESULT SetTextMode(ScriptCall& call, std::int32_t mode) {
    constexpr std::int32_t ModeMask = 15, ModeCount = 3;
    if ((mode & ModeMask) >= ModeCount) {
        call.ReportMistake(Here(), u"モード指定が不正です。");
        return call.Next();
    }
    return FindPage(call) ? LogFail(E_NOTIMPL) : call.Next();
}

HRESULT SetSkin(ScriptCall& call, CTWork_Adventure& adventure, const std::u16string& name) {
    if (!WindowSkinFindData(name)) {
        call.ReportMistake(Here(), u"スキン \"%s\" は未定義のスキンです。\nスキン設定を確認してください。", name);
        return call.Next();
    }
    const CAdvTextInfoPack* const page = FindPage(call);
    if (page && page->GetSkinName() != name) {
        TRY(adventure.SetWindowSkin(name));
    }
    return call.Next();
}

HRESULT MoveWindow(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t x, std::int32_t y) {
    constexpr std::int32_t Farthest = 0xFFFF;  // nothing is to be seen there, and sizes can still be added
    if (CAdvTextInfoPack* const page = FindPage(call)) {
        page->windowPosition = {std::clamp(x, -Farthest, Farthest), std::clamp(y, -Farthest, Farthest)};
        CTaskInfo* const window = adventure.GetWindow();
        TRY(TaskIsActive(window) ? LogHr(AdvWindowSetPlacement(window, page->windowPosition, {})) : S_OK);
    }
    return call.Next();
}

/// 0 for all, 1 for the only one that there is.
HRESULT ClearPage(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t number) {
    ScenarioClearTextInfo(number > 0 ? number - 1 : AllMessageWindows);
    CTaskInfo* const window = adventure.GetWindow();
    if (window && number <= 1) {
        TRY(LogHr(AdvWindowRequestClear(window)));
        TRY(LogHr(AdvWindowRefreshText(window)));
    }
    return call.Next();
}

/// The face beside the next text; 0 for none.
HRESULT SetFace(ScriptCall& call, std::int32_t face) {
    if (CAdvTextInfoPack* const page = FindPage(call)) {
        page->facePicture = face;
    }
    return call.Next();
}

/// How the next text's characters appear: AdvTextCreateCharEffect.
HRESULT SetCharEffect(ScriptCall& call, std::int32_t effect) {
    constexpr std::int32_t EffectCount = 7;
    CAdvTextInfoPack* const page = FindPage(call);
    if (effect < 0 || effect >= EffectCount) {
        call.ReportMistake(Here(), u"there is no character effect %d", effect);
    } else if (page) {
        page->charEffect = effect;
    }
    return call.Next();
}

constexpr ScriptCommand Commands[] = {
    Command<OpenWindow>(61, "text-show"),
    Command<CloseWindow>(62, "text-hide"),
    Command<ShowWindow>(63, "text-window"),
    Command<WaitForWindow>(64, "text-window-wait"),
    Command<FinishWindow>(65, "text-window-finish"),
    Command<ShowTray>(66, "system-buttons"),
    Command<SelectWindow>(72, "text-select"),
    Command<SetTextMode>(73, "text-mode"),
    Command<SetSkin>(77, "text-skin"),
    Command<MoveWindow>(78, "text-move"),
    Command<ClearPage>(83, "text-clear"),
    Command<SetFace>(166, "face"),
    Command<SetCharEffect>(339, "text-effect"),
};

}  // namespace

std::span<const ScriptCommand> ApsTextWindowCommands() {
    return Commands;
}
