#include "BattleMenuCommandSelect.h"

#include <algorithm>
#include <vector>

#include "BattleDrawActPoint.h"
#include "BattleInfoDraw.h"
#include "BattlePartyEso.h"
#include "CharDataAccess.h"
#include "DataChar.h"
#include "StatusMenu.h"
#include "app/InputPlus.h"
#include "app/OwnPress.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleListPanels.h"
#include "battlecommon/BattleMenuLayout.h"
#include "battlecommon/BattleObjects.h"
#include "battlecommon/BattleObstacle.h"
#include "battlecommon/BattleOrders.h"
#include "battlecommon/BattleSe.h"
#include "battlecommon/BattleSkillData.h"
#include "battlecommon/BattleTargetView.h"
#include "skillinfo/Explanation.h"

namespace {

class CWork_BattleMenuCommandSelect : public CWork_Battle {
public:
    CWork_BattleMenuCommandSelect(std::int32_t side, std::int32_t& result) : m_side(side), m_result(result) {
        m_result = 0;
    }

    STaskResult StepOpen(CTaskInfo& task);
    /// The battle's script has run: it may have changed the line-up and what was chosen.
    HRESULT Begin();
    STaskResult StepResume(CTaskInfo& task);
    /// Runs the state that the player is in.
    STaskResult Step(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);
    /// The status menu asks about items.
    int OnMessage(CTaskInfo& task, int message, std::intptr_t param);

private:
    using State = HRESULT (CWork_BattleMenuCommandSelect::*)();
    enum class List : std::uint8_t { Skills, Guards, Specials };
    static constexpr std::int32_t None = -1;

    // States. Each leads to the next one.
    HRESULT ChooseOrder();
    HRESULT WaitForSlides();
    HRESULT ChooseSkill();
    HRESULT ChooseTarget();
    HRESULT WaitForDialog();
    HRESULT Finish();

    // What happens between them.
    void SlideTo(State next);
    HRESULT Ask(std::u16string_view text, bool isQuestion, State onYes);
    HRESULT GiveOrder(BattleOrder order);
    HRESULT OpenSkills();
    HRESULT OpenSkillList(List kind);
    HRESULT UnlockSkills();
    HRESULT CancelSkill();
    HRESULT DecideSkill();
    HRESULT OpenTargets(bool repeats = false);
    void AddTargets(std::int32_t side, const CCharSkillData& skill, std::vector<CBattleScrollList::SEntry>& entries);
    HRESULT UnlockTargets();
    HRESULT OpenItems();
    HRESULT TakeItem();
    HRESULT BackToOrders();
    HRESULT ShowItem();
    void PutItemBack();
    HRESULT StandBy();
    HRESULT GoToNext();
    HRESULT GoBack();
    HRESULT Select(std::int32_t slot);

    HRESULT ShowOrders();
    HRESULT SetupOrders();
    HRESULT ChooseFocused();
    HRESULT ChooseEntry(std::int32_t entry);
    HRESULT ShowChoice();
    HRESULT ShowText(BattleSlot slot, std::u16string_view text, POINT place);
    HRESULT ShowSkillTexts(const CCharSkillData* skill);

    CBattleChar* Get(std::int32_t slot) const { return TheBattleCtrl().GetChar(m_side, slot); }
    CBattleChar& Current() const { return *Get(m_slot); }
    bool CanCommand(std::int32_t slot) const {
        const CBattleChar* const character = Get(slot);
        return character && !character->IsDown();
    }
    bool InterruptsItself() const { return Current().chosen.specialSkill < 0 && Current().GetContinuedSkill(); }
    /// What its panel shows as its skill: that may be an item of the bag, which it uses instead.
    CCharSkillData* GetChosenSkill() const { return BattleGetShownSkill(Current(), BattleRow::Skill); }
    CCharSkillData* GetListed() const {
        return m_list == List::Guards ? Current().GetSelectedItem() : GetChosenSkill();
    }
    std::int32_t GetChosenPlace() const {
        const SBattleChoice& chosen = Current().chosen;
        return m_list == List::Guards ? chosen.item : m_list == List::Skills ? chosen.skill : chosen.specialSkill;
    }
    bool IsUsable(const CCharSkillData& skill) const { return BattleFindObstacle(Current(), skill).empty(); }

