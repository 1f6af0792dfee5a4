#include "BattleMenuCommandSelect.h"

#include <algorithm>
#include <vector>

#include "BattleDrawActPoint.h"
#include "BattleInfoDraw.h"
#include "CharDataAccess.h"
#include "DataChar.h"
#include "StatusMenu.h"
#include "app/InputPlus.h"
#include "battlecommon/BattleCharInfo.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleMenuLayout.h"
#include "battlecommon/BattleObjects.h"
#include "battlecommon/BattleScrollList.h"
#include "battlecommon/BattleSe.h"
#include "battlecommon/BattleSkillData.h"
#include "skillinfo/Explanation.h"

namespace {

/// What a character can be told to do.
enum Order : std::uint8_t { FrontSkill, BackSkill, Guard, Item, Standby, Repeat, Continue, OrderCount };

constexpr std::array<std::u16string_view, OrderCount> OrderHelp{
    u"攻擊技能\n\n　請選擇要使用的攻擊技能。\n\n　技能選擇以及\n　自動變換到下一個角色。\n",
    u"後排技能\n\n　選擇要使用的後排技能。\n\n　技能選擇以及\n　自動變換到下一個角色。\n",
    u"防禦技能\n\n　受到對手攻擊時\n　將自動發動所選擇的防禦技能。\n\n　選擇防禦技能\n　並返回指令輸入選單。\n",
    u"道具\n\n　使用所持有的道具。\n　位於後排的角色\n　才可以自由地使用道具。\n\n　選擇要使用的道具之後\n　自動變換到"
    u"下一個角色。\n",
    u"待機\n\n　不做任何行動進行待機。\n",
    u"實行\n\n　進行與上一個回合相同的行動。\n",
    u"繼續\n\n　繼續發動使用中的持續性技能。\n\n　要解除的時候請使用其他技能、\n　使用任何道具、待機等。\n　之後就會自"
    u"動解除持續狀態。\n"};
constexpr std::array<SBtlButtonWays, OrderCount + 1> OrderWays{
    {{6, 0, 0, 0}, {6, 1, 0, 0}, {0, 2, 1, 1}, {1, 3, 2, 2}, {2, 4, 3, 3}, {3, 5, 4, 4}, {4, 6, 5, 5}, {5, 0, 6, 6}}};

/// The first two stand in one place, and so do the last two: a character has only one of each.
constexpr std::int32_t RowOf(std::int32_t order) {
    return order == FrontSkill ? 0 : order == Continue ? 4 : order - 1;
}

SBtlButtonLooks MakeOrderLooks(std::int32_t order) {
    const auto look = [&](bool isLit) {
        return BattlePiece(243, 450 + 28 * RowOf(order), MenuButtonArt::Order(order, isLit));
    };
    SBattleSprite disabled = look(false);
    disabled.alpha = 128;
    return {look(false), look(true), look(true), disabled};
}

class CWork_BattleMenuCommandSelect : public CWork_Battle {
public:
    CWork_BattleMenuCommandSelect(std::int32_t side, std::int32_t& result) : m_side(side), m_result(result) {
        m_result = 0;
    }

    STaskResult StepOpen(CTaskInfo& task);
    STaskResult StepResume(CTaskInfo& task);
    /// What the player is at.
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

    // What leads from one to the other.
    void SlideTo(State next);
    HRESULT Ask(std::u16string_view text, bool isQuestion, State onYes);
    HRESULT GiveOrder(Order order);
    HRESULT OpenSkills();
    HRESULT OpenSkillList(List kind);
    HRESULT UnlockSkills();
    HRESULT CancelSkill();
    HRESULT DecideSkill();
    HRESULT OpenTargets();
    HRESULT UnlockTargets();
    HRESULT OpenItems();
    HRESULT TakeItem();
    HRESULT StandBy();
    HRESULT GoToNext();
    HRESULT GoBack();
    HRESULT Select(std::int32_t slot);

