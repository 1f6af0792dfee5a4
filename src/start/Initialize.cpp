#include "Initialize.h"

#include "AppFolders.h"
#include "AppStrings.h"
#include "ExitErrorReport.h"
#include "GameCursor.h"
#include "MainWindow.h"
#include "MsgBox.h"
#include "SaveParts.h"
#include "ScriptCommands.h"
#include "SettingDialog.h"
#include "Shutdown.h"
#include "app/CheckedBlock.h"
#include "app/CrtRand.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "app/WinUtil.h"
#include "direct3d/Direct3D.h"
#include "savecontrol/GlobalSave.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "systemoption/SystemInf.h"
#include "textcontrol/Eudc.h"
#include "textcontrol/FontTable.h"
#include "threads/Clock.h"
#include "window/GameWindow.h"

namespace {

/// What start-up loads from a file of the save folder.
struct StoredState {
    std::u16string_view fileName;
    HRESULT (*load)();
    void (*reset)();
    HRESULT (*save)();
    std::u16string_view made;     ///< For the log.
    std::u16string_view damaged;  ///< The question.
};

void PlaceWindowInTheMiddle() {
    const std::optional<DesktopInfo> desktop = GetDesktopInfo();
    const POINT corner = CenterInRect({GameWindow::ClientWidth, GameWindow::ClientHeight},
                                      desktop ? desktop->workArea : RECT{0, 0, 1024, 768});
    TheSystemInf.SetWindowPos(corner.x, corner.y);
}

void MakeNewSettings() {
    SystemInfResetAll();
    PlaceWindowInTheMiddle();
}

constexpr StoredState Settings{
    SettingsFileName, SystemInfLoad,       MakeNewSettings,
    SystemInfSave,    u"生成新的遊戲設定", u"系統設定損毀。\n是否要初始化？\n\n選擇「否」將會結束遊戲。",
};
constexpr StoredState GlobalSave{
    GlobalSaveFileName, GlobalSaveLoad,          GlobalSaveReset,
    GlobalSaveSave,     u"生成新的整體儲存檔案", u"整體儲存檔案已損壞。\n是否要初始化？\n\n選擇「否」將會結束遊戲。",
};

/// Loads the state, makes a new one when there is no file, and asks before it replaces a damaged one.
HRESULT LoadOrMake(const StoredState& state) {
    if (FileExists(AppFolders().save + Path(state.fileName))) {
        const HRESULT hr = state.load();
        if (Succeeded(hr)) {
            return S_OK;
        }
        LogHrError(Here(), hr);
        if (!IsDamage(hr)) {
            return hr;
        }
        if (MsgBox(MB_YESNO | MB_ICONINFORMATION, u"%s", state.damaged) != IDYES) {
            return E_CANCELLED;
        }
    }
    LogPrint(Here(), LogType::Information, u"%s", state.made);
    state.reset();
    if (const HRESULT hr = state.save(); Failed(hr)) {
        LogHrError(Here(), hr);  // asked about at the end, when there is something to lose
    }
    return S_OK;
}

constexpr std::uint32_t HighColor = 16;
constexpr SIZE FramedWindow{GameWindow::ClientWidth + 6, GameWindow::ClientHeight + 30};  // with a usual frame

/// Asks whether to go on although only full screen is possible.
bool AgreeToFullScreen(std::u16string_view question) {
    if (MsgBox(MB_YESNO | MB_ICONQUESTION, u"%s", question) == IDYES) {
        return true;
    }
    LogPrint(Here(), LogType::Information, u"使用者取消使用全螢幕遊戲開始遊戲。");
    return false;
}

/// False when the desktop can't be used, or only in full screen and the player refuses that.
bool AppCheckScreen(SProgram& program) {
    const std::optional<DesktopInfo> desktop = GetDesktopInfo();
    if (!desktop) {
        program.failed = true;
        MsgBox(MB_ICONSTOP, u"無法取得螢幕的資訊。\n結束遊戲。");
        return false;
    }
    LogPrint(Here(), LogType::Information, u"desktop resolution : %ux%u pixel %u bit colors", desktop->width,
             desktop->height, desktop->bitsPerPixel);
    const bool wasWindowed = TheSystemInf.IsWindowed();
    const bool fewColors = desktop->bitsPerPixel < HighColor;
    const bool tooSmall = desktop->width < FramedWindow.cx || desktop->height < FramedWindow.cy;
    TheAppState.fullScreenOnly = fewColors || tooSmall;
    if (TheAppState.fullScreenOnly) {
        TheSystemInf.SetWindowed(false);
    }
    if (fewColors) {
        return AgreeToFullScreen(
            u"現在的螢幕顏色設定不是16bit High Color 以上，所以無法使用視窗模式。\n是否只使用全螢幕模式開始遊戲？");
    }
    return !tooSmall || !wasWindowed ||
           AgreeToFullScreen(
               u"因為現在螢幕的解析度無法滿足用視窗模式開啟的要求，\n無法使用視窗模式。\n"
               u"是否只使用全螢幕模式開始遊戲？");
}

HRESULT AppCreateMainWindow(SProgram& program) {
    program.window = GameWindow::Create(ProductTitle, TheSystemInf.GetWindowPos());
    if (program.window == nullptr) {
        return LogFail(E_FAIL);
    }
    TheMainWindow = program.window.get();
    TheAppState.ready.notMinimised = true;
    program.window->SetIcon(GetGameIcon());
    program.window->HoldOffScreenSaver(TheSystemInf.IsKeepDisplayOn());
    LogPrint(Here(), LogType::Information, u"window was created.\n");
    return S_OK;
}

/// Without some of the fonts the game goes on.
HRESULT LoadFonts() {
    const Path& data = AppFolders().data;
    if (const HRESULT hr = EudcLoad(data); Failed(hr)) {
        ExitErrorReportHr(Here(), hr);
        return hr;
    }
    const HRESULT hr = FontTableRegisterAll(data);
    if (Succeeded(hr)) {
        return S_OK;
    }
    LogHrError(Here(), hr);
    if (hr != E_WRONG_STATE) {
        ExitErrorReportHr(Here(), hr);
        return hr;
    }
    MsgBox(MB_ICONEXCLAMATION, u"Font Table的構築失敗。\n部分文字將無法正常顯示。");
    return S_OK;
}

}  // namespace

