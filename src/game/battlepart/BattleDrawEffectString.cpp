#include "BattleDrawEffectString.h"

#include <algorithm>
#include <vector>

#include "battlecommon/BattleChar.h"
#include "battlecommon/BattleHudArt.h"
#include "battlecommon/BattleParam.h"
#include "battlecommon/BattleSe.h"
#include "battlecommon/BattleSkill.h"
#include "battlecommon/BattleStages.h"

namespace {

/// Numbered as in their picture (EffectWordArt). A change of a status value has two words, up and down.
enum class Word : std::int32_t {
    GuardPierce = 0,
    Drain = 1,
    GuardRate = 2,
    Reflect = 3,
    Absorb = 4,
    ComesForward = 5,  // the one who acts
    StepsBack = 6,
    IsPulledForward = 7,  // the one who is hit
    IsPushedBack = 8,
    Breaks = 11,
    CannotBreak = 12,
    NoReaction = 13,
    AnswersToItems = 16,
    FirstStatusUp = 18,
    LastStatusDown = 27,
};

constexpr std::size_t StatusCount = 5;
using StatusValues = std::array<std::int32_t, StatusCount>;

StatusValues GetFlat(const SSkillPart& part) {
    return {part.attack1, part.attack2, part.defence1, part.defence2, part.amplifier};
}
/// In percent of what somebody has. The amplifier only changes flat.
StatusValues GetPercent(const SSkillPart& part) {
    return {part.attack1Percent, part.attack2Percent, part.defence1Percent, part.defence2Percent, 0};
}
StatusValues GetStatus(const CCharInfo& character) {
    const SCharGrowth& status = character.status;
    return {status.attack1, status.attack2, status.defence1, status.defence2, status.amplifier};
}

class CWordLists {
public:
    explicit CWordLists(std::int32_t side) : m_side(side) {}

    void AddOwn(Word word, bool isShown) { Add(m_side, word, isShown); }
    void AddTarget(Word word, bool isShown) { Add(OtherSide(m_side), word, isShown); }
    void AddOwnChanges(const StatusValues& changes) { AddChanges(m_side, changes); }
    void AddTargetChanges(const StatusValues& changes) { AddChanges(OtherSide(m_side), changes); }

    std::array<std::vector<Word>, BattleSideCount> lines;

private:
    void Add(std::int32_t line, Word word, bool isShown) {
        if (isShown) {
            lines[static_cast<std::size_t>(line)].push_back(word);
        }
    }
    void AddChanges(std::int32_t line, const StatusValues& changes) {
        for (std::size_t i = 0; i < changes.size(); ++i) {
            const std::int32_t up = static_cast<std::int32_t>(Word::FirstStatusUp) + 2 * static_cast<std::int32_t>(i);
            Add(line, static_cast<Word>(changes[i] > 0 ? up : up + 1), changes[i] != 0);
        }
    }

