// What the dungeon's view is made of: 3D scenes whose meshes are drawn again and again, at many places. A cell or a
// symbol is only a small record, and costs nothing while it isn't shown.
//
// The party stands at the origin; north is +z, and one cell is MazeCellSize wide.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "DungeonMaze.h"
#include "VGSSVScene.h"

inline constexpr float MazeCellSize = 307.2f;
/// The meshes are made in units of their own.
inline constexpr float MazeUnit = 3.56f;

/// Where something lies that is so many cells away.
constexpr D3DVECTOR MazePlaceOf(POINT distance) {
    return {static_cast<float>(distance.x) * MazeCellSize, 0, static_cast<float>(-distance.y) * MazeCellSize};
}

/// Where the party looks from, at which point, and which way, in degrees clockwise from north.
struct SMazeCamera {
    D3DVECTOR eye{0, 0, -290}, at;
    float turned = 0;
    float nearest = 200;  ///< What is nearer isn't seen: the camera stands behind the party, maybe in a wall.

    /// Whether anything of a ball can be seen.
    bool Sees(const D3DVECTOR& middle, float radius) const;
};

class CMazeScene : public CVGSSVScene {
public:
    HRESULT Load(std::u16string_view name);
    /// Other pictures for the same meshes, until the next call without a name. When there are none the scene keeps its
    /// own.
    HRESULT CreateTextures(std::u16string_view extraPictures = {});
    HRESULT SurrenderTextures();
    const SVGSFilters& GetFilters() const { return m_filters; }

private:
    SVGSFilters m_filters;
    CVGSTextureList m_extra;
    std::u16string m_extraName;
};

/// A cell: its floor, ceiling and walls, and what decorates them.
struct CMazeMesh {
    static constexpr std::size_t LookCount = 3;
    enum Part : std::uint8_t { Ground = 0x1, NorthWall = 0x4, EastWall = 0x8, SouthWall = 0x10, WestWall = 0x20 };

    std::uint8_t parts = 0;
    std::uint8_t variant = 0;     ///< 0 to 2.
    std::uint8_t decoration = 0;  ///< 1 to 3; 0 for none.
};

/// The corridors around the party.
class CMazeCells {
public:
    static constexpr std::int32_t Size = 11;

    HRESULT Load(std::u16string_view name);
    void HideAll() { m_cells = {}; }
    /// By its distance from the party's cell, at most 5 each way.
    CMazeMesh& At(POINT distance) {
        return m_cells.at(static_cast<std::size_t>(Middle + distance.x - Size * distance.y));
    }

    /// `light` is how bright the scene's lights shine. Without it everything has the plain colours of its pictures.
    HRESULT Draw(IDirect3DDevice9& device, const SMazeCamera& camera, std::optional<float> light);

    CMazeScene scene;

private:
    static constexpr std::int32_t Middle = Size * Size / 2;
    static constexpr std::size_t PieceCount = 10;

    void FindSeen(const SMazeCamera& camera);
    HRESULT DrawPiece(IDirect3DDevice9& device, std::size_t piece, const SMazeCamera& camera, std::uint32_t suppressed);
    void ApplyLight(IDirect3DDevice9& device, const SMazeCamera& camera, std::int32_t number, float brightness) const;

    std::array<std::array<CVGSMesh*, CMazeMesh::LookCount>, PieceCount> m_meshes{};
    std::array<CMazeMesh, static_cast<std::size_t>(Size* Size)> m_cells;
    std::vector<POINT> m_seen;  // in this frame
};

/// What stands for an object of the maze, or an effect: a whole scene at one place.
struct CEnemyMesh {
    enum Look : std::uint8_t { Calm = 0, Omen = 1, Guardian = 2, Quest = 3 };

    void Show(Look newLook) { isVisible = true, look = newLook; }
    void SetScale(float all) { scale = {all, all, all}; }

    bool isVisible = false;
    Look look = Calm;
    D3DVECTOR position;
    D3DVECTOR scale{5.34f, 5.34f, 5.34f};
};

class CMazeSymbols {
public:
    /// Scenes with looks have pieces for each of them, besides those that are always shown.
    explicit CMazeSymbols(bool hasLooks) : m_hasLooks(hasLooks) {}

    HRESULT Draw(IDirect3DDevice9& device, const SMazeCamera& camera, std::span<const CEnemyMesh> meshes);

    CMazeScene scene;

private:
    HRESULT DrawMesh(IDirect3DDevice9& device, const CEnemyMesh& mesh);
    bool IsOfLook(std::size_t piece, CEnemyMesh::Look look) const;

    bool m_hasLooks;
    std::vector<const CEnemyMesh*> m_seen;  // in this frame, the farthest first
};
