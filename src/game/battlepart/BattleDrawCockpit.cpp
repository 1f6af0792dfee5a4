#include "BattleDrawCockpit.h"

#include <algorithm>

#include "CharDataAccess.h"
#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleHud.h"
#include "battlecommon/BattleHudArt.h"
#include "battlecommon/BattleObjects.h"

namespace {

constexpr std::uint32_t LossTime = 1200;

struct SHp {
    std::int32_t now = 0;
    std::int32_t most = 0;

    std::int32_t ToPixels(std::int32_t amount, std::int32_t full) const {
        return most <= 0
                   ? 0
                   : static_cast<std::int32_t>(std::clamp<std::int64_t>(std::int64_t{amount} * full / most, 0, full));
    }
    /// Nobody loses what he doesn't have; below 0 is what he gains.
    std::int32_t Limit(std::int32_t loss) const { return std::clamp(loss, std::min(now - most, 0), now); }
};
SHp GetHp(const CCharInfo& data) {
    return {static_cast<std::int32_t>(data.GetHp()), data.GetMaxHp()};
}

/// A bar of side 1 grows to the left.
struct SBarPlace {
    std::int32_t start, y, full;
    RECT cell;
    bool growsLeft;
};
/// Behind its end, in red, is what has just been lost or soon will be.
HRESULT DrawBar(const SBarPlace& place, std::int32_t width, std::int32_t loss, std::uint8_t alpha,
                std::uint8_t lossAlpha) {
    const std::int32_t left = place.growsLeft ? place.start - width : place.start;
    if (loss > 0) {
        const std::int32_t lossLeft = place.growsLeft ? left - loss : left + width;
        TRY(BattleFillArea({lossLeft, place.y, lossLeft + loss, place.y + place.cell.Height()},
                           D3DCOLOR::Argb(lossAlpha, 255, 0, 0)));
    }
    const std::int32_t ends = place.cell.Width() / 3 * 2;
    SBattleBar bar = MakeBattleBar(left, place.y, std::max(width - ends, 0), place.cell);
    if (width <= ends) {
        bar[0].width = width - width / 2;
        bar[2].width = width / 2;
        bar[2].x = left + bar[0].width;
    }
    return BattleDrawAll(BattleImage::MainState, bar, alpha);
}

/// Too large numbers have no room: six signs stand for them.
struct SDigitSet {
    const CNumberSprite::Glyphs& glyphs;
    RECT overflow;
};
HRESULT DrawNumber(const SDigitSet& digits, const SNumberPlace& place, std::int32_t value) {
    constexpr std::int32_t largest = 999'999, signs = 6;
    const CVTexture* const image = BattleGetImage(BattleImage::Digit);
    if (!image) {
        return S_OK;
    }
    if (value <= largest) {
        CNumberSprite number;
        number.SetGlyphs(digits.glyphs);
        return number.DrawNumber(TheBattleQuad, image, place, std::max(value, 0));
    }
    const std::int32_t step = digits.glyphs[0].advance;
    const std::int32_t left = place.align == NumberAlign::Right ? place.x - signs * step : place.x;
    for (std::int32_t i = 0; i < signs; ++i) {
        TRY(BattleDrawOne(BattleImage::Digit, BattlePiece(left + i * step, place.y, digits.overflow), place.alpha));
    }
    return S_OK;
}

/// One of those who aren't shown large.
class CBackyardPanel {
public:
    void SetChar(CBattleChar* character, bool animate) {
        if (character != m_character) {
            m_previous = character ? m_character : nullptr;
            m_slide.Set(animate ? 0.5f : 0.0f, 0, 1);
            m_character = character;
        }
    }
    const CBattleChar* GetChar() const { return m_character; }
    void AnimateHp(std::int32_t amount) {
        if (m_character && m_character->data) {
            m_loss.SetMs(LossTime, static_cast<float>(amount), 0, TweenMode::Decelerating);
        }
    }
    void Step() {
        StepAll(m_loss);
        if (!StepAll(m_slide)) {
            m_previous = nullptr;
        }
    }
    /// They slide over the edge of the screen.
    HRESULT Draw(std::int32_t side, std::int32_t number) const {
        constexpr std::int32_t width = 248;
        const std::int32_t x = side == 0 ? 552 : 0, y = 104 + 18 * number, outward = side == 0 ? 1 : -1;
        const float shift = m_slide.IsRunning() ? m_slide.Value() : 1;
        if (m_previous) {
            TRY(DrawChar(*m_previous, x + outward * static_cast<std::int32_t>(shift * width), y));
        }
        return m_character ? DrawChar(*m_character, x + outward * static_cast<std::int32_t>((1 - shift) * width), y)
                           : S_OK;
    }

private:
    HRESULT DrawChar(const CBattleChar& character, std::int32_t x, std::int32_t y) const {
        if (!character.data) {
            return S_OK;
        }
        const std::int32_t side = character.place.side;
        const bool isLeft = side == 1;
        TRY(BattleDrawAll(BattleImage::MainState, BackyardArt::Frame(side), 255, x, y));
        const CBattleCtrl& ctrl = TheBattleCtrl();
        if (!ctrl.HasSharedPartner(side) && (!ctrl.HasFramePartner(side) || character.partner)) {
            constexpr std::int32_t full = 157;
            const SHp hp = GetHp(*character.data);
            const auto loss = static_cast<std::int32_t>(m_loss.Value());
            TRY(BattleDrawAll(BattleImage::MainState, MakeBattleBar(isLeft ? 79 : 12, 3, 93, BackyardArt::GaugeCell),
                              255, x, y));
            TRY(DrawBar({x + (isLeft ? 236 : 12), y + 3, full, BackyardArt::BarCell, isLeft}, hp.ToPixels(hp.now, full),
                        hp.ToPixels(loss, full), 255, 192));
            TRY(BattleDrawOne(BattleImage::Digit, BattlePiece(x + (isLeft ? 151 : 86), y, BackyardArt::Slash), 255));
            constexpr SDigitSet digits{BackyardArt::Digits, BackyardArt::Overflow};
            TRY(DrawNumber(digits, {x + (isLeft ? 152 : 87), y, 255, NumberAlign::Right}, hp.now + loss));
            TRY(DrawNumber(digits, {x + (isLeft ? 160 : 95), y}, hp.most));
        }
        return BattleDrawCell(BattleSmallNames, CharDataGetNamePlateId(*character.data), x + (isLeft ? 16 : 174),
                              y - 2);
    }

