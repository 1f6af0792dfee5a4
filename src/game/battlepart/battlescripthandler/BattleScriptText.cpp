// What scripts say in battles. Text waits as the script has asked: for a click, for a while, or not at all. In labels
// that run while the fight goes on it waits for a while, unless they turn that off.
//
//     text-waits-for-click 1
//     face 1
//     [艾莉希亞] 「跟緊我的燈！」            # in a character's script, the name is that of the character
//     window 0, 0, 1                        # hides it; 1 in the middle shows it, the last number is for fading
//     choose-answer "前進", "撤退"            # up to six; "rv" is the answer, from 1 on
#include "CharDataAccess.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "battlecommon/BattleCtrl.h"
#include "battlecommon/BattleWindow.h"
#include "battlescripthandler/BattleCommands.h"
#include "savecontrol/GlobalSave.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "scenariocontrol/ScriptTextLine.h"
#include "soundcontrol/CharacterVoice.h"
#include "soundcontrol/SoundControl.h"
#include "soundcontrol/VoiceFade.h"
#include "text/Text.h"
#include "windowcontrol/AdvWindow.h"
#include "windowcontrol/DestWindow.h"

namespace {

// Waits.

/// Until a text has been read.
class CTextWait {
public:
    HRESULT Poll() { return !TaskIsQuitDialogActive() && (this->*m_step)() ? S_OK : S_FALSE; }

private:
    using Step = bool (CTextWait::*)();
    static constexpr std::int32_t Time = 250, LongTime = 2750, ReadingTime = 1500;  // ms
    static constexpr std::uint64_t Click = Button::MouseLeft | Button::Confirm | Button::FastForward;

    bool WaitForFeed() {
        CTaskInfo* const window = BattleGetTaskSlot(BattleSlot::MessageWindow);
        if (BattleIsSkipPressed(false)) {
            MayFail(AdvWindowFinishText(window));
        }
        if (!window || AdvWindowIsTextComplete(window)) {
            m_left = GetTimeToRead();
            m_step =
                TheBattleCtrl().Has(BattleFlag::TextWaitsTimed) ? &CTextWait::WaitForVoice : &CTextWait::WaitForClick;
        }
        return false;
    }
    bool WaitForClick() { return TheInput.IsButtonPushed(Click | Button::MouseRight | Button::Cancel); }
    bool WaitForVoice() {
        m_left -= static_cast<std::int32_t>(TheFrameTimer.GetElapsed());
        const bool isHurried = BattleIsSkipPressed(false);
        if (isHurried || !SoundIsVoicePlaying(0)) {
            m_left = isHurried ? Time : std::max(Time, m_left);
            m_step = &CTextWait::WaitForTime;
        }
        return false;
    }
    static std::int32_t GetTimeToRead() {
        const CBattleCtrl& ctrl = TheBattleCtrl();
        if (!ctrl.Has(BattleFlag::TextWaitsForVoice)) {
            return Time;
        }
        return ctrl.Has(BattleFlag::VoicePlayed) ? ReadingTime : LongTime;
    }
    bool WaitForTime() {
        m_left -= static_cast<std::int32_t>(TheFrameTimer.GetElapsed());
        return m_left <= 0 || TheInput.IsButtonPushed(Click);
    }

    Step m_step = &CTextWait::WaitForFeed;
    std::int32_t m_left = 0;
};

/// Its window never outlives the script that asks.
class CChoice {
public:
    CChoice() = default;
    CChoice(const CChoice&) = delete;
    CChoice& operator=(const CChoice&) = delete;
    ~CChoice() {
        if (m_window && BattleGetTaskSlot(BattleSlot::Choice) == m_window) {
            TaskKill(m_window);
        }
    }

