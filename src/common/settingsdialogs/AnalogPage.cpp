#include <algorithm>

#include "SettingPage.h"
#include "SettingPages.h"
#include "dx/360Controller.h"

namespace {

constexpr std::int32_t JoystickChoice = 1180, Reset = 1289, LiveTimer = 102;
constexpr std::int32_t TriggerEnd = 1369, TriggerCentre = 1368;
constexpr std::uint32_t LiveInterval = 10;  // ms
constexpr std::int32_t PadRange = 32767;

/// Of the two sliders, `negative` stands on the left. Its right end means the stick's centre.
struct AxisControls {
    std::int32_t label, positive, negative;
    std::u16string_view joystickText, padText;  ///< `padText` is empty for an axis that pads don't have.
};
/// By axis.
constexpr AxisControls Axes[] = {
    {1360, 1344, 1345, u"X軸(&X) :", u"左StickＸ軸(&X) :"},
    {1361, 1346, 1347, u"Y軸(&Y) :", u"左StickＹ軸(&Y) :"},
    {1362, 1348, 1349, u"Z軸(&Z) :", {}},
    {1363, 1350, 1351, u"X回轉(&A) :", u"右StickＸ軸(&A) :"},
    {1364, 1352, 1353, u"Y回轉(&B) :", u"右StickＹ軸(&B) :"},
    {1365, 1354, 1355, u"Z回轉(&C) :", {}},
    {1366, 1356, 1357, u"Trigger１(&1) :", u"LT(&1) :"},
    {1367, 1358, 1359, u"Trigger２(&2) :", u"RT(&2) :"},
};
constexpr std::size_t FirstTrigger = 6;

constexpr SSettingHelpEntry JoystickHelp[] = {
    {{1360}, u"設定Ｘ軸的無視範圍。"},
    {{1344},
     u"設定X軸的正方向的無視範圍。\nGameController在輸入X軸正方向之後放開，這個狀態下會繼續往外側緩緩地移動。\n"},
    {{1345},
     u"設定X軸的負方向的無視範圍。\nGameController在輸入X軸負方向之後放開，這個狀態下會繼續往外側緩緩地移動。\n"},
    {{1361}, u"設定Y軸的無視範圍。"},
    {{1346},
     u"設定Y軸的正方向的無視範圍。\nGameController在輸入Y軸正方向之後放開，這個狀態下會繼續往外側緩緩地移動。\n"},
    {{1347},
     u"設定Y軸的負方向的無視範圍。\nGameController在輸入Y軸負方向之後放開，這個狀態下會繼續往外側緩緩地移動。\n"},
    {{1362}, u"設定Z軸的無視範圍。"},
    {{1348},
     u"設定Z軸的正方向的無視範圍。\nGameController在輸入Z軸正方向之後放開，這個狀態下會繼續往外側緩緩地移動。\n"},
    {{1349},
     u"設定Z軸的負方向的無視範圍。\nGameController在輸入Z軸負方向之後放開，這個狀態下會繼續往外側緩緩地移動。\n"},
    {{1363}, u"設定Ｘ軸迴轉的無視範圍。"},
    {{1350},
     u"設定X軸迴轉的正方向的無視範圍。\nGameController在輸入X軸正方向迴轉之後放開，這個狀態下會繼續往外側緩緩地移動。"
     u"\n"},
    {{1351},
     u"設定X軸迴轉的負方向的無視範圍。\nGameController在輸入X軸負方向迴轉之後放開，這個狀態下會繼續往外側緩緩地移動。"
     u"\n"},
    {{1364}, u"設定Y軸迴轉的無視範圍。"},
    {{1352},
     u"設定Y軸迴轉的正方向的無視範圍。\nGameController在輸入Y軸正方向迴轉之後放開，這個狀態下會繼續往外側緩緩地移動。"
     u"\n"},
    {{1353},
     u"設定Y軸迴轉的負方向的無視範圍。\nGameController在輸入Y軸負方向迴轉之後放開，這個狀態下會繼續往外側緩緩地移動。"
     u"\n"},
    {{1365}, u"設定Z軸迴轉的無視範圍。"},
    {{1354},
     u"設定Z軸迴轉的正方向的無視範圍。\nGameController在輸入Z軸正方向迴轉之後放開，這個狀態下會繼續往外側緩緩地移動。"
     u"\n"},
    {{1355},
     u"設定Z軸迴轉的負方向的無視範圍。\nGameController在輸入Z軸負方向迴轉之後放開，這個狀態下會繼續往外側緩緩地移動。"
     u"\n"},
    {{1366}, u"設定Trigger１的無視範圍。"},
    {{1356},
     u"設定Trigger１的正方向無視範圍。\nGameController的Trigger１在輸入正方向之後放開，這個狀態下會繼續往外側緩緩地移動"
     u"。\n"},
    {{1357},
     u"設定Trigger１的負方向無視範圍。\nGameController的Trigger１在輸入負方向之後放開，這個狀態下會繼續往外側緩緩地移動"
     u"。\n"},
    {{1367}, u"設定Trigger2的無視範圍。"},
    {{1358},
     u"設定Trigger２的正方向無視範圍。\nGameController的Trigger２在輸入正方向之後放開，這個狀態下會繼續往外側緩緩地移動"
     u"。\n"},
    {{1359},
     u"設定Trigger２的負方向無視範圍。\nGameController的Trigger２在輸入負方向之後放開，這個狀態下會繼續往外側緩緩地移動"
     u"。\n"},
    {{1180}, u"設定使用的GameController。"},
    {{1289}, u"將設定使用的GameController返回到初期的設定。"},
};

constexpr SSettingHelpEntry PadHelp[] = {
    {{1360}, u"設定左StickＸ軸的無視範圍。"},
    {{1344},
     u"設定左StickＸ軸的正方向無視範圍。GameController左Stick的Ｘ軸在輸入正方向之後放開，這個狀態下會繼續往外側緩緩地移"
     u"動。"},
    {{1345},
     u"設定左StickＸ軸的負方向無視範圍。GameController左Stick的Ｘ軸在輸入負方向之後放開，這個狀態下會繼續往外側緩緩地移"
     u"動。"},
    {{1361}, u"設定左StickＹ軸的無視範圍。"},
    {{1346},
     u"設定左StickＹ軸的正方向DeadZone。GameController左Stick的Ｙ軸在輸入正方向之後放開，這個狀態下會繼續往外側緩緩地移"
     u"動。"},
    {{1347},
     u"設定左StickＹ軸的負方向無視範圍。GameController左Stick的Ｙ軸在輸入負方向之後放開，這個狀態下會繼續往外側緩緩地移"
     u"動。"},
    {{1363}, u"設定右StickＸ軸的無視範圍。"},
    {{1350},
     u"設定右StickＸ軸的正方向無視範圍。GameController右Stick的Ｘ軸在輸入正方向之後放開，這個狀態下會繼續往外側緩緩地移"
     u"動。"},
    {{1351},
     u"設定右StickＸ軸的負方向無視範圍。GameController右Stick的Ｘ軸在輸入負方向之後放開，這個狀態下會繼續往外側緩緩地移"
     u"動。"},
    {{1364}, u"設定右StickＹ軸的無視範圍。"},
    {{1352},
     u"設定右StickＹ軸的正方向無視範圍。GameController右Stick的Ｙ軸在輸入正方向之後放開，這個狀態下會繼續往外側緩緩地移"
     u"動。"},
    {{1353},
     u"設定右StickＹ軸的負方向無視範圍。GameController右Stick的Ｙ軸在輸入負方向之後放開，這個狀態下會繼續往外側緩緩地移"
     u"動。"},
    {{1366}, u"設定ＬＴ（左Trigger）的無視範圍。"},
    {{1356},
     u"設定ＬＴ（左Trigger）的無視範圍。GameController的ＬＴ（左Trigger）輸入方向之後放開，這個狀態下會繼續往外側緩緩地"
     u"移動。"},
    {{1367}, u"設定ＲＴ（右Trigger）的無視範圍。"},
    {{1358},
     u"設定ＲＴ（右Trigger）的無視範圍。GameController的ＲＴ（右Trigger）輸入方向之後放開，這個狀態下會繼續往外側緩緩地"
     u"移動。"},
    {{1180}, u"選擇要設定的GameController。"},
    {{1289}, u"將選擇好要進行設定的GameController恢復到初期的狀態。"},
};

DialogPart Ends(DialogPart left, DialogPart right) {
    using namespace DialogParts;
    return Row({std::move(left), Text({}).Filling(), std::move(right)}).Filling();
}

const DialogTemplate& Template() {
    using namespace DialogParts;
    static const DialogTemplate source = [] {
        Parts cells;
        for (std::size_t axis = 0; axis < std::size(Axes); ++axis) {
            const AxisControls& controls = Axes[axis];
            if (axis == 0) {
                cells.insert(cells.end(),
                             {Text({}), Ends(Text(u"最大"), Text(u"中心")), Ends(Text(u"中心"), Text(u"最大"))});
            } else if (axis == FirstTrigger) {
                cells.insert(cells.end(), {Text({}), Ends(Label(TriggerEnd, u"最大"), Label(TriggerCentre, u"中心")),
                                           Ends(Text(u"中心"), Text(u"最大"))});
            }
            cells.insert(cells.end(), {Label(controls.label, controls.joystickText), Slider(controls.negative),
                                       Slider(controls.positive)});
        }
        return DialogTemplate{222,
                              {},
                              Column({DeviceWarning(), Row({Combo(JoystickChoice)}), Grid(3, std::move(cells)),
                                      Row({PushButton(Reset, u"重置現在的Controller(&R)")})})};
    }();
    return source;
}

class CAnalogPage final : public CSettingPage {
public:
    CAnalogPage(SSettingWork& work, SettingDevice device)
        : CSettingPage(
              work,
              {{}, {}, {}, device == SettingDevice::Pad ? std::span<const SSettingHelpEntry>(PadHelp) : JoystickHelp}),
          m_isPad(device == SettingDevice::Pad),
          m_range(m_isPad ? PadRange : JoystickState::AxisRange) {}

private:
    void OnInit(Dialog& page) override {
        ShowDeviceWarning(page, m_isPad ? SettingDevice::Pad : SettingDevice::Joystick);
        page.Control(JoystickChoice).Show(!m_isPad);
        page.Control(JoystickChoice).SetEntries(m_work.joystickNames);
        page.Control(JoystickChoice).Select(0);
        for (const AxisControls& axis : Axes) {
            page.Control(axis.positive).SetRange(m_range, m_range / 16);
            page.Control(axis.negative).SetRange(m_range, m_range / 16);
        }
        if (m_isPad) {
            NameAxesOfPad(page);
        }
        ShowDeadZones(page);
        page.StartTimer(LiveTimer, LiveInterval);
    }
    void OnScroll(DialogControl& slider) override {
        for (std::uint32_t axis = 0; axis < std::size(Axes); ++axis) {
            if (slider.GetId() == Axes[axis].positive) {
                MayFail(Setting().SetDeadZone(axis, true, slider.GetPosition()));
            } else if (slider.GetId() == Axes[axis].negative) {
                MayFail(Setting().SetDeadZone(axis, false, m_range - slider.GetPosition()));
            }
        }
        Changed(slider.GetOwner());
    }
    void OnClick(DialogControl& control) override {
        Setting().Reset();
        ShowDeadZones(control.GetOwner());
    }
    void OnSelect(DialogControl& list) override {
        m_joystick = static_cast<std::size_t>(std::max(list.GetSelected(), 0));
        ShowDeadZones(list.GetOwner());
    }
    void OnTimer(Dialog& page, std::int32_t /*timer*/) override {
        if (!page.IsActive()) {
            return;
        }
        const std::array<std::int32_t, std::size(Axes)> values = m_isPad ? ReadPad() : ReadJoystick();
        for (std::size_t axis = 0; axis < values.size(); ++axis) {
            page.Control(Axes[axis].positive).SetLiveRange(0, std::max(values[axis], 0));
            page.Control(Axes[axis].negative).SetLiveRange(m_range - std::max(-values[axis], 0), m_range);
        }
    }

