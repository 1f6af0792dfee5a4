// How the cockpit is drawn: what comes later covers what was there.
#include "DungeonCockpit.h"
#include "DungeonEncounters.h"
#include "charinfo/CharInfo.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"

namespace {

constexpr D3DCOLOR Plain = D3DCOLOR::From(White, 255);

/// After an animation.
void ResetStates() {
    TheGraphics.ApplyDefaultStates();
    TheGraphics.SetFullViewport();
}

D3DCOLOR GetLuckColor(const CDungeonSaveData& record) {
    constexpr D3DCOLOR Ending{0xFFF85A5A}, Half{0xFFE6DC00};
    const double share = record.luckDuration == 0 ? 0 : static_cast<double>(record.luckSteps) / record.luckDuration;
    return share <= 0.25 ? Ending : share <= 0.5 ? Half : Plain;
}

}  // namespace

void CDungeonCockpit::Draw(const SDungeonState& dungeon) {
    Party party{};
    std::array<bool, CockpitArt::Members> isThere{};
    for (std::size_t i = 0; i < party.size(); ++i) {
        party[i] = FindPartyMember(static_cast<std::int32_t>(i) + 1);
        isThere[i] = party[i] != nullptr;
    }
    const CDungeonSaveData& record = dungeon.record;
    if (m_isShown) {
        DrawParty(party);
        DrawFloor(record.floor);
        if (m_players) {
            m_players->DrawRemarks();
            ResetStates();
        }
    }
    MayFail(m_shutter.Draw());
    if (m_isShown) {
        MayFail(DrawObjects(m_walls));
        if (m_players) {
            m_players->ShowMembers(isThere);
            m_players->DrawWalkers();
            ResetStates();
        }
        MayFail(m_ticker.Draw(record));
        DrawFrame(record, dungeon.floor.showsKinds);
    }
    if (m_players) {
        m_players->DrawStage();
        ResetStates();
    }
    DrawBanner(record.floor);
    if (m_hasLetterbox) {
        DrawLetterbox();
    }
}

void CDungeonCockpit::DrawParty(const Party& party) {
    for (const auto& look : m_buttons) {
        MayFail(DrawObjects(look));
    }
    MayFail(DrawObjects(m_mapCorners));
    for (std::size_t i = 0; i < party.size(); ++i) {
        if (party[i]) {
            MayFail(DrawObjects(m_members[i]));
        }
    }
    m_quad.Init(TheGraphics.GetDevice());
    for (std::size_t i = 0; i < party.size(); ++i) {
        const std::int32_t top = CockpitArt::MemberHeight * static_cast<std::int32_t>(i);
        if (const CCharInfo* const member = party[i]) {
            DrawNumber(m_valueDigits, {792, 140 + top}, member->status.level);
            DrawNumber(m_hpDigits, {713, 160 + top}, member->GetHp(), {member->GetHpColorArgb()});
            DrawNumber(m_hpDigits, {792, 160 + top}, member->GetMaxHp());
        }
    }
}

void CDungeonCockpit::DrawFloor(std::int32_t floor) {
    constexpr POINT Number{52, 140};
    DrawNumber(m_valueDigits, Number, floor);
    MayFail(m_floorIcon.Draw());
}

void CDungeonCockpit::DrawFrame(const CDungeonSaveData& record, bool showsTruth) {
    MayFail(DrawObjects(m_frame));
    MayFail(DrawObjects(m_scanLines));
    MayFail(m_lamps.Draw());
    MayFail(m_warningPlate.Draw());
    MayFail(m_keyLabel.Draw());
    MayFail(DrawObjects(m_valueLabels));
    MayFail(m_portraits.Draw());

    const bool hasLuck = record.luckSteps > 0;
    MayFail(m_luck.Draw(hasLuck, showsTruth));
    m_quad.Init(TheGraphics.GetDevice());
    if (hasLuck || m_luck.IsFading()) {
        DrawNumber(m_luckDigits, {240, 111}, record.luckSteps, GetLuckColor(record), m_luck.GetAlpha());
    }
    DrawNumber(m_valueDigits, {782, 111}, record.keys);
    DrawNumber(m_valueDigits, {782, 45}, std::int64_t{record.battles[0]} + record.bonusBattles[0]);
    DrawNumber(m_valueDigits, {782, 67}, record.bonusBattles[0]);
    DrawNumber(m_valueDigits, {782, 89}, record.battles[1]);
}

void CDungeonCockpit::DrawBanner(std::int32_t floor) {
    constexpr POINT Number{540, 302};
    if (m_banner.IsVisible()) {
        MayFail(m_banner.Draw());
        m_quad.Init(TheGraphics.GetDevice());
        DrawNumber(m_bannerDigits, {Number.x, Number.y + m_banner.GetOffset()}, floor, Plain, m_banner.GetAlpha());
    }
    if (m_players) {
        m_players->DrawPass2();
        ResetStates();
    }
}

void CDungeonCockpit::DrawLetterbox() {
    for (const RECT& bar : {RECT{0, 0, 800, 128}, RECT{0, 472, 800, 600}}) {
        MayFail(GsFillRect(TheGraphics, bar, {}, Black));
    }
}

void CDungeonCockpit::DrawNumber(const CNumberSprite& digits, POINT topRight, std::int64_t value, D3DCOLOR color,
                                 std::uint16_t alpha) {
    const CVTexture* const atlas = Picture(CockpitImage::Atlas).GetVTexture();
    if (atlas && atlas->IsCreated()) {
        m_quad.SetColor(color);
        MayFail(digits.DrawNumber(
            m_quad, atlas, {topRight.x, topRight.y, static_cast<std::uint8_t>(alpha), NumberAlign::Right}, value));
    }
}