    HRESULT Open(CTaskInfo& task, std::span<const SChoice> choices) {
        const SBattlePriorities priorities = BattleGetPriorities(BattleSlot::Choice);
        TRY(DestCreate(BattleTaskSlot(BattleSlot::Choice), &task,
                       {.movePriority = priorities.move,
                        .drawPriority = priorities.draw,
                        .choices = choices,
                        .outcome = m_outcome}));
        m_window = BattleGetTaskSlot(BattleSlot::Choice);
        return S_OK;
    }
    HRESULT Poll() const {
        return TaskIsActive(BattleGetTaskSlot(BattleSlot::Choice)) ? S_FALSE : ScenarioSetResult(m_outcome->result + 1);
    }

private:
    std::shared_ptr<SChoiceOutcome> m_outcome = std::make_shared<SChoiceOutcome>();
    CTaskInfo* m_window = nullptr;
};

// Text.

/// The speaker is the character whose script runs, whatever the script calls him.
std::vector<std::string> GetRecords(const BattleCall& call, const SScriptTextLine& line) {
    constexpr std::size_t recordLimit = 8;
    std::vector<std::string> records = line.text.GetRecords();
    const CBattleChar* const speaker = call.work.labelChar;
    if (line.startsWithName && speaker && speaker->data) {
        records.front() = WideToMb(CharDataGetName(*speaker->data));
        records.resize(std::min(records.size(), recordLimit));
    }
    return records;
}

HRESULT ShowInWindow(CAdvTextInfoPack& page) {
    CTaskInfo* const window = BattleGetTaskSlot(BattleSlot::MessageWindow);
    if (!window) {
        return LogFail(E_FAIL);
    }
    TRY(LogHr(AdvWindowSetText(window, {.records = page.text.GetRecords(),
                                        .startsWithName = page.startsWithName,
                                        .ruby = &page.lineRuby,
                                        .hyperlinks = &page.hyperlinks})));
    page.UpdateCursor();
    TRY(LogHr(AdvWindowSetFace(window, static_cast<std::uint32_t>(std::exchange(page.facePicture, 0)))));
    TRY(LogHr(AdvWindowSetCharEffect(window, static_cast<std::uint32_t>(page.charEffect))));
    return LogHr(AdvWindowShow(window, true));
}

void Speak(const CAdvTextInfoPack& page, std::uint32_t voice, bool isHeard) {
    CBattleCtrl& ctrl = TheBattleCtrl();
    ctrl.Set(BattleFlag::VoicePlayed, false);
    if (voice == 0 || !isHeard) {
        VoiceFadeUnregister(0);
        return;
    }
    for (const std::uint32_t each : page.GetVoices()) {
        MayFail(PlayCharacterVoice(each));
        if (SoundIsVoicePlaying(static_cast<std::int32_t>(VoiceIdGetNumber(each)))) {
            ctrl.Set(BattleFlag::VoicePlayed);
        }
    }
    VoiceFadeSetEntryState(voice, VoiceEntryState::Playing);
}

HRESULT ShowLine(const BattleCall& call, const SScriptTextLine& line, bool isHeard) {
    CAdvTextInfoPack& page = TheBattleText();
    const std::int32_t speaker = line.FindSpeaker(line.startsWithName);
    if (line.voice != 0) {
        const std::uint32_t voice =
            speaker == -1 ? line.voice : VoiceIdMake(line.voice, static_cast<std::uint32_t>(speaker));
        TRY(LogHr(page.AddVoice(voice)));
        GlobalSaveSetVoiceHeard(VoiceIdGetSpeaker(voice));  // also when he skips it
    }
    MayFail(page.SetTextRef(line.number, call.GetFileName()));
    page.isBeingRead = true;
    page.startsWithName = line.startsWithName;
    TRY(LogHr(page.text.SetPendingRecords(GetRecords(call, line))));
    TRY(LogHr(page.lineRuby.Merge(line.ruby, 0, 0)));
    TRY(ShowInWindow(page));
    Speak(page, line.voice, isHeard);
    return S_OK;
}

HRESULT ShowText(BattleCall& call, RecordValue counts, CParamCtrl3& arguments) {
    constexpr std::uint32_t voiceFadeOut = 400;  // ms
    const bool isHurried = BattleIsSkipPressed(true);
    BattleClearMessageWindow();
    SScriptTextLine line;
    TRY(line.Read(call.Access(), static_cast<std::uint32_t>(counts.value), arguments));
    if (line.voice != 0) {
        SoundStopVoicesExcept(0, voiceFadeOut);
        if (!isHurried && !GetSkipState()) {
            VoiceFadeRegister(line.voice);
        }
    }
    TRY(ShowLine(call, line, !isHurried));
    if ((TheBattleCtrl().flags & (BattleFlag::TextWaitsForClick | BattleFlag::TextWaitsTimed)) == 0) {
        return call.Next();
    }
    return call.WaitUntil([wait = CTextWait()]() mutable { return wait.Poll(); });
}

HRESULT SetFace(BattleCall& call, std::int32_t face) {
    TheBattleText().facePicture = face;
    return call.Next();
}
HRESULT SetEffect(BattleCall& call, std::int32_t effect) {
    TheBattleText().charEffect = effect;
    return call.Next();
}
template <std::uint32_t Flag>
HRESULT SetWait(BattleCall& call, bool on) {
    TheBattleCtrl().Set(Flag, on);
    return call.Next();
}
HRESULT ShowWindow(BattleCall& call, std::int32_t /*window*/, bool show, bool animate) {
    show ? ShowMessageWindow(animate) : HideMessageWindow(animate);
    return call.Next();
}

HRESULT Choose(BattleCall& call, const ScriptGroups<SChoice, std::u16string>& choices) {
    if (choices.entries.empty() || choices.entries.size() > SDestCreateParams::MaxChoices) {
        return LogFail(E_INVALIDARG);
    }
    const auto isTooLong = [](const SChoice& choice) { return choice.text.size() > SChoice::MaxLength; };
    if (std::ranges::any_of(choices.entries, isTooLong)) {
        return LogFail(E_INSUFFICIENT_BUFFER);
    }
    const auto choice = std::make_shared<CChoice>();
    TRY(LogHr(choice->Open(call.task, choices.entries)));
    HideMessageWindow(true);
    return call.WaitUntil([choice] { return choice->Poll(); });
}

constexpr BattleCommand Commands[] = {
    Command<ShowText>(1, ScriptTextWord),
    Command<SetFace>(42, "face"),
    Command<SetEffect>(43, "text-effect"),
    Command<SetWait<BattleFlag::TextWaitsForClick>>(44, "text-waits-for-click"),
    Command<SetWait<BattleFlag::TextWaitsTimed>>(45, "text-waits-for-time"),
    Command<Choose>(46, "choose-answer"),
    Command<ShowWindow>(47, "window"),
    Command<ShowText>(51),
};

}  // namespace

std::span<const BattleCommand> BattleTextCommands() {
    return Commands;
}
