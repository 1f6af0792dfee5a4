#include "Dungeon.h"

#include "DungeonQuests.h"
#include "DungeonVariables.h"
#include "DungeonWork.h"

bool DungeonChoose() {
    constexpr std::int32_t PlaceCount = 4, SettingCount = 3;
    const auto choose = [](std::u16string_view variable, std::int32_t current) {
        const std::int32_t asked = DungeonGetVariable(variable);
        return asked != 0 ? asked : current;
    };
    CDungeonSaveData& record = DungeonRecord();
    const std::int32_t place = choose(DungeonVariable::Place, record.place);
    const std::int32_t setting = choose(DungeonVariable::Setting, record.setting);
    if (place < 1 || place > PlaceCount || setting < 1 || setting > SettingCount) {
        return false;
    }
    DungeonSetVariable(DungeonVariable::Place, record.place = place);
    DungeonSetVariable(DungeonVariable::Setting, record.setting = setting);
    return true;
}

HRESULT DungeonTaskCreate(CTaskInfo& parent, CTaskInfo& scenario, TaskSlot& slot) {
    constexpr std::uint32_t MovePriority = 10;
    CTaskInfo* const task = TaskCreate(&slot, u"dungeon");
    auto* const work = TaskAttachWork<CTWork_Dungeon>(task, TaskReleaseWorkProc, *task, scenario);
    if (!work) {
        TaskDestroy(task);
        return LogFail(E_FAIL);
    }
    task->SetMovePriority(MovePriority);
    task->SetDrawPriority(0);
    task->Set(TaskFlag::QuitSuspended);
    task->Show();
    // The dungeon asks its parent for scripts while it is set up.
    const HRESULT hr = TaskAttach(&parent, task) ? work->Begin() : E_FAIL;
    if (Failed(hr)) {
        TaskDestroy(task);
    }
    return hr;
}