    void UpdateTarget();
    void QueueSound(std::uint32_t sound) { m_sounds.push_back(sound); }
    void StepAlways();

    HRESULT DrawCharacters();

    const std::int32_t m_side;
    std::int32_t& m_result;  // 1: the player went back to the menu
    CTaskInfo* m_task = nullptr;
    State m_state = &CWork_BattleMenuCommandSelect::ChooseOrder;
    State m_next = nullptr;  // after slides and dialogs
    bool m_isQuestion = false;
    COwnPress m_back{Button::MouseRight | Button::Cancel};

    std::int32_t m_slot = None;
    std::array<bool, BattleSlotCount> m_standsBy{};
    CBattleCharInfo m_info;
    CBattleOrders m_orders;

    List m_list = List::Skills;
    std::int32_t m_openingChoice = None;
    std::vector<std::int32_t> m_entryPlaces;  // in the character's slots; -1 for nothing
    CBattleScrollList m_skills{{.rowX = 19, .arrowX = 279, .away = 210}};
    std::vector<CBattleChar*> m_targets;
    std::int32_t m_firstTarget = 0;  // the first that can be chosen
    CBattleScrollList m_targetList{{.rowX = 352, .arrowX = 620, .away = 321}};

    TaskSlot m_itemMenu;
    SStatusMenuResult m_itemResult;
    CItemInfo* m_item = nullptr;

