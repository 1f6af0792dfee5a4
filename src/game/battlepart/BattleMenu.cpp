#include "BattleMenu.h"

#include <utility>

#include "BattleMenuCommandSelect.h"
#include "BattlePartyEso.h"
#include "BattlePlaneFilter.h"
#include "CharDataAccess.h"
#include "StatusMenu.h"
#include "app/InputPlus.h"
#include "app/OwnPress.h"
#include "battlecommon/BattleCharInfo.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleMenuLayout.h"
#include "battlecommon/BattleObjects.h"
#include "battlecommon/BattleSe.h"
#include "battlecommon/BattleTextLabel.h"
#include "text/Format.h"

namespace {

using namespace BattleMenuLayout;

constexpr std::uint32_t FadeTime = 500;

enum Command : std::uint8_t { Start, Tab1, Tab0, GiveUp, OldLineUp };

SBattlePlace PlaceOf(std::int32_t position) {
    return {SideOf(position), SlotOf(position)};
}
CBattleChar* GetCharAt(std::int32_t position) {
    CBattleChar* const character = TheBattleCtrl().GetChar(PlaceOf(position));
    return character && character->data ? character : nullptr;
}
bool IsSingle(std::int32_t side) {
    const CBattleParam* const param = GetBattleParam();
    return param && param->GetSideSingleFlag(side);
}
bool CanMove(const CBattleChar& character) {
    return !character.IsDown() && (character.data->status.effectFlags & SkillState::BindsOpponent) == 0;
}

SBtlButtonLooks MakeCommandLooks(std::size_t command) {
    const MenuButtonArt::SLooks& art = MenuButtonArt::Commands[command];
    const auto look = [&](const RECT& source) { return BattlePiece(CommandX[command], CommandY, source); };
    return {look(art.normal), look(art.hover), look(art.pressed), look(art.disabled)};
}

class CWork_BattleMenuTask : public CWork_Battle {
public:
    // The steps. After a question its answer decides which one follows.
    STaskResult StepOpen(CTaskInfo& task);
    STaskResult StepOpened(CTaskInfo& task) { return Tell(task, BattleEvent::MenuOpened); }
    STaskResult StepSelect(CTaskInfo& task);
    STaskResult StepWaitAnswer(CTaskInfo& task);
    STaskResult StepPay(CTaskInfo& task);
    STaskResult StepCommands(CTaskInfo& task);
    STaskResult StepWaitCommands(CTaskInfo& task);
    STaskResult StepReopen(CTaskInfo& task);
    STaskResult StepGiveUp(CTaskInfo& task);
    STaskResult StepAfterStatus(CTaskInfo& task);
    STaskResult StepSwap(CTaskInfo& task);
    STaskResult StepForget(CTaskInfo& task);
    STaskResult StepFinish(CTaskInfo& task) { return Tell(task, BattleEvent::MenuClosed); }
    STaskResult StepClose(CTaskInfo& task);

    /// The battle's script has run: it may have changed the line-up and what was chosen.
    HRESULT Begin();
    STaskResult Draw(CTaskInfo& task);
    /// Passes the events of the choice of commands on to the battle.
    int OnMessage(CTaskInfo& task, int message, std::intptr_t param);

    TaskSlot commandSelect;

private:
    static constexpr std::int32_t None = -1;

    static STaskResult Tell(CTaskInfo& task, BattleEvent event, std::int32_t value = 0);
    static STaskResult GoTo(CTaskInfo& task, TaskProc step) {
        task.SetStep(step);
        return TaskResult_Yield;
    }
    static STaskResult BackToSelect(CTaskInfo& task) { return GoTo(task, WorkProc<&CWork_BattleMenuTask::StepSelect>); }
    STaskResult Ask(CTaskInfo& task, std::u16string_view text, TaskProc onYes, TaskProc onNo,
                    const DialogLabels& labels = YesOrNo);

    // What a decision leads to.
    STaskResult StartCommands(CTaskInfo& task);
    STaskResult RunCommand(CTaskInfo& task, Command command);
    STaskResult AskToSwap(CTaskInfo& task);
    STaskResult OpenStatus(CTaskInfo& task);

