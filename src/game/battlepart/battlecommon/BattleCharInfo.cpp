#include "battlecommon/BattleCharInfo.h"

#include <algorithm>

#include "CharDataAccess.h"
#include "app/Log.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleObjects.h"
#include "battlecommon/BattleSkill.h"
#include "skillinfo/Explanation.h"

namespace {

constexpr std::array<std::uint32_t, 2> SideColors{0x62BDFF, 0xFF7864};
constexpr std::int32_t RowHeight = 91;

/// A heroine's colours behind her name, above and below.
struct SNameColors {
    std::uint32_t top, bottom;
};
constexpr std::array<SNameColors, 5> NameColors{
    {{0xAA000D, 0x060000}, {0x00A419, 0x000B02}, {0x009AAA, 0x000506}, {0x4E2B4A, 0x050205}, {0xBCA02C, 0x030303}}};

CCharSkillData* GetChosen(CBattleChar& character) {
    return character.IsFront() ? character.GetSelectedSkill() : character.GetSelectedSpecialSkill();
}
/// Not those of the continued skill, nor those of an item's skill.
bool ShowsCharges(CBattleChar& character, const CCharSkillData* shown) {
    return shown != character.GetActionSkill() && shown != character.GetContinuedSkill();
}

HRESULT DrawPiece(const RECT& source, std::int32_t x, std::int32_t y, std::uint8_t alpha,
                  std::uint32_t rgb = 0xFFFFFF) {
    SBattleSprite sprite = BattlePiece(x, y, source);
    sprite.rgb = rgb;
    return BattleDrawOne(BattleImage::MenuPanel, sprite, alpha);
}

// The header.

/// The fewer HP are left, the narrower are the colours behind the name. The quad is white afterwards.
HRESULT DrawNameGround(const CCharInfo& data, std::int32_t x, std::int32_t y, std::uint8_t alpha) {
    constexpr std::int32_t full = 286;
    const std::int32_t most = data.GetMaxHp(), left = x + 88;
    const bool isHidden = CharDataIsHpHidden(data) || most <= 0;
    const std::int32_t width = isHidden ? full : static_cast<std::int32_t>(std::int64_t{full} * data.GetHp() / most);
    TRY(BattleFillArea({left, y + 5, left + full, y + 23}, D3DCOLOR::Argb(alpha, 12, 16, 36)));
    const auto id = static_cast<std::size_t>(CharDataGetCharId(data));
    const SNameColors& colors = NameColors[std::min(id, NameColors.size() - 1)];
    TheBattleQuad.SetCornerColor(CSpriteQuad::TopLeft, {colors.top});
    TheBattleQuad.SetCornerColor(CSpriteQuad::TopRight, {colors.top});
    TheBattleQuad.SetCornerColor(CSpriteQuad::BottomLeft, {colors.bottom});
    TheBattleQuad.SetCornerColor(CSpriteQuad::BottomRight, {colors.bottom});
    TheBattleQuad.SetAlpha(alpha);
    const HRESULT hr = TheBattleQuad.DrawRect({left, y + 5, left + width, y + 23}, nullptr, {});
    TheBattleQuad.SetColor({0xFFFFFFFF});
    return hr;
}

/// On a side with a partner, only those who have it show theirs, and where all do, only the one in front.
bool ShowsHp(const CBattleChar& character, const CBattleCharInfo::SHeader& header) {
    const CBattleCtrl& ctrl = TheBattleCtrl();
    const std::int32_t side = header.place.side;
    if (header.isSingle) {
        return !ctrl.HasPartner(side) || character.partner;
    }
    return ctrl.HasFramePartner(side) ? character.partner != nullptr
                                      : !ctrl.HasSharedPartner(side) || header.place.slot == 0;
}

HRESULT DrawNameBar(const CBattleChar& character, const CBattleCharInfo::SHeader& header, std::int32_t x,
                    std::int32_t y) {
    TRY(DrawNameGround(*character.data, x, y, header.alpha));
    if (CharDataIsHpHidden(*character.data)) {
        return S_OK;
    }
    TRY(DrawPiece(CharPanelArt::Level, x + 88, y + 6, header.alpha));
    if (ShowsHp(character, header)) {
        TRY(DrawPiece(CharPanelArt::Hp, x + 215, y + 6, header.alpha));
        TRY(DrawPiece(CharPanelArt::Slash, x + 304, y + 6, header.alpha));
    }
    return S_OK;
}

HRESULT DrawLabels(std::int32_t side, bool heals, bool showsCharges, std::int32_t x, std::int32_t y,
                   std::uint8_t alpha) {
    using namespace CharPanelArt;
    constexpr Label attack[] = {Strength, Power1Behind, Power1, Power2Behind, Power2, Target, Preview1, Preview2};
    constexpr Label heal[] = {Strength, HealBehind, Heal, Target, PreviewHeal};
    constexpr Label charges[] = {Charges, ChargesSlash};
    const auto draw = [&](std::span<const Label> labels) -> HRESULT {
        for (const Label each : labels) {
            const SLabel& label = Labels[each];
            SBattleSprite sprite =
                BattlePiece(x + label.place.x - (side == 1 ? label.leftOnSide1 : 0), y + label.place.y, label.source);
            sprite.width = label.width > 0 ? label.width : sprite.width;
            TRY(BattleDrawOne(BattleImage::MenuPanel, sprite, alpha));
        }
        return S_OK;
    };
    TRY(draw(heals ? std::span<const Label>(heal) : attack));
    return showsCharges ? draw(charges) : S_OK;
}

/// Those of what the character has chosen.
HRESULT DrawRowLabels(CBattleChar* character, BattleRow row, std::int32_t side, std::int32_t x, std::int32_t y,
                      std::uint8_t alpha) {
    const CCharSkillData* const skill = character && character->data ? BattleGetShownSkill(*character, row) : nullptr;
    return skill ? DrawLabels(side, BattleShowsHealing(skill->skill.data), ShowsCharges(*character, skill), x, y, alpha)
                 : S_OK;
}

HRESULT DrawRowGround(std::int32_t side, std::int32_t x, std::int32_t y, std::uint8_t alpha) {
    const auto own = static_cast<std::size_t>(side);
    TRY(DrawPiece(CharPanelArt::RowTop, x - 1, y + 23, alpha, SideColors[own]));
    TRY(DrawPiece(CharPanelArt::Bands[own], x - 1, y + CharPanelArt::BandTop, alpha, SideColors[own]));
    return DrawPiece(CharPanelArt::Divider, x - 1, y + 19, alpha, SideColors[own]);
}

bool HasShownSkill(const SBattlePlace& place) {
    CBattleChar* const character = TheBattleCtrl().GetChar(place);
    return character && character->data && BattleGetShownSkill(*character, BattleRow::Skill);
}

/// A single character has up to four rows: what it can use from each place.
HRESULT DrawGround(CBattleChar* character, const CBattleCharInfo::SHeader& header, std::int32_t x, std::int32_t y) {
    const std::int32_t side = header.place.side, lean = side == 0 ? 15 : -15;
    const auto own = static_cast<std::size_t>(side);
    TRY(DrawPiece(CharPanelArt::Top, x - 1, y - 1, header.alpha, SideColors[own]));
    TRY(DrawPiece(CharPanelArt::Bands[own], x - 1, y + CharPanelArt::BandTop, header.alpha, SideColors[own]));
    const std::int32_t moreRows = header.isSingle ? 3 : header.hasItemRow ? 1 : 0;
    for (std::int32_t row = 1; row <= moreRows; ++row) {
        if (!header.isSingle || HasShownSkill({side, row})) {
            TRY(DrawRowGround(side, x + (header.isSingle ? lean : 0), y + RowHeight * row, header.alpha));
        }
    }
    if (!character) {
        return S_OK;
    }
    TRY(DrawNameBar(*character, header, x, y));
    TRY(DrawRowLabels(character, header.row, side, x, y, header.alpha));
    if (header.isSingle) {
        for (std::int32_t slot = 1; slot < BattleSlotCount; ++slot) {
            TRY(DrawRowLabels(TheBattleCtrl().GetChar(side, slot), BattleRow::Skill, side, x + lean,
                              y + RowHeight * slot, header.alpha));
        }
    } else if (header.hasItemRow) {
        TRY(DrawRowLabels(character, BattleRow::Item, side, x, y + RowHeight, header.alpha));
    }
    return S_OK;
}

HRESULT DrawStatus(const CBattleChar& character, const CBattleCharInfo::SHeader& header, std::int32_t x,
                   std::int32_t y) {
    const CCharInfo& data = *character.data;
    if (CharDataIsHpHidden(data)) {
        return S_OK;
    }
    TRY(BattleDrawNumber(MenuDigitArt::Plain, {x + 105, y + 6, header.alpha}, data.status.level));
    if (!ShowsHp(character, header)) {
        return S_OK;
    }
    TRY(BattleDrawNumber(MenuDigitArt::HpMost, {x + 312, y + 7, header.alpha}, data.GetMaxHp()));
    return BattleDrawNumber(MenuDigitArt::HpNow, {x + 303, y + 6, header.alpha, NumberAlign::Right},
                            static_cast<std::int32_t>(data.GetHp()), BattleNumber::Plain, data.GetHpColorArgb());
}

// A row.

/// Side 1 has the lower half further to the left.
struct SBody {
    POINT style{7, 4}, kind{28, 3}, name{48, 4}, strength{45, 29}, power1{134, 29}, power2{251, 29};
    POINT charges{343, 6}, mostCharges{369, 6};
    POINT points{41, 50}, target{162, 50}, summary{206, 50}, preview1{186, 68}, preview2{358, 68};
};
constexpr std::int32_t LowerHalfLeft = 31;

/// What else is to be known about a skill. The first six that apply are shown.
struct SProperty {
    RECT icon;
    bool (*applies)(const SSkillData& skill);
};
constexpr SProperty Properties[] = {
    {BattleIcon(40, 100), [](const SSkillData& skill) { return (skill.effects & SkillEffect::Breaks) != 0; }},
    {BattleSteadfastIcon, [](const SSkillData& skill) { return (skill.effects & SkillEffect::Steadfast) != 0; }},
    {BattleIcon(40, 140), [](const SSkillData& skill) { return (skill.effects & SkillEffect::NoReaction) != 0; }},
    {BattleIcon(40, 0), [](const SSkillData& skill) { return GetGuardPierce(skill) != 0; }},
    {BattleIcon(40, 20), [](const SSkillData& skill) { return GetDrain(skill) != 0; }},
    {BattleIcon(40, 40),
     [](const SSkillData& skill) {
         std::int32_t sum = 0;
         for (std::int32_t style = 0; style < CharPanelArt::StyleCount; ++style) {
             sum += GetGuardRate(skill, style);
         }
         return sum != 0;
     }},
    {BattleIcon(40, 60), [](const SSkillData& skill) { return GetReflect(skill) != 0; }},
    {BattleIcon(40, 80), [](const SSkillData& skill) { return GetAbsorb(skill) != 0; }},
    {BattleIcon(80, 0), [](const SSkillData& skill) { return skill.actorMove == 0; }},
    {BattleIcon(80, 20), [](const SSkillData& skill) { return skill.actorMove == 1; }},
    {BattleIcon(80, 60), [](const SSkillData& skill) { return skill.targetMove == 0; }},
    {BattleIcon(80, 40), [](const SSkillData& skill) { return skill.targetMove == 1; }},
    {BattleIcon(80, 100), [](const SSkillData& skill) { return (skill.states & SkillState::BindsOpponent) != 0; }},
    {BattleIcon(80, 80), [](const SSkillData& skill) { return (skill.states & SkillState::HoldsOwnSide) != 0; }},
    {BattleIcon(60, 80), [](const SSkillData& skill) { return (skill.attributes & 0x8000) != 0; }},
    {BattleIcon(60, 100),
     [](const SSkillData& skill) {
         const SkillTarget target = GetTargetType(skill);
         return target == SkillTarget::AllEnemies || target == SkillTarget::AllOwn || target == SkillTarget::Everyone;
     }},
};

HRESULT DrawProperties(const SSkillData& skill, std::int32_t x, std::int32_t y, std::uint8_t alpha) {
    constexpr std::int32_t left = 264, distance = 16, places = 6;
    std::int32_t count = 0;
    for (const SProperty& property : Properties) {
        if (count < places && property.applies(skill)) {
            TRY(BattleDrawOne(BattleImage::Icon, BattlePiece(x + left + distance * count++, y + 29, property.icon),
                              alpha));
        }
    }
    return S_OK;
}

HRESULT DrawPoints(const SSkillData& skill, std::int32_t x, std::int32_t y, std::uint8_t alpha) {
    constexpr std::int32_t places = 5, distance = 17;
    const auto style = static_cast<std::size_t>(skill.owner);
    const RECT& own = style < 4 ? CharPanelArt::Points[style] : CharPanelArt::EmptyPoint;
    for (std::int32_t i = 0; i < places; ++i) {
        TRY(DrawPiece(i < skill.activePoints ? own : CharPanelArt::EmptyPoint, x + distance * i - 1, y - 1, alpha));
    }
    return S_OK;
}

/// What it is, and how strong.
HRESULT DrawValues(const CCharSkillData& slot, std::int32_t x, std::int32_t y, std::uint8_t alpha) {
    constexpr SBody at;
    const SSkillData& skill = slot.skill.data;
    const std::int32_t style = skill.owner;
    if (style >= 0 && style < CharPanelArt::StyleCount) {
        TRY(DrawPiece(CharPanelArt::Style(style), x + at.style.x - 1, y + at.style.y - 1, alpha));
    }
    TRY(BattleDrawNumber(MenuDigitArt::Plain, {x + at.strength.x, y + at.strength.y, alpha, NumberAlign::Right},
                         skill.level));
    TRY(DrawPiece(CharPanelArt::Kind(slot.skill.GetKindGroup()), x + at.kind.x - 1, y + at.kind.y - 1, alpha));
    const std::uint32_t color = (slot.skill.GetKindColor() & 0xFFFFFF) | std::uint32_t{alpha} << 24;
    const std::int32_t left = x + at.name.x, top = y + at.name.y;
    TRY(BattleDrawGradient({left, top, left + 285, top + 18}, {color}, {0}));
    const SNumberPlace first{x + at.power1.x, y + at.power1.y, alpha, NumberAlign::Right};
    if (BattleShowsHealing(skill)) {
        return skill.atOnce.healPercent != 0
                   ? BattleDrawNumber(MenuDigitArt::Percent, first, skill.atOnce.healPercent, BattleNumber::Suffixed)
                   : BattleDrawNumber(MenuDigitArt::Percent, first, skill.atOnce.heal, BattleNumber::Signed);
    }
    TRY(BattleDrawNumber(MenuDigitArt::Percent, first, skill.atOnce.power1));
    return BattleDrawNumber(MenuDigitArt::Percent, {x + at.power2.x, y + at.power2.y, alpha, NumberAlign::Right},
                            skill.atOnce.power2);
}

}  // namespace

