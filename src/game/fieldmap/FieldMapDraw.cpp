#include "FieldMapArt.h"
#include "FieldMapDate.h"
#include "FieldMapWork.h"
#include "app/Log.h"
#include "directgraphics/Scene.h"
#include "window/GameWindow.h"
#include "windowcontrol/ControlGuide.h"

namespace Art = FieldMapArt;

STaskResult CTWork_FieldMap::Draw(CTaskInfo& /*task*/) {
    const CScene scene;
    const HRESULT hr = scene ? DrawAll() : S_OK;
    return Failed(hr) ? TaskFail(LogHr(hr)) : TaskResult_Yield;
}

HRESULT CTWork_FieldMap::DrawAll() {
    constexpr POINT BottomBar{0, 579};
    TRY(m_scene.Draw());
    m_sprites.SetTexture(m_atlas.get());
    TRY(m_sprites.SetBlend(GsBlendNormal));
    GsSpriteDrawHFrame(m_sprites, BottomBar.x, BottomBar.y, GameWindow::ClientRect.Width(), White, 255, Art::BottomBar);
    TRY(m_sprites.FlushTo(TheGraphics));
    MayFail(m_isInputEnabled ? TheControlGuide.Draw() : S_OK);  // until then it belongs to what a script has opened

    TRY(FieldMapDrawDate(m_sprites, *m_atlas, m_record));
    TRY(DrawMarkers());
    TRY(DrawPlaceList());
    const bool isCounting = m_state == State::CountGauge;
    return FieldMapDrawGauge(m_sprites, *m_atlas, m_record, m_gauge, isCounting ? m_gaugeBlink.GetValue() : 0);
}

/// What the player looks at lies above the others.
HRESULT CTWork_FieldMap::DrawMarkers() {
    CFieldMapPlaceInfoDraw* top = nullptr;
    for (SPlace& place : m_places) {
        const Mode mode = place.marker.GetMode();
        if (!top && (mode == Mode::Focused || mode == Mode::Expanded)) {
            top = &place.marker;
        } else {
            TRY(place.marker.Draw(m_sprites, m_iconBlink.GetValue()));
        }
    }
    return top ? top->Draw(m_sprites, m_iconBlink.GetValue()) : S_OK;
}

/// It comes from the right.
HRESULT CTWork_FieldMap::DrawPlaceList() {
    constexpr POINT Title{540, 68}, Frame{574, 104}, Label{10, 3};
    constexpr float Way = 20;
    const std::int32_t shift = static_cast<std::int32_t>(Way) - static_cast<std::int32_t>(Way * m_listShare);
    const auto alpha = static_cast<std::uint8_t>(255 * m_listShare);
    m_sprites.SetTexture(m_atlas.get());
    TRY(m_sprites.SetBlend(GsBlendNormal));
    TRY(m_sprites.AddSimple(Title.x + shift, Title.y, GsRectFromPosSize(Art::ListTitle), alpha));
    TRY(m_sprites.FlushTo(TheGraphics));
    m_listFrame.SetPosition({Frame.x + shift, Frame.y});
    m_listFrame.SetAlpha(alpha);
    TRY(m_listFrame.Draw(TheGraphics));

    POINT row{ListCorner.x + shift, ListCorner.y};
    m_sprites.SetTexture(m_atlas.get());
    for (const SPlace& place : m_places) {
        const SGsImageCell& plate = place.look == FieldMapLook::Calm ? Art::Row : Art::RowLit;
        TRY(m_sprites.AddSimple(row.x, row.y, GsRectFromPosSize(plate), alpha));
        row.y += ListRowHeight;
    }
    TRY(m_sprites.FlushTo(TheGraphics));
    row.y = ListCorner.y;
    for (SPlace& place : m_places) {
        place.largeLabel.SetPosition(row.x + Label.x, row.y + Label.y);
        TRY(place.largeLabel.Draw(alpha));
        row.y += ListRowHeight;
    }
    return S_OK;
}
