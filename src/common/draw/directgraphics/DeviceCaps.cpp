#include "directgraphics/DeviceCaps.h"

#include <algorithm>
#include <array>

#include "app/Log.h"

CDeviceInfoList TheDeviceInfoList;

namespace {

struct FilterRow {
    const char16_t* name;
    const char16_t* displayName;
    SSamplerFilter sampler;
};

constexpr std::array<FilterRow, FilterCount> Filters{{
    {u"Point", u"無", {D3DTEXF_POINT, D3DTEXF_POINT, 1}},
    {u"Linear", u"bilinear", {D3DTEXF_LINEAR, D3DTEXF_LINEAR, 1}},
    {u"Anisotropic x2", u"異方性 x2", {D3DTEXF_LINEAR, D3DTEXF_ANISOTROPIC, 2}},
    {u"Anisotropic x4", u"異方性 x4", {D3DTEXF_LINEAR, D3DTEXF_ANISOTROPIC, 4}},
    {u"Anisotropic x8", u"異方性 x8", {D3DTEXF_LINEAR, D3DTEXF_ANISOTROPIC, 8}},
    {u"Anisotropic x16", u"異方性 x16", {D3DTEXF_LINEAR, D3DTEXF_ANISOTROPIC, 16}},
    {u"Anisotropic x32", u"異方性 x32", {D3DTEXF_LINEAR, D3DTEXF_ANISOTROPIC, 32}},
}};

constexpr std::array<const char16_t*, 17> MultiSampleNames{
    u"無", u"Unknown", u"x2",  u"x3",  u"x4",  u"x5",  u"x6",  u"x7",  u"x8",
    u"x9", u"x10",     u"x11", u"x12", u"x13", u"x14", u"x15", u"x16",
};

constexpr std::array TextureCandidates{D3DFMT_A4R4G4B4, D3DFMT_A8R8G8B8};

std::uint32_t NeededCaps(const SSamplerFilter& sampler) {
    const std::uint32_t mag =
        sampler.magFilter == D3DTEXF_POINT ? D3DPTFILTERCAPS_MAGFPOINT : D3DPTFILTERCAPS_MAGFLINEAR;
    switch (sampler.minFilter) {
        case D3DTEXF_POINT:
            return mag | D3DPTFILTERCAPS_MINFPOINT;
        case D3DTEXF_LINEAR:
            return mag | D3DPTFILTERCAPS_MINFLINEAR;
        default:
            return mag | D3DPTFILTERCAPS_MINFANISOTROPIC;
    }
}

template <typename T>
void AppendNew(std::vector<T>& list, T value) {
    if (std::find(list.begin(), list.end(), value) == list.end()) {
        list.push_back(value);
    }
}

}  // namespace

const char16_t* DeviceTypeName(D3DDEVTYPE type) {
    static constexpr std::array<const char16_t*, 4> names{u"unknown", u"HAL", u"REF", u"SW"};
    return type < names.size() ? names[type] : u"unknown";
}

const char16_t* FormatDepthName(D3DFORMAT format) {
    switch (format) {
        case D3DFMT_R8G8B8:
            return u"24 bit";
        case D3DFMT_A8R8G8B8:
        case D3DFMT_X8R8G8B8:
            return u"32 bit";
        case D3DFMT_R5G6B5:
        case D3DFMT_X1R5G5B5:
        case D3DFMT_A4R4G4B4:
            return u"16 bit";
        default:
            return u"unknown";
    }
}

const char16_t* PoolName(D3DPOOL pool) {
    static constexpr std::array<const char16_t*, 4> names{u"Default", u"Managed", u"SystemMem", u"Scratch"};
    return pool < names.size() ? names[pool] : u"unknown";
}

const char16_t* MultiSampleName(D3DMULTISAMPLE_TYPE type) {
    return type < MultiSampleNames.size() ? MultiSampleNames[type] : u"Unknown";
}

const char16_t* FilterName(std::uint32_t index) {
    return index < FilterCount ? Filters[index].name : u"unknown";
}

const char16_t* FilterDisplayName(std::uint32_t index) {
    return index < FilterCount ? Filters[index].displayName : u"unknown";
}

HRESULT FilterIndexToSamplerStates(std::uint32_t index, SSamplerFilter& filter) {
    if (index >= FilterCount) {
        return LogFail(E_INVALIDARG);
    }
    filter = Filters[index].sampler;
    return S_OK;
}

bool IsFilterSupported(std::uint32_t index, std::uint32_t filterCaps, std::uint32_t maxAnisotropy) {
    if (index >= FilterCount) {
        return false;
    }
    const SSamplerFilter& sampler = Filters[index].sampler;
    const std::uint32_t needed = NeededCaps(sampler);
    return (filterCaps & needed) == needed &&
           (sampler.minFilter != D3DTEXF_ANISOTROPIC || maxAnisotropy >= sampler.maxAnisotropy);
}

