// Whom an item helps: the player uses one piece after another until none is left, or until he goes back.
#pragma once

#include <memory>

#include "StatusMenuPage.h"

class CItemInfo;

/// The selection is over when the slot is empty again. The item keeps its stack, even when that is used up.
HRESULT OpenTargetCharaSelect(TaskSlot& slot, CTaskInfo* parent, SStatusMenuContext& menu,
                              std::shared_ptr<CItemInfo> item, std::uint32_t drawPriority);

/// Whether a piece would do anything for one of the members.
bool HelpsAnybody(const SStatusMenuContext& menu, const CItemInfo& item);
/// One piece, for all members.
HRESULT UseItemOnMembers(const SStatusMenuContext& menu, CItemInfo& item);
