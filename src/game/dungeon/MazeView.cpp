#include "MazeView.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "DungeonFloors.h"
#include "DungeonTime.h"
#include "app/Log.h"
#include "app/StringUtility.h"
#include "direct3d/Direct3DX.h"
#include "directgraphics/Graphics.h"

namespace {

/// How many cells to each side of the party's line of sight are in sight, so many cells ahead.
constexpr struct { std::int32_t ahead, toSide; } Sight[] = {{-1, 2}, {0, 2}, {1, 3}, {2, 3}, {3, 3}, {4, 4}};

float DegreesOf(std::int32_t facing) {
    return static_cast<float>(facing - 1) * 90;
}

/// A point that the party looks at, from behind it.
SMazeCamera LookFrom(const D3DVECTOR& at, float turned, float distance = 290) {
    const float angle = D3DXToRadian(turned);
    return {.eye = {at.x - std::sin(angle) * distance, at.y, at.z - std::cos(angle) * distance},
            .at = at,
            .turned = turned};
}

CEnemyMesh::Look LookOf(const SDungeonState& dungeon, const SMazeObject& object) {
    if (object.kind == MazeObjectKind::Quest) {
        return CEnemyMesh::Quest;
    }
    if (IsBossFloor(dungeon.record.floor) && object.kind == MazeObjectKind::Stairs &&
        GetShownKind(dungeon, object) == MazeObjectKind::Stairs) {
        return CEnemyMesh::Guardian;
    }
    return dungeon.record.areaMode != 0 ? CEnemyMesh::Omen : CEnemyMesh::Calm;
}

}  // namespace

CMazeView::CMazeView() {
    m_fog.start = 1000;
    m_fog.end = 1600;
    m_fog.color = {0, 0, 0, 255};
    stairs.position = {0, -138, 0};
    stairs.scale.y = MazeUnit;
    portal.position = {0, 0, 256};
    portal.SetScale(MazeUnit);
}

void CMazeView::ForEachScene(auto&& visit) {
    for (CMazeScene* const scene : {&m_cells.scene, &m_symbolScene.scene, &m_stairsScene.scene, &m_portalScene.scene}) {
        visit(*scene);
    }
}

HRESULT CMazeView::Load(std::int32_t place) {
    m_place = place;
    map.Load();
    TRY(m_cells.Load(FormatString(u"du%02d.vgs", place)));
    TRY(m_symbolScene.scene.Load(u"enc01.vgs"));
    TRY(m_stairsScene.scene.Load(u"eff01.vgs"));
    return m_portalScene.scene.Load(u"eff02.vgs");
}

bool CMazeView::IsLoaded(HRESULT& failure) {
    bool isLoaded = true;
    failure = S_OK;
    ForEachScene(
        [&](CMazeScene& scene) { isLoaded = Succeeded(failure) && scene.IsTextureLoadFinished(failure) && isLoaded; });
    return isLoaded;
}

HRESULT CMazeView::LoadScenes(bool isExtraFloor) {
    TRY(LogHr(
        m_cells.scene.CreateTextures(isExtraFloor ? FormatString(u"du%02d_ext.wag", m_place) : std::u16string())));
    TRY(LogHr(m_symbolScene.scene.CreateTextures()));
    TRY(LogHr(m_stairsScene.scene.CreateTextures()));
    return LogHr(m_portalScene.scene.CreateTextures());
}

void CMazeView::ReleaseScenes() {
    ForEachScene([](CMazeScene& scene) { MayFail(scene.SurrenderTextures()); });
}

COLORREF CMazeView::GetLightColor() const {
    const CVGSLight* const light = m_cells.scene.GetLight(0);
    return light ? COLORREF::Rgb(light->diffuse.r, light->diffuse.g, light->diffuse.b) : White;
}

void CMazeView::ResetCamera(std::int32_t facing) {
    m_camera = LookFrom({}, DegreesOf(facing));
}

void CMazeView::StepCamera(std::int32_t facing, std::int32_t direction, float part) {
    m_camera = LookFrom(MazePlaceOf(AheadOf({}, direction)) * part, DegreesOf(facing));
}

void CMazeView::TurnCamera(std::int32_t facing, float degrees) {
    m_camera = LookFrom({}, DegreesOf(facing) + degrees);
}