bool BattleShowsUsedItem(const CBattleChar& character) {
    return character.useItem && !character.Has(BattleCharFlag::Previewed);
}

CCharSkillData* BattleGetShownSkill(CBattleChar& character, BattleRow row) {
    CCharSkillData* const skill = row == BattleRow::Item           ? character.GetSelectedItem()
                                  : BattleShowsUsedItem(character) ? character.GetActionSkill()
                                                                   : GetChosen(character);
    return HoldsSkill(skill) ? skill : nullptr;
}

HRESULT BattleDrawNumber(MenuDigitArt::Set set, const SNumberPlace& place, std::int32_t value, BattleNumber form,
                         std::uint32_t argb) {
    const CVTexture* const image = BattleGetImage(BattleImage::Digit);
    if (!image) {
        return S_OK;
    }
    CNumberSprite number;
    number.SetGlyphs(MenuDigitArt::Sets[set]);
    TheBattleQuad.SetColor({argb});
    const HRESULT hr = form == BattleNumber::Signed ? number.DrawSignedNumber(TheBattleQuad, image, place, value, false)
                       : form == BattleNumber::Suffixed ? number.DrawNumberScaled(TheBattleQuad, image, place, value, 1)
                                                        : number.DrawNumber(TheBattleQuad, image, place, value);
    TheBattleQuad.SetColor({0xFFFFFFFF});
    return hr;
}

