#include "CharaStatusWindow.h"

#include <algorithm>
#include <string>
#include <vector>

#include "CharDataAccess.h"
#include "MainWindow.h"
#include "app/InputPlus.h"
#include "charinfo/CharInfo.h"
#include "charinfo/CharWeaponNames.h"
#include "directgraphics/Graphics.h"
#include "soundcontrol/StaticSe.h"
#include "systemoption/SystemInf.h"
#include "text/Format.h"
#include "windowcontrol/ControlGuide.h"

namespace {

constexpr RECT Area{20, 20, 762, 566};
constexpr POINT GraphAt{455, 100};
constexpr std::uint16_t NameSize = 28, TextSize = 20;
constexpr std::int32_t LineSpace = 10;

constexpr std::u16string_view Labels = u"等級\n經驗值\n距離下一級\nHP\n武器\n裝備";

/// Both of its names, when they differ. Enemies have none.
std::u16string GetWeapon(const CCharInfo& character) {
    const auto [byLevel, byAbility] = GetWeaponNameEntries(character);
    const std::u16string_view level = byLevel ? byLevel->name.View() : u"";
    const std::u16string_view ability = byAbility ? byAbility->name.View() : u"";
    if (level.empty() || level == ability) {
        return ability.empty() ? u"－" : std::u16string(ability);
    }
    return Format(u"%s　%s", level, ability);
}

/// A line for each label; equipment takes several. Only heroines gather experience.
std::vector<std::u16string> GetValues(const CCharInfo& character) {
    const SCharLevelInfo level = character.GetLevelInfo();
    const bool isHeroine = CharDataGetCharId(character) < SCharDefineData::Heroines;
    const bool isHidden = CharDataIsHpHidden(character);
    std::vector<std::u16string> values{
        isHidden ? u"？" : Format(u"%d", character.status.level), isHeroine ? Format(u"%d", level.exp) : u"－",
        isHeroine ? Format(u"%d", std::max(level.threshold - level.exp, 0)) : u"－",
        isHidden ? u"？" : Format(u"%u / %d", character.GetHp(), character.GetMaxHp()), GetWeapon(character)};
    for (std::size_t slot = 0; slot < CCharInfo::EquipmentCount; ++slot) {
        const CItemInfo* const item = character.GetEquippedItem(slot);
        values.emplace_back(item ? item->GetShownName() : u"－");
    }
    return values;
}

}  // namespace

HRESULT CCharaStatusWindow::Create() {
    constexpr std::uint32_t GlyphEdge = 512;
    constexpr std::int32_t Margin = 24, ListTop = 72, LabelWidth = 150;
    TRY(m_sprites.Allocate(CGsSprite::MaxQuads));
    TRY(m_graph.Create(m_menu.resource.GetCommon(), GraphAt));
    TRY(m_window.Create(m_menu.resource.GetCommon()));
    m_window.SetRect(Area);
    TRY(m_glyphs.Init(TheGraphics, {{GlyphEdge, GlyphEdge}}));
    const std::int32_t left = Area.left + Margin, top = Area.top + Margin, width = GraphAt.x - Area.left - Margin;
    const auto prepare = [this](CTextField& field, const RECT& box) {
        TRY(field.Init(TheGraphics));
        TRY(m_glyphs.Attach(field));
        field.SetLineSpace(LineSpace);
        TRY(field.SetSize(box.Width(), box.Height()));
        field.SetPosition(box.left, box.top);
        return S_OK;
    };
    TRY(prepare(m_name, {left, top, left + width, top + ListTop}));
    TRY(prepare(m_labels, {left, top + ListTop, left + LabelWidth, Area.bottom}));
    std::int32_t line = top + ListTop;
    for (CTextField& value : m_values) {
        TRY(prepare(value, {left + LabelWidth, line, left + width, Area.bottom}));
        line += TextSize + LineSpace;
    }
    return m_labels.SetText({.text = Labels, .size = TextSize, .style = {.quality = TheSystemInf.GetTextQuality()}});
}

HRESULT CCharaStatusWindow::Open(std::size_t member) {
    TRY(Create());
    m_member = member;
    m_window.Open();
    MayFail(TheControlGuide.SetEntries({{GuideTurnMember, GuideCancel}}));
    return ShowValues();
}

HRESULT CCharaStatusWindow::ShowValues() {
    const CCharInfo& character = *m_menu.members[m_member].character;
    const STextCharStyle style{.quality = TheSystemInf.GetTextQuality()};
    TRY(m_graph.Show(m_menu.members, character.status, nullptr, CharDataIsHpHidden(character)));
    TRY(m_name.SetText({.text = CharDataGetName(character), .size = NameSize, .style = style}));
    TRY(m_name.KeepToBox());
    const std::vector<std::u16string> values = GetValues(character);
    for (std::size_t n = 0; n < m_values.size(); ++n) {
        TRY(m_values[n].SetText({.text = values[n], .size = TextSize, .style = style}));
        TRY(m_values[n].KeepToOneLine());
    }
    return S_OK;
}

HRESULT CCharaStatusWindow::HandleInput(StatusMenuPageEnd& end) {
    const std::int32_t notches = GetMouseWheelNotches();
    if (TheInput.IsButtonPushed(Button::Cancel | Button::Menu | Button::MouseRight)) {
        m_menu.byMouse = TheInput.IsButtonPushed(Button::MouseRight);
        end = StatusMenuPageEnd::Left;
        return S_OK;
    }
    if (notches < 0 || TheInput.IsButtonPushed(Button::NextPage | Button::Right)) {
        return Turn(false);
    }
    if (notches > 0 || TheInput.IsButtonPushed(Button::PreviousPage | Button::Left)) {
        return Turn(true);
    }
    return S_OK;
}

HRESULT CCharaStatusWindow::Turn(bool backward) {
    const std::size_t next = FindNextMember(m_menu.members, m_member, backward);
    if (next == m_member) {
        return S_OK;
    }
    m_member = next;
    PlaySystemSe(SystemSe::FocusMoved);
    return ShowValues();
}

HRESULT CCharaStatusWindow::Update(std::uint32_t elapsed) {
    m_window.Update(elapsed);
    m_graph.Update(elapsed);
    return S_OK;
}

HRESULT CCharaStatusWindow::Draw() {
    if (!m_window.IsVisible()) {
        return S_OK;
    }
    TRY(m_menu.background.Draw(m_window.GetRect()));
    if (!m_window.IsMoving()) {
        TRY(m_graph.Draw(m_sprites));
        TRY(m_name.Draw());
        TRY(m_labels.Draw());
        for (CTextField& value : m_values) {
            TRY(value.Draw());
        }
    }
    return m_window.Draw();
}
