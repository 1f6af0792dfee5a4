#include "BattleInterruptChk.h"

#include <algorithm>
#include <optional>

#include "BattleInterruptBalloon.h"
#include "BattleReactionSets.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "battlecommon/BattleCharInfo.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleObjects.h"
#include "soundcontrol/StaticSe.h"
#include "windowcontrol/ControlGuide.h"

namespace {

constexpr std::uint32_t DarkenTime = 500;  // ms
constexpr float Darkness = 96;
constexpr std::uint32_t FirstSound = 6, LastSound = 13;

/// Whom the player decides for; null when there is nobody.
std::optional<std::int32_t> FindPlayerSide(const CBattleParam& param) {
    const auto own = std::ranges::find(param.sides, 0, &SBattleSide::aiScript);
    return own != param.sides.end() ? std::optional(static_cast<std::int32_t>(own - param.sides.begin()))
                                    : std::nullopt;
}

}  // namespace

/// The picture darkens, and those who could react appear on both sides, first all who answer the action itself.
class CWork_BattleInterruptChkTask final : public CWork_Battle {
public:
    explicit CWork_BattleInterruptChkTask(ReactionKind window) : m_stack(window) { SetFade(DarkenTime, 0, Darkness); }

    STaskResult StepCheck(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);

private:
    STaskResult StepDecide(CTaskInfo& task);
    STaskResult StepClose(CTaskInfo& task);
    HRESULT ShowCandidates(CTaskInfo& task);
    /// True when nobody moves any more.
    HRESULT StepBalloons(CTaskInfo& task, bool& isIdle);
    STaskResult GoOn(CTaskInfo& task);
    HRESULT UpdatePanels();
    void HandOver(CTaskInfo& task);

    HRESULT DrawAll();
    HRESULT DrawPanels();
    static HRESULT DrawGuide();

    SWork_BattleInterruptChk& Balloon(std::int32_t side) { return m_balloons.at(static_cast<std::size_t>(side)); }

    std::optional<std::int32_t> m_playerSide = FindPlayerSide(*GetBattleParam());
    std::array<SWork_BattleInterruptChk, BattleSideCount> m_balloons{{{0, m_playerSide == 0}, {1, m_playerSide == 1}}};
    CReactionStack m_stack;
    bool m_isFirstSet = true;
    std::uint32_t m_sound = FirstSound;
    // The skill of the player's character who is asked, and on the other side that of the one to whom he would react.
    std::array<CBattleSkillPanel, BattleSideCount> m_panels;
    std::array<const CBattleChar*, BattleSideCount> m_panelCharacters{};
};

