#include "CharaInfoWindow.h"

#include <algorithm>

#include "CharDataAccess.h"
#include "StatusMenuArt.h"
#include "charinfo/CharInfo.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"

namespace {

namespace Art = StatusMenuArt::Members;

constexpr std::uint16_t EmptyAlpha = 200;

const RECT& GetBand(const CCharInfo* character) {
    const std::int32_t heroine = character ? CharDataGetCharId(*character) : -1;
    return heroine >= 0 && static_cast<std::size_t>(heroine) < Art::Bands.size()
               ? Art::Bands[static_cast<std::size_t>(heroine)]
               : Art::GreyBand;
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

HRESULT CCharaInfoWindow::Create(const CStatusMenuResource& resource, std::size_t place) {
    m_resource = &resource;
    m_place = place;
    m_corner = GetCorner(place);
    m_window.SetRect({m_corner.x, m_corner.y, m_corner.x + Size.cx, m_corner.y + Size.cy});
    return m_window.Create(resource.GetCommon());
}

HRESULT CCharaInfoWindow::Draw(CGsSprite& sprites, const SStatusMenuMember& member, std::uint16_t light) {
    if (!m_window.IsVisible()) {
        return S_OK;
    }
    const RECT area = m_window.GetRect();
    sprites.SetTexture(&m_resource->GetMembers());
    TRY(sprites.SetBlend(GsBlendNormal));
    TRY(sprites.AddQuad(area.left, area.top, area.Width(), area.Height(), GetBand(member.character), White,
                        member.character ? 255 : EmptyAlpha));
    if (member.character && !m_window.IsMoving()) {
        TRY(DrawPicture(sprites, member, light));
        TRY(DrawNumbers(sprites, *member.character));
    }
    TRY(sprites.FlushTo(TheGraphics));
    return m_window.Draw();
}

HRESULT CCharaInfoWindow::DrawPicture(CGsSprite& sprites, const SStatusMenuMember& member, std::uint16_t light) const {
    constexpr std::uint16_t Faint = 80;
    constexpr std::int32_t NameEnd = 297, NameTop = 4;
    constexpr POINT Badge{2, 128}, NameBand{0, 235}, Level{166, 45}, Hp{12, 237}, Slash{164, 237}, NextLevel{35, 266};
    const auto [x, y] = m_corner;
    const Art::SDecoration& decoration = Art::Decorations[m_place];
    TRY(sprites.AddSimple(x + decoration.at.x, y + decoration.at.y, decoration.piece, Faint));
    TRY(sprites.AddSimple(x + Badge.x, y + Badge.y, m_place == 0 ? Art::FirstBadge : Art::OtherBadge));
    TRY(sprites.FlushTo(TheGraphics));
    if (light > 0) {
        TRY(GsFillRect(TheGraphics, m_window.GetRect(), {}, White, light, GsBlendAdd));
    }

    sprites.SetTexture(&m_resource->GetMembers());
    const POINT picture = Art::Pictures[member.pictures], name = Art::Names[member.pictures];
    const SIZE nameSize = m_resource->GetNameSize(member.pictures);
    TRY(sprites.AddSimple(x, y, StatusMenuArt::Piece(picture.x, picture.y, Art::Picture.cx, Art::Picture.cy)));
    TRY(sprites.AddQuad(x + NameBand.x, y + NameBand.y, Size.cx, Art::NameBand.Height(), Art::NameBand));
    if (nameSize.cx > 0) {
        TRY(sprites.AddSimple(x + NameEnd - nameSize.cx, y + NameTop,
                              StatusMenuArt::Piece(name.x, name.y, nameSize.cx, nameSize.cy)));
    }
    TRY(sprites.AddSimple(x + Level.x, y + Level.y, Art::Level));
    TRY(sprites.AddSimple(x + Hp.x, y + Hp.y, Art::Hp));
    TRY(sprites.AddSimple(x + Slash.x, y + Slash.y, Art::Slash));
    TRY(sprites.AddSimple(x + NextLevel.x, y + NextLevel.y, Art::NextLevel));
    return sprites.FlushTo(TheGraphics);
}

HRESULT CCharaInfoWindow::DrawNumbers(CGsSprite& sprites, const CCharInfo& character) const {
    using StatusMenuArt::Common::LargeDigits, StatusMenuArt::Common::SmallDigits;
    const D3DCOLOR state{character.GetHpColorArgb()};
    const SCharLevelInfo level = character.GetLevelInfo();
    const struct {
        POINT at;
        std::int64_t value;
        COLORREF colour = White;
        const SGsNumberCells& digits = LargeDigits;
    } numbers[] = {{{271, 45}, character.status.level},
                   {{164, 238}, character.GetHp(), COLORREF::Rgb(state.Red(), state.Green(), state.Blue())},
                   {{288, 238}, character.GetMaxHp()},
                   {{287, 267}, std::max(level.threshold - level.exp, 0), White, SmallDigits}};
    sprites.SetTexture(&m_resource->GetCommon());
    for (const auto& number : numbers) {
        TRY(GsSpriteDrawNumber(sprites, m_corner.x + number.at.x, m_corner.y + number.at.y, number.colour, 255,
                               number.digits, GsNumberRight, number.value));
    }
    return S_OK;
}
