#include "pictures/ScreenPicture.h"

#include "DataFile.h"
#include "app/Log.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"
#include "pictures/PngUtility.h"
#include "pictures/WagUtility.h"

template <typename Loader>
HRESULT CScreenPicture::LoadWith(std::u16string_view archive, std::u16string_view entry, Loader load) {
    Release();
    CPartialFile file;
    HRESULT hr = OpenDataFile(file, archive, entry);
    if (Succeeded(hr)) {
        hr = load(file.GetHandle());
    }
    if (Succeeded(hr)) {
        hr = TheGraphics.CreateVTextureFromImage(m_texture, m_image, 1, false, entry);
    }
    if (Failed(hr)) {
        Release();
        return LogHr(NameDataFile(hr, archive, entry));
    }
    return S_OK;
}

HRESULT CScreenPicture::Load(std::u16string_view archive, std::u16string_view entry) {
    return LoadWith(archive, entry, [this](File& file) {
        return PngLoadToTexture(m_image, &m_size, file, DefaultTextureFormat, true);
    });
}

HRESULT CScreenPicture::LoadFromContainer(std::u16string_view archive, std::u16string_view entry) {
    return LoadWith(archive, entry, [&](File& file) {
        WagFrame frame;
        frame.fileName = entry;
        return WagLoadFrameToTexture(m_image, &m_size, file, frame);
    });
}

void CScreenPicture::Release() {
    m_texture.reset();
    m_image.Release();
}

void CScreenPicture::Draw(POINT at, const RECT& source, std::uint16_t alpha, std::uint32_t blend) const {
    if (m_texture) {
        MayFail(TheGraphics.SetConfiguredSampling(0));
        MayFail(GsDrawTexture(TheGraphics, std::nullopt, at.x, at.y, m_texture.get(), source, {}, White, alpha, blend));
    }
}
