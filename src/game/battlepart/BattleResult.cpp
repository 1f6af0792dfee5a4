#include "BattleResult.h"

#include <algorithm>
#include <optional>

#include "BattleFlow.h"
#include "BattlePlaneFilter.h"
#include "CharDataAccess.h"
#include "DataChar.h"
#include "StatusMenu.h"
#include "VGSTextureList.h"
#include "app/CrtRand.h"
#include "battlecommon/BattleCharPictures.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleGauge.h"
#include "battlecommon/BattleParam.h"
#include "battlecommon/BattleResultArt.h"
#include "battlecommon/BattleSe.h"
#include "battlecommon/BattleTextLabel.h"
#include "battlecommon/BattleWindow.h"
#include "charinfo/CharWeaponNames.h"
#include "text/Format.h"

namespace {

constexpr std::int32_t StampMode = 1;          // its screen also comes without a victory, if one needed approval
constexpr std::int32_t WithoutExtrasMode = 4;  // no captions for new levels, and no panel for more drops
constexpr std::int32_t ResultTrack = 43;

/// What was dropped, by its names; as many as there is room for.
template <std::size_t Count>
class CDropLabels {
public:
    explicit CDropLabels(const std::array<POINT, Count>& places) : m_places(places) {}
    HRESULT Setup(const SDropList& drops, std::uint16_t size) {
        std::size_t count = 0;
        const auto add = [&](std::u16string_view name) -> HRESULT {
            if (count == Count) {
                return S_OK;
            }
            CBattleTextLabel& label = m_labels[count];
            TRY(label.Create(128, {.size = size, .shadowAlpha = 128, .lineWidth = GetWidth(count)}));
            ++count;
            return label.SetText(name);
        };
        for (const auto& item : drops.items) {
            TRY(item ? add(ItemDataGetName(*item)) : S_OK);
        }
        for (const CSkillInfo* const skill : drops.skills) {
            TRY(skill ? add(SkillDataGetName(*skill)) : S_OK);
        }
        return S_OK;
    }
    HRESULT Draw(POINT offset) {
        for (std::size_t i = 0; i < Count && m_labels[i].Exists(); ++i) {
            TRY(m_labels[i].Draw(m_places[i].x + offset.x, m_places[i].y + offset.y));
        }
        return S_OK;
    }

private:
    /// Up to the next column, or the frame.
    std::int32_t GetWidth(std::size_t label) const {
        constexpr std::int32_t End = 764, Gap = 4;
        const std::int32_t left = m_places[label].x;
        const bool isLast = label + 1 == Count || m_places[label + 1].x < left;
        return (isLast ? End : m_places[label + 1].x - Gap) - left;
    }

