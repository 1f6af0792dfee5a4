#include "savedatawindow/SaveDataContent.h"

#include <algorithm>
#include <array>

#include "app/Log.h"
#include "app/PlayTime.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/GsCopy.h"
#include "gameres/GameRes.h"
#include "savecontrol/SaveThumbnail.h"
#include "savecontrol/SaveTime.h"
#include "savedatawindow/SaveDataInfo2.h"
#include "systemoption/SystemInf.h"

namespace {

constexpr std::uint32_t ImageEdge = 128;
constexpr std::uint32_t GlyphTextureEdge = 512;
constexpr RECT ImageArea{0, 0, SaveThumbnailWidth, SaveThumbnailHeight};
constexpr float PictureScale = 1.2f;

constexpr SIZE TextSize{220, 72};
constexpr POINT TextCorner{126, 8};
constexpr std::int32_t DateY = 72;
constexpr std::uint16_t CharacterSize = 12;

constexpr COLORREF AutomaticColor{0xB4FFB4};
/// By SLocalSaveHeader::spare, which is 0 in all saves of this program.
constexpr std::array KindColors{COLORREF{0xFFFFFF}, COLORREF{0x00FFFF}, COLORREF{0x0080FF}};

std::u16string TitleText(const CSaveDataInfo2& record, std::u16string_view label) {
    const SLocalSaveHeader& header = record.info.header;
    if (!record.HasHeader()) {
        return std::u16string(label);
    }
    return header.bits != 0 ? Format(u"%s [%s]\n%s\n%s", label, GameResGetDifficultyLabel(header.difficulty),
                                     header.title, header.comment)
                            : Format(u"%s\n%s\n%s", label, header.title, header.comment);
}

std::u16string PlayTimeText(const SLocalSaveHeader& header) {
    const SPlayTime time = SplitPlayTime(header.playTime);
    return Format(u"%4u小時 %2u分 %2u秒", time.hours, time.minutes, time.seconds);
}

std::u16string DateText(const SLocalSaveHeader& header) {
    const SYSTEMTIME time = SaveTimeToSystemTime(header.saveTime);
    return Format(u"%4u年 %2u月 %2u日  %2u時 %2u分 %2u秒", time.year, time.month, time.day, time.hour, time.minute,
                  time.second);
}

}  // namespace

STextFieldString SaveWindowText(std::u16string_view text, std::uint16_t size, std::uint32_t placement, COLORREF color) {
    STextCharStyle style;
    style.color = color;
    style.flags = TextStyleFlag::Outline;
    style.quality = TheSystemInf.GetTextQuality();
    style.outlineX = 1;
    style.outlineY = 1;
    return {.text = text, .face = 0, .size = size, .style = style, .placement = placement};
}

HRESULT CSaveDataContent::Init() {
    TRY(m_image.CreateSystemMemory(TheGraphics, ImageEdge));
    TRY(TheGraphics.CreateVTextureFromImage(m_picture, m_image));
    TRY(m_glyphs.Init(TheGraphics, {{GlyphTextureEdge}}));
    for (CTextField* const field : {&m_title, &m_playTime, &m_date}) {
        TRY(field->Init(TheGraphics));
        TRY(field->SetSize(TextSize.cx, TextSize.cy));
        field->SetFlags(TextFieldFlag::RoomForOutline);
        TRY(m_glyphs.Attach(*field));
    }
    TRY(m_title.SetSize(TextSize.cx, DateY - TextCorner.y));
    return S_OK;
}

void CSaveDataContent::ClearTexts() {
    for (CTextField* const field : {&m_title, &m_playTime, &m_date}) {
        field->Clear();
    }
}

HRESULT CSaveDataContent::Show(const CSaveDataInfo2& record, std::u16string_view label, bool isManual) {
    TRY(GsCopySurfaceToTexture(m_image, 0, 0, record.info.thumbnail));
    MayFail(m_picture->Update(true));
    return SetTexts(record, label, isManual);
}

HRESULT CSaveDataContent::SetTexts(const CSaveDataInfo2& record, std::u16string_view label, bool isManual) {
    const SLocalSaveHeader& header = record.info.header;
    const COLORREF color =
        isManual ? KindColors[std::min<std::size_t>(header.spare, KindColors.size() - 1)] : AutomaticColor;
    ClearTexts();
    TRY(m_title.SetText(SaveWindowText(TitleText(record, label), CharacterSize, TextPlacement::Default, color)));
    TRY(m_title.KeepToBox());
    if (!record.HasHeader()) {
        return S_OK;
    }
    TRY(m_playTime.SetText(SaveWindowText(PlayTimeText(header), CharacterSize, TextPlacement::End, color)));
    return m_date.SetText(SaveWindowText(DateText(header), CharacterSize, TextPlacement::End, color));
}

void CSaveDataContent::DrawPicture(POINT at, std::uint16_t alpha) const {
    MayFail(GsDrawTexture(TheGraphics, std::nullopt, at.x, at.y, m_picture.get(), ImageArea,
                          {.scaleX = PictureScale, .scaleY = PictureScale}, White, alpha));
}

void CSaveDataContent::DrawTexts(POINT slot, std::uint16_t alpha) {
    const std::int32_t x = slot.x + TextCorner.x;
    m_title.SetPosition(x, slot.y + TextCorner.y);
    m_playTime.SetPosition(x, slot.y + TextCorner.y);
    m_date.SetPosition(x, slot.y + DateY);
    for (CTextField* const field : {&m_title, &m_playTime, &m_date}) {
        MayFail(field->Draw(alpha));
    }
}
