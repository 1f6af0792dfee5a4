#include "SlotPage.h"

#include "CharDataAccess.h"
#include "TitleBar.h"
#include "app/InputPlus.h"
#include "charinfo/CharInfo.h"
#include "directgraphics/Graphics.h"
#include "soundcontrol/StaticSe.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskUtility.h"
#include "text/Format.h"
#include "windowcontrol/ControlGuide.h"

namespace {

constexpr RECT Area{0, 0, 782, 491}, TextArea{0, 486, 782, 600};
constexpr POINT TitleAt{20, 7}, RemarkAt{480, 11}, TextAt{16, 498};
constexpr std::int32_t TitleWidth = 440, RemarkWidth = 270, TextWidth = 750, TextHeight = 84, LineY = 34;
constexpr std::uint16_t TitleSize = 22, TextSize = 18;
constexpr SIZE RowSize{310, 27};
constexpr std::int32_t Top = 40, PlacesX = 14, StoreX = 396, StoreWidth = 350, StoreRows = 16;

}  // namespace

COLORREF CSlotPage::CSide::GetRowColor(std::size_t row, SmRowLook look) const {
    return look == SmRowLook::Pressed ? SmRowColor::Pressed : m_page.GetColor({m_side, row});
}

// Coming and going.

HRESULT CSlotPage::Open(std::size_t member) {
    const CVTexture& common = m_menu.resource.GetCommon();
    m_member = member;
    TRY(m_sprites.Allocate(CGsSprite::MaxQuads));
    for (const auto& [window, area] : {std::pair(&m_window, Area), std::pair(&m_textWindow, TextArea)}) {
        TRY(window->Create(common));
        window->SetRect(area);
        window->Open();
    }
    TRY(CreateTexts());
    TRY(GsUIF::TheUIControl.CreateItem(m_items, nullptr, {.id = SStatusMenuContext::PageItemId}, *this));
    TRY(m_places.list.Create(common, m_items.Get(),
                             {.rows = m_placeCount, .at = {PlacesX, Top}, .size = RowSize, .id = 0}, m_menu.byMouse));
    TRY(m_store.list.Create(common, m_items.Get(),
                            {.rows = StoreRows,
                             .at = {StoreX, Top},
                             .size = {StoreWidth, RowSize.cy},
                             .barX = StoreX + StoreWidth + 5,
                             .barY = Top,
                             .barHeight = StoreRows * RowSize.cy,
                             .id = 1},
                            m_menu.byMouse));
    m_isOpen = true;
    TRY(Resume());
    return Refresh({});
}

HRESULT CSlotPage::CreateTexts() {
    constexpr std::uint32_t GlyphEdge = 512;
    constexpr std::int32_t LineSpace = 4;
    TRY(m_glyphs.Init(TheGraphics, {{GlyphEdge, GlyphEdge}}));
    const struct {
        CTextField& field;
        POINT at;
        std::int32_t width;
    } texts[] = {{m_title, TitleAt, TitleWidth}, {m_remark, RemarkAt, RemarkWidth}, {m_text, TextAt, TextWidth}};
    for (const auto& [field, at, width] : texts) {
        TRY(field.Init(TheGraphics));
        TRY(m_glyphs.Attach(field));
        field.SetLineSpace(LineSpace);
        TRY(field.SetSize(width, TextHeight));
        field.SetPosition(at.x, at.y);
    }
    return S_OK;
}

void CSlotPage::Close() {
    m_isOpen = false;
    TaskKill(m_dialog);
    m_items.Reset();
    m_window.Close();
    m_textWindow.Close();
}

// Both lists.

std::optional<CSlotPage::SRow> CSlotPage::GetFocused() const {
    if (const std::optional<std::size_t> row = m_places.list.GetFocused()) {
        return SRow{Side::Places, *row};
    }
    const std::optional<std::size_t> row = m_store.list.GetFocused();
    return row ? std::optional(SRow{Side::Store, *row}) : std::nullopt;
}

void CSlotPage::Focus(SRow row) {
    if (!ListOf(row.side).Focus(row.row) || m_menu.byMouse) {
        GsUIF::TheUIControl.InvalidateHover();
    }
}

HRESULT CSlotPage::ChoosePlace(std::size_t place) {
    const std::size_t before = std::exchange(m_place, place);
    if (m_menu.byMouse && before == place) {
        return ShowDetails({Side::Places, place});
    }
    m_places.list.RefreshRow(before);
    m_places.list.RefreshRow(place);
    Focus({Side::Store, FindFitting()});
    return S_OK;
}

HRESULT CSlotPage::Refresh(SRow focus) {
    m_decided.reset();
    m_places.list.SetCount(static_cast<std::size_t>(m_placeCount));
    m_store.list.SetCount(FillStore());
    Focus(focus);
    TRY(Explain(GetFocused()));
    return ShowTitle();
}

HRESULT CSlotPage::ShowTitle() {
    const CCharInfo& character = GetCharacter();
    const STextCharStyle style{.quality = TheSystemInf.GetTextQuality()};
    const std::u16string remark = GetRemark();
    const std::u16string title = CharDataIsHpHidden(character)
                                     ? std::u16string(CharDataGetName(character))
                                     : Format(u"%s　Lv %d", CharDataGetName(character), character.status.level);
    TRY(m_title.SetText({.text = title, .size = TitleSize, .style = style}));
    TRY(m_title.KeepToOneLine());
    return m_remark.SetText(
        {.text = remark, .size = TextSize, .style = style, .placement = TextPlacement::End | TextPlacement::Bottom});
}

