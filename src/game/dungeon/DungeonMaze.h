// The map of one floor, and the objects that stand on it.
//
// A cell is a byte: bit 0 for a wall, and a bit for each kind of object that lies there. Outside of the maze everything
// reads as 255, which is a wall.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <numeric>
#include <optional>
#include <string>
#include <vector>

#include "DungeonDraws.h"
#include "base/Geometry.h"
#include "partylist/PartyTables.h"

struct SBTModeTable;

enum class MazeObjectKind : std::int32_t {
    Blank = 0,  ///< Nothing.
    Enemy = 1,
    Stairs = 2,
    Treasure = 3,
    Spring = 4,  ///< It heals.
    RareEnemy = 5,
    Quest = 6,
};
inline constexpr std::size_t MazeObjectKindCount = 7;

struct SMazeObject {
    MazeObjectKind kind = MazeObjectKind::Blank;
    MazeObjectKind shownKind = MazeObjectKind::Blank;  ///< What it looks like.
    std::int32_t grade = -1;                           ///< How good a treasure is; -1: drawn when it is found.
    POINT cell{};
    bool isSpecialParty = false;  ///< Its party is from the tables of quests' enemies.
    bool isMissionGuardian = false;
    std::shared_ptr<const SPartyAppearance> party{};  ///< Its own copy: the tables change with each floor.
    std::u16string item{};                            ///< What a quest's object holds; empty for a quest's enemy.
};

/// The objects of a floor by kind, each in the order in which they came.
class CMazeObjectTable {
public:
    static constexpr std::array<std::size_t, MazeObjectKindCount> Capacity{30, 30, 1, 20, 20, 20, 20};
    static constexpr std::size_t Most = std::accumulate(Capacity.begin(), Capacity.end(), std::size_t{0});
    struct Place {
        MazeObjectKind kind;
        std::size_t index;
    };

    /// The only way to add an object. Null, with a line in the log, for a kind that doesn't exist or is full.
    SMazeObject* Append(const SMazeObject& object);
    void Remove(Place place);
    /// Calls `isKept` for all of a kind, in order, and removes those for which it returns false.
    void Keep(MazeObjectKind kind, const auto& isKept) {
        std::vector<SMazeObject>& list = Of(kind);
        for (auto object = list.begin(); object != list.end();) {
            object = isKept(*object) ? object + 1 : list.erase(object);
        }
    }
    void Clear() { m_lists = {}; }

    std::vector<SMazeObject>& Of(MazeObjectKind kind) { return m_lists[At(kind)]; }
    const std::vector<SMazeObject>& Of(MazeObjectKind kind) const { return m_lists[At(kind)]; }
    /// Calls `visit` for all, by kind.
    void ForEach(const auto& visit) { ForEachIn(m_lists, visit); }
    void ForEach(const auto& visit) const { ForEachIn(m_lists, visit); }

    std::optional<Place> FindAt(POINT cell) const;
    /// A number that no other object has: the view keeps a symbol for each that there could be.
    static std::size_t MazeObjectIndex(Place place);

private:
    static std::size_t At(MazeObjectKind kind) { return static_cast<std::size_t>(kind); }
    static void ForEachIn(auto& lists, const auto& visit) {
        for (auto& list : lists) {
            for (auto& object : list) {
                visit(object);
            }
        }
    }

    std::array<std::vector<SMazeObject>, MazeObjectKindCount> m_lists;
};

/// The cell so many cells away. Facings count from 1 to 4, clockwise; 1 looks to smaller y.
constexpr POINT AheadOf(POINT cell, std::int32_t facing, std::int32_t cells = 1) {
    constexpr POINT Ways[] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
    const POINT way = Ways[facing - 1];
    return {cell.x + way.x * cells, cell.y + way.y * cells};
}

