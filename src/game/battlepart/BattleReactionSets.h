// Who may interrupt an action, and who may in turn interrupt those.
#pragma once

#include <vector>

#include "battlecommon/BattleCharState.h"

class CBattleChar;
class CBattleCtrl;
class CBattleParam;

struct SReactionCandidate {
    CBattleChar* character = nullptr;
    CBattleChar* target = nullptr;  ///< Null when its skill needs none.
    bool isAccepted = true;
};

/// Those who can react to one character.
struct SReactionSet {
    ReactionKind kind = ReactionKind::Declared;
    ReactionKind parentKind = ReactionKind::None;  ///< The `kind` of the set in which `reacted` accepted.
    CBattleChar* target = nullptr;                 ///< The target of that reaction.
    CBattleChar* reacted = nullptr;                ///< To whom they react. For the first set `kind` decides it.
    std::vector<SReactionCandidate> candidates{};
    bool isChecked = false;  ///< Its candidates have decided.
};

/// In the order in which they are asked. False when there is nobody.
bool BattleGatherReactions(const CBattleCtrl& ctrl, const CBattleParam& param, SReactionSet& set);

/// Once the candidates of a set have decided, a set opens for each who accepted: those who could react to him. In the
/// end the battle's chain gets all who accepted, in the order of ForEachAccepted. Its last one acts first: that is the
/// first candidate who accepted, or whoever reacts to him.
class CReactionStack {
public:
    explicit CReactionStack(ReactionKind window) { m_sets.push_back({.kind = window}); }

    SReactionSet& Current() { return m_sets[m_depth]; }
    /// After the current set's candidates have decided: on to the next set. False when all have been asked.
    bool GoOn();

    /// All that were accepted, in the order in which the chain takes them.
    template <typename Action>
    void ForEachAccepted(Action action) const {
        for (std::size_t i = 1; i < m_sets.size(); ++i) {
            action(m_sets[i]);
        }
    }

private:
    static constexpr std::size_t Limit = 8;

    std::vector<SReactionSet> m_sets;  // the first one answers the action itself
    std::size_t m_depth = 0;
};
