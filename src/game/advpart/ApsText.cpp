#include "ApsText.h"

#include "AdvPart.h"
#include "BackLog.h"
#include "app/DataKeys.h"
#include "app/Log.h"
#include "backlogcontrol/TextHistory.h"
#include "gameres/GameRes.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioTask.h"
#include "soundcontrol/CharacterVoice.h"
#include "soundcontrol/SoundControl.h"
#include "soundcontrol/StaticSe.h"
#include "tasksystem/TaskUtility.h"
#include "text/Text.h"
#include "textcontrol/AdvTextInfoPack.h"
#include "textcontrol/ScenarioUtility.h"
#include "windowcontrol/AdvWindow.h"
#include "windowcontrol/SystemTray.h"

namespace {

/// How a script stores ruby. Lines and columns count from 1.
struct SScriptRuby {
    std::uint16_t line, column, baseLength, placement;
    std::uint32_t size;
};

HRESULT ReadRuby(CCdReader31& cursor, const SParamItem& argument, CTextRubyInfoBuffer& ruby) {
    if (!cursor.SeekPool(static_cast<std::uint32_t>(argument.value))) {
        return LogFail(E_FILE_CORRUPT);
    }
    const std::optional<SScriptRuby> record = cursor.ReadPoolRecord<SScriptRuby>();
    if (!record || record->line == 0 || record->column == 0 || record->baseLength == 0) {
        return LogFail(E_FILE_CORRUPT);
    }
    std::optional<std::string> text = cursor.ReadPoolString(record->size ^ DataKeys::ScenarioTextLength);
    if (!text) {
        return LogFail(E_FILE_CORRUPT);
    }
    return ruby.Add({.line = static_cast<std::uint16_t>(record->line - 1),
                     .column = static_cast<std::uint16_t>(record->column - 1),
                     .baseLength = record->baseLength,
                     .placement = record->placement,
                     .text = std::move(*text)});
}

/// The first argument tells where number and voice lie, and whether the first text is the speaker's name; the texts
/// follow, and then the ruby.
HRESULT ReadPage(ScriptCall& call, const CParamCtrl3& arguments, CAdvTextInfoPack& page, std::uint32_t& voice) {
    CCdReader31& cursor = call.Access().cursor;
    const SParamItem* const head = arguments.GetItem(0);
    if (!head || head->type != ParamType::Pool || !cursor.SeekPool(static_cast<std::uint32_t>(head->value))) {
        return LogFail(E_FILE_CORRUPT);
    }
    const auto number = cursor.ReadPoolRecord<std::uint32_t>();
    const auto speech = cursor.ReadPoolRecord<std::uint32_t>();
    if (!number || !speech) {
        return LogFail(E_FILE_CORRUPT);
    }
    voice = *speech;
    const std::int32_t face = page.faceId;
    page.Clear();
    page.faceId = face;
    page.startsWithName = head->count != 0;
    MayFail(page.SetTextRef(*number, call.work.GetFileName()));
    for (std::size_t i = 1; i < arguments.Count(); ++i) {
        if (const std::string* const line = arguments.GetString(i)) {
            TRY(page.text.AppendRecord(*line, i > 1));
        } else {
            TRY(ReadRuby(cursor, *arguments.GetItem(i), page.lineRuby));
        }
    }
    page.Commit();
    return S_OK;
}

void AddSpeaker(CAdvTextInfoPack& page, std::uint32_t voice) {
    std::int32_t speaker = -1;
    if (page.startsWithName) {
        speaker = GameResFindSpeaker(MbToWide(page.text.GetRecords().front()));
    }
    if (speaker < 0 && voice != 0) {
        speaker = static_cast<std::int32_t>(VoiceIdGetSpeaker(voice));
    }
    MayFail(page.defaultColors.Add({.colorId = speaker}));
}

/// Until the page has been read: by the player, automatically, or not at all while he skips.
class CPageWait {
public:
    explicit CPageWait(CTWork_Adventure& adventure) : m_adventure(&adventure) {}

