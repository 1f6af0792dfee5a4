#include "DungeonMap.h"

#include <cmath>

#include "DungeonFloors.h"
#include "DungeonTime.h"
#include "app/StringUtility.h"
#include "direct3d/Direct3DX.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/QuadStates.h"

namespace {

constexpr std::int32_t Reach = 6;  // cells to each side of the party
constexpr float TileSize = 16;
constexpr POINT Middle{120, 260};  // of the party's tile on the screen
constexpr std::uint8_t Settled = 16;

constexpr std::size_t MissionStairs = MazeObjectKindCount;
/// By what an object looks like, and one for the stairs that a mission wants.
constexpr std::array<COLORREF, MazeObjectKindCount + 1> Colors{
    COLORREF::Rgb(138, 138, 138), COLORREF::Rgb(73, 36, 85),   COLORREF::Rgb(255, 116, 116),
    COLORREF::Rgb(238, 238, 53),  COLORREF::Rgb(75, 255, 75),  COLORREF::Rgb(246, 107, 46),
    COLORREF::Rgb(40, 80, 255),   COLORREF::Rgb(180, 15, 100),
};

D3DCOLOR Blend(COLORREF from, COLORREF to, float part) {
    const auto channel = [part](std::uint8_t a, std::uint8_t b) {
        return static_cast<std::uint8_t>(part * static_cast<float>(b) + (1 - part) * static_cast<float>(a));
    };
    return D3DCOLOR::Argb(255, channel(from.Red(), to.Red()), channel(from.Green(), to.Green()),
                          channel(from.Blue(), to.Blue()));
}

/// `kind` is what the object looks like, or what it is.
COLORREF GetColor(const SDungeonState& dungeon, const SMazeObject& object, MazeObjectKind kind) {
    const bool isMissionStairs =
        kind == MazeObjectKind::Stairs && object.isMissionGuardian && IsBossFloor(dungeon.record.floor);
    return Colors.at(isMissionStairs ? MissionStairs : static_cast<std::size_t>(kind));
}

bool IsNear(POINT distance) {
    return std::abs(distance.x) <= Reach && std::abs(distance.y) <= Reach;
}

}  // namespace

void CDungeonMap::Load() {
    constexpr std::size_t MostTiles = (2 * Reach + 1) * (2 * Reach + 1);
    m_quads.reserve(MostTiles);
    for (std::size_t image = 0; image < m_pictures.size(); ++image) {
        MayFail(m_pictures.at(image).Load(u"dgsg.arc", FormatString(u"dmc%03u.png", image + 1)));
    }
}

void CDungeonMap::Update(CMaze& maze) {
    constexpr std::uint32_t Pulse = 2000;  // ms
    m_pulse = (m_pulse + GetDungeonTime().elapsed) % Pulse;
    for (POINT cell; cell.y < maze.Height(); ++cell.y) {
        for (cell.x = 0; cell.x < maze.Width(); ++cell.x) {
            const std::uint8_t revealed = maze.GetRevealed(cell);
            if (revealed > Settled && !maze.IsWall(cell)) {
                maze.Reveal(cell, static_cast<std::uint8_t>(revealed - Settled));
            }
        }
    }
}

HRESULT CDungeonMap::Draw(const SDungeonState& dungeon, float turned) {
    if (!m_isVisible) {
        return S_OK;
    }
    TRY(DrawCells(dungeon, true));
    TRY(DrawCells(dungeon, false));
    TRY(DrawAhead(dungeon));
    TRY(DrawObjects(dungeon));
    Add({}, D3DCOLOR::From(White, 255), {.rotation = D3DXToRadian(turned)});
    return Flush(Party);
}