HRESULT CSlotPage::Explain(std::optional<SRow> row) {
    m_explained = row;
    TRY(m_text.SetText({.text = row ? GetExplanation(*row) : u"",
                        .size = TextSize,
                        .style = {.quality = TheSystemInf.GetTextQuality()}}));
    TRY(m_text.KeepToBox());
    TRY(ShowGuide());
    return OnFocused(row);
}

// Dialogs.

void CSlotPage::Suspend() {
    const std::optional<SRow> focused = GetFocused();
    m_paused = focused ? &ListOf(focused->side) : nullptr;
    if (m_paused) {
        m_paused->Pause();
    }
    m_items->Enable(false);
}

HRESULT CSlotPage::Resume() {
    m_items->Enable(true);
    if (m_paused) {
        std::exchange(m_paused, nullptr)->Resume();
    }
    return ShowGuide();
}

/// In the store the page keys scroll.
HRESULT CSlotPage::ShowGuide() const {
    const bool isInStore = m_store.list.HasFocus();
    return TheControlGuide.SetEntries(
        {{GuideDetails, isInStore ? GuideTurnPage : GuideTurnMember, GuideDecide, GuideCancel}});
}

TaskSlot& CSlotPage::BeginDialog() {
    Suspend();
    m_hasDialog = true;
    return m_dialog;
}

HRESULT CSlotPage::Ask(SQueryDialogParam query, std::function<HRESULT(std::int32_t)> then) {
    query.drawPriority = m_menu.task->GetDrawPriority() + 1;
    m_then = std::move(then);
    m_answer = 0;
    const HRESULT hr = QueryDialogEsCreate(BeginDialog(), m_menu.task, query, m_answer, &m_menu.byMouse);
    m_answer = hr == S_FALSE ? AnswerYes : m_answer;
    return hr;
}

HRESULT CSlotPage::AskToTakeOff(std::u16string_view name, std::function<HRESULT()> whenYes) {
    return Ask(YesOrCancel({.text = Format(u"是否要取下「%s」？", name)}),
               [whenYes = std::move(whenYes)](std::int32_t answer) { return answer == AnswerYes ? whenYes() : S_OK; });
}

HRESULT CSlotPage::Tell(std::u16string_view text) {
    return MessageDialogEsCreate(BeginDialog(), m_menu.task,
                                 {.text = text, .drawPriority = m_menu.task->GetDrawPriority() + 1}, &m_menu.byMouse);
}

// The player.

HRESULT CSlotPage::HandleInput(StatusMenuPageEnd& end) {
    if (m_window.IsMoving() || m_dialog) {
        return S_OK;
    }
    if (std::exchange(m_hasDialog, false)) {
        TRY(Resume());
        const auto then = std::exchange(m_then, nullptr);
        return then ? then(m_answer) : S_OK;
    }
    if (m_decided) {
        return Decide(*std::exchange(m_decided, std::nullopt));
    }
    return HandleKeys(end);
}

HRESULT CSlotPage::HandleKeys(StatusMenuPageEnd& end) {
    const std::optional<SRow> focused = GetFocused();
    const bool isInStore = m_store.list.HasFocus();
    if (TheInput.IsButtonPushed(Button::MouseRight)) {
        m_menu.byMouse = true;
        return Leave(end);
    }
    if (TheInput.IsButtonPushed(Button::Cancel)) {
        m_menu.byMouse = false;
        if (!isInStore) {
            return Leave(end);
        }
        PlaySystemSe(SystemSe::Cancel);
        Focus({Side::Places, m_place});
    } else if (TheInput.IsButtonPushed(Button::Menu) && focused) {
        m_menu.byMouse = false;
        return ShowDetails(*focused);
    } else if (!isInStore && TheInput.IsButtonPushed(Button::PreviousPage | Button::NextPage)) {
        const std::size_t next =
            FindNextMember(m_menu.members, m_member, TheInput.IsButtonPushed(Button::PreviousPage));
        if (next != m_member) {
            m_menu.byMouse = false;
            m_member = next;
            PlaySystemSe(SystemSe::Decide);
            return Refresh(focused.value_or(SRow{}));
        }
    } else {
        m_store.list.HandleScrolling();
    }
    return S_OK;
}

HRESULT CSlotPage::Leave(StatusMenuPageEnd& end) {
    bool mayLeave = true;
    TRY(TryToLeave(mayLeave));
    end = mayLeave ? StatusMenuPageEnd::Left : end;
    return S_OK;
}

HRESULT CSlotPage::Update(std::uint32_t elapsed) {
    m_window.Update(elapsed);
    m_textWindow.Update(elapsed);
    if (!m_isOpen) {
        return S_OK;
    }
    if (const std::optional<SRow> focused = GetFocused(); focused != m_explained) {
        TRY(Explain(focused));
    }
    TRY(m_places.list.Update());
    return m_store.list.Update();
}

// The picture.

HRESULT CSlotPage::Draw() {
    for (CSmBaseWindow* const window : {&m_window, &m_textWindow}) {
        if (window->IsVisible()) {
            TRY(m_menu.background.Draw(window->GetRect()));
        }
    }
    if (m_isOpen && !m_window.IsMoving()) {
        m_sprites.SetTexture(&m_menu.resource.GetCommon());
        TRY(m_sprites.SetBlend(GsBlendNormal));
        DrawTitleGlow(m_sprites, {PlacesX, LineY - 20}, RowSize.cx);
        DrawTitleLine(m_sprites, {PlacesX, LineY}, RowSize.cx);
        TRY(m_sprites.FlushTo(TheGraphics));
        TRY(m_places.list.Draw(m_sprites));
        TRY(m_store.list.Draw(m_sprites));
        TRY(DrawMore(m_sprites));
        for (CTextField* const text : {&m_title, &m_remark, &m_text}) {
            TRY(text->Draw());
        }
    }
    TRY(m_window.Draw());
    return m_textWindow.Draw();
}
