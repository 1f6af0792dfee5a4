#include "BattleCharScript.h"

#include "app/Log.h"
#include "battlecommon/BattleCtrl.h"
#include "battlecommon/BattleWindow.h"

namespace {

class CWork_CharScript : public CWork_Battle {
public:
    void Start(CTaskInfo& task, CBattleChar& character, std::u16string_view newLabel) {
        if (m_character) {
            m_character->script.Stop();
        }
        m_character = &character;
        m_isDone = false;
        label = newLabel;
        task.SetStep(WorkProc<&CWork_CharScript::StepStart>);
    }
    bool IsDone() const { return m_isDone; }

private:
    static constexpr std::uint32_t TimedText = BattleFlag::TextWaitsTimed | BattleFlag::TextWaitsForVoice;

    /// Nobody has to click while a fight goes on.
    STaskResult StepStart(CTaskInfo& task) {
        TheBattleCtrl().Set(BattleFlag::TextWaitsForClick, false);
        TheBattleCtrl().Set(TimedText);
        return RunScript(task, label);
    }
    STaskResult StepContinue(CTaskInfo& task) { return RunScript(task, {}); }

    STaskResult RunScript(CTaskInfo& task, std::u16string_view from) {
        const HRESULT hr = m_character->RunScriptLabel(task, *this, from);
        if (Failed(hr)) {
            return TaskFail(LogPrintHr(hr, Here(), LogType::Error, u"ParamError - Mode No."));
        }
        if (hr == S_FALSE) {
            task.SetStep(WorkProc<&CWork_CharScript::StepContinue>);
            return TaskResult_Yield;
        }
        TheBattleCtrl().Set(BattleFlag::TextWaitsForClick | TimedText, false);
        BattleClearMessageWindow();
        m_isDone = true;
        task.SetStep(TaskIdleProc);
        return TaskResult_Yield;
    }

    CBattleChar* m_character = nullptr;
    bool m_isDone = false;
};

}  // namespace

HRESULT TMake_CharScript(CTaskInfo& parent, CBattleChar& character, std::u16string_view label) {
    if (!character.script.HasLabel(label)) {
        return S_OK;
    }
    constexpr BattleSlot slot = BattleSlot::CharScript;
    CWork_CharScript* work = FindWork<CWork_CharScript>(BattleGetTaskSlot(slot));
    const bool isNew = !work;
    if (isNew) {
        work = BattleTaskCreate<CWork_CharScript>(slot, u"CharScript");
    }
    CTaskInfo* const task = BattleGetTaskSlot(slot);
    if (!work || (isNew && !TaskAttach(&parent, task))) {
        TaskDestroy(task);
        return LogPrintHr(E_FAIL, Here(), LogType::Error, u"NewTask Don't Created.");
    }
    work->Start(*task, character, label);
    return S_OK;
}

bool TCtrlChild_CharScript_IsDone() {
    const CWork_CharScript* const work = FindWork<CWork_CharScript>(BattleGetTaskSlot(BattleSlot::CharScript));
    return !work || work->IsDone();
}
