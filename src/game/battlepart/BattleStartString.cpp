#include "BattleStartString.h"

#include <optional>
#include <vector>

#include "VGSSVTexture.h"
#include "battlecommon/BattleArt.h"
#include "battlecommon/BattleCharPictures.h"
#include "battlecommon/BattleParam.h"
#include "battlecommon/BattleSe.h"
#include "battlecommon/BattleStages.h"
#include "battlecommon/BattleStartArt.h"

namespace {

/// The modes 2, which is the dungeon's, and 4 have a banner and a condition of their own.
bool IsQuest(const CBattleParam* param) {
    return param && (param->mode == 2 || param->mode == 4);
}

/// Two words, then three that take their place.
class CWork_BattleStartString : public CWork_BattleStages {
public:
    HRESULT Load(std::int32_t names) {
        for (std::size_t i = 0; i < m_images.size(); ++i) {
            m_images[i].Release();
            TRY(LogHr(m_images[i].Load(BattleArchive, u"bsstr.wag",
                                       BattleStartArt::Names.at(static_cast<std::size_t>(names))[i])));
        }
        return S_OK;
    }

    STaskResult StepStart(CTaskInfo& task) {
        for (CVGSSVTexture& image : m_images) {
            if (const HRESULT hr = LogHr(image.UpdateTexture()); Failed(hr)) {
                return TaskFail(hr);
            }
        }
        return StepWord<&CWork_BattleStartString::DrawFirst>(task, WorkProc<&CWork_BattleStartString::StepSecond>);
    }
    STaskResult StepSecond(CTaskInfo& task) {
        return StepWord<&CWork_BattleStartString::DrawSecond>(task, WorkProc<&CWork_BattleStartString::StepPause>);
    }
    STaskResult StepPause(CTaskInfo& task) {
        m_tweens[0].Set(0.75f, WordScale, WordScale);
        m_tweens[1].Set(0, 1, 1);
        m_tweens[2].Set(0.75f, 0, 1);
        return Run<&CWork_BattleStartString::DrawWords>(task, WorkProc<&CWork_BattleStartString::StepBurst>);
    }
    STaskResult StepBurst(CTaskInfo& task) {
        PlaySystemSe(BattleSe::Strikes);
        m_tweens[0].Set(0.25f, WordScale, 3.5f, TweenMode::Decelerating);
        m_tweens[1].Set(0.25f, 1, 0);
        m_tweens[2].Set(0.5f, 2.5f, 1.5f, TweenMode::Decelerating);
        m_tweens[3].Set(0.5f, 0, 1);
        return Run<&CWork_BattleStartString::DrawBurst>(task, WorkProc<&CWork_BattleStartString::StepSecondPause>);
    }
    STaskResult StepSecondPause(CTaskInfo& task) {
        m_tweens[0].Set(0.4f, 0, 1);
        return Run<&CWork_BattleStartString::DrawResting>(task, WorkProc<&CWork_BattleStartString::StepExit>);
    }
    STaskResult StepExit(CTaskInfo& task) {
        m_tweens[0].Set(0.3f, 1.5f, 0.2f, TweenMode::Decelerating);
        m_tweens[1].Set(0.3f, 1.5f, 3, TweenMode::Decelerating);
        m_tweens[2].Set(0.15f, 1, 0);
        return Run<&CWork_BattleStartString::DrawExit>(task, BattleTaskEndStep);
    }

