#include "BattleDrawPhaseState.h"

#include "CharDataAccess.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleHudArt.h"
#include "battlecommon/BattleObjects.h"

namespace {

constexpr std::int32_t None = -1;

class CWork_BattleDrawPhaseState : public CWork_Battle {
public:
    void Ask(CTaskInfo& task, std::int32_t state) {
        if (state == m_state) {
            return;
        }
        m_pending = state;
        task.SetStep(WorkProc<&CWork_BattleDrawPhaseState::StepStart>);
    }

    /// The old label only fades as long as an earlier flash still runs. After that the next one replaces it at once,
    /// and without a next one it stays.
    STaskResult StepStart(CTaskInfo& task) {
        m_isFlashing = false;
        fade.Set(0.25f, fade.Value(), 0);
        return Animate(task, m_pending == None ? TaskIdleProc : WorkProc<&CWork_BattleDrawPhaseState::StepShow>);
    }
    STaskResult StepShow(CTaskInfo& task) {
        m_state = m_pending;
        m_isFlashing = true;
        m_flash.Set(0.25f, 0, 1, TweenMode::Decelerating);
        fade.Set(0.6f, 0, 1);
        return Animate(task, WorkProc<&CWork_BattleDrawPhaseState::StepFlashOut>);
    }
    STaskResult StepFlashOut(CTaskInfo& task) {
        m_isFlashing = true;
        m_flash.Set(0.25f, 1, 0, TweenMode::Decelerating);
        return Animate(task, TaskIdleProc);
    }
    STaskResult StepAnimate(CTaskInfo& task) {
        if (BattleIsSkipPressed(true)) {
            m_flash.Finish();
            fade.Finish();
        }
        if (StepAll(m_flash) && StepAll(fade)) {
            return TaskResult_Yield;
        }
        m_isFlashing = false;
        return BattleRunNextStep(task);
    }

    STaskResult Draw(CTaskInfo& /*task*/) {
        return BattleDrawElement([this]() -> HRESULT {
            BattleSetTextureFilter(false);
            TRY(DrawPlate(255));
            TRY(DrawLabel(ToAlpha(fade.Value())));
            if (!m_isFlashing) {
                return S_OK;
            }
            const std::uint8_t alpha = ToAlpha(m_flash.Value());
            TheBattleQuad.SetAdditiveBlend();
            HRESULT hr = DrawPlate(alpha);
            hr = Failed(hr) ? hr : DrawLabel(alpha);
            TheBattleQuad.SetAlphaBlend();
            return hr;
        });
    }

private:
    static STaskResult Animate(CTaskInfo& task, TaskProc next) {
        task.SetStep(WorkProc<&CWork_BattleDrawPhaseState::StepAnimate>, next);
        return TaskResult_Yield;
    }
    static HRESULT DrawCentered(SBattleSprite sprite, std::uint8_t alpha) {
        constexpr std::int32_t MiddleX = 399, MiddleY = 50;
        sprite.x = MiddleX;
        sprite.y = MiddleY;
        sprite.alpha = alpha;
        const CVTexture* const image = BattleGetImage(BattleImage::Digit);
        return image ? BattleDrawSpritesCentered(image, {&sprite, 1}) : S_OK;
    }
    static HRESULT DrawPlate(std::uint8_t alpha) { return DrawCentered({0, 0, 180, 30, PhaseStateArt::Plate}, alpha); }
    HRESULT DrawLabel(std::uint8_t alpha) const {
        const auto number = static_cast<std::size_t>(m_state);
        return number < PhaseStateArt::Labels.size()
                   ? DrawCentered(BattlePiece(0, 0, PhaseStateArt::Labels[number]), alpha)
                   : S_OK;
    }

    std::int32_t m_state = None;
    std::int32_t m_pending = None;
    bool m_isFlashing = false;
    CFloatTween m_flash;
};

struct SPosChangeLayout {
    std::int32_t bandLeft;
    std::array<std::uint8_t, 2> bandAlphas;  ///< Left and right.
    std::array<std::int32_t, 2> faces;       ///< In front, and behind.
    std::array<POINT, 3> labels;
};
constexpr std::array<SPosChangeLayout, 2> PosChangeLayouts{{
    {400, {0, 192}, {541, 691}, {{{541, 375}, {695, 375}, {639, 405}}}},
    {0, {192, 0}, {166, 16}, {{{169, 375}, {16, 375}, {111, 405}}}},
}};

class CWork_BattleDrawPosChange : public CWork_Battle {
public:
    CWork_BattleDrawPosChange(std::int32_t side, std::int32_t slot1, std::int32_t slot2)
        : m_layout(PosChangeLayouts.at(static_cast<std::size_t>(side))) {
        m_characters = {TheBattleCtrl().GetChar(side, slot1), TheBattleCtrl().GetChar(side, slot2)};
        if (m_characters[0] && m_characters[0]->IsFront()) {
            std::swap(m_characters[0], m_characters[1]);
        }
        const auto near = static_cast<float>(m_layout.faces[0]), far = static_cast<float>(m_layout.faces[1]);
        m_slides[0].Set(0.5f, near, far, TweenMode::Decelerating);
        m_slides[1].Set(0.5f, far, near, TweenMode::Decelerating);
    }

