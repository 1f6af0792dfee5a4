#include "TestTexture.h"

#include "DataFile.h"
#include "app/Log.h"
#include "dialogs/MessageBox.h"
#include "directgraphics/Graphics.h"
#include "pictures/PngUtility.h"

namespace {

constexpr char16_t LooseFolder[] = u"dgsg";
constexpr char16_t Substitute[] = u"!.png";

HRESULT OpenPicture(CPartialFile& file, std::u16string_view archive, std::u16string_view name) {
    if (Succeeded(OpenDataFile(file, archive, name)) || Succeeded(OpenLooseDataFile(file, LooseFolder, name))) {
        return S_OK;
    }
    return OpenLooseDataFile(file, LooseFolder, Substitute);
}

}  // namespace

CEsoTextures TheEsoTextures;

CTestTexture::CTestTexture(std::u16string_view archive, std::u16string_view name, std::int32_t owner)
    : m_archive(archive), m_name(name), m_owner(owner) {}

HRESULT CTestTexture::Load(const CancelPoll& cancelled) {
    const std::lock_guard lock(m_loading);
    if (!m_loaded) {
        m_result = LoadFile(cancelled);
        m_loaded = m_result != E_CANCELLED;
    }
    return m_result;
}

HRESULT CTestTexture::LoadFile(const CancelPoll& cancelled) {
    CArchiveReader file;
    if (const HRESULT hr = OpenPicture(file, m_archive, m_name); Failed(hr)) {
        DebugMsgBox(Here(), MB_ICONSTOP, u"テクスチャの讀取に失敗しました（讀取前）。\n FileName = %s \n", m_name);
        return hr;
    }
    const HRESULT hr = PngLoadToTexture(m_image, &m_size, file.GetHandle(), DefaultTextureFormat, true, cancelled);
    if (Failed(hr)) {
        m_size = {};
    }
    if (Failed(hr) && hr != E_CANCELLED) {
        DebugMsgBox(Here(), MB_ICONSTOP, u"テクスチャの讀取に失敗しました。\n FileName = %s \n", m_name);
    }
    return hr;
}

const std::shared_ptr<IDirect3DTexture9>& CTestTexture::GetTexture() {
    static const std::shared_ptr<IDirect3DTexture9> None;
    if (!m_video && m_loaded && m_image.IsCreated()) {
        LogHr(TheGraphics.CreateVTextureFromImage(m_video, m_image));
    }
    return m_video ? m_video->GetTexture() : None;
}

std::shared_ptr<CTestTexture> CEsoTextures::Get(std::u16string_view archive, std::u16string_view name,
                                                std::int32_t owner) {
    for (const std::shared_ptr<CTestTexture>& texture : m_textures) {
        if (texture->Is(archive, name)) {
            return texture;
        }
    }
    if (m_textures.size() < Limit) {
        return m_textures.emplace_back(std::make_shared<CTestTexture>(archive, name, owner));
    }
    if (!std::exchange(m_fullWasLogged, true)) {
        DebugMsgBox(Here(), MB_ICONSTOP, u"テクスチャー確保できません。最大を超えました。");
    }
    return nullptr;
}

void CEsoTextures::ReleaseTexturesOf(std::int32_t owner) {
    std::erase_if(m_textures, [owner](const auto& texture) { return texture->GetOwner() == owner; });
    m_fullWasLogged = false;
}

void CEsoTextures::ReleaseAll() {
    m_textures.clear();
    m_fullWasLogged = false;
}

void CEsoTextures::Surrender() {
    for (const std::shared_ptr<CTestTexture>& texture : m_textures) {
        texture->Surrender();
    }
}
