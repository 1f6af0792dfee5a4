#include <algorithm>

#include "SettingPage.h"
#include "SettingPages.h"
#include "dx/360Controller.h"

namespace {

constexpr std::uint32_t TestTime = 1000;  // ms
constexpr std::int32_t StrengthSteps = 10;

constexpr SSettingHelpEntry Help[] = {
    {{1318}, u"不使用GameController\n"},
    {{1319}, u"使用對應DirectInput 的GameController。\n\n標準的GameController就是這種類型。"},
    {{1320},
     u"使用對應XInput 的GameController。\n\n可以使用震動的機能。\n\n可以使用 Xbox 360 controller for Windows。"},
    {{1323}, u"接受來自Slider的輸入。\n"},
    {{1342, 1182}, u"設定使用振動機能的GameController。\n\n使用無振動機能的GameController時，無視此設定。"},
    {{1332}, u"設定遊戲中使用高週波震動的機能。\n"},
    {{1333}, u"設定遊戲中使用低週波震動的機能。\n"},
    {{1334},
     u"為了控制GameController的震動功能，進行相關的設定。\n\n為了控制震動，將在此的設定傳送到GameController。\n"},
    {{1180}, u"設定高周波振動用的Force Feedback。\n"},
    {{1181}, u"設定低周波振動用的Force Feedback。\n"},
    {{1335}, u"設定震動的強度。\n"},
    {{1337, 1338}, u"設定高周波震動的強度。\n"},
    {{1339, 1340}, u"設定低周波震動的強度。\n"},
    {{1341, 1298}, u"振動機能（Force Feedback）實際動作測試。"},
    {{1321},
     u"振動機能（Vibration Feedback）使用。\n\n沒有振動機能（Vibration Feedback）的GameController，無視此設定。"},
    {{1289}, u"振動機能（Vibration Feedback）實際動作測試。"},
    {{1336, 1343, 1344}, u"設定震動的強度。\n"},
};

// The kind of controller.

constexpr std::int32_t Kinds[] = {1318, 1319, 1320};
constexpr SettingChoice Kind{
    Kinds, [](const CSystemInf& settings) { return settings.GetControllerType(); },
    [](CSystemInf& settings, std::uint32_t kind) { settings.SetControllerType(static_cast<std::uint8_t>(kind)); }};

const DialogTemplate& KindTemplate() {
    using namespace DialogParts;
    static const DialogTemplate source{
        216,
        {},
        Column({Group(u"使用GameController的種類", {Radio(Kinds[0], u"無使用(&N)"), Radio(Kinds[1], u"DirectInput(&T)"),
                                                    Radio(Kinds[2], u"XInput(&X)")})})};
    return source;
}

// Joysticks that vibrate. The two motors are set and tried in the same way.

constexpr std::int32_t JoystickChoice = 1182;
constexpr SettingCheck JoystickChecks[] = {
    CheckFor<&CSystemInf::IsSliderInputAccepted, &CSystemInf::SetSliderInputAccepted>(1323),
};
constexpr SettingSlider JoystickSliders[] = {
    SliderFor<&CSystemInf::GetDiHighFreqStrength, &CSystemInf::SetDiHighFreqStrength>(1337, {0, 100, StrengthSteps},
                                                                                      1338, DescribeNumber),
    SliderFor<&CSystemInf::GetDiLowFreqStrength, &CSystemInf::SetDiLowFreqStrength>(1339, {0, 100, StrengthSteps}, 1340,
                                                                                    DescribeNumber),
};

struct MotorControls {
    std::int32_t mode, slider, strength, test;
    std::uint32_t (CSystemInf::*getMode)() const;
    void (CSystemInf::*setMode)(std::uint32_t mode);
};
constexpr MotorControls Motors[] = {
    {1180, 1337, 1338, 1341, &CSystemInf::GetDiHighFreqMode, &CSystemInf::SetDiHighFreqMode},
    {1181, 1339, 1340, 1298, &CSystemInf::GetDiLowFreqMode, &CSystemInf::SetDiLowFreqMode},
};
constexpr std::int32_t FirstMotorTimer = 100;

const DialogTemplate& JoystickTemplate() {
    using namespace DialogParts;
    static const DialogTemplate source{
        220,
        {},
        Column(
            {DeviceWarning(), Check(1323, u"接受來自Slider的輸入(&S)"),
             Group(u"振動（Force Feedback）",
                   {Row({Label(1342, u"振動(&A):"), Combo(JoystickChoice)}),
                    Grid(5, {Text({}), Label(1334, u"Force effect"), Label(1335, u"強"), Text({}), Text({}),
                             Label(1332, u"高周波振動(&H)"), Combo(1180), Slider(1337), Control(PartKind::Value, 1338),
                             PushButton(1341, u"TEST"), Label(1333, u"低周波振動(&L):"), Combo(1181), Slider(1339),
                             Control(PartKind::Value, 1340), PushButton(1298, u"TEST")})})})};
    return source;
}

class CJoystickPage final : public CSettingPage {
public:
    explicit CJoystickPage(SSettingWork& work) : CSettingPage(work, {JoystickChecks, JoystickSliders, {}, Help}) {}

private:
    void OnInit(Dialog& page) override {
        ShowDeviceWarning(page, SettingDevice::Joystick);
        std::vector<std::u16string> joysticks{u"無"};
        joysticks.insert(joysticks.end(), m_work.joystickNames.begin(), m_work.joystickNames.end());
        page.Control(JoystickChoice).SetEntries(std::move(joysticks));
        page.Control(JoystickChoice).Select(static_cast<std::int32_t>(m_work.settings.GetDiVibrationEffect()));
        for (const MotorControls& motor : Motors) {
            page.Control(motor.mode)
                .SetEntries({u"無", std::u16string(ForceAxisModeName(ForceAxis::ConstantX)),
                             std::u16string(ForceAxisModeName(ForceAxis::ConstantY))});
            page.Control(motor.mode).Select(static_cast<std::int32_t>((m_work.settings.*motor.getMode)()));
        }
        CSettingPage::OnInit(page);
    }
    void OnDestroy(Dialog&) override { StopAll(); }