    CFloatTween m_appearing;
    CBattleTargetView m_targetView;
    std::vector<std::uint32_t> m_sounds;  // one a frame, the last one first
};

// The frame of all states.

STaskResult CWork_BattleMenuCommandSelect::StepOpen(CTaskInfo& task) {
    m_task = &task;
    HRESULT hr = m_info.RefreshLabels();
    hr = Failed(hr) ? hr : m_orders.Create();
    hr = Failed(hr) ? hr : GoToNext();
    if (Failed(hr)) {
        return TaskFail(hr);
    }
    task.Show();
    task.SetStep(TaskIdleProc);
    BattleSendEvent(task, SBattleEvent(BattleEvent::CommandOpened));
    return TaskResult_Yield;
}

HRESULT CWork_BattleMenuCommandSelect::Begin() {
    TRY(m_info.RefreshLabels());
    TCtrlChild_BattlePartyESO_Refresh();
    return ShowOrders();
}

STaskResult CWork_BattleMenuCommandSelect::StepResume(CTaskInfo& task) {
    StepAlways();
    if (!m_appearing.IsRunning()) {
        task.SetStep(WorkProc<&CWork_BattleMenuCommandSelect::Step>);
    }
    return TaskResult_Yield;
}

STaskResult CWork_BattleMenuCommandSelect::Step(CTaskInfo& /*task*/) {
    const HRESULT hr = (this->*m_state)();
    StepAlways();
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

void CWork_BattleMenuCommandSelect::StepAlways() {
    m_back.Watch();
    StepAll(m_appearing);
    m_targetView.Step();
    if (!m_sounds.empty()) {
        PlaySystemSe(m_sounds.back());
        m_sounds.pop_back();
    }
}

void CWork_BattleMenuCommandSelect::SlideTo(State next) {
    m_next = next;
    m_state = &CWork_BattleMenuCommandSelect::WaitForSlides;
}

HRESULT CWork_BattleMenuCommandSelect::WaitForSlides() {
    const bool listSlides = m_skills.Slide(), targetsSlide = m_targetList.Slide();
    return listSlides || targetsSlide ? S_OK : (this->*(m_state = m_next))();
}

HRESULT CWork_BattleMenuCommandSelect::Ask(std::u16string_view text, bool isQuestion, State onYes) {
    m_next = onYes;
    m_isQuestion = isQuestion;
    m_state = &CWork_BattleMenuCommandSelect::WaitForDialog;
    return OpenDialog(*m_task, text, isQuestion);
}

HRESULT CWork_BattleMenuCommandSelect::WaitForDialog() {
    m_back.Forget();
    if (!IsDialogClosed()) {
        return S_OK;
    }
    m_state = &CWork_BattleMenuCommandSelect::ChooseOrder;
    return m_isQuestion && !IsDialogYes() ? S_OK : (this->*m_next)();
}

// From character to character.

/// Reserves what the order costs, and goes on to the next one who can be commanded.
HRESULT CWork_BattleMenuCommandSelect::GoToNext() {
    if (m_slot != None && !m_standsBy.at(static_cast<std::size_t>(m_slot))) {
        CBattleChar& character = Current();
        const CCharSkillData* const skill = GetChosenSkill();
        if (HoldsSkill(skill)) {
            TRY(TheBattleCtrl().ReserveApForSlot(m_side, skill->skill.data.activePoints, m_slot));
            MayFail(TCtrlChild_BattleActPoint_Reserve(m_side, character));
        }
    }
    m_skills.Close();
    m_targetList.Close();
    std::int32_t next = m_slot + 1;
    while (next < BattleSlotCount && !CanCommand(next)) {
        ++next;
    }
    const bool isLast = next == BattleSlotCount;
    SlideTo(isLast ? &CWork_BattleMenuCommandSelect::Finish : &CWork_BattleMenuCommandSelect::ChooseOrder);
    return isLast ? S_OK : Select(next);
}

HRESULT CWork_BattleMenuCommandSelect::GoBack() {
    for (std::int32_t slot = m_slot - 1; slot >= 0; --slot) {
        m_standsBy.at(static_cast<std::size_t>(slot)) = false;
        if (!CanCommand(slot)) {
            continue;
        }
        MayFail(TCtrlChild_BattleActPoint_Play(m_side, *Get(slot), false));
        TheBattleCtrl().Ap(m_side).Cancel(Get(slot));
        m_state = &CWork_BattleMenuCommandSelect::ChooseOrder;
        return Select(slot);
    }
    m_result = 1;
    return Finish();
}

HRESULT CWork_BattleMenuCommandSelect::Select(std::int32_t slot) {
    m_slot = slot;
    m_appearing.Set(0.4f, 0, 1, TweenMode::Decelerating);
    QueueSound(BattleSe::CharacterChanged);
    return ShowOrders();
}

HRESULT CWork_BattleMenuCommandSelect::Finish() {
    m_task->Hide();
    TCtrlChild_BattleInfo_Close(BattleSlot::Info, true);
    TCtrlChild_BattleInfo_Close(BattleSlot::SelectInfo, true);
    if (m_result != 0) {
        m_task->SetStep(BattleTaskEndStep);
        return S_OK;
    }
    for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
        if (CBattleChar* const character = Get(slot)) {
            character->Set(BattleCharFlag::NoAction, m_standsBy.at(static_cast<std::size_t>(slot)));
        }
    }
    m_task->SetStep(TaskIdleProc);
    BattleSendEvent(*m_task, SBattleEvent(BattleEvent::CommandClosed));
    return S_OK;
}

// Orders.

HRESULT CWork_BattleMenuCommandSelect::ShowOrders() {
    BattleRefreshPreviews();
    UpdateTarget();
    return SetupOrders();
}

HRESULT CWork_BattleMenuCommandSelect::SetupOrders() {
    const CCharSkillData* const skill = GetChosenSkill();
    m_orders.Setup(Current(), !HoldsSkill(skill) || IsUsable(*skill));
    return ShowSkillTexts(skill);
}

HRESULT CWork_BattleMenuCommandSelect::ChooseOrder() {
    if (m_back.IsOver()) {
        QueueSound(SystemSe::Cancel);
        return GoBack();
    }
    return m_orders.Update() ? GiveOrder(m_orders.GetDecided()) : S_OK;
}

HRESULT CWork_BattleMenuCommandSelect::GiveOrder(BattleOrder order) {
    constexpr std::u16string_view goesOn = u"現在有持續性技能正在使用中。\n進行其他的行動將會解除持續性技能的使用。";
    switch (order) {
        case BattleOrder::FrontSkill:
            return OpenSkillList(List::Skills);
        case BattleOrder::BackSkill:
            return InterruptsItself() ? Ask(goesOn, false, &CWork_BattleMenuCommandSelect::OpenSkills) : OpenSkills();
        case BattleOrder::Guard:
            return OpenSkillList(List::Guards);
        case BattleOrder::Item:
            return InterruptsItself() ? Ask(goesOn, false, &CWork_BattleMenuCommandSelect::OpenItems) : OpenItems();
        case BattleOrder::Standby:
            return InterruptsItself()
                       ? Ask(u"現在有持續性技能正在使用中。\n選擇待機將會解除持續性技能。\n\n是否進行待機？", true,
                             &CWork_BattleMenuCommandSelect::StandBy)
                       : StandBy();
        default:
            return OpenTargets(true);
    }
}

HRESULT CWork_BattleMenuCommandSelect::StandBy() {
    m_standsBy.at(static_cast<std::size_t>(m_slot)) = true;
    return GoToNext();
}

// Skills.

HRESULT CWork_BattleMenuCommandSelect::OpenSkills() {
    return OpenSkillList(List::Specials);
}

HRESULT CWork_BattleMenuCommandSelect::OpenSkillList(List kind) {
    CBattleChar& character = Current();
    const CCharSkillData* const goesOn = kind == List::Specials ? character.GetContinuedSkill() : nullptr;
    std::vector<CBattleScrollList::SEntry> entries{
        {goesOn ? std::u16string(SkillDataGetName(goesOn->skill)) : u"無", !goesOn || IsUsable(*goesOn)}};
    m_list = kind;
    m_openingChoice = GetChosenPlace();
    m_entryPlaces = {None};
    const std::size_t count = kind == List::Guards   ? CCharInfo::BattleItemCount
                              : kind == List::Skills ? CCharInfo::SkillCount
                                                     : CCharInfo::SpecialSkillCount;
    for (std::size_t place = 0; place < count; ++place) {
        const CCharSkillData* const skill = kind == List::Guards   ? character.data->GetBattleItemSlot(place)
                                            : kind == List::Skills ? character.data->GetSkillSlot(place)
                                                                   : character.data->GetSpecialSkillSlot(place);
        if (HoldsSkill(skill)) {
            entries.push_back({std::u16string(SkillDataGetName(skill->skill)), IsUsable(*skill)});
            m_entryPlaces.push_back(static_cast<std::int32_t>(place));
        }
    }
    SlideTo(&CWork_BattleMenuCommandSelect::UnlockSkills);
    const auto chosen = std::ranges::find(m_entryPlaces, m_openingChoice);
    return m_skills.Open(std::move(entries), static_cast<std::int32_t>(chosen - m_entryPlaces.begin()) - 1);
}

HRESULT CWork_BattleMenuCommandSelect::UnlockSkills() {
    const auto chosen = std::ranges::find(m_entryPlaces, GetChosenPlace());
    m_skills.Unlock(static_cast<std::int32_t>(chosen - m_entryPlaces.begin()));
    m_state = &CWork_BattleMenuCommandSelect::ChooseSkill;
    return ChooseFocused();
}

HRESULT CWork_BattleMenuCommandSelect::ChooseSkill() {
    if (m_back.IsOver()) {
        return CancelSkill();
    }
    const CBattleScrollList::Change change = m_skills.Update();
    if (change == CBattleScrollList::Change::Decided) {
        return DecideSkill();
    }
    return change == CBattleScrollList::Change::None ? S_OK : ChooseFocused();
}

/// All panels show at once what the skill under the cursor would do, even when an item was chosen before.
HRESULT CWork_BattleMenuCommandSelect::ChooseFocused() {
    const std::int32_t entry = m_skills.GetFocused();
    Current().Set(BattleCharFlag::Previewed, entry >= 0 && m_list != List::Guards);
    return ChooseEntry(entry);
}

/// Without an entry the choice is again what it was before the list opened.
HRESULT CWork_BattleMenuCommandSelect::ChooseEntry(std::int32_t entry) {
    const std::int32_t place = entry < 0 ? m_openingChoice : m_entryPlaces.at(static_cast<std::size_t>(entry));
    CBattleChar& character = Current();
    switch (m_list) {
        case List::Skills:
            character.SelectSkill(place);
            break;
        case List::Guards:
            character.SelectItem(place);
            break;
        case List::Specials:
            character.SelectSpecialSkill(place);
            break;
    }
    return ShowChoice();
}

HRESULT CWork_BattleMenuCommandSelect::ShowChoice() {
    TRY(m_info.RefreshLabels(Current().place, m_list == List::Guards ? BattleRow::Item : BattleRow::Skill));
    BattleRefreshPreviews();
    UpdateTarget();
    return ShowSkillTexts(GetListed());
}

HRESULT CWork_BattleMenuCommandSelect::CancelSkill() {
    QueueSound(SystemSe::Cancel);
    Current().Set(BattleCharFlag::Previewed, false);
    TRY(ChooseEntry(None));
    m_skills.Close();
    SlideTo(&CWork_BattleMenuCommandSelect::ChooseOrder);
    return SetupOrders();
}

HRESULT CWork_BattleMenuCommandSelect::DecideSkill() {
    CBattleChar& character = Current();
    const std::int32_t entry = m_skills.GetDecided();
    character.Set(BattleCharFlag::Previewed, false);
    if (m_list != List::Guards) {
        PutItemBack();
        m_standsBy.at(static_cast<std::size_t>(m_slot)) = false;
    }
    TRY(ChooseEntry(entry));
    if (m_list != List::Guards) {
        return OpenTargets();
    }
    m_skills.Close();
    SlideTo(&CWork_BattleMenuCommandSelect::ChooseOrder);
    return SetupOrders();
}

// Targets.

/// Asks for a target when the skill reaches one of several. An order that is repeated keeps its target while that can
/// be reached.
HRESULT CWork_BattleMenuCommandSelect::OpenTargets(bool repeats) {
    const CCharSkillData* const skill = GetChosenSkill();
    if (!HoldsSkill(skill)) {
        return GoToNext();
    }
    const SkillTarget type = GetTargetType(skill->skill.data);
    const bool isOwn = type == SkillTarget::OwnBack || type == SkillTarget::Own;
    const bool isOther = type == SkillTarget::EnemyBack || type == SkillTarget::Enemy;
    if (!isOwn && !isOther && type != SkillTarget::Chosen) {
        Current().SetTargetFromSkill(skill);
        return GoToNext();
    }
    m_targets.clear();
    std::vector<CBattleScrollList::SEntry> entries;
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        if (type == SkillTarget::Chosen || isOwn == (side == m_side)) {
            AddTargets(side, *skill, entries);
        }
    }
    const auto chosen = std::ranges::find(m_targets, Current().target, &CBattleChar::place);
    if (repeats && chosen != m_targets.end() &&
        entries.at(static_cast<std::size_t>(chosen - m_targets.begin())).isUsable) {
        return GoToNext();
    }
    const auto reachable = std::ranges::find(entries, true, &CBattleScrollList::SEntry::isUsable);
    m_firstTarget = reachable == entries.end() ? 0 : static_cast<std::int32_t>(reachable - entries.begin());
    SlideTo(&CWork_BattleMenuCommandSelect::UnlockTargets);
    m_skills.Lock();
    return m_targetList.Open(std::move(entries), m_firstTarget);
}

