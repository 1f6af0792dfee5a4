#include "SettingDialog.h"

#include "InputSetup.h"
#include "MainWindow.h"
#include "MsgBox.h"
#include "SettingGroups.h"
#include "SettingPages.h"
#include "soundcontrol/SndManager.h"
#include "soundcontrol/SoundControl.h"
#include "soundcontrol/VoiceFade.h"
#include "tasksystem/TaskControler.h"
#include "text/Format.h"
#include "user/MixerHandy.h"

namespace {

bool Ask(std::u16string_view question, std::uint32_t defaultButton = 0) {
    return MsgBox(MB_YESNO | MB_ICONQUESTION | defaultButton, u"%s", question) == IDYES;
}

/// "No" is the default button: Enter alone gives nothing up.
bool AskToLose(std::u16string_view question) {
    return Ask(question, MB_DEFBUTTON2);
}

struct PageRow {
    std::int32_t id, parent;
    std::u16string_view title;
    SSettingPageSource source;
    bool canReset = true;
};

/// In the order of the tree.
std::vector<SSettingPageEntry> MakePages(SSettingWork& work) {
    namespace Id = SettingPageId;
    const PageRow rows[] = {
        {Id::Sound, -1, u"Sound", SoundPage()},
        {Id::Characters, -1, u"角色", CharacterPage()},
        {Id::Text, -1, u"文字", TextPage()},
        {Id::Mouse, -1, u"Mouse", MousePage()},
        {Id::Controller, -1, u"GameController", ControllerKindPage()},
        {Id::Joystick, Id::Controller, u"DirectInput", JoystickPage()},
        {Id::JoystickAnalog, Id::Joystick, u"類比輸入調整", AnalogPage(SettingDevice::Joystick)},
        {Id::Pad, Id::Controller, u"XInput", PadPage()},
        {Id::PadAnalog, Id::Pad, u"類比輸入調整", AnalogPage(SettingDevice::Pad)},
        {Id::Keys, -1, u"按鍵控制", KeyHeadingPage(), false},
        {Id::Keyboard, Id::Keys, u"鍵盤", KeyPage(SettingDevice::Keyboard)},
        {Id::JoystickKeys, Id::Keys, u"GameController(DI)", KeyPage(SettingDevice::Joystick)},
        {Id::PadKeys, Id::Keys, u"GameController(XI)", KeyPage(SettingDevice::Pad)},
        {Id::Screen, -1, u"畫面", ScreenPage()},
        {Id::Confirmation, -1, u"警告、確認", ConfirmationPage()},
        {Id::Other, -1, u"其他", OtherPage()},
    };
    std::vector<SSettingPageEntry> pages;
    for (const PageRow& row : rows) {
        pages.push_back(
            {{row.id, row.parent, row.title, row.source.dialog, [&work, make = row.source.make] { return make(work); }},
             row.canReset});
    }
    return pages;
}

class CSettingClient final : public ISettingLPClient {
public:
    explicit CSettingClient(bool preGame) : m_dialog(*this, MakePages(m_work), TheSystemInf.GetLastSettingsPage()) {
        m_work.preGame = preGame;
        m_work.dialog = &m_dialog;
    }
    CSettingLPDialog& GetDialog() { return m_dialog; }

private:
    /// A line of the mixer, as it was when the dialog opened.
    struct MixerVolume {
        CMixerHandy line;
        std::uint32_t volume = 0;
    };

    bool OnInit() override;
    void OnDestroy(std::int32_t page, bool accepted) override;
    bool OnApply() override;
    bool OnCancel(bool ask) override;
    bool OnReset(std::int32_t page) override;

    void OpenMixer();
    void OpenJoysticks();
    void ResetKeys(std::int32_t page);
    void ResetAnalog(std::int32_t page);
    static void HearSettings();

