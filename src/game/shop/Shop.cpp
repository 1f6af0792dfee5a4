#include "Shop.h"

#include "DataFile.h"
#include "ShopGoods.h"
#include "ShopWork.h"
#include "app/Log.h"
#include "tasksystem/TaskUtility.h"

/// The mode says who the story sends there; all find the same shop.
HRESULT OpenShop(TaskSlot& slot, CTaskInfo& parent, std::uint32_t movePriority, std::uint32_t drawPriority,
                 std::uint32_t /*mode*/) {
    CTaskInfo* const task = TaskCreate(&slot, u"shop");
    auto* const work = TaskAttachWork<CTWork_Shop>(task, TaskReleaseWorkProc);
    task->SetMovePriority(movePriority);
    task->SetDrawPriority(drawPriority);
    return TaskStart(&parent, task, work ? work->Init(*task) : E_FAIL);
}

bool ShopFileExists(std::u16string_view shop) {
    CPartialFile file;
    return !shop.empty() && Succeeded(OpenDataFile(file, ShopArchive, std::u16string(shop) + u".bin"));
}
