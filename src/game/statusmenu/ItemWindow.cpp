#include "ItemWindow.h"

#include <algorithm>

#include "DataChar.h"
#include "SkillDetailsDialog.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "savecontrol/LocalSave.h"
#include "soundcontrol/StaticSe.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskUtility.h"
#include "text/Format.h"
#include "windowcontrol/Dialogs.h"

using GsUIF::ItemEvent;

namespace {

constexpr RECT MainArea{0, 0, 782, 491};
constexpr std::int32_t Most = 99;  // pieces that are discarded at once
constexpr std::u16string_view NotInBattle = u"戰鬥中無法使用。";

/// In the order in which keys pass them, but for the first two.
enum ButtonId : std::uint16_t {
    ToBag = 1,
    ToStorage,
    FirstTab,
    BeginDiscarding = FirstTab + static_cast<std::uint16_t>(ItemTab::Count),
    CheckEverything,
    CheckNothing,
    DiscardIt,
    ListId = 15
};
constexpr std::uint16_t TabId(ItemTab tab) {
    return static_cast<std::uint16_t>(FirstTab + static_cast<std::uint16_t>(tab));
}

constexpr SControlGuideEntry ForRows[] = {GuideTurnPage, GuideDecide, GuideCancel},
                             ForRowsWithDetails[] = {GuideDetails, GuideTurnPage, GuideDecide, GuideCancel},
                             ForButtons[] = {GuideSelect, GuideDecide, GuideCancel},
                             ForContainers[] = {GuideSelect, GuideTurnPage, GuideDecide, GuideCancel};

}  // namespace

CItemWindow::CItemWindow(SStatusMenuContext& menu) : m_menu(menu), m_isStorage(IsStorageMode()) {}

CItemWindow::~CItemWindow() {
    TaskKill(m_dialog);  // it writes its answer here
}

// Setting it up.

HRESULT CItemWindow::Open(std::size_t /*member*/) {
    const CVTexture& common = m_menu.resource.GetCommon();
    const std::pair<CSmBaseWindow&, const RECT&> frames[] = {{m_mainFrame, MainArea}, {m_bottomFrame, BottomArea}};
    for (const auto& [frame, area] : frames) {
        TRY(frame.Create(common));
        frame.SetRect(area);
        frame.Open();
    }
    TRY(m_sprites.Allocate(CGsSprite::MaxQuads));
    TRY(GsUIF::TheUIControl.CreateItem(
        m_items, nullptr, {.id = SStatusMenuContext::PageItemId, .flags = GsUIF::ItemFlag::KeepsFocus}, *this));
    TRY(CreateButtons());
    TRY(CreateText());
    TRY(m_list.Create(common, m_items.Get(),
                      {.rows = 17,
                       .columns = 2,
                       .at = {154, 16},
                       .size = {294, 27},
                       .gap = {3, 0},
                       .barX = 756,
                       .barY = 5,
                       .barHeight = 480,
                       .id = ListId},
                      m_menu.byMouse));
    BuildList();
    m_list.Pause();
    m_items->Enable(false);
    m_isVisible = true;
    const bool isTooMuch = (m_menu.flags & StatusMenuFlag::Overflow) != 0 && IsOverflowing();
    return isTooMuch ? ShowMessage(GetCapacityText()) : S_OK;
}

HRESULT CItemWindow::CreateButtons() {
    using namespace GsUIF;
    using StatusMenuArt::Piece;
    namespace Art = StatusMenuArt::Items;
    constexpr std::int32_t Left = 14, TabTop = 94, TabDistance = 35;
    constexpr SIZE Size{122, 25}, SwitchSize{16, 18};
    constexpr std::int32_t BottomY[] = {360, 360, 395, 447};
    m_buttons.Clear();
    const std::pair<std::uint16_t, std::int32_t> switches[] = {{ToBag, 13}, {ToStorage, 121}};
    for (const auto& [id, x] : switches) {
        TRY(m_buttons.Add(m_items.Get(), {.id = id,
                                          .place = Piece(x, 13, SwitchSize.cx, SwitchSize.cy),
                                          .caption = id == ToBag ? Art::TurnBack : Art::TurnForward,
                                          .flags = ItemFlag::Selectable | ItemFlag::SkippedByKeys}));
        m_buttons.Show(id, IsStorageMode());
    }
    for (std::uint16_t id = FirstTab; id <= DiscardIt; ++id) {
        const std::int32_t row = id - FirstTab;
        const std::int32_t y = id < BeginDiscarding ? TabTop + TabDistance * row : BottomY[id - BeginDiscarding];
        TRY(m_buttons.Add(m_items.Get(), {.id = id,
                                          .place = Piece(Left, y, Size.cx, Size.cy),
                                          .caption = Art::Captions[static_cast<std::size_t>(row)]}));
    }
    m_buttons.SetUsable(BeginDiscarding, (m_menu.mode & UsePlace::Battle) == 0);
    SetDiscardMode(false);
    return S_OK;
}

