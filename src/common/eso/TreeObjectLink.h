// A scene object's place in a tree. Objects have two: one says whose matrix and colour they inherit, the other one in
// which order they are drawn.
#pragma once

class CTest3DObject;

class CTreeObjectLink {
public:
    explicit CTreeObjectLink(CTest3DObject& owner) : m_owner(owner) {}
    ~CTreeObjectLink() { Unlink(true); }
    CTreeObjectLink(const CTreeObjectLink&) = delete;
    CTreeObjectLink& operator=(const CTreeObjectLink&) = delete;

    /// Becomes the parent's last child, or its first one. What is its child already stays where it is unless it shall
    /// be the first. False, and nothing happens, for a parent that is the node itself or lies below it.
    bool SetBaseObject(CTreeObjectLink& parent, bool insertFirst = false);
    /// Leaves the parent; the children come along or lose their parent.
    void Unlink(bool detachChildren = false);

    CTest3DObject& Owner() const { return m_owner; }
    CTreeObjectLink* Parent() const { return m_parent; }
    CTreeObjectLink* FirstChild() const { return m_firstChild; }
    CTreeObjectLink* LastChild() const { return m_lastChild; }
    CTreeObjectLink* Previous() const { return m_previous; }
    CTest3DObject* ParentObject() const { return m_parent ? &m_parent->m_owner : nullptr; }

    /// The next one of the tree below `top`: parents come before their children, children in their order. Null at the
    /// end.
    CTreeObjectLink* NextBelow(const CTreeObjectLink& top) const;

private:
    bool IsBelow(const CTreeObjectLink& other) const;  // also true for the node itself

    CTest3DObject& m_owner;
    CTreeObjectLink* m_parent = nullptr;
    CTreeObjectLink* m_firstChild = nullptr;
    CTreeObjectLink* m_lastChild = nullptr;
    CTreeObjectLink* m_next = nullptr;
    CTreeObjectLink* m_previous = nullptr;
};
