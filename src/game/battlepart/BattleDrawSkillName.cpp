#include "BattleDrawSkillName.h"

#include "CharDataAccess.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleHudArt.h"
#include "battlecommon/BattleSkill.h"
#include "battlecommon/BattleTextLabel.h"

namespace {

struct SLayout {
    POINT place;
    std::int32_t start;  ///< How far away it begins.
};
constexpr std::array<SLayout, 2> Layouts{{{{533, 160}, 265}, {{0, 160}, -265}}};
constexpr std::int32_t PlateEnd = 266;
constexpr std::uint32_t MoveTime = 400;

class CWork_BattleDrawSkillName : public CWork_Battle {
public:
    explicit CWork_BattleDrawSkillName(std::int32_t side) : m_layout(Layouts.at(static_cast<std::size_t>(side))) {}

    /// The name that is there goes first.
    HRESULT SetSkill(CTaskInfo& task, const CCharSkillData& skill, bool animate) {
        const std::u16string_view name = SkillDataGetName(skill.skill);
        const bool isSame = m_pending.name == name;
        const bool isReplaced = !m_pending.name.empty() && !m_isClosing;
        m_pending = {std::u16string(name), GetSkillColor(&skill), IsSteadfast(&skill)};
        if (m_isClosing) {
            return S_OK;
        }
        if (animate && !isSame) {
            task.SetStep(isReplaced ? WorkProc<&CWork_BattleDrawSkillName::StepChangeOut>
                                    : WorkProc<&CWork_BattleDrawSkillName::StepIntro>);
            return S_OK;
        }
        TRY(Apply());
        Appear();
        FinishAll();
        task.SetStep(TaskIdleProc);
        return S_OK;
    }

    STaskResult StepIntro(CTaskInfo& task) {
        m_isClosing = false;
        if (const HRESULT hr = Apply(); Failed(hr)) {
            return TaskFail(hr);
        }
        Appear();
        return Animate(task, TaskIdleProc);
    }
    STaskResult StepChangeOut(CTaskInfo& task) {
        m_isClosing = true;
        m_alpha.Set(MoveTime, 255, 0);
        return Animate(task, WorkProc<&CWork_BattleDrawSkillName::StepIntro>);
    }
    STaskResult StepClose(CTaskInfo& task) {
        m_isClosing = false;
        m_alpha.Set(MoveTime, 255, 0);
        return Animate(task, BattleTaskEndStep);
    }
    STaskResult StepAnimate(CTaskInfo& task) {
        if (BattleIsSkipPressed(true)) {
            FinishAll();
        }
        const auto elapsed = static_cast<std::int32_t>(TheFrameTimer.GetElapsed());
        const bool fades = m_alpha.Update(elapsed);
        if (!StepAll(m_slide) && !fades) {
            task.SetStep(nullptr);
        }
        return TaskResult_Yield;
    }

    STaskResult Draw(CTaskInfo& /*task*/) {
        return BattleDrawElement([this]() -> HRESULT {
            const std::int32_t x = m_layout.place.x + static_cast<std::int32_t>(m_slide.Value()), y = m_layout.place.y;
            const auto alpha = static_cast<std::uint8_t>(m_alpha.Value());
            const D3DCOLOR color{(m_shown.color & 0xFFFFFF) | static_cast<std::uint32_t>(alpha / 2) << 24};
            TRY(BattleFillArea({x + 1, y + 1, x + PlateEnd, y + 20}, color));
            TRY(BattleDrawAll(BattleImage::MainState, SkillNameArt::Plate, static_cast<std::uint8_t>(255 * alpha / 256),
                              x, y));
            if (!m_label.Exists()) {
                return S_OK;
            }
            if (m_shown.isSteadfast) {
                TRY(BattleDrawOne(BattleImage::Icon, BattlePiece(x + 9, y + 3, BattleSteadfastIcon), 255));
            }
            return m_label.Draw(x + GetTextLeft(), y + 2, alpha);
        });
    }

private:
    struct SName {
        std::u16string name;
        std::uint32_t color = 0;
        bool isSteadfast = false;
    };

    static STaskResult Animate(CTaskInfo& task, TaskProc next) {
        task.SetStep(WorkProc<&CWork_BattleDrawSkillName::StepAnimate>, next);
        return TaskResult_Yield;
    }
    std::int32_t GetTextLeft() const { return m_shown.isSteadfast ? 26 : 10; }
    HRESULT Apply() {
        m_shown = m_pending;
        TRY(m_label.Create(128,
                           {.size = 18, .shadow = {1, 2}, .shadowAlpha = 224, .lineWidth = PlateEnd - GetTextLeft()}));
        return m_label.SetText(m_shown.name);
    }
    void Appear() {
        m_alpha.Set(MoveTime, 0, 255);
        m_slide.SetMs(MoveTime, static_cast<float>(m_layout.start), 0, TweenMode::Decelerating);
    }
    void FinishAll() {
        m_alpha.Update(MoveTime);
        m_slide.Finish();
    }

    const SLayout& m_layout;
    SName m_shown, m_pending;
    bool m_isClosing = false;
    CBattleTextLabel m_label;
    CFixedLerp m_alpha;
    CFloatTween m_slide;
};

BattleSlot SlotOf(std::int32_t side) {
    return OfSide(BattleSlot::SkillName0, BattleSlot::SkillName1, side);
}

}  // namespace

HRESULT TMake_BattleDrawSkillName(CTaskInfo& parent, std::int32_t side, const CCharSkillData& skill, bool animate) {
    if (side != 0 && side != 1) {
        return LogFail(E_INVALIDARG);
    }
    const BattleSlot slot = SlotOf(side);
    const bool isNew = BattleTaskCreate<CWork_BattleDrawSkillName>(
                           slot, side == 0 ? u"BattleDrawSkillNameRight" : u"BattleDrawSkillNameLeft", side) != nullptr;
    if (isNew) {
        BattleTaskStart<&CWork_BattleDrawSkillName::StepIntro, &CWork_BattleDrawSkillName::Draw>(parent, slot)->Show();
    }
    CTaskInfo* const task = BattleGetTaskSlot(slot);
    CWork_BattleDrawSkillName* work = nullptr;
    TRY(LogHr(GetWork(task, work)));
    return work->SetSkill(*task, skill, animate);
}

void TCtrlChild_BattleSkillName_End(std::int32_t side, bool animate) {
    if (CTaskInfo* const task = BattleGetTaskSlot(SlotOf(side))) {
        task->SetStep(animate ? WorkProc<&CWork_BattleDrawSkillName::StepClose> : BattleTaskEndStep);
    }
}

void TCtrlChild_BattleSkillName_Show(std::int32_t side, bool show) {
    TaskSetVisible(BattleGetTaskSlot(SlotOf(side)), show);
}
