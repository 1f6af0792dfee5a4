#include "BattleDrawDamage.h"

#include <algorithm>

#include "CharDataAccess.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleHudArt.h"
#include "battlecommon/BattleObjects.h"

namespace {

/// How a digit comes: it shrinks to its size, or jumps. Damage first, then healing.
struct SKind {
    std::size_t digits;
    std::int32_t jumpHeight;  ///< 0: it shrinks.
    std::int32_t delay;       ///< From digit to digit, in ms.
};
constexpr std::array<SKind, 6> Kinds{{{1, 50, 60}, {0, 0, 60}, {2, 20, 60}, {4, 50, 60}, {3, 0, 0}, {5, 20, 0}}};

constexpr std::int32_t Jumps = 3;
constexpr std::uint32_t FastForwardFactor = 8;

std::uint32_t GetElapsed() {
    return TheFrameTimer.GetElapsed() * (BattleIsSkipPressed(true) ? FastForwardFactor : 1);
}

/// How much lower and shorter that jump is than the first one: 0 to 255.
std::int32_t GetDamping(std::int32_t jump) {
    std::int32_t damping = 0, change = 128;
    for (std::int32_t i = 0; i < jump; ++i) {
        damping += change;
        change += 128 * change / -255;
    }
    return std::min(damping, 255);
}

class CDigit {
public:
    void Start(const SKind& kind) {
        m_kind = &kind;
        m_alpha = 255;
        m_scale = 1;
        m_lift = 0;
        m_state = State::Entering;
        if (kind.jumpHeight > 0) {
            m_jump = 0;
            StartJump(true);
        } else {
            m_fade.Set(400, 0, 255);
            m_tween.Set(0.4f, 2, 1);
            m_alpha = 0;
            m_scale = 2;
        }
    }
    void Leave() {
        m_state = State::Leaving;
        m_lift = 0;
        m_fade.Set(m_kind->jumpHeight > 0 ? 200 : 250, 255, 0);
    }
    bool IsMoving() const { return m_state == State::Entering || m_state == State::Leaving; }

    void Step(std::uint32_t elapsed) {
        if (m_state == State::Leaving || (m_state == State::Entering && m_kind->jumpHeight == 0)) {
            const bool runs = m_fade.Update(static_cast<std::int32_t>(elapsed));
            m_alpha = static_cast<std::uint8_t>(m_fade.Value());
            if (m_state == State::Entering) {
                m_tween.StepMs(elapsed);
                m_scale = m_tween.Value();
            }
            if (!runs) {
                m_state = m_state == State::Leaving ? State::Gone : State::Resting;
            }
        } else if (m_state == State::Entering) {
            StepJump(elapsed);
        }
    }
    HRESULT Draw(const SBattlePlacedSprite& place) const {
        if (m_state == State::Waiting || m_state == State::Gone) {
            return S_OK;
        }
        SBattlePlacedSprite sprite = place;
        sprite.y -= m_lift;
        sprite.alpha = m_alpha;
        sprite.scaleX = sprite.scaleY = m_scale;
        return BattleDrawPlacedCentered({&sprite, 1});
    }
    bool HasStarted() const { return m_state != State::Waiting; }

private:
    enum class State : std::uint8_t { Waiting, Entering, Resting, Leaving, Gone };

    void StartJump(bool rises) {
        const std::int32_t strength = 255 - GetDamping(m_jump);
        const auto height = static_cast<float>(strength * m_kind->jumpHeight / 255);
        m_rises = rises;
        m_tween.SetMs(static_cast<std::uint32_t>(strength * 120 / 255), rises ? 0 : height, rises ? height : 0,
                      rises ? TweenMode::Decelerating : TweenMode::Accelerating);
    }
    void StepJump(std::uint32_t elapsed) {
        if (m_tween.StepMs(elapsed)) {
            m_lift = static_cast<std::int32_t>(m_tween.Value());
        } else if (m_rises) {
            StartJump(false);
        } else {
            m_lift = 0;
            if (++m_jump < Jumps) {
                StartJump(true);
            } else {
                m_state = State::Resting;
            }
        }
    }