    CAnalogKeySetting& Setting() { return m_isPad ? m_work.analog.GetPad() : m_work.analog.GetJoystick(m_joystick); }

    void ShowDeadZones(Dialog& page) {
        for (std::uint32_t axis = 0; axis < std::size(Axes); ++axis) {
            page.Control(Axes[axis].positive).SetPosition(Setting().GetDeadZone(axis, true));
            page.Control(Axes[axis].negative).SetPosition(m_range - Setting().GetDeadZone(axis, false));
        }
    }
    static void NameAxesOfPad(Dialog& page) {
        for (std::size_t axis = 0; axis < std::size(Axes); ++axis) {
            const AxisControls& controls = Axes[axis];
            page.Control(controls.label).SetText(controls.padText);
            page.Control(controls.label).Show(!controls.padText.empty());
            page.Control(controls.positive).Show(!controls.padText.empty());
            page.Control(controls.negative).Show(!controls.padText.empty() && axis < FirstTrigger);
        }
        page.Control(TriggerEnd).Show(false);
        page.Control(TriggerCentre).Show(false);
    }
    std::array<std::int32_t, std::size(Axes)> ReadJoystick() {
        JoystickState state;
        m_work.joysticks[m_joystick].ReadState(state);
        return state.axes;
    }
    std::array<std::int32_t, std::size(Axes)> ReadPad() {
        m_pad.Update(LiveInterval, false);
        const SGamePadState& state = m_pad.GetState();
        return {state.leftX, state.leftY, 0, state.rightX, state.rightY, 0, state.leftTrigger, state.rightTrigger};
    }

    bool m_isPad;
    std::int32_t m_range;
    std::size_t m_joystick = 0;
    C360Controller m_pad;
};

}  // namespace

SSettingPageSource AnalogPage(SettingDevice device) {
    return {&Template(), [device](SSettingWork& work) { return std::make_unique<CAnalogPage>(work, device); }};
}