D3DFORMAT CDeviceModeInfo::GetTextureFormat(std::size_t n) const {
    if (n >= m_textureFormats.size()) {
        LogFail(E_INVALIDARG);
        return D3DFMT_UNKNOWN;
    }
    return m_textureFormats[n];
}

D3DMULTISAMPLE_TYPE CDeviceModeInfo::GetMultiSampleType(std::size_t n) const {
    if (n >= m_multiSampleTypes.size()) {
        LogFail(E_INVALIDARG);
        return D3DMULTISAMPLE_NONE;
    }
    return m_multiSampleTypes[n];
}

void CDeviceModeInfo::Probe(const IDirect3D9& direct3D, std::uint32_t adapter, D3DDEVTYPE type) {
    const auto worksAs = [&](std::uint32_t usage, D3DFORMAT format) {
        return Succeeded(direct3D.CheckDeviceFormat(adapter, type, m_format, usage, D3DRTYPE_TEXTURE, format));
    };
    for (const D3DFORMAT format : TextureCandidates) {
        if (worksAs(0, format) && worksAs(D3DUSAGE_RENDERTARGET, format)) {
            AppendNew(m_textureFormats, format);
        }
    }

    const auto samples = [&](D3DFORMAT format, D3DMULTISAMPLE_TYPE count) {
        return Succeeded(direct3D.CheckDeviceMultiSampleType(adapter, type, format, true, count)) &&
               Succeeded(direct3D.CheckDeviceMultiSampleType(adapter, type, format, false, count));
    };
    for (std::uint32_t number = 0; number < MultiSampleNames.size(); ++number) {
        const auto count = static_cast<D3DMULTISAMPLE_TYPE>(number);
        if (number != 1 && samples(m_format, count) && samples(D3DFMT_D16, count)) {
            AppendNew(m_multiSampleTypes, count);
        }
    }
}

const CDeviceInfo::Type* CDeviceInfo::Find(D3DDEVTYPE type) const {
    switch (type) {
        case D3DDEVTYPE_HAL:
            return &m_hal;
        case D3DDEVTYPE_REF:
            return &m_ref;
        default:
            LogFail(E_INVALIDARG);
            return nullptr;
    }
}

bool CDeviceInfo::IsHalFilterSupported(std::uint32_t index) const {
    return IsFilterSupported(index, m_hal.filterCaps, m_hal.maxAnisotropy);
}

bool CDeviceInfo::IsRefFilterSupported(std::uint32_t index) const {
    return IsFilterSupported(index, m_ref.filterCaps, m_ref.maxAnisotropy);
}

bool CDeviceInfo::IsPixelShaderSupported(D3DDEVTYPE type) const {
    const Type* found = Find(type);
    return found && found->pixelShader;
}

bool CDeviceInfo::IsVertexShaderSupported(D3DDEVTYPE type) const {
    const Type* found = Find(type);
    return found && found->vertexShader;
}

bool CDeviceInfo::IsMipmapSupported(D3DDEVTYPE type) const {
    const Type* found = Find(type);
    return found && found->mipmap;
}

std::size_t CDeviceInfo::GetModeInfoCount(D3DDEVTYPE type) const {
    const Type* found = Find(type);
    return found ? found->modes.size() : 0;
}

const CDeviceModeInfo* CDeviceInfo::GetModeInfo(D3DDEVTYPE type, std::size_t n) const {
    const Type* found = Find(type);
    if (!found || n >= found->modes.size()) {
        LogFail(E_INVALIDARG);
        return nullptr;
    }
    return &found->modes[n];
}

std::int32_t CDeviceInfo::FindModeInfo(D3DDEVTYPE type, D3DFORMAT format, bool fullScreen) const {
    const Type* found = Find(type);
    if (!found) {
        return -1;
    }
    const auto matches = [&](const CDeviceModeInfo& mode) {
        return mode.GetFormat() == format && mode.IsFullScreenFormat() == fullScreen;
    };
    const auto mode = std::find_if(found->modes.begin(), found->modes.end(), matches);
    return mode != found->modes.end() ? static_cast<std::int32_t>(mode - found->modes.begin()) : -1;
}

D3DFORMAT CDeviceInfo::GetPreferredFormat(D3DDEVTYPE type) const {
    const Type* found = Find(type);
    if (!found) {
        return D3DFMT_UNKNOWN;
    }
    for (const D3DFORMAT format : {D3DFMT_X8R8G8B8, D3DFMT_R5G6B5, D3DFMT_X1R5G5B5}) {
        const auto matches = [format](const CDeviceModeInfo& mode) { return mode.GetFormat() == format; };
        if (std::any_of(found->modes.begin(), found->modes.end(), matches)) {
            return format;
        }
    }
    return D3DFMT_UNKNOWN;
}

