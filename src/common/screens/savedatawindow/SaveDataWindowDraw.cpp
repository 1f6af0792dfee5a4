// How the save screen looks.
#include <algorithm>

#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/Scene.h"
#include "savedatawindow/SaveDataWindowWork.h"
#include "systemoption/SystemInf.h"
#include "window/GameWindow.h"
#include "windowcontrol/ControlGuide.h"

namespace {

constexpr RECT SlotPanel{0, 19, 800, 517};
constexpr RECT ButtonPanel{0, 512, 800, 600};
constexpr std::int32_t LongestSlide = 10;
constexpr std::uint32_t Opaque = 255;
constexpr POINT PictureAt{3, 3};
constexpr POINT RuleAt{125, 62};
constexpr POINT FirstLampAt{6, 76};
constexpr std::int32_t LampDistance = 20;

}  // namespace

STaskResult CTWork_SaveDataWindow::Draw(CTaskInfo& /*task*/) {
    const CScene scene;
    if (!scene) {
        return TaskResult_Yield;
    }
    DrawFrames();
    DrawSprites();
    for (std::int32_t position = 0; position < SlotsOnPage; ++position) {
        DrawSlot(position);
    }
    MayFail(TheGraphics.SetPointSampling(0));
    MayFail(m_help.Draw(GetAlpha()));
    TheControlGuide.SetAlpha(GetAlpha());
    MayFail(TheControlGuide.Draw());
    if (m_state == State::Darkening) {
        MayFail(GsFillRect(TheGraphics, GameWindow::ClientRect, {}, Black, static_cast<std::uint16_t>(GetProgress())));
    }
    return TaskResult_Yield;
}

std::uint32_t CTWork_SaveDataWindow::GetProgress() const {
    return m_time * Opaque / AnimationTime;
}

std::uint16_t CTWork_SaveDataWindow::GetAlpha() const {
    const std::uint32_t alpha = m_state == State::Opening   ? GetProgress()
                                : m_state == State::Closing ? Opaque - GetProgress()
                                                            : Opaque;
    return static_cast<std::uint16_t>(alpha);
}

/// The slots come in from the left, the commands from below, tabs, modes and title from above, and each arrow from its
/// own side.
POINT CTWork_SaveDataWindow::GetSlide(std::uint16_t id) const {
    const std::int32_t slide = LongestSlide - GetAlpha() * LongestSlide / static_cast<std::int32_t>(Opaque);
    if (IsSlot(id) || id == PreviousItem) {
        return {-slide, 0};
    }
    if (id == NextItem) {
        return {slide, 0};
    }
    return {0, id >= QuitItem ? slide : -slide};
}

POINT CTWork_SaveDataWindow::GetCorner(std::uint16_t id) const {
    const RECT rect = GetItemRect(id);
    const POINT slide = GetSlide(id);
    return {rect.left + slide.x, rect.top + slide.y};
}

void CTWork_SaveDataWindow::DrawFrame(std::int32_t frame, const RECT& rect) {
    CPolyWindow& window = m_frames[static_cast<std::size_t>(frame)];
    window.SetPosition({rect.left, rect.top});
    window.SetSize({rect.Width(), rect.Height()});
    window.SetAlpha(static_cast<std::uint8_t>(GetAlpha()));
    MayFail(window.Draw(TheGraphics));
}

/// `rest` is the panel's place while the screen is open. To get there it grows from the screen's corner; when the
/// screen closes, it shrinks into its own corner.
void CTWork_SaveDataWindow::DrawPanel(const RECT& rest) {
    const std::int32_t share = GetAlpha();
    const auto part = [share](std::int32_t length) { return length * share / static_cast<std::int32_t>(Opaque); };
    const bool isOpening = m_state == State::Opening;
    const POINT corner{isOpening ? part(rest.left) : rest.left, isOpening ? part(rest.top) : rest.top};
    const RECT rect = SaveArt::Cell(corner.x, corner.y, {part(rest.Width()), part(rest.Height())});
    DrawFrame(SaveArt::PanelGround, rect);
    DrawFrame(SaveArt::PanelLine, rect);
}

