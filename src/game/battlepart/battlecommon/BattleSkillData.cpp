#include "battlecommon/BattleSkillData.h"

#include <algorithm>

#include "CharDataAccess.h"
#include "battlecommon/BattleCharInfo.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleSkill.h"

namespace {

using namespace SkillDataArt;

HRESULT DrawPiece(const RECT& source, std::int32_t x, std::int32_t y) {
    return BattleDrawOne(BattleImage::MenuPanel, BattlePiece(x - 1, y - 1, source), 255);
}
/// Nothing for a number that the table doesn't have.
template <std::size_t Count>
HRESULT DrawWord(const std::array<RECT, Count>& words, std::int32_t number, std::int32_t x, std::int32_t y) {
    const auto word = static_cast<std::size_t>(number);
    return word < Count ? DrawPiece(words[word], x, y) : S_OK;
}

/// What it does to the audience, and what it asks of it.
HRESULT DrawAudience(const SSkillData& skill, std::int32_t shift) {
    const CVTexture* const image = BattleGetImage(BattleImage::Digit);
    if (!image) {
        return S_OK;
    }
    CNumberSprite number;
    number.SetGlyphs(Digits);
    constexpr std::array<POINT, 4> places{{{484, 498}, {484, 521}, {542, 498}, {542, 521}}};
    const CCharSkillData::Shares changes = skill.shareChanges;
    for (std::size_t i = 0; i < places.size(); ++i) {
        TRY(number.DrawSignedNumber(TheBattleQuad, image, {places[i].x, places[i].y + shift, 255, NumberAlign::Right},
                                    changes[i], false));
    }
    TRY(number.DrawNumberScaled(TheBattleQuad, image, {457, 544 + shift}, skill.requiredApproval, 1));
    return number.DrawSignedNumber(TheBattleQuad, image, {477, 570 + shift, 255, NumberAlign::Right},
                                   skill.approvalChange, true);
}

HRESULT DrawCost(const CCharInfo& character, const SSkillData& skill, std::int32_t shift) {
    constexpr std::int32_t left = 688, distance = 17, places = 5, edge = 17;
    const auto id = static_cast<std::size_t>(CharDataGetCharId(character));
    const std::int32_t cost = skill.activePoints;
    for (std::int32_t i = 0; i < std::max(cost, places); ++i) {
        const bool isOwn = i < cost && id < CharPanelArt::Points.size();
        const RECT& source = isOwn ? CharPanelArt::Points[id] : CharPanelArt::EmptyPoint;
        TRY(BattleDrawOne(BattleImage::MenuPanel, {left + distance * i - 1, 454 + shift, edge, edge, source}, 255));
    }
    return DrawWord(CostKinds, skill.timing, left, 476 + shift);
}

/// The skill counts phases, of which each turn has two.
HRESULT DrawDuration(const SSkillData& skill, std::int32_t shift) {
    constexpr std::int32_t x = 688;
    const std::int32_t y = 498 + shift, turns = skill.own.duration / 2;
    const Duration word = (skill.flags & SkillFlag::Song) != 0 ? Lasting
                          : turns < 0                          ? Unlimited
                          : turns < 2                          ? Short
                                                               : Turns;
    TRY(DrawPiece(DurationWord(word), x, y));
    const CVTexture* const image = BattleGetImage(BattleImage::Digit);
    if (word != Turns || !image) {
        return S_OK;
    }
    CNumberSprite number;
    number.SetGlyphs(Digits);
    return number.DrawNumber(TheBattleQuad, image, {x + 15, y, 255, NumberAlign::Right}, turns);
}

}  // namespace

HRESULT BattleDrawSkillDataFrame(std::int32_t shift) {
    constexpr std::array<std::int32_t, 6> left{469, 492, 517, 537, 561, 586};
    constexpr std::array<std::int32_t, 4> right{469, 492, 517, 586};
    for (const std::int32_t y : left) {
        TRY(DrawPiece(Line, 312, y + shift));
    }
    for (const std::int32_t y : right) {
        TRY(DrawPiece(Line, 555, y + shift));
    }
    TRY(DrawPiece(Column, 316, 442 + shift));
    constexpr std::array<POINT, CaptionCount> captions{
        {{319, 452}, {319, 475}, {319, 498}, {319, 544}, {319, 570}, {567, 452}, {567, 475}, {567, 498}}};
    for (std::int32_t i = 0; i < CaptionCount; ++i) {
        const POINT& at = captions[static_cast<std::size_t>(i)];
        TRY(DrawPiece(Caption(i + 1), at.x, at.y + shift));
    }
    constexpr std::array<POINT, 4> styles{{{439, 498}, {439, 521}, {498, 498}, {498, 521}}};
    for (std::int32_t i = 0; i < 4; ++i) {
        const POINT& at = styles[static_cast<std::size_t>(i)];
        TRY(DrawPiece(CharPanelArt::Style(i), at.x, at.y + shift));
    }
    return S_OK;
}

HRESULT BattleDrawSkillData(const CCharInfo& character, const SSkillData& skill, std::int32_t shift) {
    TRY(DrawWord(Categories, skill.category, 437, 452 + shift));
    TRY(DrawWord(Targets, skill.targetType, 437, 476 + shift));
    TRY(DrawAudience(skill, shift));
    TRY(DrawCost(character, skill, shift));
    TRY(DrawDuration(skill, shift));
    return BattleDrawEffectBox(skill, 570, 524 + shift);
}

HRESULT BattleDrawCharStates(const CCharInfo* character) {
    constexpr std::int32_t rows = 5, distance = 20, top = 449, leftX = 160, rightX = 198;
    const SCharGrowth bonuses = character ? character->SumBuffBonuses() : SCharGrowth{};
    const std::array<std::int32_t, rows> values{bonuses.attack1, bonuses.attack2, bonuses.defence1, bonuses.defence2,
                                                bonuses.amplifier};
    const std::array<std::int32_t, rows> adjustments = BattleGetShownAdjustments(bonuses.guardRates);
    for (std::int32_t i = 0; i < rows; ++i) {
        const std::int32_t y = top + distance * i;
        TRY(BattleDrawOne(BattleImage::Icon, BattlePiece(leftX, y, BattleIcon(0, 20 + 20 * i)), 255));
        TRY(BattleDrawOne(BattleImage::Icon, BattlePiece(rightX, y, BattleIcon(40, 20 * i)), 255));
        TRY(BattleDrawChangeSign(values[static_cast<std::size_t>(i)], leftX + 18, y + 2));
        TRY(BattleDrawChangeSign(adjustments[static_cast<std::size_t>(i)], rightX + 18, y + 2));
    }
    if (!character || (character->status.effectFlags & SkillState::BindsOpponent) == 0) {
        return S_OK;
    }
    TRY(BattleDrawOne(BattleImage::Icon, BattlePiece(leftX, 559, BattleIcon(80, 100)), 255));
    return BattleDrawOne(BattleImage::Icon, BattlePiece(179, 556, BattleBoundBadge), 255);
}