    HRESULT Setup();
    HRESULT Refresh();
    void SetView(std::int32_t view, bool keepFocus);
    void SetupPosition(std::int32_t position);
    void ForgetPositions();
    void FocusStart();
    bool UpdateKeepingFocus();
    bool UpdateSelection(bool isSecondPass = false);
    bool PickPosition(std::int32_t position);
    bool IsLineUpChanged() const;
    bool EndsContinuedSkill() const;

    /// View 0 shows skills, view 1 guards (BattleRow::Item). For the front of side 1 it is the other way round, so that
    /// the attack of one side stands beside the guard of the other.
    BattleRow GetRow(std::int32_t side, std::int32_t slot) const {
        const bool showsItems = side == 1 && slot == 0 ? m_view == 0 : m_view == 1;
        return IsSingle(side) && slot > 0 ? BattleRow::Skill : showsItems ? BattleRow::Item : BattleRow::Skill;
    }

    HRESULT DrawSide(std::int32_t side);
    HRESULT DrawCovers(std::int32_t side) const;
    HRESULT DrawHighlight(std::int32_t position) const;
    HRESULT DrawCommands();

    CBattleCharInfo m_info;
    CBattleTextLabel m_swapHint;
    CBtlButtonSelectList m_commands{CommandCount};
    CBtlButtonSelectList m_positions{PositionCount};
    PositionWays m_positionWays{};
    std::int32_t m_side = 0;  // the player's
    std::array<CBattleSides::Places, BattleSideCount> m_lineUp{};
    std::int32_t m_view = 0;
    std::int32_t m_first = None, m_second = None;  // positions: the picked one, and the one with the focus
    bool m_isSwapping = false;
    COwnPress m_rightClick{Button::MouseRight};
    bool m_commandsHaveFocus = false, m_positionsHaveFocus = false;
    std::int32_t m_commandResult = 0;
    SStatusMenuResult m_statusResult;
    TaskProc m_onYes = nullptr, m_onNo = nullptr;
};

STaskResult CWork_BattleMenuTask::Tell(CTaskInfo& task, BattleEvent event, std::int32_t value) {
    task.SetStep(TaskIdleProc);
    SBattleEvent message(event);
    message.value = value;
    BattleSendEvent(task, message);
    return TaskResult_Yield;
}

STaskResult CWork_BattleMenuTask::Ask(CTaskInfo& task, std::u16string_view text, TaskProc onYes, TaskProc onNo,
                                      const DialogLabels& labels) {
    if (const HRESULT hr = OpenDialog(task, text, true, labels); Failed(hr)) {
        return TaskFail(hr);
    }
    m_onYes = onYes;
    m_onNo = onNo;
    return GoTo(task, WorkProc<&CWork_BattleMenuTask::StepWaitAnswer>);
}

STaskResult CWork_BattleMenuTask::StepWaitAnswer(CTaskInfo& task) {
    return IsDialogClosed() ? GoTo(task, IsDialogYes() ? m_onYes : m_onNo) : TaskResult_Yield;
}

// Opening and closing.

HRESULT CWork_BattleMenuTask::Setup() {
    for (std::size_t i = 0; i < CommandCount; ++i) {
        m_commands.SetLooks(i, MakeCommandLooks(i));
    }
    m_commands.SetWays(CommandWays);
    if (const CBattleParam* const param = GetBattleParam()) {
        m_side = param->sides[0].aiScript == 0 ? 0 : param->sides[1].aiScript == 0 ? 1 : m_side;
    }
    TRY(m_info.RefreshLabels());
    TRY(m_swapHint.Create(256, {}));
    TRY(m_swapHint.SetText(u"選擇要交換位置的角色。"));
    SetView(0, false);
    FocusStart();
    BattleRefreshPreviews();
    return S_OK;
}

STaskResult CWork_BattleMenuTask::StepOpen(CTaskInfo& task) {
    if (const HRESULT hr = Setup(); Failed(hr)) {
        return TaskFail(hr);
    }
    task.Show();
    MayFail(TCtrlChild_BattlePlaneFilter_Fade(BattleSlot::PlaneFront, FadeTime, PlaneState::Clear));
    task.SetStep(BattleWaitFadeStep, WorkProc<&CWork_BattleMenuTask::StepOpened>);
    return TaskResult_Yield;
}

STaskResult CWork_BattleMenuTask::StepClose(CTaskInfo& task) {
    MayFail(TCtrlChild_BattlePlaneFilter_Fade(BattleSlot::PlaneFront, FadeTime, PlaneState::Covered));
    task.SetStep(BattleWaitFadeStep, BattleTaskEndStep);
    return TaskResult_Yield;
}

// The choice.

STaskResult CWork_BattleMenuTask::StepSelect(CTaskInfo& task) {
    m_rightClick.Watch();
    if (m_rightClick.IsOver() || TheInput.IsButtonPushed(Button::Cancel)) {
        PlaySystemSe(SystemSe::Cancel);
        ForgetPositions();
        FocusStart();
    }
    if (!UpdateKeepingFocus()) {
        return TaskResult_Yield;
    }
    m_rightClick.Forget();
    if (const std::int32_t command = m_commands.GetDecided(); command >= 0) {
        return RunCommand(task, static_cast<Command>(command));
    }
    return m_isSwapping ? AskToSwap(task) : OpenStatus(task);
}

/// With the mouse on nothing, commands and positions keep the focus that they had.
bool CWork_BattleMenuTask::UpdateKeepingFocus() {
    const std::int32_t command = m_commands.GetHovered(), position = m_positions.GetHovered();
    if (TheInput.GetIdleTime() == 0) {
        m_positionsHaveFocus = false;  // the mouse may have gone to a command
    }
    const bool isDecided = UpdateSelection();
    if (m_commands.GetHovered() >= 0) {
        m_positions.SetHovered(None);
    } else if (m_positions.GetHovered() < 0) {
        m_commands.RestoreHovered(command);
        m_positions.RestoreHovered(position);
    }
    m_second = m_positions.GetHovered();
    m_positionsHaveFocus = m_second >= 0;
    return isDecided;
}

/// The keys go from the commands to the positions and back. A key that leads out of the positions belongs to the
/// commands.
bool CWork_BattleMenuTask::UpdateSelection(bool isSecondPass) {
    bool isDecided = false;
    m_commandsHaveFocus = false;
    if (!m_positionsHaveFocus) {
        isDecided = m_commands.Update();
        m_commandsHaveFocus = !m_commands.FollowsMouse() && m_commands.GetKeyButton() >= 0;
    }
    if (isSecondPass || isDecided || m_commandsHaveFocus || m_commands.GetHovered() >= 0) {
        return isDecided;
    }
    isDecided = m_positions.Update();
    m_second = m_positions.GetHovered();
    m_positionsHaveFocus = m_second >= 0;
    if (m_second >= 0) {
        return isDecided && PickPosition(m_second);
    }
    return m_positions.HasMoved() && UpdateSelection(true);
}

/// The first name bar that is picked waits for a second one, with which it changes places.
bool CWork_BattleMenuTask::PickPosition(std::int32_t position) {
    const CBattleChar* const character = GetCharAt(position);
    if (!character) {
        return false;
    }
    if (m_first != None) {
        m_isSwapping = position != m_first;
        return true;
    }
    m_first = position;
    const std::int32_t side = SideOf(position);
    if (IsPanel(position) || TheBattleCtrl().IsOneCharacter(side) || !CanMove(*character) || side != m_side) {
        return true;
    }
    SetView(side == 0 ? m_view : 1 - m_view, true);
    return false;
}

STaskResult CWork_BattleMenuTask::RunCommand(CTaskInfo& task, Command command) {
    switch (command) {
        case Start:
            return StartCommands(task);
        case Tab0:
        case Tab1:
            SetView(1 - m_view, true);
            return TaskResult_Yield;
        case GiveUp: {
            constexpr DialogLabels labels{u"放棄", u"取消"};
            return Ask(task, u"是否要放棄這場戰鬥？\n請選擇。", WorkProc<&CWork_BattleMenuTask::StepGiveUp>,
                       WorkProc<&CWork_BattleMenuTask::StepSelect>, labels);
        }
        case OldLineUp:
            for (std::int32_t side = 0; side < BattleSideCount; ++side) {
                TheBattleCtrl().SetPlaces(side, m_lineUp.at(static_cast<std::size_t>(side)));
            }
            return StepForget(task);
    }
    return TaskResult_Yield;
}

STaskResult CWork_BattleMenuTask::StepGiveUp(CTaskInfo& task) {
    TheBattleCtrl().Set(BattleFlag::GiveUp);
    return StepFinish(task);
}

/// After a change of the line-up: everything anew, and nothing is picked.
HRESULT CWork_BattleMenuTask::Refresh() {
    TRY(m_info.RefreshLabels());
    BattleRefreshPreviews();
    TCtrlChild_BattlePartyESO_Refresh();
    ForgetPositions();
    return S_OK;
}

HRESULT CWork_BattleMenuTask::Begin() {
    m_lineUp = {TheBattleCtrl().GetPlaces(0), TheBattleCtrl().GetPlaces(1)};
    return Refresh();
}

STaskResult CWork_BattleMenuTask::StepForget(CTaskInfo& task) {
    const HRESULT hr = Refresh();
    return Failed(hr) ? TaskFail(hr) : BackToSelect(task);
}

/// Enter goes on from there.
void CWork_BattleMenuTask::FocusStart() {
    m_positions.SetHovered(None);
    m_positionsHaveFocus = false;
    m_commands.SetHovered(Start);
}

void CWork_BattleMenuTask::ForgetPositions() {
    m_first = m_second = None;
    m_isSwapping = false;
    SetView(m_view, true);
}

// Buttons and positions.

void CWork_BattleMenuTask::SetView(std::int32_t view, bool keepFocus) {
    std::int32_t command = keepFocus ? m_commands.GetHovered() : None;
    const std::int32_t position = keepFocus ? m_positions.GetHovered() : None;
    m_view = view;
    const Command usedTab = view == 0 ? Tab0 : Tab1, otherTab = view == 0 ? Tab1 : Tab0;
    for (std::size_t i = 0; i < CommandCount; ++i) {
        m_commands.SetDisabled(i, i == usedTab);
    }
    m_commands.RestoreHovered(command == usedTab ? std::int32_t{otherTab} : command);
    for (std::size_t i = 0; i < CommandCount && m_first != None; ++i) {
        m_commands.SetHidden(i, true);
    }
    for (std::int32_t i = 0; i < PositionCount; ++i) {
        SetupPosition(i);
    }
    m_positionWays = MakePositionWays(IsSingle(0), IsSingle(1));
    m_positions.SetWays(m_positionWays);
    m_positions.RestoreHovered(position);
}

void CWork_BattleMenuTask::SetupPosition(std::int32_t position) {
    const auto button = static_cast<std::size_t>(position);
    const std::int32_t side = SideOf(position), slot = SlotOf(position);
    CBattleChar* const character = GetCharAt(position);
    const bool isPanel = IsPanel(position), isSingle = IsSingle(side);
    m_positions.SetLooks(button, SBtlButtonLooks::Area(AreaOf(position, isSingle)));
    if (isSingle && !isPanel && slot > 0) {
        m_positions.SetHidden(button, true);
        return;
    }
    bool isOut = !character || CharDataIsHpHidden(*character->data);
    if (!isOut && isPanel) {
        isOut = !BattleGetShownSkill(*character, GetRow(side, slot)) && !character->useItem;
    }
    if (!isOut && m_first != None) {
        isOut = side != SideOf(m_first) || isPanel || (!isSingle && !CanMove(*character));
    }
    m_positions.SetDisabled(button, isOut);
}

// The choice of commands, and what a change of the line-up costs before it.

bool CWork_BattleMenuTask::IsLineUpChanged() const {
    const CBattleParam* const param = GetBattleParam();
    return param && param->turnCount > 0 &&
           m_lineUp.at(static_cast<std::size_t>(m_side)) != TheBattleCtrl().GetPlaces(m_side);
}

STaskResult CWork_BattleMenuTask::StartCommands(CTaskInfo& task) {
    if (!IsLineUpChanged()) {
        return StepCommands(task);
    }
    const std::int32_t cost = TheBattleCtrl().rowChangeCost.at(static_cast<std::size_t>(m_side));
    return Ask(task, Format(u"變更隊列需要 Active Point [%d]。\n決定支付 Active Point 來進行隊列變更？", cost),
               WorkProc<&CWork_BattleMenuTask::StepPay>, WorkProc<&CWork_BattleMenuTask::StepSelect>);
}

STaskResult CWork_BattleMenuTask::StepPay(CTaskInfo& task) {
    CBattleCtrl& ctrl = TheBattleCtrl();
    MayFail(ctrl.Ap(m_side).Reserve(ctrl.rowChangeCost.at(static_cast<std::size_t>(m_side)), nullptr));
    return StepCommands(task);
}

STaskResult CWork_BattleMenuTask::StepCommands(CTaskInfo& task) {
    task.Hide();
    m_info.ReleaseLabels();
    Tell(task, BattleEvent::ActPointLayout, 1);
    if (const HRESULT hr = TMake_BattleMenuCommandSelect(task, commandSelect, m_side, m_commandResult); Failed(hr)) {
        return TaskFail(hr);
    }
    return GoTo(task, WorkProc<&CWork_BattleMenuTask::StepWaitCommands>);
}

STaskResult CWork_BattleMenuTask::StepWaitCommands(CTaskInfo& task) {
    if (!TCtrlChild_BattleMenuCommandSelect_IsClosed(commandSelect)) {
        return TaskResult_Yield;
    }
    return m_commandResult != 0 ? StepReopen(task) : StepFinish(task);
}

STaskResult CWork_BattleMenuTask::StepReopen(CTaskInfo& task) {
    Tell(task, BattleEvent::ActPointLayout, 0);
    TheBattleCtrl().Ap(m_side).Cancel(nullptr);
    if (const HRESULT hr = Setup(); Failed(hr)) {
        return TaskFail(hr);
    }
    task.Show();
    return BackToSelect(task);
}

int CWork_BattleMenuTask::OnMessage(CTaskInfo& task, int message, std::intptr_t param) {
    if (message != TaskMsg_ChildEvent) {
        return 0;
    }
    const auto* const event = TaskMsgRecord<const STaskEvent>(param);
    const bool isForBattle =
        event->sender == commandSelect && (event->code == static_cast<std::int32_t>(BattleEvent::CommandOpened) ||
                                           event->code == static_cast<std::int32_t>(BattleEvent::CommandClosed));
    return isForBattle ? BattleSendEvent(task, SBattleEvent(static_cast<BattleEvent>(event->code))) : 0;
}

// The status menu.

STaskResult CWork_BattleMenuTask::OpenStatus(CTaskInfo& task) {
    using namespace StatusMenuFlag;
    if (TaskIsRootPending()) {
        return GoTo(task, WorkProc<&CWork_BattleMenuTask::OpenStatus>);  // again in the next frame
    }
    const std::int32_t side = SideOf(m_first), slot = SlotOf(m_first);
    SStatusMenuParam param{.result = &m_statusResult,
                           .flags = MayLoad | OnePage | ViewOnly | (IsPanel(m_first) ? SkillPage : StatusPage),
                           .mode = UsePlace::Battle};
    const std::int32_t count = TheBattleCtrl().IsOneCharacter(side) ? 1 : BattleSlotCount;
    for (std::int32_t i = 0; i < count; ++i) {
        const std::int32_t from = count == 1 ? 0 : (slot + i) % BattleSlotCount;
        const CBattleChar* const character = TheBattleCtrl().GetChar(side, from);
        param.members.at(static_cast<std::size_t>(i)) = character ? character->data : nullptr;
    }
    TheFrameTimer.Skip();
    m_statusResult = {};
    LogHr(OpenStatusMenu(nullptr, &task, param));
    return GoTo(task, WorkProc<&CWork_BattleMenuTask::StepAfterStatus>);
}

STaskResult CWork_BattleMenuTask::StepAfterStatus(CTaskInfo& task) {
    ForgetPositions();
    TheFrameTimer.Skip();
    const bool leavesGame =
        m_statusResult.code == SStatusMenuResult::LoadSlot || m_statusResult.code == SStatusMenuResult::ReturnToTitle;
    if (!leavesGame) {
        return BackToSelect(task);
    }
    MayFail(TCtrlChild_BattlePlaneFilter_Fade(BattleSlot::PlaneFront, FadeTime, PlaneState::Clear));
    task.SetStep(BattleWaitFadeStep, WorkProc<&CWork_BattleMenuTask::StepSelect>);
    return TaskResult_Yield;
}

// Changes of the line-up.

/// Whoever comes to the front can't go on with a continuing skill.
bool CWork_BattleMenuTask::EndsContinuedSkill() const {
    const bool isFirstBehind = SlotOf(m_first) != 0, isSecondBehind = SlotOf(m_second) != 0;
    CBattleChar* const character = isFirstBehind && isSecondBehind ? nullptr
                                   : isFirstBehind                 ? GetCharAt(m_first)
                                                                   : GetCharAt(m_second);
    return character && character->chosen.specialSkill < 0 && character->GetContinuedSkill();
}

STaskResult CWork_BattleMenuTask::AskToSwap(CTaskInfo& task) {
    if (!EndsContinuedSkill()) {
        return StepSwap(task);
    }
    return Ask(
        task, u"使用持續性技能的角色將會被移出前排，\n如果進行其他任何行動就會中斷持續技能。\n\n是否要進行位置的變換？",
        WorkProc<&CWork_BattleMenuTask::StepSwap>, WorkProc<&CWork_BattleMenuTask::StepForget>);
}

STaskResult CWork_BattleMenuTask::StepSwap(CTaskInfo& task) {
    const std::int32_t side = SideOf(m_first);
    MayFail(TheBattleCtrl().SwapSlots(side, SlotOf(m_first), SlotOf(m_second)));
    if (const HRESULT hr = TheBattleCtrl().LinkPartner(side, false); Failed(hr)) {
        return TaskFail(hr);
    }
    return StepForget(task);
}

// Drawing.

STaskResult CWork_BattleMenuTask::Draw(CTaskInfo& /*task*/) {
    return BattleDrawElement([this]() -> HRESULT {
        TRY(DrawSide(0));
        TRY(DrawSide(1));
        return DrawCommands();
    });
}

HRESULT CWork_BattleMenuTask::DrawSide(std::int32_t side) {
    const CBattleParam* const param = GetBattleParam();
    const bool isSingle = IsSingle(side), hasMarker = param && param->GetSideControlWord(side);
    for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
        CBattleChar* const character = TheBattleCtrl().GetChar(side, slot);
        if (!character) {
            continue;  // nobody can go there
        }
        const BattleRow row = GetRow(side, slot);
        if (!isSingle || slot == 0) {
            const POINT header = HeaderOf(side, slot, isSingle);
            TRY(m_info.DrawHeader(character,
                                  {.place = {side, slot}, .row = row, .isSingle = isSingle, .hasMarker = hasMarker},
                                  header.x, header.y));
        }
        const POINT panel = PanelOf(side, slot, isSingle);
        TRY(m_info.DrawPanel(character, {.place = {side, slot}, .row = row}, panel.x, panel.y));
    }
    TRY(DrawCovers(side));
    for (const std::int32_t position : {m_second, m_first}) {
        TRY(position != None && SideOf(position) == side ? DrawHighlight(position) : S_OK);
    }
    return S_OK;
}