    STaskResult StepFadeIn(CTaskInfo& task) {
        m_display.Set(0.25f, 0, 1);
        fade.Set(0.25f, 0, 1);
        task.SetStep(WorkProc<&CWork_BattleDrawPosChange::StepWaitIn>);
        return TaskResult_Yield;
    }
    STaskResult StepWaitIn(CTaskInfo& task) {
        HandleSkip();
        if (!StepAll(m_display) && !StepAll(fade)) {
            task.SetStep(WorkProc<&CWork_BattleDrawPosChange::StepMove>);
        }
        return TaskResult_Yield;
    }
    STaskResult StepMove(CTaskInfo& task) {
        HandleSkip();
        if (!StepAll(m_slides[0], m_slides[1])) {
            fade.Set(0.8f, 0, 1);
            task.SetStep(WorkProc<&CWork_BattleDrawPosChange::StepHold>);
        }
        return TaskResult_Yield;
    }
    STaskResult StepHold(CTaskInfo& task) {
        if (!StepAll(fade)) {
            m_display.Set(0.25f, 1, 0);
            task.SetStep(WorkProc<&CWork_BattleDrawPosChange::StepFadeOut>);
        }
        return TaskResult_Yield;
    }
    STaskResult StepFadeOut(CTaskInfo& task) {
        HandleSkip();
        if (!StepAll(m_display)) {
            task.SetStep(BattleTaskEndStep);
        }
        return TaskResult_Yield;
    }

    STaskResult Draw(CTaskInfo& /*task*/) {
        return BattleDrawElement([this]() -> HRESULT {
            const std::uint8_t alpha = ToAlpha(m_display.Value());
            TRY(DrawBand());
            for (std::size_t i = 0; i < m_characters.size(); ++i) {
                const CBattleChar* const character = m_characters[i];
                if (character && character->data) {
                    TRY(DrawFace(CharDataGetFaceId(*character->data), static_cast<std::int32_t>(m_slides[i].Value()),
                                 alpha));
                }
            }
            for (std::size_t i = 0; i < PosChangeArt::Labels.size(); ++i) {
                TRY(BattleDrawOne(BattleImage::MainState,
                                  BattlePiece(m_layout.labels[i].x, m_layout.labels[i].y, PosChangeArt::Labels[i]),
                                  alpha));
            }
            return S_OK;
        });
    }

private:
    void HandleSkip() {
        if (BattleIsSkipPressed(false)) {
            m_display.Finish();
            m_slides[0].Finish();
            m_slides[1].Finish();
        }
    }
    HRESULT DrawBand() const {
        const std::array<std::uint8_t, 2>& alphas = m_layout.bandAlphas;
        const auto black = [this](std::uint8_t alpha) {
            return D3DCOLOR::Argb(static_cast<std::uint8_t>(static_cast<float>(alpha) * m_display.Value()), 0, 0, 0);
        };
        return BattleDrawGradient({m_layout.bandLeft, 373, m_layout.bandLeft + 400, 436}, black(alphas[0]),
                                  black(alphas[1]));
    }
    static HRESULT DrawFace(std::int32_t face, std::int32_t x, std::uint8_t alpha) {
        constexpr std::int32_t Top = 396;
        TRY(BattleDrawOne(BattleImage::MainState, BattlePiece(x - 1, Top - 1, BattleFacePlate), alpha));
        return BattleDrawCell(BattleFaces, face, x, Top, alpha);
    }

    const SPosChangeLayout& m_layout;
    std::array<CBattleChar*, 2> m_characters{};  // who left the front, and who came
    std::array<CFloatTween, 2> m_slides;
    CFloatTween m_display;
};

}  // namespace

HRESULT TMake_BattleDrawPhaseState(CTaskInfo& parent) {
    constexpr BattleSlot slot = BattleSlot::PhaseState;
    if (BattleTaskCreate<CWork_BattleDrawPhaseState>(slot)) {
        CTaskInfo* const task = BattleGetTaskSlot(slot);
        task->SetDrawProc(WorkProc<&CWork_BattleDrawPhaseState::Draw>);
        TaskAttach(&parent, task);
    }
    return S_OK;
}

HRESULT TCtrlChild_BattlePhaseState_Show(bool show) {
    CTaskInfo* const task = BattleGetTaskSlot(BattleSlot::PhaseState);
    TaskSetVisible(task, show);
    return task ? S_OK : LogFail(E_INVALIDARG);
}

HRESULT TCtrlChild_BattlePhaseState_SetState(std::int32_t state) {
    CTaskInfo* const task = BattleGetTaskSlot(BattleSlot::PhaseState);
    CWork_BattleDrawPhaseState* work = nullptr;
    TRY(LogHr(GetWork(task, work)));
    work->Ask(*task, state);
    return S_OK;
}

HRESULT TMake_BattleDrawPosChange(CTaskInfo& parent, std::int32_t side, std::int32_t slot1, std::int32_t slot2) {
    const SBattlePlace places[] = {{side, slot1}, {side, slot2}};
    if (!places[0].IsSingle() || !places[1].IsSingle()) {
        return LogFail(E_INVALIDARG);
    }
    const BattleSlot slot = OfSide(BattleSlot::PosChange0, BattleSlot::PosChange1, side);
    if (BattleTaskCreate<CWork_BattleDrawPosChange>(
            slot, side == 0 ? u"BattleDrawPosChangeAlly" : u"BattleDrawPosChangeEnemy", side, slot1, slot2)) {
        BattleTaskStart<&CWork_BattleDrawPosChange::StepFadeIn, &CWork_BattleDrawPosChange::Draw>(parent, slot)->Show();
    }
    return S_OK;
}