    SSettingWork m_work;
    CSystemInf m_before;  ///< When the dialog opened.
    std::vector<std::unique_ptr<MixerVolume>> m_mixer;
    bool m_ownJoystickList = false;
    CSettingLPDialog m_dialog;
};

void CSettingClient::HearSettings() {
    TheSndManager.ApplyVolumes();
    TheSndManager.ReplayPlaying();
}

bool CSettingClient::OnInit() {
    m_work.changed = false;
    m_work.settings = m_before = TheSystemInf;
    // No page shows these three, and nothing reads them.
    m_work.settings.SetTextQuality(6);
    m_work.settings.SetOtherSwitchD(true);
    m_work.settings.SetOtherSwitchE(false);
    m_work.analog.CopyFrom(TheAnalogSettings);
    ThePadVibManager.Enable(false);  // it would send its own strength over that of a test
    OpenMixer();
    OpenJoysticks();
    return KeyAssignSplitAll(m_work.keys, TheKeyAssign);
}

void CSettingClient::OpenMixer() {
    if (m_work.preGame || !SoundIsAvailable()) {
        return;
    }
    // Each Init takes another line of the kind, as long as the others are held.
    for (std::uint32_t line = CMixerHandy::CountLines(MixerLine::WaveOut); line > 0; --line) {
        auto opened = std::make_unique<MixerVolume>();
        if (!opened->line.Init(MixerLine::WaveOut) || !opened->line.GetVolume(opened->volume)) {
            LogPrint(Here(), LogType::Error, u"無法取得混音器的情報\n");
            return;
        }
        m_mixer.push_back(std::move(opened));
    }
}

void CSettingClient::OpenJoysticks() {
    m_ownJoystickList = !TheJoystickList.IsCreated();
    if (m_ownJoystickList) {
        LogHr(TheJoystickList.Create());
    }
    m_work.joystickNames.clear();
    for (std::uint32_t n = 0; n < CDI::MaxDevices; ++n) {
        const JoystickInfo* const device =
            n < TheJoystickList.GetDeviceCount() ? TheJoystickList.GetDevice(n) : nullptr;
        const bool open = device != nullptr && m_work.joysticks[n].Setup(*device);
        m_work.joystickNames.push_back(open ? Format(u"GameController %u - %s", n + 1, device->name)
                                            : Format(u"GameController %u", n + 1));
    }
}

/// The keys of all pages are merged in a table of their own first: should that fail, the game keeps those that it has.
bool CSettingClient::OnApply() {
    if (m_work.changed && m_work.settings.IsConfirmEnabled(Confirm::ApplySettings) && !SystemInfIsConfigMode() &&
        !Ask(u"是否確定要進行以上的設定？")) {
        return false;
    }
    CKeyAssignInfo keys;
    for (const CKeyAssignInfo& page : m_work.keys) {
        if (!keys.Merge(page)) {
            LogFail(E_FAIL);
            return false;
        }
    }
    TheKeyAssign = std::move(keys);
    TheAnalogSettings.CopyFrom(m_work.analog);
    for (const SSettingGroup& group : SettingGroups()) {
        TheSystemInf.CopyFrom(m_work.settings, group.settings);
    }
    return true;
}

bool CSettingClient::OnCancel(bool ask) {
    if (ask && m_work.changed && m_work.settings.IsConfirmEnabled(Confirm::CancelSettings) &&
        !AskToLose(u"是否要放棄以上所進行的設定，並離開設定畫面？")) {
        return false;
    }
    TheSystemInf.CopyFrom(m_before, HeardSettings);
    for (const std::unique_ptr<MixerVolume>& mixer : m_mixer) {
        mixer->line.SetVolume(mixer->volume);
    }
    HearSettings();
    return true;
}

bool CSettingClient::OnReset(std::int32_t page) {
    if (!AskToLose(page == AllPages ? u"是否要將所有的設定恢復到初期狀態？" : u"是否要將本頁的內容恢復到初期狀態？")) {
        return false;
    }
    const CSystemInf defaults;
    for (const SSettingGroup& group : SettingGroups()) {
        if (page == AllPages || page == group.page) {
            m_work.settings.CopyFrom(defaults, group.settings);
        }
    }
    ResetKeys(page);
    ResetAnalog(page);
    if (page == AllPages || page == SettingPageId::Sound) {
        TheSystemInf.CopyFrom(defaults, HeardSettings);
        HearSettings();
    }
    m_work.changed = true;
    return true;
}

void CSettingClient::ResetKeys(std::int32_t page) {
    constexpr std::pair<std::int32_t, bool (*)(KeyAssignPages&, const CKeyAssignInfo&)> Splits[] = {
        {SettingPageId::Keyboard, KeyAssignSplitKeyboard},
        {SettingPageId::JoystickKeys, KeyAssignSplitControllers},
        {SettingPageId::PadKeys, KeyAssignSplitXInput},
    };
    CKeyAssignInfo defaults;
    SystemInfSetDefaultKeyMap(defaults);
    for (const auto& [keys, split] : Splits) {
        if ((page == AllPages || page == keys) && !split(m_work.keys, defaults)) {
            LogFail(E_FAIL);
        }
    }
}

void CSettingClient::ResetAnalog(std::int32_t page) {
    for (std::size_t n = 0; n < CAnalogKeySettingPack::JoystickCount; ++n) {
        if (page == AllPages || page == SettingPageId::JoystickAnalog) {
            m_work.analog.GetJoystick(n).Reset();
        }
    }
    if (page == AllPages || page == SettingPageId::PadAnalog) {
        m_work.analog.GetPad().Reset();
    }
}

void CSettingClient::OnDestroy(std::int32_t page, bool accepted) {
    m_mixer.clear();
    for (CJoyStick& joystick : m_work.joysticks) {
        joystick.Release();
    }
    if (m_ownJoystickList) {
        TheJoystickList.Release();
    }
    TheSystemInf.SetLastSettingsPage(page);
    if (accepted) {
        HearSettings();
        LogHr(SettingApplyToSystem());
    } else {
        AppApplyPadSettings();  // takes back what the pages did to try out the motors
    }
}

/// The dialog beside the running game.
std::unique_ptr<CSettingClient> modeless;

}  // namespace

bool SettingDialogRun() {
    CSettingClient client(true);
    return client.GetDialog().RunModal();
}

bool SettingDialogOpenModeless() {
    if (SettingDialogIsOpen()) {
        return true;
    }
    modeless = std::make_unique<CSettingClient>(false);
    return modeless->GetDialog().OpenModeless();
}

bool SettingDialogIsOpen() {
    return modeless && modeless->GetDialog().IsOpen();
}

void SettingDialogShow(bool visible) {
    if (SettingDialogIsOpen()) {
        modeless->GetDialog().Show(visible);
    }
}

void SettingDialogClose() {
    if (modeless) {
        modeless->GetDialog().Close();
        modeless.reset();
    }
}

HRESULT SettingApplyToSystem() {
    AppApplyKeyAssign();
    AppApplyPadSettings();
    SetCursorShape(TheSystemInf.GetCursorShape());
    if (TheTaskController) {
        TRY(TheTaskController->BroadcastMessage(TaskMsg_SettingsChanged, 0));
    }
    VoiceFadeReloadSetting();

    const bool configMode = SystemInfIsConfigMode();  // in which a save would be refused
    SystemInfLeaveConfigMode();
    const HRESULT saved = SystemInfSave();
    if (configMode) {
        SystemInfEnterConfigMode();
    }
    return saved;
}
