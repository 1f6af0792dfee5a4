#include "theater/AdvTheaterPlayer.h"

#include <algorithm>
#include <vector>

#include "BloomTexture.h"
#include "app/Log.h"
#include "direct3d/Direct3DX.h"
#include "directgraphics/Graphics.h"

CAdvTheaterPlayer::~CAdvTheaterPlayer() {
    constexpr std::int32_t OurPictures = 0;  // the default owner: actors never set another
    Unload();
    TheEsoTextures.ReleaseTexturesOf(OurPictures);
    EsoStaticRelease();
}

HRESULT CAdvTheaterPlayer::Start(std::u16string_view script) {
    Unload();
    return m_script.Load(script);
}

void CAdvTheaterPlayer::Unload() {
    m_script.Reset();
    m_actors.clear();
    ReleaseStage();
    ClearAnchor();
    m_skips = false;
}

void CAdvTheaterPlayer::Update(std::uint32_t milliseconds) {
    if (Failed(CheckStageReady())) {
        ReleaseStage();
    }
    if (m_script.IsRunning()) {
        m_script.Run(*this);
    }
    m_stage.UpdateAnimation(milliseconds);
    for (const auto& [id, actor] : m_actors) {
        actor->Update(milliseconds);
    }
    m_scene.camera.UpdateMove();
    m_scene.camera.UpdateShake();
}

HRESULT CAdvTheaterPlayer::Draw() {
    m_scene.camera.Update();
    TheGraphics.EnableMultiSampleAntialias(true);
    if (m_isStageVisible && m_stageState == Stage::Ready) {
        TRY(LogHr(DrawStage()));
    }
    SortActors();
    m_scene.Draw();
    return S_OK;
}

HRESULT CAdvTheaterPlayer::DrawStage() {
    constexpr D3DVECTOR ToActors{0, 128, 0};
    CVGSCamera& camera = *m_stage.GetCamera(-1);
    camera.SetEye(m_scene.camera.GetComputedEye());
    camera.SetAt(m_scene.camera.GetComputedAt());
    camera.SetRoll(m_scene.camera.GetComputedRoll());
    camera.SetShift(ToActors);
    camera.Apply(*TheGraphics.GetDevice());
    TRY(TheGraphics.GetDevice()->Clear(D3DCLEAR_ZBUFFER, {}, 1, 0));  // the dungeon may lie below
    TRY(m_stage.Render(true));
    TheGraphics.SetFullViewport();
    TheGraphics.ApplyDefaultStates();
    TheGraphics.EnableMultiSampleAntialias(true);
    return S_OK;
}

/// Nearer ones lie above those behind them.
void CAdvTheaterPlayer::SortActors() {
    std::vector<std::pair<float, CAdvTheaterEso*>> byDistance;
    for (const auto& [id, actor] : m_actors) {
        byDistance.emplace_back(D3DXVec3Length(actor->GetPosition() - GetCameraEye()), actor.get());
    }
    std::ranges::sort(byDistance, std::greater(), &std::pair<float, CAdvTheaterEso*>::first);
    for (const auto& [distance, actor] : byDistance) {
        actor->BringToFront();
    }
}

HRESULT CAdvTheaterPlayer::AddActor(std::uint32_t id, const CAdvTheaterEso::Param& param) {
    if (m_actors.contains(id)) {
        return LogFail(E_OBJECT_EXISTS);
    }
    auto actor = std::make_unique<CAdvTheaterEso>(id, m_scene);
    TRY(actor->Load(param));
    m_actors.emplace(id, std::move(actor));
    return S_OK;
}

CAdvTheaterEso* CAdvTheaterPlayer::FindActor(std::uint32_t id) const {
    const auto found = m_actors.find(id);
    return found == m_actors.end() ? nullptr : found->second.get();
}

HRESULT CAdvTheaterPlayer::LoadStage(std::u16string_view name) {
    constexpr std::u16string_view Archive = u"btf.arc";
    ReleaseStage();
    const D3DTEXTUREFILTERTYPE filter = TheGraphics.GetMinFilter();
    m_stage.SetTextureFilter({.mag = std::min(filter, D3DTEXF_LINEAR), .min = filter});
    const std::u16string file = std::u16string(name) + u".vgs";
    TRY(LogHr(m_stage.Load(Archive, file, false)));
    if (!m_stage.GetCamera(-1)) {
        m_stage.Release();
        return LogPrintHr(E_NOT_FOUND, Here(), LogType::Error, u"%s has no camera in use", file);
    }
    m_stage.SetBloomTarget(&TheBloomTextures[0], &TheBloomTextures[1]);
    m_stageState = Stage::Loading;
    return S_OK;
}

void CAdvTheaterPlayer::ReleaseStage() {
    m_stage.Release();
    m_stageState = Stage::None;
    m_isStageVisible = false;
}

HRESULT CAdvTheaterPlayer::CheckStageReady() {
    if (m_stageState != Stage::Loading) {
        return S_OK;
    }
    HRESULT failure = S_OK;
    if (!m_stage.IsTextureLoadFinished(failure)) {
        return Failed(failure) ? LogHr(failure) : S_FALSE;
    }
    TRY(m_stage.CreateTextures());
    m_stage.UpdateMeshes();
    m_stage.SetRepeat(2, 1, 1);
    m_stageState = Stage::Ready;
    return S_OK;
}
