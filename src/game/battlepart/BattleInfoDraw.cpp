#include "BattleInfoDraw.h"

#include <algorithm>

#include "battlecommon/BattleArt.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleTextLabel.h"
#include "window/GameWindow.h"

namespace {

constexpr std::size_t MostCharacters = 2047;
constexpr std::uint32_t FadeTime = 200;
constexpr std::uint32_t FastForwardFactor = 8;

class CWork_BattleInfoDraw : public CWork_Battle {
public:
    HRESULT SetInfo(CTaskInfo& task, const SBattleInfo& info) {
        m_milliseconds = info.milliseconds;
        m_centerX = info.centerX;
        m_top = info.top;
        const bool isNew = !m_label.Exists();
        const auto size = static_cast<std::uint16_t>(info.fontSize);
        TRY(isNew ? m_label.Create(256, {.size = size}) : m_label.SetSize(size));
        const std::u16string_view text = info.text.substr(0, MostCharacters);
        if (isNew) {
            m_text = text;
        } else if (text != m_text) {
            m_text = text;
            task.SetStep(m_isAppearing ? WorkProc<&CWork_BattleInfoDraw::StepReplaceLater>
                                       : WorkProc<&CWork_BattleInfoDraw::StepReplace>);
        }
        return S_OK;
    }
    void Close(CTaskInfo& task, bool animate) {
        m_text.clear();
        task.SetStep(animate ? WorkProc<&CWork_BattleInfoDraw::StepClose> : BattleTaskEndStep);
    }

    STaskResult StepAppear(CTaskInfo& task) {
        if (const HRESULT hr = m_label.SetText(m_text); Failed(hr)) {
            return TaskFail(hr);
        }
        m_extent = m_label.GetExtent();
        m_alpha.Set(FadeTime, 0, 255);
        m_isAppearing = true;
        task.SetDrawProc(WorkProc<&CWork_BattleInfoDraw::Draw>);
        task.SetStep(WorkProc<&CWork_BattleInfoDraw::StepFadeIn>);
        return TaskResult_Yield;
    }
    STaskResult StepFadeIn(CTaskInfo& task) {
        if (StepRamp()) {
            return TaskResult_Yield;
        }
        m_isAppearing = false;
        fade.SetMs(m_milliseconds, 0, 255);
        task.SetStep(m_milliseconds == 0 ? TaskIdleProc : WorkProc<&CWork_BattleInfoDraw::StepHold>);
        return TaskResult_Yield;
    }
    STaskResult StepHold(CTaskInfo& task) {
        const std::uint32_t factor = BattleIsSkipPressed(true) ? FastForwardFactor : 1;
        if (!fade.StepMs(TheFrameTimer.GetElapsed() * factor)) {
            task.SetStep(WorkProc<&CWork_BattleInfoDraw::StepClose>);
        }
        return TaskResult_Yield;
    }
    STaskResult StepClose(CTaskInfo& task) {
        return FadeOut(task, m_isAppearing ? WorkProc<&CWork_BattleInfoDraw::StepClose> : BattleTaskEndStep);
    }
    STaskResult StepReplace(CTaskInfo& task) { return FadeOut(task, WorkProc<&CWork_BattleInfoDraw::StepAppear>); }
    /// The old text comes to its full strength before it goes.
    STaskResult StepReplaceLater(CTaskInfo& task) {
        return FadeOut(task, WorkProc<&CWork_BattleInfoDraw::StepReplace>);
    }
    STaskResult StepWaitRamp(CTaskInfo& task) {
        if (!StepRamp()) {
            m_isAppearing = false;
            task.SetStep(nullptr);
        }
        return TaskResult_Yield;
    }

    STaskResult Draw(CTaskInfo& /*task*/) {
        return BattleDrawElement([this]() -> HRESULT {
            constexpr std::int32_t LeastWidth = 300, Edge = 32;
            const std::int32_t alpha = m_alpha.Value();
            const auto strength = static_cast<std::uint8_t>(alpha * 192 / 256);
            const D3DCOLOR dark = D3DCOLOR::Argb(strength, 0, 0, 0), clear = D3DCOLOR::Argb(0, 0, 0, 0);
            const std::int32_t width = std::max(m_extent.cx, LeastWidth);
            // A long one stays on the screen.
            const std::int32_t middle = std::clamp(m_centerX, width / 2, GameWindow::ClientWidth - width / 2);
            const std::int32_t left = middle - width / 2;
            const std::int32_t top = m_top - 2, bottom = top + m_extent.cy + 4;
            BattleSetTextureFilter(true);
            TRY(BattleDrawGradient({left - Edge, top, left, bottom}, clear, dark));
            TRY(BattleFillArea({left, top, left + width, bottom}, dark));
            TRY(BattleDrawGradient({left + width, top, left + width + Edge, bottom}, dark, clear));
            BattleSetTextureFilter(false);
            return m_label.Draw(middle - m_extent.cx / 2, m_top, static_cast<std::uint8_t>(alpha));
        });
    }

private:
    bool StepRamp() {
        return m_alpha.Update(BattleIsSkipPressed(true) ? static_cast<std::int32_t>(FadeTime)
                                                        : static_cast<std::int32_t>(TheFrameTimer.GetElapsed()));
    }
    /// A fade that still runs ends first.
    STaskResult FadeOut(CTaskInfo& task, TaskProc next) {
        if (!m_alpha.IsRunning() && m_alpha.Value() > 0) {
            m_alpha.Set(FadeTime, static_cast<std::int16_t>(m_alpha.Value()), 0);
        }
        task.SetStep(WorkProc<&CWork_BattleInfoDraw::StepWaitRamp>, next);
        return TaskResult_Yield;
    }

    CBattleTextLabel m_label;
    std::u16string m_text;
    std::uint32_t m_milliseconds = 0;
    std::int32_t m_centerX = 400, m_top = 120;
    SIZE m_extent;
    CFixedLerp m_alpha;
    bool m_isAppearing = false;
};

}  // namespace

HRESULT TMake_BattleInfoDraw(CTaskInfo& parent, BattleSlot slot, const SBattleInfo& info) {
    if (BattleTaskCreate<CWork_BattleInfoDraw>(slot)) {
        BattleTaskStart<&CWork_BattleInfoDraw::StepAppear>(parent, slot);
    }
    CTaskInfo* const task = BattleGetTaskSlot(slot);
    CWork_BattleInfoDraw* work = nullptr;
    TRY(LogHr(GetWork(task, work)));
    return work->SetInfo(*task, info);
}

void TCtrlChild_BattleInfo_Close(BattleSlot slot, bool animate) {
    CTaskInfo* const task = BattleGetTaskSlot(slot);
    if (auto* const work = FindWork<CWork_BattleInfoDraw>(task)) {
        work->Close(*task, animate);
    }
}