HRESULT BattleDrawDashes(MenuDigitArt::Set set, const SNumberPlace& place) {
    const CVTexture* const image = BattleGetImage(BattleImage::Digit);
    CNumberSprite number;
    number.SetGlyphs(MenuDigitArt::Sets[set]);
    return image ? number.DrawPlaceholder(TheBattleQuad, image, place) : S_OK;
}

bool BattleShowsHealing(const SSkillData& skill) {
    const SSkillAction& part = skill.atOnce;
    return (skill.flags & SkillFlag::Recovery) != 0 || ((skill.flags & SkillFlag::Guard) != 0 && part.power1 == 0 &&
                                                        part.power2 == 0 && (part.heal != 0 || part.healPercent != 0));
}

HRESULT BattleDrawPreviews(const CBattleChar& character, BattleRow row, const SSkillData& skill,
                           const SNumberPlace& first, const SNumberPlace& second) {
    if (BattleShowsHealing(skill)) {
        return BattleDrawNumber(MenuDigitArt::PreviewHeal, first,
                                row == BattleRow::Skill ? character.preview.heal : character.preview.guardHeal);
    }
    const BattlePair& values = row == BattleRow::Skill ? character.preview.attack : character.preview.guard;
    TRY(skill.atOnce.power1 != 0 ? BattleDrawNumber(MenuDigitArt::Preview1, first, values[0])
                                 : BattleDrawDashes(MenuDigitArt::Preview1, first));
    return skill.atOnce.power2 != 0 ? BattleDrawNumber(MenuDigitArt::Preview2, second, values[1])
                                    : BattleDrawDashes(MenuDigitArt::Preview2, second);
}

