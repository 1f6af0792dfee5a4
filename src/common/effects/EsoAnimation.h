// An animation played over the screen by a task of its own, in a scene of its own: others neither draw nor move it.
#pragma once

#include <string>

#include "EsoOnePlay.h"
#include "tasksystem/TaskUtility.h"

struct SEsoEffectParam {
    std::u16string name{};   ///< NAME.eso in the folder "ef", with its pictures in "ef\NAME.arc".
    std::u16string layer{};  ///< Empty for the usual one.
    bool loop = false;
    bool endWhenDone = false;  ///< Else the task stays until its owner ends it.
};

class CTWork_EsoAnimation final : public ITaskWork {
public:
    CTWork_EsoAnimation();
    ~CTWork_EsoAnimation() override;

    HRESULT Start(const SEsoEffectParam& param);
    STaskResult Step(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);

private:
    CEsoScene m_scene;
    CEsoOnePlay m_player{m_scene};
    bool m_loop = false;
    bool m_endWhenDone = false;
};

/// A slot that holds an effect plays the new one in its place. An animation that can't be loaded is logged and ends at
/// once, so that nobody waits for it.
HRESULT EsoEffectStart(TaskSlot& slot, CTaskInfo* parent, std::uint32_t movePriority, std::uint32_t drawPriority,
                       const SEsoEffectParam& param);
