#include "AbilityTreeUI.h"

#include <algorithm>
#include <cstdlib>

#include "app/InputPlus.h"
#include "directgraphics/Graphics.h"
#include "soundcontrol/StaticSe.h"

using GsUIF::Direction;
using GsUIF::ItemEvent;

namespace {

namespace Art = StatusMenuArt::Abilities;

constexpr std::uint32_t ScrollTime = 100;  // ms

/// The distance as seen by somebody who looks in that direction: x is the way ahead, y the way to the side.
POINT Turn(POINT distance, Direction direction) {
    switch (direction) {
        case Direction::Left:
            return {-distance.x, std::abs(distance.y)};
        case Direction::Right:
            return {distance.x, std::abs(distance.y)};
        case Direction::Up:
            return {-distance.y, std::abs(distance.x)};
        case Direction::Down:
            return {distance.y, std::abs(distance.x)};
    }
    return {};
}

}  // namespace

HRESULT CAbilityTreeUI::Build(GsUIF::CItem* parent, std::uint16_t itemId, SIZE cells, std::vector<SNode> nodes) {
    using namespace GsUIF;
    m_items.Reset();
    m_focus.reset();
    m_choice.reset();
    m_cells = cells;
    m_nodes = std::move(nodes);
    m_lines.clear();
    for (const bool down : {true, false}) {  // the trunks lie below the branches
        for (const SNode& node : m_nodes) {
            AddLines(node, down);
        }
    }
    m_mouse = TheInput.GetMousePos();
    TRY(TheUIControl.CreateItem(m_items, parent,
                                {.id = itemId,
                                 .flags = ItemFlag::KeepsFocus,
                                 .x = Area.left,
                                 .y = Area.top,
                                 .width = Area.Width(),
                                 .height = Area.Height()},
                                *this));
    for (std::size_t node = 0; node < m_nodes.size(); ++node) {
        TRY(TheUIControl.CreateButton(m_items.Get(), {.id = static_cast<std::uint16_t>(node),
                                                      .flags = ItemFlag::Selectable | ItemFlag::WalkStop}));
    }
    m_scroll.Stop();
    m_scroll.SetCurrent(Limit({}));
    PlaceItems();
    return S_OK;
}

void CAbilityTreeUI::AddLines(const SNode& node, bool down) {
    constexpr std::int32_t PieceEdge = 11;
    if (!node.lines) {
        return;
    }
    const POINT corner{node.cell.x * Art::CellEdge, node.cell.y * Art::CellEdge};
    for (const auto& [to, line] : *node.lines) {
        for (const StatusMenu::SAbilityTreeLinePoint& point : line.points) {
            const StatusMenu::SAbilityLinePiece* const piece =
                line.down == down ? StatusMenu::GetAbilityLinePiece(point.piece) : nullptr;
            if (piece) {
                m_lines.push_back({{corner.x + point.x, corner.y + point.y},
                                   {point.width, point.height},
                                   StatusMenuArt::Piece(piece->x, piece->y, PieceEdge, PieceEdge)});
            }
        }
    }
}

void CAbilityTreeUI::SetZoom(bool isLarge) {
    m_isLarge = isLarge;
    m_scroll.Stop();
    m_scroll.SetCurrent(Limit(m_scroll.GetCurrent()));
    if (m_focus) {
        ScrollTo(*m_focus);
    }
    PlaceItems();
}

// Moving.

CAbilityTreeUI::Motion CAbilityTreeUI::Limit(const Motion& scroll) const {
    const auto limit = [this](float at, std::int32_t start, std::int32_t room, std::int32_t cells) {
        const float rest = static_cast<float>(room) - static_cast<float>(cells * Art::CellEdge) * GetZoom();
        const float first = static_cast<float>(start);
        return rest >= 0 ? first + rest / 2 : std::clamp(at, first + rest, first);
    };
    return {limit(scroll.a, Area.left, Area.Width(), m_cells.cx), limit(scroll.b, Area.top, Area.Height(), m_cells.cy)};
}

