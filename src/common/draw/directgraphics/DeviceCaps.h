// What the start-up settings may offer: adapters, device types, formats, filters and their names.
#pragma once

#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

#include "direct3d/Direct3D.h"

const char16_t* DeviceTypeName(D3DDEVTYPE type);
const char16_t* FormatDepthName(D3DFORMAT format);
const char16_t* PoolName(D3DPOOL pool);
const char16_t* MultiSampleName(D3DMULTISAMPLE_TYPE type);
const char16_t* FilterName(std::uint32_t index);         ///< For the log.
const char16_t* FilterDisplayName(std::uint32_t index);  ///< For the player.

/// The seven filters of the settings, 0 to 6.
inline constexpr std::uint32_t FilterCount = 7;
struct SSamplerFilter {
    D3DTEXTUREFILTERTYPE magFilter = D3DTEXF_POINT;
    D3DTEXTUREFILTERTYPE minFilter = D3DTEXF_POINT;
    std::uint32_t maxAnisotropy = 1;
    bool operator==(const SSamplerFilter&) const = default;
};
HRESULT FilterIndexToSamplerStates(std::uint32_t index, SSamplerFilter& filter);
bool IsFilterSupported(std::uint32_t index, std::uint32_t filterCaps, std::uint32_t maxAnisotropy);

/// One display format of one device type.
class CDeviceModeInfo {
public:
    CDeviceModeInfo(D3DFORMAT format, bool fullScreen) : m_format(format), m_fullScreen(fullScreen) {}

    D3DFORMAT GetFormat() const { return m_format; }
    /// False: the desktop's format, for window mode.
    bool IsFullScreenFormat() const { return m_fullScreen; }
    std::size_t GetTextureFormatCount() const { return m_textureFormats.size(); }
    D3DFORMAT GetTextureFormat(std::size_t n) const;
    std::size_t GetMultiSampleTypeCount() const { return m_multiSampleTypes.size(); }
    D3DMULTISAMPLE_TYPE GetMultiSampleType(std::size_t n) const;

private:
    friend class CDeviceInfo;
    void Probe(const IDirect3D9& direct3D, std::uint32_t adapter, D3DDEVTYPE type);

    D3DFORMAT m_format;
    bool m_fullScreen;
    std::vector<D3DFORMAT> m_textureFormats;
    std::vector<D3DMULTISAMPLE_TYPE> m_multiSampleTypes;
};

/// One adapter. Device types other than HAL and REF are answered with nothing.
class CDeviceInfo {
public:
    std::uint32_t GetAdapter() const { return m_adapter; }
    const D3DADAPTER_IDENTIFIER9& GetIdentifier() const { return m_identifier; }
    D3DFORMAT GetDesktopFormat() const { return m_desktopFormat; }
    bool IsHalUsable() const { return m_hal.usable; }
    bool IsRefUsable() const { return m_ref.usable; }
    bool HasHardwareTnL() const { return m_hal.hardwareTnL; }
    bool IsHalFilterSupported(std::uint32_t index) const;
    bool IsRefFilterSupported(std::uint32_t index) const;
    bool IsPixelShaderSupported(D3DDEVTYPE type) const;
    bool IsVertexShaderSupported(D3DDEVTYPE type) const;
    bool IsMipmapSupported(D3DDEVTYPE type) const;

    std::size_t GetModeInfoCount(D3DDEVTYPE type) const;
    const CDeviceModeInfo* GetModeInfo(D3DDEVTYPE type, std::size_t n) const;
    std::int32_t FindModeInfo(D3DDEVTYPE type, D3DFORMAT format, bool fullScreen) const;  ///< -1: none.
    /// The format for a later switch to full screen.
    D3DFORMAT GetPreferredFormat(D3DDEVTYPE type) const;
    bool HasFullScreenFormat(D3DDEVTYPE type) const;

private:
    friend class CDeviceInfoList;

    struct Type {
        bool usable = false;
        bool hardwareTnL = false;
        bool pixelShader = false;
        bool vertexShader = false;
        bool mipmap = false;
        std::uint32_t filterCaps = 0;
        std::uint32_t maxAnisotropy = 0;
        std::vector<CDeviceModeInfo> modes;
    };
    const Type* Find(D3DDEVTYPE type) const;
    Type* Find(D3DDEVTYPE type) { return const_cast<Type*>(std::as_const(*this).Find(type)); }
    void CollectModes(const IDirect3D9& direct3D, std::uint32_t width, std::uint32_t height);
    void AddMode(const IDirect3D9& direct3D, D3DDEVTYPE type, D3DFORMAT format, bool fullScreen);

    std::uint32_t m_adapter = 0xFFFFFFFF;
    D3DADAPTER_IDENTIFIER9 m_identifier;
    D3DFORMAT m_desktopFormat = D3DFMT_UNKNOWN;
    Type m_hal;
    Type m_ref;
};

/// The adapters with a usable device type.
class CDeviceInfoList {
public:
    using CapsTest = std::function<bool(const D3DCAPS9&)>;  ///< Empty: every device passes.

    void Enumerate(const IDirect3D9& direct3D, std::uint32_t width, std::uint32_t height, std::uint32_t minPixelShader,
                   std::uint32_t minVertexShader, const CapsTest& test);
    std::size_t GetCount() const { return m_infos.size(); }
    const CDeviceInfo* GetDeviceInfo(std::size_t n) const;
    const CDeviceInfo* FindByAdapter(std::uint32_t adapter) const;

private:
    std::vector<CDeviceInfo> m_infos;
};

/// Filled by the start-up settings.
extern CDeviceInfoList TheDeviceInfoList;
