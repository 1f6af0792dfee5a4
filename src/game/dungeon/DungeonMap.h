// The small map beside the view: the cells around the party, as far as they were seen, and what stands there.
#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "DungeonState.h"
#include "directgraphics/SpriteVertex.h"
#include "pictures/ScreenPicture.h"

class CDungeonMap {
public:
    /// What can't be loaded isn't drawn.
    void Load();

    /// Once per frame: cells that were just seen settle, and the marker ahead of the party pulses.
    void Update(CMaze& maze);
    /// Inside a CScene. `turned` is where the party looks, in degrees clockwise from north.
    HRESULT Draw(const SDungeonState& dungeon, float turned);

    void Show(bool show) { m_isVisible = show; }
    /// The object under the party turns from what it looked like (0) to what it is (1).
    void SetSurprise(float part) { m_surprise = part; }

private:
    enum Image : std::size_t { Floor, Wall, Party, FirstKind, ImageCount = 10 };

    void Add(POINT distance, D3DCOLOR color, const SGsTransform& transform = {});
    HRESULT Flush(std::size_t image);
    HRESULT DrawCells(const SDungeonState& dungeon, bool walls);
    HRESULT DrawAhead(const SDungeonState& dungeon);
    HRESULT DrawObjects(const SDungeonState& dungeon);

    std::array<CScreenPicture, ImageCount> m_pictures;
    std::vector<GsQuad<SGsSpriteVertex>> m_quads;  // of one picture
    std::uint32_t m_pulse = 0;
    bool m_isVisible = true;
    float m_surprise = 0;
};
