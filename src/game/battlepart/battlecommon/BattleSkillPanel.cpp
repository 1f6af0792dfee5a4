// One skill in detail, and the box of what it changes.
#include <span>

#include "app/Log.h"
#include "battlecommon/BattleCharInfo.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleSkill.h"

namespace {

struct SLayout {
    POINT name, tabs, values, adjustments, extra;
};
constexpr std::array<SLayout, 2> Layouts{{
    {{90, 0}, {0, 30}, {127, 62}, {127, 105}, {29, 105}},
    {{0, 0}, {0, 30}, {0, 62}, {0, 105}, {223, 105}},
}};
constexpr std::int32_t ColumnWidth = 36, NameFrameEnd = 257;

/// The name stands behind the sign of a steadfast skill.
std::int32_t GetNameLeft(const CCharSkillData* slot) {
    return IsSteadfast(slot) ? 21 : 6;
}

HRESULT DrawPiece(const RECT& source, std::int32_t x, std::int32_t y, std::uint8_t alpha) {
    return BattleDrawOne(BattleImage::MenuPanel, BattlePiece(x, y, source), alpha);
}
HRESULT DrawColumns(std::int32_t x, std::int32_t y, std::uint8_t alpha) {
    for (std::int32_t i = 0; i < 5; ++i) {
        TRY(DrawPiece(EffectBoxArt::Column(i), x + ColumnWidth * i, y, alpha));
    }
    return S_OK;
}
HRESULT DrawSigns(const std::array<std::int32_t, 5>& values, std::int32_t x, std::int32_t y, std::int32_t distance,
                  std::uint8_t alpha) {
    for (const std::int32_t value : values) {
        TRY(BattleDrawChangeSign(value, x, y, alpha));
        x += distance;
    }
    return S_OK;
}

std::array<std::int32_t, 5> SumChanges(const SSkillPart& part) {
    return {part.attack1 + part.attack1Percent, part.attack2 + part.attack2Percent,
            part.defence1 + part.defence1Percent, part.defence2 + part.defence2Percent, part.amplifier};
}

}  // namespace

HRESULT BattleDrawChangeSign(std::int32_t value, std::int32_t x, std::int32_t y, std::uint8_t alpha) {
    return DrawPiece(EffectBoxArt::Sign(value), x - 1, y - 1, alpha);
}

std::array<std::int32_t, 5> BattleGetShownAdjustments(std::span<const std::int16_t, 9> adjustments) {
    return {adjustments[0], adjustments[8], adjustments[1] + adjustments[2] + adjustments[3] + adjustments[4],
            adjustments[6], adjustments[7]};
}

HRESULT BattleDrawEffectBox(const SSkillData& skill, std::int32_t x, std::int32_t y, std::uint8_t alpha) {
    TRY(DrawPiece(EffectBoxArt::Frame, x - 1, y - 1, alpha));
    TRY(DrawPiece(EffectBoxArt::OpponentRow, x + 2, y + 23, alpha));
    TRY(DrawPiece(EffectBoxArt::OwnRow, x + 2, y + 42, alpha));
    TRY(DrawColumns(x + 38, y + 4, alpha));
    TRY(DrawSigns(SumChanges(skill.opponent), x + 53, y + 24, ColumnWidth, alpha));
    return DrawSigns(SumChanges(skill.own), x + 53, y + 43, ColumnWidth, alpha);
}

HRESULT CBattleSkillPanel::SetCharacter(CBattleChar* newCharacter, BattleRow newRow) {
    m_character = newCharacter;
    m_row = newRow;
    const CCharSkillData* const slot =
        newCharacter && newCharacter->data ? BattleGetShownSkill(*newCharacter, newRow) : nullptr;
    if (!slot) {
        m_name.Release();
        return S_OK;
    }
    TRY(m_name.Create(
        128, {.size = 17, .shadow = {1, 2}, .shadowAlpha = 224, .lineWidth = NameFrameEnd - GetNameLeft(slot)}));
    return m_name.SetText(slot->skill.data.name.View());
}