bool CDeviceInfo::HasFullScreenFormat(D3DDEVTYPE type) const {
    const Type* found = Find(type);
    return found && std::any_of(found->modes.begin(), found->modes.end(),
                                [](const CDeviceModeInfo& mode) { return mode.IsFullScreenFormat(); });
}

void CDeviceInfo::CollectModes(const IDirect3D9& direct3D, std::uint32_t width, std::uint32_t height) {
    const std::array formats{m_desktopFormat, D3DFMT_X1R5G5B5, D3DFMT_R5G6B5, D3DFMT_X8R8G8B8};
    for (std::size_t i = 0; i < formats.size(); ++i) {
        const bool fullScreen = i != 0;
        const std::uint32_t modes = direct3D.GetAdapterModeCount(m_adapter, formats[i]);
        for (std::uint32_t j = 0; j < modes; ++j) {
            D3DDISPLAYMODE mode;
            if (Failed(direct3D.EnumAdapterModes(m_adapter, formats[i], j, mode)) ||
                (fullScreen && (mode.Width != width || mode.Height != height))) {
                continue;
            }
            if (Failed(direct3D.CheckDeviceFormatConversion(m_adapter, D3DDEVTYPE_HAL, formats[i], formats[i]))) {
                LogPrint(Here(), LogType::Information, u"adapter=%u, fomrt=%u(%s) : StretchRect not available.\n",
                         m_adapter, formats[i], FormatDepthName(mode.Format));
                continue;
            }
            AddMode(direct3D, D3DDEVTYPE_HAL, mode.Format, fullScreen);
            AddMode(direct3D, D3DDEVTYPE_REF, mode.Format, fullScreen);
        }
    }
}

void CDeviceInfo::AddMode(const IDirect3D9& direct3D, D3DDEVTYPE type, D3DFORMAT format, bool fullScreen) {
    if (FindModeInfo(type, format, fullScreen) >= 0) {
        return;  // Another mode of the same format: the device would answer the same.
    }
    CDeviceModeInfo& mode = Find(type)->modes.emplace_back(format, fullScreen);
    mode.Probe(direct3D, m_adapter, type);
}

void CDeviceInfoList::Enumerate(const IDirect3D9& direct3D, std::uint32_t width, std::uint32_t height,
                                std::uint32_t minPixelShader, std::uint32_t minVertexShader, const CapsTest& test) {
    m_infos.clear();
    for (std::uint32_t adapter = 0; adapter < direct3D.GetAdapterCount(); ++adapter) {
        CDeviceInfo info;
        if (const HRESULT hr = direct3D.GetAdapterIdentifier(adapter, info.m_identifier); Failed(hr)) {
            LogHr(hr);
            continue;
        }
        D3DDISPLAYMODE desktop;
        if (Failed(LogHr(direct3D.GetAdapterDisplayMode(adapter, desktop)))) {
            continue;
        }
        info.m_adapter = adapter;
        info.m_desktopFormat = desktop.Format;
        info.CollectModes(direct3D, width, height);

        for (const D3DDEVTYPE deviceType : {D3DDEVTYPE_HAL, D3DDEVTYPE_REF}) {
            D3DCAPS9 caps;
            if (direct3D.GetDeviceCaps(adapter, deviceType, caps) != D3D_OK) {
                continue;
            }
            CDeviceInfo::Type& type = *info.Find(deviceType);
            type.usable = !test || test(caps);
            type.hardwareTnL = (caps.DevCaps & D3DDEVCAPS_HWTRANSFORMANDLIGHT) != 0;
            type.pixelShader = caps.PixelShaderVersion >= minPixelShader;
            type.vertexShader = caps.VertexShaderVersion >= minVertexShader;
            type.mipmap = (caps.TextureCaps & D3DPTEXTURECAPS_MIPMAP) != 0;
            type.filterCaps = caps.TextureFilterCaps;
            type.maxAnisotropy = caps.MaxAnisotropy;
        }
        if (info.IsHalUsable() || info.IsRefUsable()) {
            m_infos.push_back(std::move(info));
        }
    }
}

const CDeviceInfo* CDeviceInfoList::GetDeviceInfo(std::size_t n) const {
    if (n >= m_infos.size()) {
        LogFail(E_INVALIDARG);
        return nullptr;
    }
    return &m_infos[n];
}

const CDeviceInfo* CDeviceInfoList::FindByAdapter(std::uint32_t adapter) const {
    const auto found = std::find_if(m_infos.begin(), m_infos.end(),
                                    [adapter](const CDeviceInfo& info) { return info.m_adapter == adapter; });
    return found != m_infos.end() ? &*found : nullptr;
}