HRESULT CBattleCharInfo::DrawHeader(CBattleChar* character, const SHeader& header, std::int32_t x,
                                    std::int32_t y) const {
    if (!header.place.IsSingle()) {
        return LogFail(E_INVALIDARG);
    }
    if (character && !character->data) {
        return S_OK;
    }
    TRY(DrawGround(character, header, x, y));
    if (character) {
        constexpr std::uint32_t grey = 0x808080, white = 0xFFFFFF;
        const CCharInfo& data = *character->data;
        TRY(BattleDrawCell(BattleSmallFaces, CharDataGetFaceId(data), x + 5, y + 4, header.alpha,
                           character->IsDown() ? grey : white));
        TRY(BattleDrawCell(BattleSmallNames, CharDataGetNamePlateId(data), x + 140, y + 5, header.alpha));
        TRY(DrawStatus(*character, header, x, y));
    }
    return header.hasMarker ? DrawPiece(CharPanelArt::Marker, x, y, header.alpha) : S_OK;
}

HRESULT CBattleCharInfo::DrawPanel(CBattleChar* character, const SPanel& panel, std::int32_t x, std::int32_t y) {
    if (!panel.place.IsSingle()) {
        return LogFail(E_INVALIDARG);
    }
    const CCharSkillData* const slot =
        character && character->data ? BattleGetShownSkill(*character, panel.row) : nullptr;
    if (!slot) {
        return S_OK;
    }
    constexpr SBody at;
    const SSkillData& skill = slot->skill.data;
    const std::uint8_t alpha = panel.alpha;
    y += panel.isLower ? RowHeight : 0;
    const std::int32_t lowerX = x - (panel.place.side == 1 ? LowerHalfLeft : 0);
    STexts& texts = GetTexts(panel.place, panel.row);
    TRY(DrawValues(*slot, x, y, alpha));
    TRY(texts.name.Exists() ? texts.name.Draw(x + at.name.x, y + at.name.y, alpha) : S_OK);
    if (ShowsCharges(*character, slot)) {
        TRY(BattleDrawNumber(MenuDigitArt::Signed, {x + at.charges.x, y + at.charges.y, alpha, NumberAlign::Right},
                             slot->charges, BattleNumber::Plain, slot->GetChargeColorArgb()));
        TRY(BattleDrawNumber(MenuDigitArt::Signed,
                             {x + at.mostCharges.x, y + at.mostCharges.y, alpha, NumberAlign::Right},
                             slot->GetMaxCharges()));
    }
    TRY(DrawProperties(skill, x, y, alpha));
    TRY(DrawPoints(skill, lowerX + at.points.x, y + at.points.y, alpha));
    TRY(texts.summary.Exists() ? texts.summary.Draw(lowerX + at.summary.x, y + at.summary.y, alpha) : S_OK);
    if (skill.targetType >= 0 && skill.targetType < CharPanelArt::TargetWordCount) {
        TRY(DrawPiece(CharPanelArt::TargetWord(skill.targetType), lowerX + at.target.x - 1, y + at.target.y - 1,
                      alpha));
    }
    return BattleDrawPreviews(*character, panel.row, skill,
                              {lowerX + at.preview1.x, y + at.preview1.y, alpha, NumberAlign::Right},
                              {lowerX + at.preview2.x, y + at.preview2.y, alpha, NumberAlign::Right});
}

