#include "AbilityDetails.h"

#include <algorithm>

#include "AbilityArt.h"
#include "EquipEffectGraph.h"
#include "GameTables.h"
#include "directgraphics/Graphics.h"
#include "skillinfo/AbilityTables.h"
#include "skillinfo/Explanation.h"
#include "systemoption/SystemInf.h"

namespace {

namespace Art = StatusMenuArt::Abilities;
using StatusMenuArt::Common::SmallDigits;

constexpr SIZE Size{782, 126};
constexpr std::int32_t Tops[] = {43, 448};

constexpr std::int32_t NeedName = 23, NeedLevel = 117;  ///< From its place.

/// Where the panel names one of the abilities that another one needs.
POINT GetNeedPlace(std::size_t need) {
    const auto n = static_cast<std::int32_t>(need);
    return {n % 2 == 0 ? 47 : 217, 63 + 20 * (n / 2)};
}

HRESULT DrawLevel(CGsSprite& sprites, POINT sign, std::int32_t numberEnd, std::int32_t level) {
    TRY(sprites.AddSimple(sign.x, sign.y, Art::SmallLevel));
    return GsSpriteDrawNumber(sprites, numberEnd, sign.y, White, 255, Art::Digits, GsNumberRight, level);
}

}  // namespace

HRESULT CAbilityDetails::Create(CStatusMenuResource& resource) {
    constexpr std::uint32_t GlyphEdge = 512;
    constexpr SIZE TextSize{340, 114}, NameSize{NeedLevel - NeedName, 100};
    m_resource = &resource;
    TRY(m_ground.Create(resource.GetCommon(), false));
    TRY(m_frame.Create(resource.GetCommon()));
    m_frame.SetSize(Size);
    TRY(m_glyphs.Init(TheGraphics, {{GlyphEdge}}));
    TRY(PrepareText(m_text, TextSize));
    for (SNeeded& needed : m_needs) {
        TRY(PrepareText(needed.name, NameSize));
    }
    return S_OK;
}

HRESULT CAbilityDetails::PrepareText(CTextField& field, SIZE size) {
    TRY(field.Init(TheGraphics));
    TRY(m_glyphs.Attach(field));
    return field.SetSize(size.cx, size.cy);
}

HRESULT CAbilityDetails::Show(const CAbilityNodes& nodes, std::size_t node, std::int32_t y) {
    constexpr std::int32_t Middle = 300;
    constexpr std::uint16_t TextSize = 16;
    m_side = y >= Middle ? Top : Bottom;
    m_alphas[m_side] = 255;
    m_icon = node;
    m_node = nodes.Get()[node];
    const CAbilityAcquisitionData& ability = *m_node->ability;
    m_resource->PastePicture(StatusMenuArt::AbilityName, ability.text);
    m_needCount = 0;
    if (!m_node->isUnlocked) {
        TRY(ShowNeeds(nodes, ability));
    }
    const SAbilityLevel* const level = TheGameTables().abilities.Find(ability.abilityName, std::max(m_node->level, 1));
    TRY(m_text.SetText({.text = level && level->explanation ? level->explanation->text.View() : u"",
                        .size = TextSize,
                        .style = {.quality = TheSystemInf.GetTextQuality()}}));
    return m_text.KeepToBox();
}

HRESULT CAbilityDetails::ShowNeeds(const CAbilityNodes& nodes, const CAbilityAcquisitionData& ability) {
    constexpr std::uint16_t TextSize = 14;
    for (const CAbilityRequirementGroup& group : ability.groups) {
        for (const SAbilityPrerequisite& needed : group.prerequisites) {
            if (m_needCount == m_needs.size()) {
                return S_OK;
            }
            SNeeded& shown = m_needs[m_needCount++];
            shown.icon = nodes.Find(needed.abilityName);
            shown.level = needed.requiredLevel;
            const SAbilityLevel* const level = TheGameTables().abilities.Find(needed.abilityName, needed.requiredLevel);
            TRY(shown.name.SetText({.text = level ? level->displayName.View() : u"",
                                    .size = TextSize,
                                    .style = {.quality = TheSystemInf.GetTextQuality()}}));
            TRY(shown.name.KeepToOneLine());
        }
    }
    return S_OK;
}

void CAbilityDetails::Update() {
    constexpr float Step = 25.5f;
    for (std::size_t side = 0; side < m_alphas.size(); ++side) {
        if (!m_node || side != m_side) {
            m_alphas[side] = std::max(m_alphas[side] - Step, 0.0f);
        }
    }
}

// The picture.