HRESULT AppInitialize(SProgram& program) {
    LogPrint(Here(), LogType::Information, u"%s アプリケーション初期化開始...", ProductInternalName);
    CrtSrand(static_cast<std::uint32_t>(Clock::UnixTime()));

    JoinSaveParts();
    FillScriptCommandTable(GetScriptCommandTable());
    TRY(LogHr(ScenarioVariablesInit()));
    TRY(LoadOrMake(Settings));
    TRY(LoadOrMake(GlobalSave));
    if (!AppCheckScreen(program)) {
        LogPrint(Here(), LogType::Error, u"error");
        return E_CANCELLED;
    }
    TheAppState.ready.desktopUsable = true;
    TheInput.SetClientSize(GameWindow::ClientWidth, GameWindow::ClientHeight);

    TRY(AppCreateMainWindow(program));
    TRY(LoadFonts());
    program.direct3D = Direct3DCreate9();
    if (program.direct3D == nullptr) {
        ExitErrorReportEntry(Here(), ExitMessage::NoDirect3D, ExitCodeType::None, 0);
        return E_FAIL;
    }
    return S_OK;
}

void AppSettingsOnly() {
    if (const HRESULT hr = SystemInfLoad(); Failed(hr)) {
        if (!IsDamage(hr) && FileExists(AppFolders().save + Path(SettingsFileName))) {
            LogHrError(Here(), hr);
            MsgBox(MB_ICONSTOP, u"無法讀取遊戲設定。");
            return;
        }
        MsgBox(MB_ICONINFORMATION, u"無法讀取遊戲設定。\n作成新的遊戲設定。");
        LogPrint(Here(), LogType::Information, u"system setting is newly created.\n");
        MakeNewSettings();
    }
    MayFail(ScenarioVariablesInit());
    MayFail(GlobalSaveLoad());  // it knows whose names the player has learnt, and needs the variables
    SettingDialogRun();
    SaveOrAsk(SystemInfSave, SettingsNotSaved);
}
