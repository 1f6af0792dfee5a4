#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "directgraphics/BlendFunc.h"
#include "directgraphics/Texture.h"

/// A picture that a screen draws parts of. Main thread only.
class CScreenPicture {
public:
    /// On failure there is no picture, and Draw draws nothing.
    HRESULT Load(std::u16string_view archive, std::u16string_view entry);               ///< A PNG file.
    HRESULT LoadFromContainer(std::u16string_view archive, std::u16string_view entry);  ///< Its first picture.
    void Release();

    /// Null without a picture.
    CVTexture* GetTexture() const { return m_texture.get(); }
    /// The picture's own size; its texture can be larger.
    SIZE GetSize() const { return m_size; }

    /// A part of the picture in its own size; inside a scene.
    void Draw(POINT at, const RECT& source, std::uint16_t alpha = 255, std::uint32_t blend = GsBlendNormal) const;

private:
    template <typename Loader>
    HRESULT LoadWith(std::u16string_view archive, std::u16string_view entry, Loader load);

    SIZE m_size{};
    CSTexture m_image;
    std::unique_ptr<CVTexture> m_texture;
};
