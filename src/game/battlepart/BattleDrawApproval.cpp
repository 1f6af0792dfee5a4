#include "BattleDrawApproval.h"

#include <numeric>

#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleGauge.h"
#include "battlecommon/BattleHud.h"
#include "battlecommon/BattleHudArt.h"
#include "battlecommon/BattleParam.h"

namespace {

class CWork_BtlDrawApproval : public CWork_BattleHud {
public:
    STaskResult Step(CTaskInfo& task) {
        StepFade(task);
        if (m_value.IsRunning() && StepAll(m_value)) {
            m_shown = m_value.Value();
        } else if (const CBattleParam* const param = GetBattleParam()) {
            m_shown = static_cast<float>(param->approval);
        }
        return TaskResult_Yield;
    }
    STaskResult Draw(CTaskInfo& /*task*/) {
        return BattleDrawElement([this]() -> HRESULT {
            BattleSetTextureFilter(false);
            TRY(BattleDrawAll(BattleImage::MainState, ApprovalArt::Frame, GetAlpha(), position.x, position.y));
            return BattleDrawShares({.image = BattleGetImage(BattleImage::MainState),
                                     .parts = ApprovalArt::Parts,
                                     .height = 20,
                                     .digitImage = BattleGetImage(BattleImage::Digit),
                                     .digits = ApprovalArt::Digits,
                                     .x = position.x + 11,
                                     .y = position.y + 11,
                                     .alpha = GetAlpha()},
                                    m_shown);
        });
    }
    void Animate(std::int32_t from, std::int32_t to) {
        m_value.Set(0.5f, static_cast<float>(from), static_cast<float>(to), TweenMode::Decelerating);
    }

    POINT position;

private:
    CFloatTween m_value;
    float m_shown = 0;
};

class CWork_BattleAudience : public CWork_BattleHud {
public:
    CWork_BattleAudience() { m_mix.Set(0, 1, 1); }

    STaskResult Step(CTaskInfo& task) {
        StepFade(task);
        if (!m_mix.IsRunning() || !StepAll(m_mix)) {
            if (const CBattleParam* const param = GetBattleParam()) {
                m_from = m_to = param->audience.shares;
            }
        }
        return TaskResult_Yield;
    }
    STaskResult Draw(CTaskInfo& /*task*/) {
        return BattleDrawElement([this]() -> HRESULT {
            BattleSetTextureFilter(false);
            TRY(BattleDrawAll(BattleImage::MainState, AudienceArt::Frame, GetAlpha(), position.x, position.y));
            return DrawParts();
        });
    }
    void Animate(const AudienceShares& from, const AudienceShares& to, bool atOnce) {
        m_from = from;
        m_to = to;
        m_mix.SetMs(atOnce ? 0 : FadeTime, 0, 1, TweenMode::Decelerating);
    }

    POINT position;

private:
    using Widths = std::array<std::int32_t, 5>;

    float GetShown(std::size_t share) const {
        const auto from = static_cast<float>(m_from[share]), to = static_cast<float>(m_to[share]);
        return from + (to - from) * m_mix.Value();
    }
    /// What rounding has lost goes to the last part that there is.
    Widths GetWidths(std::int32_t total) const {
        Widths widths{};
        for (std::size_t i = 0; i < widths.size(); ++i) {
            widths[i] = static_cast<std::int32_t>(GetShown(i) / static_cast<float>(total) * AudienceArt::Width);
        }
        const std::int32_t lost = AudienceArt::Width - std::accumulate(widths.begin(), widths.end(), 0);
        for (std::size_t i = AudienceArt::Parts.size(); lost > 0 && i-- > 0;) {
            if (widths[i] > 0) {
                widths[i] += lost;
                break;
            }
        }
        return widths;
    }
    HRESULT DrawParts() const {
        const std::int32_t total = std::accumulate(m_to.begin(), m_to.end(), 0);
        const CVTexture* const digits = BattleGetImage(BattleImage::Digit);
        if (total <= 0 || !digits) {
            return S_OK;
        }
        CNumberSprite number;
        number.SetGlyphs(AudienceArt::Digits);
        const Widths widths = GetWidths(total);
        std::int32_t x = position.x + 11;
        const std::int32_t y = position.y + 7;
        for (std::size_t i = 0; i < AudienceArt::Parts.size(); ++i) {
            const std::int32_t width = widths[i], people = static_cast<std::int32_t>(GetShown(i));
            if (width == 0) {
                continue;
            }
            TRY(BattleDrawOne(BattleImage::MainState, {x, y, width, 20, AudienceArt::Parts[i]}, GetAlpha()));
            if (width >= 16 * static_cast<std::int32_t>(CountDecimalDigits(SplitDecimalDigits(people)))) {
                TRY(number.DrawNumber(TheBattleQuad, digits, {x + (width >> 1), y, GetAlpha(), NumberAlign::Centre},
                                      people));
            }
            x += width;
        }
        return S_OK;
    }

    AudienceShares m_from{}, m_to{};
    CFloatTween m_mix;
};

template <typename Work>
HRESULT Make(CTaskInfo& parent, BattleSlot slot, POINT position) {
    if (BattleTaskCreate<Work>(slot)) {
        BattleTaskStart<&Work::Step, &Work::Draw>(parent, slot);
    }
    return WithWork<Work>(slot, [&](Work& work) { work.position = position; });
}

}  // namespace

HRESULT TMake_BtlDrawApproval(CTaskInfo& parent, POINT position) {
    return Make<CWork_BtlDrawApproval>(parent, BattleSlot::Approval, position);
}

HRESULT TCtrlChild_BattleApproval_SetPos(POINT position) {
    return WithWork<CWork_BtlDrawApproval>(BattleSlot::Approval, [&](auto& work) { work.position = position; });
}

HRESULT TCtrlChild_BattleApproval_Animate(std::int32_t from, std::int32_t to) {
    return WithWork<CWork_BtlDrawApproval>(BattleSlot::Approval, [&](auto& work) { work.Animate(from, to); });
}

HRESULT TCtrlChild_BattleApproval_Show(bool show, bool animate) {
    return BattleHudShow(BattleGetTaskSlot(BattleSlot::Approval), show, animate);
}

void TCtrlChild_BattleApproval_End() {
    BattleTaskEnd(BattleGetTaskSlot(BattleSlot::Approval));
}

HRESULT TMake_BattleAudience(CTaskInfo& parent, POINT position) {
    return Make<CWork_BattleAudience>(parent, BattleSlot::Audience, position);
}

HRESULT TCtrlChild_BattleAudience_SetPos(POINT position) {
    return WithWork<CWork_BattleAudience>(BattleSlot::Audience, [&](auto& work) { work.position = position; });
}

HRESULT TCtrlChild_BattleAudience_Animate(const AudienceShares& from, const AudienceShares& to, bool atOnce) {
    return WithWork<CWork_BattleAudience>(BattleSlot::Audience, [&](auto& work) { work.Animate(from, to, atOnce); });
}

HRESULT TCtrlChild_BattleAudience_Show(bool show, bool animate) {
    return BattleHudShow(BattleGetTaskSlot(BattleSlot::Audience), show, animate);
}

void TCtrlChild_BattleAudience_End() {
    BattleTaskEnd(BattleGetTaskSlot(BattleSlot::Audience));
}
