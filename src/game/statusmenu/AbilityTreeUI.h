// The view of an ability tree: icons in cells, and the lines between them. It has two sizes, and scrolls.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "AbilityArt.h"
#include "directgraphics/GsSprite.h"
#include "skillinfo/AbilityTreeLines.h"
#include "userinterface/UIFControl.h"
#include "windowcontrol/GcWindowMotion.h"

class CAbilityTreeUI final : public GsUIF::IItemHandler {
public:
    static constexpr RECT Area{5, 42, 777, 577};

    struct SNode {
        POINT cell;
        const StatusMenu::CAbilityTreeEdgeSet* lines = nullptr;  ///< May be null.
        StatusMenuArt::Abilities::Frame look = StatusMenuArt::Abilities::Locked;
        bool isMarked = false;
    };

    /// The nodes become buttons below the parent. `cells` is the tree's size.
    HRESULT Build(GsUIF::CItem* parent, std::uint16_t itemId, SIZE cells, std::vector<SNode> nodes);
    void SetLook(std::size_t node, StatusMenuArt::Abilities::Frame look) { m_nodes[node].look = look; }
    void SetZoom(bool isLarge);

    /// With the mouse the view also scrolls at its edges.
    void Update(std::uint32_t elapsed);
    bool IsMoving() const { return m_scroll.IsMoving(); }
    /// `common` is the common sheet, from which the pieces are cut.
    HRESULT Draw(CGsSprite& sprites, const CVTexture& common);

    std::optional<std::size_t> GetFocus() const { return m_focus; }
    /// Returns each decision once.
    std::optional<std::size_t> TakeChoice() { return std::exchange(m_choice, std::nullopt); }
    bool IsMouseUsed() const { return m_isMouseUsed; }
    RECT GetRect(std::size_t node) const;  ///< On the screen.

    GsUIF::CItem* GetItem(std::size_t node) const { return m_items->GetChildAt(node); }
    /// Null without nodes.
    GsUIF::CItem* FindNearest(POINT position) const;
    /// Where a direction key leads; the node itself when nothing lies there.
    std::size_t FindNext(std::size_t node, GsUIF::Direction direction) const;

    bool OnNotify(GsUIF::CItem& items, const GsUIF::SItemNotify& notify) override;
    void OnNavigate(GsUIF::CItem& items, GsUIF::SItemNavigation& navigation) override;

private:
    using Motion = CGcWindowMotion::Pair;
    /// A piece of a line, and its place in the tree.
    struct SPiece {
        POINT at;
        SIZE size;
        RECT source;
    };

    float GetZoom() const { return m_isLarge ? 1.0f : 0.6f; }
    /// The nearest position at which the tree fills the view, or lies in its middle when it is smaller.
    Motion Limit(const Motion& scroll) const;
    void ScrollAtEdges(std::uint32_t elapsed);
    void ScrollTo(std::size_t node);
    void PlaceItems();
    /// Only the trunks with `down`, else only the branches. See SAbilityTreeLineElement.
    void AddLines(const SNode& node, bool down);
    HRESULT DrawNode(CGsSprite& sprites, std::size_t node) const;
    HRESULT DrawPiece(CGsSprite& sprites, float x, float y, SIZE size, const RECT& piece,
                      std::uint16_t alpha = 255) const;

    SIZE m_cells;
    std::vector<SNode> m_nodes;
    std::vector<SPiece> m_lines;
    std::optional<std::size_t> m_focus, m_choice;
    bool m_isLarge = true;
    bool m_isMouseUsed = false;
    POINT m_mouse;
    CGcWindowMotion m_scroll;  ///< Where the tree's corner lies on the screen.
    GsUIF::CItemOwner m_items;
};
