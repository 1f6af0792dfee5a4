// A page of the environment settings. Most of a page is tables: which control edits which setting.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "SettingWork.h"

struct SettingCheck {
    std::int32_t control;
    bool (*get)(const CSystemInf& settings);
    void (*set)(CSystemInf& settings, bool on);
};
template <auto Get, auto Set>
constexpr SettingCheck CheckFor(std::int32_t control) {
    return {control, [](const CSystemInf& settings) { return (settings.*Get)(); },
            [](CSystemInf& settings, bool on) { (settings.*Set)(on); }};
}

/// Steps of a slider between two values, both of which it reaches.
struct SettingRange {
    std::int32_t least, most, steps;
    std::int32_t PositionOf(std::int32_t value) const;
    std::int32_t ValueAt(std::int32_t position) const;
};

struct SettingSlider {
    std::int32_t control;
    SettingRange range;
    std::int32_t (*get)(const CSystemInf& settings);
    void (*set)(CSystemInf& settings, std::int32_t value);
    std::int32_t text = 0;  ///< A control that shows the value; 0 for none.
    std::u16string (*describe)(std::int32_t value) = nullptr;
};
template <auto Get, auto Set>
constexpr SettingSlider SliderFor(std::int32_t control, SettingRange range, std::int32_t text = 0,
                                  std::u16string (*describe)(std::int32_t) = nullptr) {
    return {control,
            range,
            [](const CSystemInf& settings) { return static_cast<std::int32_t>((settings.*Get)()); },
            [](CSystemInf& settings, std::int32_t value) {
                (settings.*Set)(static_cast<decltype((CSystemInf{}.*Get)())>(value));
            },
            text,
            describe};
}

/// Radio buttons for the values 0, 1, 2 and so on.
struct SettingChoice {
    std::span<const std::int32_t> controls;
    std::uint32_t (*get)(const CSystemInf& settings) = nullptr;
    void (*set)(CSystemInf& settings, std::uint32_t value) = nullptr;
};

/// An icon and a text for the top of a controller's page; hidden until ShowDeviceWarning.
DialogPart DeviceWarning();

class CSettingPage : public DialogHandler {
public:
    struct Tables {
        std::span<const SettingCheck> checks;
        std::span<const SettingSlider> sliders;
        SettingChoice choice;
        std::span<const SSettingHelpEntry> help;
    };
    CSettingPage(SSettingWork& work, const Tables& tables) : m_work(work), m_tables(tables) {}

protected:
    void OnInit(Dialog& page) override;
    void OnClick(DialogControl& control) override;
    void OnScroll(DialogControl& control) override;
    void OnHover(DialogControl& control, bool inside) override;
    /// After the page was filled and after each change: what can be used now.
    virtual void UpdateEnabled(Dialog&) {}
    void Changed(Dialog& page);

    /// Tells the player when he has chosen another kind of controller than the page's. The page works all the same.
    void ShowDeviceWarning(Dialog& page, SettingDevice device) const;
    static void EnableAll(Dialog& page, std::span<const std::int32_t> controls, bool enabled);

    SSettingWork& m_work;

private:
    void Describe(Dialog& page, const SettingSlider& slider) const;

    Tables m_tables;
};

std::u16string DescribeSeconds(std::int32_t milliseconds);
std::u16string DescribeNumber(std::int32_t value);