STaskResult CWork_BattleInterruptChkTask::StepCheck(CTaskInfo& task) {
    if (!BattleGatherReactions(TheBattleCtrl(), *GetBattleParam(), m_stack.Current())) {
        return GoOn(task);
    }
    const HRESULT hr = LogHr(ShowCandidates(task));
    task.SetStep(WorkProc<&CWork_BattleInterruptChkTask::StepDecide>);
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

HRESULT CWork_BattleInterruptChkTask::ShowCandidates(CTaskInfo& task) {
    const SReactionSet& set = m_stack.Current();
    for (SWork_BattleInterruptChk& balloon : m_balloons) {
        balloon.DropDeclined();
    }
    for (const SReactionCandidate& candidate : set.candidates) {
        CBattleChar& character = *candidate.character;
        character.RunLabelToEnd(task, *this, u"InterruptBaloon");
        character.pictures.UpdateExtraImage();
        TRY(Balloon(character.place.side).Add(character));
    }
    for (SWork_BattleInterruptChk& balloon : m_balloons) {
        balloon.Start(set.reacted);
    }
    return S_OK;
}

HRESULT CWork_BattleInterruptChkTask::StepBalloons(CTaskInfo& task, bool& isIdle) {
    isIdle = true;
    bool hasNew = false;
    for (SWork_BattleInterruptChk& balloon : m_balloons) {
        TRY(balloon.Step(task, *this));
        isIdle = isIdle && balloon.IsIdle();
        hasNew = balloon.TakeNew() || hasNew;
    }
    if (hasNew) {
        PlaySystemSe(m_sound);
        m_sound = std::min(m_sound + 1, LastSound);
    }
    return S_OK;
}

STaskResult CWork_BattleInterruptChkTask::StepDecide(CTaskInfo& task) {
    fade.StepMs(TheFrameTimer.GetElapsed());
    bool isIdle = false;
    HRESULT hr = LogHr(StepBalloons(task, isIdle));
    hr = Succeeded(hr) ? LogHr(UpdatePanels()) : hr;
    if (Failed(hr)) {
        return TaskFail(hr);
    }
    if (!isIdle) {
        return TaskResult_Yield;
    }
    for (SReactionCandidate& candidate : m_stack.Current().candidates) {
        candidate.isAccepted = Balloon(candidate.character->place.side).HasAccepted(*candidate.character);
    }
    return GoOn(task);
}

/// On to those who could react to a reaction, until there are none.
STaskResult CWork_BattleInterruptChkTask::GoOn(CTaskInfo& task) {
    m_isFirstSet = false;
    if (m_stack.GoOn()) {
        task.SetStep(WorkProc<&CWork_BattleInterruptChkTask::StepCheck>);
        return TaskResult_Yield;
    }
    m_panelCharacters = {};
    SetFade(DarkenTime, fade.Value(), 0);
    for (SWork_BattleInterruptChk& balloon : m_balloons) {
        balloon.Close();
    }
    task.SetStep(WorkProc<&CWork_BattleInterruptChkTask::StepClose>);
    return TaskResult_Yield;
}

STaskResult CWork_BattleInterruptChkTask::StepClose(CTaskInfo& task) {
    const bool isDarker = fade.StepMs(TheFrameTimer.GetElapsed());
    bool isIdle = false;
    if (const HRESULT hr = LogHr(StepBalloons(task, isIdle)); Failed(hr)) {
        return TaskFail(hr);
    }
    if (isDarker || !isIdle) {
        return TaskResult_Yield;
    }
    HandOver(task);
    return BattleTaskEndStep(task);
}

HRESULT CWork_BattleInterruptChkTask::UpdatePanels() {
    if (!m_playerSide) {
        return S_OK;
    }
    const SReactionSet& set = m_stack.Current();
    const std::int32_t own = *m_playerSide;
    std::array<CBattleChar*, BattleSideCount> characters{};
    characters.at(static_cast<std::size_t>(own)) = Balloon(own).GetCurrent();
    characters.at(static_cast<std::size_t>(OtherSide(own))) = set.reacted;
    for (std::size_t i = 0; i < characters.size(); ++i) {
        if (characters.at(i) != m_panelCharacters.at(i)) {
            m_panelCharacters.at(i) = characters.at(i);
            const bool guards = static_cast<std::int32_t>(i) != own && set.kind == ReactionKind::Defence;
            TRY(m_panels.at(i).SetCharacter(characters.at(i), guards ? BattleRow::Item : BattleRow::Skill));
        }
    }
    return S_OK;
}

void CWork_BattleInterruptChkTask::HandOver(CTaskInfo& task) {
    CBattleCtrl& ctrl = TheBattleCtrl();
    m_stack.ForEachAccepted([&](const SReactionSet& set) {
        CBattleChar& character = *set.reacted;
        if (set.target) {
            set.target->reactionKind = set.parentKind == ReactionKind::None ? ReactionKind::Other : set.parentKind;
        }
        character.reactingTo = ctrl.chain.Current();
        character.linked = set.target;
        SBattleEvent event(BattleEvent::Reaction);
        event.character = &character;
        BattleSendEvent(task, event);
    });
    ctrl.ForEachMember([](CBattleChar& member) {
        member.pictures.SurrenderCutins();
        member.pictures.ReleaseExtraImage();
    });
}

// Drawing.

HRESULT CWork_BattleInterruptChkTask::DrawAll() {
    constexpr std::array<POINT, BattleSideCount> markers{{{450, 272}, {222, 272}}};
    const SBattleSprite cover[] = {{0, 0, 800, 600, {0, 0, 800, 600}, 0, static_cast<std::uint8_t>(fade.Value())}};
    TRY(BattleDrawSprites(nullptr, cover));
    for (std::size_t side = 0; m_isFirstSet && side < m_balloons.size(); ++side) {
        if (!m_balloons.at(side).IsEmpty()) {
            TRY(m_balloons.at(side).DrawMarker(markers.at(side).x, markers.at(side).y));
        }
    }
    for (SWork_BattleInterruptChk& balloon : m_balloons) {
        TRY(balloon.Draw());
    }
    if (m_playerSide && Balloon(*m_playerSide).IsAsking()) {
        TRY(DrawBottomPanel());
        BattleSetTextureFilter(false);
        TRY(DrawPanels());
        TRY(DrawGuide());
    }
    return BattleSetMipmapEnable();
}

HRESULT CWork_BattleInterruptChkTask::DrawPanels() {
    constexpr std::array<std::int32_t, BattleSideCount> left{449, 1};
    constexpr std::int32_t top = 445;
    TRY(BattleDrawOne(BattleImage::MenuPanel, BattlePiece(397, 442, SkillDataArt::Column), 255));
    for (std::size_t i = 0; i < m_panels.size(); ++i) {
        if (m_panelCharacters.at(i)) {
            TRY(m_panels.at(i).Draw(static_cast<std::int32_t>(i), left.at(i), top));
        }
    }
    return S_OK;
}

/// Which keys accept and decline.
HRESULT CWork_BattleInterruptChkTask::DrawGuide() {
    using namespace MenuButtonArt;
    constexpr std::int32_t top = 584, middle = 591;
    constexpr std::array<std::int32_t, 3> words{293, 419, 608};
    constexpr std::pair<std::uint64_t, std::int32_t> keys[] = {{Button::Confirm, 515}, {Button::Cancel, 704}};
    TRY(BattleDrawAll(BattleImage::MenuButton, MakeBattleBar(-1, 579, 738, GuideBand), 255));
    for (std::size_t i = 0; i < words.size(); ++i) {
        TRY(BattleDrawOne(BattleImage::MenuButton, BattlePiece(words.at(i), top, MenuButtonArt::GuideWords.at(i)),
                          255));
    }
    for (const auto& [action, x] : keys) {
        const SControlGuideIcon* const icon = ControlGuideFindActionIcon(action);
        if (icon && TheControlGuide.GetTexture()) {
            const RECT source = BattleCell(icon->source.x, icon->source.y, icon->size.cx, icon->size.cy);
            const SBattleSprite key[] = {BattlePiece(x, middle, source)};
            TRY(BattleDrawSpritesCentered(TheControlGuide.GetTexture(), key));
        }
    }
    return S_OK;
}

STaskResult CWork_BattleInterruptChkTask::Draw(CTaskInfo& /*task*/) {
    return BattleDrawElement([this] { return DrawAll(); });
}

bool BattleHasReactionCandidates(ReactionKind window) {
    SReactionSet set{.kind = window};
    return BattleGatherReactions(TheBattleCtrl(), *GetBattleParam(), set);
}

HRESULT TMake_BattleInterruptChkTask(CTaskInfo& parent, ReactionKind window) {
    if (BattleTaskCreate<CWork_BattleInterruptChkTask>(BattleSlot::Interrupt, {}, window)) {
        CTaskInfo* const task = BattleGetTaskSlot(BattleSlot::Interrupt);
        task->SetStep(WorkProc<&CWork_BattleInterruptChkTask::StepCheck>);
        task->SetDrawProc(WorkProc<&CWork_BattleInterruptChkTask::Draw>);
        task->Show();
        TaskAttach(&parent, task);
        TheBattleCtrl().ForEachMember([](CBattleChar& member) { member.pictures.UpdateCutinTextures(); });
    }
    BattleClearMessageWindow();
    return S_OK;
}
