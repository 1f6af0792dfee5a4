#include "TreeObjectLink.h"

#include "app/Log.h"

bool CTreeObjectLink::SetBaseObject(CTreeObjectLink& parent, bool insertFirst) {
    if (m_parent == &parent && !insertFirst) {
        return true;
    }
    if (parent.IsBelow(*this)) {
        LogPrint(Here(), LogType::Error, u"同一オブジェクトをリンクしてます");
        return false;
    }
    Unlink();
    m_parent = &parent;
    m_previous = insertFirst ? nullptr : parent.m_lastChild;
    m_next = insertFirst ? parent.m_firstChild : nullptr;
    (m_previous ? m_previous->m_next : parent.m_firstChild) = this;
    (m_next ? m_next->m_previous : parent.m_lastChild) = this;
    return true;
}

void CTreeObjectLink::Unlink(bool detachChildren) {
    while (detachChildren && m_firstChild) {
        m_firstChild->Unlink();
    }
    if (!m_parent) {
        return;
    }
    (m_previous ? m_previous->m_next : m_parent->m_firstChild) = m_next;
    (m_next ? m_next->m_previous : m_parent->m_lastChild) = m_previous;
    m_parent = m_next = m_previous = nullptr;
}

CTreeObjectLink* CTreeObjectLink::NextBelow(const CTreeObjectLink& top) const {
    if (m_firstChild) {
        return m_firstChild;
    }
    const CTreeObjectLink* node = this;
    while (node != &top && !node->m_next) {
        node = node->m_parent;
    }
    return node == &top ? nullptr : node->m_next;
}

bool CTreeObjectLink::IsBelow(const CTreeObjectLink& other) const {
    const CTreeObjectLink* node = this;
    while (node && node != &other) {
        node = node->m_parent;
    }
    return node != nullptr;
}
