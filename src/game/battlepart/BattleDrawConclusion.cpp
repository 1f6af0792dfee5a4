#include "BattleDrawConclusion.h"

#include "BattlePartyEso.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "battlecommon/BattleCtrl.h"

class CWork_BattleDrawConclusion final : public CWork_Battle {
public:
    explicit CWork_BattleDrawConclusion(CBattleChar& character) : m_character(character) {}

    STaskResult StepStart(CTaskInfo& task);

private:
    STaskResult StepWaitCutin(CTaskInfo& task);
    static STaskResult End(CTaskInfo& task);
    void ShowFighters() const;

    CBattleChar& m_character;
};

STaskResult CWork_BattleDrawConclusion::StepStart(CTaskInfo& task) {
    if (!TheBattleCtrl().Has(BattleFlag::WithoutConclusion)) {
        m_character.RunLabelToEnd(task, *this, u"ConclusionESO", true);
    }
    if (TCtrlChild_BattleCharESO_IsIdle()) {
        return End(task);
    }
    const HRESULT hr = LogHr(TheBattleCtrl().FreezeAll(true));
    if (Failed(hr)) {
        return TaskFail(hr);
    }
    TheBattleCtrl().Set(BattleFlag::ConclusionShown);
    task.SetStep(WorkProc<&CWork_BattleDrawConclusion::StepWaitCutin>);
    return TaskResult_Yield;
}

STaskResult CWork_BattleDrawConclusion::StepWaitCutin(CTaskInfo& task) {
    if (TheInput.IsButtonReleased(Button::MouseLeft | Button::MouseRight) ||
        TheInput.IsButtonDown(Button::Confirm | Button::Cancel)) {
        TCtrlChild_BattleCharESO_Stop();
    }
    if (!TCtrlChild_BattleCharESO_IsIdle()) {
        return TaskResult_Yield;
    }
    ShowFighters();
    return End(task);
}

/// Brings back those who left the picture when they were frozen.
void CWork_BattleDrawConclusion::ShowFighters() const {
    for (CBattleChar* const character : {&m_character, TheBattleCtrl().currentTarget}) {
        if (character) {
            character->clips.RestartLayerClip(BattleLayer::Main);
            character->clips.RestartLayerClip(BattleLayer::Sub);
        }
    }
}

STaskResult CWork_BattleDrawConclusion::End(CTaskInfo& task) {
    MayFail(TheBattleCtrl().FreezeAll(false));
    return BattleTaskEndStep(task);
}

HRESULT TMake_BattleDrawConclusion(CTaskInfo& parent, CBattleChar& character) {
    if (BattleTaskCreate<CWork_BattleDrawConclusion>(BattleSlot::Conclusion, {}, character)) {
        CTaskInfo* const task = BattleGetTaskSlot(BattleSlot::Conclusion);
        task->SetStep(WorkProc<&CWork_BattleDrawConclusion::StepStart>);
        TaskAttach(&parent, task);
    }
    return S_OK;
}
