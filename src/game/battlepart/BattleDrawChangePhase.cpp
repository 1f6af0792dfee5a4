#include "BattleDrawChangePhase.h"

#include "battlecommon/BattleHudArt.h"
#include "battlecommon/BattleSe.h"
#include "battlecommon/BattleStages.h"

namespace {

constexpr std::int32_t MiddleX = 400;
constexpr std::int32_t WordHeight = 80;

class CWork_BattleDrawChangePhase : public CWork_BattleStages {
public:
    explicit CWork_BattleDrawChangePhase(std::size_t side)
        : m_band{MiddleX, 288, 800, 64, ChangePhaseArt::Bands.at(side)} {
        const RECT& words = ChangePhaseArt::Words.at(side);
        constexpr std::array<std::int32_t, 4> Middles{220, 260, 318, 358};
        for (std::size_t i = 0; i < m_halves.size(); ++i) {
            const std::int32_t top = words.top + static_cast<std::int32_t>(i) * WordHeight / 2;
            m_halves[i] = BattlePiece(MiddleX, Middles[i], BattleCell(words.left, top, 256, WordHeight / 2));
        }
        m_words = {BattlePiece(MiddleX, 240, BattleCell(words.left, words.top, 256, WordHeight)),
                   BattlePiece(MiddleX, 338, BattleCell(words.left, words.top + WordHeight, 256, WordHeight))};
    }

    STaskResult StepStart(CTaskInfo& task) {
        PlaySystemSe(BattleSe::Strikes);
        m_tweens[0].Set(0.32f, 400, 0);
        m_tweens[1].Set(0.32f, 0.15f, 0.5f);
        return Run<&CWork_BattleDrawChangePhase::DrawHalves>(task, WorkProc<&CWork_BattleDrawChangePhase::StepOpen>);
    }
    STaskResult StepOpen(CTaskInfo& task) {
        m_tweens[0].Set(0.4f, 1, 2);
        m_tweens[1].Set(0.4f, 1, 1.5f);
        m_tweens[2].Set(0.4f, 0.2f, 2.2f);
        m_tweens[3].Set(0.4f, 1, 0);
        return Run<&CWork_BattleDrawChangePhase::DrawOpening>(task, WorkProc<&CWork_BattleDrawChangePhase::StepWiden>);
    }
    STaskResult StepWiden(CTaskInfo& task) {
        m_tweens[0].Set(0.08f, 2.2f, 2.4f);
        m_tweens[1].Set(0, 1, 1);
        return Run<&CWork_BattleDrawChangePhase::DrawBanner>(task, WorkProc<&CWork_BattleDrawChangePhase::StepFadeOut>);
    }
    STaskResult StepFadeOut(CTaskInfo& task) {
        m_tweens[0].Set(0.4f, 2.4f, 3.4f);
        m_tweens[1].Set(0.4f, 1, 0);
        return Run<&CWork_BattleDrawChangePhase::DrawBanner>(task, BattleTaskEndStep);
    }

    /// They slide together from both sides.
    STaskResult DrawHalves(CTaskInfo& /*task*/) {
        return BattleDrawElement([this] {
            std::array<SBattleSprite, 4> halves = WithAlpha(m_halves, AlphaOf(1));
            const auto away = static_cast<std::int32_t>(Value(0));
            for (std::size_t i = 0; i < halves.size(); ++i) {
                halves[i].x += i % 2 == 0 ? -away : away;
            }
            return DrawCentered(halves);
        });
    }
    STaskResult DrawOpening(CTaskInfo& /*task*/) {
        return BattleDrawElement([this]() -> HRESULT {
            TRY(DrawBannerAt(Value(2), 255));
            std::array<SBattleSprite, 2> glow = WithAlpha(m_words, AlphaOf(3));
            for (SBattleSprite& word : glow) {
                word = Scaled(word, Value(0), Value(1));
            }
            TheBattleQuad.SetAdditiveBlend();
            const HRESULT hr = DrawCentered(glow);
            TheBattleQuad.SetAlphaBlend();
            return hr;
        });
    }
    STaskResult DrawBanner(CTaskInfo& /*task*/) {
        return BattleDrawElement([this] { return DrawBannerAt(Value(0), AlphaOf(1)); });
    }

private:
    template <std::size_t Count>
    static HRESULT DrawCentered(const std::array<SBattleSprite, Count>& sprites) {
        const CVTexture* const image = BattleGetImage(BattleImage::EffectStr);
        return image ? BattleDrawSpritesCentered(image, sprites) : S_OK;
    }
    HRESULT DrawBannerAt(float height, std::uint8_t alpha) const {
        TRY(DrawCentered(WithAlpha(std::array{Scaled(m_band, 1, height)}, alpha)));
        return DrawCentered(WithAlpha(m_words, alpha));
    }

    SBattleSprite m_band;
    std::array<SBattleSprite, 4> m_halves{};
    std::array<SBattleSprite, 2> m_words{};
};

}  // namespace

HRESULT TMake_BattleDrawChangePhase(CTaskInfo& parent, std::int32_t side) {
    if (side != 0 && side != 1) {
        return LogFail(E_INVALIDARG);
    }
    constexpr BattleSlot slot = BattleSlot::ChangePhase;
    if (BattleTaskCreate<CWork_BattleDrawChangePhase>(slot, {}, static_cast<std::size_t>(side))) {
        BattleTaskStart<&CWork_BattleDrawChangePhase::StepStart>(parent, slot);
    }
    return S_OK;
}
