// The glyphs of a screen's text fields share a few textures, and each field draws its characters in one batch.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "directgraphics/SpriteVertex.h"
#include "directgraphics/Texture.h"
#include "textcontrol/TextCharaImage.h"
#include "textcontrol/TextFieldCharEffect.h"

class CGraphics;
class CTextField;

/// Where a character's pictures lie.
struct STextAtlasPlace {
    STextCharaDrawInfo info;
    std::uint32_t texture = 0;
    POINT position;
};

/// One texture, filled row by row.
class CTextFieldCharTexture {
public:
    HRESULT Create(CGraphics& graphics, std::uint32_t edge);
    void Reset();
    bool Fits(std::int32_t width, std::int32_t height) const { return FindPlace(width, height).has_value(); }
    /// Only what fits.
    HRESULT Place(const STextCharaDrawInfo& info, POINT& position);
    CVTexture& GetTexture() const { return *m_texture; }

private:
    std::optional<POINT> FindPlace(std::int32_t width, std::int32_t height) const;
    HRESULT Write(const CAlphaSurface& glyph, POINT position);

    std::unique_ptr<CSTexture> m_image = std::make_unique<CSTexture>();
    std::unique_ptr<CVTexture> m_texture;
    POINT m_cursor;
    std::int32_t m_rowBottom = 0;
};

/// The textures of a screen. When the glyphs of one of its fields change, all are packed anew.
class CTextFieldCharTextureBuffer {
public:
    CTextFieldCharTextureBuffer() = default;
    ~CTextFieldCharTextureBuffer() { Release(); }
    CTextFieldCharTextureBuffer(const CTextFieldCharTextureBuffer&) = delete;
    CTextFieldCharTextureBuffer& operator=(const CTextFieldCharTextureBuffer&) = delete;

    /// Most screens use one texture of 128, 256 or 512 pixels: buffer.Init(TheGraphics, {{256}}).
    HRESULT Init(CGraphics& graphics, std::span<const std::uint32_t> edges);
    /// Lets go of all fields.
    void Release();

    /// S_FALSE when it is attached already; E_FAIL when another buffer has it.
    HRESULT Attach(CTextField& field);
    /// E_INVALIDARG when another buffer has it.
    HRESULT Detach(CTextField& field);
    void SetDirty() { m_dirty = true; }
    /// S_FALSE when nothing has changed. E_NO_MORE_ITEMS: the glyphs of all fields don't fit.
    HRESULT Rebuild();

    /// Null, and a log line, when there is none.
    const CVTexture* GetTexture(std::uint32_t index) const;
    HRESULT PlaceGlyph(STextAtlasPlace& place);

    // A screen may give the video memory up while it isn't shown. E_NOT_INITIALISED without textures.
    HRESULT RestoreTextures();
    HRESULT RequestReleaseTextures();
    HRESULT ReleaseTextures();

private:
    HRESULT PrepareFields();
    HRESULT ForEachTexture(HRESULT (CVTexture::*operation)());

    std::vector<CTextField*> m_fields;
    std::vector<CTextFieldCharTexture> m_textures;
    std::size_t m_current = 0;
    bool m_dirty = false;
    bool m_rebuilding = false;
};

/// The quads of one field, sent texture by texture.
class CTextFieldCharRender {
public:
    /// E_INVALIDARG for no runs and for 0 or more than 2,047 characters. A run is a row of quads of one texture.
    HRESULT Create(std::uint32_t characters, std::uint32_t runs);
    void Release();

    void Begin();
    /// E_FAIL when the batch is full.
    HRESULT AddChar(POINT position, const SGsTransform& transform, const STextCharStyle& style,
                    const STextAtlasPlace& place, const CVTexture* texture, std::uint32_t alpha);
    HRESULT Flush(CGraphics& graphics, const std::optional<RECT>& clip = {}) const;

private:
    struct SRun {
        std::size_t first, end;
        const CVTexture* texture;
    };
    SRun* FindRun(const CVTexture& texture);
    void AddLayer(POINT position, const SGsTransform& transform, const STextCharaLayer& layer,
                  const STextAtlasPlace& place, float edge, D3DCOLOR color);

    std::uint32_t m_capacity = 0;
    std::uint32_t m_runCapacity = 0;
    std::uint32_t m_count = 0;
    std::vector<SGsSpriteVertex> m_vertices;
    std::vector<SRun> m_runs;
};
