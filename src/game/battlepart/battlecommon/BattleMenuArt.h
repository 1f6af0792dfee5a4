// The pieces of the battle menus. Panels and their signs lie in "Btl_MenuPanel.png", buttons in "Btl_MenuBtn.png".
#pragma once

#include "battlecommon/BattleArt.h"

/// What a character is and will do: a header, and below it a row for its skill and one for its battle item.
namespace CharPanelArt {
inline constexpr std::int32_t SeenHeight = 111;  ///< The next one, below it, covers the rest.
inline constexpr RECT Top = BattleCell(0, 0, 384, 75);
inline constexpr std::array<RECT, 2> Bands{BattleCell(0, 75, 384, 48), BattleCell(0, 123, 384, 48)};  ///< By side.
inline constexpr std::int32_t BandTop = 72;
inline constexpr RECT RowTop = BattleCell(0, 24, 384, 50), Divider = BattleCell(0, 0, 384, 6);
inline constexpr RECT Marker = BattleCell(456, 48, 24, 24);

inline constexpr RECT Level = BattleCell(40, 252, 40, 20), Hp = BattleCell(40, 272, 24, 20);
inline constexpr RECT Slash = BattleCell(64, 272, 12, 20);

/// Where a row names its values. "Behind": a small plate below the word.
enum Label : std::uint8_t {
    Strength,
    Power1Behind,
    Power1,
    Power2Behind,
    Power2,
    HealBehind,
    Heal,
    Charges,
    ChargesSlash,
    Target,
    Preview1,
    Preview2,
    PreviewHeal,
    LabelCount,
};
struct SLabel {
    POINT place;
    RECT source;
    std::int32_t width = 0;        ///< Other than in the picture.
    std::int32_t leftOnSide1 = 0;  ///< So much further to the left.
};
inline constexpr std::array<SLabel, LabelCount> Labels{{
    {{8, 52}, Level},
    {{53, 48}, BattleCell(438, 256, 40, 24)},
    {{57, 53}, BattleCell(40, 172, 40, 20)},
    {{150, 48}, BattleCell(438, 280, 40, 24)},
    {{154, 53}, BattleCell(40, 192, 40, 20)},
    {{53, 48}, BattleCell(438, 304, 40, 24)},
    {{57, 53}, BattleCell(40, 212, 40, 20)},
    {{300, 30}, BattleCell(40, 232, 40, 20)},
    {{342, 31}, Slash},
    {{127, 74}, BattleCell(0, 284, 40, 16), 0, 31},
    {{34, 92}, BattleCell(306, 412, 80, 20), 76, 31},
    {{205, 92}, BattleCell(306, 432, 80, 20), 76, 31},
    {{34, 92}, BattleCell(306, 452, 80, 20), 76, 31},
}};

// Signs of a skill.
constexpr RECT Style(std::int32_t style) {
    return BattleCell(400 + 20 * style, 96, 20, 20);
}
inline constexpr std::int32_t StyleCount = 5;
constexpr RECT Kind(std::int32_t group) {
    return BattleCell(400 + 24 * group, 136, 24, 24);
}
constexpr RECT TargetWord(std::int32_t type) {
    return BattleCell(type / 7 * 40, 300 + type % 7 * 20, 40, 20);
}
inline constexpr std::int32_t TargetWordCount = 13;
/// Active Points, by whose they are. Those of nobody are empty.
inline constexpr std::array<RECT, 5> Points{BattleCell(400, 116, 20, 20), BattleCell(420, 116, 20, 20),
                                            BattleCell(440, 116, 20, 20), BattleCell(460, 116, 20, 20),
                                            BattleCell(472, 136, 20, 20)};
inline constexpr RECT EmptyPoint = BattleCell(480, 116, 20, 20);
}  // namespace CharPanelArt

