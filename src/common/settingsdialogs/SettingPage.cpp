#include "SettingPage.h"

#include <algorithm>

#include "text/Format.h"

namespace {

constexpr std::int32_t WarningIcon = 1395, WarningText = 1394;

}  // namespace

DialogPart DeviceWarning() {
    using namespace DialogParts;
    return Row({Control(PartKind::Warning, WarningIcon).Hidden(),
                Label(WarningText, u"這個GameController無法正常使用。").Hidden()});
}

std::int32_t SettingRange::PositionOf(std::int32_t value) const {
    const std::int64_t distance = std::int64_t{std::clamp(value, least, most)} - least;
    return static_cast<std::int32_t>((distance * steps * 2 + (most - least)) / (2 * (most - least)));
}

std::int32_t SettingRange::ValueAt(std::int32_t position) const {
    return least + (most - least) * position / steps;
}

void CSettingPage::OnInit(Dialog& page) {
    for (const SettingCheck& check : m_tables.checks) {
        page.Control(check.control).Check(check.get(m_work.settings));
    }
    for (const SettingSlider& slider : m_tables.sliders) {
        DialogControl& control = page.Control(slider.control);
        control.SetRange(slider.range.steps);
        control.SetPosition(slider.range.PositionOf(slider.get(m_work.settings)));
        Describe(page, slider);
    }
    const SettingChoice& choice = m_tables.choice;
    if (choice.get != nullptr && choice.get(m_work.settings) < choice.controls.size()) {
        page.Control(choice.controls[choice.get(m_work.settings)]).Check(true);
    }
    UpdateEnabled(page);
}

void CSettingPage::OnClick(DialogControl& control) {
    const std::int32_t id = control.GetId();
    if (const auto check = std::ranges::find(m_tables.checks, id, &SettingCheck::control);
        check != m_tables.checks.end()) {
        check->set(m_work.settings, control.IsChecked());
    }
    const auto& radios = m_tables.choice.controls;
    if (const auto radio = std::ranges::find(radios, id); radio != radios.end()) {
        m_tables.choice.set(m_work.settings, static_cast<std::uint32_t>(radio - radios.begin()));
    }
    Changed(control.GetOwner());
}

void CSettingPage::OnScroll(DialogControl& control) {
    const auto slider = std::ranges::find(m_tables.sliders, control.GetId(), &SettingSlider::control);
    if (slider != m_tables.sliders.end()) {
        slider->set(m_work.settings, slider->range.ValueAt(control.GetPosition()));
        Describe(control.GetOwner(), *slider);
    }
    Changed(control.GetOwner());
}

void CSettingPage::OnHover(DialogControl& control, bool inside) {
    if (m_work.dialog != nullptr) {
        m_work.dialog->GetHelp().Hover(m_tables.help, control.GetId(), inside);
    }
}

void CSettingPage::Changed(Dialog& page) {
    m_work.changed = true;
    UpdateEnabled(page);
}

void CSettingPage::ShowDeviceWarning(Dialog& page, SettingDevice device) const {
    const bool other =
        device != SettingDevice::Keyboard && m_work.settings.GetControllerType() != static_cast<std::uint32_t>(device);
    page.Control(WarningIcon).Show(other);
    page.Control(WarningText).Show(other);
}

void CSettingPage::EnableAll(Dialog& page, std::span<const std::int32_t> controls, bool enabled) {
    for (const std::int32_t control : controls) {
        page.Control(control).Enable(enabled);
    }
}

void CSettingPage::Describe(Dialog& page, const SettingSlider& slider) const {
    if (slider.text != 0) {
        page.Control(slider.text).SetText(slider.describe(slider.get(m_work.settings)));
    }
}

std::u16string DescribeSeconds(std::int32_t milliseconds) {
    return Format(u"%.1f 秒", milliseconds / 1000.0);
}

std::u16string DescribeNumber(std::int32_t value) {
    return Format(u"%d", value);
}
