// Constants and records of the drawing device, by their usual names. Formats, pools, filters, multisample types and
// device types keep their usual numbers: they are logged, shown and stored in the settings.
#pragma once

#include <cstdint>
#include <string>

#include "base/Color.h"
#include "base/Geometry.h"
#include "base/Result.h"

inline constexpr HRESULT D3D_OK = S_OK;
inline constexpr HRESULT D3DERR_OUTOFVIDEOMEMORY = MakeResult(0x8876017C);
inline constexpr HRESULT D3DERR_DEVICELOST = MakeResult(0x88760868);
inline constexpr HRESULT D3DERR_DEVICENOTRESET = MakeResult(0x88760869);
inline constexpr HRESULT D3DERR_NOTAVAILABLE = MakeResult(0x8876086A);
inline constexpr HRESULT D3DERR_INVALIDCALL = MakeResult(0x8876086C);

enum D3DFORMAT : std::uint32_t {
    D3DFMT_UNKNOWN = 0,
    D3DFMT_R8G8B8 = 20,
    D3DFMT_A8R8G8B8 = 21,
    D3DFMT_X8R8G8B8 = 22,
    D3DFMT_R5G6B5 = 23,
    D3DFMT_X1R5G5B5 = 24,
    D3DFMT_A1R5G5B5 = 25,
    D3DFMT_A4R4G4B4 = 26,
    D3DFMT_X4R4G4B4 = 30,
    D3DFMT_D16 = 80,
};

enum D3DPOOL : std::uint32_t { D3DPOOL_DEFAULT = 0, D3DPOOL_MANAGED = 1, D3DPOOL_SYSTEMMEM = 2, D3DPOOL_SCRATCH = 3 };
enum D3DDEVTYPE : std::uint32_t { D3DDEVTYPE_HAL = 1, D3DDEVTYPE_REF = 2 };
/// 0 is none, 2 to 16 the number of samples.
enum D3DMULTISAMPLE_TYPE : std::uint32_t { D3DMULTISAMPLE_NONE = 0 };
enum D3DTEXTUREFILTERTYPE : std::uint32_t {
    D3DTEXF_NONE = 0,
    D3DTEXF_POINT = 1,
    D3DTEXF_LINEAR = 2,
    D3DTEXF_ANISOTROPIC = 3,
};
enum D3DRESOURCETYPE : std::uint32_t { D3DRTYPE_SURFACE, D3DRTYPE_TEXTURE };
enum D3DSWAPEFFECT : std::uint32_t { D3DSWAPEFFECT_DISCARD = 1 };
enum D3DBACKBUFFER_TYPE : std::uint32_t { D3DBACKBUFFER_TYPE_MONO = 0 };
enum D3DSTATEBLOCKTYPE : std::uint32_t { D3DSBT_ALL = 1 };

enum D3DPRIMITIVETYPE : std::uint32_t {
    D3DPT_POINTLIST = 1,
    D3DPT_LINELIST,
    D3DPT_LINESTRIP,
    D3DPT_TRIANGLELIST,
    D3DPT_TRIANGLESTRIP,
    D3DPT_TRIANGLEFAN,
};

/// Usage flags of resources.
inline constexpr std::uint32_t D3DUSAGE_RENDERTARGET = 0x1;
inline constexpr std::uint32_t D3DUSAGE_DEPTHSTENCIL = 0x2;
inline constexpr std::uint32_t D3DUSAGE_AUTOGENMIPMAP = 0x400;

inline constexpr std::uint32_t D3DLOCK_READONLY = 0x10;
inline constexpr std::uint32_t D3DLOCK_NO_DIRTY_UPDATE = 0x8000;

inline constexpr std::uint32_t D3DCLEAR_TARGET = 1;
inline constexpr std::uint32_t D3DCLEAR_ZBUFFER = 2;
inline constexpr std::uint32_t D3DCLEAR_STENCIL = 4;

inline constexpr std::uint32_t D3DCREATE_MULTITHREADED = 0x4;
inline constexpr std::uint32_t D3DCREATE_SOFTWARE_VERTEXPROCESSING = 0x20;
inline constexpr std::uint32_t D3DCREATE_HARDWARE_VERTEXPROCESSING = 0x40;
inline constexpr std::uint32_t D3DCREATE_MIXED_VERTEXPROCESSING = 0x80;

