// The part that plays the story: the interpreter runs its scripts, whose commands bring pictures and sound.
#pragma once

#include <optional>

#include "savedatawindow/SaveDataWindow.h"
#include "tasksystem/TaskInfo.h"
#include "windowcontrol/SkinInfo.h"

/// First step of the adventure. The story goes on where the game state stands.
STaskResult AdvPartEntry(CTaskInfo& root);

class CTWork_Adventure : public ITaskWork {
public:
    ~CTWork_Adventure() override;

    HRESULT Start(CTaskInfo& root);
    STaskResult Step(CTaskInfo& root);
    int OnMessage(CTaskInfo& root, int message, std::intptr_t param);

    /// The sign that tells what the message window waits for.
    void ShowWaitIcon(WaitIconState state);
    void HideWaitIcon();

    /// The adventure ends with this frame.
    void ReturnToTitle() { m_toTitle = true; }

    TaskSlot window;   ///< Where the text stands.
    TaskSlot tray;     ///< The system buttons.
    TaskSlot choices;  ///< While the player is to choose.

private:
    HRESULT CreatePanels(CTaskInfo& root);
    HRESULT CreateMessageWindow(CTaskInfo& root);
    /// By the buttons for saving and loading.
    void OpenSaveWindow();
    STaskResult FollowSaveWindow(CTaskInfo& root);
    HRESULT StoreState() const;
    HRESULT RestoreState();

    TaskSlot m_scenario;
    TaskSlot m_waitIcon;
    bool m_toTitle = false;
    std::optional<SSaveDataWindowParam> m_saveWindow;  ///< From when it opens until its outcome is known.
};