    CBattleChar* m_character = nullptr;
    CBattleChar* m_previous = nullptr;  // while it slides away
    CFloatTween m_slide, m_loss;
};

struct SLayout {
    RECT band;
    D3DCOLOR bandLeft, bandRight;
    std::int32_t labelX, slashX;
    std::int32_t barStart;
    std::int32_t hpX, mostX;
    POINT name;
};
constexpr std::array<SLayout, 2> Layouts{{
    {{502, 32, 801, 52}, {0x220B53}, {0x57A6DE}, 573, 692, 490, 693, 706, {489, 31}},
    {{-1, 32, 298, 52}, {0x230B52}, {0x55A3DD}, 104, 220, 310, 222, 234, {23, 31}},
}};

class CWork_BtlDrawCockpit : public CWork_BattleHud {
public:
    CWork_BtlDrawCockpit(std::int32_t side, bool single) : m_side(side), m_isSingle(single) {}

    void SetFront(std::int32_t slot, bool animate) {
        m_front = m_isSingle && slot >= 0 ? 0 : slot;
        for (std::int32_t i = 0; i < PanelCount; ++i) {
            SetPanel(i, slot < 0 ? -1 : i + 1 == slot ? 0 : i + 1, animate);
        }
    }
    void ShowBackyard(bool show, bool animate) {
        std::int32_t slot = 0;
        for (std::int32_t i = 0; i < PanelCount; ++i, ++slot) {
            slot += slot == m_front ? 1 : 0;
            SetPanel(i, show ? slot : -1, animate);
        }
    }

    void Preview(std::int32_t slot, std::int32_t amount) {
        const CCharInfo* const data = GetData();
        if (slot == m_front && data && !m_isHit) {
            m_preview.SetMs(FadeTime, m_preview.Target(), static_cast<float>(GetHp(*data).Limit(amount)),
                            TweenMode::Decelerating);
        }
    }
    /// The character has lost or gained it already.
    void Hit(std::int32_t slot, std::int32_t amount) {
        slot = m_isSingle ? 0 : slot;
        m_isHit = true;
        const CCharInfo* const data = FindData(slot);
        const std::int32_t loss =
            data ? SHp{m_seenHp.at(static_cast<std::size_t>(slot)), data->GetMaxHp()}.Limit(amount) : 0;
        if (slot != m_front) {
            const CBattleChar* const hit = TheBattleCtrl().GetChar(m_side, slot);
            for (CBackyardPanel& panel : m_panels) {
                if (hit && panel.GetChar() == hit) {
                    panel.AnimateHp(loss);
                }
            }
        } else {
            const auto shown = static_cast<std::int32_t>(m_preview.Value());
            const std::int32_t unseen = loss > shown && shown > 0 ? loss - shown : 0;
            m_preview.Set(0, 0, 0);
            m_extra.SetMs(LossTime, static_cast<float>(unseen), 0, TweenMode::Decelerating);
            m_loss.SetMs(LossTime, static_cast<float>(loss), 0, TweenMode::Decelerating);
        }
    }
    void Refresh() {
        m_isHit = false;
        m_extra.Set(0, 0, 0);
        m_preview.Set(0, 0, 0);
    }

