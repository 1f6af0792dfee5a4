#include "battlecommon/BattleTask.h"

#include <algorithm>
#include <array>

#include "BattleCharTask.h"
#include "app/InputPlus.h"

namespace {

constexpr std::size_t SlotCount = static_cast<std::size_t>(BattleSlot::Count);
constexpr std::size_t CharacterCount = 8;

CTaskInfo* topTask = nullptr;  // its slot is the caller's
std::array<TaskSlot, SlotCount> slots;

/// Above 5000; what is drawn later lies 10 higher.
constexpr std::array<std::uint8_t, SlotCount> MovePriorities = [] {
    std::array<std::uint8_t, SlotCount> offsets{};
    for (std::size_t i = 0; i < SlotCount; ++i) {
        offsets[i] = static_cast<std::uint8_t>(i);
    }
    constexpr std::pair<BattleSlot, std::uint8_t> others[] = {
        {BattleSlot::ActorDamage, 15},  {BattleSlot::Damage, 16},
        {BattleSlot::Damage + 1, 17},   {BattleSlot::Damage + 2, 18},
        {BattleSlot::Damage + 3, 19},   {BattleSlot::Damage + 4, 20},
        {BattleSlot::Damage + 5, 21},   {BattleSlot::Damage + 6, 22},
        {BattleSlot::Damage + 7, 23},   {BattleSlot::Conclusion, 14},
        {BattleSlot::Interrupt, 61},    {BattleSlot::PlaneMiddle, 24},
        {BattleSlot::PhaseState, 25},   {BattleSlot::Fumble, 26},
        {BattleSlot::Audience, 29},     {BattleSlot::Cockpit0, 33},
        {BattleSlot::ActPoint0, 34},    {BattleSlot::PosChange0, 35},
        {BattleSlot::Cockpit1, 39},     {BattleSlot::ActPoint1, 40},
        {BattleSlot::PosChange1, 41},   {BattleSlot::Approval, 42},
        {BattleSlot::Song1, 27},        {BattleSlot::Song0, 28},
        {BattleSlot::EffectString, 43}, {BattleSlot::SkillName0, 44},
        {BattleSlot::SkillName1, 45},   {BattleSlot::Menu, 46},
        {BattleSlot::Result, 48},       {BattleSlot::StartString, 63},
        {BattleSlot::ChangePhase, 64},  {BattleSlot::VictoryCondition, 54},
        {BattleSlot::Info, 55},         {BattleSlot::SelectInfo, 56},
        {BattleSlot::Dialog, 57},       {BattleSlot::MessageWindow, 58},
        {BattleSlot::Choice, 59},       {BattleSlot::PlaneFront, 60},
    };
    for (const auto& [slot, offset] : others) {
        offsets[static_cast<std::size_t>(slot)] = offset;
    }
    return offsets;
}();

struct SRoute {
    BattleSlot first;
    std::int32_t count;
    int (*handler)(CTaskInfo& battle, const SBattleEvent& event);
};
constexpr SRoute Routes[] = {
    {BattleSlot::Characters, CharacterCount, BattleOnCharEvent},
    {BattleSlot::CutIn, 1,
     [](CTaskInfo& /*battle*/, const SBattleEvent& event) {
         return event.Event() == BattleEvent::CutInBusy ? BattleIsAnyCharBusy() : 0;
     }},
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

int BattleIsAnyCharBusy() {
    for (std::int32_t i = 0; i < static_cast<std::int32_t>(CharacterCount); ++i) {
        if (TCtrlChild_BattleChar_IsBusy(BattleGetTaskSlot(BattleSlot::Characters + i))) {
            return 1;
        }
    }
    return 0;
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
    task.ClearWork();
    TaskDeactivateDetach(&task);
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