    const std::array<POINT, Count>& m_places;
    std::array<CBattleTextLabel, Count> m_labels;
};

/// The picture darkens and flashes, a banner comes, then the names of what else there is.
class CExtraDrops {
public:
    HRESULT Setup(const SDropList& drops) { return m_labels.Setup(drops, 20); }
    void Start() {
        m_stage = Stage::Flash;
        m_dim.Set(0.4f, 0, 0.5f);
        m_flash.Set(0.4f, 0, 1);
        m_slide.Set(0.3f, 1, 0, TweenMode::Decelerating);
        m_appear.Set(0.3f, 0, 1);
    }
    /// False once it rests.
    bool Step() {
        if (BattleIsSkipPressed(false)) {
            for (CFloatTween* const tween : {&m_dim, &m_flash, &m_slide, &m_appear, &m_timer}) {
                tween->Finish();
            }
        }
        if (m_stage == Stage::Hidden || StepAll(m_dim, m_flash, m_slide, m_appear, m_timer)) {
            return m_stage != Stage::Hidden;
        }
        switch (m_stage) {
            case Stage::Flash:
                m_timer.Set(0.5f, 0, 1);
                m_stage = Stage::Pause;
                return true;
            case Stage::Pause:
                m_flash.Set(0.4f, 1, 0);
                m_stage = Stage::List;
                return true;
            case Stage::List:
                m_timer.Set(5, 0, 1);
                m_stage = Stage::Hold;
                return true;
            default:
                return false;
        }
    }
    HRESULT Draw(const CTexture* image) {
        if (m_stage == Stage::Hidden) {
            return S_OK;
        }
        TRY(BattleFillArea({0, 0, 800, 600}, D3DCOLOR::Argb(ToAlpha(m_dim.Value()), 0, 0, 0)));
        const SBattleSprite& band = ResultArt::ExtraBand;
        if (m_stage >= Stage::List) {
            TRY(BattleDrawSprites(image, {&band, 1}));
            TRY(m_labels.Draw({}));
        }
        if (m_stage <= Stage::List) {
            TheBattleQuad.SetAdditiveBlend();
            const HRESULT hr = BattleFillArea({band.x, band.y, band.x + band.width, band.y + band.height},
                                              D3DCOLOR::Argb(ToAlpha(m_flash.Value()), 255, 255, 255));
            TheBattleQuad.SetAlphaBlend();
            TRY(hr);
        }
        SBattleSprite banner = ResultArt::ExtraBanner;
        banner.y -= static_cast<std::int32_t>(35 * m_slide.Value());
        banner.alpha = ToAlpha(m_appear.Value());
        return BattleDrawSprites(image, {&banner, 1});
    }

private:
    enum class Stage : std::uint8_t { Hidden, Flash, Pause, List, Hold };

    Stage m_stage = Stage::Hidden;
    CDropLabels<ResultArt::ExtraDrops.size()> m_labels{ResultArt::ExtraDrops};
    CFloatTween m_dim, m_flash, m_slide, m_appear, m_timer;
};

/// A copy that grows before the player's eyes; the character itself grows after the battle.
struct SMember {
    CCharInfo copy;
    std::int32_t gain = 0;
    std::int32_t counted = 0;
    CFloatTween count;
    std::optional<std::uint32_t> levelUpTime;
    bool hasNewWeapon = false;

    /// How much of its caption's time has passed. 1 when there is none.
    float GetLevelUpShare() const {
        constexpr float shown = 600;  // ms
        const std::uint32_t passed = levelUpTime ? TheFrameTimer.GetTotalRaw() - *levelUpTime : UINT32_MAX;
        return std::min(static_cast<float>(passed) / shown, 1.0f);
    }
};

class CWork_BattleResult : public CWork_Battle {
public:
    explicit CWork_BattleResult(CBattleParam& param) : m_param(param) {}

    HRESULT Init();
    bool IsShown() const { return m_param.result == BattleResult::Victory || m_param.mode == StampMode; }

    STaskResult StepLoad(CTaskInfo& task);
    STaskResult StepCountExp(CTaskInfo& task);
    STaskResult StepStamp(CTaskInfo& task);
    STaskResult StepShake(CTaskInfo& task);
    STaskResult StepHold(CTaskInfo& task);
    STaskResult StepExtraDrops(CTaskInfo& task);
    STaskResult StepWaitExtraDrops(CTaskInfo& task);
    STaskResult StepWeaponMessage(CTaskInfo& task);
    STaskResult StepWaitMessage(CTaskInfo& task);
    STaskResult StepNewItems(CTaskInfo& task);
    STaskResult StepNewSkills(CTaskInfo& task);
    STaskResult StepFinish(CTaskInfo& task);
    /// The timer runs, and the player can cut it short.
    STaskResult StepWait(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);

private:
    STaskResult Wait(CTaskInfo& task, float seconds, TaskProc next) {
        fade.Set(seconds, 0, 1);
        task.SetStep(WorkProc<&CWork_BattleResult::StepWait>, next);
        return TaskResult_Yield;
    }
    static STaskResult GoTo(CTaskInfo& task, TaskProc step) {
        task.SetStep(step);
        return TaskResult_Yield;
    }
    std::u16string PictureName() const {
        return std::u16string(ResultArt::Names.at(static_cast<std::size_t>(m_param.mode)));
    }
    const CTexture* GetPicture() const {
        const std::shared_ptr<CVGSSVTexture> picture = m_pictures.Find(PictureName());
        return picture ? picture->GetVTexture() : nullptr;
    }
    bool HasExtraDrops() const { return !m_param.drops[1].items.empty() || !m_param.drops[1].skills.empty(); }
    void StartMusic() const;
    void StopMusic() const;
    void CountExp(SMember& member);