    STaskResult Step(CTaskInfo& task) {
        StepFade(task);
        StepAll(m_extra, m_loss, m_preview);
        for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
            const CCharInfo* const data = FindData(slot);
            m_seenHp[static_cast<std::size_t>(slot)] = data ? GetHp(*data).now : 0;
        }
        for (CBackyardPanel& panel : m_panels) {
            panel.Step();
        }
        return TaskResult_Yield;
    }
    STaskResult Draw(CTaskInfo& /*task*/) {
        return BattleDrawElement([this]() -> HRESULT {
            BattleSetTextureFilter(false);
            for (std::int32_t i = 0; i < PanelCount; ++i) {
                TRY(m_panels[static_cast<std::size_t>(i)].Draw(m_side, i));
            }
            TRY(DrawBase());
            if (const CCharInfo* const data = GetData()) {
                TRY(DrawHp(*data));
                TRY(BattleDrawCell(BattleNames, CharDataGetNamePlateId(*GetFront()->data), Layout().name.x,
                                   Layout().name.y, GetAlpha()));
            }
            return S_OK;
        });
    }

private:
    static constexpr std::int32_t PanelCount = 3;

    const SLayout& Layout() const { return Layouts.at(static_cast<std::size_t>(m_side)); }
    const CBattleChar* FindChar(std::int32_t slot) const {
        const CBattleChar* const character = slot < 0 ? nullptr : TheBattleCtrl().GetChar(m_side, slot);
        return character && character->data ? character : nullptr;
    }
    /// Of the character, or of the partner that fights for all. Null for none.
    const CCharInfo* FindData(std::int32_t slot) const {
        const CBattleChar* const character = FindChar(slot);
        const bool hasPartner =
            character && TheBattleCtrl().HasSharedPartner(m_side) && character->partner && character->partner->data;
        return hasPartner ? character->partner->data : character ? character->data : nullptr;
    }
    const CBattleChar* GetFront() const { return FindChar(m_front); }
    const CCharInfo* GetData() const { return FindData(m_front); }
    /// On a side with a frame partner those who don't have it lose no HP: their bar is full.
    bool LosesNoHp(const CCharInfo& data) const {
        return TheBattleCtrl().HasFramePartner(m_side) && !data.GetBaseChar();
    }
    bool ShowsNumbers(const CCharInfo& data) const { return !CharDataIsHpHidden(data) && !LosesNoHp(data); }
    void SetPanel(std::int32_t panel, std::int32_t slot, bool animate) {
        if (!m_isSingle) {
            m_panels.at(static_cast<std::size_t>(panel))
                .SetChar(slot < 0 ? nullptr : TheBattleCtrl().GetChar(m_side, slot), animate);
        }
    }

    HRESULT DrawBase() const {
        const std::uint8_t alpha = GetAlpha();
        const std::uint32_t opacity = std::uint32_t{alpha} << 24;
        TRY(BattleDrawGradient(Layout().band, {Layout().bandLeft.value | opacity},
                               {Layout().bandRight.value | opacity}));
        TRY(BattleDrawAll(BattleImage::MainState, CockpitArt::Frames.at(static_cast<std::size_t>(m_side)), alpha));
        const CBattleChar* const front = GetFront();
        if (front && !ShowsNumbers(*front->data)) {
            return S_OK;
        }
        TRY(BattleDrawOne(BattleImage::Digit, BattlePiece(Layout().labelX, 33, CockpitArt::HpLabel), alpha));
        return BattleDrawOne(BattleImage::Digit, BattlePiece(Layout().slashX, 33, CockpitArt::Slash), alpha);
    }
    HRESULT DrawHp(const CCharInfo& data) const {
        constexpr std::int32_t full = 310, top = 56;
        const std::uint8_t alpha = GetAlpha();
        const auto preview = static_cast<std::int32_t>(m_preview.Value()),
                   loss = static_cast<std::int32_t>(m_loss.Value());
        const SHp hp = GetHp(data);
        const bool isFull = LosesNoHp(data);
        TRY(DrawBar(
            {Layout().barStart, top, full, CockpitArt::BarCells.at(static_cast<std::size_t>(m_side)), m_side == 1},
            isFull ? full : hp.ToPixels(hp.now - preview, full),
            isFull ? 0 : std::max(hp.ToPixels(preview, full), hp.ToPixels(loss, full)), alpha,
            static_cast<std::uint8_t>(alpha * 3 >> 2)));
        if (!ShowsNumbers(data)) {
            return S_OK;
        }
        constexpr SDigitSet digits{CockpitArt::Digits, CockpitArt::Overflow};
        const std::int32_t shown = hp.now + static_cast<std::int32_t>(m_extra.Value()) - preview;
        TRY(DrawNumber(digits, {Layout().hpX, 33, alpha, NumberAlign::Right}, shown));
        return DrawNumber(digits, {Layout().mostX, 33, alpha}, hp.most);
    }

