#include "EsoOnePlay.h"

#include <set>

#include "DataFile.h"
#include "app/Log.h"
#include "dialogs/MessageBox.h"
#include "text/Text.h"

namespace {

std::int32_t livePlayers = 0;

struct DataPlaces {
    std::u16string archive = u"dgsg.arc";
    std::u16string folder = u"dgcp";
};
DataPlaces places;

/// Damaged files that the log has named already: each load reads its file again.
std::set<std::u16string, std::less<>> damagedFiles;

/// Loose in the folder, in the folder's archive, or with its pictures.
HRESULT OpenEsoFile(CPartialFile& file, std::u16string_view name) {
    if (Succeeded(OpenLooseDataFile(file, places.folder, name))) {
        return S_OK;
    }
    const std::u16string folderArchive = places.folder + u".arc";
    const bool isWithPictures = Failed(DataFileExists(folderArchive, name));
    return OpenDataFile(file, isWithPictures ? places.archive : folderArchive, name);
}

}  // namespace

CEsoOnePlay::CEsoOnePlay(CEsoScene& scene) : CTestESOPlay(scene) {
    ++livePlayers;
}

CEsoOnePlay::~CEsoOnePlay() {
    Release();
    --livePlayers;
}

void CEsoOnePlay::Initialize() {
    Reset();
    SetPosition({});
    SetScale({1, 1, 1});
}

void CEsoOnePlay::SetArchive(std::u16string_view archive, std::u16string_view folder) {
    places.archive = archive;
    places.folder = folder.substr(0, folder.find_last_not_of(u"\\/") + 1);
}

void CEsoOnePlay::StaticRelease() {
    if (livePlayers > 0 || EsoCountObjects() > 0) {
        return;
    }
    TheEsoTextures.ReleaseAll();
    TheEsoSounds.ReleaseAll();
    TheEsoScene.camera.Reset();
    places = {};
    damagedFiles.clear();
}

HRESULT CEsoOnePlay::Load(std::u16string_view file, std::u16string_view layer, const SEsoNameChange* change) {
    Reset();
    ForgetTextureLoad();
    m_isStarted = false;
    if (change) {
        m_change = *change;
    }
    // The names in "ESO" files have come through this code page, too. Otherwise some would never be found.
    const std::u16string layerName = MbToWide(WideToMb(layer, CodePage::Japanese), CodePage::Japanese);
    const EsoFileCode code = FileRead(file, layerName);
    if (code != EsoFileCode::Ok || !m_root) {
        DebugMsgBox(Here(), MB_ICONSTOP, u"ＥＳＯファイルが存在しません。\n FileName = %s Comp = %s \n", file,
                    layerName);
        return E_FAIL;
    }
    m_state.archive = places.archive;
    m_root->SetParent(m_state.scene.root, true);
    m_isStarted = true;
    return S_OK;
}

EsoFileCode CEsoOnePlay::FileRead(std::u16string_view file, std::u16string_view layer) {
    CArchiveReader reader;
    std::vector<std::byte> content;
    if (Failed(OpenEsoFile(reader, file)) || Failed(LogHr(reader.ReadAll(content)))) {
        return EsoFileCode::ReadFailed;
    }
    const EsoFileCode code = EsoFileRead(content, layer, m_change, Set().file);
    if (const std::u16string& fault = Set().file.fault; !fault.empty() && damagedFiles.emplace(file).second) {
        LogPrint(Here(), LogType::Error, u"The animation \"%s\" is damaged : %s", file, fault);
    }
    return code;
}

void CEsoOnePlay::Restart(bool insertFirst) {
    Reset();
    if (!m_root) {
        return;
    }
    m_root->SetBaseObject(m_state.scene.root);
    RelinkRoot(insertFirst);
    m_root->matrix.SetPosition(m_position);
}

bool CEsoOnePlay::Update(std::int32_t milliseconds, bool mute) {
    StepFrames(milliseconds, mute);
    m_state.scene.camera.UpdateShake();
    m_state.scene.camera.UpdateTransition();
    return Set().hasEnded;
}

void CEsoOnePlay::Draw() {
    m_state.scene.Draw();
}

void CEsoOnePlay::StopAndEnd() {
    Reset();
    Set().hasEnded = true;
}

void CEsoOnePlay::Release() {
    ForgetTextureLoad();
    StopOwnSounds();
    Clear();
    Set().file = {};
    m_isStarted = false;
}