HRESULT CItemWindow::CreateText() {
    constexpr std::uint32_t GlyphEdge = 256;
    constexpr RECT Place{14, 496, 777, 547};
    constexpr std::int32_t LineSpace = 4;
    TRY(m_glyphs.Init(TheGraphics, {{GlyphEdge}}));
    TRY(m_explanation.Init(TheGraphics));
    TRY(m_glyphs.Attach(m_explanation));
    TRY(m_explanation.SetSize(Place.Width(), Place.Height()));
    m_explanation.SetLineSpace(LineSpace);
    m_explanation.SetPosition(Place.left, Place.top);
    return S_OK;
}

void CItemWindow::Close() {
    m_isVisible = false;
    m_mainFrame.Close();
    m_bottomFrame.Close();
    m_items.Reset();
    m_rows.clear();
    m_checked.clear();
    ClearItemNewFlags(GetItemInfoCtrl(), CItemInfo::New);
    TheControlGuide.ClearEntries();
}

void CItemWindow::BuildList() {
    m_rows = ListItemRows(GetItemInfoCtrl(), GetContainer(), m_tab, m_menu.newItems);
    m_list.SetCount(m_rows.size());
    for (std::uint16_t id = FirstTab; id < BeginDiscarding; ++id) {
        m_buttons.SetChosen(id, id == TabId(m_tab));
    }
    UpdateCount();
}

void CItemWindow::UpdateCount() {
    m_used = CountContainerStacks(GetItemInfoCtrl(), GetContainer());
    m_capacity = GetContainerCapacity(GetItemInfoCtrl(), GetContainer());
}

// The focus.

/// An empty list leaves it to the tabs.
void CItemWindow::FocusFirst() {
    if (m_menu.byMouse) {
        GsUIF::TheUIControl.InvalidateHover();
    }
    if (!m_list.FocusFirst()) {
        m_buttons.Focus(TabId(m_tab));
    }
}

void CItemWindow::Pause(Step step) {
    m_step = step;
    m_list.Pause();
    m_items->Enable(false);
}

void CItemWindow::Resume() {
    m_step = Step::Player;
    m_guide = nullptr;
    m_items->Enable(true);
    m_list.Resume();
}

void CItemWindow::ShowGuide() {
    const bool isInList = m_list.HasFocus();
    const std::span<const SControlGuideEntry> guide =
        isInList ? (HasDetails(m_list.GetFocused()) ? std::span<const SControlGuideEntry>(ForRowsWithDetails) : ForRows)
                 : (IsStorageMode() ? std::span<const SControlGuideEntry>(ForContainers) : ForButtons);
    if (m_guide != guide.data()) {
        m_guide = guide.data();
        MayFail(TheControlGuide.SetEntries(guide));
    }
}

bool CItemWindow::OnNotify(GsUIF::CItem& /*items*/, const GsUIF::SItemNotify& notify) {
    const std::uint16_t id = notify.item->GetId();
    const bool isFocused = notify.event == ItemEvent::FocusByMouse || notify.event == ItemEvent::FocusByKeys;
    if (isFocused && !GsUIF::TheUIControl.IsQuiet()) {
        m_menu.byMouse = notify.event == ItemEvent::FocusByMouse;
        PlaySystemSe(SystemSe::FocusMoved);
    }
    if (m_buttons.OnNotify(notify)) {
        m_menu.byMouse = notify.event == ItemEvent::Clicked;
        m_decidedButton = id;
    }
    return false;
}

// The player.

HRESULT CItemWindow::HandleInput(StatusMenuPageEnd& end) {
    if (m_dialog.Get() || m_mainFrame.IsMoving() || m_bottomFrame.IsMoving()) {
        return S_OK;
    }
    switch (m_step) {
        case Step::Player:
            return HandlePlayer(end);
        case Step::Opening:
            Resume();
            FocusFirst();
            return S_OK;
        case Step::Command:
            return TakeCommand(end);
        case Step::DiscardChecked:
            if (m_answer == AnswerYes) {
                DiscardChecked();
            }
            Resume();
            return S_OK;
        default:
            Resume();
            return S_OK;
    }
}