    bool IsOver() {
        if (m_isHidden) {
            ComeBack();
            return false;
        }
        if (ServeTray()) {
            return false;
        }
        CTaskInfo* const window = m_adventure->window;
        if (!AdvWindowIsTextComplete(window)) {
            if (ScenarioIsPageAdvanceInput()) {
                MayFail(AdvWindowFinishText(window));
            }
            return false;
        }
        m_adventure->ShowWaitIcon(IsAutoMode()   ? WaitIconState::Auto
                                  : IsSkipMode() ? WaitIconState::Skip
                                                 : WaitIconState::PageEnd);
        return ScenarioIsPageAdvanceInput() || HasWaitedEnough();
    }

private:
    /// True when the input was for the system buttons.
    bool ServeTray() {
        std::int32_t code = TrayCode::None;
        MayFail(SystemTrayPollButton(m_adventure->tray, code));
        switch (code) {
            case TrayCode::None:
                return false;
            case TrayCode::Auto:
                SetAutoMode(!IsAutoMode());
                PlaySystemSe(SystemSe::Decide);
                break;
            case TrayCode::Skip:
                SetSkipMode(!IsSkipMode());
                PlaySystemSe(SystemSe::Decide);
                break;
            case TrayCode::HideWindows:
                MayFail(AdvWindowHide(m_adventure->window, false));
                m_adventure->HideWaitIcon();
                TaskHide(m_adventure->tray);
                m_isHidden = true;
                break;
            case TrayCode::Backlog:
            case TrayCode::Backlog + 1:
                MayFail(BackLogOpen(TrayCode::IsByMouse(code)));
                break;
            default:
                break;
        }
        return true;
    }

    void ComeBack() {
        if (ScenarioIsAnyInput()) {
            MayFail(AdvWindowShow(m_adventure->window, false));
            TaskShow(m_adventure->tray);
            m_isHidden = false;
        }
    }

    bool HasWaitedEnough() {
        if (!IsAutoMode()) {
            m_isTimed = false;
            return false;
        }
        if (!m_isTimed) {
            std::size_t characters = 0;
            MayFail(AdvWindowGetCharCount(m_adventure->window, characters));
            const AdvWindow::CSkinInfo* const skin = AdvWindowGetSkinInfo(m_adventure->window);
            const std::int32_t wait = skin->messageWindow.CalcAutoWait(static_cast<std::int32_t>(characters));
            MayFail(SystemTraySetAutoWait(m_adventure->tray, static_cast<std::uint32_t>(std::max(wait, 0))));
            m_isTimed = true;
        }
        return !SystemTrayIsAutoWaiting(m_adventure->tray) && !SoundIsVoicePlaying(0);
    }

    CTWork_Adventure* m_adventure;
    bool m_isHidden = false;
    bool m_isTimed = false;
};

HRESULT ShowText(ScriptCall& call, CTWork_Adventure& adventure, CParamCtrl3& arguments) {
    CAdvTextInfoPack* const page = ScenarioGetCurrentTextInfo();
    if (!page) {
        return E_FAIL;
    }
    std::uint32_t voice = 0;
    TRY(LogHr(ReadPage(call, arguments, *page, voice)));
    AddSpeaker(*page, voice);
    MayFail(page->AddVoice(voice));
    TRY(TextHistoryAddText({.records = page->text.GetRecords(),
                            .voices = page->GetVoices(),
                            .startsWithName = page->startsWithName,
                            .ruby = &page->lineRuby}));

    CTaskInfo* const window = adventure.window;
    TRY(AdvWindowClearText(window));
    TRY(AdvWindowSetText(window, {.records = page->text.GetRecords(),
                                  .startsWithName = page->startsWithName,
                                  .ruby = &page->lineRuby,
                                  .defaultColors = &page->defaultColors}));
    TRY(AdvWindowSetFace(window, static_cast<std::uint32_t>(page->faceId)));
    TRY(AdvWindowShow(window, true));
    TaskShow(adventure.tray);
    if (voice != 0 && !IsSkipMode()) {
        MayFail(PlayCharacterVoice(voice));
    }
    SetSkipState(false);
    return call.WaitUntil([&adventure, wait = CPageWait(adventure)]() mutable {
        const bool isOver = wait.IsOver();
        if (isOver) {
            TextHistory().SetMark();
            adventure.HideWaitIcon();
        }
        return isOver;
    });
}

/// The face beside the text that follows; 0 for none.
HRESULT SetFace(ScriptCall& call, std::int32_t face) {
    if (CAdvTextInfoPack* const page = ScenarioGetCurrentTextInfo()) {
        page->faceId = face;
    }
    return call.Next();
}

HRESULT HideWindow(ScriptCall& call, CTWork_Adventure& adventure) {
    CTaskInfo* const window = adventure.window;
    TRY(AdvWindowHide(window, true));
    return call.WaitUntil([window] {
        if (ScenarioIsSkipping()) {
            MayFail(AdvWindowStopMotion(window));
        }
        return !AdvWindowIsMoving(window);
    });
}

/// Hidden buttons come back with the next text.
HRESULT ShowTray(ScriptCall& call, CTWork_Adventure& adventure, bool show) {
    ClearSkipAuto();
    TaskSetVisible(adventure.tray, show);
    return call.NextFrame();
}

constexpr ScriptCommand Commands[] = {
    Command<ShowText>(1, ScriptTextWord),
    Command<HideWindow>(62, "text-hide"),
    Command<ShowTray>(66, "system-buttons"),
    Command<SetFace>(166, "face"),
};

}  // namespace

std::span<const ScriptCommand> ApsTextCommands() {
    return Commands;
}
