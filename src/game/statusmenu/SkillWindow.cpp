#include "SkillWindow.h"

#include <algorithm>

#include "AbilityWindow.h"
#include "CharDataAccess.h"
#include "DataChar.h"
#include "InventoryRules.h"
#include "SkillDetailsDialog.h"
#include "SlotRules.h"
#include "StatusMenuArt.h"
#include "charinfo/CharInfo.h"
#include "savecontrol/LocalSave.h"
#include "skillinfo/Explanation.h"
#include "soundcontrol/StaticSe.h"
#include "text/Format.h"

namespace {

constexpr std::size_t FirstGuard = CCharInfo::SkillCount, FirstOfBackRow = FirstGuard + CCharInfo::BattleItemCount;

}  // namespace

CSkillWindow::CSkillWindow(SStatusMenuContext& menu)
    : CSlotPage(menu, static_cast<std::int32_t>(CCharInfo::SlotCount)) {}
CSkillWindow::~CSkillWindow() = default;

bool CSkillWindow::MayChange() const {
    return !IsViewOnly() && (m_menu.flags & StatusMenuFlag::MayChangeSkills) != 0;
}
bool CSkillWindow::MayDiscard() const {
    return MayChange() || (m_menu.flags & StatusMenuFlag::Overflow) != 0;
}
bool CSkillWindow::IsOverfull() const {
    return (m_menu.flags & StatusMenuFlag::Overflow) != 0 && GetSkillStoreFreeSlots(GetSkillInfoCtrl(), true) < 0;
}

HRESULT CSkillWindow::Open(std::size_t member) {
    TRY(CSlotPage::Open(member));
    if ((m_menu.flags & StatusMenuFlag::Overflow) != 0) {
        Focus({Side::Store, 0});
    }
    return S_OK;
}

void CSkillWindow::Close() {
    if (m_studied) {
        m_abilities->Close();
    }
    CSlotPage::Close();
    ClearSkillNewFlags(GetSkillInfoCtrl().RandomSkills(), CSkillInfo::New);
}

std::size_t CSkillWindow::FillStore() {
    // New ones first, then those that this character may have.
    using Order = std::tuple<bool, bool, std::int32_t, std::int32_t>;
    std::vector<std::pair<Order, CSkillInfo*>> rows;
    for (CSkillInfo* const skill : IsViewOnly() ? std::vector<CSkillInfo*>() : ListStoredSkills()) {
        rows.push_back(
            {{!IsNew(*skill), !CanCarrySkill(GetCharacter(), *skill), skill->data.owner, skill->sourceId}, skill});
    }
    std::ranges::stable_sort(rows, {}, &std::pair<Order, CSkillInfo*>::first);
    m_stock.clear();
    std::ranges::transform(rows, std::back_inserter(m_stock), &std::pair<Order, CSkillInfo*>::second);
    return m_stock.size() + GetFirstSkillRow();
}

bool CSkillWindow::MayPutIn(const CSkillInfo& skill) const {
    return MayChange() && CanCarrySkill(GetCharacter(), skill) && FitsSkillPlace(skill, GetPlace());
}

std::size_t CSkillWindow::FindFitting() const {
    const auto found = std::ranges::find_if(m_stock, [this](const CSkillInfo* skill) { return MayPutIn(*skill); });
    return found == m_stock.end() ? 0 : static_cast<std::size_t>(found - m_stock.begin()) + GetFirstSkillRow();
}

const CSkillInfo* CSkillWindow::GetSkill(SRow row) const {
    if (row.side == Side::Places) {
        const CCharSkillData* const slot = GetSkillPlace(GetCharacter(), row.row);
        return slot && !slot->IsEmpty() ? &slot->skill : nullptr;
    }
    return row.row < GetFirstSkillRow() ? nullptr : m_stock[row.row - GetFirstSkillRow()];
}

bool CSkillWindow::IsNew(const CSkillInfo& skill) const {
    return (skill.flags & CSkillInfo::New) != 0 ||
           std::ranges::find(m_menu.newSkills, &skill) != m_menu.newSkills.end();
}

std::u16string CSkillWindow::GetName(SRow row) const {
    if (const CSkillInfo* const skill = GetSkill(row)) {
        return std::u16string(skill->GetShownName());
    }
    if (row.side == Side::Store) {
        return u"取下";
    }
    return row.row < FirstGuard ? u"－" : row.row < FirstOfBackRow ? u"－　防禦" : u"－　後排";
}

