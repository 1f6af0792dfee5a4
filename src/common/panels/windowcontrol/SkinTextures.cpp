#include "windowcontrol/SkinTextures.h"

#include "app/Log.h"
#include "directgraphics/Graphics.h"
#include "pictures/STextureArray.h"

namespace AdvWindow {

HRESULT CSkinVTextureList::Create(std::span<const std::uint32_t> edges) {
    Release();
    if (edges.empty()) {
        return LogFail(E_INVALIDARG);
    }
    for (const std::uint32_t edge : edges) {
        std::unique_ptr<CVTexture> texture;
        const HRESULT hr = TheGraphics.CreateVTexture(texture, edge, 1, DefaultTextureFormat, false, u"skin");
        if (Failed(hr)) {
            Release();
            return LogHr(hr);
        }
        m_textures.push_back(std::move(texture));
    }
    return S_OK;
}

HRESULT CSkinVTextureList::SetSources(const CSTextureArray& images) {
    if (images.GetCount() > m_textures.size()) {
        return LogFail(E_INVALIDARG);
    }
    DetachSources();
    for (std::uint32_t i = 0; i < images.GetCount(); ++i) {
        HRESULT hr = m_textures[i]->SetSource(images.GetTexture(i));
        hr = Failed(hr) ? hr : m_textures[i]->Update(true);
        if (Failed(hr)) {
            DetachSources();
            return LogHr(hr);
        }
    }
    return S_OK;
}

HRESULT CSkinVTextureList::GetTexture(std::int32_t index, std::shared_ptr<const CVTexture>& texture) const {
    if (m_textures.empty()) {
        return LogFail(E_NOT_INITIALISED);
    }
    if (index < 0 || static_cast<std::size_t>(index) >= m_textures.size()) {
        return LogFail(E_NO_MORE_ITEMS);
    }
    texture = m_textures[static_cast<std::size_t>(index)];
    return S_OK;
}

HRESULT CSkinVTextureList::RequestTemporaryReleaseAll() {
    for (const std::shared_ptr<CVTexture>& texture : m_textures) {
        TRY(LogHr(texture->RequestTemporaryRelease()));
    }
    return S_OK;
}

HRESULT CSkinVTextureList::RestoreTemporaryReleaseAll() {
    for (const std::shared_ptr<CVTexture>& texture : m_textures) {
        TRY(LogHr(texture->RestoreTemporaryRelease()));
    }
    return S_OK;
}

void CSkinVTextureList::DetachSources() {
    for (const std::shared_ptr<CVTexture>& texture : m_textures) {
        texture->DetachSource();
    }
}

}  // namespace AdvWindow
