#include "ApsText.h"

#include "AdvWork.h"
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
        CTaskInfo* const window = m_adventure->GetWindow();
        if (!AdvWindowIsTextComplete(window)) {
            if (!m_adventure->IsTrayButtonPressed() && ScenarioIsPageAdvanceInput()) {
                MayFail(AdvWindowFinishText(window));
            }
            return false;
        }
        m_adventure->SetTextEndKind(TextEndKind::Page);
        if (IsAutoMode() && !m_isTimed) {
            m_adventure->StartAutoWait();
        }
        m_isTimed = IsAutoMode();
        bool taken = false;
        return Succeeded(m_adventure->CheckSystemInput(taken)) && !taken &&
               (ScenarioIsPageAdvanceInput() || IsAutoMode());
    }

private:
    CTWork_Adventure* m_adventure;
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

    CTaskInfo* const window = adventure.GetWindow();
    TRY(AdvWindowClearText(window));
    TRY(AdvWindowSetText(window, {.records = page->text.GetRecords(),
                                  .startsWithName = page->startsWithName,
                                  .ruby = &page->lineRuby,
                                  .defaultColors = &page->defaultColors}));
    TRY(AdvWindowSetFace(window, static_cast<std::uint32_t>(page->faceId)));
    TRY(AdvWindowShow(window, true));
    adventure.EnableSystemTray();
    if (voice != 0 && !IsSkipMode()) {
        MayFail(PlayCharacterVoice(voice));
    }
    SetSkipState(false);
    adventure.SetTrayBlockerHidden(TrayButtons::All);
    return call.WaitUntil([&adventure, wait = CPageWait(adventure)]() mutable {
        const bool isOver = wait.IsOver();
        if (isOver) {
            TextHistory().SetMark();
            adventure.SetTextEndKind(TextEndKind::None);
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
    CTaskInfo* const window = adventure.GetWindow();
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
    show ? adventure.EnableSystemTray() : adventure.DisableSystemTray();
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