/// Darkens the skills that can't be used.
HRESULT CWork_BattleMenuTask::DrawCovers(std::int32_t side) const {
    for (std::int32_t position = PositionCount / 2; position < PositionCount; ++position) {
        if (SideOf(position) != side) {
            continue;
        }
        CBattleChar* const character = GetCharAt(position);
        const bool hasSkill = character && BattleGetShownSkill(*character, GetRow(side, SlotOf(position)));
        if (hasSkill &&
            (character->IsDown() || m_positions.Has(static_cast<std::size_t>(position), CBtlButtonSelect::Disabled))) {
            const POINT panel = PanelOf(side, SlotOf(position), IsSingle(side));
            TRY(CBattleCharInfo::DrawShade(BattleRow::Skill, panel.x, panel.y, 255));
        }
    }
    return S_OK;
}

HRESULT CWork_BattleMenuTask::DrawHighlight(std::int32_t position) const {
    const SBattleSprite area = AreaOf(position, IsSingle(SideOf(position)));
    TheBattleQuad.SetAdditiveBlend();
    const HRESULT hr = BattleFillArea({area.x, area.y, area.x + area.width, area.y + area.height}, {0x40FFFFFF});
    TheBattleQuad.SetAlphaBlend();
    return hr;
}

HRESULT CWork_BattleMenuTask::DrawCommands() {
    const CVTexture* const image = BattleGetImage(BattleImage::MenuButton);
    if (!image) {
        return S_OK;
    }
    TRY(BattleDrawSprites(image, MenuButtonArt::Bar));
    TRY(m_commands.DrawAll(image));
    if (m_first != None) {
        constexpr std::int32_t middle = 400, top = 567;
        return m_swapHint.Draw(middle - m_swapHint.GetExtent().cx / 2, top);
    }
    // On the tabs: whose attacks are shown, and whose guards.
    for (std::size_t tab = 0; tab < TabIcons.size(); ++tab) {
        const RECT& icon = BattleSideIcons[m_view == 0 ? tab : 1 - tab];
        TRY(BattleDrawOne(BattleImage::Icon, BattlePiece(TabIcons[tab].x - 1, TabIcons[tab].y - 1, icon), 255));
    }
    return S_OK;
}

