#include "SkillDetailsDialog.h"

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "AbilityArt.h"
#include "EnchantLines.h"
#include "ItemRows.h"
#include "MainWindow.h"
#include "SkillProperties.h"
#include "StatusMenuResource.h"
#include "TitleBar.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "skillinfo/Explanation.h"
#include "skillinfo/ItemInfo.h"
#include "skillinfo/SkillInfo.h"
#include "skillinfo/UnjudgeName.h"
#include "soundcontrol/StaticSe.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskUtility.h"
#include "text/Format.h"
#include "windowcontrol/DialogWindow.h"

namespace {

namespace Art = StatusMenuArt;

constexpr std::uint32_t AnimationTime = 100;  // ms
constexpr std::int32_t Left = 60, Width = 680, Top = 24, Bottom = 24, Distance = 10;
constexpr std::uint16_t NameSize = 24, TextSize = 18, EnchantSize = 16;
constexpr std::int32_t PictureHeight = 20;

/// A copy of all that is shown.
struct SShown {
    std::u16string name;
    std::vector<std::u16string> pages;
    std::u16string enchants{};
    std::optional<SSkillData> skill{};
};

std::u16string JoinLines(const EnchantLines& lines) {
    std::u16string text;
    for (const std::u16string& line : lines) {
        text += line.empty() ? u"" : text.empty() ? line : u'\n' + line;
    }
    return text;
}

std::vector<std::u16string> GetPages(const CSkillInfo& skill) {
    if (!skill.explanation) {
        return {};
    }
    const auto& pages = skill.explanation->pages;
    const auto count = std::clamp<std::size_t>(static_cast<std::size_t>(std::max<int>(skill.explanation->pageCount, 0)),
                                               0, pages.size());
    return {pages.begin(), pages.begin() + static_cast<std::ptrdiff_t>(count)};
}

SShown DescribeUnidentified(const SUnjudgeName& substitute) {
    return {std::u16string(substitute.name), {std::u16string(substitute.text)}};
}

SShown Describe(const CSkillInfo& skill) {
    if (skill.IsUnidentified()) {
        return DescribeUnidentified(*skill.unjudgeName);
    }
    return {std::u16string(skill.GetShownName()), GetPages(skill), JoinLines(GetEnchantLines(skill)), skill.data};
}

SShown Describe(const CItemInfo& item) {
    if (item.IsUnidentified()) {
        return DescribeUnidentified(*item.unjudgeName);
    }
    if (item.HasRandomSkill()) {
        return Describe(*item.skill);
    }
    return {std::u16string(item.GetShownName()), {GetItemText(item)}, JoinLines(GetEnchantLines(item))};
}

bool HasProperties(const SSkillData& skill) {
    std::size_t property = 0;
    while (property < SkillPropertyCount && !TestSkillProperty(skill, property)) {
        ++property;
    }
    return property < SkillPropertyCount;
}

class CTWork_SkillDetailsDialog final : public CDialogWindow {
public:
    CTWork_SkillDetailsDialog(CStatusMenuResource& resource, SShown shown, bool* byMouse)
        : CDialogWindow({.animationTime = AnimationTime, .confirm = Confirm::Always}),
          m_resource(resource),
          m_shown(std::move(shown)),
          m_byMouse(byMouse) {}

private:
    /// A text and where it stands in the dialog.
    struct SText {
        CTextField field;
        std::int32_t y = 0;
    };

    HRESULT CreateContent() override;
    HRESULT AddText(SText& text, std::u16string_view words, std::uint16_t size, std::int32_t& height);
    HRESULT AddPages(std::int32_t& height);
    HRESULT ShowPageNumber();
    void ShowPictures();
    void Wait() override;
    void TurnPage(std::int32_t step);
    void Leave(bool byMouse);
    void DrawContent(std::uint16_t alpha) override;
    HRESULT DrawPictures(std::uint16_t alpha);
    void DrawText(SText& text, std::uint16_t alpha);

    CStatusMenuResource& m_resource;
    const SShown m_shown;
    bool* const m_byMouse;
    std::int32_t m_page = 0;
    std::int32_t m_picturesY = 0;

