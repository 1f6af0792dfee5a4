// The dungeon as the party sees it. Each frame the task says what is in sight, then draws:
//
//     view.BuildView(dungeon, dungeon.floor.facing);
//     if (isTurning) {
//         view.BuildView(dungeon, nextFacing, true);
//     }
//     view.Update(dungeon.floor.maze);
//     ...
//     if (const CScene scene; scene) {
//         view.Draw();
//         view.DrawMap(dungeon);
//     }
#pragma once

#include "DungeonMap.h"
#include "MazeScene.h"

class CMazeView {
public:
    CMazeView();

    /// The scenes of a place, 1 to 4, begin to load.
    HRESULT Load(std::int32_t place);
    /// Whoever waits must look at `failure` too: after a failed load this stays false.
    bool IsLoaded(HRESULT& failure);
    /// Makes the textures, also after ReleaseScenes. Extra floors have pictures of their own.
    HRESULT LoadScenes(bool isExtraFloor);
    /// Gives the video memory back while another screen needs it.
    void ReleaseScenes();

    /// Omens make the light pulse, and everything glow.
    void SetAreaMode(std::int32_t mode) { m_hasOmen = mode != 0; }
    /// The colour of the scene's first light.
    COLORREF GetLightColor() const;

    // Where the party looks from. Facings and directions are those of SDungeonFloor.
    void ResetCamera(std::int32_t facing);
    /// On the way to the next cell in that direction: `part` goes from 0 to 1, or backwards to -1.
    void StepCamera(std::int32_t facing, std::int32_t direction, float part);
    /// So many degrees to the right; below 0 to the left.
    void TurnCamera(std::int32_t facing, float degrees);
    /// Down the stairs, which takes 750 ms.
    void DescentCamera(std::int32_t facing, std::uint32_t elapsed);

    /// What is in sight from the party's cell; with `add`, in addition to what was in sight before.
    void BuildView(const SDungeonState& dungeon, std::int32_t facing, bool add = false);
    CEnemyMesh& GetSymbol(CMazeObjectTable::Place place) {
        return m_symbols.at(CMazeObjectTable::MazeObjectIndex(place));
    }

    /// Once per frame.
    void Update(CMaze& maze);
    // Both inside a CScene.
    HRESULT Draw();
    HRESULT DrawMap(const SDungeonState& dungeon) { return map.Draw(dungeon, m_camera.turned); }

    CDungeonMap map;
    CEnemyMesh stairs;  ///< The light of the way down.
    CEnemyMesh portal;  ///< In the room where the player chooses a floor.

private:
    void ShowCell(const SDungeonState& dungeon, POINT distance);
    void ShowObject(const SDungeonState& dungeon, POINT cell, POINT distance);
    void ForEachScene(auto&& visit);
    HRESULT DrawScenes(IDirect3DDevice9& device);

    std::int32_t m_place = 1;
    SMazeCamera m_camera;
    CVGSFog m_fog;
    bool m_hasOmen = false;
    std::uint32_t m_pulse = 0;
    CMazeCells m_cells;
    CMazeSymbols m_symbolScene{true}, m_stairsScene{false}, m_portalScene{false};
    std::array<CEnemyMesh, CMazeObjectTable::Most> m_symbols;
};
