// The tasks of a battle: one at the top, and all others below it, each in a slot of its own. They tell the top one what
// happens with a BattleEvent.
#pragma once

#include <cstdint>
#include <string>

#include "app/Tween.h"
#include "direct3d/Direct3D.h"
#include "tasksystem/TaskUtility.h"

class CBattleChar;

enum class BattleSlot : std::uint8_t {
    Battle = 0,
    Stage = 1,
    PlaneBehind = 2,
    PartyEso = 3,
    Characters = 4,  ///< The first of eight.
    CutIn = 12,
    CharScript = 13,
    ActorDamage = 14,
    Damage = 15,  ///< The first of eight, four for each side.
    Conclusion = 23,
    Interrupt = 24,
    PlaneMiddle = 25,
    PhaseState = 26,
    Fumble = 27,
    Audience = 28,
    Cockpit0 = 29,
    ActPoint0 = 30,
    PosChange0 = 31,
    Cockpit1 = 32,
    ActPoint1 = 33,
    PosChange1 = 34,
    Approval = 35,
    Song1 = 36,
    Song0 = 37,
    EffectString = 38,
    SkillName0 = 39,
    SkillName1 = 40,
    Menu = 41,
    Result = 42,
    StartString = 43,
    ChangePhase = 44,
    VictoryCondition = 45,
    Info = 46,
    SelectInfo = 47,
    ActionInfo = 48,
    Dialog = 49,
    StatusMenu = 50,
    MessageWindow = 51,
    Choice = 52,
    PlaneFront = 53,
    Count = 54,
};
inline constexpr std::int32_t BattleCharacterCount = 8;  ///< On both sides together.
/// That of a side, for the slots that each side has.
constexpr BattleSlot OfSide(BattleSlot slot0, BattleSlot slot1, std::int32_t side) {
    return side == 0 ? slot0 : slot1;
}
constexpr BattleSlot operator+(BattleSlot slot, std::int32_t number) {
    return static_cast<BattleSlot>(static_cast<std::int32_t>(slot) + number);
}

/// Null for an empty slot, and for one that doesn't exist.
CTaskInfo* BattleGetTaskSlot(BattleSlot slot);
/// For whoever makes the task. Not for the top one: its slot is that of the battle's caller.
TaskSlot& BattleTaskSlot(BattleSlot slot);
void BattleSetTopTask(CTaskInfo* task);
struct SBattlePriorities {
    std::uint32_t move;
    std::uint32_t draw;
};
SBattlePriorities BattleGetPriorities(BattleSlot slot);

enum class BattleEvent : std::int32_t {
    Camera = 1,  ///< eye, at
    CameraAngle = 2,
    Scroll = 3,
    Hit = 4,
    ShowResults = 5,
    ApplyEffect = 6,  ///< position
    SecondHit = 7,
    Nothing = 8,
    Flash = 9,
    Hud = 10,          ///< value: 0 shows it
    AnyCharBusy = 11,  ///< Answered with 1 while anybody still moves.
    Reaction = 12,     ///< character
    MenuOpened = 13,
    MenuClosed = 14,
    ActPointLayout = 15,  ///< value: 1 while orders are given
    CommandOpened = 16,
    CommandClosed = 17,
};

struct SBattleEvent : STaskEvent {
    explicit SBattleEvent(BattleEvent event) { code = static_cast<std::int32_t>(event); }
    BattleEvent Event() const { return static_cast<BattleEvent>(code); }

    std::int32_t value = 0;
    std::int32_t value2 = 0;
    float angle = 0;
    POINT position;
    D3DVECTOR eye, at;
    CBattleChar* character = nullptr;
};
/// To the top task, from one of its children. Returns its answer.
int BattleSendEvent(CTaskInfo& sender, SBattleEvent event);
// What answers them. The sender's slot decides.
int BattleOnCharEvent(CTaskInfo& battle, const SBattleEvent& event);
int BattleOnCutInEvent(CTaskInfo& battle, const SBattleEvent& event);
int BattleOnInterruptEvent(CTaskInfo& battle, const SBattleEvent& event);
int BattleOnMenuEvent(CTaskInfo& battle, const SBattleEvent& event);

/// Base of the works of all battle tasks.
class CWork_Battle : public ITaskWork {
public:
    /// The message handler of the top task.
    int OnMessage(CTaskInfo& task, int message, std::intptr_t param);
    // A task that is shown hides before the device is reset, and comes back afterwards.
    bool OnDeviceLost(CTaskInfo& task);
    bool OnDeviceRestored(CTaskInfo& task);

    /// The label of the common script that the top task runs next. `closeWindow`: the message window goes afterwards.
    void SetName(std::u16string_view newLabel, bool closeWindow);
    void SetFade(std::uint32_t milliseconds, float from, float to) { fade.SetMs(milliseconds, from, to); }

    std::u16string label;
    bool closeWindowAfterLabel = false;
    CBattleChar* labelChar = nullptr;  ///< Whose script runs, or for whom the computer's side chooses.
    CFloatTween fade;                  ///< Or only a timer: many works wait for its end.

private:
    bool m_wasVisible = false;
};

/// The task ends with its next step.
void BattleTaskEnd(CTaskInfo* task);
STaskResult BattleTaskEndStep(CTaskInfo& task);
/// Release callback of all tasks but the top one.
STaskResult BattleTaskReleaseProc(CTaskInfo& task);
/// All but the top one have ended.
bool AreSubTasksGone();

/// A new task for an empty slot: it stands still while the player is asked whether to quit, and survives a reset of the
/// device. The caller gives it its step and its draw function, and attaches it. Null when the slot has one already.
template <typename Work, typename... Args>
Work* BattleTaskCreate(BattleSlot slot, std::u16string_view name = {}, Args&&... args) {
    if (BattleGetTaskSlot(slot)) {
        return nullptr;
    }
    CTaskInfo* const task = TaskCreate(&BattleTaskSlot(slot), name);
    Work* const work = TaskAttachWork<Work>(task, BattleTaskReleaseProc, std::forward<Args>(args)...);
    task->Set(TaskFlag::QuitSuspended);
    task->SetDeviceLostCallback(WorkProc<&CWork_Battle::OnDeviceLost>);
    task->SetDeviceResetCallback(WorkProc<&CWork_Battle::OnDeviceRestored>);
    const SBattlePriorities priorities = BattleGetPriorities(slot);
    task->SetMovePriority(priorities.move);
    task->SetDrawPriority(priorities.draw);
    task->SetStep(TaskIdleProc);
    task->SetDrawProc(TaskIdleProc);
    return work;
}

/// Whether the player cuts something short: with `heldOnly` only fast-forward does.
bool BattleIsSkipPressed(bool heldOnly);
