#include "DungeonMaze.h"

#include <algorithm>
#include <numeric>

#include "DungeonData.h"
#include "MazeGenerator.h"

namespace {

constexpr std::uint8_t Bit(MazeObjectKind kind) {
    return static_cast<std::uint8_t>(2 << static_cast<int>(kind));
}

}  // namespace

SMazeObject* CMazeObjectTable::Append(const SMazeObject& object) {
    const std::size_t kind = At(object.kind);
    if (kind >= MazeObjectKindCount || m_lists[kind].size() >= Capacity[kind]) {
        LogPrint(Here(), LogType::Error, u"error: no room for an object of kind %d", object.kind);
        return nullptr;
    }
    return &m_lists[kind].emplace_back(object);
}

void CMazeObjectTable::Remove(Place place) {
    std::vector<SMazeObject>& list = Of(place.kind);
    list.erase(list.begin() + static_cast<std::ptrdiff_t>(place.index));
}

std::optional<CMazeObjectTable::Place> CMazeObjectTable::FindAt(POINT cell) const {
    for (const std::vector<SMazeObject>& list : m_lists) {
        const auto found = std::ranges::find(list, cell, &SMazeObject::cell);
        if (found != list.end()) {
            return Place{found->kind, static_cast<std::size_t>(found - list.begin())};
        }
    }
    return std::nullopt;
}

std::size_t CMazeObjectTable::MazeObjectIndex(Place place) {
    return std::accumulate(Capacity.begin(), Capacity.begin() + static_cast<int>(place.kind), place.index);
}

void CMaze::Alloc(std::int32_t width, std::int32_t height) {
    m_width = width;
    m_height = height;
    m_cells.assign(static_cast<std::size_t>(width * height), Cell());
    objects.Clear();
}

void CMaze::SetCell(POINT cell, std::uint8_t content) {
    if (!IsInside(cell)) {
        LogHr(E_FAIL);
        return;
    }
    At(cell).content = content;
}

void CMaze::SetMarker(POINT cell, std::uint8_t marker) {
    if (IsInside(cell)) {
        At(cell).marker = marker;
    }
}

void CMaze::Reveal(POINT cell, std::uint8_t value) {
    const std::uint8_t revealed = GetRevealed(cell);
    if (IsInside(cell) && (revealed == 0 || revealed > value)) {
        At(cell).revealed = value;
    }
}

void CMaze::Forget(POINT cell) {
    if (IsInside(cell)) {
        At(cell).revealed = 0;
    }
}

void CMaze::SetVariant(POINT cell, std::uint8_t variant) {
    if (IsInside(cell)) {
        At(cell).decor |= variant & 0x0F;
    }
}

void CMaze::SetDecoration(POINT cell, std::uint8_t decoration) {
    if (IsInside(cell)) {
        std::uint8_t& decor = At(cell).decor;
        decor = decoration == 0 ? std::uint8_t{0} : static_cast<std::uint8_t>(decor | decoration << 4);
    }
}

std::optional<POINT> CMaze::FindMarker(std::uint8_t marker) const {
    const auto found = std::ranges::find(m_cells, marker, &Cell::marker);
    if (found == m_cells.end()) {
        return std::nullopt;
    }
    const auto index = static_cast<std::int32_t>(found - m_cells.begin());
    return POINT{index % m_width, index / m_width};
}

void CMaze::MarkObject(POINT cell, MazeObjectKind kind) {
    SetCell(cell, GetCell(cell) | Bit(kind));
}

void CMaze::ClearObject(POINT cell, MazeObjectKind kind) {
    SetCell(cell, GetCell(cell) & static_cast<std::uint8_t>(~Bit(kind)));
}

void CMaze::RemoveObject(CMazeObjectTable::Place place) {
    ClearObject(objects.Of(place.kind)[place.index].cell, place.kind);
    objects.Remove(place);
}

bool CMaze::PlaceObject(SMazeObject& object, const CDraws& draws) {
    const std::optional<POINT> cell = RandomFreeCell(draws);
    if (!cell || std::ranges::count(m_cells, 0, &Cell::content) == 1) {  // the last one is the party's
        LogFail(E_FAIL);
        return false;
    }
    object.cell = *cell;
    MarkObject(*cell, object.kind);
    return true;
}

void CMaze::PlaceObjects(const CDraws& draws) {
    for (std::size_t kind = 0; kind < MazeObjectKindCount; ++kind) {
        objects.Keep(static_cast<MazeObjectKind>(kind),
                     [&](SMazeObject& object) { return PlaceObject(object, draws); });
    }
}

bool CMaze::PlaceFixedObject(const SMazeObject& object) {
    if (!objects.Append(object)) {
        return false;
    }
    MarkObject(object.cell, object.kind);
    return true;
}

void CMaze::Generate(const CDraws& draws) {
    std::ranges::fill(m_cells, Cell());
    for (const RECT& open : MazeGenerator(draws, m_width).Generate()) {
        for (std::int32_t y = open.top; y < open.bottom; ++y) {
            for (std::int32_t x = open.left; x < open.right; ++x) {
                At({x, y}).content = 0;
            }
        }
    }
}

void CMaze::SetupRoom(std::int32_t size) {
    for (Cell& cell : m_cells) {
        cell = {.marker = cell.marker};
    }
    for (std::int32_t y = 1; y <= size; ++y) {
        for (std::int32_t x = 1; x <= size; ++x) {
            SetCell({x, y}, 0);
        }
    }
}

void CMaze::RandomizeDecor(std::int32_t setting, const std::vector<SBTModeTable>& modes, const CDraws& draws) {
    constexpr int VariantChance = 20;
    for (std::int32_t y = 0; y < m_height; ++y) {
        for (std::int32_t x = 0; x < m_width; ++x) {
            const int drawn = draws() % Percent;
            SetVariant({x, y}, drawn < VariantChance ? 1 : drawn < 2 * VariantChance ? 2 : 0);
            const int decoration = ChoiceShisaObjectIndex(modes, setting, draws);
            SetDecoration({x, y}, static_cast<std::uint8_t>(std::max(decoration, 0)));
        }
    }
}

std::optional<POINT> CMaze::RandomFreeCell(const CDraws& draws) const {
    constexpr int Tries = 1000;
    const auto isFree = [this](POINT cell) { return !IsInside(cell) || IsEmpty(cell); };
    for (int i = 0; i < Tries && !m_cells.empty(); ++i) {
        const std::int32_t x = draws() % m_width;
        const std::int32_t y = draws() % m_height;
        if (IsEmpty({x, y}) && isFree({x - 1, y}) && isFree({x + 1, y})) {
            return POINT{x, y};
        }
    }
    std::vector<POINT> empty;
    for (std::int32_t y = 0; y < m_height; ++y) {
        for (std::int32_t x = 0; x < m_width; ++x) {
            if (IsEmpty({x, y})) {
                empty.push_back({x, y});
            }
        }
    }
    if (empty.empty()) {
        return std::nullopt;
    }
    return empty[static_cast<std::size_t>(draws()) % empty.size()];
}
