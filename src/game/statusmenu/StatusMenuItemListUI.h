// A scrolling list of the status menu and the shop, in one or several columns, with names and a scroll bar. A page owns
// the list and what its rows stand for:
//
//     CSmItemListUI m_list{*this};   // the page is an ISmListOwner; declared after what its methods use
//     m_list.Create(common, items, {.rows = 17, .columns = 2, .at = {154, 16}, .size = {294, 27}}, m_byMouse);
//     m_list.SetCount(rows.size());  // whenever the rows are others
//     m_list.RemoveRow(n);           // or just after one of them has gone
//     ... in each frame:
//     m_list.HandleScrolling();      // page keys and the wheel, while the page has the input
//     m_list.Update();
//     m_list.Draw(sprites);          // inside a scene
//
// While a dialog lies over the page the list is paused: afterwards the focus is where it was.
#pragma once

#include <optional>
#include <vector>

#include "ItemNameStock.h"
#include "StatusMenuScrollBar.h"
#include "windowcontrol/PolyWindow.h"

enum class SmRowLook : std::uint8_t { Calm, Focused, Pressed };
namespace SmRowColor {
inline constexpr COLORREF Lit{0x64FFFF}, Pressed{0xFFCBB6}, Dim{0x908888};
}

class ISmListOwner {
public:
    virtual ~ISmListOwner() = default;

    virtual std::u16string GetRowName(std::size_t row) const = 0;
    virtual COLORREF GetRowColor(std::size_t row, SmRowLook look) const;
    /// For numbers and icons, up to the row's end.
    virtual std::int32_t GetRoomBehindName(std::size_t /*row*/) const { return 0; }
    /// Nothing when no row has the focus any more, or an empty place at the end.
    virtual void OnRowFocused(std::optional<std::size_t> row) = 0;
    virtual void OnRowDecided(std::size_t row) = 0;
    /// Draws what lies under a row's name. `at` is the row's corner, and `sprites` have the common sheet as texture.
    virtual HRESULT DrawRow(CGsSprite& sprites, std::size_t row, POINT at) = 0;
};

class CSmItemListUI final : public GsUIF::IItemHandler {
public:
    struct SLayout {
        std::int32_t rows = 1, columns = 1;              ///< In view.
        POINT at{};                                      ///< From the parent's corner, like the bar's place.
        SIZE size{216, 24};                              ///< Of a cell.
        SIZE gap{};                                      ///< Between cells.
        std::int32_t barX = 0, barY = 0, barHeight = 0;  ///< No height: no bar.
        POINT nameAt{26, 4};                             ///< In the cell.
        std::uint16_t id = 15;
    };

    explicit CSmItemListUI(ISmListOwner& owner) : m_owner(owner) {}
    /// The list becomes a child of the parent and is destroyed with it. It begins empty.
    HRESULT Create(const CVTexture& common, GsUIF::CItem* parent, const SLayout& layout, bool& byMouse);

    /// For a new set of rows: the owner is asked for all names again, and the first row is at the top.
    void SetCount(std::size_t count);
    /// Called after the owner has removed it. In a paused list the next row takes its focus; else no row has it then.
    void RemoveRow(std::size_t row);
    std::size_t GetCount() const { return m_names.size(); }
    /// Called when the row's name or its colour has changed.
    void RefreshRow(std::size_t row);

    /// The row that has the focus, or had it when the list was paused.
    std::optional<std::size_t> GetFocused() const;
    SmRowLook GetLook(std::size_t row) const { return m_focus == row ? m_look : SmRowLook::Calm; }
    /// True also for an empty place at the end, and for the scroll bar.
    bool HasFocus() const { return m_focus || m_bar.HasFocus(); }
    /// Without a sound. It scrolls there if it must; beyond the end it is the last row. False for an empty list.
    bool Focus(std::size_t row);
    /// The first row in view.
    bool FocusFirst() { return Focus(GetTopRow()); }

    void Pause();
    /// With keys the focus is where it was, else where the mouse is.
    void Resume();

    /// True when the list has moved.
    bool HandleScrolling();
    HRESULT Update() { return m_nameStock.Update(); }
    HRESULT Draw(CGsSprite& sprites);
    /// On the screen; nothing for a row that isn't in view.
    std::optional<POINT> GetRowPlace(std::size_t row) const;
    /// The row at a point on the screen, also in a paused list.
    std::optional<std::size_t> FindRow(POINT at) const;

    bool OnNotify(GsUIF::CItem& list, const GsUIF::SItemNotify& notify) override;
    void OnNavigate(GsUIF::CItem& list, GsUIF::SItemNavigation& navigation) override;

private:
    std::size_t GetCellCount() const { return static_cast<std::size_t>(m_layout.rows * m_layout.columns); }
    std::size_t GetColumns() const { return static_cast<std::size_t>(m_layout.columns); }
    std::size_t GetTopRow() const { return static_cast<std::size_t>(m_top) * GetColumns(); }
    /// With the empty places of the last line.
    std::size_t GetPlaceCount() const;
    std::int32_t GetLastTop() const;
    GsUIF::CItem* GetCell(std::size_t place) const { return m_item->FindChild(static_cast<std::uint16_t>(place)); }

    /// Nobody has the focus afterwards.
    bool ScrollTo(std::int32_t top);
    /// The focus stays at its place on the screen, where another row is then.
    bool ScrollBelowFocus(std::int32_t top, bool byMouse);
    void DropFocus();
    void FocusPlace(std::size_t place);
    void TellFocus();
    void UpdateView();
    void SetLook(SmRowLook look);
    void OnCell(std::size_t place, const GsUIF::SItemNotify& notify);
    HRESULT DrawCursor();

    ISmListOwner& m_owner;
    SLayout m_layout;
    bool* m_byMouse = nullptr;
    const CVTexture* m_common = nullptr;
    CPolyWindow m_cursor;
    CItemNameStock m_nameStock;
    std::vector<CItemNameStock::Slot> m_names;  ///< Of each row; those in view have one.
    std::int32_t m_top = 0;                     ///< The first line in view.
    std::optional<std::size_t> m_focus;
    std::size_t m_lastCell = 0;  ///< The one that had the focus last.
    SmRowLook m_look = SmRowLook::Calm;
    bool m_isMoving = false, m_isPaused = false;
    CSmScrollBar m_bar;
    GsUIF::CItemOwner m_item;  ///< Last, so that it is destroyed first: its cells still call OnNotify then.
};
