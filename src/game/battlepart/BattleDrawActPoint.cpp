#include "BattleDrawActPoint.h"

#include <algorithm>
#include <vector>

#include "CharDataAccess.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleHud.h"
#include "battlecommon/BattleHudArt.h"
#include "battlecommon/BattleObjects.h"

namespace {

constexpr std::int32_t MostPoints = CBattleApPool::MaxPoints;
constexpr std::int32_t LineUp = -1;  // instead of a character's id

/// Among the other displays, or alone and wide while orders are given.
struct SLayout {
    std::array<POINT, 2> origins;
    std::array<RECT, 2> frames;
    std::int32_t middleWidth, labelX, iconX, firstPointX;
};
constexpr std::array<SLayout, 2> Layouts{{
    {{{{611, 80}, {0, 80}}}, ActPointArt::Frames, 127, 25, 6, 109},
    {{{{0, 415}, {0, 415}}}, {ActPointArt::Frames[0], ActPointArt::Frames[0]}, 254, 78, 58, 160},
}};

class CWork_ActPointName : public CWork_BattleHud {
public:
    explicit CWork_ActPointName(std::int32_t ownSide) : side(ownSide) {}

    void StartReserve(const CBattleChar& character) {
        TakeMarkers(character);
        m_scale.Set(0.4f, 1, 0);
        m_alpha.Set(0.4f, 0, 1);
    }
    void StartPlay(const CBattleChar& character, bool slow) {
        const float seconds = slow ? 0.8f : 0.4f;
        TakeMarkers(character);
        m_scale.Set(seconds, 0, 1);
        m_alpha.Set(seconds, 1, 0);
    }

    STaskResult Step(CTaskInfo& task) {
        StepFade(task);
        if (!StepAll(m_blink)) {
            const bool falls = m_blink.Value() > 0;
            m_blink.Set(1.2f, falls ? 1.0f : 0.0f, falls ? 0.0f : 1.0f,
                        falls ? TweenMode::Accelerating : TweenMode::Decelerating);
        }
        if (!StepAll(m_scale, m_alpha)) {
            m_moving.clear();
        }
        return TaskResult_Yield;
    }
    STaskResult Draw(CTaskInfo& /*task*/) {
        return BattleDrawElement([this]() -> HRESULT {
            BattleSetTextureFilter(false);
            TRY(DrawFrame());
            TRY(DrawPoints());
            return DrawMoving();
        });
    }

    const std::int32_t side;
    POINT offset;
    std::int32_t layout = 0;

private:
    const SLayout& Layout() const { return Layouts.at(static_cast<std::size_t>(layout)); }
    POINT Origin() const {
        const POINT& origin = Layout().origins.at(static_cast<std::size_t>(side));
        return {origin.x + offset.x, origin.y + offset.y};
    }
    SBattleSprite MakeMarker(const RECT& cell, std::int32_t point) const {
        const POINT origin = Origin();
        return BattlePiece(origin.x + Layout().firstPointX + 17 * point - 1, origin.y + 9, cell);
    }

    static bool HasMarker(std::int32_t id) { return static_cast<std::size_t>(id) < ActPointArt::Markers.size(); }
    static RECT FindMarker(std::int32_t id) {
        return HasMarker(id) ? ActPointArt::Markers[static_cast<std::size_t>(id)] : ActPointArt::LineUpMarker;
    }
    static std::int32_t FindId(const CBattleChar* owner) {
        return owner && owner->data ? CharDataGetCharId(*owner->data) : LineUp;
    }

    void TakeMarkers(const CBattleChar& character) {
        const CBattleApPool::SFound found = TheBattleCtrl().Ap(side).Find(&character, false);
        m_moving.clear();
        for (std::int32_t i = 0; i < std::min(found.amount, MostPoints); ++i) {
            m_moving.push_back(MakeMarker(FindMarker(FindId(&character)), found.before + i));
        }
    }

    HRESULT DrawFrame() const {
        const auto own = static_cast<std::size_t>(side);
        const POINT at = Origin();
        const SLayout& from = Layout();
        TRY(BattleDrawAll(BattleImage::MainState, MakeBattleBar(-1, -1, from.middleWidth, from.frames[own]), GetAlpha(),
                          at.x, at.y));
        TRY(BattleDrawOne(BattleImage::MainState, BattlePiece(from.labelX, 1, ActPointArt::Labels[own]), GetAlpha(),
                          at.x, at.y));
        return BattleDrawOne(BattleImage::Icon, BattlePiece(from.iconX, 1, BattleSideIcons[own]), GetAlpha(), at.x,
                             at.y);
    }

