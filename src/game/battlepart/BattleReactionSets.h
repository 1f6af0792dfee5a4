// Who may interrupt an action, and who of them interrupts whom in turn.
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
    ReactionKind parentKind = ReactionKind::None;
    CBattleChar* target = nullptr;   ///< Of the reaction that this set answers.
    CBattleChar* reacted = nullptr;  ///< To whom they react. Null in the first set: whom the battle shows.
    std::vector<SReactionCandidate> candidates{};
    bool isChecked = false;
};

/// In the order in which they are asked. False when there is nobody.
bool BattleGatherReactions(const CBattleCtrl& ctrl, const CBattleParam& param, SReactionSet& set);

/// Reactions to an accepted reaction are asked for before the next candidate. What was accepted first acts last but one,
/// and so on: the battle's chain begins with its last member.
class CReactionStack {
public:
    explicit CReactionStack(ReactionKind window) { m_sets.push_back({.kind = window}); }

    SReactionSet& Current() { return m_sets[m_depth]; }
    /// After the current set's candidates have decided. False when nobody is left to be asked.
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

    std::vector<SReactionSet> m_sets;  // the first one is the window's own
    std::size_t m_depth = 0;
};
