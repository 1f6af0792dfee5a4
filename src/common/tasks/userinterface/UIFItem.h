// An item: one rectangle of a menu or dialog. Items form a tree; what an item does is the matter of its handler.
//
// A screen usually has one container item, whose handler is the screen itself, and buttons below it. The buttons tell
// it in OnNotify what the player did; the screen does the drawing:
//
//     CItemOwner m_items;   // the container, and with it everything below, goes with the screen
//     TheUIControl.CreateItem(m_items, nullptr, {.id = 120}, *this);
//     for (std::uint16_t id = 0; id < count; ++id) {
//         TheUIControl.CreateButton(m_items.Get(), {.id = id, .flags = ItemFlag::Selectable, .x = ..., .links = ...});
//     }
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>

#include "base/Geometry.h"

namespace GsUIF {

class CControl;
class CItem;

/// Bits; combine them with |.
namespace ItemFlag {
inline constexpr std::uint32_t Selectable = 0x1;       ///< Can take the focus. Containers leave it out.
inline constexpr std::uint32_t WalkStop = 0x2;         ///< A stop for links that walk through the tree.
inline constexpr std::uint32_t WalkStopIfFirst = 0x4;  ///< The same, as first child or right after a childless sibling.
inline constexpr std::uint32_t SkippedByKeys = 0x8;
inline constexpr std::uint32_t IgnoresParent = 0x10;  ///< Stays enabled below a disabled container.
/// Of a container, so that Enter goes on working wherever the pointer is. Its children lose the focus only to other
/// items, and the last that had it gets it back when nobody has it, unless it gave it up itself. An item outside of the
/// container keeps the focus, too, once keys have led to it. Clicks beside all items then do nothing.
inline constexpr std::uint32_t KeepsFocus = 0x20;
inline constexpr std::uint32_t Disabled = 0x10000;
}  // namespace ItemFlag

/// Where a direction key leads: the id of a sibling, or one of these. From a sibling that can't take the focus, the way
/// goes on along its own link.
namespace ItemLink {
inline constexpr std::uint32_t Next = 0x20000;      ///< Sibling in the order of the ids, from the last to the first.
inline constexpr std::uint32_t Previous = 0x20001;  ///< Sibling, from the first to the last.
inline constexpr std::uint32_t NextInTree = 0x20004;
inline constexpr std::uint32_t PreviousInTree = 0x20005;
inline constexpr std::uint32_t Stay = 0x30000;     ///< And everything up to 0x3FFFF.
inline constexpr std::uint32_t None = 0xFFFFFFFF;  ///< Nobody has the focus afterwards.
}  // namespace ItemLink

enum class Direction : std::uint8_t { Up, Down, Left, Right };

struct SItemLinks {
    std::uint32_t up = ItemLink::None;
    std::uint32_t down = ItemLink::None;
    std::uint32_t left = ItemLink::None;
    std::uint32_t right = ItemLink::None;
};

struct SItemParam {
    std::uint16_t id = 0;  ///< Unique among siblings.
    std::uint32_t flags = 0;
    std::int32_t x = 0, y = 0;  ///< Relative to the parent.
    std::int32_t width = 800, height = 600;
    SItemLinks links{};
    bool ownerLayer = false;  ///< Belongs to whoever holds the input for himself; see CControl::AcquireOwner.
};

enum class ItemEvent : std::int32_t {
    FocusByMouse = 2,
    FocusByKeys = 3,
    Pressed = 4,
    Repeated = 5,    ///< While held pressed.
    DraggedOff = 6,  ///< Still pressed, but the pointer left.
    FocusLost = 7,
    ChildGetsFocus = 8,   ///< Before it happens: true forbids it.
    ChildLosesFocus = 9,  ///< Before it happens: true forbids it.
    Clicked = 10,         ///< Released over the button.
    Decided = 11,         ///< By key.
    Cancelled = 15,       ///< By key; true makes the button drop the focus.
    // Of controls with parts, such as scroll bars:
    PartEntered = 16,
    PartPressed = 17,
    PartDraggedOff = 18,
    PartLeft = 19,
    ValueChanged = 20,
    // Of radio buttons:
    OptionEntered = 22,
    OptionPressed = 23,
    OptionDraggedOff = 24,
    OptionLeft = 25,
    OptionClicked = 26,  ///< Selected by the mouse.
    OptionDecided = 27,  ///< Selected by key.
};

/// What a child tells its ancestors.
struct SItemNotify {
    ItemEvent event;
    CItem* item = nullptr;
    std::int32_t value = 0;  ///< The part, option or new value of a control that has such.
    bool byMouse = false;
    CItem* other = nullptr;  ///< The item that loses the focus to this one, or gets it from this one.
};

/// Virtual buttons of this frame.
struct SItemKeys {
    std::uint64_t held = 0, pushed = 0, repeated = 0, released = 0;
};

/// A direction key is to move the focus from `source` to `target`. An ancestor may put in another target, or none.
struct SItemNavigation {
    Direction direction;
    CItem* target = nullptr;
    CItem* source = nullptr;
};

/// The focus comes into the tree by a key. An ancestor of the target may put another in.
struct SItemFocusEntry {
    bool backward = false;  ///< By up or left.
    bool vertical = false;  ///< By up or down.
    CItem* target = nullptr;
};

/// What an item does with the messages that reach it; every default is the plain item's. An item may be destroyed in
/// its own message: its memory lasts until the message is over.
class IItemHandler {
public:
    virtual ~IItemHandler() = default;

