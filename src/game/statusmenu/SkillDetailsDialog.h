// Everything that is known about an item or a skill, over the page that asks for it.
#pragma once

#include "tasksystem/TaskInfo.h"

class CItemInfo;
class CSkillInfo;
class CStatusMenuResource;

/// One of the two; it is only read while the dialog opens. What stands for a skill shows that, and what is unidentified
/// nothing but its substitute.
struct SSkillDetails {
    const CItemInfo* item = nullptr;
    const CSkillInfo* skill = nullptr;
    std::uint32_t movePriority = 0;
    std::uint32_t drawPriority = 0;  ///< Above the page's.
};

/// The dialog is over when the slot is empty again. `byMouse` tells how the player left it.
HRESULT OpenSkillDetailsDialog(TaskSlot& slot, CTaskInfo* parent, CStatusMenuResource& resource,
                               const SSkillDetails& details, bool* byMouse);
