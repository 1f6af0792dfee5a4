#include "VGSTextureList.h"

#include "VGSPictureFile.h"
#include "app/Log.h"

void CVGSTextureList::CreateFromNames(std::span<const std::u16string> names) {
    ReleaseAll();
    for (const std::u16string& name : names) {
        m_textures.Add(name, std::make_shared<CVGSSVTexture>());
    }
}

HRESULT CVGSTextureList::LoadAll(std::u16string_view archive, std::u16string_view container) {
    if (m_textures.Count() == 0) {
        return S_OK;
    }
    CVGSPictureFile file;
    if (const HRESULT hr = file.Open(archive, container); Failed(hr)) {
        return LogPrintHr(hr, Here(), LogType::Error, u"%s - LoadTexture Error. (%s - %s)", u"", archive, container);
    }
    for (const auto& [name, texture] : m_textures) {
        TRY(texture->Load(file, name));
    }
    return S_OK;
}

HRESULT CVGSTextureList::LoadAllAsync(std::u16string_view archive, std::u16string_view container) {
    if (m_textures.Count() == 0) {
        return S_OK;
    }
    CVGSPictureFile file;
    TRY(file.Open(archive, container));
    const JobPause pause;  // they start together
    for (const auto& [name, texture] : m_textures) {
        TRY(texture->LoadAsync(file, name));
    }
    return S_OK;
}

bool CVGSTextureList::IsLoadFinished(HRESULT& failure) {
    failure = S_OK;
    bool isFinished = true;
    for (const auto& [name, texture] : m_textures) {
        if (texture->IsMissing()) {
            continue;
        }
        isFinished &= texture->CheckLoad(failure);
        if (Failed(failure)) {
            return false;
        }
    }
    return isFinished;
}

HRESULT CVGSTextureList::UpdateAll() {
    for (const auto& [name, texture] : m_textures) {
        TRY(texture->UpdateTexture());
    }
    return S_OK;
}

HRESULT CVGSTextureList::SurrenderAll() {
    for (const auto& [name, texture] : m_textures) {
        TRY(texture->SurrenderTexture());
    }
    return S_OK;
}

HRESULT CVGSTextureList::RequestSurrenderAll() {
    for (const auto& [name, texture] : m_textures) {
        TRY(texture->RequestSurrenderTexture());
    }
    return S_OK;
}

void CVGSTextureList::ReleaseAll() {
    for (const auto& [name, texture] : m_textures) {
        texture->Release();
    }
    m_textures.Clear();
}
