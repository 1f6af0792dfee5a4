// A display that runs through stages and then ends. Each stage sets its tweens and its drawing; once all tweens rest,
// the next one begins. The player can cut every stage short.
#pragma once

#include "battlecommon/BattleElement.h"

class CWork_BattleStages : public CWork_Battle {
public:
    STaskResult StepWait(CTaskInfo& task) {
        if (BattleIsSkipPressed(false)) {
            for (CFloatTween& tween : m_tweens) {
                tween.Finish();
            }
        }
        auto& [a, b, c, d] = m_tweens;
        return StepAll(a, b, c, d) ? TaskResult_Yield : BattleRunNextStep(task);
    }

protected:
    /// A stage returns what this gives: it is drawn with `Draw` until its tweens rest, and then comes `next`.
    template <auto Draw>
    STaskResult Run(CTaskInfo& task, TaskProc next) {
        task.SetDrawProc(WorkProc<Draw>);
        task.SetStep(WorkProc<&CWork_BattleStages::StepWait>, next);
        return TaskResult_Yield;
    }
    std::uint8_t AlphaOf(std::size_t tween) const { return ToAlpha(m_tweens[tween].Value()); }
    float Value(std::size_t tween) const { return m_tweens[tween].Value(); }

    std::array<CFloatTween, 4> m_tweens;
};

/// The same with another size, about the same middle.
inline SBattleSprite Scaled(SBattleSprite sprite, float scaleX, float scaleY) {
    sprite.width = static_cast<std::int32_t>(static_cast<float>(sprite.width) * scaleX);
    sprite.height = static_cast<std::int32_t>(static_cast<float>(sprite.height) * scaleY);
    return sprite;
}
