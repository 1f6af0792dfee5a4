#include "userinterface/UIFItem.h"

#include "app/Log.h"
#include "userinterface/UIFControl.h"

namespace GsUIF {

namespace {

IItemHandler plainHandler;

}  // namespace

bool IItemHandler::HitTest(const CItem& item, POINT position) {
    return item.GetScreenRect().Contains(position);
}

bool IItemHandler::OnNotify(CItem& item, const SItemNotify& notify) {
    return item.NotifyParent(notify);
}

CItem::CItem(const SItemParam& param) : m_param(param), m_handler(&plainHandler) {}

void CItem::SetHandler(IItemHandler* handler) {
    m_handler = handler ? handler : &plainHandler;
}

void CItem::SetPosition(std::int32_t x, std::int32_t y) {
    m_param.x = x;
    m_param.y = y;
    UpdateScreenPosition();
}

void CItem::UpdateScreenPosition() {
    const POINT origin = m_parent ? m_parent->m_screen : POINT{};
    m_screen = {origin.x + m_param.x, origin.y + m_param.y};
    for (const auto& [id, child] : m_children) {
        child->UpdateScreenPosition();
    }
}

bool CItem::SetSize(std::int32_t width, std::int32_t height) {
    if (width < 0 || height < 0) {
        LogFail(E_INVALIDARG);
        return false;
    }
    m_param.width = width;
    m_param.height = height;
    return true;
}

RECT CItem::GetScreenRect() const {
    return RectAt(m_screen, GetSize());
}

// State.

void CItem::Enable(bool enable) {
    const std::shared_ptr<CItem> keep = shared_from_this();  // whoever loses the focus may destroy the item
    m_param.flags = enable ? m_param.flags & ~ItemFlag::Disabled : m_param.flags | ItemFlag::Disabled;
    UpdateBelow();
    if (m_control) {
        enable ? m_control->ReturnFocus(m_waiting) : m_control->CoverFocus();
    }
}

/// Tells the items below whether an ancestor disables them.
void CItem::UpdateBelow() {
    for (const auto& [id, child] : m_children) {
        child->m_parentDisabled = IsUnusable();
        child->UpdateBelow();
    }
}

bool CItem::IsUnusable() const {
    return (m_param.flags & ItemFlag::Disabled) || (m_parentDisabled && !(m_param.flags & ItemFlag::IgnoresParent));
}

bool CItem::IsInActiveLayer() const {
    return m_control && m_control->IsLayerActive(m_layer, m_param.ownerLayer);
}

bool CItem::IsUsable() const {
    return (m_param.flags & ItemFlag::Selectable) && !IsUnusable() && IsInActiveLayer();
}

// Focus.

bool CItem::SetFocus(bool byMouse) {
    return m_control && m_control->SetFocusItem(this, byMouse);
}

bool CItem::SetFocusQuietly() {
    return m_control && m_control->SetFocusQuietly(*this);
}

bool CItem::KillFocus() {
    return HasFocus() && m_control->SetFocusItem(nullptr, false);
}

bool CItem::HasFocus() const {
    return m_control && m_control->GetFocusItem() == this;
}

bool CItem::KeepsFocus() const {
    return m_parent && (m_parent->GetFlags() & ItemFlag::KeepsFocus) && !(GetFlags() & ItemFlag::SkippedByKeys);
}

bool CItem::BeginCapture() {
    return m_control && m_control->BeginCapture(*this);
}

bool CItem::EndCapture() {
    return m_control && m_control->EndCapture(*this);
}

bool CItem::HasCapture() const {
    return HasFocus() && m_control->IsCaptured();
}

void CItem::InvalidateHover() {
    if (m_control) {
        m_control->InvalidateHover();
    }
}

bool CItem::NotifyParent(const SItemNotify& notify) {
    return m_parent && m_parent->Send([&](IItemHandler& handler) { return handler.OnNotify(*m_parent, notify); });
}

// The tree.

CItem* CItem::FindChild(std::uint16_t id) const {
    const auto found = m_children.find(id);
    return found == m_children.end() ? nullptr : found->second.get();
}

CItem* CItem::GetFirstChild() const {
    return m_children.empty() ? nullptr : m_children.begin()->second.get();
}

CItem* CItem::GetChildAt(std::size_t n) const {
    return n < m_children.size() ? std::next(m_children.begin(), static_cast<std::ptrdiff_t>(n))->second.get()
                                 : nullptr;
}

void CItem::DestroyChildren() {
    const std::shared_ptr<CItem> keep = shared_from_this();  // whoever hears of it may destroy this item as well
    while (!m_children.empty()) {
        m_children.begin()->second->Detach();
    }
}

void CItem::Detach() {
    const std::shared_ptr<CItem> keep = shared_from_this();
    m_param.flags &= ~ItemFlag::Selectable;  // whoever hears of the lost focus can't give it back
    if (m_control) {
        m_control->Forget(*this);
    }
    SetHandler(nullptr);  // its own one stays: this may be one of its messages
    DestroyChildren();
    if (m_parent) {
        m_parent->m_children.erase(m_param.id);
    }
    m_parent = nullptr;
    m_control = nullptr;
}

CItemOwner& CItemOwner::operator=(CItemOwner&& other) noexcept {
    if (this != &other) {
        Reset();
        m_item = std::move(other.m_item);
    }
    return *this;
}

void CItemOwner::Reset() {
    if (const std::shared_ptr<CItem> item = m_item.lock()) {
        item->SetHandler(nullptr);  // the owner may be half gone already
        item->Detach();
    }
    m_item.reset();
}

}  // namespace GsUIF