void CEsoOnePlay::SetPosition(const D3DVECTOR& position) {
    m_position = position;
    if (m_root) {
        m_root->matrix.SetPosition(position);
    }
}

void CEsoOnePlay::SetScale(const D3DVECTOR& scale) {
    m_scale = scale;
    if (m_root) {
        m_root->matrix.SetScale(scale);
    }
}

void CEsoOnePlay::SetVisible(bool visible) {
    if (m_root) {
        m_root->isTreeHidden = !visible;
    }
}

void CEsoOnePlay::RelinkRoot(bool insertFirst) {
    if (m_root) {
        m_root->drawLink.Unlink();
        m_root->SetDrawParent(m_state.scene.root, insertFirst);
    }
}

CTest3DObject* CEsoOnePlay::GetObject(std::int32_t id) const {
    return Set().slots && id >= 0 && id < EsoObjectIds ? (*Set().slots)[static_cast<std::size_t>(id)].object.get()
                                                       : nullptr;
}

void CEsoOnePlay::ReplaceObjectTexture(std::u16string_view name, std::int32_t id) {
    CTest3DObject* const object = GetObject(id);
    const std::shared_ptr<CTestTexture> texture =
        object ? TheEsoTextures.Get(m_state.archive, name, CTestTexture::Shared) : nullptr;
    if (!texture || Failed(texture->Load())) {
        return;
    }
    object->ShowTexture(texture);
    const SIZE size = texture->GetSize();
    CEsoQuad quad;
    quad.SetRect(RECT{0, 0, size.cx, size.cy}, static_cast<float>(texture->GetEdge()));
    object->SetQuads(quad);
}

void CEsoOnePlay::SetObjectRect(float offset, float pivotY, float pivotZ, std::int32_t id) {
    CTest3DObject* const object = GetObject(id);
    if (!object || !object->GetTexture() || object->GetTexture()->GetEdge() == 0) {
        return;
    }
    m_state.keepsPivots = true;
    object->matrix.SetPivot({0, pivotY, pivotZ});
    const SIZE size = object->GetTexture()->GetSize();
    const auto width = static_cast<float>(size.cx), height = static_cast<float>(size.cy);
    CEsoQuad quad;
    quad.SetRectUV({-offset, height / 2, width - offset, -height / 2}, {0, 0, width, height},
                   static_cast<float>(object->GetTexture()->GetEdge()));
    object->SetQuads(quad);
}

std::int32_t CEsoOnePlay::GetObjectTextureSize(std::int32_t id) const {
    const CTest3DObject* const object = GetObject(id);
    return object && object->GetTexture() ? static_cast<std::int32_t>(object->GetTexture()->GetEdge()) : 0;
}

void CEsoOnePlay::SetSubObjectPosition(const D3DVECTOR& position) {
    if (Set().shadows) {
        Set().shadows->matrix.SetPosition(position);
    }
}

void CEsoOnePlay::HideSubObject() {
    if (Set().shadows) {
        Set().shadows->isTreeHidden = true;
    }
}

void CEsoOnePlay::SetCameraEye(const D3DVECTOR& eye) {
    GetCamera().SetDirectControl(true);
    GetCamera().SetEye(eye);
}

void CEsoOnePlay::SetCameraAt(const D3DVECTOR& at) {
    GetCamera().SetDirectControl(true);
    GetCamera().SetAt(at);
}

bool CEsoOnePlay::GetFileCamera(std::int32_t number, D3DVECTOR& eye, D3DVECTOR& at, float& zoom) const {
    std::array<SEsoStartCamera, EsoCameraLimit> cameras;
    if (m_isStarted) {
        EsoReadCameraList(Set().file.PlayedLayer(), cameras);
    }
    if (number < 0 || number >= EsoCameraLimit || !cameras[static_cast<std::size_t>(number)].exists) {
        LogFail(E_INVALIDARG);
        return false;
    }
    CEsoCamera& camera = cameras[static_cast<std::size_t>(number)].view;
    camera.Update();
    eye = camera.GetComputedEye();
    at = camera.GetComputedAt();
    zoom = camera.GetZoom();
    return true;
}

void EsoStaticRelease() {
    LogPrint(Here(), LogType::Information, u"EsoStaticRelease 開放 : \tCEsoOnePlay::StaticRelease()");
    CEsoOnePlay::StaticRelease();
}