/// Also those whom it can't reach now.
void CWork_BattleMenuCommandSelect::AddTargets(std::int32_t side, const CCharSkillData& skill,
                                               std::vector<CBattleScrollList::SEntry>& entries) {
    const CBattleCtrl& ctrl = TheBattleCtrl();
    const SkillTarget type = GetTargetType(skill.skill.data);
    const bool onlyBehind = type == SkillTarget::OwnBack || type == SkillTarget::EnemyBack;
    const bool isOne = ctrl.IsOneCharacter(side);
    for (std::int32_t slot = onlyBehind && !isOne ? 1 : 0; slot < (isOne ? 1 : BattleSlotCount); ++slot) {
        CBattleChar* const target = ctrl.GetChar(side, slot);
        if (target && target->data) {
            const bool isReachable = Revives(&skill)
                                         ? target->IsDown()
                                         : !target->IsDown() && (!ctrl.HasFramePartner(side) || target->partner);
            m_targets.push_back(target);
            entries.push_back({std::u16string(CharDataGetName(*target->data)), isReachable});
        }
    }
}

HRESULT CWork_BattleMenuCommandSelect::UnlockTargets() {
    m_targetList.Unlock(m_firstTarget);
    m_state = &CWork_BattleMenuCommandSelect::ChooseTarget;
    return S_OK;
}