/// What a skill changes: a sign in each column, for up, down or nothing.
namespace EffectBoxArt {
inline constexpr RECT Less = BattleCell(400, 48, 16, 16), More = BattleCell(400, 64, 16, 16);
inline constexpr RECT Same = BattleCell(400, 80, 16, 16);
constexpr const RECT& Sign(std::int32_t value) {
    return value < 0 ? Less : value > 0 ? More : Same;
}
inline constexpr RECT Frame = BattleCell(0, 440, 228, 64);
inline constexpr RECT FrameHead = BattleCell(0, 440, 228, 22), FrameLastRow = BattleCell(0, 481, 228, 23);
inline constexpr RECT OpponentRow = BattleCell(0, 172, 40, 16), OwnRow = BattleCell(0, 188, 40, 16);
constexpr RECT Column(std::int32_t column) {
    return BattleCell(0, 204 + 16 * column, 40, 16);
}
inline constexpr RECT TabFrame = BattleCell(438, 172, 48, 32), NameFrame = BattleCell(438, 204, 48, 28);
}  // namespace EffectBoxArt

/// The data of the skill under the cursor.
namespace SkillDataArt {
inline constexpr std::array<RECT, 13> Targets{
    BattleCell(248, 332, 60, 20),  BattleCell(192, 172, 118, 20), BattleCell(192, 192, 118, 20),
    BattleCell(192, 212, 118, 20), BattleCell(192, 232, 118, 20), BattleCell(192, 252, 118, 20),
    BattleCell(192, 272, 118, 20), BattleCell(192, 292, 118, 20), BattleCell(192, 312, 118, 20),
    BattleCell(192, 332, 56, 20),  BattleCell(192, 352, 118, 20), BattleCell(192, 372, 118, 20),
    BattleCell(192, 392, 118, 20)};
inline constexpr std::array<RECT, 8> Categories{BattleCell(0, 0, 0, 0),        BattleCell(310, 172, 128, 20),
                                                BattleCell(310, 192, 128, 20), BattleCell(310, 212, 128, 20),
                                                BattleCell(310, 232, 128, 20), BattleCell(310, 252, 128, 20),
                                                BattleCell(310, 272, 128, 20), BattleCell(310, 292, 128, 20)};
inline constexpr std::array<RECT, 7> CostKinds{
    BattleCell(80, 332, 96, 20), BattleCell(80, 352, 96, 20),  BattleCell(80, 372, 96, 20), BattleCell(80, 392, 96, 20),
    BattleCell(80, 412, 96, 20), BattleCell(192, 412, 96, 20), BattleCell(288, 472, 96, 20)};
enum Duration : std::uint8_t { Turns, Lasting, Short, Unlimited, DurationCount };
constexpr RECT DurationWord(Duration duration) {
    return BattleCell(386, 412 + 20 * duration, 103, 20);
}
/// 1 category, 2 target, 3 changes of the audience, 4 approval needed, 5 approval changed, 6 points, 7 when they are
/// paid, 8 how long it lasts.
constexpr RECT Caption(std::int32_t number) {
    return BattleCell(80, 152 + 20 * number, 112, 20);
}
inline constexpr std::int32_t CaptionCount = 8;
inline constexpr RECT Line = BattleCell(0, 508, 248, 4), Column = BattleCell(384, 0, 7, 152);
inline constexpr CNumberSprite::Glyphs Digits = [] {
    CNumberSprite::Glyphs glyphs = MakeBattleDigits(BattleCell(288, 432, 12, 20), 8);
    glyphs[CNumberSprite::Suffix] = {BattleCell(432, 432, 16, 20), 12};
    glyphs[CNumberSprite::Plus] = {BattleCell(420, 432, 12, 20), 8};
    glyphs[CNumberSprite::Minus] = {BattleCell(408, 432, 12, 20), 8};
    return glyphs;
}();
}  // namespace SkillDataArt

