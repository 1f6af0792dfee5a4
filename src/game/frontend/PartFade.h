#pragma once

#include "tasksystem/TaskUtility.h"

/// A part of the game comes out of black and goes back into it.
class CPartFade {
public:
    CPartFade() = default;
    ~CPartFade() { TaskKill(m_fade); }
    CPartFade(const CPartFade&) = delete;
    CPartFade& operator=(const CPartFade&) = delete;

    HRESULT Open(CTaskInfo& root);
    /// In every step once the part is over; true when all is black.
    bool Close(CTaskInfo& root);

private:
    TaskSlot m_fade;
    bool m_closes = false;
};
