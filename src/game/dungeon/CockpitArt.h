// The pictures of the dungeon's cockpit, in "cockpit.wag": where each piece lies in them, and on the screen. The
// program cuts them with these tables, and the painter paints by them.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "base/Geometry.h"
#include "directgraphics/NumberSprite.h"

inline constexpr std::u16string_view CockpitPictures = u"cockpit.wag";

enum class CockpitImage : std::uint8_t {
    Atlas,
    Subtitles,
    Shutter,
    OmenShutter,
    Hints,
    Wall,    ///< It repeats behind the party.
    Passer,  ///< It passes in front of the wall, now and then.
    Portrait1,
    Portrait2,
    Portrait3,
    Portrait4,
    Exclamation,
};
inline constexpr std::size_t CockpitImageCount = 12;
/// `Wall` and `Passer` differ by place: %d is its number, and %s an "a" on an extra floor.
inline constexpr std::array<std::u16string_view, CockpitImageCount> CockpitImageNames{u"ダンジョンインターフェース.png",
                                                                                      u"ダンジョン_サブタイトル.png",
                                                                                      u"シャッター_01.png",
                                                                                      u"シャッター_02.png",
                                                                                      u"示唆文字.png",
                                                                                      u"du%02d_BG01%s.png",
                                                                                      u"du%02d_BG02%s.png",
                                                                                      u"D_演出06_Dalva_SHIBARI.png",
                                                                                      u"D_偽者_02_sarvelmk-II.png",
                                                                                      u"D_偽者_03_mirelMAX.png",
                                                                                      u"D_偽者_04_ottra.png",
                                                                                      u"dan_exc.png"};
inline constexpr std::u16string_view DefeatPicture = u"戦闘_敗北画面02.png";

struct SCockpitPiece {
    POINT position;
    RECT source;  ///< In its picture.
    float scaleX = 1, scaleY = 1;
};