/// A tile so many cells from the party. The transform is about the tile's middle.
void CDungeonMap::Add(POINT distance, D3DCOLOR color, const SGsTransform& transform) {
    const float x = static_cast<float>(Middle.x) + static_cast<float>(distance.x) * TileSize + GsPixelShift;
    const float y = static_cast<float>(Middle.y) + static_cast<float>(distance.y) * TileSize + GsPixelShift;
    constexpr float Half = TileSize / 2;
    GsQuad<SGsSpriteVertex>& quad = m_quads.emplace_back(
        GsMakeQuad<SGsSpriteVertex>({x - Half, y - Half, x + Half, y + Half}, {0, 0, 1, 1}, color));
    SGsTransform aboutMiddle = transform;
    aboutMiddle.pivotX = aboutMiddle.pivotY = Half;
    GsRotateScaleQuad(quad, aboutMiddle);
}

HRESULT CDungeonMap::Flush(std::size_t image) {
    const CVTexture* const texture = m_pictures.at(image).GetTexture();
    HRESULT hr = S_OK;
    if (texture && !m_quads.empty()) {
        hr = GsDrawQuads(*TheGraphics.GetDevice(), std::nullopt, m_quads, texture->GetTexture(),
                         *GsGetBlendFunc(GsBlendNormal), 0);
    }
    m_quads.clear();
    return hr;
}

/// What was never seen looks like a wall.
HRESULT CDungeonMap::DrawCells(const SDungeonState& dungeon, bool walls) {
    const CMaze& maze = dungeon.floor.maze;
    for (POINT distance{0, -Reach}; distance.y <= Reach; ++distance.y) {
        for (distance.x = -Reach; distance.x <= Reach; ++distance.x) {
            const POINT cell{dungeon.floor.position.x + distance.x, dungeon.floor.position.y + distance.y};
            const std::uint8_t revealed = maze.IsInside(cell) ? maze.GetRevealed(cell) : 0;
            const bool isWall = revealed == 0 || maze.IsWall(cell);
            if (isWall != walls) {
                continue;
            }
            constexpr std::uint8_t Usual = 128;
            if (isWall || revealed <= Settled) {
                Add(distance, D3DCOLOR::From(White, Usual));
                continue;
            }
            const float scale = 1 + 0.3f * static_cast<float>(revealed) / 255;
            Add(distance, D3DCOLOR::From(White, static_cast<std::uint8_t>(Usual + revealed / 2)),
                {.scaleX = scale, .scaleY = scale});
        }
    }
    return Flush(walls ? Wall : Floor);
}

HRESULT CDungeonMap::DrawAhead(const SDungeonState& dungeon) {
    constexpr COLORREF Color = COLORREF::Rgb(200, 220, 255);
    const SDungeonFloor& floor = dungeon.floor;
    if (floor.maze.GetCell(AheadOf(floor.position, floor.facing)) == CMaze::Wall) {
        return S_OK;
    }
    constexpr std::uint32_t HalfPulse = 1000;
    const std::uint32_t part = m_pulse <= HalfPulse ? m_pulse : 2 * HalfPulse - m_pulse;
    const float intensity = 0.3f + 0.7f * static_cast<float>(part) / HalfPulse;
    Add(AheadOf({}, floor.facing), D3DCOLOR::From(Color, static_cast<std::uint8_t>(intensity * 255)));
    return Flush(Floor);
}

HRESULT CDungeonMap::DrawObjects(const SDungeonState& dungeon) {
    const SDungeonFloor& floor = dungeon.floor;
    for (std::size_t kind = 0; kind < MazeObjectKindCount; ++kind) {
        const auto shown = static_cast<MazeObjectKind>(kind);
        floor.maze.objects.ForEach([&](const SMazeObject& object) {
            const POINT distance{object.cell.x - floor.position.x, object.cell.y - floor.position.y};
            if (!IsNear(distance) || floor.maze.GetRevealed(object.cell) == 0 ||
                GetShownKind(dungeon, object) != shown) {
                return;
            }
            const bool isHere = distance == POINT();
            Add(distance, Blend(GetColor(dungeon, object, shown), GetColor(dungeon, object, object.kind),
                                isHere ? m_surprise : 0));
        });
        TRY(Flush(FirstKind + kind));
    }
    return S_OK;
}
