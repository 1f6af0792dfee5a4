#include "FieldMap.h"

#include "FieldMapWork.h"
#include "app/Log.h"
#include "tasksystem/TaskUtility.h"

HRESULT FieldMapTaskCreate(TaskSlot& slot, CTaskInfo& parent, bool& byMouse, std::uint32_t flags) {
    constexpr std::uint32_t MovePriority = 100, DrawPriority = 0;
    CTaskInfo* const task = TaskCreate(&slot, u"field map");
    auto* const work = TaskAttachWork<CTWork_FieldMap>(task, TaskReleaseWorkProc, byMouse, flags);
    task->SetMovePriority(MovePriority);
    task->SetDrawPriority(DrawPriority);
    return TaskStart(&parent, task, work ? work->Init(*task) : E_FAIL);
}

bool FieldMapIsFinished(const CTaskInfo* map) {
    CTWork_FieldMap* work = nullptr;
    return Succeeded(GetWork(map, work)) && work->HasOpened();
}

bool FieldMapHasPlaces(const CTaskInfo* map) {
    CTWork_FieldMap* work = nullptr;
    return Succeeded(GetWork(map, work)) && work->HasPlaces();
}

HRESULT FieldMapSetInputEnable(CTaskInfo* map, bool enable) {
    CTWork_FieldMap* work = nullptr;
    TRY(GetWork(map, work));
    work->SetInputEnable(enable);
    return S_OK;
}

namespace {

HRESULT Select(CTaskInfo* map, HRESULT (CFieldMapScene::*select)(std::int32_t), std::int32_t index) {
    CTWork_FieldMap* work = nullptr;
    TRY(GetWork(map, work));
    CFieldMapScene* const scene = work->GetScene();
    return scene ? (scene->*select)(index) : S_FALSE;
}

}  // namespace

HRESULT FieldMapSelectCamera(CTaskInfo* map, std::int32_t index) {
    return Select(map, &CFieldMapScene::SelectCamera, index);
}
HRESULT FieldMapSelectLight(CTaskInfo* map, std::int32_t index) {
    return Select(map, &CFieldMapScene::SelectLight, index);
}
HRESULT FieldMapSelectFog(CTaskInfo* map, std::int32_t index) {
    return Select(map, &CFieldMapScene::SelectFog, index);
}
HRESULT FieldMapSelectBloom(CTaskInfo* map, std::int32_t index) {
    return Select(map, &CFieldMapScene::SelectBloom, index);
}
