#pragma once

#include <array>
#include <memory>
#include <vector>

#include "VGSColor.h"
#include "VGSIO.h"
#include "VGSKeyTrack.h"
#include "VGSTexture.h"
#include "direct3d/Direct3D.h"

struct SVGSFilters {
    D3DTEXTUREFILTERTYPE mag = D3DTEXF_POINT;
    D3DTEXTUREFILTERTYPE min = D3DTEXF_POINT;
};

/// How triangles look.
class CVGSMaterial final : public CVGSIO {
public:
    static constexpr std::uint32_t Kind = MakeTag("MATL");
    static constexpr std::size_t TextureCount = 2;

    enum Flag : std::uint32_t {
        Texture1 = 0x2,
        Texture2 = 0x4,  ///< Counts only beside the first.
        Smooth = 0x8,    ///< Else each triangle has one colour.
        Solid = 0x10,    ///< Else only the edges are drawn, without textures.
        HideClockwise = 0x20,
        HideCounterClockwise = 0x40,
        TwoSided = 0x80,  ///< Wins over both.
        WritesDepth = 0x100,
        Lit = 0x10000,
        Fogged = 0x20000,
        Filtered = 0x80000,  ///< As the object says; else texels stay squares.
    };
    /// How textures and colours are put together. Of each texture's five ways the first one that is set counts.
    enum Blend : std::uint32_t {
        Transparent = 0x2,
        Add = 0x4,
        Multiply = 0x8,
        AddColor = 0x10,  ///< The texture gives the shape alone.
        MultiplyColor = 0x20,
        Point1 = 0x40,  ///< The first texture isn't filtered.
        Blend2 = 0x200,
        Add2 = 0x400,
        Multiply2 = 0x800,
        AddColor2 = 0x1000,
        MultiplyColor2 = 0x2000,
        Point2 = 0x4000,
    };

    /// Sets everything that a draw needs. The suppressed flags count as off.
    void Apply(IDirect3DDevice9& device, std::uint32_t suppressed, const SVGSFilters& filters) const;

    std::uint32_t blend = 0;
    SVGSColor diffuse{192, 192, 192, 255};
    SVGSColor specular{255, 255, 255, 255};
    SVGSColor ambient{255, 255, 255, 255};
    SVGSColor emissive{64, 64, 64, 255};
    float power = 20;
    std::uint16_t alphaReference = 16;
    std::array<std::u16string, TextureCount> textureNames;
    std::array<std::shared_ptr<const CVGSTexture>, TextureCount> textures;  ///< Null: drawn without.
    std::array<std::vector<SVGSKey>, TextureCount> keys;                    ///< They move the textures' coordinates.

private:
    void ExchangeOwn(IVGSFields& fields) override;
    void ApplyColors(IDirect3DDevice9& device, std::uint32_t active) const;
    void ApplyFirstStage(IDirect3DDevice9& device, const std::shared_ptr<IDirect3DTexture9>& texture) const;
    void ApplySecondStage(IDirect3DDevice9& device, const std::shared_ptr<IDirect3DTexture9>& texture) const;
    std::shared_ptr<IDirect3DTexture9> FindTexture(std::size_t n, std::uint32_t needed, std::uint32_t active) const;
};
