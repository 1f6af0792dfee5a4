#include "TitlePart.h"

#include "PartFade.h"
#include "StartPart.h"
#include "directgraphics/Scene.h"
#include "pictures/ScreenPicture.h"
#include "savecontrol/LocalSave.h"
#include "savedatawindow/SaveDataWindow.h"
#include "soundcontrol/SoundControl.h"
#include "soundcontrol/StaticSe.h"
#include "tasksystem/TaskControler.h"
#include "userinterface/UIFControl.h"
#include "window/GameWindow.h"

namespace {

constexpr std::int32_t TitleMusic = 1;
constexpr std::uint32_t MusicFade = 500;  // ms
constexpr std::uint16_t MenuId = 10;

/// In the order in which they stand below each other, and in the picture: each row holds a button at rest, and beside
/// it the button with the focus.
enum class Choice : std::uint16_t { NewGame, Load, Quit, Count };
constexpr POINT MenuCorner{500, 380};
constexpr SIZE ButtonSize{240, 56};
constexpr std::int32_t ButtonDistance = 66;

constexpr std::int32_t ButtonY(std::uint16_t row) {
    return row * ButtonDistance;
}

class CTWork_Title : public ITaskWork, public GsUIF::IItemHandler {
public:
    HRESULT Start(CTaskInfo& root);
    STaskResult Step(CTaskInfo& root);
    STaskResult Draw(CTaskInfo& task);

    bool OnNotify(GsUIF::CItem& menu, const GsUIF::SItemNotify& notify) override;

private:
    HRESULT CreateMenu();
    void Choose(Choice choice);
    void OpenSaveWindow();
    void FollowSaveWindow();
    void Leave();
    void DrawMenu() const;

    CScreenPicture m_picture;
    CScreenPicture m_buttons;
    CPartFade m_fade;
    bool m_isOver = false;
    GsUIF::CItemOwner m_menu;
    CPartScreen m_screen;
    bool m_isLoadChosen = false;
    std::optional<SSaveDataWindowParam> m_saveWindow;  ///< From when it opens until its outcome is known.
    bool m_isQuiet = true;                             ///< The first focus is nobody's move.
};

HRESULT CTWork_Title::Start(CTaskInfo& root) {
    TRY(m_picture.Load(u"gd.arc", u"title.png"));
    TRY(m_buttons.Load(u"gd.arc", u"titlemenu.png"));
    TRY(CreateMenu());
    m_menu->FindChild(static_cast<std::uint16_t>(Choice::NewGame))->SetFocus(false);
    m_isQuiet = false;
    MayFail(SoundControlBgm(SoundAction::Play, TitleMusic, true, MusicFade, SoundFullVolume));
    TRY(m_fade.Open(root));
    return m_screen.Show(root, WorkProc<&CTWork_Title::Draw>);
}

HRESULT CTWork_Title::CreateMenu() {
    using namespace GsUIF;
    HRESULT hr = TheUIControl.CreateItem(m_menu, nullptr, {.id = MenuId, .x = MenuCorner.x, .y = MenuCorner.y}, *this);
    for (std::uint16_t row = 0; Succeeded(hr) && row < static_cast<std::uint16_t>(Choice::Count); ++row) {
        hr = TheUIControl.CreateButton(m_menu.Get(), {.id = row,
                                                      .flags = ItemFlag::Selectable | ItemFlag::WalkStopIfFirst,
                                                      .y = ButtonY(row),
                                                      .width = ButtonSize.cx,
                                                      .height = ButtonSize.cy,
                                                      .links = {.up = ItemLink::Previous, .down = ItemLink::Next}});
    }
    return hr;
}

bool CTWork_Title::OnNotify(GsUIF::CItem& /*menu*/, const GsUIF::SItemNotify& notify) {
    using GsUIF::ItemEvent;
    if (notify.event == ItemEvent::FocusByMouse || notify.event == ItemEvent::FocusByKeys) {
        if (!m_isQuiet) {
            PlaySystemSe(SystemSe::FocusMoved);
        }
    } else if (notify.event == ItemEvent::Clicked || notify.event == ItemEvent::Decided) {
        PlaySystemSe(SystemSe::Decide);
        Choose(static_cast<Choice>(notify.item->GetId()));
    }
    return false;
}

void CTWork_Title::Choose(Choice choice) {
    if (choice == Choice::Quit) {
        TheTaskController->RequestQuitDialog();
    } else if (choice == Choice::Load) {
        m_isLoadChosen = true;
    } else {
        Leave();
    }
}

void CTWork_Title::Leave() {
    m_menu->Enable(false);
    MayFail(SoundControlBgm(SoundAction::Stop, TitleMusic, false, MusicFade, SoundFullVolume));
    m_isOver = true;
}

void CTWork_Title::OpenSaveWindow() {
    m_saveWindow = {.mode = SaveWindowMode::Load, .noSave = true, .noMenu = true};
    if (Failed(SaveDataWindowOpen(*m_saveWindow))) {
        m_saveWindow.reset();
    }
}

void CTWork_Title::FollowSaveWindow() {
    const SSaveDataWindowParam outcome = *std::exchange(m_saveWindow, std::nullopt);
    if (outcome.resultSlot != SSaveDataWindowParam::Closed) {
        TheRestoreSlot = static_cast<std::uint32_t>(outcome.resultSlot);
        Leave();
    }
}

STaskResult CTWork_Title::Step(CTaskInfo& root) {
    if (m_saveWindow) {
        FollowSaveWindow();
    }
    if (std::exchange(m_isLoadChosen, false)) {
        OpenSaveWindow();
    }
    return m_isOver && m_fade.Close(root) ? EndPart(root, TheGameParts.newGame) : TaskResult_Yield;
}

STaskResult CTWork_Title::Draw(CTaskInfo& /*task*/) {
    if (const CScene scene; scene) {
        m_picture.Draw({}, GameWindow::ClientRect);
        DrawMenu();
    }
    return TaskResult_Yield;
}

void CTWork_Title::DrawMenu() const {
    for (std::uint16_t row = 0; row < static_cast<std::uint16_t>(Choice::Count); ++row) {
        const GsUIF::CItem* const button = m_menu->FindChild(row);
        const std::int32_t left = button->HasFocus() ? ButtonSize.cx : 0;
        const std::int32_t top = row * ButtonSize.cy;
        m_buttons.Draw(button->GetScreenPosition(), {left, top, left + ButtonSize.cx, top + ButtonSize.cy});
    }
}

}  // namespace

STaskResult TitlePartEntry(CTaskInfo& root) {
    return StartPart<CTWork_Title>(root, GamePart::Title);
}
