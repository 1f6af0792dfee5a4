#include "Devices.h"

#include <ranges>

#include "BackLog.h"
#include "ExitErrorReport.h"
#include "Game.h"
#include "InputSetup.h"
#include "MainWindow.h"
#include "Shutdown.h"
#include "advobject/AdvObjectManager.h"
#include "app/Log.h"
#include "app/StringUtility.h"
#include "app/ThreadWorker.h"
#include "app/WinUtil.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/ScreenCopy.h"
#include "dx/360Controller.h"
#include "savecontrol/GlobalSave.h"
#include "savecontrol/LocalSaveDeque.h"
#include "savecontrol/SaveThumbnail.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "soundcontrol/SndManager.h"
#include "soundcontrol/SoundControl.h"
#include "soundcontrol/StaticSe.h"
#include "soundcontrol/VoiceFade.h"
#include "tasksystem/TaskControler.h"
#include "userinterface/UIFControl.h"
#include "window/GameWindow.h"
#include "windowcontrol/ControlGuide.h"
#include "windowcontrol/DialogArt.h"
#include "windowcontrol/SkinDatabase.h"
#include "windowcontrol/SystemTrayPicture.h"

namespace {

void LogChoice(const SBootMode& setting) {
    const SBootSettings& device = setting.device;
    LogPrint(Here(), LogType::Information,
             u"BootSetting :\n  Width=%u\n  Height=%u\n  PixelShaderLimit=%x\n  VertexShaderLimit=%x\n  AdapterID=%x\n"
             u"  DeviceType=%u - %s\n  ScreenFormat=%u - %s\n  TextureFormat=%u - %s\n  TextureFilter=%u - %s\n"
             u"  HardwareTnL=%s\n  VSync=%s\n  PixelShader=%s\n  VertexShader=%s\n  MipMap=%s\n",
             setting.width, setting.height, setting.pixelShaderLimit, setting.vertexShaderLimit, device.adapter,
             device.deviceType, DeviceTypeName(static_cast<D3DDEVTYPE>(device.deviceType)), device.screenFormat,
             FormatDepthName(static_cast<D3DFORMAT>(device.screenFormat)), device.textureFormat,
             FormatDepthName(static_cast<D3DFORMAT>(device.textureFormat)), device.textureFilter,
             FilterName(device.textureFilter), EnableText(device.hardwareTransform), EnableText(device.verticalSync),
             EnableText(device.pixelShader), EnableText(device.vertexShader), EnableText(device.mipmap));
}

void LogAdapter(const IDirect3D9& direct3D, const SBootMode& setting) {
    const SBootSettings& device = setting.device;
    LogPrint(Here(), LogType::Information,
             u"BootMode : adapter=%u, type=%u, screen=%u, fsaa=%u, texture=%u, windowed-only=%s", device.adapter,
             device.deviceType, device.screenFormat, device.multisample, device.textureFormat,
             YesNoText(setting.windowedOnly));
    D3DADAPTER_IDENTIFIER9 identifier;
    if (Succeeded(direct3D.GetAdapterIdentifier(device.adapter, identifier))) {
        LogPrint(Here(), LogType::Information,
                 u"AdapterIdentifier :\n  Driver=\"%s\"\n  Description=\"%s\"\n  DeviceName=\"%s\"\n",
                 identifier.Driver, identifier.Description, identifier.DeviceName);
    }
}

bool IsOnScreen(POINT place) {
    for (std::uint32_t monitor = 0;; ++monitor) {
        const std::optional<RECT> area = GetMonitorWorkArea(monitor);
        if (!area || area->Contains(place)) {
            return area.has_value();
        }
    }
}

/// False when the screen where the window stood has gone since, has become smaller, or stands lower beside a new one.
bool IsReachable(POINT corner) {
    constexpr std::int32_t BelowTitle = 50;  // a panel on one screen shortens the work areas of all
    const std::int32_t middle = corner.x + GameWindow::ClientWidth / 2;
    return IsOnScreen({middle, corner.y + BelowTitle}) && IsOnScreen({middle, corner.y + GameWindow::ClientHeight / 2});
}

void PlaceWindow(GameWindow& window, std::uint32_t adapter, bool adapterChanged) {
    RECT monitor;
    if ((adapterChanged || !IsReachable(TheSystemInf.GetWindowPos())) && Succeeded(GetMonitorInfo(adapter, monitor))) {
        const POINT corner = CenterInRect({GameWindow::ClientWidth, GameWindow::ClientHeight}, monitor);
        TheSystemInf.SetWindowPos(corner.x, corner.y);
    }
    window.SetPosition(TheSystemInf.GetWindowPos());
}

/// The format for full screen; also needed in window mode, for a later switch.
D3DFORMAT FullScreenFormat(const SBootSettings& device) {
    if (device.screenFormat != 0) {
        return static_cast<D3DFORMAT>(device.screenFormat);
    }
    const CDeviceInfo* const info = TheDeviceInfoList.FindByAdapter(device.adapter);
    return info != nullptr ? info->GetPreferredFormat(static_cast<D3DDEVTYPE>(device.deviceType)) : D3DFMT_UNKNOWN;
}

D3DPRESENT_PARAMETERS PresentParameters(const SBootMode& setting, GameWindow& window) {
    D3DPRESENT_PARAMETERS parameters;
    parameters.BackBufferWidth = setting.width;
    parameters.BackBufferHeight = setting.height;
    parameters.BackBufferFormat = static_cast<D3DFORMAT>(setting.device.screenFormat);
    parameters.hDeviceWindow = &window;
    parameters.Windowed = TheSystemInf.IsWindowed();
    parameters.EnableAutoDepthStencil = true;
    parameters.AutoDepthStencilFormat = D3DFMT_D16;
    parameters.Flags = D3DPRESENTFLAG_LOCKABLE_BACKBUFFER;
    parameters.PresentationInterval =
        setting.device.verticalSync ? D3DPRESENT_INTERVAL_ONE : D3DPRESENT_INTERVAL_IMMEDIATE;
    return parameters;
}

HRESULT StartGraphics(SProgram& program, const SBootMode& setting) {
    const SBootSettings& device = setting.device;
    TheSystemInf.SetWindowed(device.screenFormat == 0);
    const D3DFORMAT fullScreenFormat = FullScreenFormat(device);
    if (fullScreenFormat == D3DFMT_UNKNOWN) {
        return LogFail(E_FAIL);
    }
    LogAdapter(*program.direct3D, setting);

    SGraphicsSettings graphics;
    graphics.adapter = device.adapter;
    graphics.deviceType = static_cast<D3DDEVTYPE>(device.deviceType);
    graphics.behaviourFlags =
        D3DCREATE_MULTITHREADED |
        (device.hardwareTransform ? D3DCREATE_MIXED_VERTEXPROCESSING : D3DCREATE_SOFTWARE_VERTEXPROCESSING);
    graphics.presentParams = PresentParameters(setting, *program.window);
    graphics.fullScreenFormat = fullScreenFormat;
    graphics.defaultTextureFormat = static_cast<D3DFORMAT>(device.textureFormat);
    graphics.filterIndex = device.textureFilter;
    graphics.mipmapsEnabled = device.mipmap;
    graphics.multiSampleType = static_cast<D3DMULTISAMPLE_TYPE>(device.multisample);
    graphics.windowedOnly = setting.windowedOnly;

    MayFail(TheGraphics.ChangeDisplayMode(TheSystemInf.IsWindowed() ? DisplayMode::Window : DisplayMode::FullScreen,
                                          false));
    TheGraphics.SetWindowPosition(TheSystemInf.GetWindowPos());
    TheGraphics.SetDeviceCallbacks(
        [](CGraphics&) { return TheTaskController == nullptr || TheTaskController->NotifyDeviceLost(); },
        [](CGraphics&) { return TheTaskController == nullptr || TheTaskController->NotifyDeviceReset(); });
    const HRESULT hr = TheGraphics.Create(*program.direct3D, *program.window, graphics);
    if (Failed(hr)) {
        const bool notAvailable = hr == D3DERR_NOTAVAILABLE;
        ExitErrorReportEntry(Here(), notAvailable ? ExitMessage::ModeNotSupported : ExitMessage::NoDevice,
                             ExitCodeType::Result, static_cast<std::uint32_t>(hr));
        TheSystemInf.SetShowBootDialog(true);  // the message tells the player to choose another mode
        return hr;
    }
    const std::uint32_t memory = TheGraphics.GetDevice()->GetAvailableTextureMem();
    LogPrint(Here(), LogType::Information, u"AvailableTextureMem : %sB ( %u byte )", FormatByteSize(memory), memory);
    return S_OK;
}

void StopGraphics(SProgram& program) {
    TheScreenCopyTexture.reset();
    TheGraphics.Release();
    program.direct3D.reset();
}

/// Without a pad the game goes on.
HRESULT StartPad(SProgram& /*program*/, const SBootMode& /*setting*/) {
    if (const HRESULT hr = ThePad.StartThread(); Failed(hr)) {
        LogHrError(Here(), hr);
    }
    return S_OK;
}

HRESULT StartSound(SProgram& /*program*/, const SBootMode& /*setting*/) {
    SoundInitialize();
    StaticSeLoad();
    VoiceFadeInitialize();
    return S_OK;
}

void StopSound(SProgram& /*program*/) {
    StaticSeRelease();
    SoundShutdown();
}

void StopPanels(SProgram& /*program*/) {
    TheControlGuide.Release();
    MessageDialogReleaseArt();
    WindowSkinRelease();
    SystemTrayReleaseArt();
    BackLogReleaseTexture();
}

void StopGame(SProgram& /*program*/) {
    if (TheGame != nullptr) {
        TheGame->ReleaseSaveData();
        TheGame->Terminate();
    }
}

HRESULT UseSettings(SProgram& /*program*/, const SBootMode& setting) {
    TheSystemInf.SetBootSettings(setting.device);
    SetCursorShape(TheSystemInf.GetCursorShape());
    return S_OK;
}

/// They remember where the window stood and how the screen was used.
void SaveSettings(SProgram& program) {
    if (ExitErrorIsPending()) {
        return;
    }
    SBootSettings boot = TheSystemInf.GetBootSettings();
    if (TheSystemInf.IsWindowed()) {
        const POINT position = program.window->GetPosition();
        TheSystemInf.SetWindowPos(position.x, position.y);
        boot.screenFormat = 0;
    } else if (TheGraphics.GetFullScreenFormat() != D3DFMT_UNKNOWN) {  // else the start ended before there was a device
        boot.screenFormat = TheGraphics.GetFullScreenFormat();
    }
    TheSystemInf.SetBootSettings(boot);
    SaveOrAsk(SystemInfSave, SettingsNotSaved);
    SaveOrAsk(GlobalSaveSave, GlobalSaveNotSaved);
}

HRESULT StartJobs(SProgram& /*program*/, const SBootMode& /*setting*/) {
    const WorkerCode code = TheThreadWorker.Start();
    return code == WorkerCode::Success ? S_OK : LogHr(TwrCodeToHr(code));
}

HRESULT StartTasks(SProgram& program, const SBootMode& /*setting*/) {
    TheTaskController = std::make_unique<CTaskController>(GsUIF::TheUIControl, TheGraphics);
    program.window->StartTimer();
    return S_OK;
}

void StopTasks(SProgram& program) {
    program.window->StopTimer();
    TheAppState.ready = {};
    if (TheTaskController != nullptr) {
        // A job may still be building what the tasks own: it stops before anything goes.
        TheThreadWorker.Pause();
        TheThreadWorker.CancelAll();
        TheTaskController.reset();
    }
    TheObjectManager.DeleteAll();
    TheSndManager.DeleteAllObjects();  // no music under a question of SaveSettings
}

/// The automatic and the quick saves. Their pictures need the drawing device.
HRESULT StartRotations(SProgram& /*program*/, const SBootMode& /*setting*/) {
    LocalSaveInitRotations();
    return S_OK;
}

void StopRotations(SProgram& /*program*/) {
    LocalSaveClearRotations();
    SaveDataReleaseThumbnails();
}

/// What the program's services do at its start and its end. What a later row needs stands in an earlier one.
struct Service {
    HRESULT (*start)(SProgram& program, const SBootMode& setting) = nullptr;
    void (*stop)(SProgram& program) = nullptr;  ///< Also called when the start came only half-way.
};
constexpr Service Services[] = {
    {[](SProgram&, const SBootMode&) { return LogHr(AppStartInput()); }, [](SProgram&) { AppResetInput(); }},
    {StartPad, [](SProgram&) { ThePad.StopThread(); }},
    {StartGraphics, StopGraphics},
    {StartRotations, StopRotations},
    {StartSound, StopSound},
    {nullptr, [](SProgram&) { ScenarioVariablesRelease(); }},
    {nullptr, StopPanels},
    {[](SProgram&, const SBootMode&) {
         GsUIF::TheUIControl.ResetRoot();
         return S_OK;
     },
     [](SProgram&) { GsUIF::TheUIControl.Clear(); }},
    {nullptr, StopGame},
    {UseSettings, SaveSettings},
    {StartJobs, [](SProgram&) { TheThreadWorker.Stop(); }},
    {StartTasks, StopTasks},
};

}  // namespace

HRESULT AppStartDevices(SProgram& program, const SBootMode& setting, bool adapterChanged) {
    LogChoice(setting);
    PlaceWindow(*program.window, setting.device.adapter, adapterChanged);
    program.window->Show(true);
    program.window->Raise();
    for (const Service& service : Services) {
        if (service.start) {
            TRY(service.start(program, setting));
        }
    }
    return S_OK;
}

void AppStopDevices(SProgram& program) {
    for (const Service& service : std::views::reverse(Services)) {
        service.stop(program);
    }
}