HRESULT CAbilityDetails::DrawContents(CGsSprite& sprites) {
    for (std::size_t side = 0; side < m_alphas.size(); ++side) {
        TRY(m_ground.Draw(StatusMenuArt::Piece(0, Tops[side], Size.cx, Size.cy),
                          static_cast<std::uint16_t>(m_alphas[side])));
    }
    if (!m_node) {
        return S_OK;
    }
    const std::int32_t top = Tops[m_side];
    m_text.SetPosition(436, top + 6);
    TRY(m_text.Draw());
    sprites.SetTexture(&m_resource->GetCommon());
    if (m_icon < Art::IconCount) {
        TRY(sprites.AddSimple(13, top + 10, Art::Icon(m_icon)));
    }
    TRY(sprites.AddSimple(51, top + 14, StatusMenuArt::AbilityName.place));
    return m_node->isUnlocked ? DrawUnlocked(sprites, top) : DrawNeeds(sprites, top);
}

HRESULT CAbilityDetails::DrawUnlocked(CGsSprite& sprites, std::int32_t top) const {
    const auto effectOf = [this](std::int32_t level) {
        return TheGameTables().abilities.Find(m_node->ability->abilityName, level);
    };
    TRY(sprites.AddSimple(253, top + 18, Art::Level));
    TRY(GsSpriteDrawNumber(sprites, 310, top + 17, White, 255, SmallDigits, GsNumberRight, m_node->level));
    TRY(DrawLevel(sprites, {14, top + 48}, 48, m_node->level));
    if (const SAbilityLevel* const now = m_node->level > 0 ? effectOf(m_node->level) : nullptr) {
        TRY(DrawEffectRow(sprites, {53, top + 45}, now->bonusKind, now->bonusValue));
    }
    if (m_node->CanRise()) {
        TRY(sprites.AddSimple(219, top + 103, Art::Cost));
        TRY(sprites.AddSimple(324, top + 102, Art::CostUnit));
        TRY(GsSpriteDrawNumber(sprites, 317, top + 104, White, 255, Art::Digits, GsNumberRight, m_node->cost));
        TRY(sprites.AddSimple(70, top + 66, Art::Rise));
        TRY(DrawLevel(sprites, {115, top + 78}, 149, m_node->level + 1));
        if (const SAbilityLevel* const next = effectOf(m_node->level + 1)) {
            TRY(DrawEffectRow(sprites, {153, top + 75}, next->bonusKind, next->bonusValue));
        }
    }
    return sprites.FlushTo(TheGraphics);
}

HRESULT CAbilityDetails::DrawNeeds(CGsSprite& sprites, std::int32_t top) {
    constexpr SGsTransform Small{.scaleX = 0.51f, .scaleY = 0.51f};
    TRY(sprites.AddSimple(8, top + 44, Art::Needs));
    for (std::size_t n = 0; n < m_needCount; ++n) {
        const auto [x, y] = GetNeedPlace(n);
        TRY(DrawLevel(sprites, {x + NeedLevel, y + top}, x + 154, m_needs[n].level));
    }
    TRY(sprites.FlushTo(TheGraphics));

    TRY(TheGraphics.SetConfiguredSampling(0));
    sprites.SetTexture(&m_resource->GetCommon());
    for (std::size_t n = 0; n < m_needCount; ++n) {
        const auto [x, y] = GetNeedPlace(n);
        if (m_needs[n].icon < Art::IconCount) {
            TRY(sprites.AddSprite(x, y + top, Art::Icon(m_needs[n].icon), Small));
        }
    }
    TRY(sprites.FlushTo(TheGraphics));
    TRY(TheGraphics.SetPointSampling(0));
    for (std::size_t n = 0; n < m_needCount; ++n) {
        const auto [x, y] = GetNeedPlace(n);
        m_needs[n].name.SetPosition(x + NeedName, y + top + 1);
        TRY(m_needs[n].name.Draw());
    }
    return S_OK;
}

HRESULT CAbilityDetails::DrawFrames(CGsSprite& sprites) {
    constexpr std::int32_t TextColumn = 411;
    for (std::size_t side = 0; side < m_alphas.size(); ++side) {
        const auto alpha = static_cast<std::uint16_t>(m_alphas[side]);
        const std::int32_t top = Tops[side];
        m_frame.SetPosition({0, top});
        m_frame.SetOpacity(alpha);
        TRY(m_frame.DrawFrame(TheGraphics));
        sprites.SetTexture(&m_resource->GetCommon());
        GsSpriteDrawHFrame(sprites, 0, top - 1, Size.cx, White, alpha, Art::Rule);
        GsSpriteDrawVFrame(sprites, TextColumn, top, Size.cy, White, alpha, Art::UprightRule);
        TRY(sprites.FlushTo(TheGraphics));
    }
    return S_OK;
}
