#include "CharaInfoWindow.h"

#include <algorithm>

#include "CharDataAccess.h"
#include "StatusMenuArt.h"
#include "charinfo/CharInfo.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"
#include "systemoption/SystemInf.h"

namespace {

namespace Art = StatusMenuArt::Members;

constexpr std::uint16_t EmptyAlpha = 200;

const RECT& GetBand(const CCharInfo* character) {
    const std::int32_t heroine = character ? CharDataGetCharId(*character) : -1;
    return heroine >= 0 && static_cast<std::size_t>(heroine) < Art::Bands.size()
               ? Art::Bands[static_cast<std::size_t>(heroine)]
               : Art::GreyBand;
}

/// How far the HP and the slash give way to a maximum of more than four digits.
std::int32_t GetHpShift(const CCharInfo& character) {
    std::int32_t shift = 0;
    for (std::int32_t more = character.GetMaxHp() / 10'000; more > 0; more /= 10) {
        shift += StatusMenuArt::Common::LargeDigits.digits[0].advance;
    }
    return shift;
}

}  // namespace

std::size_t FindNextMember(const StatusMenuMembers& members, std::size_t current, bool backward) {
    const std::size_t step = backward ? members.size() - 1 : 1;
    std::size_t next = current;
    do {
        next = (next + step) % members.size();
    } while (next != current && !members[next].character);
    return next;
}

POINT CCharaInfoWindow::GetCorner(std::size_t place) {
    const auto n = static_cast<std::int32_t>(place);
    return {n % 2 * Size.cx, n / 2 * Size.cy};
}

HRESULT CCharaInfoWindow::Create(const CStatusMenuResource& resource, POINT corner, SIZE size) {
    m_resource = &resource;
    m_corner = corner;
    m_window.SetRect(RectAt(corner, size));
    return m_window.Create(resource.GetCommon());
}

HRESULT CCharaInfoWindow::Create(const CStatusMenuResource& resource, std::size_t place) {
    m_place = place;
    return Create(resource, GetCorner(place), Size);
}

HRESULT CCharaInfoWindow::CreateCompact(const CStatusMenuResource& resource, POINT corner) {
    constexpr std::uint32_t Long = 1000;
    m_isCompact = true;
    m_window.Open();
    m_window.Update(Long);
    return Create(resource, corner, CompactSize);
}

HRESULT CCharaInfoWindow::Draw(CGsSprite& sprites, const SStatusMenuMember& member, std::uint16_t light) {
    if (!m_window.IsVisible()) {
        return S_OK;
    }
    const RECT area = m_window.GetRect();
    sprites.SetTexture(&m_resource->GetMemberPictures());
    TRY(sprites.SetBlend(GsBlendNormal));
    TRY(sprites.AddQuad(area.left, area.top, area.Width(), area.Height(), GetBand(member.character), White,
                        member.character ? 255 : EmptyAlpha));
    if (member.character && !m_window.IsMoving()) {
        TRY(DrawPicture(sprites, member, light));
        TRY(DrawNumbers(sprites, *member.character));
        TRY(sprites.FlushTo(TheGraphics));
        if (m_resource->GetNameSize(member.pictures).cx == 0) {
            TRY(WriteName(*member.character));
        }
    }
    TRY(sprites.FlushTo(TheGraphics));
    return m_window.Draw();
}

/// What lies behind the member in a large panel.
HRESULT CCharaInfoWindow::DrawGround(CGsSprite& sprites) const {
    constexpr std::uint16_t Faint = 80;
    constexpr POINT Badge{2, 128};
    const Art::SDecoration& decoration = Art::Decorations[m_place];
    TRY(sprites.AddSimple(m_corner.x + decoration.at.x, m_corner.y + decoration.at.y, decoration.piece, Faint));
    TRY(sprites.AddSimple(m_corner.x + Badge.x, m_corner.y + Badge.y,
                          m_place == 0 ? Art::FirstBadge : Art::OtherBadge));
    return sprites.FlushTo(TheGraphics);
}

