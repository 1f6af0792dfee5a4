// What a battle has brought, in the pictures of "btr.wag". Positions are on the screen, but those in a member's panel
// count from its corner.
#pragma once

#include <string_view>

#include "battlecommon/BattleArt.h"

namespace ResultArt {
inline constexpr std::int32_t Edge = 1024;
/// For each mode of battles.
inline constexpr std::array<std::u16string_view, 5> Names{
    u"BTL_Result001.png", u"BTL_Result001.png", u"BTL_Result002.png", u"BTL_Result001.png", u"BTL_Result003.png"};
inline constexpr RECT Background = BattleCell(0, 0, 800, 600);

// The audience.
inline constexpr POINT Gauge{65, 84};
inline constexpr std::array<RECT, 2> GaugeParts{BattleCell(404, 664, 24, 24), BattleCell(436, 664, 24, 24)};

inline constexpr POINT Stamp{673, 96};
inline constexpr RECT WonStamp = BattleCell(512, 620, 176, 176), LostStamp = BattleCell(688, 620, 176, 176);

// Members, each in a panel of its own.
inline constexpr std::int32_t PortraitCount = 4;
inline constexpr std::array<POINT, 4> Members{{{36, 162}, {36, 224}, {36, 284}, {36, 345}}};
constexpr RECT Portrait(std::int32_t number) {
    return BattleCell(820, 144 + 60 * number, 76, 60);
}
constexpr RECT Name(std::int32_t number) {
    return BattleCell(820, 36 * number, 144, 36);
}
inline constexpr std::array<SBattleSprite, 6> Panel{{{246, 2, 36, 28, {896, 144, 932, 172}},
                                                     {386, 2, 76, 28, {896, 172, 972, 200}},
                                                     {266, 30, 56, 28, {932, 144, 988, 172}},
                                                     {341, 31, 32, 28, {400, 620, 432, 648}},
                                                     {373, 31, 319, 28, {432, 620, 464, 648}},
                                                     {692, 31, 32, 28, {464, 620, 496, 648}}}};
inline constexpr SBattleSprite ExpBar{347, 36, 371, 16, {404, 648, 428, 664}};
inline constexpr POINT NameOffset{80, 13}, LevelOffset{280, 2}, ToNextOffset{586, 5}, GainOffset{615, 10};
inline constexpr POINT LevelUpOffset{84, 5};
inline constexpr RECT LevelUp = BattleCell(820, 384, 161, 40);

inline constexpr POINT Money{676, 409};
inline constexpr std::array<POINT, 8> Drops{
    {{45, 492}, {293, 492}, {541, 492}, {45, 519}, {293, 519}, {541, 519}, {45, 546}, {293, 546}}};

// More that was dropped.
inline constexpr SBattleSprite ExtraBand{0, 212, 800, 128, {4, 780, 30, 908}};
inline constexpr SBattleSprite ExtraBanner{265, 226, 288, 44, {32, 780, 320, 824}};
inline constexpr std::array<POINT, 4> ExtraDrops{{{158, 281}, {426, 281}, {156, 308}, {426, 308}}};

// Digits.
inline constexpr CNumberSprite::Glyphs ShareDigits = [] {
    CNumberSprite::Glyphs glyphs = MakeBattleDigits(BattleCell(0, 620, 32, 24), 28);
    glyphs[CNumberSprite::Suffix] = {BattleCell(320, 620, 36, 24), 33};
    return glyphs;
}();
inline constexpr CNumberSprite::Glyphs MoneyDigits = [] {
    CNumberSprite::Glyphs glyphs = MakeBattleDigits(BattleCell(0, 712, 20, 28), 16);
    glyphs[CNumberSprite::GroupSign] = {BattleCell(200, 712, 20, 28), 16};
    return glyphs;
}();
inline constexpr CNumberSprite::Glyphs GainDigits = MakeBattleDigits(BattleCell(0, 672, 12, 16), 10);
inline constexpr CNumberSprite::Glyphs ToNextDigits = MakeBattleDigits(BattleCell(0, 688, 16, 24), 14);
inline constexpr CNumberSprite::Glyphs LevelDigits = MakeBattleDigits(BattleCell(0, 644, 20, 28), 18);
}  // namespace ResultArt