/// Until the node lies well inside the view.
void CAbilityTreeUI::ScrollTo(std::size_t node) {
    constexpr std::int32_t Margin = 2 * Art::CellEdge;
    const RECT rect = GetRect(node);
    const auto shift = [](std::int32_t from, std::int32_t to, std::int32_t first, std::int32_t last) {
        return static_cast<float>(from < first + Margin ? first + Margin - from
                                  : to > last - Margin  ? last - Margin - to
                                                        : 0);
    };
    const Motion now = m_scroll.GetCurrent();
    const Motion target = Limit({now.a + shift(rect.left, rect.right, Area.left, Area.right),
                                 now.b + shift(rect.top, rect.bottom, Area.top, Area.bottom)});
    m_scroll.Set(target, {target.a - now.a, target.b - now.b}, ScrollTime);
}

void CAbilityTreeUI::Update(std::uint32_t elapsed) {
    const POINT mouse = TheInput.GetMousePos();
    m_isMouseUsed = m_isMouseUsed || !(mouse == m_mouse);
    m_mouse = mouse;
    if (m_scroll.IsMoving()) {
        m_scroll.Update(elapsed);
        PlaceItems();
    } else if (m_isMouseUsed && m_items && !m_items->IsUnusable() && m_items->IsInActiveLayer()) {
        ScrollAtEdges(elapsed);
    }
}

void CAbilityTreeUI::ScrollAtEdges(std::uint32_t elapsed) {
    constexpr std::int32_t Edge = 24;
    constexpr float Speed = 0.4f;  // pixels in a ms
    if (!Area.Contains(m_mouse)) {
        return;
    }
    const float way = Speed * static_cast<float>(elapsed);
    const auto shift = [way](std::int32_t at, std::int32_t first, std::int32_t last) {
        return at < first + Edge ? way : at >= last - Edge ? -way : 0;
    };
    const Motion now = m_scroll.GetCurrent();
    const Motion next =
        Limit({now.a + shift(m_mouse.x, Area.left, Area.right), now.b + shift(m_mouse.y, Area.top, Area.bottom)});
    if (!(next == now)) {
        m_scroll.SetCurrent(next);
        PlaceItems();
        GsUIF::TheUIControl.InvalidateHover();
    }
}

RECT CAbilityTreeUI::GetRect(std::size_t node) const {
    const auto place = [this](float start, std::int32_t cell) {
        return static_cast<std::int32_t>(start + static_cast<float>(cell * Art::CellEdge) * GetZoom());
    };
    const auto edge = static_cast<std::int32_t>(Art::CellEdge * GetZoom());
    const POINT cell = m_nodes[node].cell;
    return StatusMenuArt::Piece(place(m_scroll.GetCurrent().a, cell.x), place(m_scroll.GetCurrent().b, cell.y), edge,
                                edge);
}

void CAbilityTreeUI::PlaceItems() {
    for (std::size_t node = 0; node < m_nodes.size(); ++node) {
        const RECT rect = GetRect(node);
        GsUIF::CItem* const item = m_items->GetChildAt(node);
        item->SetPosition(rect.left - Area.left, rect.top - Area.top);
        item->SetSize(rect.Width(), rect.Height());
    }
}

// The focus.

GsUIF::CItem* CAbilityTreeUI::FindNearest(POINT position) const {
    std::int64_t least = 0;
    GsUIF::CItem* nearest = nullptr;
    for (std::size_t node = 0; node < m_nodes.size(); ++node) {
        const RECT rect = GetRect(node);
        const std::int64_t x = (rect.left + rect.right) / 2 - position.x, y = (rect.top + rect.bottom) / 2 - position.y;
        const std::int64_t distance = x * x + y * y;
        if (!nearest || distance < least) {
            least = distance;
            nearest = m_items->GetChildAt(node);
        }
    }
    return nearest;
}

