// A circular intrusive list, ordered by a key. Nodes are members of the objects they link.
#pragma once

#include <cstdint>

/// Owner is the object that embeds the node. A fresh node is a ring of its own; a destroyed one leaves its ring.
template <typename Owner>
class CChain {
public:
    explicit CChain(Owner* owner = nullptr) : m_owner(owner) {}
    ~CChain() { Unlink(); }
    CChain(const CChain&) = delete;
    CChain& operator=(const CChain&) = delete;

    CChain* Next() const { return m_next; }
    CChain* Previous() const { return m_previous; }
    Owner* GetOwner() const { return m_owner; }
    bool IsLinked() const { return m_next != this; }

    std::uint32_t GetKey() const { return m_key; }
    /// Takes effect with the next InsertByKey.
    void SetKey(std::uint32_t key) { m_key = key; }

    void Unlink() {
        m_next->m_previous = m_previous;
        m_previous->m_next = m_next;
        m_next = m_previous = this;
    }

    /// Takes the node out of its ring and links it next to this one.
    void Relink(CChain& node, bool before) {
        if (&node == this) {
            return;
        }
        node.Unlink();
        CChain* const next = before ? this : m_next;
        node.m_next = next;
        node.m_previous = next->m_previous;
        next->m_previous->m_next = &node;
        next->m_previous = &node;
    }

    /// Called on a ring's head, whose own key counts: the node goes before the first one with a greater key, else to
    /// the end. Equal keys keep the order in which they came.
    void InsertByKey(CChain& node) {
        if (&node == this) {
            return;
        }
        node.Unlink();
        CChain* place = this;
        do {
            if (place->m_key > node.m_key) {
                break;
            }
            place = place->m_next;
        } while (place != this);
        place->Relink(node, true);
    }

private:
    CChain* m_next = this;
    CChain* m_previous = this;
    Owner* m_owner;
    std::uint32_t m_key = 0;
};
