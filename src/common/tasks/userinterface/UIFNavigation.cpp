// How direction keys find their way from item to item.
#include "app/InputPlus.h"
#include "app/Log.h"
#include "userinterface/UIFControl.h"

namespace GsUIF {

namespace {

constexpr std::uint32_t FirstSpecialLink = 0x10000;  // below it stand the ids of siblings
constexpr std::uint32_t FirstTargetless = 0x40000;

struct DirectionKey {
    std::uint64_t button;
    Direction direction;
};
constexpr DirectionKey DirectionKeys[] = {{Button::Up, Direction::Up},
                                          {Button::Down, Direction::Down},
                                          {Button::Left, Direction::Left},
                                          {Button::Right, Direction::Right}};

}  // namespace

void IItemHandler::OnKey(CItem& item, const SItemKeys& keys) {
    for (const DirectionKey& key : DirectionKeys) {
        if (keys.repeated & key.button) {
            item.Navigate(key.direction);
            return;
        }
    }
}

void IItemHandler::OnNavigate(CItem& item, SItemNavigation& navigation) {
    item.AskParent(navigation);
}

void IItemHandler::OnFocusEntry(CItem& item, SItemFocusEntry& entry) {
    item.AskParent(entry);
}

void CItem::Navigate(Direction direction) {
    const std::shared_ptr<CItem> keep = shared_from_this();
    SItemNavigation navigation{.direction = direction, .target = FindNeighbor(direction), .source = this};
    AskParent(navigation);
    if (m_control) {
        m_control->SetFocusItem(navigation.target, false);
    }
}

void CItem::AskParent(SItemNavigation& navigation) {
    if (m_parent) {
        m_parent->Send([&](IItemHandler& handler) { handler.OnNavigate(*m_parent, navigation); });
    }
}

void CItem::AskParent(SItemFocusEntry& entry) {
    if (m_parent) {
        m_parent->Send([&](IItemHandler& handler) { handler.OnFocusEntry(*m_parent, entry); });
    }
}

bool CItem::Passes(const ItemFilter& filter) const {
    return (!filter.usable || IsUsable()) && (!filter.enabled || !IsUnusable()) &&
           (!filter.notSkipped || !(m_param.flags & ItemFlag::SkippedByKeys));
}

void CItem::SetLink(Direction direction, std::uint32_t link) {
    SItemLinks& links = m_param.links;
    (direction == Direction::Up     ? links.up
     : direction == Direction::Down ? links.down
     : direction == Direction::Left ? links.left
                                    : links.right) = link;
}

std::uint32_t CItem::GetLink(Direction direction) const {
    const SItemLinks& links = m_param.links;
    switch (direction) {
        case Direction::Up:
            return links.up;
        case Direction::Down:
            return links.down;
        case Direction::Left:
            return links.left;
        case Direction::Right:
            return links.right;
    }
    return ItemLink::None;
}

CItem* CItem::FindNeighbor(Direction direction, ItemFilter filter) {
    if (!m_parent) {
        return nullptr;
    }
    const std::uint32_t link = GetLink(direction);
    if (link < FirstSpecialLink) {
        return FollowLinks(link, direction, filter);
    }
    switch (link) {
        case ItemLink::Next:
            return FindNextSibling(filter);
        case ItemLink::Previous:
            return FindPrevSibling(filter);
        case ItemLink::NextInTree:
            return FindNextInTree(filter);
        case ItemLink::PreviousInTree:
            return FindPrevInTree(filter);
        default:
            break;
    }
    if (link >= ItemLink::Stay) {
        return link < FirstTargetless ? this : nullptr;
    }
    LogFail(E_INVALIDARG);
    return nullptr;
}

/// From sibling to sibling until one passes; a chain that ends without one leads back here.
CItem* CItem::FollowLinks(std::uint32_t id, Direction direction, ItemFilter filter) {
    for (std::size_t step = 0; step <= m_parent->GetChildCount(); ++step) {
        CItem* const sibling = m_parent->FindChild(static_cast<std::uint16_t>(id));
        if (!sibling || sibling == this || sibling->Passes(filter)) {
            return sibling;
        }
        id = sibling->GetLink(direction);
        if (id >= FirstSpecialLink) {
            return filter.noWrap ? nullptr : this;
        }
    }
    LogFail(E_INVALIDARG);  // the links run in a circle that leaves this item out
    return nullptr;
}

CItem* CItem::GetNextSibling() const {
    const auto next = m_parent->m_children.upper_bound(m_param.id);
    return next == m_parent->m_children.end() ? nullptr : next->second.get();
}

CItem* CItem::GetPrevSibling() const {
    const auto own = m_parent->m_children.lower_bound(m_param.id);
    return own == m_parent->m_children.begin() ? nullptr : std::prev(own)->second.get();
}

CItem* CItem::GetLastChild() const {
    return m_children.empty() ? nullptr : m_children.rbegin()->second.get();
}

CItem* CItem::FindNextSibling(ItemFilter filter) {
    for (CItem* item = GetNextSibling(); item != this; item = item->GetNextSibling()) {
        if (!item) {
            if (filter.noWrap) {
                return nullptr;
            }
            item = m_parent->GetFirstChild();
            if (item == this) {
                break;
            }
        }
        if (item->Passes(filter)) {
            return item;
        }
    }
    return this;
}

CItem* CItem::FindPrevSibling(ItemFilter filter) {
    for (CItem* item = GetPrevSibling(); item != this; item = item->GetPrevSibling()) {
        if (!item) {
            if (filter.noWrap) {
                return nullptr;
            }
            item = m_parent->GetLastChild();
            if (item == this) {
                break;
            }
        }
        if (item->Passes(filter)) {
            return item;
        }
    }
    return this;
}

CItem* CItem::FindNextInTree(ItemFilter filter) {
    CItem* item = this;
    while (true) {
        bool isFirst = true;  // of its level, or right after a childless sibling
        CItem* next = item->GetFirstChild();
        for (; !next; item = item->m_parent, isFirst = false) {
            if (!item->m_parent) {
                return nullptr;
            }
            next = item->GetNextSibling();
            if (next) {
                break;
            }
        }
        item = next;
        const std::uint32_t stops = ItemFlag::WalkStop | (isFirst ? ItemFlag::WalkStopIfFirst : 0);
        if ((item->m_param.flags & stops) && item->Passes(filter)) {
            return item;
        }
    }
}

CItem* CItem::FindPrevInTree(ItemFilter filter) {
    CItem* remembered = nullptr;  // passed the filter on the way to a stop
    for (CItem* item = this; item->m_parent;) {
        if (CItem* const previous = item->GetPrevSibling()) {
            item = previous;
            while (CItem* const last = item->GetLastChild()) {
                item = last;
            }
        } else {
            item = item->m_parent;
        }
        const bool isFirst = item->m_parent && !item->GetPrevSibling();
        const std::uint32_t stops = ItemFlag::WalkStop | (isFirst ? ItemFlag::WalkStopIfFirst : 0);
        const bool isStop = (item->m_param.flags & stops) != 0;
        if (item->Passes(filter)) {
            if (isStop) {
                return item;
            }
            remembered = item;
        } else if (isStop && remembered) {
            return remembered;
        }
    }
    return nullptr;
}

}  // namespace GsUIF