HRESULT CWork_BattleMenuCommandSelect::ChooseTarget() {
    if (m_back.IsOver()) {
        QueueSound(SystemSe::Cancel);
        m_targetList.Close();
        if (!m_skills.IsOpen()) {
            return BackToOrders();
        }
        SlideTo(&CWork_BattleMenuCommandSelect::UnlockSkills);
        return S_OK;
    }
    if (m_targetList.Update() != CBattleScrollList::Change::Decided) {
        return S_OK;
    }
    Current().target = m_targets.at(static_cast<std::size_t>(m_targetList.GetDecided()))->place;
    return GoToNext();
}

// Items.

HRESULT CWork_BattleMenuCommandSelect::OpenItems() {
    using namespace StatusMenuFlag;
    if (TaskIsRootPending()) {
        m_state = &CWork_BattleMenuCommandSelect::OpenItems;  // again in the next frame
        return S_OK;
    }
    SStatusMenuParam param{
        .result = &m_itemResult, .flags = OnePage | ItemPage | MayHandleItems, .mode = UsePlace::Battle};
    std::size_t count = 0;
    for (const CBattleChar* const character : TheBattleCtrl().GetPlaces(m_side)) {
        if (character) {
            param.members.at(count++) = character->data;
        }
    }
    m_item = nullptr;
    m_itemResult = {};
    TheFrameTimer.Skip();
    LogHr(OpenStatusMenu(&m_itemMenu, m_task, param));
    m_state = &CWork_BattleMenuCommandSelect::TakeItem;
    return S_OK;
}

