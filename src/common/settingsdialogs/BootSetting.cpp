#include "BootSetting.h"

#include <algorithm>
#include <utility>

#include "app/Log.h"
#include "app/WinUtil.h"
#include "window/GameWindow.h"

namespace {

struct Requirement {
    std::uint32_t D3DCAPS9::*value;
    std::uint32_t atLeast;  ///< Or a flag that must be set.
    bool isFlag;
    bool refuses;
    const char16_t* message;
};

constexpr Requirement Requirements[] = {
    {&D3DCAPS9::PrimitiveMiscCaps, D3DPMISCCAPS_BLENDOP, true, true, u"no support : D3DPMISCCAPS_BLENDOP"},
    {&D3DCAPS9::MaxTextureWidth, 1024, false, true, u"no support : MaxTextureWidth 1024"},
    {&D3DCAPS9::MaxTextureHeight, 1024, false, true, u"no support : MaxTextureHeight 1024"},
    {&D3DCAPS9::MaxTextureBlendStages, 2, false, false, u"no support : MaxTextureBlendStages 2"},
    {&D3DCAPS9::MaxStreams, 1, false, true, u"no support : MaxStreams 1"},
    {&D3DCAPS9::MaxStreamStride, 128, false, true, u"no support : MaxStreamStride 128"},
    {&D3DCAPS9::NumSimultaneousRTs, 1, false, true, u"no support : NumSimultaneousRTs 1"},
    {&D3DCAPS9::DevCaps2, D3DDEVCAPS2_CAN_STRETCHRECT_FROM_TEXTURES, true, false,
     u"no support : D3DDEVCAPS2_CAN_STRETCHRECT_FROM_TEXTURES"},
};

bool IsUsable(const CDeviceInfo& device, D3DDEVTYPE type) {
    return type == D3DDEVTYPE_HAL ? device.IsHalUsable() : device.IsRefUsable();
}

bool IsFilterUsable(const CDeviceInfo& device, D3DDEVTYPE type, std::uint32_t filter) {
    return type == D3DDEVTYPE_HAL ? device.IsHalFilterSupported(filter) : device.IsRefFilterSupported(filter);
}

}  // namespace

CBootSelection::CBootSelection(const CDeviceInfoList& devices, const SBootMode& setting)
    : m_devices(devices), m_fullScreenOnly(setting.fullScreenOnly) {
    const SBootSettings& chosen = setting.device;
    const std::pair<BootList, std::uint32_t> choices[] = {
        {BootList::Adapter, chosen.adapter},      {BootList::DeviceType, chosen.deviceType},
        {BootList::Screen, chosen.screenFormat},  {BootList::TextureFormat, chosen.textureFormat},
        {BootList::Filter, chosen.textureFilter}, {BootList::MultiSample, chosen.multisample},
    };
    for (const auto& [list, value] : choices) {
        m_previousChoice &= Refill(list, value);
    }
}

std::uint32_t CBootSelection::GetValue(BootList list) const {
    const List& from = Get(list);
    return from.options.empty() ? 0 : from.options[from.selected].value;
}

void CBootSelection::Select(BootList list, std::size_t option) {
    List& changed = m_lists[static_cast<std::size_t>(list)];
    if (option >= changed.options.size()) {
        return;
    }
    changed.selected = option;
    for (std::size_t later = static_cast<std::size_t>(list) + 1; later < m_lists.size(); ++later) {
        const BootList next{static_cast<std::uint8_t>(later)};
        Refill(next, GetValue(next));
    }
}

bool CBootSelection::Refill(BootList list, std::uint32_t value) {
    std::vector<SBootOption> options = MakeOptions(list);
    const auto found = std::ranges::find(options, value, &SBootOption::value);
    const bool there = found != options.end();
    const std::size_t selected = there ? static_cast<std::size_t>(found - options.begin()) : 0;
    m_lists[static_cast<std::size_t>(list)] = {std::move(options), selected};
    return there;
}

