#include "app/DirtyArea.h"

#include <algorithm>
#include <array>
#include <span>

#include "app/Log.h"

namespace {

bool Contains(const RECT& outer, const RECT& inner) {
    return outer.left <= inner.left && outer.top <= inner.top && outer.right >= inner.right &&
           outer.bottom >= inner.bottom;
}

/// Whether they are to be merged: they have rows in common, and overlap there or touch sideways.
bool Meet(const RECT& a, const RECT& b) {
    return a.top < b.bottom && b.top < a.bottom && a.left <= b.right && b.left <= a.right;
}

struct Piece {
    RECT rect;
    bool isNew;  // holds area that the old rectangle didn't: it may meet others in turn
};

/// Two rectangles that meet, cut into up to three bands of whole rows, from top to bottom.
class Bands {
public:
    Bands(const RECT& old, const RECT& added) {
        if (Contains(old, added)) {
            Add(old, false);
            return;
        }
        if (Contains(added, old)) {
            Add(added, true);
            return;
        }
        const RECT& higher = old.top < added.top ? old : added;
        const RECT& lower = old.bottom > added.bottom ? old : added;
        const std::int32_t sharedTop = std::max(old.top, added.top);
        const std::int32_t sharedBottom = std::min(old.bottom, added.bottom);
        if (old.top != added.top) {
            Add({higher.left, higher.top, higher.right, sharedTop}, &higher == &added);
        }
        Add({std::min(old.left, added.left), sharedTop, std::max(old.right, added.right), sharedBottom}, true);
        if (old.bottom != added.bottom) {
            Add({lower.left, sharedBottom, lower.right, lower.bottom}, &lower == &added);
        }
    }

    std::span<const Piece> Get() const { return std::span(m_pieces).first(m_count); }

private:
    void Add(const RECT& rect, bool isNew) {
        if (m_count > 0) {
            Piece& above = m_pieces[m_count - 1];
            if (above.rect.left == rect.left && above.rect.right == rect.right) {
                above.rect.bottom = rect.bottom;
                above.isNew |= isNew;
                return;
            }
        }
        m_pieces[m_count++] = {rect, isNew};
    }

    std::array<Piece, 3> m_pieces{};
    std::size_t m_count = 0;
};

}  // namespace

bool CDirtyArea::SetSize(SIZE size) {
    if (size.cx < 0 || size.cy < 0) {
        LogFail(E_INVALIDARG);
        return false;
    }
    m_size = size;
    AddWhole();
    return true;
}

void CDirtyArea::Reset() {
    m_rects.clear();
    m_bounds = {};
    m_whole = false;
}

void CDirtyArea::AddWhole() {
    m_rects.clear();
    m_bounds = {0, 0, m_size.cx, m_size.cy};
    m_whole = true;
}

void CDirtyArea::AddRect(const RECT& rect) {
    const RECT clipped = RectIntersection(rect, {0, 0, m_size.cx, m_size.cy});
    if (m_whole || clipped.IsEmpty()) {
        return;
    }
    m_bounds = m_bounds == RECT{} ? clipped : RectUnion(m_bounds, clipped);
    Merge(clipped);
    Coalesce();

    const bool tooMany = m_rects.size() > 1 && m_rects.size() >= m_maxRects;
    if (tooMany || Contains(m_rects.front(), {0, 0, m_size.cx, m_size.cy})) {
        AddWhole();
    }
}

void CDirtyArea::Merge(RECT rect) {
    std::vector<RECT> pending{rect};
    while (!pending.empty()) {
        const RECT added = pending.back();
        pending.pop_back();
        const auto old = std::find_if(m_rects.begin(), m_rects.end(), [&](const RECT& r) { return Meet(r, added); });
        if (old == m_rects.end()) {
            Insert(added);
            continue;
        }
        const Bands bands(*old, added);
        m_rects.erase(old);
        for (const Piece& piece : bands.Get()) {
            if (piece.isNew) {
                pending.push_back(piece.rect);
            } else {
                Insert(piece.rect);
            }
        }
    }
}

void CDirtyArea::Insert(const RECT& rect) {
    const auto place = std::upper_bound(m_rects.begin(), m_rects.end(), rect,
                                        [](const RECT& a, const RECT& b) { return a.top < b.top; });
    m_rects.insert(place, rect);
}

void CDirtyArea::Coalesce() {
    for (std::size_t i = 0; i < m_rects.size(); ++i) {
        for (std::size_t below = i + 1; below < m_rects.size() && m_rects[below].top <= m_rects[i].bottom;) {
            const RECT& next = m_rects[below];
            if (next.top == m_rects[i].bottom && next.left == m_rects[i].left && next.right == m_rects[i].right) {
                m_rects[i].bottom = next.bottom;
                m_rects.erase(m_rects.begin() + static_cast<std::ptrdiff_t>(below));
            } else {
                ++below;
            }
        }
    }
}