    HRESULT SetupOrders();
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
    bool InterruptsItself() const { return Current().chosen.specialSkill < 0 && Current().GetCurrentSkill(); }
    /// In its place.
    CCharSkillData* GetChosenSkill() const {
        return Current().IsFront() ? Current().GetSelectedSkill() : Current().GetSelectedSpecialSkill();
    }
    CCharSkillData* GetListed() const {
        return m_list == List::Guards ? Current().GetSelectedItem() : GetChosenSkill();
    }
    std::int32_t GetChosenPlace() const {
        const SBattleChoice& chosen = Current().chosen;
        return m_list == List::Guards ? chosen.item : m_list == List::Skills ? chosen.skill : chosen.specialSkill;
    }
    std::u16string_view FindObstacle(const CCharSkillData& skill) const;
    bool CanUseItem(const CItemInfo& item) const;

    // The one whom the skill will reach, beside the character.
    CBattleChar* FindTarget() const;
    void UpdateTarget();
    void QueueSound(std::uint32_t sound) { m_sounds.push_back(sound); }
    void StepBesides();

    HRESULT DrawCharacters();
    HRESULT DrawOrders();
    HRESULT DrawSkills();
    HRESULT DrawTargets();
    HRESULT DrawBeside(CBattleChar& character, std::int32_t shift, float alpha);

    const std::int32_t m_side;
    std::int32_t& m_result;  // 1: the player went back to the menu
    CTaskInfo* m_task = nullptr;
    State m_state = &CWork_BattleMenuCommandSelect::ChooseOrder;
    State m_next = nullptr;  // after slides and dialogs
    bool m_isQuestion = false;

    std::int32_t m_slot = None;
    std::array<bool, BattleSlotCount> m_standsBy{};
    CBattleCharInfo m_info;
    CBtlButtonSelectList m_orders{OrderCount};
    CBattleTextLabel m_help;
    std::int32_t m_helpOrder = None;

    List m_list = List::Skills;
    std::int32_t m_openingChoice = None;
    std::vector<std::int32_t> m_entryPlaces;  // in the character's slots; -1 for nothing
    CBattleScrollList m_skills{{.rowX = 19, .arrowX = 279, .away = 210}};
    std::vector<CBattleChar*> m_targets;
    CBattleScrollList m_targetList{{.rowX = 352, .arrowX = 620, .away = 321}};

    TaskSlot m_itemMenu;
    SStatusMenuResult m_itemResult;
    CItemInfo* m_item = nullptr;