    std::int32_t m_side;
};

StatusValues Sum(const StatusValues& a, const StatusValues& b) {
    StatusValues sum{};
    std::ranges::transform(a, b, sum.begin(), std::plus());
    return sum;
}
StatusValues Share(const StatusValues& percent, const StatusValues& of) {
    StatusValues shares{};
    std::ranges::transform(percent, of, shares.begin(), [](std::int32_t rate, std::int32_t value) {
        return static_cast<std::int32_t>(std::int64_t{rate} * value / 100);
    });
    return shares;
}

void AddOpeningWords(CWordLists& words, const SSkillData& skill) {
    constexpr std::int32_t answersToItems = 0x20;
    words.AddOwn(Word::NoReaction, (skill.effects & SkillEffect::NoReaction) != 0);
    words.AddOwn(Word::AnswersToItems, (skill.effects & answersToItems) != 0);
    if (skill.own.duration < 2) {
        words.AddTargetChanges(Sum(GetFlat(skill.opponent), GetPercent(skill.opponent)));
        words.AddOwnChanges(Sum(GetFlat(skill.own), GetPercent(skill.own)));
    }
}

/// What the skill breaks or cancels: something prepared, or the target's guard. Null for neither.
const CCharSkillData* FindBroken(const SSkillData& skill, const CBattleChar& target) {
    const CCharSkillData* const broken = target.Has(BattleCharFlag::Started) && (skill.usage & SkillUsage::Cancels) != 0
                                             ? target.currentSkill
                                         : (skill.usage & SkillUsage::AnswersGuard) != 0 ? target.GetSelectedItem()
                                                                                         : nullptr;
    return HoldsSkill(broken) ? broken : nullptr;
}

void AddSkillWords(CWordLists& words, const CSkillInfo& info, const CBattleChar& target, const CSkillInfo* guardInfo) {
    constexpr std::int32_t withoutStyle = 0x2800;
    const SSkillData& skill = info.data;
    const SSkillData guard = guardInfo ? guardInfo->data : SSkillData{};
    if ((skill.effects & SkillEffect::Breaks) != 0) {
        const CCharSkillData* const broken = FindBroken(skill, target);
        const bool resists = IsSteadfast(broken);
        words.AddTarget(Word::CannotBreak, resists);
        words.AddTarget(Word::Breaks, !resists && skill.level >= (broken ? broken->skill.data.level : 0));
    }
    const bool staysThere = (guard.states & SkillState::HoldsOwnSide) != 0;
    words.AddTarget(Word::IsPulledForward, skill.targetMove == 0 && !staysThere);
    words.AddTarget(Word::IsPushedBack, skill.targetMove == 1 && !staysThere);
    std::int32_t guardRates = 0;
    for (std::int32_t style = 0; style < 5; ++style) {
        guardRates += GetGuardRate(guard, style);
    }
    words.AddTarget(Word::GuardRate, guardRates != 0);
    words.AddTarget(Word::Reflect, GetReflect(guard) != 0);
    words.AddTarget(Word::Absorb, GetAbsorb(guard) != 0);
    words.AddOwn(Word::ComesForward, skill.actorMove == 0);
    words.AddOwn(Word::StepsBack, skill.actorMove == 1);
    const bool hasStyle = (skill.flags & withoutStyle) == 0;
    words.AddOwn(Word::GuardPierce, hasStyle && GetGuardPierce(skill) != 0);
    words.AddOwn(Word::Drain, hasStyle && GetDrain(skill) != 0);
    if (skill.own.duration <= 0) {
        return;
    }
    const bool hasShares = info.owner && target.data;
    const StatusValues own = hasShares ? GetStatus(*info.owner) : StatusValues{};
    const StatusValues others = hasShares ? GetStatus(*target.data) : StatusValues{};
    words.AddTargetChanges(Sum(Sum(GetFlat(skill.opponent), GetFlat(guard.opponent)),
                               Sum(Share(GetPercent(skill.opponent), others), Share(GetPercent(guard.opponent), own))));
    words.AddOwnChanges(Sum(Sum(GetFlat(skill.own), GetFlat(guard.own)),
                            Sum(Share(GetPercent(skill.own), own), Share(GetPercent(guard.own), others))));
}

/// It comes, stays a moment and goes.
class CWord {
public:
    CWord(Word word, POINT middle)
        : m_picture(BattlePiece(middle.x, middle.y, EffectWordArt::Find(static_cast<std::int32_t>(word)))),
          m_pops(word >= Word::FirstStatusUp && word <= Word::LastStatusDown) {
        m_timer.Set(500, 0, 255);
        m_fade.Set(250, 0, 255);
        m_scale.Set(m_pops ? 0.25f : 0, m_pops ? 1.5f : 1, 1, TweenMode::Decelerating);
    }

    bool IsGone() const { return m_stage == Stage::Gone; }
    void Step(std::uint32_t milliseconds) {
        const auto elapsed = static_cast<std::int32_t>(milliseconds);
        m_fade.Update(elapsed);
        m_scale.StepMs(milliseconds);
        if (IsGone() || m_timer.Update(elapsed)) {
            return;
        }
        m_stage = static_cast<Stage>(static_cast<int>(m_stage) + 1);
        m_timer.Set(m_stage == Stage::Stays ? 1200 : 500, 0, 255);
        if (m_stage == Stage::Goes) {
            m_fade.Set(250, 255, 0);
        }
    }
    HRESULT Draw() const {
        const CVTexture* const image = BattleGetImage(BattleImage::EffectStr);
        if (!image || IsGone()) {
            return S_OK;
        }
        std::array<SBattleSprite, 2> sprites{m_picture, Scaled(m_picture, m_scale.Value(), m_scale.Value())};
        sprites = WithAlpha(sprites, static_cast<std::uint8_t>(m_fade.Value()));
        return BattleDrawSpritesCentered(image, std::span(sprites).first(m_pops ? 2 : 1));
    }

private:
    enum class Stage : std::uint8_t { Comes, Stays, Goes, Gone };

    SBattleSprite m_picture;
    bool m_pops;
    Stage m_stage = Stage::Comes;
    CFixedLerp m_timer, m_fade;
    CFloatTween m_scale;
};

class CWork_BattleDrawEffectString : public CWork_Battle {
public:
    /// One line over each side, or both over the side that acts on itself.
    void SetWords(const CWordLists& words, std::int32_t side, bool isOwnSide) {
        constexpr std::int32_t Top = 195, Distance = 34;
        std::array<std::int32_t, 2> middles{704, 96};
        if (isOwnSide) {
            middles = side == 0 ? std::array{704, 576} : std::array{96, 224};
            if (words.lines[0].empty()) {
                middles[1] = middles[0];
            }
        }
        m_words.clear();
        for (std::size_t line = 0; line < words.lines.size(); ++line) {
            std::int32_t y = Top;
            for (const Word word : words.lines[line]) {
                m_words.emplace_back(word, POINT{middles[line], y});
                y += Distance;
            }
        }
    }