void CTWork_SaveDataWindow::DrawFrames() {
    DrawPanel(SlotPanel);
    DrawPanel(ButtonPanel);
    const std::int32_t slotFrame = IsManualPage()       ? SaveArt::ManualSlot
                                   : m_page == AutoPage ? SaveArt::AutoSlot
                                                        : SaveArt::QuickSlot;
    for (std::uint16_t id = 0; id < ItemCount; ++id) {
        const GsUIF::CItem* const item = m_items->FindChild(id);
        if (!item) {
            continue;
        }
        const POINT corner = GetCorner(id);
        const RECT rect = SaveArt::Cell(corner.x, corner.y, item->GetSize());
        if (IsSlot(id)) {
            DrawFrame(slotFrame, rect);
        }
        if (item->HasFocus()) {
            DrawFrame(IsSlot(id) ? SaveArt::FocusedSlot : SaveArt::FocusedButton, rect);
        } else if (id >= QuitItem) {
            DrawFrame(SaveArt::Button, rect);
        }
    }
    TheGraphics.ApplyDefaultStates();
}

void CTWork_SaveDataWindow::AddSprite(POINT at, const RECT& cell, std::uint32_t alpha) {
    MayFail(m_sprite.AddSimple(at.x, at.y, cell, static_cast<std::uint16_t>(alpha)));
}

RECT CTWork_SaveDataWindow::GetButtonCell(std::uint16_t id) const {
    if (IsTab(id)) {
        return SaveArt::Tab(id - FirstTab, id - FirstTab == m_page);
    }
    if (id < FirstSlot) {
        return SaveArt::Mode(static_cast<std::int32_t>(m_modes.at(id)));
    }
    return id < PreviousItem ? SaveArt::CommandCell(id - QuitItem) : SaveArt::Arrow(id == NextItem);
}

void CTWork_SaveDataWindow::DrawSprites() {
    m_sprite.SetTexture(m_texture.get());
    for (std::uint16_t id = 0; id < ItemCount; ++id) {
        const POINT at = GetCorner(id);
        if (IsSlot(id)) {
            if (const CSaveDataInfo2& record = GetRecord(id - FirstSlot); !record.IsKnown() || !record.HasHeader()) {
                AddSprite({at.x + PictureAt.x, at.y + PictureAt.y}, SaveArt::NoPicture, GetAlpha());
            }
            AddSprite({at.x + RuleAt.x, at.y + RuleAt.y}, SaveArt::Rule, GetAlpha());
        } else if (HasItem(id)) {
            const std::int32_t pressed = m_isPressed[id] ? 1 : 0;
            AddSprite({at.x + pressed, at.y + pressed}, GetButtonCell(id), GetAlpha() / (IsDimmed(id) ? 2u : 1u));
        }
    }
    const RECT title = SaveArt::Title(static_cast<std::int32_t>(m_mode));
    const std::int32_t y = GetSlide(FirstMode).y;
    AddSprite({0, y}, title, GetAlpha());
    MayFail(m_sprite.AddQuad(title.Width(), y, GameWindow::ClientWidth - title.Width(), title.Height(),
                             RECT{title.right - SaveArt::TitleTail, title.top, title.right, title.bottom}, White,
                             GetAlpha()));
    MayFail(m_sprite.FlushTo(TheGraphics));
}

void CTWork_SaveDataWindow::DrawSlot(std::int32_t position) {
    const CSaveDataInfo2& record = GetRecord(position);
    if (!record.IsKnown()) {
        return;
    }
    CSaveDataContent& content = m_contents[static_cast<std::size_t>(position)];
    const bool isFaint = m_mode == SaveWindowMode::Load && !record.isUsable;
    const auto alpha = static_cast<std::uint16_t>(GetAlpha() / (isFaint ? 3 : 1));
    const POINT corner = GetCorner(static_cast<std::uint16_t>(FirstSlot + position));
    content.DrawTexts(corner, alpha);
    if (!record.HasHeader()) {
        return;
    }
    const POINT picture{corner.x + PictureAt.x, corner.y + PictureAt.y};
    MayFail(TheGraphics.SetConfiguredSampling(0));
    content.DrawPicture(picture, alpha);
    MayFail(TheGraphics.SetPointSampling(0));
    m_sprite.SetTexture(m_texture.get());
    if (static_cast<std::int32_t>(record.info.slot) == TheSystemInf.GetNewestSlot()) {
        AddSprite(picture, SaveArt::NewestBadge, GetAlpha() * m_blink.GetValue() / Opaque);
    }
    const std::uint32_t lamps = record.info.header.bits;
    for (std::int32_t lamp = 0; lamps != 0 && lamp < SaveArt::LampCount; ++lamp) {
        AddSprite({corner.x + FirstLampAt.x + LampDistance * lamp, corner.y + FirstLampAt.y},
                  SaveArt::Lamp(lamp, (lamps >> lamp & 1) != 0), alpha);
    }
    MayFail(m_sprite.FlushTo(TheGraphics));
}