    /// Reserved points pulse, confirmed ones are grey.
    HRESULT DrawPoints() const {
        constexpr std::uint32_t Sure = 0xE0E0E0;
        const CVTexture* const image = BattleGetImage(BattleImage::MainState);
        if (!image) {
            return S_OK;
        }
        const CBattleApPool& pool = TheBattleCtrl().Ap(side);
        const std::uint8_t alpha = GetAlpha();
        std::array<SBattleSprite, MostPoints> pulses{};
        std::size_t pulseCount = 0;
        for (std::int32_t i = 0; i < std::min(pool.GetTotal(), MostPoints); ++i) {
            const CBattleApPool::SReservation* const owned = pool.GetAt(i);
            const std::int32_t id = owned ? FindId(owned->owner) : LineUp;
            const bool isSure = owned && owned->confirmed, isPlanned = !isSure && HasMarker(id);
            SBattleSprite marker = MakeMarker(isSure || isPlanned ? FindMarker(id) : ActPointArt::FreeMarker, i);
            marker.alpha = alpha;
            if (isSure) {
                marker.alpha = static_cast<std::uint8_t>(alpha * 128 >> 8);
                marker.rgb = Sure;
            }
            TRY(BattleDrawSpritesCentered(image, {&marker, 1}));
            if (isPlanned) {
                SBattleSprite& pulse = pulses[pulseCount++] = MakeMarker(ActPointArt::FreeMarker, i);
                pulse.alpha = static_cast<std::uint8_t>(ToAlpha(m_blink.Value()) * alpha >> 8);
            }
        }
        TheBattleQuad.SetAdditiveBlend();
        const HRESULT hr = BattleDrawSpritesCentered(image, std::span(pulses).first(pulseCount));
        TheBattleQuad.SetAlphaBlend();
        return hr;
    }

    HRESULT DrawMoving() const {
        const float scale = 1 + 3 * m_scale.Value();
        for (SBattleSprite marker : m_moving) {
            marker.width = static_cast<std::int32_t>(static_cast<float>(marker.width) * scale);
            marker.height = static_cast<std::int32_t>(static_cast<float>(marker.height) * scale);
            marker.alpha = ToAlpha(m_alpha.Value());
            TRY(BattleDrawSpritesCentered(BattleGetImage(BattleImage::MainState), {&marker, 1}));
        }
        return S_OK;
    }

    CFloatTween m_blink, m_scale, m_alpha;
    std::vector<SBattleSprite> m_moving;
};

BattleSlot SlotOf(std::int32_t side) {
    return OfSide(BattleSlot::ActPoint0, BattleSlot::ActPoint1, side);
}

}  // namespace

HRESULT TMake_ActPointName(CTaskInfo& parent, std::int32_t side, POINT offset) {
    if (side != 0 && side != 1) {
        return LogFail(E_INVALIDARG);
    }
    const BattleSlot slot = SlotOf(side);
    if (BattleTaskCreate<CWork_ActPointName>(slot, side == 0 ? u"BattleActPointAlly" : u"BattleActPointEnemy", side)) {
        BattleTaskStart<&CWork_ActPointName::Step, &CWork_ActPointName::Draw>(parent, slot);
    }
    return WithWork<CWork_ActPointName>(slot, [&](auto& work) { work.offset = offset; });
}

HRESULT TCtrlChild_BattleActPoint_SetLayout(std::int32_t side, POINT offset, std::int32_t layout) {
    return WithWork<CWork_ActPointName>(SlotOf(side), [&](auto& work) {
        work.offset = offset;
        work.layout = layout == 0 ? 0 : 1;
    });
}

HRESULT TCtrlChild_BattleActPoint_Show(std::int32_t side, bool show, bool animate) {
    return BattleHudShow(BattleGetTaskSlot(SlotOf(side)), show, animate);
}

void TCtrlChild_BattleActPoint_End(std::int32_t side) {
    BattleTaskEnd(BattleGetTaskSlot(SlotOf(side)));
}

HRESULT TCtrlChild_BattleActPoint_Reserve(std::int32_t side, const CBattleChar& character) {
    return WithWork<CWork_ActPointName>(SlotOf(side), [&](auto& work) { work.StartReserve(character); });
}

HRESULT TCtrlChild_BattleActPoint_Play(std::int32_t side, const CBattleChar& character, bool slow) {
    return WithWork<CWork_ActPointName>(SlotOf(side), [&](auto& work) { work.StartPlay(character, slow); });
}