/// The menu holds the game: when this runs again, it has closed.
HRESULT CWork_BattleMenuCommandSelect::TakeItem() {
    m_back.Forget();
    m_state = &CWork_BattleMenuCommandSelect::ChooseOrder;
    CBattleChar& character = Current();
    if (!m_item) {
        return S_OK;
    }
    if (m_item != character.useItem.get()) {
        m_item->SubCount(1);
        PutItemBack();
        character.SetActionRecord(m_item);
    }
    m_standsBy.at(static_cast<std::size_t>(m_slot)) = false;
    TRY(ShowItem());
    return OpenTargets();
}

void CWork_BattleMenuCommandSelect::PutItemBack() {
    if (Current().useItem) {
        Current().useItem->PutBack();
        Current().SetActionRecord(nullptr);
    }
}

/// The player has backed out without a target: the item returns to the bag.
HRESULT CWork_BattleMenuCommandSelect::BackToOrders() {
    PutItemBack();
    SlideTo(&CWork_BattleMenuCommandSelect::ChooseOrder);
    return ShowItem();
}

/// Shows the chosen item, or that there is none any more.
HRESULT CWork_BattleMenuCommandSelect::ShowItem() {
    TRY(m_info.RefreshLabels(Current().place, BattleRow::Skill));
    return ShowOrders();
}

int CWork_BattleMenuCommandSelect::OnMessage(CTaskInfo& /*task*/, int message, std::intptr_t param) {
    auto* const event = message == TaskMsg_ChildEvent ? TaskMsgRecord<STaskEvent>(param) : nullptr;
    if (!event || event->sender != m_itemMenu || !m_itemMenu) {
        return 0;
    }
    auto& notify = static_cast<SStatusMenuNotify&>(*event);
    if (notify.item && notify.code == SStatusMenuNotify::CanUseItem) {
        notify.isUsable = m_slot != None && BattleCanUseItem(Current(), *notify.item);
        notify.isUsedByOpener = true;
    } else if (notify.item && notify.code == SStatusMenuNotify::UseItem) {
        m_item = notify.item;
    }
    return 0;
}

// What is told about the choice.

HRESULT CWork_BattleMenuCommandSelect::ShowText(BattleSlot slot, std::u16string_view text, POINT place) {
    if (text.empty()) {
        TCtrlChild_BattleInfo_Close(slot, true);
        return S_OK;
    }
    CTaskInfo* const battle = BattleGetTaskSlot(BattleSlot::Battle);
    return TMake_BattleInfoDraw(battle ? *battle : *m_task, slot, {.text = text, .centerX = place.x, .top = place.y});
}