HRESULT CBattleCharInfo::DrawCharacter(CBattleChar& character, const SBattlePlace& place, POINT header, POINT body,
                                       std::uint8_t alpha) {
    const CBattleParam* const param = GetBattleParam();
    TRY(DrawHeader(&character,
                   {.place = place,
                    .alpha = alpha,
                    .hasItemRow = true,
                    .hasMarker = param && param->GetSideControlWord(place.side)},
                   header.x, header.y));
    for (const BattleRow row : {BattleRow::Skill, BattleRow::Item}) {
        TRY(DrawPanel(&character, {.place = place, .alpha = alpha, .row = row, .isLower = row == BattleRow::Item},
                      body.x, body.y));
        if (!character.data || !BattleGetShownSkill(character, row)) {
            TRY(DrawShade(row, body.x, body.y, alpha));
        }
    }
    return S_OK;
}

HRESULT CBattleCharInfo::DrawShade(BattleRow row, std::int32_t x, std::int32_t y, std::uint8_t strength) {
    constexpr std::int32_t darkest = 0x5C;
    const auto level = static_cast<std::uint8_t>(255 - (255 - darkest) * strength / 256);
    const D3DCOLOR color = D3DCOLOR::Argb(255, level, level, level);
    const bool isItem = row == BattleRow::Item;
    const std::int32_t top = y + (isItem ? 91 : 2);
    BattleSetMultiplyBlend();
    const HRESULT hr = BattleFillArea({x, top, x + 382, top + (isItem ? 86 : 84)}, color);
    TheBattleQuad.SetAlphaBlend();
    return hr;
}

