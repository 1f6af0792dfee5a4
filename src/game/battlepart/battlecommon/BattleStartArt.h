// The banner with which a battle begins, and the panel that says what a victory asks for.
#pragma once

#include <string_view>

#include "battlecommon/BattleArt.h"

namespace BattleStartArt {
inline constexpr std::size_t ImageCount = 5;
/// In "bsstr.wag". The second row is for the modes 2, which is the dungeon's, and 4.
inline constexpr std::array<std::array<std::u16string_view, ImageCount>, 2> Names{
    {{u"str001_01.png", u"str001_02.png", u"str001_03.png", u"str001_04.png", u"str001_05.png"},
     {u"str002_01.png", u"str002_02.png", u"str001_03.png", u"str001_04.png", u"str001_05.png"}}};
inline constexpr std::array<std::int32_t, ImageCount> Middles{250, 550, 175, 400, 625};
inline constexpr std::int32_t MiddleY = 278;
}  // namespace BattleStartArt

/// In a picture of "btr.wag".
namespace VictoryArt {
inline constexpr std::u16string_view Name = u"BTL_VictoryCondition.png";
inline constexpr RECT Frame = BattleCell(0, 0, 364, 120);
inline constexpr RECT Condition = BattleCell(0, 120, 172, 25), QuestCondition = BattleCell(0, 245, 172, 25);
inline constexpr RECT ApprovalLabel = BattleCell(0, 270, 269, 24);
inline constexpr CNumberSprite::Glyphs Digits = [] {
    CNumberSprite::Glyphs glyphs{};
    for (std::int32_t n = 0; n < 10; ++n) {
        glyphs[static_cast<std::size_t>(n)] = {BattleCell(14 * ((n + 9) % 10), 294, 14, 22), 12};
    }
    return glyphs;
}();
}  // namespace VictoryArt