HRESULT CWork_BattleMenuCommandSelect::ShowSkillTexts(const CCharSkillData* skill) {
    const bool isThere = HoldsSkill(skill);
    const SSkillExplanation* const explanation = isThere ? skill->skill.explanation : nullptr;
    TRY(ShowText(BattleSlot::Info, isThere ? BattleFindObstacle(Current(), *skill) : u"", {543, 386}));
    return ShowText(BattleSlot::SelectInfo, explanation ? explanation->summary.View() : u"", {543, 410});
}

void CWork_BattleMenuCommandSelect::UpdateTarget() {
    if (m_targetView.Update(Current(), GetChosenSkill())) {
        QueueSound(BattleSe::CharacterChanged);
    }
}

// Drawing.

STaskResult CWork_BattleMenuCommandSelect::Draw(CTaskInfo& /*task*/) {
    return BattleDrawElement([this]() -> HRESULT {
        if (m_slot == None) {
            return S_OK;
        }
        TRY(DrawCharacters());
        TRY(m_orders.Draw(Current(), m_skills.IsOpen() || !m_targetList.IsOpen()));
        TRY(BattleDrawCharStates(Current().data));
        TRY(m_skills.IsOpen() ? BattleDrawSkillList(m_skills, Current(), GetListed()) : S_OK);
        return m_targetList.IsOpen() ? BattleDrawTargetList(m_targetList) : S_OK;
    });
}

HRESULT CWork_BattleMenuCommandSelect::DrawCharacters() {
    using namespace BattleMenuLayout;
    const float away = m_side == 0 ? 400.0f : -400.0f;
    const auto shift = static_cast<std::int32_t>(away - away * m_appearing.Value());
    POINT header = HeaderOf(m_side, 0, false), body = PanelOf(m_side, 0, false);
    header.x += shift;
    body.x += shift;
    TRY(m_info.DrawCharacter(Current(), Current().place, header, body, 255));
    const std::int32_t focused = m_targetList.IsOpen() ? m_targetList.GetFocused() : None;
    CBattleChar* const target = focused >= 0 ? m_targets.at(static_cast<std::size_t>(focused)) : nullptr;
    return m_targetView.Draw(m_info, m_side, target);
}

}  // namespace

HRESULT TMake_BattleMenuCommandSelect(CTaskInfo& parent, TaskSlot& slot, std::int32_t side, std::int32_t& result) {
    if (slot) {
        return S_OK;
    }
    constexpr std::uint32_t movePriority = 5047, drawPriority = 5057;
    CTaskInfo* const task = TaskCreate(&slot);
    TaskAttachWork<CWork_BattleMenuCommandSelect>(task, BattleTaskReleaseProc, side, result);
    task->Set(TaskFlag::QuitSuspended);
    task->SetMessageHandler(WorkProc<&CWork_BattleMenuCommandSelect::OnMessage>);
    task->SetDeviceLostCallback(WorkProc<&CWork_Battle::OnDeviceLost>);
    task->SetDeviceResetCallback(WorkProc<&CWork_Battle::OnDeviceRestored>);
    task->SetMovePriority(movePriority);
    task->SetDrawPriority(drawPriority);
    task->SetStep(WorkProc<&CWork_BattleMenuCommandSelect::StepOpen>);
    task->SetDrawProc(WorkProc<&CWork_BattleMenuCommandSelect::Draw>);
    return TaskAttach(&parent, task) ? S_OK : LogFail(E_FAIL);
}

HRESULT TCtrlChild_BattleMenuCommandSelect_NextProcess(CTaskInfo* task, bool end) {
    CWork_BattleMenuCommandSelect* work = nullptr;
    TRY(LogHr(GetWork(task, work)));
    TRY(end ? S_OK : work->Begin());
    task->SetStep(end ? BattleTaskEndStep : WorkProc<&CWork_BattleMenuCommandSelect::StepResume>);
    return S_OK;
}

bool TCtrlChild_BattleMenuCommandSelect_IsClosed(CTaskInfo* task) {
    return !TaskIsActive(task);
}