void CMazeView::DescentCamera(std::int32_t facing, std::uint32_t elapsed) {
    const float part = static_cast<float>(elapsed) / 750;
    m_camera = LookFrom({0, -75 * part, 0}, DegreesOf(facing) - 25 * part, 290 + 29 * part);
    m_camera.nearest = 100;  // the ground comes close
}

void CMazeView::BuildView(const SDungeonState& dungeon, std::int32_t facing, bool add) {
    if (!add) {
        m_cells.HideAll();
        for (CEnemyMesh& symbol : m_symbols) {
            symbol.isVisible = false;
        }
    }
    const POINT ahead = AheadOf({}, facing);
    for (const auto& row : Sight) {
        for (std::int32_t side = -row.toSide; side <= row.toSide; ++side) {
            ShowCell(dungeon, {ahead.x * row.ahead - ahead.y * side, ahead.y * row.ahead + ahead.x * side});
        }
    }
}

void CMazeView::ShowCell(const SDungeonState& dungeon, POINT distance) {
    const CMaze& maze = dungeon.floor.maze;
    const POINT cell{dungeon.floor.position.x + distance.x, dungeon.floor.position.y + distance.y};
    CMazeMesh& mesh = m_cells.At(distance);
    mesh = {.parts = CMazeMesh::Ground};
    if (maze.IsWall(cell)) {
        return;
    }
    for (std::int32_t direction = 1; direction <= 4; ++direction) {
        if (maze.IsWall(AheadOf(cell, direction))) {
            mesh.parts |= CMazeMesh::NorthWall << (direction - 1);
        }
    }
    mesh.variant = std::min<std::uint8_t>(maze.GetVariant(cell), CMazeMesh::LookCount - 1);
    mesh.decoration = std::min<std::uint8_t>(maze.GetDecoration(cell), CMazeMesh::LookCount);
    if (!maze.IsEmpty(cell)) {
        ShowObject(dungeon, cell, distance);
    }
}

void CMazeView::ShowObject(const SDungeonState& dungeon, POINT cell, POINT distance) {
    const CMazeObjectTable& objects = dungeon.floor.maze.objects;
    if (const std::optional<CMazeObjectTable::Place> place = objects.FindAt(cell)) {
        CEnemyMesh& symbol = GetSymbol(*place);
        symbol.position = MazePlaceOf(distance);
        symbol.Show(LookOf(dungeon, objects.Of(place->kind)[place->index]));
    }
}

void CMazeView::Update(CMaze& maze) {
    constexpr std::uint32_t Pulse = 2000;  // ms
    m_pulse = (m_pulse + GetDungeonTime().elapsed) % Pulse;
    map.Update(maze);
}

HRESULT CMazeView::Draw() {
    constexpr float FieldOfView = std::numbers::pi_v<float> / 4, Aspect = 4.0f / 3, Far = 10000;
    IDirect3DDevice9* const device = TheGraphics.GetDevice();
    if (!device) {
        return S_OK;
    }
    TRY(LogHr(device->Clear(D3DCLEAR_TARGET | D3DCLEAR_ZBUFFER, D3DCOLOR::From(Black, 255), 1, 0)));
    device->SetTransform(D3DTS_VIEW, D3DXMatrixLookAtLH(m_camera.eye, m_camera.at, {0, 1, 0}));
    device->SetTransform(D3DTS_PROJECTION, D3DXMatrixPerspectiveFovLH(FieldOfView, Aspect, m_camera.nearest, Far));
    m_fog.Apply(*device);
    TheGraphics.EnableMultiSampleAntialias(true);
    TRY(CVGScene::PrepareSampling());
    const HRESULT hr = DrawScenes(*device);
    device->SetRenderState(D3DRS_FOGENABLE, false);
    TheGraphics.SetDefaultTransforms();
    TheGraphics.ApplyDefaultStates();
    return LogHr(hr);
}

HRESULT CMazeView::DrawScenes(IDirect3DDevice9& device) {
    constexpr std::uint32_t HalfPulse = 1000;
    const std::uint32_t part = m_pulse <= HalfPulse ? m_pulse : 2 * HalfPulse - m_pulse;
    const float brightness = 0.8f + 0.2f * static_cast<float>(part) / HalfPulse;
    TRY(m_cells.Draw(device, m_camera, m_hasOmen ? std::optional(brightness) : std::nullopt));
    TRY(m_symbolScene.Draw(device, m_camera, m_symbols));
    TRY(m_stairsScene.Draw(device, m_camera, {&stairs, 1}));
    return m_portalScene.Draw(device, m_camera, {&portal, 1});
}
