// The part that plays the story: the interpreter runs its scripts, whose commands bring pictures and sound.
#pragma once

#include <optional>

#include "savedatawindow/SaveDataWindow.h"
#include "tasksystem/TaskInfo.h"

/// First step of the adventure. The story goes on where the game state stands.
STaskResult AdvPartEntry(CTaskInfo& root);

class CTWork_Adventure : public ITaskWork {
public:
    ~CTWork_Adventure() override;

    HRESULT Start(CTaskInfo& root);
    STaskResult Step(CTaskInfo& root);
    int OnMessage(CTaskInfo& root, int message, std::intptr_t param);

    /// Where the story's text stands.
    CTaskInfo* GetWindow() const { return m_window; }

    /// The adventure ends with this frame.
    void ReturnToTitle() { m_toTitle = true; }

private:
    HRESULT CreateMessageWindow(CTaskInfo& root);
    /// By the buttons for saving and loading.
    void OpenSaveWindow();
    STaskResult FollowSaveWindow(CTaskInfo& root);
    HRESULT StoreState() const;
    HRESULT RestoreState();

    TaskSlot m_scenario;
    TaskSlot m_window;
    bool m_toTitle = false;
    std::optional<SSaveDataWindowParam> m_saveWindow;  ///< From when it opens until its outcome is known.
};
