#include "TitlePart.h"

#include <algorithm>
#include <bit>
#include <ranges>

#include "AdvPart.h"
#include "ConfigMode.h"
#include "DataFile.h"
#include "MainWindow.h"
#include "PartFade.h"
#include "ScenePart.h"
#include "StartPart.h"
#include "app/FrameTimer.h"
#include "directgraphics/Scene.h"
#include "pictures/ScreenPicture.h"
#include "savecontrol/GlobalSave.h"
#include "savecontrol/LocalSave.h"
#include "savedatawindow/SaveDataWindow.h"
#include "soundcontrol/SoundControl.h"
#include "soundcontrol/StaticSe.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskControler.h"
#include "text/Format.h"
#include "userinterface/UIFControl.h"
#include "window/GameWindow.h"

namespace {

constexpr std::int32_t TitleMusic = 1;
constexpr std::uint32_t MusicFade = 500;  // ms
constexpr std::uint16_t MenuId = 10;
constexpr std::uint16_t DimAlpha = 100;

/// In the order in which they stand below each other, and in the picture: each row holds a button at rest, and beside
/// it the button with the focus.
enum class Choice : std::uint16_t { Epilogue, Continue, NewGame, Load, Settings, Quit, Count };
constexpr auto ChoiceCount = static_cast<std::uint16_t>(Choice::Count);
constexpr POINT MenuCorner{500, 188};
constexpr SIZE ButtonSize{240, 56};
constexpr std::int32_t ButtonDistance = 66;

/// Each ending of the story sets its clear flag, and lights a lamp: the left one in the picture.
constexpr std::uint32_t EndingCount = 2;
constexpr POINT LampCorner{32, 524};
constexpr SIZE LampSize{44, 60};

bool IsAnyEndingSeen() {
    return std::ranges::any_of(std::views::iota(0u, EndingCount), GlobalSaveIsClearFlag);
}

/// The story may have chosen one (title-picture); else the lighthouse burns once its story has been told.
std::u16string GetPictureName() {
    const std::uint32_t chosen = GlobalSaveGetTitleValue();
    const std::u16string name = Format(u"title%d.png", std::countr_zero(chosen));
    if (chosen != 0 && DataFileExists(u"gd.arc", name) == S_OK) {
        return name;
    }
    return IsAnyEndingSeen() ? u"title2.png" : u"title.png";
}

const SPendingStart Epilogue{u"main", u"root.final"};

/// The epilogue goes on from a finished game.
bool IsFinishedGame(const SLocalSaveHeader* header) {
    return header && (header->flags & SLocalSaveHeader::GameClearFlag) != 0;
}

/// Whoever has saved a finished game wants its epilogue next.
bool IsEpilogueNext() {
    SLocalSaveHeader header;
    return LocalSaveReadSlotHeader(TheSystemInf.GetLastSlot(), header) && IsFinishedGame(&header);
}

class CTWork_Title : public ITaskWork, public GsUIF::IItemHandler {
public:
    HRESULT Start(CTaskInfo& root);
    STaskResult Step(CTaskInfo& root);
    STaskResult Draw(CTaskInfo& task);

    bool OnNotify(GsUIF::CItem& menu, const GsUIF::SItemNotify& notify) override;

private:
    HRESULT CreateMenu();
    void FindSaves();
    GsUIF::CItem& GetButton(Choice choice) const { return *m_menu->FindChild(static_cast<std::uint16_t>(choice)); }
    void Follow(Choice choice);
    void Continue();
    void OpenEpilogue();
    void OpenSettings();
    void OpenSaveWindow(SaveSlotFilter isUsable);
    void FollowSaveWindow();
    void Leave(std::uint32_t restoreSlot);
    void KeepFocus();
    void DrawMenu() const;
    void DrawEndings() const;

