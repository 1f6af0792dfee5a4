#include "BootSettingDialog.h"

#include <algorithm>
#include <optional>

#include "AppStrings.h"
#include "HelpField.h"
#include "MsgBox.h"
#include "SettingDialog.h"
#include "dialogs/DialogRun.h"
#include "text/Format.h"
#include "window/GameWindow.h"

namespace {

constexpr std::int32_t Lists[] = {1286, 1294, 1287, 1288, 1295, 1293};  // by BootList
constexpr std::int32_t HardwareTransform = 1188, Mipmap = 1191, VerticalSync = 1291, NotAgain = 1292;
constexpr std::int32_t Environment = 1289, HelpText = 1307;

constexpr SSettingHelpEntry Help[] = {
    {{1286},
     u"使用的螢幕與3D裝置設定。\n\n使用全螢幕模式時，會顯示在指定的螢幕上（多螢幕模式）。\n在非指定的螢幕下，視窗移動中"
     u"畫面更新的速度會變慢。"},
    {{1294},
     u"設定裝置的基本動作模式。\n\n『HAL』\nHardware（裝置）使用的描畫。可進行高速描畫。\n\n『REF』\nSoftware（處理器）"
     u"使用的描畫。用非常低速的方式。"},
    {{1287}, u"設定遊戲畫面的表示方式。\n\n全螢幕模式的狀態，指定畫面的顏色設定。"},
    {{1288}, u"顯示的色數設定。\n\n使用32bit畫面會比較漂亮，但是會佔用更多的顯示記憶體。"},
    {{1295},
     u"擴大縮小的畫質平滑表示設定。\n\n『無』\n擴大中的畫面以馬賽克表示、採用最高速描畫。\n\n『bilinear』\n標準的方法。"
     u"\n\n『異方性』\n使用比Bilinear精細的處理方式。倍率越高精度越大，電腦的負荷也會加重。"},
    {{1293},
     u"3D物件的Polygon邊界平滑顯示的設定。\n\n倍率越高平滑顯示也會越精緻，電腦的負荷也會加重。\n會使用更多的顯示記憶體"
     u"。\n\n當無法進行正常描畫的狀態時，請設定為「無」。"},
    {{1188},
     u"利用3D設備來進行頂點的光源處理。\n\n這個機能使用可以讓3D物件的表示高速化。\n無法正常顯示時，請關閉本項目。\n\n無"
     u"法使用3D設備的時候，將會由CPU直接進行處理。"},
    {{1191},
     u"使用Mipmap。\n\n使用這個機能可以讓縮小時的畫質平滑顯示。\n\n使用這個機能會花費更多的顯示記憶體\n無法正常顯示的情"
     u"況，請移除本項目。"},
    {{1291}, u"螢幕的更新頻率。\n\n遊戲畫面的閃爍會減少，更新率將參照螢幕的更新頻率。"},
    {{1292}, u"下次開始遊戲時，使用與目前相同的設定直接開始遊戲。"},
    {{IDOK}, u"開始遊戲。"},
    {{IDCANCEL}, u"『Kestrova』結束。"},
    {{1289}, u"顯示環境設定。\n\n可以針對遊戲進行各種細部的設定。"},
};

const DialogTemplate& Template() {
    using namespace DialogParts;
    static const DialogTemplate source{
        205,
        {},
        Column({Grid(2, {Text(u"螢幕(&D) :"), Combo(Lists[0]), Text(u"裝備種類(&T) :"), Combo(Lists[1]),
                         Text(u"畫面模式(&S)"), Combo(Lists[2]), Text(u"畫像的色數(&C)"), Combo(Lists[3]),
                         Text(u"畫像的補間方式(&X)"), Combo(Lists[4]), Text(u"Anti-aliasing(&A)"), Combo(Lists[5])}),
                Row({Check(HardwareTransform, u"HardwareT&&L(&L)"), Check(Mipmap, u"Mipmap(&M)"),
                     Check(VerticalSync, u"垂直同步(&Y)")}),
                Group(u"說明", {Control(PartKind::Note, HelpText).Sized(520, 175)}),
                Check(NotAgain, u"下次不顯示此視窗(&W)"),
                Row({PushButton(Environment, u"環境設定(&E)"), Text({}).Filling(),
                     PushButton(IDOK, u"遊戲啟動").Sized(110), PushButton(IDCANCEL, u"結束").Sized(90)})})};
    return source;
}

class CBootSettingDialog final : public DialogHandler {
public:
    CBootSettingDialog(const CDeviceInfoList& devices, SBootMode& setting)
        : m_setting(setting), m_selection(devices, setting), m_dialog(Template(), *this), m_help(m_dialog, HelpText) {
        LogPrint(Here(), LogType::Information,
                 m_selection.IsPreviousChoice() ? u"選擇與上次相同的設定。\n" : u"選擇使用新的設定。\n");
        m_dialog.Control(HardwareTransform).Check(m_setting.device.hardwareTransform);
        m_dialog.Control(Mipmap).Check(m_setting.device.mipmap);
        m_dialog.Control(VerticalSync).Check(m_setting.device.verticalSync);
        ShowLists();
    }
    bool Run() {
        const std::optional<std::int32_t> answer = RunDialog(m_dialog);
        return answer ? *answer == IDOK : Accept();
    }
    /// Where the player left the dialog; nothing when nobody saw it.
    std::optional<POINT> GetCentre() const { return m_centre; }

private:
    void OnInit(Dialog& dialog) override {
        dialog.SetTitle(Format(u"%s - 啟動設定", ProductTitle));
        m_shownByChoice = TheSystemInf.IsShowBootDialog();
        if (!m_shownByChoice) {
            OnCommand(dialog, IDOK);
        }
    }
    void OnSelect(DialogControl& list) override {
        const auto* const changed = std::ranges::find(Lists, list.GetId());
        m_selection.Select(static_cast<BootList>(changed - Lists), static_cast<std::size_t>(list.GetSelected()));
        ShowLists();
    }
    void OnClick(DialogControl& control) override {
        const bool wasShown = TheSystemInf.IsShowBootDialog();
        if (control.GetId() == Environment && SettingDialogRun() && TheSystemInf.IsShowBootDialog() != wasShown) {
            m_dialog.Control(NotAgain).Check(!TheSystemInf.IsShowBootDialog());  // it can be chosen there too
        }
    }
    void OnCommand(Dialog& dialog, std::int32_t id) override {
        if (id == IDCANCEL || Accept()) {
            dialog.End(id);
        }
    }
    void OnHover(DialogControl& control, bool inside) override { m_help.Hover(Help, control.GetId(), inside); }
    void OnTimer(Dialog&, std::int32_t /*timer*/) override { m_help.Clear(); }

