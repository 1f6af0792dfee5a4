#include "theater/AdvTheaterEso.h"

#include "DataFile.h"
#include "app/Log.h"
#include "direct3d/Direct3DX.h"
#include "pictures/WagUtility.h"

namespace {

constexpr std::u16string_view PictureArchive = u"atsg.arc", AnimationFolder = u"atcp";
constexpr std::int32_t ActorObject = 1;
constexpr D3DVECTOR Floor{0, -128, 0};

}  // namespace

HRESULT CAdvTheaterEso::Load(const Param& param) {
    m_player.Initialize();
    CEsoOnePlay::SetArchive(PictureArchive, AnimationFolder);
    if (Failed(m_player.Load(param.file, param.layer))) {
        return LogFail(NameDataFile(E_FILE_CORRUPT, AnimationFolder, param.file));
    }
    m_player.Update(0, false);
    if (!param.image.empty()) {
        TRY(ShowImage(param.image));
    }
    SetVisible(false);
    m_loops = param.loops;
    m_player.SetLoop(param.loops);
    return S_OK;
}

HRESULT CAdvTheaterEso::ShowImage(const std::u16string& image) {
    m_player.ReplaceObjectTexture(image, ActorObject);
    CPartialFile file;
    POINT origin;
    TRY(LogHr(OpenDataFile(file, PictureArchive, image)));
    TRY(NameDataFile(WagReadOrigin(origin, file), PictureArchive, image));
    m_player.SetObjectRect(static_cast<float>(origin.x), static_cast<float>(-origin.y) / 2, 0, ActorObject);
    m_player.SetSubObjectPosition({0, -124, 128});
    return S_OK;
}

void CAdvTheaterEso::Update(std::uint32_t milliseconds) {
    m_isSpeaking = false;
    if (m_isPlaying) {
        m_hasPlayed = true;
        m_hasEnded = m_player.Update(static_cast<std::int32_t>(milliseconds), false);
        m_isSpeaking = m_player.HasMarkerObject3();
    }
    if (m_isSpeaking) {
        LogPrint(Here(), LogType::Information, u"台詞 : Eso=%u", m_id);
    }
    if (m_motion) {
        m_motion->Update(milliseconds);
    }
    if (IsMotionDone()) {
        m_motion.reset();
    }
}

void CAdvTheaterEso::Play() {
    m_isPlaying = true;
    Update(0);
}

void CAdvTheaterEso::ForceEnd() {
    m_isPlaying = false;
    m_hasEnded = true;
    m_player.SetLayerVisible(false);
}

void CAdvTheaterEso::SetPosition(const D3DVECTOR& position) {
    m_player.SetPosition(position + Floor);
}

D3DVECTOR CAdvTheaterEso::GetPosition() const {
    return Root().matrix.GetPosition() - Floor;
}

D3DVECTOR CAdvTheaterEso::Turn(const D3DVECTOR& way) const {
    const D3DVECTOR radians = GetRotation() * D3DXToRadian(1);
    return D3DXVec3TransformNormal(way, D3DXMatrixRotationYawPitchRoll(radians.y, radians.x, radians.z));
}

void CAdvTheaterEso::SetOpacity(float opacity) {
    Root().SetAlpha(opacity / 255);
    if (CTest3DObject* const shadows = m_player.GetSubObject()) {
        shadows->SetAlpha(opacity / 255);
    }
}

void CAdvTheaterEso::FinishMotion() {
    if (m_motion) {
        m_motion->Finish();
        m_motion.reset();
    }
}

SAdvTheaterView CAdvTheaterEso::GetCameraState() {
    SAdvTheaterView view;
    if (!m_hasPlayed && m_player.GetFileCamera(GetCameraIndex(), view.eye, view.at, view.zoom)) {
        return view;
    }
    const CEsoCamera& camera = m_player.GetCamera();
    return {camera.GetEye(), camera.GetAt(), camera.GetZoom()};
}

void CAdvTheaterEso::SetCameraState(const SAdvTheaterView& view) {
    m_player.SetCameraEye(view.eye);
    m_player.SetCameraAt(view.at);
    m_player.GetCamera().SetZoom(view.zoom);
}