/// What a floor that was drawn by hand has in a cell: the number of a message, or one of the kinds below plus a number
/// from 0 to 15. A switch and its wall have the same number, and so have an entrance and its exit.
namespace MazeMarker {
inline constexpr std::uint8_t LastMessage = 31;
inline constexpr std::uint8_t WallSwitch = 0x20, SwitchedWall = 0x30, WarpEntrance = 0x40, WarpExit = 0x50;
}  // namespace MazeMarker

class CMaze {
public:
    static constexpr std::uint8_t Wall = 1;
    static constexpr std::uint8_t Outside = 255;
    static constexpr std::uint8_t JustSeen = 255;

    /// All walls, nothing seen, no objects.
    void Alloc(std::int32_t width, std::int32_t height);
    std::int32_t Width() const { return m_width; }
    std::int32_t Height() const { return m_height; }
    bool IsInside(POINT cell) const { return RECT{0, 0, m_width, m_height}.Contains(cell); }

    std::uint8_t GetCell(POINT cell) const { return Get(&Cell::content, cell); }
    std::uint8_t GetRevealed(POINT cell) const { return Get(&Cell::revealed, cell); }
    std::uint8_t GetMarker(POINT cell) const { return Get(&Cell::marker, cell); }
    std::uint8_t GetVariant(POINT cell) const { return IsInside(cell) ? Get(&Cell::decor, cell) & 0x0F : Outside; }
    /// 0 for none.
    std::uint8_t GetDecoration(POINT cell) const { return IsInside(cell) ? Get(&Cell::decor, cell) >> 4 : Outside; }
    bool IsWall(POINT cell) const { return (GetCell(cell) & Wall) != 0; }
    bool IsEmpty(POINT cell) const { return GetCell(cell) == 0; }

    // What lies outside is left alone.
    void SetCell(POINT cell, std::uint8_t content);  ///< With a line in the log for one outside.
    void SetMarker(POINT cell, std::uint8_t marker);
    /// What is known already only fades: it never lights up again.
    void Reveal(POINT cell, std::uint8_t value);
    void Forget(POINT cell);
    void SetVariant(POINT cell, std::uint8_t variant);
    /// 0 also clears the variant.
    void SetDecoration(POINT cell, std::uint8_t decoration);
    std::optional<POINT> FindMarker(std::uint8_t marker) const;

    void MarkObject(POINT cell, MazeObjectKind kind);
    void ClearObject(POINT cell, MazeObjectKind kind);
    /// Those behind it in its list move up.
    void RemoveObject(CMazeObjectTable::Place place);
    /// On a random free cell. False when there is none but the last one, which the party needs.
    bool PlaceObject(SMazeObject& object, const CDraws& draws);
    /// Puts all objects on random free cells, and removes those for which there is no room.
    void PlaceObjects(const CDraws& draws);
    /// On the cell that it names. False when there are enough of its kind.
    bool PlaceFixedObject(const SMazeObject& object);

    /// Rooms and corridors, in which every place can be reached. Below 14 cells it is one room.
    void Generate(const CDraws& draws);
    /// One square room, so many cells wide.
    void SetupRoom(std::int32_t size);
    void RandomizeDecor(std::int32_t setting, const std::vector<SBTModeTable>& modes, const CDraws& draws);
    /// If possible, one whose neighbours to the left and right are free, too. None when the maze is full.
    std::optional<POINT> RandomFreeCell(const CDraws& draws) const;

    CMazeObjectTable objects;

private:
    struct Cell {
        std::uint8_t content = Wall;
        std::uint8_t revealed = 0;  ///< 0: never seen.
        std::uint8_t decor = 0;     ///< Wall variant and decoration.
        std::uint8_t marker = 0;
    };

    std::uint8_t Get(std::uint8_t Cell::*value, POINT cell) const { return IsInside(cell) ? At(cell).*value : Outside; }
    Cell& At(POINT cell) { return m_cells[static_cast<std::size_t>(cell.y * m_width + cell.x)]; }
    const Cell& At(POINT cell) const { return const_cast<CMaze*>(this)->At(cell); }
    std::int32_t m_width = 0;
    std::int32_t m_height = 0;
    std::vector<Cell> m_cells;
};
