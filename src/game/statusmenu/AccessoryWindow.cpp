#include "AccessoryWindow.h"

#include <algorithm>

#include "DataChar.h"
#include "ItemRows.h"
#include "SkillDetailsDialog.h"
#include "SlotRules.h"
#include "StatusMenuArt.h"
#include "charinfo/CharInfo.h"
#include "savecontrol/LocalSave.h"

namespace {

constexpr POINT ValuesAt{14, 122};

}  // namespace

CAccessoryWindow::CAccessoryWindow(SStatusMenuContext& menu)
    : CSlotPage(menu, static_cast<std::int32_t>(CCharInfo::EquipmentCount)) {}

HRESULT CAccessoryWindow::Open(std::size_t member) {
    TRY(m_values.Create(m_menu.resource.GetCommon(), ValuesAt));
    return CSlotPage::Open(member);
}

HRESULT CAccessoryWindow::Update(std::uint32_t elapsed) {
    m_values.Update(elapsed);
    return CSlotPage::Update(elapsed);
}

std::size_t CAccessoryWindow::FillStore() {
    m_stock.clear();
    if (IsViewOnly()) {
        return 0;
    }
    for (const auto& [name, item] : GetItemInfoCtrl().Stacks(BagContainer)) {
        if (MayWearItem(GetCharacter(), *item)) {
            m_stock.push_back(item);
        }
    }
    std::ranges::stable_sort(m_stock, {},
                             [](const CItemInfo* item) { return std::pair(item->data.kind, item->data.id); });
    return m_stock.size() + 1;
}

std::size_t CAccessoryWindow::FindFitting() const {
    return m_stock.empty() ? 0 : 1;
}

const CItemInfo* CAccessoryWindow::GetItem(SRow row) const {
    if (row.side == Side::Places) {
        return GetCharacter().GetEquippedItem(row.row);
    }
    return row.row == 0 ? nullptr : m_stock[row.row - 1];
}

std::u16string CAccessoryWindow::GetName(SRow row) const {
    const CItemInfo* const item = GetItem(row);
    return item ? std::u16string(item->GetShownName()) : row.side == Side::Places ? u"未裝備" : u"卸下";
}

COLORREF CAccessoryWindow::GetColor(SRow row) const {
    return row == SRow{Side::Places, GetPlace()} ? SmRowColor::Lit : White;
}

std::u16string CAccessoryWindow::GetExplanation(SRow row) const {
    const CItemInfo* const item = GetItem(row);
    return item                       ? GetItemText(*item)
           : row.side == Side::Places ? u"選擇這裡，再從右邊挑選要穿戴的裝備。"
                                      : u"卸下這個位置的裝備。";
}

HRESULT CAccessoryWindow::DrawMarks(CGsSprite& sprites, SRow row, POINT at) {
    constexpr POINT Icon{6, 3};
    return GetItem(row) ? sprites.AddSimple(at.x + Icon.x, at.y + Icon.y, StatusMenuArt::Items::EquipmentIcon) : S_OK;
}

/// In the store the values show what the piece would change.
HRESULT CAccessoryWindow::OnFocused(std::optional<SRow> row) {
    const CCharInfo& character = GetCharacter();
    if (!row || row->side == Side::Places) {
        return m_values.Show(m_menu.members, character.status);
    }
    CCharInfo dressed;
    dressed.CopyFrom(character, GetSkillInfoCtrl(), GetItemInfoCtrl());
    TRY(dressed.EquipItem(GetPlace(), GetItem(*row)));
    return m_values.Show(m_menu.members, character.status, &dressed.status);
}

HRESULT CAccessoryWindow::Decide(SRow row) {
    if (IsViewOnly()) {
        return ShowDetails(row);
    }
    if (row.side == Side::Places) {
        return ChoosePlace(row.row);
    }
    CItemInfo* const chosen = row.row == 0 ? nullptr : m_stock[row.row - 1];
    const CItemInfo* const worn = GetItem({Side::Places, GetPlace()});
    return worn && !chosen ? AskToTakeOff(worn->GetShownName(), [this] { return Wear(nullptr); }) : Wear(chosen);
}

HRESULT CAccessoryWindow::Wear(CItemInfo* item) {
    TRY(WearItem(GetCharacter(), GetPlace(), item));
    LocalSaveKeepChange();
    return Refresh({Side::Places, GetPlace()});
}

HRESULT CAccessoryWindow::ShowDetails(SRow row) {
    const CItemInfo* const item = GetItem(row);
    return item ? OpenSkillDetailsDialog(BeginDialog(), m_menu.task, m_menu.resource,
                                         {.item = item, .drawPriority = m_menu.task->GetDrawPriority() + 1},
                                         &m_menu.byMouse)
                : S_OK;
}
