// Lines of text: from their command to the page, and until the player has read them.
#include "ApsText.h"

#include "AdvWork.h"
#include "TextFlow.h"
#include "TextLine.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "backlogcontrol/TextHistory.h"
#include "savecontrol/GlobalSave.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioTask.h"
#include "scenariocontrol/ScriptCommand.h"
#include "soundcontrol/CharacterVoice.h"
#include "soundcontrol/SoundControl.h"
#include "soundcontrol/VoiceFade.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskUtility.h"
#include "textcontrol/AdvTextInfoPack.h"
#include "textcontrol/ScenarioUtility.h"
#include "user/BitSwitchDynamic.h"
#include "windowcontrol/AdvWindow.h"
#include "windowcontrol/Dialogs.h"
#include "windowcontrol/SystemTray.h"

namespace {

constexpr std::uint32_t VoiceFadeOut = 400;  // ms
constexpr std::uint32_t SkipButton = 2;      ///< One of TrayButtons.

const std::u16string& ScriptName() {
    return CurrentGameState().GetSceneParam().GetScenarioName();
}

/// In the dungeon lines go on by themselves, unless the script wants it otherwise.
bool IsDungeonAuto(const CTWork_Adventure& adventure) {
    return adventure.record.dungeonActive && !adventure.dungeonNormalText;
}

STextFlow ReadFlow(const CTWork_Adventure& adventure, const CTevWork_Page& page) {
    const bool inDungeon = IsDungeonAuto(adventure);
    return {.skipMode = IsSkipMode(),
            .autoMode = IsAutoMode(),
            .skipKey = TheInput.IsButtonDown(Button::FastForward),
            .isHurried = GetSkipState() && !inDungeon,
            .input = ScenarioIsAdvanceInput(),
            .canSkip = TheSystemInf.IsSkipUnreadText() || TheReadTextFlags.TestBit(ScriptName(), page.textNumber),
            .isInstant = TheSystemInf.GetTextSpeed() == 0,
            .inDungeon = inDungeon,
            .passes = adventure.autoWaitOff,
            .neverWaits = adventure.record.textFeedMode == 1};
}

std::uint32_t UsableButtons(const STextFlow& flow) {
    const std::uint32_t usable = TextIsFlyingBy(flow) ? TrayButtons::Modes : TrayButtons::All;
    return flow.canSkip ? usable : usable & ~SkipButton;
}

// The page and what has been read of it.

/// Until the player has read the page, or it turns by itself.
HRESULT WaitForReader(ScriptCall& call);

void EndPage(CTWork_Adventure& adventure, CAdvTextInfoPack& page) {
    if (SoundIsVoicePlaying(0) && !TheSystemInf.IsVoiceKeptOnPageTurn()) {
        SoundStopVoicesExcept(0, VoiceFadeOut);
    }
    if (page.isBeingRead) {  // not after lines that pass unseen in the dungeon
        MayFail(TheReadTextFlags.SetBit(ScriptName(), page.GetTextNumber()));
    }
    TextHistory().SetMark();
    page.isBeingRead = false;
    page.Clear();
    MayFail(AdvWindowRequestClear(adventure.GetWindow()));
}

HRESULT WaitForReader(ScriptCall& call) {
    CTWork_Adventure* adventure = nullptr;
    TRY(call.GetOwner(adventure));
    CTevWork_Page* item = nullptr;
    TRY(call.GetPending(item));
    SetSkipState(false);
    ShowTextEnd(*adventure, TextEndKind::Page, true);
    STextFlow flow = ReadFlow(*adventure, *item);
    adventure->SetTrayBlockerHidden(UsableButtons(flow));
    SystemTraySetButtonMask(adventure->GetTask(AdvTask::Tray), flow.canSkip);  // the settings may have changed

    bool isTaken = false;
    TRY(adventure->CheckSystemInput(isTaken));
    if (isTaken) {
        adventure->SetWindowPlain(false);
        return S_OK;
    }
    flow = ReadFlow(*adventure, *item);  // the input may have ended a mode
    bool byPlayer = false;
    if (!ScenarioIsPageAdvanceInput(&byPlayer) && !TextGoesOn(flow)) {
        adventure->SetWindowPlain(false);
        return S_OK;
    }
    if (TaskIsQuitDialogActive()) {
        return S_OK;
    }
    ShowTextEnd(*adventure, TextEndKind::None);
    adventure->SetTrayBlockerHidden(UsableButtons(flow));
    CAdvTextInfoPack* const page = ScenarioGetCurrentTextInfo();
    if (!page) {
        return E_FAIL;
    }
    EndPage(*adventure, *page);
    adventure->EndRest();
    adventure->byMouse = byPlayer && !TheInput.IsButtonPushed(Button::Confirm);
    call.inputIsUsed = byPlayer;
    return call.Next();
}

bool IsFeeding(const CTWork_Adventure& adventure, const CAdvTextInfoPack& page) {
    return page.isBeingRead && adventure.record.textFeedMode != 1 && !AdvWindowIsTextComplete(adventure.GetWindow());
}

/// Until the whole text is there. Each page is seen for a frame at least, however fast the player skips.
HRESULT WaitForFeed(ScriptCall& call) {
    CTWork_Adventure* adventure = nullptr;
    TRY(call.GetOwner(adventure));
    CTevWork_Page* item = nullptr;
    TRY(call.GetPending(item));
    CAdvTextInfoPack* const page = ScenarioGetCurrentTextInfo();
    if (!page) {
        return E_FAIL;
    }
    const bool trayTook = adventure->IsTrayButtonPressed();  // any other input shows the text
    if (!trayTook) {
        call.CheckSkip();
    }
    STextFlow flow = ReadFlow(*adventure, *item);
    flow.trayTook = trayTook;
    flow.input = flow.skipKey || adventure->IsActionWanted() || (flow.input && !call.inputIsUsed);
    if (adventure->IsWindowMoving()) {
        if (!flow.passes && !flow.input && !ScenarioIsSkipping()) {
            return S_OK;
        }
        adventure->StopWindowMotion();
    }
    if (TextIsFinished(flow)) {
        TRY(LogHr(AdvWindowFinishText(adventure->GetWindow())));
    }
    if (IsFeeding(*adventure, *page)) {
        ShowTextEnd(*adventure, TextEndKind::Feeding);
        return S_OK;
    }
    if (TaskIsQuitDialogActive()) {
        return S_OK;
    }
    if (flow.autoMode || flow.inDungeon) {
        adventure->StartAutoWait();
    }
    call.runAgain = flow.passes;
    return call.work.ResumeSavedHandler();
}

// A line joins its page.

/// Where the page's next text begins. The speaker's name doesn't count as a line.
STextCursor FindJoint(const CAdvTextInfoPack& page) {
    STextCursor joint = page.cursor;
    if (page.startsWithName && !page.text.GetRecords().empty()) {
        if (joint.line == 0) {
            return {};
        }
        --joint.line;
    }
    return joint;
}

bool TakesName(const ScriptCall& call, const CAdvTextInfoPack& page, const CTevWork_Text& line) {
    if (!line.startsWithName) {
        return false;
    }
    if (!page.CanShowName()) {
        call.ReportMistake(Here(), u"現在の文字モードではネームの表示はできません。\nネームを強制解除します。");
        return false;
    }
    if (!page.text.GetRecords().empty()) {
        call.ReportMistake(Here(),
                           u"文字クリア直後でなければネームを表示するこ與はできません。\nネームを強制解除します。");
        return false;
    }
    return true;
}

void AddVoice(const ScriptCall& call, CAdvTextInfoPack& page, std::uint32_t voice) {
    if (voice == 0) {
        if (!page.GetVoices().empty()) {
            call.ReportMistake(Here(), u"音聲の指定が無いので MultiSpeak で設定した音聲を破棄します。");
        }
    } else {
        TextAddVoice(call, page, voice);
    }
}

HRESULT JoinPage(const ScriptCall& call, CTWork_Adventure& adventure, const CTevWork_Text& line,
                 CAdvTextInfoPack& page) {
    CTaskInfo* const window = adventure.GetWindow();
    const bool hasName = TakesName(call, page, line);
    const STextCursor joint = FindJoint(page);
    const std::int32_t speaker = page.textColorId != -1 ? page.textColorId : line.FindSpeaker(hasName);
    TRY(LogHr(page.defaultColors.Add({joint.line, joint.column, speaker})));
    AddVoice(call, page, line.voice != 0 && speaker != -1 ? VoiceIdMake(line.voice, speaker) : line.voice);
    MayFail(page.SetTextRef(line.textNumber, call.work.GetFileName()));
    page.isBeingRead = true;

    CTextRubyInfoBuffer ruby = line.ruby;
    ruby.Offset(joint.line, joint.column);
    TRY(LogHr(page.lineRuby.Merge(ruby, 0, 0)));
    TRY(LogHr(ruby.Merge(page.commandRuby, 0, 0)));

    std::int32_t textFont = page.textFace, nameFont = -1;
    if (textFont == CAdvTextInfoPack::FromSkin) {
        TRY(AdvWindowGetFontFace(window, textFont));
    }
    TRY(AdvWindowGetNameFontFace(window, nameFont));
    TRY(LogHr(TextHistoryAddText({.records = line.text.GetRecords(),
                                  .voices = page.GetVoices(),
                                  .textFont = textFont,
                                  .nameFont = nameFont,
                                  .startsWithName = hasName,
                                  .ruby = &ruby,
                                  .rubyLine = joint.line,
                                  .rubyColumn = joint.column})));
    if (page.text.GetRecords().empty()) {
        page.startsWithName = hasName;
    }
    TRY(LogHr(page.text.SetPendingRecords(line.text.GetRecords())));
    TRY(LogHr(AdvWindowSetText(window, {.records = page.text.GetRecords(),
                                        .startsWithName = page.startsWithName,
                                        .startRecord = joint.line,
                                        .startOffset = joint.offset,
                                        .feedMode = static_cast<TextFeedMode>(page.feedMode),
                                        .fonts = &page.fonts,
                                        .ruby = &ruby,
                                        .hyperlinks = &page.hyperlinks,
                                        .indents = &page.indents,
                                        .defaultColors = &page.defaultColors})));
    page.UpdateCursor();
    if (Failed(AdvWindowSetFace(window, static_cast<std::uint32_t>(page.facePicture)))) {
        call.ReportMistake(Here(), u"there is no face %d", page.facePicture);
    }
    TRY(LogHr(AdvWindowSetCharEffect(window, static_cast<std::uint32_t>(page.charEffect))));
    return LogHr(AdvWindowShow(window, true));
}

/// Skipping ends at text that the player doesn't know yet.
HRESULT StopAtUnreadText(CTWork_Adventure& adventure) {
    SetSkipMode(false);
    adventure.SetWindowPlain(false);
    if (TaskIsRootPending()) {
        return S_OK;
    }
    return MessageDialogInterCreate({.text = u"無法略過尚未閱讀的文字。", .confirm = Confirm::SkipUnread});
}

void Speak(const ScriptCall& call, const CAdvTextInfoPack& page, const CTevWork_Text& line, bool isHeard) {
    if (line.voice == 0 || !isHeard) {
        VoiceFadeUnregister(0);
        return;
    }
    for (const std::uint32_t voice : page.GetVoices()) {
        if (Failed(PlayCharacterVoice(voice))) {
            call.ReportMistake(Here(), u"there is no voice %u", voice);
        }
    }
    VoiceFadeSetEntryState(line.voice, VoiceEntryState::Playing);
}

HRESULT ShowLine(ScriptCall& call, CTWork_Adventure& adventure, const CTevWork_Text& line) {
    CAdvTextInfoPack* const page = ScenarioGetCurrentTextInfo();
    if (!page || !adventure.GetWindow()) {
        return LogFail(E_FAIL);
    }
    if (IsDungeonAuto(adventure)) {
        SetAutoMode(true);
    }
    STextFlow flow = ReadFlow(adventure, line);
    if (!line.isSuppressed) {
        TRY(JoinPage(call, adventure, line, *page));
        if (line.voice != 0) {
            GlobalSaveSetVoiceHeard(VoiceIdGetSpeaker(line.voice));  // also when the player skips it
        }
        if (!flow.inDungeon) {
            adventure.EnableSystemTray();
        }
        if (flow.skipMode && !flow.canSkip) {
            TRY(LogHr(StopAtUnreadText(adventure)));
            flow.skipMode = false;
        }
    }
    ShowTextEnd(adventure, TextEndKind::Feeding);
    SystemTraySetButtonMask(adventure.GetTask(AdvTask::Tray), flow.canSkip);
    Speak(call, *page, line, TextIsSpoken(flow));
    if (!page->CanBreak()) {
        MayFail(TheReadTextFlags.SetBit(ScriptName(), line.textNumber));
        page->Commit();
        TextHistory().SetMark();
        return call.Next();
    }
    call.work.SetHandler(WaitForFeed, WaitForReader);
    call.runAgain = TextIsFlyingBy(flow) || flow.isHurried;
    return S_OK;
}

/// Before somebody speaks, the last voice fades out and the music steps back, unless the player is in a hurry.
HRESULT WaitToShow(ScriptCall& call) {
    CTWork_Adventure* adventure = nullptr;
    TRY(call.GetOwner(adventure));
    CTevWork_Text* line = nullptr;
    TRY(call.GetPending(line));
    call.CheckSkip();
    const STextFlow flow = ReadFlow(*adventure, *line);
    const bool isHurried = line->isSuppressed || flow.isHurried || (flow.skipKey && !flow.inDungeon);
    if (line->voice != 0 && SoundIsVoicePlaying(0)) {
        if (!isHurried) {
            return S_OK;
        }
        MayFail(SoundControlVoice(SoundAction::Stop, 0, 0, false, 0));
    }
    const bool isHeard = line->voice != 0 && TheSystemInf.IsCharacterVoiceEnabled(VoiceIdGetSpeaker(line->voice));
    if (isHeard && TheSystemInf.IsVoiceWaitsForFade() && !isHurried && !flow.skipMode && !flow.skipKey &&
        VoiceFadeGetState() == VoiceFadeState::Moving) {
        return S_OK;
    }
    return TaskIsQuitDialogActive() ? S_OK : ShowLine(call, *adventure, *line);
}

HRESULT ShowText(ScriptCall& call, CTWork_Adventure& adventure, RecordValue counts, CParamCtrl3& arguments) {
    SetSkipState(false);
    auto line = std::make_unique<CTevWork_Text>();
    TRY(line->Read(call.Access(), static_cast<std::uint32_t>(counts.value), arguments));
    line->textNumber = line->number;
    line->isSuppressed = adventure.autoWaitOff;
    const STextFlow flow = ReadFlow(adventure, *line);
    if (line->voice != 0) {
        if (SoundIsVoicePlaying(0)) {
            SoundStopVoicesExcept(0, VoiceFadeOut);
        }
        if (!TextIsFlyingBy(flow)) {
            VoiceFadeRegister(line->voice);
        }
    }
    adventure.SetTrayBlockerHidden(UsableButtons(flow));
    adventure.SetWindowPlain(flow.skipMode || flow.skipKey);
    // The line is there in this frame already, and what the player did before it counts no longer.
    call.inputIsUsed = true;
    call.runAgain = true;
    return call.Wait(std::move(line), WaitToShow);
}

// Pages that the script ends itself. Only saves of older games can hold such a text mode.

HRESULT RefuseBreak(ScriptCall& /*call*/) {
    return LogFail(E_NOTIMPL);
}

bool BreaksItself(const ScriptCall& call, const CAdvTextInfoPack& page) {
    if (page.CanBreak()) {
        call.ReportMistake(Here(),
                           u"自動改行が有効になっているので何もせず通過します。\n"
                           u"※自動改行が有効になっている時は無使用ようにしてください。");
    }
    return page.CanBreak();
}

template <ScriptHandler Reader>
HRESULT BreakPage(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t window, std::int32_t textNumber) {
    SetSkipState(false);
    CAdvTextInfoPack* const page = ScenarioGetCurrentTextInfo();
    if (!page) {
        return E_FAIL;
    }
    if (BreaksItself(call, *page)) {
        return call.Next();
    }
    if (window != 0 && window != 1) {
        return LogFail(E_FAIL);
    }
    auto item = std::make_unique<CTevWork_Page>();
    item->textNumber = static_cast<std::uint32_t>(textNumber);
    MayFail(page->SetTextRef(item->textNumber, ScriptName()));
    page->isBeingRead = true;
    adventure.SetTrayBlockerHidden(TrayButtons::Modes);
    TaskShow(adventure.GetTask(AdvTask::WaitIcon));
    if (ScenarioIsAdvanceInput() || !TheReadTextFlags.TestBit(ScriptName(), item->textNumber)) {
        SetSkipMode(false);
    }
    call.work.SetPendingWork(std::move(item));
    call.work.SetHandler(WaitForFeed, Reader);
    return S_OK;
}

HRESULT BreakLine(ScriptCall& call, CTWork_Adventure& adventure) {
    CAdvTextInfoPack* const page = ScenarioGetCurrentTextInfo();
    if (!page) {
        return E_FAIL;
    }
    if (BreaksItself(call, *page)) {
        return call.Next();
    }
    TRY(LogHr(page->text.AppendLineBreak()));
    page->Commit();
    TextHistory().SetMark();
    TRY(LogHr(AdvWindowSetText(
        adventure.GetWindow(),
        {.records = page->text.GetRecords(), .startRecord = page->cursor.line, .startOffset = page->cursor.offset})));
    page->UpdateCursor();
    return call.Next();
}

constexpr ScriptCommand Commands[] = {
    Command<ShowText>(1, ScriptTextWord), Command<ShowText>(60),
    Command<BreakLine>(79, "text-line"),  Command<BreakPage<RefuseBreak>>(80),
    Command<BreakPage<RefuseBreak>>(81),  Command<BreakPage<WaitForReader>>(82, "text-page"),
};

}  // namespace

std::span<const ScriptCommand> ApsTextCommands() {
    return Commands;
}