COLORREF CSkillWindow::GetColor(SRow row) const {
    constexpr COLORREF Foreign = COLORREF::Rgb(0x90, 0x90, 0xA0);
    if (row.side == Side::Places) {
        return row.row == GetPlace() && MayChange() ? SmRowColor::Lit : White;
    }
    const CSkillInfo* const skill = GetSkill(row);
    return !skill || CanCarrySkill(GetCharacter(), *skill) ? White : Foreign;
}

/// Three digits of charges.
std::int32_t CSkillWindow::GetRoomBehindName(SRow row) const {
    return row.side == Side::Places && GetSkill(row) ? 44 : 0;
}

std::u16string CSkillWindow::GetExplanation(SRow row) const {
    const CSkillInfo* const skill = GetSkill(row);
    if (!skill) {
        return row.side == Side::Store ? u"取下這個位置的技能。重新放入的技能會補滿次數。" : u"";
    }
    const std::u16string_view about = skill->explanation ? skill->explanation->pages[0].View() : u"";
    return Format(u"威力 %d／%d　次數 %d　AP %d\n%s", skill->data.atOnce.power1, skill->data.atOnce.power2,
                  skill->data.charges, skill->data.activePoints, about);
}

std::u16string CSkillWindow::GetRemark() const {
    return IsViewOnly() ? u"" : Format(u"保管中 %d／%d", CountStoredSkills(GetSkillInfoCtrl()), SkillStoreCapacity);
}

HRESULT CSkillWindow::DrawMarks(CGsSprite& sprites, SRow row, POINT at) {
    namespace Art = StatusMenuArt::Items;
    constexpr POINT Icon{6, 3}, New{-2, -6}, Charges{296, 5};
    const CSkillInfo* const skill = GetSkill(row);
    if (!skill) {
        return S_OK;
    }
    TRY(sprites.AddSimple(at.x + Icon.x, at.y + Icon.y, Art::SkillIcon));
    if (row.side == Side::Places) {
        return GsSpriteDrawNumber(sprites, at.x + Charges.x, at.y + Charges.y, White, 255, Art::CountDigits,
                                  GsNumberRight, GetSkillPlace(GetCharacter(), row.row)->charges);
    }
    return IsNew(*skill) ? sprites.AddSimple(at.x + New.x, at.y + New.y, Art::New, m_badge.GetValue()) : S_OK;
}

HRESULT CSkillWindow::Update(std::uint32_t elapsed) {
    m_badge.Advance(elapsed);
    if (m_abilities) {
        TRY(m_abilities->Update(elapsed));
    }
    return CSlotPage::Update(elapsed);
}

HRESULT CSkillWindow::Draw() {
    TRY(CSlotPage::Draw());
    return m_abilities ? m_abilities->Draw() : S_OK;
}

// The player.

HRESULT CSkillWindow::HandleInput(StatusMenuPageEnd& end) {
    if (!m_studied) {
        return CSlotPage::HandleInput(end);
    }
    StatusMenuPageEnd abilities = StatusMenuPageEnd::Open;
    TRY(m_abilities->HandleInput(abilities));
    return abilities == StatusMenuPageEnd::Open ? S_OK : LeaveAbilities();
}

HRESULT CSkillWindow::Decide(SRow row) {
    if (row.side == Side::Places) {
        return MayDiscard() ? ChoosePlace(row.row) : ShowDetails(row);
    }
    if (GetSkill(row)) {
        return AskWhatToDo(row);
    }
    const CSkillInfo* const carried = GetSkill({Side::Places, GetPlace()});
    return carried ? AskToTakeOff(carried->GetShownName(), [this] { return PutIn(nullptr); }) : PutIn(nullptr);
}

HRESULT CSkillWindow::AskWhatToDo(SRow row) {
    const CSkillInfo& skill = *GetSkill(row);
    std::vector<Command> commands;
    SQueryDialogParam query{.text = skill.GetShownName(), .buttonCount = 0, .defaultButton = 1, .canCancel = true};
    const auto offer = [&](bool isPossible, Command command, std::u16string_view label) {
        if (isPossible) {
            commands.push_back(command);
            query.labels.at(query.buttonCount++) = label;
        }
    };
    offer(MayPutIn(skill) || IsLearnable(skill), Command::PutIn, u"裝備");
    const bool isOverflow = (m_menu.flags & StatusMenuFlag::Overflow) != 0;
    const bool isDiscardable = MayDiscard() && skill.IsRandom();
    offer(isDiscardable && isOverflow, Command::Discard, u"捨棄");
    offer(true, Command::Details, u"詳細");
    offer(isDiscardable && !isOverflow, Command::Discard, u"捨棄");
    offer(FindLearner(skill) < m_menu.members.size(), Command::Abilities, u"能力");
    return Ask(query, [this, row, commands](std::int32_t answer) {
        return answer > 0 ? Do(commands[static_cast<std::size_t>(answer) - 1], row) : S_OK;
    });
}

