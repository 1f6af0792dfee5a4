#include "PartFade.h"

#include "Fade.h"
#include "tasksystem/TaskPriorities.h"

namespace {

constexpr std::uint32_t Time = 500;  // ms
constexpr std::uint32_t AboveTheScreen = DrawPriority::Back + 1;

}  // namespace

HRESULT CPartFade::Open(CTaskInfo& root) {
    return FadeStart({m_fade, &root, MovePriority::Screen, AboveTheScreen}, {.duration = Time, .reveal = true});
}

bool CPartFade::Close(CTaskInfo& root) {
    if (FadeIsRunning(m_fade)) {
        return false;
    }
    if (m_closes) {
        return true;
    }
    m_closes = true;
    MayFail(FadeStart({m_fade, &root, MovePriority::Screen, AboveTheScreen}, {.duration = Time}));
    return false;
}
