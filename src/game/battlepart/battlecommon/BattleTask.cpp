#include "battlecommon/BattleTask.h"

#include <algorithm>
#include <array>

#include "app/InputPlus.h"

namespace {

constexpr std::size_t SlotCount = static_cast<std::size_t>(BattleSlot::Count);

CTaskInfo* topTask = nullptr;  // its slot is the caller's
std::array<TaskSlot, SlotCount> slots;

/// For each slot, on top of 5000. Those for drawing are 10 higher (BattleGetPriorities).
constexpr auto MovePriorities = std::to_array<std::uint8_t>(
    {0,  1,  2,  3,  4,  5,  6,  7,  8,  9,  10, 11, 12, 13, 15, 16, 17, 18, 19, 20, 21, 22, 23, 14, 61, 24, 25,
     26, 29, 33, 34, 35, 39, 40, 41, 42, 27, 28, 43, 44, 45, 46, 48, 63, 64, 54, 55, 56, 0,  57, 0,  58, 59, 60});
static_assert(MovePriorities.size() == SlotCount, "each slot has its priority");
static_assert(MovePriorities[static_cast<std::size_t>(BattleSlot::PlaneFront)] == 60);

struct SRoute {
    BattleSlot first;
    std::int32_t count;
    int (*handler)(CTaskInfo& battle, const SBattleEvent& event);
};
constexpr SRoute Routes[] = {
    {BattleSlot::Characters, BattleCharacterCount, BattleOnCharEvent},
    {BattleSlot::CutIn, 1, BattleOnCutInEvent},
    {BattleSlot::Interrupt, 1, BattleOnInterruptEvent},
    {BattleSlot::Menu, 1, BattleOnMenuEvent},
};

int BattleDispatchEvent(CTaskInfo& battle, const SBattleEvent& event) {
    for (const SRoute& route : Routes) {
        for (std::int32_t i = 0; i < route.count; ++i) {
            if (event.sender && event.sender == BattleGetTaskSlot(route.first + i)) {
                return route.handler(battle, event);
            }
        }
    }
    return 0;
}

}  // namespace

CTaskInfo* BattleGetTaskSlot(BattleSlot slot) {
    if (slot == BattleSlot::Battle) {
        return topTask;
    }
    return slot < BattleSlot::Count ? slots[static_cast<std::size_t>(slot)].Get() : nullptr;
}

TaskSlot& BattleTaskSlot(BattleSlot slot) {
    return slots.at(static_cast<std::size_t>(slot));
}

void BattleSetTopTask(CTaskInfo* task) {
    topTask = task;
}

SBattlePriorities BattleGetPriorities(BattleSlot slot) {
    const std::uint32_t move = 5000u + MovePriorities.at(static_cast<std::size_t>(slot));
    const bool isSong = slot == BattleSlot::Song0 || slot == BattleSlot::Song1;
    return {move, isSong ? move : move + 10};
}

int BattleSendEvent(CTaskInfo& sender, SBattleEvent event) {
    return sender.NotifyParent(event);
}

int CWork_Battle::OnMessage(CTaskInfo& task, int message, std::intptr_t param) {
    return message == TaskMsg_ChildEvent ? BattleDispatchEvent(task, *TaskMsgRecord<const SBattleEvent>(param)) : 0;
}

bool CWork_Battle::OnDeviceLost(CTaskInfo& task) {
    if (task.Has(TaskFlag::Visible)) {
        m_wasVisible = true;
        task.Hide();
    }
    return true;
}

bool CWork_Battle::OnDeviceRestored(CTaskInfo& task) {
    if (std::exchange(m_wasVisible, false)) {
        task.Show();
    }
    return true;
}

void CWork_Battle::SetName(std::u16string_view newLabel, bool closeWindow) {
    label = newLabel;
    closeWindowAfterLabel = closeWindow;
}

void BattleTaskEnd(CTaskInfo* task) {
    if (task) {
        task->SetStep(BattleTaskEndStep);
    }
}

STaskResult BattleTaskEndStep(CTaskInfo& task) {
    task.Hide();
    TaskKill(&task);
    return TaskResult_Yield;
}

STaskResult BattleTaskReleaseProc(CTaskInfo& task) {
    TaskDeactivateDetach(&task);  // the work hears of it
    task.ClearWork();
    return TaskResult_Yield;
}

bool AreSubTasksGone() {
    return std::ranges::none_of(slots, &TaskSlot::Get);
}

bool BattleIsSkipPressed(bool heldOnly) {
    if (TheInput.IsButtonDown(Button::FastForward)) {
        return true;
    }
    return !heldOnly && (TheInput.IsButtonPushed(Button::Confirm | Button::Cancel) ||
                         TheInput.IsButtonReleased(Button::MouseLeft | Button::MouseRight));
}