HRESULT CCharaInfoWindow::DrawPicture(CGsSprite& sprites, const SStatusMenuMember& member, std::uint16_t light) const {
    constexpr std::int32_t NameTop = 4, CompactTop = 50;  // of the picture
    constexpr POINT NextLevel{35, 266};
    const std::int32_t nameEnd = m_isCompact ? 434 : 297;
    const std::int32_t slashX = (m_isCompact ? 267 : 212) - GetHpShift(*member.character);
    const struct {
        POINT at;
        const RECT& piece;
    } words[] = {{m_isCompact ? POINT{226, 45} : POINT{166, 45}, Art::Level},
                 {m_isCompact ? POINT{67, 109} : POINT{12, 237}, Art::Hp},
                 {{slashX, m_isCompact ? 109 : 237}, Art::Slash}};
    const auto [x, y] = m_corner;
    if (!m_isCompact) {
        TRY(DrawGround(sprites));
    }
    TRY(sprites.FlushTo(TheGraphics));
    if (light > 0) {
        TRY(GsFillRect(TheGraphics, m_window.GetRect(), {}, White, light, GsBlendAdd));
    }

    sprites.SetTexture(&m_resource->GetMemberPictures());
    const POINT picture = Art::Pictures[member.pictures], name = Art::Names[member.pictures];
    const SIZE nameSize = m_resource->GetNameSize(member.pictures);
    TRY(sprites.AddSimple(x, y,
                          m_isCompact
                              ? StatusMenuArt::Piece(picture.x, picture.y + CompactTop, Art::Picture.cx, CompactSize.cy)
                              : StatusMenuArt::Piece(picture.x, picture.y, Art::Picture.cx, Art::Picture.cy)));
    const std::int32_t bandTop = m_isCompact ? 107 : 235, bandHeight = m_isCompact ? 31 : Art::NameBand.Height();
    TRY(sprites.AddQuad(x, y + bandTop, m_window.GetRect().Width(), bandHeight, Art::NameBand));
    if (!m_isCompact) {
        TRY(sprites.AddSimple(x + NextLevel.x, y + NextLevel.y, Art::NextLevel));
    }
    if (nameSize.cx > 0) {
        TRY(sprites.AddSimple(x + nameEnd - nameSize.cx, y + NameTop,
                              StatusMenuArt::Piece(name.x, name.y, nameSize.cx, nameSize.cy)));
    }
    for (const auto& word : words) {
        TRY(sprites.AddSimple(x + word.at.x, y + word.at.y, word.piece));
    }
    return sprites.FlushTo(TheGraphics);
}

HRESULT CCharaInfoWindow::DrawNumbers(CGsSprite& sprites, const CCharInfo& character) const {
    using StatusMenuArt::Common::LargeDigits, StatusMenuArt::Common::SmallDigits;
    constexpr POINT NextLevel{287, 267};
    const D3DCOLOR state{character.GetHpColorArgb()};
    const std::int32_t hpX = (m_isCompact ? 263 : 208) - GetHpShift(character);
    const struct {
        POINT at;
        std::int64_t value;
        COLORREF color = White;
    } numbers[] = {{m_isCompact ? POINT{331, 45} : POINT{271, 45}, character.status.level},
                   {{hpX, m_isCompact ? 110 : 238}, character.GetHp(), state.WithoutAlpha()},
                   {m_isCompact ? POINT{343, 110} : POINT{288, 238}, character.GetMaxHp()}};
    sprites.SetTexture(&m_resource->GetCommon());
    for (const auto& number : numbers) {
        TRY(GsSpriteDrawNumber(sprites, m_corner.x + number.at.x, m_corner.y + number.at.y, number.color, 255,
                               LargeDigits, GsNumberRight, number.value));
    }
    if (!m_isCompact) {
        const SCharLevelInfo level = character.GetLevelInfo();
        TRY(GsSpriteDrawNumber(sprites, m_corner.x + NextLevel.x, m_corner.y + NextLevel.y, White, 255, SmallDigits,
                               GsNumberRight, std::max(level.threshold - level.exp, 0)));
    }
    return S_OK;
}

HRESULT CCharaInfoWindow::WriteName(const CCharInfo& character) {
    constexpr POINT At{100, 8};
    constexpr std::uint32_t GlyphEdge = 128;
    constexpr std::uint16_t NameSize = 26;
    if (!m_name) {
        m_name = std::make_unique<SName>();
        TRY(m_name->glyphs.Init(TheGraphics, {{GlyphEdge}}));
        TRY(m_name->field.Init(TheGraphics));
        TRY(m_name->glyphs.Attach(m_name->field));
        TRY(m_name->field.SetSize(Size.cx - At.x, Size.cy));
        m_name->field.SetPosition(m_corner.x + At.x, m_corner.y + At.y);
    }
    if (std::exchange(m_name->of, &character) != &character) {
        TRY(m_name->field.SetText({.text = CharDataGetName(character),
                                   .size = NameSize,
                                   .style = {.quality = TheSystemInf.GetTextQuality()}}));
    }
    return m_name->field.Draw();
}