namespace CockpitArt {

/// Where the party walks.
inline constexpr RECT Window{122, 7, 678, 129};

constexpr RECT Cell(std::int32_t left, std::int32_t top, std::int32_t width, std::int32_t height) {
    return {left, top, left + width, top + height};
}

// The frame of the window: its left end, its right end, and strips above and below. In the picture, the pieces for
// omens lie `OmenFrame` pixels lower.
inline constexpr float StripScale = 562.0f / 6;
inline constexpr std::array<SCockpitPiece, 4> Frame{{{{0, 0}, {123, 0, 245, 137}},
                                                     {{678, 0}, {0, 0, 122, 137}},
                                                     {{121, 0}, {247, 0, 253, 7}, StripScale},
                                                     {{121, 129}, {247, 129, 253, 137}, StripScale}}};
inline constexpr std::int32_t OmenFrame = 138;
/// Lights that run along the window, above and below: the usual look, and the one for omens.
inline constexpr std::array<RECT, 2> ScanLines{{{157, 480, 490, 483}, {157, 476, 490, 479}}};

inline constexpr RECT Lamp{353, 133, 465, 151};
inline constexpr std::array<POINT, 2> Lamps{{{6, 17}, {683, 17}}};
inline constexpr SCockpitPiece Warning{{4, 44}, {402, 153, 508, 208}};

/// "The map shows what things really are": the label, and the light that pulses over it.
inline constexpr RECT TruthLabel{382, 312, 503, 337}, LitTruthLabel{260, 312, 381, 337};
inline constexpr POINT TruthPosition{0, 103};
/// How long the luck lasts: a mark, "still", a number, and "steps".
inline constexpr SCockpitPiece LuckMark{{123, 103}, {260, 338, 310, 365}};
inline constexpr std::array<SCockpitPiece, 2> LuckIcons{
    {{{177, 113}, {311, 338, 336, 355}}, {{239, 111}, {337, 338, 354, 357}}}};

inline constexpr SCockpitPiece FloorIcon{{54, 136}, {1, 370, 19, 389}};
inline constexpr SCockpitPiece KeyLabel{{700, 102}, {24, 305, 65, 342}};
/// "Times", before the number of keys, and the names of three counts of battles: those since the last bonus battle,
/// bonus battles, and all.
inline constexpr std::array<SCockpitPiece, 4> ValueLabels{{{{744, 114}, {1, 356, 13, 369}},
                                                           {{700, 85}, {473, 207, 509, 228}},
                                                           {{700, 63}, {437, 207, 473, 228}},
                                                           {{700, 41}, {401, 207, 437, 228}}}};

inline constexpr RECT Shutter{0, 0, 256, 256};
inline constexpr float ShutterScaleX = 800.0f / 255, ShutterScaleY = 462.0f / 254;
inline constexpr POINT HintOffset{128, 148};  ///< From the shutter's corner.

// The members of the party, one below the other.
inline constexpr std::size_t Members = 4;
inline constexpr std::int32_t MemberHeight = 40;
inline constexpr std::array<SCockpitPiece, Members> Names{{{{640, 139}, {145, 392, 223, 411}},
                                                           {{640, 180}, {145, 412, 223, 431}},
                                                           {{640, 220}, {145, 432, 224, 451}},
                                                           {{640, 261}, {145, 452, 225, 471}}}};
/// For the first member: the plate, "HP", a slash, and "Lv".
inline constexpr std::array<SCockpitPiece, 4> Status{{{{609, 152}, {144, 484, 335, 512}},
                                                      {{621, 159}, {1, 305, 23, 321}},
                                                      {{718, 159}, {1, 339, 10, 355}},
                                                      {{739, 140}, {1, 322, 21, 338}}}};

/// The corners of the map.
inline constexpr RECT MapCorner{112, 284, 128, 300};
inline constexpr std::array<POINT, 4> MapCorners{{{9, 149}, {9, 357}, {216, 149}, {216, 357}}};

// The buttons, in the order of their commands. Each has four looks of the same size.
inline constexpr std::array<POINT, 6> Buttons{{{669, 368}, {718, 389}, {618, 389}, {669, 410}, {628, 329}, {712, 329}}};
enum ButtonLook : std::uint8_t { HoverGlow, Face, FaceOverlay, PressedGlow, ButtonLooks };
constexpr RECT Button(ButtonLook look, std::size_t button) {
    constexpr std::array<POINT, ButtonLooks> First{{{72, 392}, {0, 392}, {256, 153}, {328, 153}}};
    // The last two come first in the picture.
    const auto row = static_cast<std::int32_t>((button + 2) % Buttons.size());
    return Cell(First[look].x, First[look].y + 20 * row, 71, 20);
}

/// The floor's number across the screen: a band, "floor", a title, the name of the place's part, and two lines.
inline constexpr std::array<SCockpitPiece, 4> Banner{{{{0, 246}, {129, 279, 237, 387}, 800.0f / 108},
                                                      {{556, 300}, {427, 391, 456, 421}},
                                                      {{192, 266}, {254, 0, 438, 31}},
                                                      {{240, 300}, {260, 280, 490, 310}}}};
inline constexpr RECT BannerLine{145, 472, 478, 475};

/// In the picture of subtitles: four for each place. One of them is copied into the atlas, for the banner.
constexpr RECT Subtitle(std::int32_t place, std::int32_t stage) {
    return Cell(1, 1 + 31 * (4 * (place - 1) + stage), 230, 30);
}
inline constexpr std::int32_t HintCount = 4;
constexpr RECT Hint(std::int32_t row) {
    return Cell(0, 128 * row, 511, 127);
}

constexpr CNumberSprite::Glyphs MakeDigits(const RECT& zero, std::int32_t distance, std::int32_t advance) {
    CNumberSprite::Glyphs glyphs{};
    for (std::int32_t n = 0; n < 10; ++n) {
        glyphs[static_cast<std::size_t>(n)] = {Cell(zero.left + n * distance, zero.top, zero.Width(), zero.Height()),
                                               advance};
    }
    return glyphs;
}
inline constexpr CNumberSprite::Glyphs ValueDigits = [] {
    CNumberSprite::Glyphs glyphs = MakeDigits({1, 285, 12, 300}, 11, 9);
    glyphs[1].source = {13, 285, 24, 300};
    return glyphs;
}();
inline constexpr CNumberSprite::Glyphs BannerDigits = MakeDigits({224, 392, 243, 419}, 20, 17);
inline constexpr CNumberSprite::Glyphs HpDigits = MakeDigits({401, 229, 412, 244}, 11, 9);
inline constexpr CNumberSprite::Glyphs LuckDigits = MakeDigits({355, 338, 367, 355}, 12, 10);

inline constexpr std::array<POINT, Members> Portraits{{{106, 0}, {246, 0}, {386, 0}, {526, 0}}};
inline constexpr std::array<POINT, Members> Exclamations{{{202, 80}, {342, 80}, {482, 80}, {622, 80}}};

}  // namespace CockpitArt