inline constexpr std::uint32_t D3DPRESENTFLAG_LOCKABLE_BACKBUFFER = 1;
inline constexpr std::uint32_t D3DPRESENT_INTERVAL_ONE = 1;
inline constexpr std::uint32_t D3DPRESENT_INTERVAL_IMMEDIATE = 0x80000000;

/// Vertex formats are sums of these; with XYZRHW a vertex is a screen pixel already.
inline constexpr std::uint32_t D3DFVF_XYZ = 0x002;
inline constexpr std::uint32_t D3DFVF_XYZRHW = 0x004;
inline constexpr std::uint32_t D3DFVF_NORMAL = 0x010;
inline constexpr std::uint32_t D3DFVF_DIFFUSE = 0x040;
inline constexpr std::uint32_t D3DFVF_SPECULAR = 0x080;
inline constexpr std::uint32_t D3DFVF_TEX0 = 0x000;
inline constexpr std::uint32_t D3DFVF_TEX1 = 0x100;
inline constexpr std::uint32_t D3DFVF_TEX2 = 0x200;
inline constexpr std::uint32_t D3DFVF_TEXCOUNT_MASK = 0xF00;

enum D3DRENDERSTATETYPE : std::uint32_t {
    D3DRS_ZENABLE,
    D3DRS_ZWRITEENABLE,
    D3DRS_ZFUNC,
    D3DRS_ALPHATESTENABLE,
    D3DRS_ALPHAREF,
    D3DRS_ALPHAFUNC,
    D3DRS_ALPHABLENDENABLE,
    D3DRS_SRCBLEND,
    D3DRS_DESTBLEND,
    D3DRS_BLENDOP,
    D3DRS_CULLMODE,
    D3DRS_SHADEMODE,
    D3DRS_FILLMODE,
    D3DRS_CLIPPING,
    D3DRS_CLIPPLANEENABLE,  ///< One bit for each plane.
    D3DRS_LIGHTING,
    D3DRS_AMBIENT,
    D3DRS_SPECULARENABLE,
    D3DRS_COLORVERTEX,
    D3DRS_DIFFUSEMATERIALSOURCE,
    D3DRS_AMBIENTMATERIALSOURCE,
    D3DRS_SPECULARMATERIALSOURCE,
    D3DRS_EMISSIVEMATERIALSOURCE,
    D3DRS_NORMALIZENORMALS,
    D3DRS_FOGENABLE,
    D3DRS_FOGCOLOR,
    D3DRS_FOGTABLEMODE,
    D3DRS_FOGVERTEXMODE,
    D3DRS_FOGSTART,    ///< The bits of a float.
    D3DRS_FOGEND,      ///< The bits of a float.
    D3DRS_FOGDENSITY,  ///< The bits of a float.
    D3DRS_TEXTUREFACTOR,
    D3DRS_COLORWRITEENABLE,
    D3DRS_MULTISAMPLEANTIALIAS,
    D3DRS_WRAP0,
    D3DRS_LASTPIXEL,
    D3DRS_COUNT,
};

enum D3DCMPFUNC : std::uint32_t {
    D3DCMP_NEVER = 1,
    D3DCMP_LESS,
    D3DCMP_EQUAL,
    D3DCMP_LESSEQUAL,
    D3DCMP_GREATER,
    D3DCMP_NOTEQUAL,
    D3DCMP_GREATEREQUAL,
    D3DCMP_ALWAYS,
};
enum D3DBLEND : std::uint32_t {
    D3DBLEND_ZERO = 1,
    D3DBLEND_ONE,
    D3DBLEND_SRCCOLOR,
    D3DBLEND_INVSRCCOLOR,
    D3DBLEND_SRCALPHA,
    D3DBLEND_INVSRCALPHA,
    D3DBLEND_DESTALPHA,
    D3DBLEND_INVDESTALPHA,
    D3DBLEND_DESTCOLOR,
    D3DBLEND_INVDESTCOLOR,
};
enum D3DBLENDOP : std::uint32_t {
    D3DBLENDOP_ADD = 1,
    D3DBLENDOP_SUBTRACT,
    D3DBLENDOP_REVSUBTRACT,
    D3DBLENDOP_MIN,
    D3DBLENDOP_MAX,
};
enum D3DSHADEMODE : std::uint32_t { D3DSHADE_FLAT = 1, D3DSHADE_GOURAUD };
enum D3DFILLMODE : std::uint32_t { D3DFILL_POINT = 1, D3DFILL_WIREFRAME, D3DFILL_SOLID };
/// Where lighting takes a material colour from: the material, or the vertex's diffuse or specular colour.
enum D3DMATERIALCOLORSOURCE : std::uint32_t { D3DMCS_MATERIAL = 0, D3DMCS_COLOR1, D3DMCS_COLOR2 };
enum D3DCULL : std::uint32_t { D3DCULL_NONE = 1, D3DCULL_CW, D3DCULL_CCW };
enum D3DFOGMODE : std::uint32_t { D3DFOG_NONE = 0, D3DFOG_EXP, D3DFOG_EXP2, D3DFOG_LINEAR };