HRESULT CSkillWindow::Do(Command command, SRow row) {
    switch (command) {
        case Command::PutIn:
            return IsLearnable(*GetSkill(row)) ? AskToLearn(*GetSkill(row))
                                               : PutIn(m_stock[row.row - GetFirstSkillRow()]);
        case Command::Details:
            return ShowDetails(row);
        case Command::Abilities:
            return ShowAbilities(*GetSkill(row));
        case Command::Discard:
            return AskToDiscard(row);
    }
    return S_OK;
}

std::size_t CSkillWindow::FindLearner(const CSkillInfo& skill) const {
    const auto& members = m_menu.members;
    const auto isLearner = [&skill](const SStatusMenuMember& member) {
        return HasAbilityTree(member.character) && CharDataGetCharId(*member.character) == skill.data.owner;
    };
    return skill.IsRandom() && !skill.IsUnidentified()
               ? static_cast<std::size_t>(std::ranges::find_if(members, isLearner) - members.begin())
               : members.size();
}

bool CSkillWindow::IsLearnable(const CSkillInfo& skill) const {
    const std::size_t learner = FindLearner(skill);
    return MayChange() && FitsSkillPlace(skill, GetPlace()) && !CanCarrySkill(GetCharacter(), skill) &&
           learner < m_menu.members.size() && m_menu.members[learner].character == &GetCharacter();
}

HRESULT CSkillWindow::AskToLearn(const CSkillInfo& skill) {
    return Ask(YesOrCancel({.text = Format(u"「%s」還無法裝備。是否要前往能力畫面？", skill.GetShownName()),
                            .defaultButton = AnswerYes,
                            .confirm = Confirm::LeaveSkills}),
               [this, &skill](std::int32_t answer) { return answer == AnswerYes ? ShowAbilities(skill) : S_OK; });
}

HRESULT CSkillWindow::PutIn(CSkillInfo* skill) {
    TRY(PutSkill(GetCharacter(), GetPlace(), skill));
    LocalSaveKeepChange();
    return Refresh({Side::Places, GetPlace()});
}

HRESULT CSkillWindow::AskToDiscard(SRow row) {
    return Ask(YesOrCancel({.text = Format(u"是否要將「%s」捨棄？", GetSkill(row)->GetShownName())}),
               [this, row](std::int32_t answer) { return answer == AnswerYes ? Discard(row) : S_OK; });
}

HRESULT CSkillWindow::Discard(SRow row) {
    const CSkillInfo& skill = *GetSkill(row);
    std::erase(m_menu.newSkills, &skill);
    DiscardSkill(skill);
    LocalSaveKeepChange();
    return Refresh(row);
}

HRESULT CSkillWindow::ShowDetails(SRow row) {
    const CSkillInfo* const skill = GetSkill(row);
    return skill ? OpenSkillDetailsDialog(BeginDialog(), m_menu.task, m_menu.resource,
                                          {.skill = skill, .drawPriority = m_menu.task->GetDrawPriority() + 1},
                                          &m_menu.byMouse)
                 : S_OK;
}

HRESULT CSkillWindow::ShowAbilities(const CSkillInfo& skill) {
    auto page = std::make_unique<CAbilityWindow>(m_menu);
    page->SetHighlightSource(skill);
    m_abilities = std::move(page);
    m_studied = &skill;
    Suspend();
    return m_abilities->Open(FindLearner(skill));
}

/// What was learned there counts at once, and the skills have a new order.
HRESULT CSkillWindow::LeaveAbilities() {
    PlaySystemSe(SystemSe::Cancel);
    m_abilities->Close();
    TRY(Resume());
    TRY(Refresh({}));
    const auto row = std::ranges::find(m_stock, std::exchange(m_studied, nullptr)) - m_stock.begin();
    Focus({Side::Store, static_cast<std::size_t>(row) + GetFirstSkillRow()});
    return S_OK;
}

HRESULT CSkillWindow::TryToLeave(bool& mayLeave) {
    mayLeave = !IsOverfull();
    return mayLeave ? S_OK : Tell(u"技能的數量已達上限。\n請捨棄部分不需要的技能。");
}
