// Those of one side who could react to an action. They appear one after the other; the player accepts or declines each
// of his own, the computer always accepts. Whoever will react stays in the picture, so that others can react to him.
#pragma once

#include <memory>
#include <vector>

#include "BattleReactionSets.h"
#include "VGSSVTexture.h"
#include "battlecommon/BattleTask.h"
#include "battlecommon/BattleTextLabel.h"
#include "battlecommon/BtlButtonSelect.h"

class SWork_BattleInterruptChk {
public:
    SWork_BattleInterruptChk(std::int32_t side, bool isPlayer);

    /// Only those stay who will react.
    void DropDeclined();
    HRESULT Add(CBattleChar& character);
    /// Begins to ask those who were added. `reacted`: to whom they would react.
    void Start(const CBattleChar* reacted);
    /// All slide out.
    void Close();

    /// Once a frame.
    HRESULT Step(CTaskInfo& task, CWork_Battle& work);
    bool IsIdle() const { return m_state == State::Idle; }
    /// Somebody has to decide, or is about to.
    bool IsAsking() const;
    /// Somebody has appeared since this was asked last.
    bool TakeNew() { return std::exchange(m_hasNew, false); }
    bool HasAccepted(const CBattleChar& character) const;
    /// Who is asked now or was asked last; null when nobody is shown.
    CBattleChar* GetCurrent() const;
    bool IsEmpty() const { return m_shown.empty(); }

    HRESULT Draw();
    /// The sign beside the one to whom they would react.
    HRESULT DrawMarker(std::int32_t x, std::int32_t y) const;

private:
    enum class State : std::uint8_t { Idle, ShowNext, Appear, Decide, Closing };
    struct SShown {
        CBattleChar* character = nullptr;
        const CVGSSVTexture* picture = nullptr;
        bool isAccepted = true;
        bool isDone = false;
        bool isLit = false;  ///< With its balloon and the name of its skill.
        CFloatTween x;
        CFixedLerp alpha, shake;
        CBattleTextLabel name;

        std::int32_t X() const { return static_cast<std::int32_t>(x.Value()); }
    };

    std::int32_t PlaceX(std::size_t place) const;
    void Slide(SShown& shown, std::int32_t toX, std::uint8_t fromAlpha, std::uint8_t toAlpha) const;
    bool StepSlides();
    HRESULT ShowNext(CTaskInfo& task, CWork_Battle& work);
    void LayOutButtons();
    HRESULT Decide();
    bool AskPlayer();
    void Advance();
    std::int32_t CountAccepted() const;

    std::uint8_t GetAlpha(const SShown& shown) const;
    HRESULT DrawPictures() const;
    HRESULT DrawNames();
    HRESULT DrawName(SShown& shown, bool isOdd) const;
    HRESULT DrawBalloons() const;
    HRESULT DrawQuestion() const;

    std::int32_t m_side;
    bool m_isPlayer;
    State m_state = State::Idle;
    std::vector<std::unique_ptr<SShown>> m_shown;
    std::size_t m_current = 0;
    bool m_hasNew = false;
    const CBattleChar* m_reacted = nullptr;
    CVGSSVTexture m_marker;
    CFixedLerp m_decision;
    CBtlButtonSelectList m_buttons{2};
};