HRESULT CBattleCharInfo::RefreshLabels() {
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
            TRY(RefreshLabels({side, slot}, BattleRow::Skill));
            TRY(RefreshLabels({side, slot}, BattleRow::Item));
        }
    }
    return S_OK;
}

HRESULT CBattleCharInfo::RefreshLabels(const SBattlePlace& place, BattleRow row) {
    if (!place.IsSingle()) {
        return LogFail(E_INVALIDARG);
    }
    STexts& texts = GetTexts(place, row);
    CBattleChar* const character = TheBattleCtrl().GetChar(place);
    const CCharSkillData* const slot = character && character->data ? BattleGetShownSkill(*character, row) : nullptr;
    if (!slot) {
        texts.name.Release();
        texts.summary.Release();
        return S_OK;
    }
    constexpr std::int32_t nameWidth = CharPanelArt::Labels[CharPanelArt::Charges].place.x - SBody{}.name.x;
    TRY(texts.name.Create(64, {.size = 16, .shadow = {1, 2}, .shadowAlpha = 224, .lineWidth = nameWidth}));
    TRY(texts.name.SetText(SkillDataGetName(slot->skill)));
    const SSkillExplanation* const explanation = slot->skill.explanation;
    if (!explanation) {
        texts.summary.Release();
        return S_OK;
    }
    TRY(texts.summary.Create(64, {.face = 0, .size = 14, .hasShadow = false}));
    return texts.summary.SetText(explanation->label.View());
}

void CBattleCharInfo::ReleaseLabels() {
    for (auto& row : m_texts) {
        for (STexts& texts : row) {
            texts.name.Release();
            texts.summary.Release();
        }
    }
}

void BattleRefreshPreviews() {
    const CBattleCtrl& ctrl = TheBattleCtrl();
    const auto findFirst = [&](std::int32_t side) {
        const CBattleSides::Places& places = ctrl.GetPlaces(side);
        const auto first = std::ranges::find_if(places, [](const CBattleChar* each) { return each != nullptr; });
        return first == places.end() ? nullptr : *first;
    };
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        CBattleChar* const foe = findFirst(OtherSide(side));
        for (CBattleChar* const character : ctrl.GetPlaces(side)) {
            if (character) {
                character->preview = {};
                character->PreviewOwnAction(foe, findFirst(side));
                character->PreviewIncoming(foe);
            }
        }
    }
}