HRESULT CItemWindow::HandlePlayer(StatusMenuPageEnd& end) {
    constexpr std::uint64_t Turn = Button::Left | Button::Right | Button::PreviousPage | Button::NextPage;
    if (!GsUIF::TheUIControl.GetFocusItem()) {  // what had it has gone
        FocusFirst();
    }
    UpdateDetailsIcon();
    ShowGuide();
    if (const std::optional<std::size_t> row = std::exchange(m_decided, std::nullopt)) {
        return TakeRow(*row);
    }
    if (const std::optional<std::uint16_t> button = std::exchange(m_decidedButton, std::nullopt)) {
        PlaySystemSe(SystemSe::Decide);
        return TakeButton(*button);
    }
    const bool isInList = m_list.HasFocus();
    if (TheInput.IsButtonPushed(Button::Cancel) && isInList) {
        m_menu.byMouse = false;
        PlaySystemSe(SystemSe::Cancel);
        m_buttons.Focus(TabId(m_tab));
    } else if (TheInput.IsButtonPushed(Button::Cancel | Button::MouseRight)) {
        return GoBack(end);
    } else if (isInList && TheInput.IsButtonPushed(Button::Menu) && HasDetails(m_list.GetFocused())) {
        m_menu.byMouse = false;
        PlaySystemSe(SystemSe::Decide);
        return OpenDetails(*m_list.GetFocused());
    } else if (!isInList && IsStorageMode() && TheInput.IsButtonPushed(Turn)) {
        m_menu.byMouse = false;
        PlaySystemSe(SystemSe::Decide);
        SwitchContainer();
    } else {
        m_list.HandleScrolling();
    }
    return S_OK;
}

HRESULT CItemWindow::GoBack(StatusMenuPageEnd& end) {
    m_menu.byMouse = TheInput.IsButtonPushed(Button::MouseRight);
    if (m_isDiscarding) {
        PlaySystemSe(SystemSe::Cancel);
        SetDiscardMode(false);
        if (!m_menu.byMouse) {
            m_buttons.Focus(BeginDiscarding);
        }
        return S_OK;
    }
    if (IsOverflowing()) {
        return ShowMessage(GetCapacityText());
    }
    Pause(Step::Leaving);
    end = StatusMenuPageEnd::Left;
    return S_OK;
}

HRESULT CItemWindow::TakeRow(std::size_t row) {
    if (m_isDetailsLit) {
        return OpenDetails(row);
    }
    if (!m_isDiscarding) {
        return OpenCommands(row);
    }
    const std::shared_ptr<CItemInfo>& item = m_rows[row].item;
    if ((item->data.rules & ItemDefineFlag::KeyItem) == 0 && m_checked.erase(item) == 0) {
        m_checked.insert(item);
    }
    return S_OK;
}

HRESULT CItemWindow::TakeButton(std::uint16_t id) {
    switch (id) {
        case ToBag:
        case ToStorage:
            SwitchContainer();
            return S_OK;
        case BeginDiscarding:
            SetDiscardMode(true);
            FocusFirst();
            return S_OK;
        case CheckEverything:
        case CheckNothing:
            CheckAll(id == CheckEverything);
            return S_OK;
        case DiscardIt:
            return m_checked.empty() ? S_OK : AskDiscard();
        default:
            TakeTab(static_cast<ItemTab>(id - FirstTab));
            return S_OK;
    }
}

void CItemWindow::TakeTab(ItemTab tab) {
    if (tab != m_tab) {
        m_tab = tab;
        BuildList();
        FocusFirst();
    } else if (!m_menu.byMouse) {
        FocusFirst();
    }
}

void CItemWindow::SwitchContainer() {
    m_isStorage = !m_isStorage;
    BuildList();
}

bool CItemWindow::HasDetails(std::optional<std::size_t> row) const {
    return row && !m_rows[*row].item->IsUnidentified() && m_rows[*row].item->data.kind != ItemKind::Material;
}

