// The control manager: hands the player's input to the item that has the focus, and moves the focus. Main thread only.
#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "base/Result.h"
#include "userinterface/UIFButton.h"
#include "userinterface/UIFItem.h"
#include "userinterface/UIFScrollBar.h"

class CInputPlus;

namespace GsUIF {

inline constexpr std::uint32_t AllLayers = 0xFFFFFFFF;

/// Says who has the input for himself alone; see CControl::AcquireOwner. 0 is nobody.
using OwnerToken = std::uint32_t;

class CControl {
public:
    CControl() = default;
    ~CControl() { Clear(); }
    CControl(const CControl&) = delete;
    CControl& operator=(const CControl&) = delete;

    /// An empty tree: an 800 x 600 root.
    void ResetRoot();
    void Clear();
    CItem* GetRootItem() const { return m_root.get(); }

    // Without a parent the item goes below the root. Errors: E_INVALIDARG for a parent that is not in the tree,
    // E_ALREADY_EXISTS for an id that a sibling has.

    /// What the item held before is destroyed. The handler must outlive the item.
    HRESULT CreateItem(CItemOwner& item, CItem* parent, const SItemParam& param, IItemHandler& handler);
    /// A push button. It lives as long as its parent.
    HRESULT CreateButton(CItem* parent, const SItemParam& param, const SButtonOptions& options = {},
                         CItem** item = nullptr);
    /// A scroll bar, which belongs to its item.
    HRESULT CreateScrollBar(CItem* parent, const SItemParam& param, const SScrollBarOptions& options,
                            CScrollBarForm*& bar);
    /// An item with a behaviour of its own.
    HRESULT CreateItem(CItem* parent, const SItemParam& param, std::unique_ptr<IItemHandler> handler,
                       CItem** item = nullptr);
    /// With everything below it. False for an item that isn't in the tree.
    bool DestroyItem(CItem* item);
    bool ContainsItem(const CItem* item) const;

    /// Null, or an item that can't take it, takes the focus from everybody. False when somebody objected, and for an
    /// item that has to wait for the focus; see CItem::SetFocus.
    bool SetFocusItem(CItem* item, bool byMouse);
    bool SetFocusQuietly(CItem& item);
    /// True while the focus moves without the player's doing, as when a screen covers its item or gives it back.
    /// Handlers then play no sound.
    bool IsQuiet() const { return m_isQuiet; }
    CItem* GetFocusItem() const { return m_focus; }
    bool BeginCapture(const CItem& item);
    bool EndCapture(const CItem& item);
    /// Whether the item that has the focus holds it captured.
    bool IsCaptured() const { return m_captured; }
    void InvalidateHover() { m_hoverInvalid = true; }
    /// The item that a click at this point would mean.
    CItem* HitTest(POINT position) const;

    // Layers of input: a modal screen pushes one, creates its items, and pops it when it ends. Items of other layers
    // are deaf meanwhile, and get their focus back. New items get the layer of their parent, else the current one.
    bool PushInputLayer(OwnerToken owner = 0);
    bool PopInputLayer(OwnerToken owner = 0);
    std::uint32_t GetLayer(bool ownerLayer = false) const { return ownerLayer ? m_ownerLayer : m_layer; }
    bool IsLayerActive(std::uint32_t layer, bool ownerLayer) const;
    /// While a token is out only items with SItemParam::ownerLayer take part. E_PENDING while somebody else has it.
    HRESULT AcquireOwner(OwnerToken& token);
    HRESULT ReleaseOwner(OwnerToken token);

    /// Once per frame, before any task moves.
    void Update(const CInputPlus& input, std::int32_t wheelNotches, bool suppressMouse);

private:
    friend class CItem;

    HRESULT Attach(std::shared_ptr<CItem> item, CItem* parent);
    static CItem* HitTest(CItem& item, POINT position);
    bool ChangeLayer(OwnerToken owner, bool up);
    /// Takes the focus from an item that can't have it any more; it waits until the item can.
    void CoverFocus();
    /// Remembers an item that a disabled container or another layer covers: ReturnFocus will give it the focus. False
    /// for an item that nothing covers.
    bool LetWait(CItem& item);
    /// Gives the focus to the item that waits for it, unless somebody else has it.
    void ReturnFocus(std::weak_ptr<CItem>& waiting);
    /// The item that gets the focus of the current layer when nobody has it; see ItemFlag::KeepsFocus. Null for none.
    std::shared_ptr<CItem> FindKeeper() const;
    bool IsFocusKept(POINT position) const;
    void UpdateMouse(POINT position, bool isUsed);
    bool TakeFocus(CItem& old, CItem* next);
    bool GiveFocus(CItem& next, CItem* old, bool byMouse);
    /// Takes the focus from an item that goes, without asking.
    void Forget(const CItem& item);

    std::shared_ptr<CItem> m_root;
    CItem* m_focus = nullptr;
    std::map<std::uint32_t, std::weak_ptr<CItem>> m_waiting;  ///< Gets the focus when its layer has the input again.
    std::map<std::uint32_t, std::weak_ptr<CItem>> m_keepers;  ///< By layer, the last one; see FindKeeper.
    bool m_isQuiet = false;
    bool m_captured = false;
    bool m_hoverInvalid = false;
    bool m_isFocusByMouse = false;
    std::uint32_t m_layer = 0;
    std::uint32_t m_ownerLayer = 0;
    OwnerToken m_owner = 0;
    OwnerToken m_lastOwner = 0;
};

extern CControl TheUIControl;

}  // namespace GsUIF

/// The cursor moves by itself to the item's middle; see CursorGlideStart. Nothing for null.
void CursorGlideToRect(const GsUIF::CItem* item);
