// One of those who fight. What it has chosen and what happens to it is in its base class; its script, its animations and
// its pictures are members.
#pragma once

#include <string_view>

#include "battlecommon/BattleCharPictures.h"
#include "battlecommon/BattleCharState.h"
#include "battlecommon/BattleClips.h"
#include "battlescript/BattleScript.h"

class CTaskInfo;
class CWork_Battle;

/// Whether characters load their scripts. A battle that is only calculated needs none.
enum class BattleScripts : std::uint8_t { Load, Leave };

class CBattleChar : public CBattleCharState {
public:
    CBattleChar() = default;
    ~CBattleChar() { Release(); }

    HRESULT Setup(SBattlePlace newPlace, CCharInfo& character, bool group, BattleScripts scripts);
    void Reset();
    void Release();

    /// Without a label the script goes on where it waits. S_FALSE while it waits. Nothing happens for a label that it
    /// doesn't have.
    HRESULT RunScriptLabel(CTaskInfo& task, CWork_Battle& work, std::u16string_view label);
    /// Runs the label to its end at once, whatever the script is doing. What goes wrong there is only logged.
    /// `ofPartner`: the script is that of its partner, if it has one.
    void RunLabelToEnd(CTaskInfo& task, CWork_Battle& work, std::u16string_view label, bool ofPartner = false);

    /// With a partner it has the partner's HP, and with `shareSlots` also its skills. Null ends that.
    HRESULT SetPartner(CBattleChar* other, bool shareSlots = false);

    /// Where its animation runs.
    BattleLayer GetLayer() const { return Has(BattleCharFlag::OnSubLayer) ? BattleLayer::Sub : BattleLayer::Main; }

    CBattleScript script;
    CBattleClips clips{*this};
    CBattleCharPictures pictures;
    CTaskInfo* animationTask = nullptr;

private:
    friend class CBattleChain;
    std::u16string_view GetScriptName() const;

    CBattleChar* m_next = nullptr;
    CBattleChar* m_previous = nullptr;
};