    STaskResult DrawFirst(CTaskInfo& /*task*/) { return DrawImages({{0, Value(0), Value(0), AlphaOf(1)}}); }
    STaskResult DrawSecond(CTaskInfo& /*task*/) {
        return DrawImages({{0, WordScale, WordScale, 255}, {1, Value(0), Value(0), AlphaOf(1)}});
    }
    STaskResult DrawWords(CTaskInfo& /*task*/) {
        return DrawImages({{0, WordScale, WordScale, 255}, {1, WordScale, WordScale, 255}});
    }
    STaskResult DrawBurst(CTaskInfo& /*task*/) {
        std::vector<SImage> images{{0, Value(0), Value(0), AlphaOf(1)}, {1, Value(0), Value(0), AlphaOf(1)}};
        AddLast(images, Value(2), Value(2), AlphaOf(3));
        return DrawImages(images);
    }
    STaskResult DrawResting(CTaskInfo& /*task*/) { return DrawLast(1.5f, 1.5f, 255); }
    STaskResult DrawExit(CTaskInfo& /*task*/) { return DrawLast(Value(0), Value(1), AlphaOf(2)); }

private:
    static constexpr float WordScale = 1.8f;
    struct SImage {
        std::size_t number;
        float scaleX, scaleY;
        std::uint8_t alpha;
    };

    template <auto Draw>
    STaskResult StepWord(CTaskInfo& task, TaskProc next) {
        PlaySystemSe(BattleSe::Appears);
        m_tweens[0].Set(0.35f, 3.5f, WordScale, TweenMode::Decelerating);
        m_tweens[1].Set(0.35f, 0, 1);
        return Run<Draw>(task, next);
    }
    static void AddLast(std::vector<SImage>& images, float scaleX, float scaleY, std::uint8_t alpha) {
        for (std::size_t number = 2; number < BattleStartArt::ImageCount; ++number) {
            images.push_back({number, scaleX, scaleY, alpha});
        }
    }
    STaskResult DrawLast(float scaleX, float scaleY, std::uint8_t alpha) const {
        std::vector<SImage> images;
        AddLast(images, scaleX, scaleY, alpha);
        return DrawImages(images);
    }
    /// What couldn't be loaded is left out.
    STaskResult DrawImages(const std::vector<SImage>& images) const {
        return BattleDrawElement([&]() -> HRESULT {
            TRY(BattleSetMipmapEnable());
            for (const SImage& image : images) {
                if (const CVTexture* const texture = m_images[image.number].GetVTexture()) {
                    const SBattlePlacedSprite sprite{.texture = texture,
                                                     .x = BattleStartArt::Middles[image.number],
                                                     .y = BattleStartArt::MiddleY,
                                                     .source = {0, 0, 255, 255},
                                                     .scaleX = image.scaleX,
                                                     .scaleY = image.scaleY,
                                                     .alpha = image.alpha};
                    TRY(BattleDrawPlacedCentered({&sprite, 1}));
                }
            }
            return S_OK;
        });
    }

    std::array<CVGSSVTexture, BattleStartArt::ImageCount> m_images;
};

class CWork_VictoryCondition : public CWork_Battle {
public:
    HRESULT Load() {
        m_image.Release();
        TRY(LogHr(m_image.Load(BattleArchive, u"btr.wag", VictoryArt::Name)));
        TRY(LogHr(m_image.UpdateTexture()));
        Prepare();
        return S_OK;
    }
    void Prepare() {
        m_delay = SecondLineDelay;
        for (CFloatTween& line : m_lines) {
            line.Set(0.4f, 1, 0, TweenMode::Decelerating);
        }
    }

    STaskResult StepSlideIn(CTaskInfo& task) {
        if (BattleIsSkipPressed(false)) {
            m_delay = 0;
            m_lines[0].Finish();
            m_lines[1].Finish();
        }
        m_delay -= static_cast<std::int32_t>(TheFrameTimer.GetElapsed());
        const bool firstRuns = StepAll(m_lines[0]);
        if (m_delay <= 0 && !StepAll(m_lines[1]) && !firstRuns) {
            task.SetStep(TaskIdleProc);
        }
        return TaskResult_Yield;
    }

