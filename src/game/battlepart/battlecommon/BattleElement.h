// What the steps and draw functions of the battle's displays have in common.
#pragma once

#include "app/FrameTimer.h"
#include "app/Log.h"
#include "battlecommon/BattleDraw.h"
#include "battlecommon/BattleTask.h"

/// A draw function: `draw` returns a result, and a failure ends the game.
template <typename Draw>
STaskResult BattleDrawElement(Draw draw) {
    const CBattleScene scene;
    const HRESULT hr = scene ? LogHr(draw()) : S_OK;
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

/// The stored next step, still in this frame.
inline STaskResult BattleRunNextStep(CTaskInfo& task) {
    task.SetStep(nullptr);
    return TaskResult_Repeat;
}

/// 0 to 1, as an alpha.
constexpr std::uint8_t ToAlpha(float share) {
    return static_cast<std::uint8_t>(share * 255);
}

/// For the time of this frame. True while any of them runs.
template <typename... Tweens>
bool StepAll(Tweens&... tweens) {
    return (static_cast<int>(tweens.StepMs(TheFrameTimer.GetElapsed())) | ...) != 0;
}

template <std::size_t Count>
std::array<SBattleSprite, Count> WithAlpha(std::array<SBattleSprite, Count> sprites, std::uint8_t alpha) {
    for (SBattleSprite& sprite : sprites) {
        sprite.alpha = alpha;
    }
    return sprites;
}
inline HRESULT BattleDrawOne(BattleImage image, SBattleSprite sprite, std::uint8_t alpha, std::int32_t x = 0,
                             std::int32_t y = 0) {
    sprite.alpha = alpha;
    const CVTexture* const texture = BattleGetImage(image);
    return texture ? BattleDrawSprites(texture, {&sprite, 1}, x, y) : S_OK;
}
/// Nothing happens without the picture.
template <std::size_t Count>
HRESULT BattleDrawAll(BattleImage image, const std::array<SBattleSprite, Count>& sprites, std::uint8_t alpha,
                      std::int32_t x = 0, std::int32_t y = 0) {
    const CVTexture* const texture = BattleGetImage(image);
    return texture ? BattleDrawSprites(texture, WithAlpha(sprites, alpha), x, y) : S_OK;
}

/// With additive blending.
template <typename Draw>
HRESULT BattleDrawLight(Draw draw) {
    TheBattleQuad.SetAdditiveBlend();
    const HRESULT hr = draw();
    TheBattleQuad.SetAlphaBlend();
    return hr;
}

/// Does something to the work of a display. E_INVALIDARG without the display.
template <typename Work, typename Action>
HRESULT WithWork(BattleSlot slot, Action action) {
    Work* work = nullptr;
    TRY(LogHr(GetWork(BattleGetTaskSlot(slot), work)));
    action(*work);
    return S_OK;
}

/// Gives a new task its functions, and starts it.
template <auto Step, auto Draw>
CTaskInfo* BattleTaskStart(CTaskInfo& parent, BattleSlot slot) {
    CTaskInfo* const task = BattleGetTaskSlot(slot);
    task->SetStep(WorkProc<Step>);
    task->SetDrawProc(WorkProc<Draw>);
    TaskAttach(&parent, task);
    return task;
}
/// For a task that is visible from the start, and whose steps set its draw function.
template <auto Step>
CTaskInfo* BattleTaskStart(CTaskInfo& parent, BattleSlot slot) {
    CTaskInfo* const task = BattleGetTaskSlot(slot);
    task->SetStep(WorkProc<Step>);
    TaskAttach(&parent, task);
    task->Show();
    return task;
}
