#include "BattleFlow.h"

#include <algorithm>

#include "BattleCharScript.h"
#include "BattleCharTask.h"
#include "BattleDrawDamage.h"
#include "BattleStartString.h"
#include "app/FrameTimer.h"
#include "app/Log.h"
#include "soundcontrol/SoundControl.h"

CBattleFlow* CBattleFlow::Find() {
    return FindWork<CBattleFlow>(BattleGetTaskSlot(BattleSlot::Battle));
}

STaskResult CBattleFlow::RunStep(CTaskInfo& /*task*/) {
    constexpr int mostSteps = 100;  // of one frame; a battle never needs that many
    m_runsAgain = true;
    for (int i = 0; i < mostSteps && m_runsAgain; ++i) {
        for (; m_waitsDone < m_waitCount; ++m_waitsDone) {
            if (!(this->*m_waits.at(m_waitsDone))()) {
                return TaskResult_Yield;
            }
        }
        m_runsAgain = false;
        if (const HRESULT hr = m_step ? (this->*m_step)() : S_OK; Failed(hr)) {
            return TaskFail(hr);
        }
    }
    return TaskResult_Yield;
}

HRESULT CBattleFlow::Await(std::initializer_list<Wait> waits, Step step) {
    m_waitCount = m_waitsDone = 0;
    for (const Wait wait : waits) {
        m_waits.at(m_waitCount++) = wait;
    }
    m_step = step;
    m_hasPassedFrame = false;
    m_runsAgain = true;
    return S_OK;
}

HRESULT CBattleFlow::GoOn(Step step) {
    return Await({}, step);
}

HRESULT CBattleFlow::GoOnLater(Step step) {
    MayFail(Await({}, step));
    m_runsAgain = false;
    return S_OK;
}

STaskResult CBattleFlow::Release(CTaskInfo& task) {
    // From the last one on: what was made later may use what was made before.
    for (std::int32_t slot = static_cast<std::int32_t>(BattleSlot::Count) - 1; slot > 0; --slot) {
        TaskKill(BattleGetTaskSlot(static_cast<BattleSlot>(slot)));
    }
    if (BattleGetTaskSlot(BattleSlot::Battle) == &task) {
        if (CBattleParam* const param = GetBattleParam()) {
            param->ReleaseMembers();
        }
        SetBattleParam(nullptr);
        ReleaseBattleObjects();
        BattleSetTopTask(nullptr);
    }
    task.ResetHandlers();
    task.ClearWork();
    TaskDeactivateDetach(&task);
    return TaskResult_Yield;
}

// Labels of the common script.

HRESULT CBattleFlow::RunLabel(std::u16string_view name, bool closesWindow, Step next) {
    SetName(name, closesWindow);
    m_afterLabel = next;
    m_isLabelRunning = false;
    Ctrl().Set(BattleFlag::TextWaitsForClick | BattleFlag::TextWaitsTimed, false);
    return GoOn(&CBattleFlow::StepLabel);
}

HRESULT CBattleFlow::StepLabel() {
    const HRESULT hr = Ctrl().RunCommonScriptLabel(
        m_task, *this, m_isLabelRunning ? std::u16string_view() : std::u16string_view(label));
    m_isLabelRunning = true;
    TRY(hr);
    return hr == S_FALSE ? S_OK : EndLabel();
}

HRESULT CBattleFlow::EndLabel() {
    if (closeWindowAfterLabel) {
        HideMessageWindow(true);
    }
    BattleClearMessageWindow();
    return GoOn(Ctrl().Has(BattleFlag::ForcedEnd) ? &CBattleFlow::ForceEnd : m_afterLabel);
}

// What steps wait for.

bool BattleAreCharAnimsDone() {
    for (std::int32_t i = 0; i < BattleSideCount * BattleSlotCount; ++i) {
        CTaskInfo* const animation = BattleGetTaskSlot(BattleSlot::Characters + i);
        HRESULT failure = S_OK;
        if (animation && TCtrlChild_BattleChar_GetChar(animation) &&
            !TCtrlChild_BattleChar_AreClipsLoaded(animation, failure) && Succeeded(LogHr(failure))) {
            return false;
        }
    }
    return true;
}

bool CBattleFlow::IsCharScriptDone() {
    if (!TCtrlChild_CharScript_IsDone()) {
        return false;
    }
    BattleTaskEnd(BattleGetTaskSlot(BattleSlot::CharScript));
    return true;
}

bool CBattleFlow::IsPauseOver() {
    return !fade.StepMs(TheFrameTimer.GetElapsed());
}

bool CBattleFlow::IsVoiceOver() {
    constexpr std::int32_t any = 0;
    if (Ctrl().Has(BattleFlag::WaitsForVoice) && SoundIsVoicePlaying(any) && !BattleIsSkipPressed(false)) {
        return false;
    }
    Ctrl().Set(BattleFlag::WaitsForVoice, false);
    return true;
}

bool CBattleFlow::IsVoiceOrPauseOver() {
    return Ctrl().Has(BattleFlag::WaitsForVoice) ? IsVoiceOver() : IsPauseOver();
}

bool CBattleFlow::IsNextFrame() {
    return std::exchange(m_hasPassedFrame, true);
}

bool CBattleFlow::IsActorIdle() {
    return !Actor() || TCtrlChild_BattleChar_IsIdle(Actor()->animationTask);
}

bool CBattleFlow::IsActorAtRest() {
    return IsActorIdle() || TCtrlChild_BattleChar_IsLooping(Actor()->animationTask);
}

bool CBattleFlow::IsTargetDone() {
    return !Target() || TCtrlChild_BattleChar_IsMainLayerDone(Target()->animationTask);
}

bool CBattleFlow::AreNumbersDone() {
    return TCtrlChild_BattleDamage_IsDone(BattleSlot::ActorDamage);
}

bool CBattleFlow::ArePosChangesDone() {
    return !TaskIsActive(BattleGetTaskSlot(BattleSlot::PosChange0)) &&
           !TaskIsActive(BattleGetTaskSlot(BattleSlot::PosChange1));
}

bool CBattleFlow::IsConclusionOver() {
    return !BattleGetTaskSlot(BattleSlot::Conclusion);
}

bool CBattleFlow::IsInterruptOver() {
    return !TaskIsActive(BattleGetTaskSlot(BattleSlot::Interrupt));
}

bool CBattleFlow::IsFumbleOver() {
    return !TaskIsActive(BattleGetTaskSlot(BattleSlot::Fumble));
}

bool CBattleFlow::IsBannerOver() {
    return !TCtrlChild_BattleStartString_IsActive();
}

bool CBattleFlow::IsPhaseBannerOver() {
    return !TaskIsActive(BattleGetTaskSlot(BattleSlot::ChangePhase));
}