    STaskResult Draw(CTaskInfo& /*task*/) {
        const CVTexture* const image = m_image.GetVTexture();
        const CBattleParam* const param = GetBattleParam();
        if (!image || !param) {
            return TaskResult_Yield;
        }
        return BattleDrawElement([&]() -> HRESULT {
            BattleSetTextureFilter(false);
            const SBattleSprite frame = BattlePiece(213, 57, VictoryArt::Frame);
            TRY(BattleDrawSprites(image, {&frame, 1}));
            const bool hasCondition = param->mode >= 0 && param->mode <= 4 && param->mode != 3;
            if (hasCondition) {
                TRY(DrawLine(0, image, {-1, 112}, IsQuest(param) ? VictoryArt::QuestCondition : VictoryArt::Condition));
            }
            if (hasCondition && param->victoryApproval > 0) {
                TRY(DrawLine(1, image, {-1, 148}, VictoryArt::ApprovalLabel));
                CNumberSprite number;
                number.SetGlyphs(VictoryArt::Digits);
                TRY(number.DrawNumber(TheBattleQuad, image, {LeftOf(1) + 122, 149, AlphaOf(1), NumberAlign::Right},
                                      param->victoryApproval));
            }
            return BattleSetMipmapEnable();
        });
    }

private:
    static constexpr std::int32_t SecondLineDelay = 300;

    std::int32_t LeftOf(std::size_t line) const { return 264 + static_cast<std::int32_t>(80 * m_lines[line].Value()); }
    std::uint8_t AlphaOf(std::size_t line) const {
        return static_cast<std::uint8_t>(255 - 255 * m_lines[line].Value());
    }
    HRESULT DrawLine(std::size_t line, const CTexture* image, POINT offset, const RECT& source) const {
        SBattleSprite sprite = BattlePiece(LeftOf(line) + offset.x, offset.y, source);
        sprite.alpha = AlphaOf(line);
        return BattleDrawSprites(image, {&sprite, 1});
    }

    CVGSSVTexture m_image;
    std::int32_t m_delay = SecondLineDelay;
    std::array<CFloatTween, 2> m_lines;
};

}  // namespace

HRESULT TMake_BattleStartString(CTaskInfo& parent) {
    constexpr BattleSlot slot = BattleSlot::StartString;
    if (BattleTaskCreate<CWork_BattleStartString>(slot)) {
        TaskAttach(&parent, BattleGetTaskSlot(slot));
    }
    CWork_BattleStartString* work = nullptr;
    TRY(LogHr(GetWork(BattleGetTaskSlot(slot), work)));
    return work->Load(IsQuest(GetBattleParam()) ? 1 : 0);
}

void TCtrlChild_BattleStartString_Play() {
    if (CTaskInfo* const task = BattleGetTaskSlot(BattleSlot::StartString)) {
        task->Show();
        task->SetStep(WorkProc<&CWork_BattleStartString::StepStart>);
    }
}

bool TCtrlChild_BattleStartString_IsActive() {
    return TaskIsActive(BattleGetTaskSlot(BattleSlot::StartString));
}

HRESULT TMake_VictoryCondition(CTaskInfo& parent) {
    constexpr BattleSlot slot = BattleSlot::VictoryCondition;
    if (BattleTaskCreate<CWork_VictoryCondition>(slot)) {
        CTaskInfo* const task = BattleGetTaskSlot(slot);
        task->SetDrawProc(WorkProc<&CWork_VictoryCondition::Draw>);
        TaskAttach(&parent, task);
        task->Show();
    }
    CWork_VictoryCondition* work = nullptr;
    TRY(LogHr(GetWork(BattleGetTaskSlot(slot), work)));
    return work->Load();
}

HRESULT TCtrlChild_BattleVictoryCondition_Play() {
    CTaskInfo* const task = BattleGetTaskSlot(BattleSlot::VictoryCondition);
    CWork_VictoryCondition* work = nullptr;
    TRY(LogHr(GetWork(task, work)));
    work->Prepare();
    task->SetStep(WorkProc<&CWork_VictoryCondition::StepSlideIn>);
    return S_OK;
}