    STaskResult Step(CTaskInfo& task) {
        constexpr std::uint32_t AtOnce = 10000;
        const std::uint32_t elapsed = BattleIsSkipPressed(true) ? AtOnce : TheFrameTimer.GetElapsed();
        for (CWord& word : m_words) {
            word.Step(elapsed);
        }
        if (std::ranges::all_of(m_words, &CWord::IsGone)) {
            task.SetStep(BattleTaskEndStep);
        }
        return TaskResult_Yield;
    }
    STaskResult Draw(CTaskInfo& /*task*/) {
        return BattleDrawElement([this]() -> HRESULT {
            BattleSetTextureFilter(false);
            for (const CWord& word : m_words) {
                TRY(word.Draw());
            }
            return S_OK;
        });
    }

private:
    std::vector<CWord> m_words;
};

class CWork_BattleDrawFunble : public CWork_BattleStages {
public:
    STaskResult StepStart(CTaskInfo& task) {
        PlaySystemSe(BattleSe::Refused);
        m_tweens[0].Set(0.4f, 1.5f, 1, TweenMode::Decelerating);
        m_tweens[1].Set(0.4f, 0, 1, TweenMode::Decelerating);
        return Run<&CWork_BattleDrawFunble::DrawComing>(task, WorkProc<&CWork_BattleDrawFunble::StepHold>);
    }
    STaskResult StepHold(CTaskInfo& task) {
        m_tweens[0].Set(0, 1, 1);
        m_tweens[2].Set(0.5f, 0, 1);
        return Run<&CWork_BattleDrawFunble::Draw>(task, WorkProc<&CWork_BattleDrawFunble::StepSwell>);
    }
    STaskResult StepSwell(CTaskInfo& task) {
        PlaySystemSe(BattleSe::Swells);
        m_tweens[0].Set(0.35f, 1, 2, TweenMode::Decelerating);
        m_tweens[1].Set(0.35f, 1, 0, TweenMode::Decelerating);
        return Run<&CWork_BattleDrawFunble::Draw>(task, BattleTaskEndStep);
    }

    STaskResult DrawComing(CTaskInfo& task) {
        const STaskResult result = BattleDrawElement([this] { return DrawPicture(1); });
        return result == TaskResult_Yield ? Draw(task) : result;
    }
    STaskResult Draw(CTaskInfo& /*task*/) {
        return BattleDrawElement([this] { return DrawPicture(Value(0)); });
    }

private:
    HRESULT DrawPicture(float scale) const {
        const CVTexture* const image = BattleGetImage(BattleImage::Digit);
        SBattleSprite picture = Scaled(BattlePiece(399, 395, FumbleCell), scale, scale);
        picture.alpha = AlphaOf(1);
        return image ? BattleDrawSpritesCentered(image, {&picture, 1}) : S_OK;
    }
};

}  // namespace

HRESULT TMake_BattleDrawEffectString(CTaskInfo& parent, std::int32_t side, const CSkillInfo& skill,
                                     const CBattleChar* target, const CSkillInfo* guard) {
    if (side != 0 && side != 1) {
        return LogFail(E_INVALIDARG);
    }
    CWordLists words(side);
    if (target) {
        AddSkillWords(words, skill, *target, guard);
    } else {
        AddOpeningWords(words, skill.data);
    }
    constexpr BattleSlot slot = BattleSlot::EffectString;
    if (BattleTaskCreate<CWork_BattleDrawEffectString>(slot)) {
        BattleTaskStart<&CWork_BattleDrawEffectString::Step, &CWork_BattleDrawEffectString::Draw>(parent, slot)->Show();
    }
    CTaskInfo* const task = BattleGetTaskSlot(slot);
    CWork_BattleDrawEffectString* work = nullptr;
    TRY(LogHr(GetWork(task, work)));
    const bool isOwnSide = target && target->place.side == side && (skill.data.flags & SkillFlag::Song) == 0;
    work->SetWords(words, side, isOwnSide);
    task->SetStep(WorkProc<&CWork_BattleDrawEffectString::Step>);
    return S_OK;
}

HRESULT TMake_BattleDrawFunble(CTaskInfo& parent) {
    constexpr BattleSlot slot = BattleSlot::Fumble;
    if (BattleTaskCreate<CWork_BattleDrawFunble>(slot)) {
        BattleTaskStart<&CWork_BattleDrawFunble::StepStart>(parent, slot);
    }
    return S_OK;
}