std::vector<SBootOption> CBootSelection::MakeOptions(BootList list) const {
    if (list == BootList::Adapter) {
        return MakeAdapters();
    }
    std::vector<SBootOption> options;
    const CDeviceInfo* const device = Device();
    if (device == nullptr) {
        return options;
    }
    if (list == BootList::DeviceType) {
        for (const D3DDEVTYPE type : {D3DDEVTYPE_HAL, D3DDEVTYPE_REF}) {
            if (IsUsable(*device, type)) {
                options.push_back({type, DeviceTypeName(type)});
            }
        }
        return options;
    }
    if (list == BootList::Screen) {
        return MakeScreens(*device);
    }
    if (list == BootList::Filter) {
        for (std::uint32_t filter = 0; filter < FilterCount; ++filter) {
            if (IsFilterUsable(*device, DeviceType(), filter)) {
                options.push_back({filter, FilterDisplayName(filter)});
            }
        }
        return options;
    }
    const CDeviceModeInfo* const mode = Mode(*device);
    if (mode != nullptr && list == BootList::TextureFormat) {
        for (std::size_t n = 0; n < mode->GetTextureFormatCount(); ++n) {
            const D3DFORMAT format = mode->GetTextureFormat(n);
            options.push_back({static_cast<std::uint32_t>(format), FormatDepthName(format)});
        }
    } else if (mode != nullptr) {
        for (std::size_t n = 0; n < mode->GetMultiSampleTypeCount(); ++n) {
            const D3DMULTISAMPLE_TYPE type = mode->GetMultiSampleType(n);
            options.push_back({static_cast<std::uint32_t>(type), MultiSampleName(type)});
        }
    }
    return options;
}

std::vector<SBootOption> CBootSelection::MakeAdapters() const {
    std::vector<SBootOption> options;
    for (std::size_t n = 0; n < m_devices.GetCount(); ++n) {
        const CDeviceInfo& device = *m_devices.GetDeviceInfo(n);
        if (device.IsHalUsable() || device.IsRefUsable()) {
            options.push_back({device.GetAdapter(),
                               Format(u"[螢幕%u] %s", device.GetAdapter() + 1, device.GetIdentifier().Description)});
        }
    }
    return options;
}

std::vector<SBootOption> CBootSelection::MakeScreens(const CDeviceInfo& device) const {
    std::vector<SBootOption> options;
    if (!m_fullScreenOnly) {
        options.push_back({0, u"視窗"});
    }
    for (std::size_t n = 0; n < device.GetModeInfoCount(DeviceType()); ++n) {
        const CDeviceModeInfo& mode = *device.GetModeInfo(DeviceType(), n);
        if (mode.IsFullScreenFormat()) {
            options.push_back({static_cast<std::uint32_t>(mode.GetFormat()),
                               Format(u"全螢幕 %s", FormatDepthName(mode.GetFormat()))});
        }
    }
    return options;
}

const CDeviceModeInfo* CBootSelection::Mode(const CDeviceInfo& device) const {
    const std::uint32_t screen = GetValue(BootList::Screen);
    const D3DFORMAT format = screen != 0 ? static_cast<D3DFORMAT>(screen) : device.GetDesktopFormat();
    const std::int32_t found = device.FindModeInfo(DeviceType(), format, screen != 0);
    return found >= 0 ? device.GetModeInfo(DeviceType(), static_cast<std::size_t>(found)) : nullptr;
}

bool CBootSelection::CanChooseHardwareTransform() const {
    const CDeviceInfo* const device = Device();
    return device != nullptr && DeviceType() == D3DDEVTYPE_HAL && device->HasHardwareTnL();
}

bool CBootSelection::CanChooseMipmap() const {
    const CDeviceInfo* const device = Device();
    return device != nullptr && device->IsMipmapSupported(DeviceType());
}

bool CBootSelection::CanStart() const {
    return GetValue(BootList::TextureFormat) != 0;
}

void CBootSelection::Store(SBootMode& setting) const {
    setting.device.adapter = GetValue(BootList::Adapter);
    setting.device.deviceType = GetValue(BootList::DeviceType);
    setting.device.screenFormat = GetValue(BootList::Screen);
    setting.device.textureFormat = GetValue(BootList::TextureFormat);
    setting.device.textureFilter = GetValue(BootList::Filter);
    setting.device.multisample = GetValue(BootList::MultiSample);
    const CDeviceInfo* const device = Device();
    setting.windowedOnly = device != nullptr && !device->HasFullScreenFormat(DeviceType());
}

bool BootDeviceCapsTest(const D3DCAPS9& caps) {
    bool usable = true;
    for (const Requirement& needed : Requirements) {
        const std::uint32_t value = caps.*needed.value;
        if (needed.isFlag ? (value & needed.atLeast) != 0 : value >= needed.atLeast) {
            continue;
        }
        LogPrint(Here(), LogType::Error, u"%s", needed.message);
        usable &= !needed.refuses;
    }
    return usable;
}