HRESULT CBattleSkillPanel::Draw(std::int32_t side, std::int32_t x, std::int32_t y, std::uint8_t alpha) {
    if (side != 0 && side != 1) {
        return LogFail(E_INVALIDARG);
    }
    const CCharSkillData* const slot =
        m_character && m_character->data ? BattleGetShownSkill(*m_character, m_row) : nullptr;
    if (!slot) {
        return S_OK;
    }
    const SSkillData& skill = slot->skill.data;
    const SLayout& at = Layouts[static_cast<std::size_t>(side)];
    TRY(DrawFrames(side, skill, x, y, alpha));
    const std::int32_t nameX = x + at.name.x, nameY = y + at.name.y + 3;
    if (IsSteadfast(slot)) {
        TRY(BattleDrawOne(BattleImage::Icon, BattlePiece(nameX + 5, nameY - 1, BattleSteadfastIcon), 255));
    }
    TRY(m_name.Exists() ? m_name.Draw(nameX + GetNameLeft(slot), nameY) : S_OK);
    const std::int32_t numberX = x + at.tabs.x, numberY = y + at.tabs.y + 5;
    TRY(BattleDrawPreviews(*m_character, m_row, skill, {numberX + 157, numberY, 255, NumberAlign::Right},
                           {numberX + 329, numberY, 255, NumberAlign::Right}));
    const auto& own = skill.own;
    TRY(DrawSigns({own.attack1, own.attack2, own.defence1, own.defence2, own.amplifier}, x + at.values.x + 53,
                  y + at.values.y + 24, ColumnWidth, alpha));
    return DrawSigns(BattleGetShownAdjustments(own.guardRates), x + at.adjustments.x + 26, y + at.adjustments.y + 8, 40,
                     alpha);
}

HRESULT CBattleSkillPanel::DrawFrames(std::int32_t side, const SSkillData& skill, std::int32_t x, std::int32_t y,
                                      std::uint8_t alpha) {
    using namespace EffectBoxArt;
    const SLayout& at = Layouts[static_cast<std::size_t>(side)];
    const auto drawFrame = [&](const POINT& place, std::int32_t middle, const RECT& frame) {
        return BattleDrawAll(BattleImage::MenuPanel, MakeBattleBar(-1, -1, middle, frame), alpha, x + place.x,
                             y + place.y);
    };
    TRY(drawFrame(at.name, 230, NameFrame));
    TRY(drawFrame(at.tabs, 320, TabFrame));
    const bool heals = BattleShowsHealing(skill);
    const auto drawTab = [&](CharPanelArt::Label label, std::int32_t left) {
        SBattleSprite tab = BattlePiece(x + at.tabs.x + left, y + at.tabs.y + 5, CharPanelArt::Labels[label].source);
        tab.width = CharPanelArt::Labels[label].width;
        return BattleDrawOne(BattleImage::MenuPanel, tab, alpha);
    };
    TRY(drawTab(heals ? CharPanelArt::PreviewHeal : CharPanelArt::Preview1, 4));
    TRY(heals ? S_OK : drawTab(CharPanelArt::Preview2, 176));

    const std::int32_t valuesX = x + at.values.x, valuesY = y + at.values.y;
    TRY(DrawPiece(FrameHead, valuesX - 1, valuesY - 1, alpha));
    TRY(DrawPiece(FrameLastRow, valuesX - 1, valuesY + 21, alpha));
    TRY(DrawPiece(OwnRow, valuesX + 1, valuesY + 23, alpha));
    TRY(DrawColumns(valuesX + 37, valuesY + 3, alpha));

    TRY(drawFrame(at.adjustments, 193, NameFrame));
    for (std::int32_t i = 0; i < 5; ++i) {
        TRY(BattleDrawOne(
            BattleImage::Icon,
            BattlePiece(x + at.adjustments.x + 6 + 40 * i, y + at.adjustments.y + 5, BattleIcon(40, 20 * i)), alpha));
    }
    if ((skill.states & SkillState::BindsOpponent) == 0) {
        return S_OK;
    }
    const std::int32_t extraX = x + at.extra.x, extraY = y + at.extra.y;
    TRY(BattleDrawAll(BattleImage::Icon, MakeBattleBar(-1, -1, 66, NameFrame), alpha, extraX, extraY));
    TRY(BattleDrawOne(BattleImage::Icon, BattlePiece(extraX + 5, extraY + 5, BattleIcon(80, 100)), alpha));
    return BattleDrawOne(BattleImage::Icon, BattlePiece(extraX + 33, extraY + 4, BattleBoundBadge), alpha);
}