    CScreenPicture m_picture;
    CScreenPicture m_buttons;
    CScreenPicture m_lamps;
    std::uint32_t m_newestSlot = 0;  ///< Where "continue" leads.
    CPartFade m_fade;
    bool m_isOver = false;
    bool m_isBlack = false;  ///< The save screen has left the screen black, so that nothing has to fade.
    TaskProc m_next = TheGameParts.newGame;
    GsUIF::CItemOwner m_menu;
    CPartScreen m_screen;
    std::optional<Choice> m_chosen;
    Choice m_focused = Choice::NewGame;                ///< Now, or last.
    std::optional<SSaveDataWindowParam> m_saveWindow;  ///< From when it opens until its outcome is known.
    bool m_isEpilogue = false;                         ///< What the save screen is open for.
};

HRESULT CTWork_Title::Start(CTaskInfo& root) {
    TRY(m_picture.Load(u"gd.arc", GetPictureName()));
    TRY(m_buttons.Load(u"gd.arc", u"titlemenu.png"));
    TRY(m_lamps.Load(u"gd.arc", u"titlelamps.png"));
    TRY(CreateMenu());
    FindSaves();
    m_focused = IsEpilogueNext() ? Choice::Epilogue : m_newestSlot != 0 ? Choice::Continue : Choice::NewGame;
    GlobalSaveKeep();  // the player may have reached an ending since the last time
    MayFail(SoundControlBgm(SoundAction::Play, TitleMusic, true, MusicFade, SoundFullVolume));
    TRY(m_fade.Open(root));
    return m_screen.Show(root, WorkProc<&CTWork_Title::Draw>);
}

HRESULT CTWork_Title::CreateMenu() {
    using namespace GsUIF;
    HRESULT hr = TheUIControl.CreateItem(
        m_menu, nullptr, {.id = MenuId, .flags = ItemFlag::KeepsFocus, .x = MenuCorner.x, .y = MenuCorner.y}, *this);
    for (std::uint16_t row = 0; Succeeded(hr) && row < ChoiceCount; ++row) {
        hr = TheUIControl.CreateButton(m_menu.Get(), {.id = row,
                                                      .flags = ItemFlag::Selectable | ItemFlag::WalkStopIfFirst,
                                                      .y = row * ButtonDistance,
                                                      .width = ButtonSize.cx,
                                                      .height = ButtonSize.cy,
                                                      .links = {.up = ItemLink::Previous, .down = ItemLink::Next}});
    }
    return hr;
}

void CTWork_Title::FindSaves() {
    m_newestSlot = LocalSaveFindNewest();
    GetButton(Choice::Continue).Enable(m_newestSlot != 0);
    GetButton(Choice::Epilogue).Enable(TheAppState.cheat || LocalSaveFindNewest(true) != 0);
}

bool CTWork_Title::OnNotify(GsUIF::CItem& /*menu*/, const GsUIF::SItemNotify& notify) {
    using GsUIF::ItemEvent;
    if (notify.event == ItemEvent::FocusByMouse || notify.event == ItemEvent::FocusByKeys) {
        m_focused = static_cast<Choice>(notify.item->GetId());
        PlayFocusSe();
    } else if (notify.event == ItemEvent::Clicked || notify.event == ItemEvent::Decided) {
        PlaySystemSe(SystemSe::Decide);
        m_chosen = static_cast<Choice>(notify.item->GetId());
    }
    return false;
}

void CTWork_Title::Follow(Choice choice) {
    switch (choice) {
        case Choice::Epilogue:
            return OpenEpilogue();
        case Choice::Continue:
            return Continue();
        case Choice::NewGame:
            return Leave(0);
        case Choice::Load:
            return OpenSaveWindow(nullptr);
        case Choice::Settings:
            return OpenSettings();
        default:
            return TheTaskController->RequestQuitDialog();
    }
}

/// Testers see it at once, without a finished game.
void CTWork_Title::OpenEpilogue() {
    if (TheAppState.cheat) {
        TheScene = Epilogue;
        m_next = ScenePartEntry;
        return Leave(0);
    }
    m_isEpilogue = true;
    OpenSaveWindow(IsFinishedGame);
}

void CTWork_Title::Continue() {
    if (LocalSaveCheckSlot(m_newestSlot)) {
        Leave(m_newestSlot);
    }
}

/// Time that passes in the dialog doesn't count in the game.
void CTWork_Title::OpenSettings() {
    TheFrameTimer.Skip();
    MayFail(ConfigModeStart());
    TheFrameTimer.Skip();
}

void CTWork_Title::OpenSaveWindow(SaveSlotFilter isUsable) {
    m_saveWindow = {.mode = SaveWindowMode::Load,
                    .noSave = true,
                    .noMenu = true,
                    .leaveInBlack = true,
                    .isUsable = isUsable,
                    .wanted = u"請選擇破關記錄。"};
    if (Failed(SaveDataWindowOpen(*m_saveWindow))) {
        m_saveWindow.reset();
    }
}

void CTWork_Title::FollowSaveWindow() {
    const SSaveDataWindowParam outcome = *std::exchange(m_saveWindow, std::nullopt);
    FindSaves();  // saves can be deleted there
    const bool isEpilogue = std::exchange(m_isEpilogue, false);
    if (outcome.resultSlot != SSaveDataWindowParam::Closed) {
        ThePendingStart = isEpilogue ? Epilogue : SPendingStart();
        m_isBlack = true;
        Leave(static_cast<std::uint32_t>(outcome.resultSlot));
    }
}

void CTWork_Title::Leave(std::uint32_t restoreSlot) {
    LocalSaveBeginFromTitle(restoreSlot);
    TheSystemInf.SetLastSlot(InterruptSlot);  // next time, the title marks "continue", not "epilogue"
    m_menu->Enable(false);
    MayFail(SoundControlBgm(SoundAction::Stop, TitleMusic, false, MusicFade, SoundFullVolume));
    m_isOver = true;
}

/// Whoever uses keys goes on where he was, also after he comes back from another screen.
void CTWork_Title::KeepFocus() {
    if (GetButton(m_focused).HasFocus() || m_isOver || TheAppState.mouseMode || TaskIsQuitDialogActive()) {
        return;
    }
    GetButton(GetButton(m_focused).IsUsable() ? m_focused : Choice::NewGame).SetFocusQuietly();
}

STaskResult CTWork_Title::Step(CTaskInfo& root) {
    if (m_saveWindow) {
        FollowSaveWindow();
    }
    KeepFocus();
    const std::optional<Choice> choice = std::exchange(m_chosen, std::nullopt);
    if (choice && !m_isOver) {  // what a second Enter opened now would outlive the title
        Follow(*choice);
    }
    return m_isOver && (m_isBlack || m_fade.Close(root)) ? EndPart(root, m_next) : TaskResult_Yield;
}

STaskResult CTWork_Title::Draw(CTaskInfo& /*task*/) {
    if (const CScene scene; scene) {
        m_picture.Draw({}, GameWindow::ClientRect);
        DrawEndings();
        DrawMenu();
    }
    return TaskResult_Yield;
}

void CTWork_Title::DrawMenu() const {
    for (std::size_t n = 0; n < m_menu->GetChildCount(); ++n) {
        const GsUIF::CItem& button = *m_menu->GetChildAt(n);
        const bool isDim = (button.GetFlags() & GsUIF::ItemFlag::Disabled) != 0;
        if (isDim && button.GetId() == static_cast<std::uint16_t>(Choice::Epilogue)) {
            continue;  // it would give away that there is one
        }
        const std::int32_t left = button.HasFocus() ? ButtonSize.cx : 0;
        const std::int32_t top = button.GetId() * ButtonSize.cy;
        m_buttons.Draw(button.GetScreenPosition(), {left, top, left + ButtonSize.cx, top + ButtonSize.cy},
                       isDim ? DimAlpha : 255);
    }
}

void CTWork_Title::DrawEndings() const {
    for (std::uint32_t ending = 0; ending < EndingCount; ++ending) {
        const std::int32_t left = GlobalSaveIsClearFlag(ending) ? 0 : LampSize.cx;
        m_lamps.Draw({LampCorner.x + static_cast<std::int32_t>(ending) * LampSize.cx, LampCorner.y},
                     {left, 0, left + LampSize.cx, LampSize.cy});
    }
}

}  // namespace

STaskResult TitlePartEntry(CTaskInfo& root) {
    return StartPart<CTWork_Title>(root, GamePart::Title);
}
