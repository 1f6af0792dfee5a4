// The one whom a skill will reach, beside the character that is to use it. A new one comes from above, the old one
// sinks away.
#pragma once

#include "app/Tween.h"
#include "battlecommon/BattleCharInfo.h"

class CBattleTargetView {
public:
    CBattleTargetView() { m_comes.Set(0, 1, 1); }  // `instead` is seen, too, when there was no target yet
    /// `skill` is what the character has chosen; null for nothing. True when another one comes.
    bool Update(const CBattleChar& character, const CCharSkillData* skill);
    /// Once a frame.
    void Step();
    /// `side` is the character's. `instead`, which may be null, is shown in the target's place.
    HRESULT Draw(CBattleCharInfo& info, std::int32_t side, CBattleChar* instead) const;

private:
    CBattleChar* m_target = nullptr;
    CBattleChar* m_old = nullptr;  // while it slides away
    std::int32_t m_oldShift = 0;
    CFloatTween m_comes, m_goes, m_fades;
};
