#include "QuestOrderWindow.h"

#include <algorithm>

#include "app/InputPlus.h"
#include "directgraphics/Graphics.h"
#include "systemoption/SystemInf.h"
#include "text/Format.h"
#include "windowcontrol/ControlGuide.h"

namespace {

constexpr RECT Area{0, 0, 782, 600};
constexpr POINT ListAt{20, 24}, TextAt{40, 150};
constexpr SIZE RowSize{740, 30};
constexpr std::int32_t TextWidth = 700, TextHeight = 420;
constexpr std::int32_t Rows = 3;

std::u16string Describe(const SStatusMenuQuest& quest) {
    std::u16string text = quest.client.empty() ? u"" : Format(u"委託人　%s\n\n", quest.client);
    text += quest.text;
    for (const auto& [name, done, wanted] : quest.counts) {
        text += Format(u"\n%s　%d／%d", name, std::min(done, wanted), wanted);
    }
    return quest.isCompleted ? text + u"\n\n已完成，請前往回報。" : text;
}

}  // namespace

std::vector<SStatusMenuQuest> (*ListActiveQuests)() = nullptr;

HRESULT CQuestOrderWindow::Open(std::size_t /*member*/) {
    constexpr std::uint32_t GlyphEdge = 512;
    constexpr std::int32_t LineSpace = 8;
    const CVTexture& common = m_menu.resource.GetCommon();
    m_quests = ListActiveQuests ? ListActiveQuests() : std::vector<SStatusMenuQuest>();
    TRY(m_sprites.Allocate(CGsSprite::MaxQuads));
    TRY(m_window.Create(common));
    m_window.SetRect(Area);
    m_window.Open();
    TRY(m_glyphs.Init(TheGraphics, {{GlyphEdge, GlyphEdge}}));
    TRY(m_text.Init(TheGraphics));
    TRY(m_glyphs.Attach(m_text));
    m_text.SetLineSpace(LineSpace);
    TRY(m_text.SetSize(TextWidth, TextHeight));
    m_text.SetPosition(TextAt.x, m_quests.empty() ? TextAt.x : TextAt.y);
    TRY(GsUIF::TheUIControl.CreateItem(m_items, nullptr, {.id = SStatusMenuContext::PageItemId}, *this));
    TRY(m_list.Create(common, m_items.Get(),
                      {.rows = Rows,
                       .at = ListAt,
                       .size = RowSize,
                       .barX = ListAt.x + RowSize.cx,
                       .barY = ListAt.y,
                       .barHeight = Rows * RowSize.cy},
                      m_menu.byMouse));
    m_list.SetCount(m_quests.size());
    if (!m_list.FocusFirst() || m_menu.byMouse) {
        GsUIF::TheUIControl.InvalidateHover();
    }
    TRY(TheControlGuide.SetEntries({{GuideSelect, GuideCancel}}));
    return ShowText();
}

void CQuestOrderWindow::Close() {
    m_items.Reset();
    m_window.Close();
}

void CQuestOrderWindow::OnRowFocused(std::optional<std::size_t> row) {
    if (row && m_shown != *row) {
        m_shown = *row;
        m_isShown = false;
    }
}

HRESULT CQuestOrderWindow::ShowText() {
    m_isShown = true;
    TRY(m_text.SetText({.text = m_quests.empty() ? u"目前沒有承接任務。" : Describe(m_quests[m_shown]),
                        .size = 20,
                        .style = {.quality = TheSystemInf.GetTextQuality()}}));
    return m_text.KeepToBox();
}

HRESULT CQuestOrderWindow::HandleInput(StatusMenuPageEnd& end) {
    if (!m_window.IsMoving() && TheInput.IsButtonPushed(Button::Cancel | Button::Menu | Button::MouseRight)) {
        m_menu.byMouse = TheInput.IsButtonPushed(Button::MouseRight);
        end = StatusMenuPageEnd::Left;
    }
    return S_OK;
}

HRESULT CQuestOrderWindow::Update(std::uint32_t elapsed) {
    m_window.Update(elapsed);
    if (!m_items) {
        return S_OK;
    }
    if (!m_isShown) {
        TRY(ShowText());
    }
    return m_list.Update();
}

HRESULT CQuestOrderWindow::Draw() {
    if (m_window.IsVisible()) {
        TRY(m_menu.background.Draw(m_window.GetRect()));
    }
    if (m_items && !m_window.IsMoving()) {
        if (!m_quests.empty()) {
            TRY(m_list.Draw(m_sprites));
        }
        TRY(m_text.Draw());
    }
    return m_window.Draw();
}