void CItemWindow::UpdateDetailsIcon() {
    constexpr RECT Icon{230, 4, 246, 21};
    const std::optional<std::size_t> row = m_menu.byMouse ? m_list.GetFocused() : std::nullopt;
    const std::optional<POINT> place = HasDetails(row) ? m_list.GetRowPlace(*row) : std::nullopt;
    const POINT mouse = TheInput.GetMousePos();
    const bool wasLit = std::exchange(m_isDetailsLit, place && Icon.Contains({mouse.x - place->x, mouse.y - place->y}));
    if (m_isDetailsLit && !wasLit) {
        PlaySystemSe(SystemSe::FocusMoved);
    }
}

HRESULT CItemWindow::OpenDetails(std::size_t row) {
    const CItemInfo& item = *m_rows[row].item;
    Pause(Step::Details);
    return OpenSkillDetailsDialog(m_dialog, m_menu.task, m_menu.resource,
                                  {.item = &item, .drawPriority = m_menu.task->GetDrawPriority() + 1}, &m_menu.byMouse);
}

HRESULT CItemWindow::ShowMessage(std::u16string_view text) {
    if (m_step == Step::Player) {
        Pause(Step::Message);
    }
    return MessageDialogEsCreate(m_dialog, m_menu.task,
                                 {.text = text, .drawPriority = m_menu.task->GetDrawPriority() + 1}, &m_menu.byMouse);
}

// Too much.

bool CItemWindow::IsOverflowing() const {
    const CItemInfoCtrl& items = GetItemInfoCtrl();
    if ((m_menu.flags & StatusMenuFlag::Overflow) != 0 && m_used > m_capacity) {
        return true;
    }
    return (m_menu.flags & StatusMenuFlag::CheckCapacity) != 0 &&
           (GetContainerFreeSlots(items, BagContainer, true) < 0 ||
            GetContainerFreeSlots(items, StorageContainer, true) < 0);
}

std::u16string CItemWindow::GetCapacityText() const {
    if ((m_menu.flags & StatusMenuFlag::Overflow) != 0 && m_used > m_capacity) {
        return u"背包的容量已滿。\n請捨棄部分不需要的道具。";
    }
    const bool isBag = GetContainerFreeSlots(GetItemInfoCtrl(), BagContainer, true) < 0;
    const bool isStorage = GetContainerFreeSlots(GetItemInfoCtrl(), StorageContainer, true) < 0;
    return Format(u"%s%s%s的容量已滿。\n請整理並捨棄不需要的物品。", isBag ? u"背包" : u"",
                  isBag && isStorage ? u"與" : u"", isStorage ? u"倉庫" : u"");
}

// What becomes of a stack.

/// In a battle, whatever can't be used there.
bool CItemWindow::IsUselessInBattle(const CItemInfo& item) const {
    return (m_menu.mode & UsePlace::Battle) != 0 && (item.data.usableIn & UsePlace::Battle) == 0;
}

HRESULT CItemWindow::OpenCommands(std::size_t row) {
    if (IsUselessInBattle(*m_rows[row].item)) {
        return ShowMessage(NotInBattle);
    }
    m_commanded = m_rows[row].item;
    SItemCommands commands = GetItemCommands(*m_commanded, m_menu.flags, m_menu.mode);
    m_isUsedByOpener = false;
    if (commands.isOpenerAsked) {
        SStatusMenuNotify question;
        question.code = SStatusMenuNotify::CanUseItem;
        question.item = m_commanded.get();
        TRY(m_menu.AskOpener(question));
        commands.canUse = question.isUsable;
        m_isUsedByOpener = question.isUsedByOpener;
    }
    Pause(Step::Command);
    return OpenItemUseQueryDialog(m_dialog, m_menu, m_commanded, commands, GetOtherContainer(), m_command);
}

HRESULT CItemWindow::TakeCommand(StatusMenuPageEnd& end) {
    using Command = SItemUseAnswer::Command;
    CItemInfo& item = *m_commanded;
    switch (m_command.command) {
        case Command::Discard:
            item.SubCount(Most);
            break;
        case Command::Move:
            TRY(MoveItemStack(GetItemInfoCtrl(), GetOtherContainer(), item, m_command.count));
            break;
        case Command::HandOver: {
            SStatusMenuNotify request;
            request.code = SStatusMenuNotify::UseItem;
            request.item = &item;
            TRY(m_menu.AskOpener(request));
            if (!m_isUsedByOpener) {
                item.SubCount(1);
            }
            end = StatusMenuPageEnd::CloseMenu;
            break;
        }
        default:
            break;
    }
    m_commanded.reset();
    CleanUp();
    Resume();
    return S_OK;
}

