// Who acts now and whom he interrupted: an actor begins the chain, and those who react are appended. The last one acts
// first.
#pragma once

#include <cstdint>

class CBattleChar;

class CBattleChain {
public:
    CBattleChar* First() const { return m_first; }
    CBattleChar* Current() const { return m_current; }
    std::int32_t Count() const;

    /// At the end, and it acts now.
    void Add(CBattleChar& character);
    /// Back to that one, or to the first. Null: to the target of the acting one's reaction.
    void SeekBack(CBattleChar* character);
    /// To the last one, whose turn it is. False when he is the acting one already. `reacting`: he reacts to somebody.
    bool GoToEnd(bool* reacting = nullptr);
    /// Who will act once the acting one has ended. Null for nobody.
    CBattleChar* PeekNext() const;
    /// Takes it out, wherever it stands.
    void Remove(CBattleChar& character);
    void RemoveBehind(const CBattleChar& character);
    static bool HasNext(const CBattleChar& character) { return NextOf(character) != nullptr; }
    /// Takes the acting one out. Whoever PeekNext named acts now.
    void EndCurrent();
    void Clear();

    /// From the first on.
    template <typename Action>
    void ForEach(Action action) const;

private:
    static constexpr int MaxLength = 8;

    CBattleChar* WalkBack(CBattleChar* from, const CBattleChar* wanted) const;
    CBattleChar* FindBack(CBattleChar& from, const CBattleChar* character) const;
    static CBattleChar* Last(CBattleChar* from);
    static CBattleChar* NextOf(const CBattleChar& character);

    CBattleChar* m_first = nullptr;
    CBattleChar* m_current = nullptr;
};

template <typename Action>
void CBattleChain::ForEach(Action action) const {
    int length = 0;
    for (CBattleChar* each = m_first; each && length < MaxLength; each = NextOf(*each), ++length) {
        action(*each);
    }
}
