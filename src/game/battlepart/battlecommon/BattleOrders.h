// What a character can be told to do: a list with the character's face, and an explanation of what has the focus.
#pragma once

#include "battlecommon/BattleChar.h"
#include "battlecommon/BattleTextLabel.h"
#include "battlecommon/BtlButtonSelect.h"

enum class BattleOrder : std::uint8_t { FrontSkill, BackSkill, Guard, Item, Standby, Repeat, Continue };

class CBattleOrders {
public:
    static constexpr std::size_t Count = 7;

    HRESULT Create();
    /// Offers what this character can be told. `canRepeat`: it can use the skill that it has chosen. For another
    /// character than before, the focus is on the skills if it can, or else on standing by.
    void Setup(CBattleChar& character, bool canRepeat);
    /// Once a frame. True when the player has decided.
    bool Update() { return m_buttons.UpdateKeepingFocus(); }
    BattleOrder GetDecided() const { return static_cast<BattleOrder>(m_buttons.GetDecided()); }
    /// Without `withOrders` their place is free for a list.
    HRESULT Draw(const CBattleChar& character, bool withOrders);

private:
    CBtlButtonSelectList m_buttons{Count};
    CBattleTextLabel m_help;
    std::int32_t m_helpOrder = -1;
    const CBattleChar* m_character = nullptr;
};