/// Numbers on the panels, in "Btl_Digit.png".
namespace MenuDigitArt {
enum Set : std::uint8_t { HpNow, HpMost, Plain, Percent, Signed, Preview1, Preview2, PreviewHeal, SetCount };

/// A 1 is narrower than the others.
constexpr CNumberSprite::Glyphs MakeSet(const RECT& zero, std::int32_t advance) {
    CNumberSprite::Glyphs glyphs = MakeBattleDigits(zero, advance);
    glyphs[1].advance = advance - 2;
    return glyphs;
}
constexpr CNumberSprite::Glyphs WithSigns(CNumberSprite::Glyphs glyphs, const RECT& minus, const RECT& suffix = {}) {
    glyphs[CNumberSprite::Minus] = {minus, glyphs[0].advance};
    glyphs[CNumberSprite::Suffix] = {suffix, suffix.Width() > 0 ? glyphs[0].advance : 0};
    return glyphs;
}
inline constexpr CNumberSprite::Glyphs PlainDigits = MakeSet(BattleCell(288, 432, 12, 20), 10);
inline constexpr RECT SmallMinus = BattleCell(408, 432, 12, 20);
constexpr CNumberSprite::Glyphs MakePreview(std::int32_t top) {
    return WithSigns(MakeSet(BattleCell(288, top, 20, 24), 12), BattleCell(488, top, 20, 24));
}
inline constexpr std::array<CNumberSprite::Glyphs, SetCount> Sets{
    MakeSet(BattleCell(368, 56, 12, 20), 9),
    MakeSet(BattleCell(160, 20, 11, 16), 9),
    PlainDigits,
    WithSigns(PlainDigits, SmallMinus, BattleCell(432, 432, 16, 20)),
    WithSigns(PlainDigits, SmallMinus),
    MakePreview(360),
    MakePreview(384),
    MakePreview(408),
};
}  // namespace MenuDigitArt

/// Buttons and lists, in "Btl_MenuBtn.png".
namespace MenuButtonArt {
/// At rest, with the focus, pressed and out of use.
struct SLooks {
    RECT normal, hover, pressed, disabled;
};
inline constexpr RECT Nothing = BattleCell(0, 0, 1, 1);
constexpr SLooks Column(std::int32_t x, std::int32_t y) {
    const auto look = [&](std::int32_t number) { return BattleCell(x, y + 32 * number, 112, 32); };
    return {look(0), look(1), look(2), look(2)};
}
constexpr SLooks WithDisabled(SLooks looks, const RECT& disabled) {
    looks.disabled = disabled;
    return looks;
}
/// Start, the two tabs, giving up, and the old line-up.
inline constexpr std::array<SLooks, 5> Commands{WithDisabled(Column(0, 0), Nothing), Column(224, 0), Column(112, 0),
                                                WithDisabled(Column(112, 96), BattleCell(112, 192, 112, 32)),
                                                WithDisabled(Column(224, 96), Nothing)};
inline constexpr SBattleBar Bar{{{-1, 552, 32, 49, {104, 252, 136, 301}},
                                 {31, 552, 738, 49, {136, 252, 168, 301}},
                                 {769, 552, 32, 49, {168, 252, 200, 301}}}};

/// What one character can do: at rest, and below it with the focus.
constexpr RECT Order(std::int32_t number, bool isLit) {
    return BattleCell(336, 48 * number + (isLit ? 24 : 0), 176, 24);
}
inline constexpr std::int32_t OrderCount = 7;
/// Up and down, each at rest and below it with the focus.
constexpr RECT Arrow(std::int32_t number, bool isLit) {
    return BattleCell(104 + 20 * number, isLit ? 324 : 304, 20, 20);
}
inline constexpr RECT Separator = BattleCell(96, 224, 8, 152), Highlight = BattleCell(104, 224, 192, 28);
inline constexpr RECT Ground = BattleCell(0, 224, 96, 166);  ///< Of the panels at the bottom, as three pieces.

// The question who reacts.
inline constexpr RECT DecisionPanel = BattleCell(104, 344, 200, 32);
inline constexpr std::array<RECT, 2> Accept{BattleCell(200, 272, 92, 20),
                                            BattleCell(200, 252, 92, 20)};  ///< Lit second.
inline constexpr std::array<RECT, 2> Decline{BattleCell(200, 312, 92, 20), BattleCell(200, 292, 92, 20)};
inline constexpr RECT GuideBand = BattleCell(0, 438, 96, 24);
inline constexpr std::array<RECT, 3> GuideWords{BattleCell(0, 390, 120, 16), BattleCell(0, 406, 176, 16),
                                                BattleCell(0, 422, 176, 16)};
}  // namespace MenuButtonArt

/// Heads of the heroines, in "Btl_CmdFace.png".
constexpr RECT BattleCommandFace(std::int32_t number) {
    return BattleCell(number % 2 * 156, number / 2 * 156, 156, 151);
}
inline constexpr std::int32_t BattleCommandFaceCount = 4;
