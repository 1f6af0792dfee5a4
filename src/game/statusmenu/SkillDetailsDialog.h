// Everything that is known about an item or a skill, over the page that asks for it.
#pragma once

#include "tasksystem/TaskInfo.h"

class CItemInfo;
class CSkillInfo;
class CStatusMenuResource;

/// Either `item` or `skill`; it is only read while the dialog opens. For an item that stands for a skill the dialog
/// shows that skill, and for anything unidentified only the name and text that stand in for its own.
struct SSkillDetails {
    const CItemInfo* item = nullptr;
    const CSkillInfo* skill = nullptr;
    std::uint32_t movePriority = 0;
    std::uint32_t drawPriority = 0;  ///< Above the page's.
};

/// The dialog is over when the slot is empty again. `byMouse` tells how the player left it.
HRESULT OpenSkillDetailsDialog(TaskSlot& slot, CTaskInfo* parent, CStatusMenuResource& resource,
                               const SSkillDetails& details, bool* byMouse);