    void OnSelect(DialogControl& list) override {
        const auto selected = static_cast<std::uint32_t>(std::max(list.GetSelected(), 0));
        const auto* const motor = std::ranges::find(Motors, list.GetId(), &MotorControls::mode);
        if (motor != std::end(Motors)) {
            (m_work.settings.*motor->setMode)(selected);
        } else {
            m_work.settings.SetDiVibrationEffect(selected);
        }
        Changed(list.GetOwner());
    }
    void OnClick(DialogControl& control) override {
        const auto* const motor = std::ranges::find(Motors, control.GetId(), &MotorControls::test);
        if (motor == std::end(Motors)) {
            CSettingPage::OnClick(control);
            return;
        }
        const auto number = static_cast<std::int32_t>(motor - Motors);
        control.GetOwner().StartTimer(FirstMotorTimer + number, TestTime);
        Test(number == 0);
    }
    void OnTimer(Dialog& page, std::int32_t timer) override {
        StopAll();
        page.StopTimer(timer);
    }
    void UpdateEnabled(Dialog& page) override {
        const bool chosen = m_work.settings.GetDiVibrationEffect() != 0;
        EnableAll(page, std::array{1332, 1333, 1334, 1335}, chosen);
        for (const MotorControls& motor : Motors) {
            page.Control(motor.mode).Enable(chosen);
            EnableAll(page, std::array{motor.slider, motor.strength, motor.test},
                      chosen && (m_work.settings.*motor.getMode)() != 0);
        }
    }

    void Test(bool high) {
        const CSystemInf& settings = m_work.settings;
        const std::uint32_t number = settings.GetDiVibrationEffect();
        if (number == 0 || number > m_work.joysticks.size()) {
            return;
        }
        constexpr std::int32_t PerPercent = CJoyStick::ForceLimit / 100;
        CJoyStick& joystick = m_work.joysticks[number - 1];
        MayFail(joystick.SetForceAxes(ForceAxis{settings.GetDiHighFreqMode()}, ForceAxis{settings.GetDiLowFreqMode()}));
        joystick.SetVibration(high ? static_cast<std::int32_t>(settings.GetDiHighFreqStrength()) * PerPercent : 0,
                              high ? 0 : static_cast<std::int32_t>(settings.GetDiLowFreqStrength()) * PerPercent,
                              TestTime);
        joystick.UpdateForce();
    }
    void StopAll() {
        for (CJoyStick& joystick : m_work.joysticks) {
            joystick.SetVibration(0, 0, 0);
            joystick.UpdateForce();
        }
    }
};

// The pad.

constexpr std::int32_t PadTest = 1289, PadTimer = 102;
constexpr SettingCheck PadChecks[] = {CheckFor<&CSystemInf::IsXiVibration, &CSystemInf::SetXiVibration>(1321)};
constexpr SettingSlider PadSliders[] = {
    SliderFor<&CSystemInf::GetXiVibrationStrength, &CSystemInf::SetXiVibrationStrength>(1343, {0, 100, StrengthSteps},
                                                                                        1344, DescribeNumber),
};

const DialogTemplate& PadTemplate() {
    using namespace DialogParts;
    static const DialogTemplate source{
        221,
        {},
        Column({DeviceWarning(),
                Group(u"振動（Vibration Feedback）",
                      {Check(1321, u"振動(&V)"), Row({Label(1336, u"強:"), Slider(1343), Control(PartKind::Value, 1344),
                                                      PushButton(PadTest, u"TEST")})})})};
    return source;
}

class CPadPage final : public CSettingPage {
public:
    explicit CPadPage(SSettingWork& work) : CSettingPage(work, {PadChecks, PadSliders, {}, Help}) {}

private:
    void OnInit(Dialog& page) override {
        ShowDeviceWarning(page, SettingDevice::Pad);
        CSettingPage::OnInit(page);
    }
    void OnDestroy(Dialog&) override { ThePad.SetVibration(0, 0, 0); }
    void OnClick(DialogControl& control) override {
        if (control.GetId() != PadTest) {
            CSettingPage::OnClick(control);
            return;
        }
        control.GetOwner().StartTimer(PadTimer, TestTime);
        const auto strength = static_cast<std::uint16_t>(m_work.settings.GetXiVibrationStrength() * 65535 / 100);
        ThePad.SetVibration(strength, strength, TestTime);
    }
    void OnTimer(Dialog& page, std::int32_t timer) override {
        ThePad.SetVibration(0, 0, 0);
        page.StopTimer(timer);
    }
    void UpdateEnabled(Dialog& page) override {
        EnableAll(page, std::array{1336, 1343, 1344, PadTest}, m_work.settings.IsXiVibration());
    }
};

}  // namespace

SSettingPageSource ControllerKindPage() {
    return {&KindTemplate(), [](SSettingWork& work) {
                return std::make_unique<CSettingPage>(work, CSettingPage::Tables{{}, {}, Kind, Help});
            }};
}

SSettingPageSource JoystickPage() {
    return {&JoystickTemplate(), [](SSettingWork& work) { return std::make_unique<CJoystickPage>(work); }};
}

SSettingPageSource PadPage() {
    return {&PadTemplate(), [](SSettingWork& work) { return std::make_unique<CPadPage>(work); }};
}