    CTextFieldCharTextureBuffer m_glyphs;
    SText m_name, m_pageNumber, m_enchants;
    std::vector<std::unique_ptr<SText>> m_pages;
    CGsSprite m_sprites;
};

// Building it.

HRESULT CTWork_SkillDetailsDialog::CreateContent() {
    constexpr std::uint32_t GlyphEdge = 512, Quads = 60;
    constexpr std::int32_t PageNumberWidth = 110;
    TRY(m_glyphs.Init(TheGraphics, {{GlyphEdge, GlyphEdge}}));
    TRY(m_sprites.Allocate(Quads));
    std::int32_t unused = Top;  // the name stays on one line
    TRY(AddText(m_name, m_shown.name, NameSize, unused));
    TRY(m_name.field.SetSize(m_shown.pages.size() > 1 ? Width - PageNumberWidth : Width, NameSize));
    TRY(m_name.field.KeepToOneLine());
    std::int32_t height = Top + NameSize + Distance;
    if (m_shown.skill) {
        ShowPictures();
        m_picturesY = height;
        height += (HasProperties(*m_shown.skill) ? 2 : 1) * PictureHeight + Distance;
    }
    TRY(AddPages(height));
    TRY(AddText(m_enchants, m_shown.enchants, EnchantSize, height));
    SetHeight(height + Bottom - Distance);
    return CreateItems({}, 0, 0, {});
}

/// `height` grows by the text's.
HRESULT CTWork_SkillDetailsDialog::AddText(SText& text, std::u16string_view words, std::uint16_t size,
                                           std::int32_t& height) {
    constexpr std::int32_t LineSpace = 6, Tallest = 400;
    text.y = height;
    TRY(text.field.Init(TheGraphics));
    TRY(m_glyphs.Attach(text.field));
    text.field.SetLineSpace(LineSpace);
    TRY(text.field.SetSize(Width, Tallest));
    TRY(text.field.SetText({.text = words, .size = size, .style = {.quality = TheSystemInf.GetTextQuality()}}));
    RECT area;
    TRY(text.field.GetLayoutRect(area, false));
    height += words.empty() ? 0 : area.bottom + Distance;
    return S_OK;
}

/// All in the same place.
HRESULT CTWork_SkillDetailsDialog::AddPages(std::int32_t& height) {
    const std::int32_t top = height;
    for (const std::u16string& words : m_shown.pages) {
        std::int32_t bottom = top;
        TRY(AddText(*m_pages.emplace_back(std::make_unique<SText>()), words, TextSize, bottom));
        height = std::max(height, bottom);
    }
    if (m_pages.size() < 2) {
        return S_OK;
    }
    std::int32_t unused = Top;
    TRY(AddText(m_pageNumber, u"", TextSize, unused));
    return ShowPageNumber();
}

HRESULT CTWork_SkillDetailsDialog::ShowPageNumber() {
    return m_pageNumber.field.SetText({.text = Format(u"◀ %d / %d ▶", m_page + 1, m_pages.size()),
                                       .size = TextSize,
                                       .style = {.quality = TheSystemInf.GetTextQuality()},
                                       .placement = TextPlacement::End | TextPlacement::Bottom});
}

void CTWork_SkillDetailsDialog::ShowPictures() {
    constexpr std::array<std::int32_t, 7> Timings{0, 1, 4, 5, 2, 6, 3};  // as their pictures follow each other
    const SSkillData& skill = *m_shown.skill;
    m_resource.PastePicture(Art::SkillType, skill.category);
    m_resource.PastePicture(Art::SkillTarget, skill.targetType);
    const auto timing = static_cast<std::size_t>(skill.timing);
    m_resource.PastePicture(Art::SkillTiming, timing < Timings.size() ? Timings[timing] : -1);
    m_resource.PastePicture(Art::SkillDuration, ClassifySkillValue(skill).kind);
}

// The player.

/// Enter and clicks turn the pages; after the last one they close the dialog.
void CTWork_SkillDetailsDialog::Wait() {
    if (TaskIsQuitDialogActive()) {
        return;
    }
    const std::int32_t notches = GetMouseWheelNotches();
    if (TheInput.IsButtonPushed(Button::Cancel | Button::Menu | Button::MouseRight)) {
        Leave(TheInput.IsButtonPushed(Button::MouseRight));
    } else if (TheInput.IsButtonPushed(Button::Confirm | Button::MouseLeft)) {
        if (m_page + 1 < static_cast<std::int32_t>(m_pages.size())) {
            TurnPage(1);
        } else {
            Leave(TheInput.IsButtonPushed(Button::MouseLeft));
        }
    } else if (notches > 0 || TheInput.IsButtonPushed(Button::Left | Button::Up | Button::PreviousPage)) {
        TurnPage(-1);
    } else if (notches < 0 || TheInput.IsButtonPushed(Button::Right | Button::Down | Button::NextPage)) {
        TurnPage(1);
    }
}

void CTWork_SkillDetailsDialog::TurnPage(std::int32_t step) {
    const std::int32_t page = m_page + step;
    if (page >= 0 && page < static_cast<std::int32_t>(m_pages.size())) {
        m_page = page;
        PlaySystemSe(SystemSe::FocusMoved);
        MayFail(ShowPageNumber());
    }
}

void CTWork_SkillDetailsDialog::Leave(bool byMouse) {
    if (m_byMouse) {
        *m_byMouse = byMouse;
    }
    PlaySystemSe(SystemSe::Cancel);
    Close();
}

// Drawing.

void CTWork_SkillDetailsDialog::DrawContent(std::uint16_t alpha) {
    DrawText(m_name, alpha);
    if (!m_pages.empty()) {
        DrawText(*m_pages[static_cast<std::size_t>(m_page)], alpha);
    }
    if (m_pages.size() > 1) {
        DrawText(m_pageNumber, alpha);
    }
    DrawText(m_enchants, alpha);
    MayFail(DrawPictures(alpha));
}

void CTWork_SkillDetailsDialog::DrawText(SText& text, std::uint16_t alpha) {
    const RECT& rect = GetRect();
    text.field.SetPosition(rect.left + (rect.Width() - Width) / 2, rect.top + text.y);
    MayFail(text.field.Draw(alpha));
}

HRESULT CTWork_SkillDetailsDialog::DrawPictures(std::uint16_t alpha) {
    constexpr std::int32_t PictureDistance = 150, PropertyDistance = 19, LineBelowName = 30, TurnsEnd = 34;
    constexpr const SPicturePlace* Pictures[] = {&Art::SkillType, &Art::SkillTarget, &Art::SkillTiming,
                                                 &Art::SkillDuration};
    const std::int32_t top = GetRect().top;
    m_sprites.SetTexture(&m_resource.GetCommon());
    TRY(m_sprites.SetBlend(GsBlendNormal));
    DrawTitleLine(m_sprites, {Left, top + Top + LineBelowName}, Width, alpha);
    if (m_shown.skill) {
        std::int32_t x = Left;
        for (const SPicturePlace* const picture : Pictures) {
            TRY(m_sprites.AddSimple(x, top + m_picturesY, picture->place, alpha));
            x += PictureDistance;
        }
        const SSkillDuration duration = ClassifySkillValue(*m_shown.skill);
        if (duration.kind == SSkillDuration::Turns) {
            TRY(GsSpriteDrawNumber(m_sprites, x - PictureDistance + TurnsEnd, top + m_picturesY + 2, White, alpha,
                                   Art::Abilities::Digits, GsNumberRight, duration.turns));
        }
        x = Left;
        for (std::size_t property = 0; property < SkillPropertyCount; ++property) {
            if (TestSkillProperty(*m_shown.skill, property)) {
                TRY(m_sprites.AddSimple(x, top + m_picturesY + PictureHeight + 2,
                                        Art::Common::SkillProperty(static_cast<std::int32_t>(property)), alpha));
                x += PropertyDistance;
            }
        }
    }
    return m_sprites.FlushTo(TheGraphics);
}

}  // namespace

HRESULT OpenSkillDetailsDialog(TaskSlot& slot, CTaskInfo* parent, CStatusMenuResource& resource,
                               const SSkillDetails& details, bool* byMouse) {
    if (!details.item && !details.skill) {
        return LogFail(E_INVALIDARG);
    }
    SShown shown = details.item ? Describe(*details.item) : Describe(*details.skill);
    return CDialogWindow::Open(std::make_unique<CTWork_SkillDetailsDialog>(resource, std::move(shown), byMouse), slot,
                               parent, {details.movePriority, details.drawPriority});
}
