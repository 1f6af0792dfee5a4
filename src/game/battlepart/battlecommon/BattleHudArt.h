// Where the displays of a running battle lie in their pictures, and on the screen. Tables of two hold side 0, which
// stands on the right, and side 1.
#pragma once

#include "battlecommon/BattleArt.h"

/// The Active Points, in "Btl_MainState.png".
namespace ActPointArt {
inline constexpr std::array<RECT, 2> Frames{BattleCell(0, 200, 96, 21), BattleCell(0, 224, 96, 21)};
inline constexpr std::array<RECT, 2> Labels{BattleCell(0, 180, 96, 17), BattleCell(160, 180, 96, 17)};
/// By the character's id. The last one is also that of a free point.
inline constexpr std::array<RECT, 6> Markers{BattleCell(100, 160, 17, 17), BattleCell(100, 180, 17, 17),
                                             BattleCell(100, 200, 17, 17), BattleCell(100, 220, 17, 17),
                                             BattleCell(120, 200, 17, 17), BattleCell(120, 160, 17, 17)};
inline constexpr RECT FreeMarker = Markers.back();
inline constexpr RECT LineUpMarker = BattleCell(120, 180, 17, 17);  ///< Paid for a change of the line-up.
}  // namespace ActPointArt

/// In "Btl_MainState.png", the digits in "Btl_Digit.png".
namespace ApprovalArt {
inline constexpr std::int32_t Width = 680;
inline constexpr SBattleBar Frame = MakeBattleBar(0, 0, 638, BattleCell(0, 100, 96, 40));
inline constexpr std::array<RECT, 2> Parts{BattleCell(100, 100, 24, 20), BattleCell(132, 100, 24, 20)};
inline constexpr CNumberSprite::Glyphs Digits = [] {
    CNumberSprite::Glyphs glyphs = MakeBattleDigits(BattleCell(0, 56, 32, 24), 28);
    glyphs[CNumberSprite::Suffix] = {BattleCell(320, 56, 36, 24), 32};
    return glyphs;
}();
}  // namespace ApprovalArt

namespace AudienceArt {
inline constexpr std::int32_t Width = 400;
inline constexpr SBattleBar Frame = MakeBattleBar(0, 0, 358, BattleCell(0, 52, 96, 40));
inline constexpr std::array<RECT, 4> Parts{BattleCell(100, 52, 24, 20), BattleCell(132, 52, 24, 20),
                                           BattleCell(100, 76, 24, 20), BattleCell(132, 76, 24, 20)};
inline constexpr CNumberSprite::Glyphs Digits = [] {
    CNumberSprite::Glyphs glyphs = MakeBattleDigits(BattleCell(0, 36, 16, 20), 16);
    glyphs[CNumberSprite::Suffix] = {BattleCell(160, 36, 16, 20), 16};
    return glyphs;
}();
}  // namespace AudienceArt

/// Frames and bars in "Btl_MainState.png", labels and digits in "Btl_Digit.png".
namespace CockpitArt {
inline constexpr std::array<RECT, 2> FrameCells{BattleCell(96, 0, 96, 52), BattleCell(0, 0, 96, 52)};
inline constexpr std::array<SBattleBar, 2> Frames{{
    {{{471, 26, 32, 52, {96, 0, 128, 52}},
      {502, 26, 267, 52, {128, 0, 160, 52}},
      {769, 26, 32, 52, {160, 0, 192, 52}}}},
    {{{-1, 26, 32, 52, {0, 0, 32, 52}}, {30, 26, 267, 52, {32, 0, 64, 52}}, {297, 26, 32, 52, {64, 0, 96, 52}}}},
}};
inline constexpr RECT HpLabel = BattleCell(192, 0, 32, 20), Slash = BattleCell(160, 0, 20, 16);
inline constexpr std::array<RECT, 2> BarCells{BattleCell(196, 0, 48, 16), BattleCell(196, 16, 48, 16)};
inline constexpr CNumberSprite::Glyphs Digits = MakeBattleDigits(BattleCell(0, 0, 16, 20), 14);
inline constexpr RECT Overflow = BattleCell(196, 0, 16, 20);  ///< For numbers that have no room.
}  // namespace CockpitArt