HRESULT FindMenu(CTaskInfo*& task, CWork_BattleMenuTask*& work) {
    task = BattleGetTaskSlot(BattleSlot::Menu);
    return LogHr(GetWork(task, work));
}

}  // namespace

HRESULT TMake_BattleMenuTask(CTaskInfo& parent) {
    constexpr BattleSlot slot = BattleSlot::Menu;
    if (BattleTaskCreate<CWork_BattleMenuTask>(slot)) {
        BattleGetTaskSlot(slot)->SetMessageHandler(WorkProc<&CWork_BattleMenuTask::OnMessage>);
        BattleTaskStart<&CWork_BattleMenuTask::StepOpen, &CWork_BattleMenuTask::Draw>(parent, slot);
    }
    return S_OK;
}

HRESULT TCtrlChild_BattleMenu_NextProcess(bool close) {
    CTaskInfo* task = nullptr;
    CWork_BattleMenuTask* work = nullptr;
    TRY(FindMenu(task, work));
    TRY(close ? S_OK : work->Begin());
    task->SetStep(close ? WorkProc<&CWork_BattleMenuTask::StepClose> : WorkProc<&CWork_BattleMenuTask::StepSelect>);
    return S_OK;
}

HRESULT TCtrlChild_BattleMenu_CommandNextProcess(bool close) {
    CTaskInfo* task = nullptr;
    CWork_BattleMenuTask* work = nullptr;
    TRY(FindMenu(task, work));
    return TCtrlChild_BattleMenuCommandSelect_NextProcess(work->commandSelect, close);
}

void TCtrlChild_BattleMenu_End() {
    CTaskInfo* const task = BattleGetTaskSlot(BattleSlot::Menu);
    if (auto* const work = FindWork<CWork_BattleMenuTask>(task)) {
        BattleTaskEnd(work->commandSelect);
        BattleTaskEnd(task);
    }
}

bool TCtrlChild_BattleMenu_IsClosed() {
    return !TaskIsActive(BattleGetTaskSlot(BattleSlot::Menu));
}
