// The part that plays the story: the interpreter runs its scripts, whose commands bring pictures and sound.
#pragma once

#include "tasksystem/TaskInfo.h"

/// First step of the adventure. The story goes on where the game state stands.
STaskResult AdvPartEntry(CTaskInfo& root);

class CTWork_Adventure : public ITaskWork {
public:
    ~CTWork_Adventure() override;

    HRESULT Start(CTaskInfo& root);
    STaskResult Step(CTaskInfo& root);

    /// The adventure ends with this frame.
    void ReturnToTitle() { m_toTitle = true; }

private:
    TaskSlot m_scenario;
    bool m_toTitle = false;
};