namespace BackyardArt {
inline constexpr std::array<RECT, 2> FrameCells{BattleCell(0, 140, 64, 16), BattleCell(64, 140, 64, 16)};
inline constexpr RECT GaugeCell = BattleCell(0, 156, 96, 8), BarCell = BattleCell(0, 168, 96, 8);
inline constexpr RECT Slash = BattleCell(132, 20, 12, 16);
inline constexpr CNumberSprite::Glyphs Digits = MakeBattleDigits(BattleCell(0, 20, 12, 16), 10);
inline constexpr RECT Overflow = BattleCell(120, 20, 12, 16);
constexpr SBattleBar Frame(std::int32_t side) {
    const std::int32_t left = FrameCells[static_cast<std::size_t>(side)].left;
    return {{{0, 0, 32, 16, {left, 140, left + 32, 156}},
             {32, 0, 185, 16, {left + 16, 140, left + 48, 156}},
             {217, 0, 32, 16, {left + 32, 140, left + 64, 156}}}};
}
}  // namespace BackyardArt

/// Digits that jump, in "Btl_Digit.png".
namespace DamageArt {
struct SDigits {
    RECT cell;           ///< Of the first one; the others follow in rows.
    std::int32_t inRow;  ///< Digits until the next row begins.
    std::int32_t advance;
    std::int32_t second;  ///< Left edge of the next row.

    constexpr RECT Find(std::int32_t digit) const {
        const bool isBelow = digit >= inRow;
        const std::int32_t left = isBelow ? second + (digit - inRow) * cell.Width() : cell.left + digit * cell.Width();
        return BattleCell(left, cell.top + (isBelow ? cell.Height() : 0), cell.Width(), cell.Height());
    }
};
/// Damage large, medium and small, then healing in the same sizes.
inline constexpr std::array<SDigits, 6> Digits{{
    {BattleCell(0, 80, 56, 80), 9, 52, 0},
    {BattleCell(112, 240, 32, 32), 10, 28, 0},
    {BattleCell(176, 36, 16, 20), 10, 14, 0},
    {BattleCell(56, 160, 56, 80), 8, 52, 0},
    {BattleCell(112, 272, 32, 32), 10, 28, 0},
    {BattleCell(336, 36, 16, 20), 10, 14, 0},
}};
}  // namespace DamageArt

/// A frame behind the face of a character, in "Btl_MainState.png".
inline constexpr RECT BattleFacePlate = BattleCell(160, 116, 96, 40);

namespace PosChangeArt {
inline constexpr std::array<RECT, 3> Labels{BattleCell(160, 52, 96, 20), BattleCell(160, 72, 96, 20),
                                            BattleCell(160, 92, 52, 24)};
}  // namespace PosChangeArt

/// In "Btl_Digit.png".
namespace PhaseStateArt {
inline constexpr RECT Plate = BattleCell(0, 320, 172, 40);
inline constexpr std::array<RECT, 7> Labels{BattleCell(144, 360, 144, 29), BattleCell(0, 444, 144, 29),
                                            BattleCell(0, 360, 144, 29),   BattleCell(0, 472, 144, 29),
                                            BattleCell(144, 388, 144, 29), BattleCell(0, 388, 144, 29),
                                            BattleCell(0, 416, 144, 29)};
}  // namespace PhaseStateArt

/// In "Btl_MainState.png".
namespace SkillNameArt {
inline constexpr SBattleBar Plate = MakeBattleBar(-1, -1, 205, BattleCell(160, 156, 96, 24));
}  // namespace SkillNameArt

/// In "Btl_EffectStr.png".
namespace ChangePhaseArt {
inline constexpr std::array<RECT, 2> Bands{BattleCell(449, 128, 14, 64), BattleCell(481, 128, 14, 64)};
/// Two words of 80 pixels, one below the other.
inline constexpr std::array<RECT, 2> Words{BattleCell(256, 192, 256, 160), BattleCell(256, 352, 256, 160)};
}  // namespace ChangePhaseArt

/// What skills do, in "Btl_EffectStr.png".
namespace EffectWordArt {
inline constexpr std::int32_t Count = 33;
constexpr RECT Find(std::int32_t word) {
    return BattleCell(128 * (word / 16), 32 * (word % 16), 128, 32);
}
}  // namespace EffectWordArt

inline constexpr RECT FumbleCell = BattleCell(172, 304, 256, 54);  ///< In "Btl_Digit.png".

/// A title in "BTSong.png" over a strip in "BTSongGra.png".
namespace SongArt {
struct SSong {
    std::int32_t track;
    std::int32_t stripTop, titleTop;
};
inline constexpr std::array<SSong, 8> Songs{
    {{49, 0, 0}, {47, 0, 0}, {50, 0, 32}, {52, 224, 64}, {54, 96, 96}, {55, 192, 128}, {56, 32, 160}, {57, 160, 192}}};
}  // namespace SongArt
