#include "ScenePart.h"

#include "BackLog.h"
#include "Game.h"
#include "StartPart.h"
#include "backlogcontrol/TextHistory.h"
#include "savecontrol/LocalSave.h"
#include "tasksystem/TaskPriorities.h"

SPendingStart TheScene;

namespace {

/// The adventure runs below it, and tells here how it ends.
class CTWork_Scene final : public ITaskWork {
public:
    ~CTWork_Scene() override {
        BackLogReleaseTexture();
        TaskDeactivateDetach(m_adventure);
    }

    HRESULT Start(CTaskInfo& root) {
        TRY(TheGame->SetupSaveData());
        LocalSaveResetState();
        TextHistoryClear();
        TRY(TheGame->ResetSaveData());
        root.SetMessageHandler(WorkProc<&CTWork_Scene::OnChildResult>);
        const SAdvStartParam start{TheScene.file, TheScene.label};
        return AdvPartStartAdventureTask(m_adventure, root, MovePriority::Scripts, &start);
    }

    int OnChildResult(CTaskInfo& /*root*/, int message, std::intptr_t param) {
        const auto* const event = message == TaskMsg_ChildEvent ? TaskMsgRecord<const STaskEvent>(param) : nullptr;
        if (event && event->sender == m_adventure.Get()) {
            const bool loads = event->code == SAdvPartResult::LoadSlot;
            TheRestoreSlot = loads ? static_cast<const SAdvPartResult*>(event)->slot : 0;
            m_next = loads ? TheGameParts.newGame : TheGameParts.title;
        }
        return 0;
    }

    STaskResult Step(CTaskInfo& root) {
        if (!m_next) {
            return TaskResult_Yield;
        }
        LocalSaveReleaseData();
        TheGame->OnAdventureEnd();
        return EndPart(root, m_next);
    }

private:
    TaskSlot m_adventure;
    TaskProc m_next = nullptr;
};

}  // namespace

STaskResult ScenePartEntry(CTaskInfo& root) {
    return StartPart<CTWork_Scene>(root, GamePart::Extras);
}