void CItemWindow::CleanUp() {
    if ((m_menu.mode & UsePlace::Battle) != 0) {
        return;  // there the battle does it
    }
    const auto isEmpty = [](const auto& item) { return item->IsEmpty(); };
    std::erase_if(m_menu.newItems, isEmpty);
    std::erase_if(m_checked, isEmpty);
    for (std::size_t row = m_rows.size(); row-- > 0;) {
        if (m_rows[row].item->IsEmpty()) {
            m_rows.erase(m_rows.begin() + static_cast<std::ptrdiff_t>(row));
            m_list.RemoveRow(row);
        }
    }
    for (const std::int32_t container : {StorageContainer, BagContainer}) {
        GetItemInfoCtrl().DeleteEmptyStacks(container, &GetSkillInfoCtrl());
    }
    LocalSaveKeepChange();
    UpdateCount();
}

// Discarding many.

void CItemWindow::SetDiscardMode(bool on) {
    m_isDiscarding = on;
    m_checked.clear();
    m_buttons.Show(BeginDiscarding, !on);
    for (const std::uint16_t id : {CheckEverything, CheckNothing, DiscardIt}) {
        m_buttons.Show(id, on);
    }
}

/// Of those that are listed. Key items can't be checked.
void CItemWindow::CheckAll(bool check) {
    for (const SItemRow& row : m_rows) {
        if (!check) {
            m_checked.erase(row.item);
        } else if ((row.item->data.rules & ItemDefineFlag::KeyItem) == 0) {
            m_checked.insert(row.item);
        }
    }
}

HRESULT CItemWindow::AskDiscard() {
    Pause(Step::DiscardChecked);
    m_answer = 0;
    return QueryDialogEsCreate(m_dialog, m_menu.task,
                               YesOrCancel({.text = Format(u"是否要將 %u 項道具捨棄？", m_checked.size()),
                                            .drawPriority = m_menu.task->GetDrawPriority() + 1}),
                               m_answer, &m_menu.byMouse);
}

/// Those in other tabs and in the other container, too.
void CItemWindow::DiscardChecked() {
    for (const std::shared_ptr<CItemInfo>& item : m_checked) {
        item->SubCount(Most);
    }
    m_checked.clear();
    CleanUp();
}

// The list.

std::u16string CItemWindow::GetRowName(std::size_t row) const {
    return std::u16string(m_rows[row].item->GetShownName());
}

COLORREF CItemWindow::GetRowColor(std::size_t row, SmRowLook look) const {
    const CItemInfo& item = *m_rows[row].item;
    if (IsUselessInBattle(item)) {
        return SmRowColor::Dim;
    }
    return look != SmRowLook::Pressed && !item.IsUnidentified() && item.HasEnchant()
               ? SmRowColor::Lit
               : ISmListOwner::GetRowColor(row, look);
}

/// Its explanation, and whom it suits.
void CItemWindow::OnRowFocused(std::optional<std::size_t> row) {
    constexpr std::uint16_t TextSize = 18;
    m_badges = {};
    if (!row) {
        m_explanation.Clear();
        return;
    }
    const CItemInfo& item = *m_rows[*row].item;
    const std::u16string text = IsUselessInBattle(item) ? std::u16string(NotInBattle) : GetItemText(item);
    MayFail(LogHr(
        m_explanation.SetText({.text = text, .size = TextSize, .style = {.quality = TheSystemInf.GetTextQuality()}})));
    if (item.data.kind < ItemKind::FirstEquipment || item.data.kind > ItemKind::LastEquipment) {
        return;
    }
    MayFail(LogHr(m_explanation.KeepToBox()));  // the badges lie below it
    for (std::size_t place = 0; place < m_badges.size(); ++place) {
        const CCharInfo* const character = m_menu.members[place].character;
        const std::int32_t heroine = character && character->define ? character->define->uiIndex - 1 : -1;
        if (heroine < 0 || heroine >= static_cast<std::int32_t>(StatusMenuArt::Items::MemberBadges.size())) {
            continue;
        }
        SBadge& badge = m_badges[place];
        badge = {.heroine = heroine, .canWear = (GetItemEquipMask(item.data) & (1u << heroine)) != 0};
        for (std::size_t slot = 0; slot < CCharInfo::EquipmentCount; ++slot) {
            const CItemInfo* const worn = character->GetEquippedItem(slot);
            badge.worn += worn && worn->uniqueIndex == item.uniqueIndex ? 1 : 0;
        }
    }
}