enum D3DTEXTURESTAGESTATETYPE : std::uint32_t {
    D3DTSS_COLOROP,
    D3DTSS_COLORARG1,
    D3DTSS_COLORARG2,
    D3DTSS_ALPHAOP,
    D3DTSS_ALPHAARG1,
    D3DTSS_ALPHAARG2,
    D3DTSS_TEXCOORDINDEX,
    D3DTSS_TEXTURETRANSFORMFLAGS,
    D3DTSS_COUNT,
};
enum D3DTEXTURETRANSFORMFLAGS : std::uint32_t { D3DTTFF_DISABLE = 0, D3DTTFF_COUNT2 = 2 };
enum D3DTEXTUREOP : std::uint32_t {
    D3DTOP_DISABLE = 1,
    D3DTOP_SELECTARG1,
    D3DTOP_SELECTARG2,
    D3DTOP_MODULATE,
    D3DTOP_MODULATE2X,
    D3DTOP_MODULATE4X,
    D3DTOP_ADD,
    D3DTOP_ADDSIGNED,
    D3DTOP_SUBTRACT,
    D3DTOP_BLENDDIFFUSEALPHA,
    D3DTOP_BLENDTEXTUREALPHA,
    D3DTOP_BLENDFACTORALPHA,
};
inline constexpr std::uint32_t D3DTA_DIFFUSE = 0;
inline constexpr std::uint32_t D3DTA_CURRENT = 1;
inline constexpr std::uint32_t D3DTA_TEXTURE = 2;
inline constexpr std::uint32_t D3DTA_TFACTOR = 3;

enum D3DSAMPLERSTATETYPE : std::uint32_t {
    D3DSAMP_ADDRESSU,
    D3DSAMP_ADDRESSV,
    D3DSAMP_BORDERCOLOR,
    D3DSAMP_MAGFILTER,
    D3DSAMP_MINFILTER,
    D3DSAMP_MIPFILTER,
    D3DSAMP_MIPMAPLODBIAS,  ///< The bits of a float.
    D3DSAMP_MAXANISOTROPY,
    D3DSAMP_COUNT,
};
enum D3DTEXTUREADDRESS : std::uint32_t {
    D3DTADDRESS_WRAP = 1,
    D3DTADDRESS_MIRROR,
    D3DTADDRESS_CLAMP,
    D3DTADDRESS_BORDER,
};

enum D3DTRANSFORMSTATETYPE : std::uint32_t {
    D3DTS_VIEW,
    D3DTS_PROJECTION,
    D3DTS_WORLD,
    D3DTS_TEXTURE0,
    D3DTS_TEXTURE1,
    D3DTS_TEXTURE2,
    D3DTS_TEXTURE3,
    D3DTS_COUNT,
};

struct D3DVECTOR {
    float x = 0, y = 0, z = 0;
    bool operator==(const D3DVECTOR&) const = default;
};

/// Row vectors: a point is multiplied from the left.
struct D3DMATRIX {
    float m[4][4] = {};
    bool operator==(const D3DMATRIX&) const = default;
};

struct D3DCOLORVALUE {
    float r = 0, g = 0, b = 0, a = 0;
    bool operator==(const D3DCOLORVALUE&) const = default;
};

struct D3DVIEWPORT9 {
    std::uint32_t X = 0, Y = 0, Width = 0, Height = 0;
    float MinZ = 0, MaxZ = 1;
    bool operator==(const D3DVIEWPORT9&) const = default;
};

struct D3DMATERIAL9 {
    D3DCOLORVALUE Diffuse{}, Ambient{}, Specular{}, Emissive{};
    float Power = 0;
    bool operator==(const D3DMATERIAL9&) const = default;
};