    const std::int32_t m_side;
    const bool m_isSingle;
    std::int32_t m_front = -1;
    std::array<CBackyardPanel, PanelCount> m_panels;
    std::array<std::int32_t, BattleSlotCount> m_seenHp{};  // in the last frame
    bool m_isHit = false;                                  // until the next refresh: previews don't count
    CFloatTween m_extra;                                   // lost beyond what the preview has shown
    CFloatTween m_loss, m_preview;
};

BattleSlot SlotOf(std::int32_t side) {
    return OfSide(BattleSlot::Cockpit0, BattleSlot::Cockpit1, side);
}

bool IsSlot(std::int32_t slot) {
    return slot >= 0 && slot < BattleSlotCount;
}

}  // namespace

HRESULT TMake_BtlDrawCockpit(CTaskInfo& parent, std::int32_t side, bool single) {
    if (side != 0 && side != 1) {
        return LogFail(E_INVALIDARG);
    }
    const std::u16string_view name = side == 0 ? u"BattleCockpitAlly" : u"BattleCockpitEnemy";
    if (BattleTaskCreate<CWork_BtlDrawCockpit>(SlotOf(side), name, side, single)) {
        BattleTaskStart<&CWork_BtlDrawCockpit::Step, &CWork_BtlDrawCockpit::Draw>(parent, SlotOf(side));
    }
    return S_OK;
}

HRESULT TCtrlChild_BattleCockpit_SetFrontSlot(std::int32_t side, std::int32_t slot, bool animate) {
    if (slot != -1 && !IsSlot(slot)) {
        return LogFail(E_INVALIDARG);
    }
    return WithWork<CWork_BtlDrawCockpit>(SlotOf(side), [&](auto& work) { work.SetFront(slot, animate); });
}

HRESULT TCtrlChild_BattleCockpit_ShowBackyard(std::int32_t side, bool show, bool animate) {
    return WithWork<CWork_BtlDrawCockpit>(SlotOf(side), [&](auto& work) { work.ShowBackyard(show, animate); });
}

HRESULT TCtrlChild_BattleCockpit_Show(std::int32_t side, bool show, bool animate) {
    if (animate) {
        TRY(TCtrlChild_BattleCockpit_ShowBackyard(side, show, true));
    }
    return BattleHudShow(BattleGetTaskSlot(SlotOf(side)), show, animate);
}

HRESULT TCtrlChild_BattleCockpit_AnimateSub(std::int32_t side, std::int32_t slot, std::int32_t amount) {
    return IsSlot(slot) ? WithWork<CWork_BtlDrawCockpit>(SlotOf(side), [&](auto& work) { work.Preview(slot, amount); })
                        : LogFail(E_INVALIDARG);
}

HRESULT TCtrlChild_BattleCockpit_AnimateHp(std::int32_t side, std::int32_t slot, std::int32_t amount) {
    return IsSlot(slot) ? WithWork<CWork_BtlDrawCockpit>(SlotOf(side), [&](auto& work) { work.Hit(slot, amount); })
                        : LogFail(E_INVALIDARG);
}

void TCtrlChild_BattleCockpit_Refresh(std::int32_t side) {
    if (auto* const work = FindWork<CWork_BtlDrawCockpit>(BattleGetTaskSlot(SlotOf(side)))) {
        work->Refresh();
    }
}

void TCtrlChild_BattleCockpit_End(std::int32_t side) {
    BattleTaskEnd(BattleGetTaskSlot(SlotOf(side)));
}
