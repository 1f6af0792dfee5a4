#include "userinterface/UIFControl.h"

#include <algorithm>
#include <utility>

#include "MainWindow.h"
#include "app/InputPlus.h"
#include "app/Log.h"

namespace GsUIF {

CControl TheUIControl;

namespace {

constexpr std::uint32_t LastLayer = AllLayers - 1;

/// Lets the focus into the tree when a direction key is pushed and nobody has it.
class CRootHandler : public IItemHandler {
public:
    explicit CRootHandler(CControl& control) : m_control(control) {}

    void OnKey(CItem& root, const SItemKeys& keys) override {
        const bool forward = keys.repeated & (Button::Down | Button::Right);
        const bool backward = keys.repeated & (Button::Up | Button::Left);
        CItem* target = root.GetFirstChild();
        if (!target || !(forward || backward)) {
            return;
        }
        if (!target->IsUsable()) {
            target = target->FindNextInTree();
        }
        if (target && !forward) {
            target = target->FindPrevSibling();
        }
        const std::uint64_t vertical = forward ? Button::Down : Button::Up;
        SItemFocusEntry entry{.backward = !forward, .vertical = (keys.repeated & vertical) != 0, .target = target};
        if (target) {
            const std::shared_ptr<CItem> keep = target->shared_from_this();
            target->GetHandler().OnFocusEntry(*target, entry);
            m_control.SetFocusItem(entry.target, false);
        }
    }
    bool HitTest(const CItem& /*item*/, POINT /*position*/) override { return true; }

private:
    CControl& m_control;
};

}  // namespace

// The tree.

void CControl::ResetRoot() {
    Clear();
    m_root = std::make_shared<CItem>(SItemParam{});
    m_root->m_ownHandler = std::make_unique<CRootHandler>(*this);
    m_root->SetHandler(m_root->m_ownHandler.get());
    m_root->m_control = this;
    m_root->SetLayer(AllLayers);
}

void CControl::Clear() {
    if (m_root) {
        m_root->Detach();
    }
    m_root.reset();
    m_focus = nullptr;
    m_captured = m_hoverInvalid = false;
    m_owner = 0;
}

HRESULT CControl::CreateItem(CItemOwner& owner, CItem* parent, const SItemParam& param, IItemHandler& handler) {
    owner.Reset();
    const auto item = std::make_shared<CItem>(param);
    item->SetHandler(&handler);
    const HRESULT hr = Attach(item, parent);
    if (Succeeded(hr)) {
        owner.m_item = item;
    }
    return hr;
}

HRESULT CControl::CreateButton(CItem* parent, const SItemParam& param, const SButtonOptions& options, CItem** item) {
    return CreateItem(parent, param, std::make_unique<CButtonForm>(options), item);
}

HRESULT CControl::CreateScrollBar(CItem* parent, const SItemParam& param, const SScrollBarOptions& options,
                                  CScrollBarForm*& bar) {
    auto form = std::make_unique<CScrollBarForm>(options);
    CScrollBarForm& created = *form;
    TRY(CreateItem(parent, param, std::move(form), &created.m_item));
    bar = &created;
    return S_OK;
}

HRESULT CControl::CreateItem(CItem* parent, const SItemParam& param, std::unique_ptr<IItemHandler> handler,
                             CItem** item) {
    const auto newItem = std::make_shared<CItem>(param);
    newItem->SetHandler(handler.get());
    newItem->m_ownHandler = std::move(handler);
    const HRESULT hr = Attach(newItem, parent);
    if (item) {
        *item = Succeeded(hr) ? newItem.get() : nullptr;
    }
    return hr;
}

HRESULT CControl::Attach(std::shared_ptr<CItem> item, CItem* parent) {
    item->m_layer = parent ? parent->m_layer : GetLayer(item->m_param.ownerLayer);
    parent = parent ? parent : m_root.get();
    if (!parent || parent->m_control != this) {
        return LogFail(E_INVALIDARG);
    }
    if (!parent->m_children.try_emplace(item->GetId(), item).second) {
        return LogFail(E_ALREADY_EXISTS);
    }
    item->m_control = this;
    item->m_parent = parent;
    item->m_parentDisabled = parent->IsUnusable();
    item->UpdateScreenPosition();
    return S_OK;
}

bool CControl::DestroyItem(CItem* item) {
    if (!item || !ContainsItem(item)) {
        return false;
    }
    item->Detach();
    return true;
}

bool CControl::ContainsItem(const CItem* item) const {
    const auto contains = [item](const auto& self, const CItem& top) -> bool {
        return &top == item || std::any_of(top.m_children.begin(), top.m_children.end(),
                                           [&](const auto& child) { return self(self, *child.second); });
    };
    return m_root && contains(contains, *m_root);
}

// Focus.

bool CControl::SetFocusItem(CItem* item, bool byMouse) {
    if (item && item != m_focus && !ContainsItem(item)) {  // it may have died since somebody chose it
        LogFail(E_INVALIDARG);
        return false;
    }
    if (item && LetWait(*item)) {
        return false;
    }
    const std::shared_ptr<CItem> next = item && item->IsUsable() ? item->shared_from_this() : nullptr;
    if (next.get() == m_focus) {
        return true;
    }
    m_captured = false;
    const std::shared_ptr<CItem> old = m_focus ? m_focus->shared_from_this() : nullptr;
    if (old && !TakeFocus(*old, next.get())) {
        return false;
    }
    return !next || GiveFocus(*next, old.get(), byMouse);
}

bool CControl::SetFocusQuietly(CItem& item) {
    const bool wasQuiet = std::exchange(m_isQuiet, true);
    const bool isSet = SetFocusItem(&item, false);
    m_isQuiet = wasQuiet;
    return isSet;
}

void CControl::CoverFocus() {
    if (!m_focus || m_focus->IsUsable()) {
        return;
    }
    const std::shared_ptr<CItem> item = m_focus->shared_from_this();
    const bool wasQuiet = std::exchange(m_isQuiet, true);
    item->KillFocus();
    m_isQuiet = wasQuiet;
    if (!m_focus && !(item->GetFlags() & ItemFlag::SkippedByKeys)) {  // what only the mouse reaches doesn't wait
        LetWait(*item);
    }
}

bool CControl::LetWait(CItem& item) {
    const bool canHaveIt = (item.GetFlags() & ItemFlag::Selectable) && !(item.GetFlags() & ItemFlag::Disabled);
    if (!canHaveIt || item.IsUsable()) {
        return false;
    }
    CItem* cover = item.m_parent;
    while (cover && !(cover->GetFlags() & ItemFlag::Disabled)) {
        cover = cover->m_parent;
    }
    if (!cover && item.m_param.ownerLayer) {
        return false;
    }
    (cover ? cover->m_waiting : m_waiting[item.m_layer]) = item.weak_from_this();
    return true;
}

void CControl::ReturnFocus(std::weak_ptr<CItem>& waiting) {
    const std::shared_ptr<CItem> item = std::exchange(waiting, {}).lock();
    if (item && item->IsAttached() && !LetWait(*item) && !m_focus) {
        SetFocusQuietly(*item);
    }
}

std::shared_ptr<CItem> CControl::FindKeeper() const {
    const auto found = m_keepers.find(m_layer);
    const std::shared_ptr<CItem> keeper = found == m_keepers.end() ? nullptr : found->second.lock();
    return keeper && keeper->IsUsable() ? keeper : nullptr;
}

// Whoever is asked may do anything: destroy the items, or give the focus to another one.

bool CControl::TakeFocus(CItem& old, CItem* next) {
    if (old.NotifyParent({.event = ItemEvent::ChildLosesFocus, .item = &old, .other = next})) {
        return false;
    }
    if (m_focus == &old && old.Send([&](IItemHandler& handler) { return handler.OnFocusLost(old, next); })) {
        return false;
    }
    if (m_focus && m_focus != &old) {
        return false;
    }
    m_focus = nullptr;
    if (!next && FindKeeper().get() == &old) {
        m_keepers.erase(m_layer);  // it gave the focus up
    }
    return true;
}

bool CControl::GiveFocus(CItem& next, CItem* old, bool byMouse) {
    if (next.NotifyParent({.event = ItemEvent::ChildGetsFocus, .item = &next, .byMouse = byMouse, .other = old})) {
        return false;
    }
    if (m_focus || !next.IsUsable()) {
        return false;
    }
    m_focus = &next;
    m_isFocusByMouse = byMouse;
    const bool refused = next.Send([&](IItemHandler& handler) { return handler.OnFocusGained(next, old, byMouse); });
    if (refused && m_focus == &next) {
        m_focus = nullptr;
    }
    if (m_focus == &next && next.KeepsFocus() && !m_owner) {
        m_keepers[m_layer] = next.weak_from_this();
    }
    return m_focus == &next;
}

void CControl::Forget(const CItem& item) {
    if (m_focus != &item) {
        return;
    }
    CItem& old = *std::exchange(m_focus, nullptr);
    m_captured = false;
    old.NotifyParent({.event = ItemEvent::ChildLosesFocus, .item = &old});
    old.Send([&](IItemHandler& handler) { return handler.OnFocusLost(old, nullptr); });
}

bool CControl::BeginCapture(const CItem& item) {
    m_captured = m_captured || m_focus == &item;
    return m_focus == &item;
}

bool CControl::EndCapture(const CItem& item) {
    m_captured = m_captured && m_focus != &item;
    return m_focus == &item;
}

// Layers.

bool CControl::IsLayerActive(std::uint32_t layer, bool ownerLayer) const {
    return layer == AllLayers || (ownerLayer == (m_owner != 0) && layer == GetLayer(ownerLayer));
}

bool CControl::PushInputLayer(OwnerToken owner) {
    return ChangeLayer(owner, true);
}

bool CControl::PopInputLayer(OwnerToken owner) {
    return ChangeLayer(owner, false);
}

bool CControl::ChangeLayer(OwnerToken owner, bool up) {
    std::uint32_t& layer = owner ? m_ownerLayer : m_layer;
    if ((owner && owner != m_owner) || layer == (up ? LastLayer : 0)) {
        LogFail(E_INVALIDARG);
        return false;
    }
    up ? ++layer : --layer;
    CoverFocus();
    if (!up) {
        ReturnFocus(m_waiting[m_layer]);
    }
    return true;
}

HRESULT CControl::AcquireOwner(OwnerToken& token) {
    if (m_owner) {
        return LogFail(E_PENDING);
    }
    m_owner = ++m_lastOwner;
    token = m_owner;
    CoverFocus();
    return S_OK;
}

HRESULT CControl::ReleaseOwner(OwnerToken token) {
    if (!token) {
        return S_FALSE;
    }
    if (token != m_owner) {
        return LogFail(E_INVALIDARG);
    }
    m_owner = 0;
    ReturnFocus(m_waiting[m_layer]);
    return S_OK;
}

// The player's input.

CItem* CControl::HitTest(POINT position) const {
    return m_root ? HitTest(*m_root, position) : nullptr;
}

/// A selectable container is hit as a whole; others let the hit through.
CItem* CControl::HitTest(CItem& item, POINT position) {
    if (!item.GetHandler().HitTest(item, position)) {
        return nullptr;
    }
    if (item.IsUsable()) {
        return &item;
    }
    for (const auto& [id, child] : item.m_children) {
        if (CItem* const hit = HitTest(*child, position)) {
            return hit;
        }
    }
    return nullptr;
}

void CControl::Update(const CInputPlus& input, std::int32_t wheelNotches, bool suppressMouse) {
    if (!m_root) {
        return;
    }
    const bool isUsed = input.GetIdleTime() == 0 || input.IsButtonDown(Button::AnyMouse);
    if ((std::exchange(m_hoverInvalid, false) || isUsed) && !suppressMouse) {
        UpdateMouse(input.GetMousePos(), isUsed);
    }
    if (const std::shared_ptr<CItem> keeper = FindKeeper(); keeper && !m_focus) {
        SetFocusQuietly(*keeper);
    }
    const std::uint64_t unheard = IsFocusKept(input.GetMousePos()) ? Button::AnyMouse : 0;
    const auto getTarget = [this] { return (m_focus ? m_focus : m_root.get())->shared_from_this(); };
    if (wheelNotches != 0) {
        const std::shared_ptr<CItem> target = getTarget();
        target->GetHandler().OnWheel(*target, wheelNotches, static_cast<std::int32_t>(GetWheelScrollLines()));
    }
    const SItemKeys keys{input.GetHeld() & ~unheard, input.GetPushed() & ~unheard, input.GetRepeat() & ~unheard,
                         input.GetReleased() & ~unheard};
    const std::shared_ptr<CItem> target = getTarget();
    if ((keys.held | keys.pushed | keys.repeated | keys.released) && !target->IsUnusable() &&
        target->IsInActiveLayer()) {
        target->GetHandler().OnKey(*target, keys);
    }
}

/// Whether the focus stays though the pointer is on no item. ItemFlag::KeepsFocus tells the rule.
bool CControl::IsFocusKept(POINT position) const {
    const bool isLedByKeys = !m_isFocusByMouse && FindKeeper();
    return m_focus && !m_captured && (m_focus->KeepsFocus() || isLedByKeys) && !HitTest(position);
}

/// A mouse that rests beside all items only takes away a focus that it has given itself. So a screen that has just
/// opened keeps the one that it has set.
void CControl::UpdateMouse(POINT position, bool isUsed) {
    if (IsFocusKept(position)) {
        return;
    }
    if (!m_captured) {
        CItem* const hit = HitTest(position);
        if (hit || isUsed || m_isFocusByMouse) {
            SetFocusItem(hit, true);
        }
    }
    if (m_focus) {
        const std::shared_ptr<CItem> item = m_focus->shared_from_this();
        const bool inside = !m_captured || item->GetHandler().HitTest(*item, position);
        item->GetHandler().OnMouse(*item, position, inside);
    }
}

}  // namespace GsUIF

void CursorGlideToRect(const GsUIF::CItem* item) {
    if (item) {
        const POINT corner = item->GetScreenPosition();
        const SIZE size = item->GetSize();
        CursorGlideStart(corner.x + size.cx / 2, corner.y + size.cy / 2);
    }
}