std::size_t CAbilityTreeUI::FindNext(std::size_t node, Direction direction) const {
    constexpr std::int32_t Aside = 2;  // what lies beside the way counts as farther
    const POINT from = m_nodes[node].cell;
    std::size_t next = node;
    std::int32_t least = 0;
    for (std::size_t other = 0; other < m_nodes.size(); ++other) {
        const POINT to = m_nodes[other].cell;
        const POINT way = Turn({to.x - from.x, to.y - from.y}, direction);
        const std::int32_t distance = way.x + Aside * way.y;
        if (way.x > 0 && (next == node || distance < least)) {
            next = other;
            least = distance;
        }
    }
    return next;
}

void CAbilityTreeUI::OnNavigate(GsUIF::CItem& items, GsUIF::SItemNavigation& navigation) {
    navigation.target = items.GetChildAt(FindNext(navigation.source->GetId(), navigation.direction));
}

bool CAbilityTreeUI::OnNotify(GsUIF::CItem& /*items*/, const GsUIF::SItemNotify& notify) {
    const std::size_t node = notify.item->GetId();
    switch (notify.event) {
        case ItemEvent::FocusByMouse:
        case ItemEvent::FocusByKeys:
            m_isMouseUsed = notify.event == ItemEvent::FocusByMouse;
            m_focus = node;
            PlayFocusSe();
            if (!m_isMouseUsed) {
                ScrollTo(node);
            }
            break;
        case ItemEvent::FocusLost:
            m_focus.reset();
            break;
        case ItemEvent::Clicked:
        case ItemEvent::Decided:
            m_isMouseUsed = notify.event == ItemEvent::Clicked;
            m_choice = node;
            break;
        default:
            break;
    }
    return false;
}

// The picture.

HRESULT CAbilityTreeUI::Draw(CGsSprite& sprites, const CVTexture& common) {
    TRY(sprites.SetBlend(GsBlendNormal));
    TRY(TheGraphics.SetConfiguredSampling(0));
    sprites.SetTexture(&common);
    for (const SPiece& piece : m_lines) {
        TRY(DrawPiece(sprites, static_cast<float>(piece.at.x), static_cast<float>(piece.at.y), piece.size,
                      piece.source));
    }
    for (std::size_t node = 0; node < m_nodes.size(); ++node) {
        TRY(DrawNode(sprites, node));
    }
    TRY(sprites.FlushTo(TheGraphics, Area));
    TheGraphics.SetFullViewport();
    return TheGraphics.SetPointSampling(0);
}

HRESULT CAbilityTreeUI::DrawPiece(CGsSprite& sprites, float x, float y, SIZE size, const RECT& piece,
                                  std::uint16_t alpha) const {
    const auto real = [](std::int32_t value) { return static_cast<float>(value); };
    const float zoom = GetZoom();
    return sprites.AddQuadF(x * zoom + m_scroll.GetCurrent().a, y * zoom + m_scroll.GetCurrent().b,
                            real(size.cx) * zoom, real(size.cy) * zoom,
                            SGsRectF{real(piece.left), real(piece.top), real(piece.right), real(piece.bottom)}, White,
                            alpha);
}

HRESULT CAbilityTreeUI::DrawNode(CGsSprite& sprites, std::size_t node) const {
    constexpr std::uint16_t Dim = 90;
    constexpr std::int32_t Rim = (Art::FrameEdge - Art::CellEdge) / 2;
    const SNode& shown = m_nodes[node];
    const auto x = static_cast<float>(shown.cell.x * Art::CellEdge),
               y = static_cast<float>(shown.cell.y * Art::CellEdge);
    if (node < Art::IconCount) {
        TRY(DrawPiece(sprites, x, y, {Art::CellEdge, Art::CellEdge}, Art::Icon(node),
                      shown.look == Art::Locked ? Dim : 255));
    }
    const auto frame = [&](std::int32_t number) {
        return DrawPiece(sprites, x - Rim, y - Rim, {Art::FrameEdge, Art::FrameEdge}, Art::NodeFrame(number));
    };
    TRY(frame(shown.look));
    if (shown.isMarked) {
        TRY(frame(Art::Marked));
    }
    return m_focus == node ? frame(Art::Focused) : S_OK;
}