    HRESULT DrawStamp(const CTexture& image) const;
    HRESULT DrawMember(const CTexture& image, const SMember& member, POINT at) const;

    CBattleParam& m_param;
    CVGSTextureList m_pictures;
    std::array<std::unique_ptr<SMember>, BattleSlotCount> m_members;  // null where nobody stands
    CDropLabels<ResultArt::Drops.size()> m_drops{ResultArt::Drops};
    CExtraDrops m_extraDrops;
    POINT m_offset;  // while the picture shakes
    bool m_isStamped = false;
    bool m_hadLevelUp = false, m_hadNewWeapon = false;
    TaskSlot m_statusMenu;
};

HRESULT CWork_BattleResult::Init() {
    if (static_cast<std::size_t>(m_param.mode) >= ResultArt::Names.size()) {
        return LogFail(E_FAIL);
    }
    for (std::size_t i = 0; i < m_members.size(); ++i) {
        if (const CCharInfo* const source = m_param.sides[0].members[i]) {
            m_members[i] = std::make_unique<SMember>();
            SMember& member = *m_members[i];
            member.copy.CopyFrom(*source, GetSkillInfoCtrl(), GetItemInfoCtrl());
            member.gain = m_param.exp[i];
            member.count.Set(3, 0, static_cast<float>(member.gain));
        }
    }
    TRY(m_drops.Setup(m_param.drops[0], 18));
    TRY(m_extraDrops.Setup(m_param.drops[1]));
    const std::u16string names[] = {PictureName()};
    m_pictures.CreateFromNames(names);
    return LogHr(m_pictures.LoadAllAsync(BattleArchive, u"btr.wag"));
}

STaskResult CWork_BattleResult::StepLoad(CTaskInfo& task) {
    HRESULT failure = S_OK;
    if (!m_pictures.IsLoadFinished(failure)) {
        return Failed(failure) ? TaskFail(LogHr(failure)) : TaskResult_Yield;
    }
    if (const HRESULT hr = LogHr(m_pictures.UpdateAll()); Failed(hr)) {
        return TaskFail(hr);
    }
    constexpr std::uint32_t revealTime = 1200;
    MayFail(BattleFadeCall(
        [](BattleSlot plane) { return TCtrlChild_BattlePlaneFilter_Fade(plane, revealTime, PlaneState::Clear); }));
    StartMusic();
    task.Show();
    task.SetStep(BattleWaitFadeStep, WorkProc<&CWork_BattleResult::StepCountExp>);
    return TaskResult_Yield;
}

void CWork_BattleResult::StartMusic() const {
    if (m_param.keepBgm) {
        return;
    }
    if (m_param.mode == StampMode) {
        PlaySystemSe(m_param.result == BattleResult::Victory ? BattleSe::Won : BattleSe::Lost);
    } else {
        BattlePlayBgm(ResultTrack);
    }
}

void CWork_BattleResult::StopMusic() const {
    if (!m_param.keepBgm && m_param.mode != StampMode) {
        BattlePlayBgm(0);
    }
}

STaskResult CWork_BattleResult::StepWait(CTaskInfo& task) {
    if (BattleIsSkipPressed(false)) {
        fade.Finish();
    }
    return StepAll(fade) ? TaskResult_Yield : BattleRunNextStep(task);
}

// Experience.

STaskResult CWork_BattleResult::StepCountExp(CTaskInfo& task) {
    const bool isSkipped = BattleIsSkipPressed(false);
    bool isCounting = false;
    for (const auto& member : m_members) {
        if (member) {
            if (isSkipped) {
                member->count.Finish();
            }
            isCounting |= StepAll(member->count);
            CountExp(*member);
        }
    }
    return isCounting ? TaskResult_Yield : Wait(task, 0.5f, WorkProc<&CWork_BattleResult::StepStamp>);
}

void CWork_BattleResult::CountExp(SMember& member) {
    const auto value = static_cast<std::int32_t>(member.count.Value());
    const std::int32_t more = value - std::exchange(member.counted, value);
    bool hasNewWeapon = false;
    if (more != 0 && member.copy.AddExp(more, &hasNewWeapon) && member.GetLevelUpShare() >= 1) {
        member.levelUpTime = TheFrameTimer.GetTotalRaw();
        PlaySystemSe(std::exchange(m_hadLevelUp, true) ? BattleSe::Appears : BattleSe::LevelUp);
    }
    member.hasNewWeapon |= hasNewWeapon;
}

// The stamp, and what was dropped.

STaskResult CWork_BattleResult::StepStamp(CTaskInfo& task) {
    if (m_param.mode != StampMode) {
        return StepHold(task);
    }
    m_isStamped = true;
    fade.Set(0.4f, 0, 1);
    return GoTo(task, WorkProc<&CWork_BattleResult::StepShake>);
}

STaskResult CWork_BattleResult::StepShake(CTaskInfo& task) {
    if (BattleIsSkipPressed(false)) {
        fade.Finish();
    }
    if (StepAll(fade)) {
        m_offset.y = 3 - CrtRand() % 6;
        m_offset.x = 3 - CrtRand() % 6;
        return TaskResult_Yield;
    }
    m_offset = {};
    fade.Set(1.2f, 0, 1);
    return GoTo(task, WorkProc<&CWork_BattleResult::StepHold>);
}

STaskResult CWork_BattleResult::StepHold(CTaskInfo& task) {
    if (StepAll(fade)) {
        return TaskResult_Yield;
    }
    return HasExtraDrops() ? Wait(task, 0.5f, WorkProc<&CWork_BattleResult::StepExtraDrops>)
                           : Wait(task, 4, WorkProc<&CWork_BattleResult::StepWeaponMessage>);
}

STaskResult CWork_BattleResult::StepExtraDrops(CTaskInfo& task) {
    PlaySystemSe(BattleSe::ExtraDrops);
    if (m_param.mode != WithoutExtrasMode) {
        m_extraDrops.Start();
    }
    return GoTo(task, WorkProc<&CWork_BattleResult::StepWaitExtraDrops>);
}

STaskResult CWork_BattleResult::StepWaitExtraDrops(CTaskInfo& task) {
    return m_extraDrops.Step() ? TaskResult_Yield : GoTo(task, WorkProc<&CWork_BattleResult::StepWeaponMessage>);
}

// Weapons that have a new name, one message each.

STaskResult CWork_BattleResult::StepWeaponMessage(CTaskInfo& task) {
    const auto found =
        std::ranges::find_if(m_members, [](const auto& member) { return member && member->hasNewWeapon; });
    if (found == m_members.end()) {
        constexpr std::uint32_t coverTime = 1200;
        MayFail(TCtrlChild_BattlePlaneFilter_Fade(BattleSlot::PlaneFront, coverTime, PlaneState::Covered));
        task.SetStep(BattleWaitFadeStep, WorkProc<&CWork_BattleResult::StepNewItems>);
        return TaskResult_Yield;
    }
    const CCharInfo& character = (*found)->copy;
    (*found)->hasNewWeapon = false;
    if (!std::exchange(m_hadNewWeapon, true)) {
        PlaySystemSe(BattleSe::WeaponChanged);
    }
    const SCharWeaponNames names = GetWeaponNameEntries(character);
    const auto nameOf = [](const SWeaponName* name) { return name ? name->name.View() : std::u16string_view(); };
    const std::u16string text = Format(u"%s 的心奏武具轉變為\n「%s　%s」！", CharDataGetName(character),
                                       nameOf(names.byLevel), nameOf(names.byAbility));
    const HRESULT hr = OpenDialog(task, text, false);
    return Failed(hr) ? TaskFail(hr) : GoTo(task, WorkProc<&CWork_BattleResult::StepWaitMessage>);
}

STaskResult CWork_BattleResult::StepWaitMessage(CTaskInfo& task) {
    return IsDialogClosed() ? GoTo(task, WorkProc<&CWork_BattleResult::StepWeaponMessage>) : TaskResult_Yield;
}

// The player discards what the bag has no room for. Some of what was dropped may be gone by the time that he is asked.

STaskResult CWork_BattleResult::StepNewItems(CTaskInfo& task) {
    if (TaskIsRootPending()) {
        return TaskResult_Yield;
    }
    CNewAcquisitionItemList items;
    for (const SDropList& drops : m_param.drops) {
        for (const auto* const list : {&drops.items, &drops.skillItems}) {
            std::ranges::transform(*list, std::back_inserter(items), [](const auto& item) { return item.get(); });
        }
    }
    std::erase_if(items, [](const CItemInfo* item) { return !item || !GetItemInfoCtrl().FindOwn(*item); });
    LogHr(OpenStatusMenuForNewItems(&m_statusMenu, &task, std::move(items)));
    return GoTo(task, WorkProc<&CWork_BattleResult::StepNewSkills>);
}

STaskResult CWork_BattleResult::StepNewSkills(CTaskInfo& task) {
    if (TaskIsRootPending()) {
        return TaskResult_Yield;
    }
    CNewAcquisitionSkillList skills;
    for (const SDropList& drops : m_param.drops) {
        skills.insert(skills.end(), drops.skills.begin(), drops.skills.end());
    }
    std::erase_if(skills, [](const CSkillInfo* skill) { return !GetSkillInfoCtrl().FindOwn(skill); });
    LogHr(OpenStatusMenuForNewSkills(&m_statusMenu, &task, std::move(skills)));
    return GoTo(task, WorkProc<&CWork_BattleResult::StepFinish>);
}

STaskResult CWork_BattleResult::StepFinish(CTaskInfo& task) {
    StopMusic();
    return GoTo(task, BattleTaskEndStep);
}

// Drawing.

STaskResult CWork_BattleResult::Draw(CTaskInfo& /*task*/) {
    const CTexture* const image = GetPicture();
    if (!image) {
        return TaskResult_Yield;
    }
    return BattleDrawElement([&]() -> HRESULT {
        using namespace ResultArt;
        const auto [x, y] = m_offset;
        const SBattleSprite background = BattlePiece(0, 0, Background);
        TRY(BattleDrawSprites(image, {&background, 1}, x, y));
        TRY(BattleDrawShares({.image = image,
                              .parts = GaugeParts,
                              .height = 24,
                              .digitImage = image,
                              .digits = ShareDigits,
                              .x = Gauge.x + x,
                              .y = Gauge.y + y},
                             static_cast<float>(m_param.approval)));
        TRY(m_isStamped ? DrawStamp(*image) : S_OK);
        CNumberSprite number;
        number.SetGlyphs(MoneyDigits);
        TRY(number.DrawSignedNumberEx(TheBattleQuad, image, {Money.x + x, Money.y + y, 255, NumberAlign::Right},
                                      m_param.money, false));
        for (std::size_t i = 0; i < m_members.size(); ++i) {
            TRY(m_members[i] ? DrawMember(*image, *m_members[i], {Members[i].x + x, Members[i].y + y}) : S_OK);
        }
        TRY(m_drops.Draw(m_offset));
        return m_extraDrops.Draw(image);
    });
}

HRESULT CWork_BattleResult::DrawStamp(const CTexture& image) const {
    const SBattlePlacedSprite stamp{
        .texture = &image,
        .x = ResultArt::Stamp.x + m_offset.x,
        .y = ResultArt::Stamp.y + m_offset.y,
        .source = m_param.result == BattleResult::Defeat ? ResultArt::LostStamp : ResultArt::WonStamp,
        .angle = 30};
    BattleSetTextureFilter(true);
    const HRESULT hr = BattleDrawPlacedCentered({&stamp, 1});
    BattleSetTextureFilter(false);
    return hr;
}

/// At the last level the bar is full.
HRESULT CWork_BattleResult::DrawMember(const CTexture& image, const SMember& member, POINT at) const {
    using namespace ResultArt;
    const auto draw = [&](const SBattleSprite& sprite) { return BattleDrawSprites(&image, {&sprite, 1}, at.x, at.y); };
    TRY(BattleDrawSprites(&image, Panel, at.x, at.y));
    const std::int32_t portrait = CharDataGetFaceId(member.copy) - 1;
    if (portrait >= 0 && portrait < PortraitCount) {
        TRY(draw(BattlePiece(-1, -1, Portrait(portrait))));
        TRY(draw(BattlePiece(NameOffset.x - 1, NameOffset.y - 1, Name(portrait))));
    }
    const SCharLevelInfo level = member.copy.GetLevelInfo();
    const float share =
        level.nextCost > 0 ? static_cast<float>(level.exp - level.levelStart) / static_cast<float>(level.nextCost) : 1;
    SBattleSprite bar = ExpBar;
    bar.width = static_cast<std::int32_t>(static_cast<float>(bar.width) * std::clamp(share, 0.0f, 1.0f));
    TRY(draw(bar));

    const auto drawNumber = [&](const CNumberSprite::Glyphs& digits, POINT offset, NumberAlign align,
                                std::int32_t value) {
        CNumberSprite number;
        number.SetGlyphs(digits);
        return number.DrawNumber(TheBattleQuad, &image, {at.x + offset.x, at.y + offset.y, 255, align}, value);
    };
    TRY(drawNumber(LevelDigits, LevelOffset, NumberAlign::Left, member.copy.status.level));
    const std::int32_t gain = member.gain - member.counted;
    POINT gainOffset = GainOffset;
    for (std::int32_t more = gain / 1000; more > 0; more /= 10) {
        gainOffset.x += GainDigits[0].advance;  // a fourth digit would run into what the next level needs
    }
    TRY(drawNumber(GainDigits, gainOffset, NumberAlign::Right, gain));
    const std::int32_t toNext = level.nextCost > 0 ? std::max(level.threshold - level.exp, 0) : 0;
    TRY(drawNumber(ToNextDigits, ToNextOffset, NumberAlign::Right, toNext));
    const float rise = member.GetLevelUpShare();
    if (rise >= 1 || m_param.mode == WithoutExtrasMode) {
        return S_OK;
    }
    SBattleSprite caption =
        BattlePiece(LevelUpOffset.x, LevelUpOffset.y - static_cast<std::int32_t>(5 * rise), LevelUp);
    caption.alpha = ToAlpha(1 - rise);
    return draw(caption);
}

}  // namespace

HRESULT TMake_BattleResult(CTaskInfo& parent, CBattleParam& param) {
    constexpr BattleSlot slot = BattleSlot::Result;
    auto* const work = BattleTaskCreate<CWork_BattleResult>(slot, {}, param);
    if (!work) {
        return S_OK;
    }
    CTaskInfo* const task = BattleTaskStart<&CWork_BattleResult::StepLoad, &CWork_BattleResult::Draw>(parent, slot);
    if (!work->IsShown()) {
        task->SetStep(BattleTaskEndStep);
        return S_OK;
    }
    return work->Init();
}
