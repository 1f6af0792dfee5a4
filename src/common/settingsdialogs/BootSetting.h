// The choice of adapter, screen mode, formats and filters with which the drawing device starts.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "base/Geometry.h"
#include "directgraphics/DeviceCaps.h"
#include "systemoption/SystemInf.h"

struct SBootMode {
    bool fullScreenOnly = false;  ///< The desktop can't hold the window.
    std::uint32_t width = 800, height = 600;
    std::uint32_t pixelShaderLimit = 0xFFFF0100, vertexShaderLimit = 0xFFFE0100;  ///< At least version 1.0 of each.
    SBootSettings device;
    bool windowedOnly = false;  ///< The adapter has no full-screen mode.
};

/// The lists from which the player chooses. Each offers what the choices before it leave possible.
enum class BootList : std::uint8_t { Adapter, DeviceType, Screen, TextureFormat, Filter, MultiSample, Count };

struct SBootOption {
    std::uint32_t value;  ///< As SBootSettings stores it.
    std::u16string text;
};

/// What the start-up dialog shows and changes; it needs no window.
class CBootSelection {
public:
    /// Starts with the choices of the setting where they are still possible, else with the first ones.
    CBootSelection(const CDeviceInfoList& devices, const SBootMode& setting);

    bool IsPreviousChoice() const { return m_previousChoice; }  ///< All were still possible.
    const std::vector<SBootOption>& GetOptions(BootList list) const { return Get(list).options; }
    /// An index into the options.
    std::size_t GetSelected(BootList list) const { return Get(list).selected; }
    /// That of the selected option; 0 when the list has none.
    std::uint32_t GetValue(BootList list) const;
    void Select(BootList list, std::size_t option);

    bool CanChooseHardwareTransform() const;
    bool CanChooseMipmap() const;
    bool CanStart() const;
    /// What the lists choose, and windowedOnly.
    void Store(SBootMode& setting) const;

private:
    struct List {
        std::vector<SBootOption> options;
        std::size_t selected = 0;
    };

    const List& Get(BootList list) const { return m_lists[static_cast<std::size_t>(list)]; }
    /// Fills the list anew and selects the value, or the first option when the value is gone; says whether it was
    /// there.
    bool Refill(BootList list, std::uint32_t value);
    std::vector<SBootOption> MakeOptions(BootList list) const;
    std::vector<SBootOption> MakeAdapters() const;
    std::vector<SBootOption> MakeScreens(const CDeviceInfo& device) const;
    const CDeviceInfo* Device() const { return m_devices.FindByAdapter(GetValue(BootList::Adapter)); }
    D3DDEVTYPE DeviceType() const { return static_cast<D3DDEVTYPE>(GetValue(BootList::DeviceType)); }
    const CDeviceModeInfo* Mode(const CDeviceInfo& device) const;

    const CDeviceInfoList& m_devices;
    bool m_fullScreenOnly;
    bool m_previousChoice = true;
    std::array<List, static_cast<std::size_t>(BootList::Count)> m_lists;
};

/// Whether a device can run the game; logs what it lacks.
bool BootDeviceCapsTest(const D3DCAPS9& caps);
