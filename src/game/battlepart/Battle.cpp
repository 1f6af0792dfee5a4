#include "Battle.h"

#include "BattleFlow.h"
#include "DataChar.h"
#include "app/Log.h"

HRESULT TMake_Battle(CTaskInfo& parent, TaskSlot& slot, CBattleParam& param) {
    CreateBattleObjects();
    const bool isNew = !slot.Get();
    CTaskInfo* const task = TaskCreate(&slot);
    CBattleFlow* const flow = TaskAttachWork<CBattleFlow>(task, CBattleFlow::Release, *task);
    if (!flow) {
        return LogFail(E_FAIL);
    }
    if (isNew) {
        task->Set(TaskFlag::QuitSuspended);
        task->SetMessageHandler(WorkProc<&CWork_Battle::OnMessage>);
        task->SetDeviceLostCallback(WorkProc<&CWork_Battle::OnDeviceLost>);
        task->SetDeviceResetCallback(WorkProc<&CWork_Battle::OnDeviceRestored>);
        const SBattlePriorities priorities = BattleGetPriorities(BattleSlot::Battle);
        task->SetMovePriority(priorities.move);
        task->SetDrawPriority(priorities.draw);
        task->SetStep(WorkProc<&CBattleFlow::RunStep>);
        task->SetDrawProc(TaskIdleProc);
        TaskAttach(&parent, task);
    }
    BattleSetTopTask(task);
    TRY(TheBattleCtrl().Begin());
    return flow->Begin(param);
}

bool BattleIsRunning(const CTaskInfo* battle) {
    return TaskIsActive(battle);
}

HRESULT BattleReleaseSideMembers(CBattleParam& param, std::int32_t side) {
    if (side < 0 || side >= BattleSideCount) {
        return LogFail(E_INVALIDARG);
    }
    for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
        CCharInfo* const member =
            param.sides.at(static_cast<std::size_t>(side)).members.at(static_cast<std::size_t>(slot));
        if (member) {
            if (member->GetHp() == 0) {
                CountDefeatedChar(*member);
            }
            DeleteFighter(member);
            TRY(param.SetMember(side, slot, nullptr));
        }
    }
    return S_OK;
}
