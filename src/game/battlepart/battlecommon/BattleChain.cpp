#include "battlecommon/BattleChain.h"

#include "battlecommon/BattleChar.h"

CBattleChar* CBattleChain::NextOf(const CBattleChar& character) {
    return character.m_next;
}

CBattleChar* CBattleChain::Last(CBattleChar* from) {
    for (int i = 0; from && from->m_next && i < MaxLength; ++i) {
        from = from->m_next;
    }
    return from;
}

std::int32_t CBattleChain::Count() const {
    std::int32_t count = 0;
    ForEach([&](const CBattleChar&) { ++count; });
    return count;
}

void CBattleChain::Clear() {
    while (m_first) {
        Remove(*m_first);
    }
    m_current = nullptr;
}

void CBattleChain::Remove(CBattleChar& character) {
    if (character.m_previous) {
        character.m_previous->m_next = character.m_next;
    }
    if (character.m_next) {
        character.m_next->m_previous = character.m_previous;
    }
    if (m_first == &character) {
        m_first = character.m_next;
    }
    if (m_current == &character) {
        m_current = character.m_previous;
    }
    character.m_next = character.m_previous = nullptr;
}

void CBattleChain::RemoveBehind(const CBattleChar& character) {
    while (CBattleChar* const next = NextOf(character)) {
        Remove(*next);
    }
}

void CBattleChain::Add(CBattleChar& character) {
    if (!m_first) {
        m_first = &character;
    } else if (&character != m_first) {
        Remove(character);
        CBattleChar* const last = Last(m_first);
        last->m_next = &character;
        character.m_previous = last;
    }
    m_current = &character;
}

CBattleChar* CBattleChain::WalkBack(CBattleChar* from, const CBattleChar* wanted) const {
    for (int i = 0; from && i < MaxLength; from = from->m_previous, ++i) {
        if (from == wanted || from == m_first) {
            return from;
        }
    }
    return nullptr;
}

CBattleChar* CBattleChain::FindBack(CBattleChar& from, const CBattleChar* character) const {
    const CBattleChar* const wanted = character ? character : from.linked;
    CBattleChar* const found = WalkBack(&from, wanted);
    CBattleChar* const other = found ? found : WalkBack(from.linked, wanted);
    return other ? other : &from;
}

void CBattleChain::SeekBack(CBattleChar* character) {
    if (m_current) {
        m_current = FindBack(*m_current, character);
    }
}

bool CBattleChain::GoToEnd(bool* reacting) {
    const bool moves = m_current && m_current->m_next;
    if (moves) {
        m_current = Last(m_current);
    }
    if (reacting) {
        *reacting = m_current && m_current->reactingTo;
    }
    return moves;
}

CBattleChar* CBattleChain::PeekNext() const {
    if (!m_current || !m_first || !m_current->m_previous) {
        return nullptr;
    }
    CBattleChar* const next = FindBack(*m_current->m_previous, m_current->linked);
    if (next->Has(BattleCharFlag::Started)) {
        return next;
    }
    CBattleChar* const last = Last(next);
    return last == m_current ? m_current->m_previous : last;
}

void CBattleChain::EndCurrent() {
    if (!m_current || m_current == m_first) {
        Clear();
        return;
    }
    CBattleChar* const linked = m_current->linked;
    Remove(*m_current);
    m_current = m_current ? m_current : m_first;
    SeekBack(linked);
    if (!m_current->Has(BattleCharFlag::Started)) {
        GoToEnd();
    }
}