    const SKind* m_kind = nullptr;
    State m_state = State::Waiting;
    CFixedLerp m_fade;
    CFloatTween m_tween;
    std::int32_t m_jump = 0;
    bool m_rises = true;
    std::int32_t m_lift = 0;
    std::uint8_t m_alpha = 255;
    float m_scale = 1;
};

class CWork_DrawDamage : public CWork_Battle {
public:
    void Setup(std::int32_t kind, POINT position, std::int32_t value, const SBattlePlace& who) {
        m_kind = &Kinds[static_cast<std::size_t>(kind)];
        m_numbers = SplitDecimalDigits<12>(value);
        m_count = CountDecimalDigits(m_numbers);
        m_face = -1;
        if (who.IsSingle()) {
            const CBattleChar* const character = TheBattleCtrl().GetChar(who);
            m_face = character && character->data ? CharDataGetFaceId(*character->data) : -1;
            m_facePlace = {position.x - 48, position.y - 19};
            position.y += 19;
        } else {
            m_count = std::max<std::size_t>(m_count, 1);
        }
        const DamageArt::SDigits& art = DamageArt::Digits[m_kind->digits];
        const auto count = static_cast<std::int32_t>(m_count);
        m_last = {position.x + (count * art.advance >> 1), position.y - (art.cell.Height() >> 1)};
        m_digits = {};
        m_reveal.Set((count - 1) * m_kind->delay, 1, static_cast<std::int16_t>(count));
    }

    STaskResult Step(CTaskInfo& task) {
        const std::uint32_t elapsed = GetElapsed();
        m_reveal.Update(static_cast<std::int32_t>(elapsed));
        const auto started = std::min(m_count, static_cast<std::size_t>(m_reveal.Value()));
        for (std::size_t i = 0; i < started; ++i) {
            if (!m_digits[i].HasStarted()) {
                m_digits[i].Start(*m_kind);
            }
            m_digits[i].Step(elapsed);
        }
        if (!m_reveal.IsRunning() && std::ranges::none_of(m_digits, &CDigit::IsMoving)) {
            fade.Set(1.2f, 0, 255);
            task.SetStep(m_isEnding ? BattleTaskEndStep : WorkProc<&CWork_DrawDamage::StepHold>);
        }
        return TaskResult_Yield;
    }
    STaskResult StepHold(CTaskInfo& task) {
        if (!fade.StepMs(GetElapsed())) {
            for (std::size_t i = 0; i < m_count; ++i) {
                m_digits[i].Leave();
            }
            m_isEnding = true;
            task.SetStep(WorkProc<&CWork_DrawDamage::Step>);
        }
        return TaskResult_Yield;
    }

    STaskResult Draw(CTaskInfo& /*task*/) {
        return BattleDrawElement([this]() -> HRESULT {
            if (m_face >= 0) {
                TRY(BattleDrawOne(BattleImage::MainState,
                                  BattlePiece(m_facePlace.x - 1, m_facePlace.y - 1, BattleFacePlate), 255));
                TRY(BattleDrawCell(BattleFaces, m_face, m_facePlace.x, m_facePlace.y));
            }
            const CVTexture* const image = BattleGetImage(BattleImage::Digit);
            const DamageArt::SDigits& art = DamageArt::Digits[m_kind->digits];
            for (std::size_t i = 0; image && i < m_count; ++i) {
                TRY(m_digits[i].Draw(
                    {image, m_last.x - static_cast<std::int32_t>(i) * art.advance, m_last.y, art.Find(m_numbers[i])}));
            }
            return S_OK;
        });
    }

private:
    const SKind* m_kind = nullptr;
    std::array<std::int8_t, 12> m_numbers{};  // the lowest first
    std::array<CDigit, 12> m_digits;
    std::size_t m_count = 0;
    CFixedLerp m_reveal;
    POINT m_last;
    std::int32_t m_face = -1;
    POINT m_facePlace;
    bool m_isEnding = false;  // stays set when the number is used again: then it goes without waiting
};

}  // namespace

HRESULT TMake_DrawDamage(CTaskInfo& parent, BattleSlot slot, std::int32_t kind, POINT position, std::int32_t value,
                         std::int32_t side, std::int32_t place) {
    if (static_cast<std::size_t>(kind) >= Kinds.size()) {
        return LogFail(E_INVALIDARG);
    }
    const bool isNew = BattleTaskCreate<CWork_DrawDamage>(slot) != nullptr;
    CTaskInfo* const task = BattleGetTaskSlot(slot);
    CWork_DrawDamage* work = nullptr;
    TRY(LogHr(GetWork(task, work)));
    work->Setup(kind, position, value, {side, place});
    if (isNew) {
        BattleTaskStart<&CWork_DrawDamage::Step, &CWork_DrawDamage::Draw>(parent, slot)->Show();
    } else {
        task->SetStep(WorkProc<&CWork_DrawDamage::Step>);
    }
    return S_OK;
}

bool TCtrlChild_BattleDamage_IsDone(BattleSlot slot) {
    return !TaskIsActive(BattleGetTaskSlot(slot));
}