enum D3DLIGHTTYPE : std::uint32_t { D3DLIGHT_POINT = 1, D3DLIGHT_SPOT, D3DLIGHT_DIRECTIONAL };
struct D3DLIGHT9 {
    D3DLIGHTTYPE Type = D3DLIGHT_DIRECTIONAL;
    D3DCOLORVALUE Diffuse{}, Specular{}, Ambient{};
    D3DVECTOR Position{}, Direction{};
    float Range = 0, Falloff = 0, Attenuation0 = 0, Attenuation1 = 0, Attenuation2 = 0, Theta = 0, Phi = 0;
    bool operator==(const D3DLIGHT9&) const = default;
};

struct D3DSURFACE_DESC {
    D3DFORMAT Format = D3DFMT_UNKNOWN;
    std::uint32_t Usage = 0;
    D3DPOOL Pool = D3DPOOL_DEFAULT;
    D3DMULTISAMPLE_TYPE MultiSampleType = D3DMULTISAMPLE_NONE;
    std::uint32_t Width = 0, Height = 0;
};

struct D3DLOCKED_RECT {
    std::int32_t Pitch = 0;
    void* pBits = nullptr;
};

struct D3DDISPLAYMODE {
    std::uint32_t Width = 0, Height = 0, RefreshRate = 0;
    D3DFORMAT Format = D3DFMT_UNKNOWN;
};

struct D3DADAPTER_IDENTIFIER9 {
    std::u16string Driver, Description, DeviceName;
};

// What a device can do.
inline constexpr std::uint32_t D3DDEVCAPS_HWTRANSFORMANDLIGHT = 0x10000;
inline constexpr std::uint32_t D3DDEVCAPS2_CAN_STRETCHRECT_FROM_TEXTURES = 0x10;
inline constexpr std::uint32_t D3DPMISCCAPS_BLENDOP = 0x800;
inline constexpr std::uint32_t D3DPRASTERCAPS_MIPMAPLODBIAS = 0x2000;
inline constexpr std::uint32_t D3DPTEXTURECAPS_MIPMAP = 0x4000;
inline constexpr std::uint32_t D3DPTFILTERCAPS_MINFPOINT = 0x100;
inline constexpr std::uint32_t D3DPTFILTERCAPS_MINFLINEAR = 0x200;
inline constexpr std::uint32_t D3DPTFILTERCAPS_MINFANISOTROPIC = 0x400;
inline constexpr std::uint32_t D3DPTFILTERCAPS_MAGFPOINT = 0x1000000;
inline constexpr std::uint32_t D3DPTFILTERCAPS_MAGFLINEAR = 0x2000000;

struct D3DCAPS9 {
    D3DDEVTYPE DeviceType = D3DDEVTYPE_HAL;
    std::uint32_t DevCaps = 0, DevCaps2 = 0, PrimitiveMiscCaps = 0, RasterCaps = 0, TextureCaps = 0;
    std::uint32_t TextureFilterCaps = 0, MaxAnisotropy = 0;
    std::uint32_t MaxTextureWidth = 0, MaxTextureHeight = 0, MaxTextureBlendStages = 0, MaxSimultaneousTextures = 0;
    std::uint32_t MaxStreams = 0, MaxStreamStride = 0, NumSimultaneousRTs = 0;
    std::uint32_t MaxActiveLights = 0, MaxUserClipPlanes = 0;
    std::uint32_t VertexShaderVersion = 0, PixelShaderVersion = 0;
};

struct D3DPRESENT_PARAMETERS {
    std::uint32_t BackBufferWidth = 0, BackBufferHeight = 0;
    D3DFORMAT BackBufferFormat = D3DFMT_UNKNOWN;
    std::uint32_t BackBufferCount = 0;
    D3DMULTISAMPLE_TYPE MultiSampleType = D3DMULTISAMPLE_NONE;
    D3DSWAPEFFECT SwapEffect = D3DSWAPEFFECT_DISCARD;
    class GameWindow* hDeviceWindow = nullptr;
    bool Windowed = true;
    bool EnableAutoDepthStencil = false;
    D3DFORMAT AutoDepthStencilFormat = D3DFMT_UNKNOWN;
    std::uint32_t Flags = 0;
    std::uint32_t FullScreen_RefreshRateInHz = 0;
    std::uint32_t PresentationInterval = 0;
};