    CBattleChar* m_target = nullptr;
    CBattleChar* m_oldTarget = nullptr;  // while it slides away
    std::int32_t m_oldTargetShift = 0;
    CFloatTween m_appearing, m_targetComes, m_targetGoes, m_targetFades;
    std::vector<std::uint32_t> m_sounds;  // one a frame, the last one first
};

// The frame of all states.

STaskResult CWork_BattleMenuCommandSelect::StepOpen(CTaskInfo& task) {
    m_task = &task;
    for (std::int32_t i = 0; i < OrderCount; ++i) {
        m_orders.SetLooks(static_cast<std::size_t>(i), MakeOrderLooks(i));
    }
    m_orders.SetWays(OrderWays);
    HRESULT hr = m_info.RefreshLabels();
    hr = Failed(hr) ? hr : m_help.Create(256, {.size = 16, .shadowAlpha = 224});
    hr = Failed(hr) ? hr : GoToNext();
    if (Failed(hr)) {
        return TaskFail(hr);
    }
    task.Show();
    task.SetStep(TaskIdleProc);
    BattleSendEvent(task, SBattleEvent(BattleEvent::CommandOpened));
    return TaskResult_Yield;
}

STaskResult CWork_BattleMenuCommandSelect::StepResume(CTaskInfo& task) {
    StepBesides();
    if (!m_appearing.IsRunning()) {
        task.SetStep(WorkProc<&CWork_BattleMenuCommandSelect::Step>);
    }
    return TaskResult_Yield;
}

STaskResult CWork_BattleMenuCommandSelect::Step(CTaskInfo& /*task*/) {
    const HRESULT hr = (this->*m_state)();
    StepBesides();
    return Failed(hr) ? TaskFail(hr) : TaskResult_Yield;
}

void CWork_BattleMenuCommandSelect::StepBesides() {
    StepAll(m_appearing, m_targetComes);
    if (!StepAll(m_targetGoes, m_targetFades)) {
        m_oldTarget = nullptr;
    }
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
    if (!IsDialogClosed()) {
        return S_OK;
    }
    m_state = &CWork_BattleMenuCommandSelect::ChooseOrder;
    return m_isQuestion && !IsDialogYes() ? S_OK : (this->*m_next)();
}

// From character to character.

/// Who has its order pays for it.
HRESULT CWork_BattleMenuCommandSelect::GoToNext() {
    if (m_slot != None && !m_standsBy.at(static_cast<std::size_t>(m_slot))) {
        CBattleChar& character = Current();
        const CCharSkillData* const skill = character.useItem ? character.GetActionSkill() : GetChosenSkill();
        if (HoldsSkill(skill)) {
            TRY(TheBattleCtrl().ReserveApForSlot(m_side, GetActivePoints(skill->skill.data), m_slot));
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
    BattleRefreshPreviews();
    UpdateTarget();
    return SetupOrders();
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

HRESULT CWork_BattleMenuCommandSelect::SetupOrders() {
    const bool isFront = Current().IsFront(), continues = !isFront && Current().GetCurrentSkill();
    std::int32_t focus = m_orders.GetHovered();  // what one character doesn't have, another has in the same place
    focus = focus == FrontSkill || focus == BackSkill ? (isFront ? FrontSkill : BackSkill)
            : focus == Repeat || focus == Continue    ? (continues ? Continue : Repeat)
                                                      : focus;
    m_orders.ClearStates();
    m_orders.SetHidden(isFront ? BackSkill : FrontSkill, true);
    m_orders.SetHidden(continues ? Repeat : Continue, true);
    m_orders.SetGreyed(Item, isFront);
    const CCharSkillData* const skill = GetChosenSkill();
    if (HoldsSkill(skill) && !FindObstacle(*skill).empty()) {
        m_orders.SetGreyed(continues ? Continue : Repeat, true);
    }
    m_orders.RestoreHovered(focus);
    return ShowSkillTexts(skill);
}

HRESULT CWork_BattleMenuCommandSelect::ChooseOrder() {
    if (TheInput.IsButtonReleased(Button::MouseRight | Button::Cancel)) {
        QueueSound(SystemSe::Cancel);
        return GoBack();
    }
    return m_orders.Update() ? GiveOrder(static_cast<Order>(m_orders.GetDecided())) : S_OK;
}

HRESULT CWork_BattleMenuCommandSelect::GiveOrder(Order order) {
    constexpr std::u16string_view goesOn = u"現在有持續性技能正在使用中。\n進行其他的行動將會解除持續性技能的使用。";
    switch (order) {
        case FrontSkill:
            return OpenSkillList(List::Skills);
        case BackSkill:
            return InterruptsItself() ? Ask(goesOn, false, &CWork_BattleMenuCommandSelect::OpenSkills) : OpenSkills();
        case Guard:
            return OpenSkillList(List::Guards);
        case Item:
            return InterruptsItself() ? Ask(goesOn, false, &CWork_BattleMenuCommandSelect::OpenItems) : OpenItems();
        case Standby:
            return InterruptsItself()
                       ? Ask(u"現在有持續性技能正在使用中。\n選擇待機將會解除持續性技能。\n\n是否進行待機？", true,
                             &CWork_BattleMenuCommandSelect::StandBy)
                       : StandBy();
        default:
            return GoToNext();
    }
}

HRESULT CWork_BattleMenuCommandSelect::StandBy() {
    m_standsBy.at(static_cast<std::size_t>(m_slot)) = true;
    return GoToNext();
}

// Skills.

/// The first thing that is in the way. Nothing for a skill that can be used.
std::u16string_view CWork_BattleMenuCommandSelect::FindObstacle(const CCharSkillData& skill) const {
    const CBattleParam* const param = GetBattleParam();
    const SSkillData& data = skill.skill.data;
    const std::int32_t attack = SkillFlag::Active | SkillFlag::Attack;
    if (TheBattleCtrl().HasFramePartner(m_side) && (data.flags & attack) == attack && !Current().partner) {
        return u"現在無法使用";
    }
    if (!Current().data->IsSkillLevelUsable(&skill)) {
        return u"受到行動限制而無法使用";
    }
    if (TheBattleCtrl().Ap(m_side).GetFree() < GetActivePoints(data)) {
        return u"Active Point 不足";
    }
    if (param && !skill.MeetsRequirements(param->audience.shares)) {
        return u"聽眾值不足";
    }
    if (param && !skill.IsUsableAt(param->approval)) {
        return u"支持率不足";
    }
    return skill.charges > 0 ? u"" : u"已經沒有剩餘的使用次數";
}

HRESULT CWork_BattleMenuCommandSelect::OpenSkills() {
    return OpenSkillList(List::Specials);
}

HRESULT CWork_BattleMenuCommandSelect::OpenSkillList(List kind) {
    CBattleChar& character = Current();
    const CCharSkillData* const goesOn = kind == List::Specials ? character.GetCurrentSkill() : nullptr;
    std::vector<CBattleScrollList::SEntry> entries{
        {goesOn ? std::u16string(SkillDataGetName(goesOn->skill)) : u"無", !goesOn || FindObstacle(*goesOn).empty()}};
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
            entries.push_back({std::u16string(SkillDataGetName(skill->skill)), FindObstacle(*skill).empty()});
            m_entryPlaces.push_back(static_cast<std::int32_t>(place));
        }
    }
    SlideTo(&CWork_BattleMenuCommandSelect::UnlockSkills);
    return m_skills.Open(std::move(entries), m_openingChoice);
}

HRESULT CWork_BattleMenuCommandSelect::UnlockSkills() {
    m_skills.Unlock();
    m_state = &CWork_BattleMenuCommandSelect::ChooseSkill;
    return S_OK;
}

/// Everything shows at once what the skill under the cursor would do.
HRESULT CWork_BattleMenuCommandSelect::ChooseSkill() {
    if (TheInput.IsButtonReleased(Button::MouseRight | Button::Cancel)) {
        return CancelSkill();
    }
    const CBattleScrollList::Change change = m_skills.Update();
    if (change == CBattleScrollList::Change::Decided) {
        return DecideSkill();
    }
    if (change == CBattleScrollList::Change::None) {
        return S_OK;
    }
    const std::int32_t entry = m_skills.GetFocused();
    Current().Set(BattleCharFlag::Previewed, entry >= 0);
    return ChooseEntry(entry);
}

/// Without an entry what was chosen before.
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
        if (character.useItem) {
            character.useItem->AddCount(1);
            character.SetActionRecord(nullptr);
        }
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

/// Only skills that reach one of several ask for it.
HRESULT CWork_BattleMenuCommandSelect::OpenTargets() {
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
    const bool onlyBehind = type == SkillTarget::OwnBack || type == SkillTarget::EnemyBack;
    const bool revives = (skill->skill.data.flags2 & SkillEffect::Revives) != 0;
    const CBattleCtrl& ctrl = TheBattleCtrl();
    std::vector<CBattleScrollList::SEntry> entries;
    m_targets.clear();
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        if ((isOwn && side != m_side) || (isOther && side == m_side)) {
            continue;
        }
        const bool isOne = ctrl.IsOneCharacter(side);
        for (std::int32_t slot = onlyBehind && !isOne ? 1 : 0; slot < (isOne ? 1 : BattleSlotCount); ++slot) {
            CBattleChar* const target = ctrl.GetChar(side, slot);
            if (target && target->data) {
                const bool isReachable =
                    revives ? target->IsDown() : !target->IsDown() && (!ctrl.HasFramePartner(side) || target->partner);
                m_targets.push_back(target);
                entries.push_back({std::u16string(CharDataGetName(*target->data)), isReachable});
            }
        }
    }
    SlideTo(&CWork_BattleMenuCommandSelect::UnlockTargets);
    m_skills.Lock();
    return m_targetList.Open(std::move(entries), 0);
}

HRESULT CWork_BattleMenuCommandSelect::UnlockTargets() {
    m_targetList.Unlock();
    m_state = &CWork_BattleMenuCommandSelect::ChooseTarget;
    return S_OK;
}

HRESULT CWork_BattleMenuCommandSelect::ChooseTarget() {
    if (TheInput.IsButtonReleased(Button::MouseRight | Button::Cancel)) {
        QueueSound(SystemSe::Cancel);
        m_targetList.Close();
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
    constexpr std::uint32_t fromBattle = 1;
    if (TaskIsRootPending()) {
        m_state = &CWork_BattleMenuCommandSelect::OpenItems;  // again in the next frame
        return S_OK;
    }
    SStatusMenuParam param{.result = &m_itemResult, .flags = OnePage | ItemPage | FromStory, .mode = fromBattle};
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
    m_state = &CWork_BattleMenuCommandSelect::ChooseOrder;
    CBattleChar& character = Current();
    if (!m_item) {
        return S_OK;
    }
    if (m_item != character.useItem.get()) {
        m_item->SubCount(1);
        if (character.useItem) {
            character.useItem->AddCount(1);
        }
        character.SetActionRecord(m_item);
    }
    m_standsBy.at(static_cast<std::size_t>(m_slot)) = false;
    TRY(m_info.RefreshLabels(character.place, BattleRow::Skill));
    return GoToNext();
}

/// What others have already taken is no longer in the stock.
bool CWork_BattleMenuCommandSelect::CanUseItem(const CItemInfo& item) const {
    constexpr std::int32_t inBattles = 1;
    const CBattleParam* const param = GetBattleParam();
    if ((item.data.paramC[0] & inBattles) == 0 || !item.skill || !param || m_slot == None) {
        return false;
    }
    const SSkillData& skill = item.skill->data;
    const bool isForbidden = param->restrictFlaggedSkills && (skill.flags & SkillFlag::Restricted) != 0;
    const bool isThere = item.count > 0 || &item == Current().useItem.get();
    return !isForbidden && isThere && TheBattleCtrl().Ap(m_side).GetFree() >= GetActivePoints(skill);
}

int CWork_BattleMenuCommandSelect::OnMessage(CTaskInfo& /*task*/, int message, std::intptr_t param) {
    auto* const event = message == TaskMsg_ChildEvent ? TaskMsgRecord<STaskEvent>(param) : nullptr;
    if (!event || event->sender != m_itemMenu || !m_itemMenu) {
        return 0;
    }
    auto& notify = static_cast<SStatusMenuNotify&>(*event);
    if (notify.item && notify.code == SStatusMenuNotify::CanUseItem) {
        notify.isUsable = CanUseItem(*notify.item);
        notify.isUsedByOpener = true;
    } else if (notify.item && notify.code == SStatusMenuNotify::UseItem) {
        m_item = GetItemInfoCtrl().FindOwn(*notify.item);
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
    TRY(ShowText(BattleSlot::Info, isThere ? FindObstacle(*skill) : u"", {400, 415}));
    return ShowText(BattleSlot::SelectInfo, explanation ? explanation->summary.View() : u"", {543, 368});
}

CBattleChar* CWork_BattleMenuCommandSelect::FindTarget() const {
    const CCharSkillData* const skill = GetChosenSkill();
    if (!HoldsSkill(skill)) {
        return nullptr;
    }
    SBattlePlace place;
    switch (GetTargetType(skill->skill.data)) {
        case SkillTarget::Self:
        case SkillTarget::OwnBack:
        case SkillTarget::Own:
            place = {m_side, Current().target.slot};
            break;
        case SkillTarget::EnemyFront:
            place = {OtherSide(m_side), 0};
            break;
        case SkillTarget::EnemyBack:
        case SkillTarget::Enemy:
            place = {OtherSide(m_side), Current().target.slot};
            break;
        case SkillTarget::OwnFront:
            place = {m_side, 0};
            break;
        default:
            return nullptr;
    }
    const CBattleCtrl& ctrl = TheBattleCtrl();
    if (ctrl.HasFramePartner(place.side)) {
        const CBattleSides::Places& places = ctrl.GetPlaces(place.side);
        const auto linked = std::ranges::find_if(places, [](const CBattleChar* each) { return each && each->partner; });
        return linked == places.end() ? nullptr : *linked;
    }
    CBattleChar* const target = place.IsSingle() ? ctrl.GetChar(place) : nullptr;
    return target && target->data ? target : nullptr;
}

/// The old one sinks away while the new one comes from above.
void CWork_BattleMenuCommandSelect::UpdateTarget() {
    CBattleChar* const target = FindTarget();
    if (target == m_target) {
        return;
    }
    const float shown = m_targetComes.Value();
    m_oldTarget = m_target;
    m_oldTargetShift = static_cast<std::int32_t>(8 * shown) - 8;
    m_targetGoes.Set(0.25f, 0, 1, TweenMode::Decelerating);
    m_targetFades.Set(0.25f, 1 - shown, 1, TweenMode::Decelerating);
    m_targetComes.Set(0.2f, 0, 1, TweenMode::Decelerating);
    m_target = target;
    if (target) {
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
        TRY(DrawOrders());
        TRY(BattleDrawCharStates(Current().data));
        TRY(m_skills.IsOpen() ? DrawSkills() : S_OK);
        return m_targetList.IsOpen() ? DrawTargets() : S_OK;
    });
}

HRESULT CWork_BattleMenuCommandSelect::DrawBeside(CBattleChar& character, std::int32_t shift, float alpha) {
    using namespace BattleMenuLayout;
    const std::int32_t other = OtherSide(m_side);
    POINT header = HeaderOf(other, 0, false), body = PanelOf(other, 0, false);
    header.y += shift;
    body.y += shift;
    return m_info.DrawCharacter(character, character.place, header, body, ToAlpha(alpha));
}

HRESULT CWork_BattleMenuCommandSelect::DrawCharacters() {
    using namespace BattleMenuLayout;
    const float away = m_side == 0 ? 400.0f : -400.0f;
    const auto shift = static_cast<std::int32_t>(away - away * m_appearing.Value());
    POINT header = HeaderOf(m_side, 0, false), body = PanelOf(m_side, 0, false);
    header.x += shift;
    body.x += shift;
    TRY(m_info.DrawCharacter(Current(), Current().place, header, body, 255));
    if (m_oldTarget) {
        TRY(DrawBeside(*m_oldTarget, m_oldTargetShift + static_cast<std::int32_t>(15 * m_targetGoes.Value()),
                       1 - m_targetFades.Value()));
    }
    const std::int32_t focused = m_targetList.IsOpen() ? m_targetList.GetFocused() : None;
    CBattleChar* const target = focused >= 0 ? m_targets.at(static_cast<std::size_t>(focused)) : m_target;
    const float comes = m_targetComes.Value();
    return target ? DrawBeside(*target, static_cast<std::int32_t>(8 * comes) - 8, comes) : S_OK;
}

HRESULT CWork_BattleMenuCommandSelect::DrawOrders() {
    const CVTexture* const image = BattleGetImage(BattleImage::MenuButton);
    if (!image) {
        return S_OK;
    }
    TRY(DrawBottomPanel());
    const std::int32_t face = CharDataGetFaceId(*Current().data) - 1;
    if (face >= 0 && face < BattleCommandFaceCount) {
        TRY(BattleDrawOne(BattleImage::CmdFace, BattlePiece(0, 442, BattleCommandFace(face)), 255));
    }
    for (const std::int32_t x : {153, 233, 427}) {
        TRY(BattleDrawOne(BattleImage::MenuButton, BattlePiece(x, 442, MenuButtonArt::Separator), 255));
    }
    const std::int32_t order = m_orders.GetHovered();
    if (order >= 0) {
        TheBattleQuad.SetAdditiveBlend();
        const HRESULT hr = BattleDrawOne(BattleImage::MenuButton,
                                         BattlePiece(238, 448 + 28 * RowOf(order), MenuButtonArt::Highlight), 255);
        TheBattleQuad.SetAlphaBlend();
        TRY(hr);
    }
    TRY(m_orders.DrawAll(image));
    if (order < 0) {
        return S_OK;
    }
    if (std::exchange(m_helpOrder, order) != order) {
        TRY(m_help.SetText(OrderHelp.at(static_cast<std::size_t>(order))));
    }
    return m_help.Draw(438, 450);
}

HRESULT CWork_BattleMenuCommandSelect::DrawSkills() {
    const auto shift = static_cast<std::int32_t>(m_skills.GetShift());
    TRY(DrawBottomPanel(0, shift));
    const CCharSkillData* const skill = GetListed();
    if (const std::int32_t row = m_skills.GetFocusedRow(); row >= 0) {
        constexpr std::uint32_t nothing = 0xFF50566C;
        const std::int32_t top = CBattleScrollList::RowTop(row);
        const std::uint32_t color = m_skills.GetFocused() == 0 || !HoldsSkill(skill) ? nothing : GetSkillColor(skill);
        TheBattleQuad.SetAdditiveBlend();
        const HRESULT hr = BattleDrawGradient({13, top, 287, top + 22}, {color | 0xFF000000}, {color & 0xFFFFFF});
        TheBattleQuad.SetAlphaBlend();
        TRY(hr);
    }
    TRY(m_skills.DrawArrows(BattleGetImage(BattleImage::MenuButton)));
    TRY(m_skills.DrawTexts(shift));
    TRY(BattleDrawSkillDataFrame(shift));
    return HoldsSkill(skill) ? BattleDrawSkillData(*Current().data, skill->skill.data, shift) : S_OK;
}

/// The panel unrolls to the right, and its names with it.
HRESULT CWork_BattleMenuCommandSelect::DrawTargets() {
    constexpr std::int32_t left = 321, full = 321, leastForTexts = 31;
    const std::int32_t width = full - static_cast<std::int32_t>(m_targetList.GetShift());
    const SBattleSprite ground{left, 435, width, 166, {32, 224, 64, 390}};
    TRY(BattleDrawOne(BattleImage::MenuButton, ground, 255));
    TRY(BattleDrawOne(BattleImage::MenuButton, BattlePiece(left + width - 1, 442, MenuButtonArt::Separator), 255));
    if (const std::int32_t row = m_targetList.GetFocusedRow(); row >= 0) {
        const SBattleSprite light{346, CBattleScrollList::RowTop(row), 274, 25, MenuButtonArt::Highlight};
        TheBattleQuad.SetAdditiveBlend();
        const HRESULT hr = BattleDrawOne(BattleImage::MenuButton, light, 255);
        TheBattleQuad.SetAlphaBlend();
        TRY(hr);
    }
    if (width == full) {
        TRY(m_targetList.DrawArrows(BattleGetImage(BattleImage::MenuButton)));
    }
    if (width < leastForTexts) {
        return S_OK;
    }
    IDirect3DDevice9* const device = TheGraphics.GetDevice();
    TRY(LogHr(device->SetViewport({left, 0, static_cast<std::uint32_t>(width), 600, 0, 1})));
    const HRESULT hr = m_targetList.DrawTexts(0);
    TheGraphics.SetFullViewport();
    return hr;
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
    if (!task) {
        return LogFail(E_INVALIDARG);
    }
    task->SetStep(end ? BattleTaskEndStep : WorkProc<&CWork_BattleMenuCommandSelect::StepResume>);
    return S_OK;
}

bool TCtrlChild_BattleMenuCommandSelect_IsClosed(CTaskInfo* task) {
    return !TaskIsActive(task);
}