    void ShowLists() {
        for (std::size_t n = 0; n < std::size(Lists); ++n) {
            const BootList list{static_cast<std::uint8_t>(n)};
            std::vector<std::u16string> entries;
            for (const SBootOption& option : m_selection.GetOptions(list)) {
                entries.push_back(option.text);
            }
            DialogControl& control = m_dialog.Control(Lists[n]);
            control.Enable(!entries.empty());
            control.SetEntries(entries.empty() ? std::vector<std::u16string>{u"無法選擇"} : std::move(entries));
            control.Select(static_cast<std::int32_t>(m_selection.GetSelected(list)));
        }
        m_dialog.Control(HardwareTransform).Enable(m_selection.CanChooseHardwareTransform());
        m_dialog.Control(Mipmap).Enable(m_selection.CanChooseMipmap());
        m_dialog.Control(IDOK).Enable(m_selection.CanStart());
    }

    /// False when the choice doesn't work.
    bool Accept() {
        if (!m_selection.CanStart()) {
            MsgBox(MB_ICONEXCLAMATION, u"指定的模式無法正常啟動。");
            TheSystemInf.SetShowBootDialog(true);
            return false;
        }
        m_selection.Store(m_setting);
        m_setting.device.hardwareTransform = m_dialog.Control(HardwareTransform).IsChecked();
        m_setting.device.mipmap = m_dialog.Control(Mipmap).IsChecked();
        m_setting.device.verticalSync = m_dialog.Control(VerticalSync).IsChecked();
        m_centre = m_dialog.GetCentre();
        if (m_shownByChoice) {
            const bool notAgain = m_dialog.Control(NotAgain).IsChecked();
            if (notAgain) {
                MsgBox(MB_ICONINFORMATION,
                       u"「下次不要顯示這個視窗」的設定有效。\n\n如果下次還要顯示這個視窗\n"
                       u"「環境設定」→「其他」→「啟動時顯示設定視窗」\n勾選上述的項目即可。");
            }
            TheSystemInf.SetShowBootDialog(!notAgain);
        }
        return true;
    }

    SBootMode& m_setting;
    CBootSelection m_selection;
    bool m_shownByChoice = false;  ///< Else it only appears because the last choice doesn't work.
    std::optional<POINT> m_centre;
    Dialog m_dialog;
    CHelpField m_help;
};

}  // namespace

bool BootSettingDialogRun(const IDirect3D9& direct3D, SBootMode& setting, CDeviceInfoList& devices, POINT& centre) {
    devices.Enumerate(direct3D, setting.width, setting.height, setting.pixelShaderLimit, setting.vertexShaderLimit,
                      BootDeviceCapsTest);
    if (devices.GetCount() == 0) {
        MsgBox(MB_ICONEXCLAMATION, u"因為找不到可用的3D設備，遊戲無法正常啟動。\n關閉應用程式。");
        return false;
    }
    CBootSettingDialog dialog(devices, setting);
    if (!dialog.Run()) {
        return false;
    }
    const POINT window = TheSystemInf.GetWindowPos();
    centre = dialog.GetCentre().value_or(
        POINT{window.x + GameWindow::ClientWidth / 2, window.y + GameWindow::ClientHeight / 2});
    return true;
}
