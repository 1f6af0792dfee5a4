#include "directgraphics/DeviceCaps.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

/// One adapter whose answers a test chooses.
class FakeAdapter : public IDirect3D9 {
public:
    D3DFORMAT desktop = D3DFMT_X8R8G8B8;
    std::vector<D3DFORMAT> smallFormats{D3DFMT_X1R5G5B5, D3DFMT_R5G6B5, D3DFMT_X8R8G8B8};  // With 800 x 600.

    std::uint32_t GetAdapterCount() const override { return 1; }
    HRESULT GetAdapterIdentifier(std::uint32_t, D3DADAPTER_IDENTIFIER9& identifier) const override {
        identifier.Description = u"Fake";
        return D3D_OK;
    }
    HRESULT GetAdapterDisplayMode(std::uint32_t, D3DDISPLAYMODE& mode) const override {
        mode = {1920, 1080, 60, desktop};
        return D3D_OK;
    }
    std::uint32_t GetAdapterModeCount(std::uint32_t, D3DFORMAT) const override { return 3; }
    HRESULT EnumAdapterModes(std::uint32_t, D3DFORMAT format, std::uint32_t index,
                             D3DDISPLAYMODE& mode) const override {
        const bool small = std::find(smallFormats.begin(), smallFormats.end(), format) != smallFormats.end();
        mode = {index > 0 && small ? 800u : 1024u, 600, 60 + index, format};
        return D3D_OK;
    }
    HRESULT GetDeviceCaps(std::uint32_t, D3DDEVTYPE type, D3DCAPS9& caps) const override {
        caps.DeviceType = type;
        caps.DevCaps = D3DDEVCAPS_HWTRANSFORMANDLIGHT;
        caps.TextureFilterCaps = D3DPTFILTERCAPS_MAGFLINEAR | D3DPTFILTERCAPS_MINFANISOTROPIC;
        caps.MaxAnisotropy = 16;
        return D3D_OK;
    }
    HRESULT CheckDeviceFormat(std::uint32_t, D3DDEVTYPE, D3DFORMAT, std::uint32_t usage, D3DRESOURCETYPE,
                              D3DFORMAT format) const override {
        return format == D3DFMT_A4R4G4B4 && usage == D3DUSAGE_RENDERTARGET ? D3DERR_NOTAVAILABLE : D3D_OK;
    }
    HRESULT CheckDeviceFormatConversion(std::uint32_t, D3DDEVTYPE, D3DFORMAT, D3DFORMAT) const override {
        return D3D_OK;
    }
    HRESULT CheckDeviceMultiSampleType(std::uint32_t, D3DDEVTYPE, D3DFORMAT format, bool,
                                       D3DMULTISAMPLE_TYPE count) const override {
        return count == 0 || count == 4 || (count == 8 && format != D3DFMT_D16) ? D3D_OK : D3DERR_NOTAVAILABLE;
    }
    HRESULT CreateDevice(std::uint32_t, D3DDEVTYPE, GameWindow&, std::uint32_t, D3DPRESENT_PARAMETERS&,
                         std::shared_ptr<IDirect3DDevice9>&) override {
        return E_NOTIMPL;
    }
};

}  // namespace

TEST(DeviceInfoList, ListsEachDisplayFormatOnce) {
    CDeviceInfoList list;
    list.Enumerate(FakeAdapter(), 800, 600, 0, 0, nullptr);
    ASSERT_EQ(list.GetCount(), 1u);
    const CDeviceInfo& info = *list.GetDeviceInfo(0);
    EXPECT_EQ(list.FindByAdapter(0), &info);
    EXPECT_EQ(list.GetDeviceInfo(1), nullptr);

    ASSERT_EQ(info.GetModeInfoCount(D3DDEVTYPE_REF), 4u);
    EXPECT_EQ(info.FindModeInfo(D3DDEVTYPE_HAL, D3DFMT_X8R8G8B8, false), 0);
    EXPECT_EQ(info.FindModeInfo(D3DDEVTYPE_HAL, D3DFMT_X1R5G5B5, true), 1);
    EXPECT_EQ(info.FindModeInfo(D3DDEVTYPE_HAL, D3DFMT_X8R8G8B8, true), 3);
    EXPECT_EQ(info.GetPreferredFormat(D3DDEVTYPE_HAL), D3DFMT_X8R8G8B8);
    EXPECT_TRUE(info.HasFullScreenFormat(D3DDEVTYPE_HAL));
    EXPECT_TRUE(info.IsHalFilterSupported(5));
    EXPECT_FALSE(info.IsHalFilterSupported(6));

    const CDeviceModeInfo& mode = *info.GetModeInfo(D3DDEVTYPE_HAL, 3);
    ASSERT_EQ(mode.GetTextureFormatCount(), 1u);
    EXPECT_EQ(mode.GetTextureFormat(0), D3DFMT_A8R8G8B8);
    ASSERT_EQ(mode.GetMultiSampleTypeCount(), 2u);
    EXPECT_EQ(mode.GetMultiSampleType(1), 4u);
}

TEST(DeviceInfoList, KnowsAnAdapterForWindowsOnly) {
    FakeAdapter adapter;
    adapter.desktop = D3DFMT_R5G6B5;
    adapter.smallFormats.clear();
    CDeviceInfoList list;
    const auto refOnly = [](const D3DCAPS9& caps) { return caps.DeviceType == D3DDEVTYPE_REF; };
    list.Enumerate(adapter, 800, 600, 0, 0, refOnly);
    ASSERT_EQ(list.GetCount(), 1u);
    const CDeviceInfo& info = *list.GetDeviceInfo(0);
    EXPECT_FALSE(info.IsHalUsable());
    EXPECT_TRUE(info.IsRefUsable());
    EXPECT_EQ(info.GetModeInfoCount(D3DDEVTYPE_HAL), 1u);
    EXPECT_FALSE(info.HasFullScreenFormat(D3DDEVTYPE_HAL));
    EXPECT_EQ(info.GetPreferredFormat(D3DDEVTYPE_HAL), D3DFMT_R5G6B5);

    list.Enumerate(adapter, 800, 600, 0, 0, [](const D3DCAPS9&) { return false; });
    EXPECT_EQ(list.GetCount(), 0u);
}

TEST(DeviceCaps, NamesAndFilters) {
    EXPECT_EQ(MultiSampleName(static_cast<D3DMULTISAMPLE_TYPE>(1)), std::u16string_view(u"Unknown"));
    EXPECT_EQ(MultiSampleName(static_cast<D3DMULTISAMPLE_TYPE>(16)), std::u16string_view(u"x16"));
    EXPECT_EQ(FormatDepthName(D3DFMT_A1R5G5B5), std::u16string_view(u"unknown"));
    EXPECT_EQ(FilterDisplayName(6), std::u16string_view(u"異方性 x32"));
    EXPECT_EQ(FilterName(7), std::u16string_view(u"unknown"));

    SSamplerFilter filter;
    EXPECT_EQ(FilterIndexToSamplerStates(7, filter), E_INVALIDARG);
    ASSERT_EQ(FilterIndexToSamplerStates(6, filter), S_OK);
    EXPECT_EQ(filter, (SSamplerFilter{D3DTEXF_LINEAR, D3DTEXF_ANISOTROPIC, 32}));
}