    /// Plain: direction keys move the focus along the links.
    virtual void OnKey(CItem& item, const SItemKeys& keys);
    virtual void OnMouse(CItem& /*item*/, POINT /*position*/, bool /*inside*/) {}
    virtual void OnWheel(CItem& /*item*/, std::int32_t /*notches*/, std::int32_t /*scrollLines*/) {}
    /// True keeps the focus here, unless the item is being destroyed.
    virtual bool OnFocusLost(CItem& /*item*/, CItem* /*next*/) { return false; }
    /// True refuses the focus: nobody has it then.
    virtual bool OnFocusGained(CItem& /*item*/, CItem* /*previous*/, bool /*byMouse*/) { return false; }
    virtual bool HitTest(const CItem& item, POINT position);

    // From items below. Plain: handed on to the parent.
    virtual bool OnNotify(CItem& item, const SItemNotify& notify);
    virtual void OnNavigate(CItem& item, SItemNavigation& navigation);
    virtual void OnFocusEntry(CItem& item, SItemFocusEntry& entry);
};

/// Which items a search may end at.
struct ItemFilter {
    bool usable = false;
    bool enabled = false;
    bool notSkipped = false;  ///< Leaves out what has ItemFlag::SkippedByKeys.
    bool noWrap = false;      ///< Null at the end instead of starting anew or staying.
};
inline constexpr ItemFilter ForKeys{.usable = true, .enabled = true, .notSkipped = true};

class CItem : public std::enable_shared_from_this<CItem> {
public:
    explicit CItem(const SItemParam& param);
    CItem(const CItem&) = delete;
    CItem& operator=(const CItem&) = delete;

    std::uint16_t GetId() const { return m_param.id; }
    std::uint32_t GetFlags() const { return m_param.flags; }
    CItem* GetParent() const { return m_parent; }
    /// False once it was destroyed.
    bool IsAttached() const { return m_control != nullptr; }

    /// Not owned: it must outlive the item or take itself back with null, which makes the item a plain one.
    void SetHandler(IItemHandler* handler);
    IItemHandler& GetHandler() const { return *m_handler; }
    /// The layer of input in which the item takes part; AllLayers for each of them.
    void SetLayer(std::uint32_t layer) { m_layer = layer; }
    std::uint32_t GetLayer() const { return m_layer; }
    void SetLinks(const SItemLinks& links) { m_param.links = links; }
    void SetLink(Direction direction, std::uint32_t link);

    void SetPosition(std::int32_t x, std::int32_t y);
    bool SetSize(std::int32_t width, std::int32_t height);
    POINT GetPosition() const { return {m_param.x, m_param.y}; }
    SIZE GetSize() const { return {m_param.width, m_param.height}; }
    POINT GetScreenPosition() const { return m_screen; }
    RECT GetScreenRect() const;

    /// A disabled item disables what lies below it. If one of them had the focus, it gets it back when the item is
    /// enabled again.
    void Enable(bool enable);
    /// Disabled itself or by an ancestor.
    bool IsUnusable() const;
    bool IsInActiveLayer() const;
    /// Can take the focus.
    bool IsUsable() const;

    /// An item that a disabled one or another layer covers gets the focus as soon as it can have it.
    bool SetFocus(bool byMouse);
    /// Without the sounds that the player hears when he moves the focus; see CControl::IsQuiet.
    bool SetFocusQuietly();
    bool KillFocus();
    bool HasFocus() const;
    /// Its container has ItemFlag::KeepsFocus. False for items that keys skip, such as the arrows beside a number.
    bool KeepsFocus() const;
    /// While captured the focus stays, wherever the mouse goes.
    bool BeginCapture();
    bool EndCapture();
    bool HasCapture() const;
    /// Look again what lies under the mouse, though it hasn't moved.
    void InvalidateHover();

    bool NotifyParent(const SItemNotify& notify);
    void AskParent(SItemNavigation& navigation);
    void AskParent(SItemFocusEntry& entry);

    /// What a direction key does: the ancestors may choose another target.
    void Navigate(Direction direction);

    CItem* FindChild(std::uint16_t id) const;
    CItem* GetFirstChild() const;
    CItem* GetChildAt(std::size_t n) const;  ///< In the order of the ids.
    std::size_t GetChildCount() const { return m_children.size(); }
    void DestroyChildren();

    CItem* FindNeighbor(Direction direction, ItemFilter filter = ForKeys);
    CItem* FindNextSibling(ItemFilter filter = ForKeys);
    CItem* FindPrevSibling(ItemFilter filter = ForKeys);
    CItem* FindNextInTree(ItemFilter filter = ForKeys);
    CItem* FindPrevInTree(ItemFilter filter = ForKeys);

private:
    friend class CControl;
    friend class CItemOwner;
    using Children = std::map<std::uint16_t, std::shared_ptr<CItem>>;

    /// Delivers a message; the item outlives it, whatever the handler does.
    template <typename Function>
    auto Send(Function function) {
        const std::shared_ptr<CItem> keep = shared_from_this();
        return function(*m_handler);
    }
    void UpdateScreenPosition();
    void UpdateBelow();
    void Detach();

    std::uint32_t GetLink(Direction direction) const;
    CItem* FollowLinks(std::uint32_t id, Direction direction, ItemFilter filter);
    CItem* GetNextSibling() const;
    CItem* GetPrevSibling() const;
    CItem* GetLastChild() const;
    bool Passes(const ItemFilter& filter) const;

    SItemParam m_param;
    CControl* m_control = nullptr;
    CItem* m_parent = nullptr;
    Children m_children;
    POINT m_screen;
    std::uint32_t m_layer = 0;
    bool m_parentDisabled = false;
    std::weak_ptr<CItem> m_waiting;  ///< Gets the focus when this item is enabled.
    std::unique_ptr<IItemHandler> m_ownHandler;
    IItemHandler* m_handler;
};

/// Destroys its item when it goes; the item may also die before, with its parent.
class CItemOwner {
public:
    CItemOwner() = default;
    ~CItemOwner() { Reset(); }
    CItemOwner(CItemOwner&&) = default;
    CItemOwner& operator=(CItemOwner&& other) noexcept;

    CItem* Get() const { return m_item.lock().get(); }
    CItem* operator->() const { return Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    void Reset();

private:
    friend class CControl;
    std::weak_ptr<CItem> m_item;
};

}  // namespace GsUIF
