#include "BattleCharTask.h"

#include <algorithm>
#include <chrono>

#include "CharDataAccess.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/Log.h"
#include "battlecommon/BattleChar.h"

namespace {

/// The clip has ended; its last picture stays.
STaskResult BattleStepHold(CTaskInfo& /*task*/) {
    return TaskResult_Yield;
}

using Clock = std::chrono::steady_clock;

}  // namespace

class CWork_BattleCharTask final : public CWork_Battle {
public:
    enum class State : std::uint8_t { Idle, Playing, Holding };

    void SetState(CTaskInfo& task, State newState);
    void PostCameraEvents(CTaskInfo& task) const;
    bool IsLayerFinished(BattleLayer layer) const;

    CBattleChar* character = nullptr;
    State state = State::Idle;
    std::array<bool, 2> isPaused{};
    bool hasStopped = false;

private:
    struct SEvents {
        std::int32_t damages = 0;
        bool hit = false, secondHit = false, flash = false, stop = false, hidesHud = false, showsHud = false;
        bool hasOffset = false;
        D3DVECTOR offset{};
    };

    STaskResult StepPlay(CTaskInfo& task);
    bool StepAnimation(std::uint32_t milliseconds, bool& stepped, SEvents& events);
    bool StepLayers(std::uint32_t slice, bool& main, bool& sub);
    bool Latch(SEvents& events) const;
    void LogSlowStep(std::int64_t took, std::uint32_t milliseconds) const;
    void PostEvents(CTaskInfo& task, const SEvents& events) const;
};

void CWork_BattleCharTask::SetState(CTaskInfo& task, State newState) {
    state = newState;
    task.SetStep(state == State::Idle      ? TaskIdleProc
                 : state == State::Playing ? WorkProc<&CWork_BattleCharTask::StepPlay>
                                           : BattleStepHold);
}

bool CWork_BattleCharTask::IsLayerFinished(BattleLayer layer) const {
    return !character || (!character->clips.HasNextClip(layer) && character->clips.HasEnded(layer));
}

STaskResult CWork_BattleCharTask::StepPlay(CTaskInfo& task) {
    if (!character) {
        return TaskResult_Yield;
    }
    constexpr std::uint32_t fast = 8;
    const std::uint32_t elapsed = TheFrameTimer.GetElapsed() * (TheInput.IsButtonDown(Button::FastForward) ? fast : 1);
    SEvents events;
    bool stepped = false;
    if (StepAnimation(elapsed, stepped, events)) {
        CBattleClips& clips = character->clips;
        if (clips.IsLayerStopping(BattleLayer::Main) || clips.IsLastClip(BattleLayer::Main)) {
            SetState(task, State::Holding);
        } else {
            MayFail(clips.NextClip(BattleLayer::Main));
            if (!clips.HasClip(BattleLayer::Main)) {
                SetState(task, State::Idle);
            }
        }
    }
    if (stepped) {
        PostEvents(task, events);
    }
    return TaskResult_Yield;
}

bool CWork_BattleCharTask::StepLayers(std::uint32_t slice, bool& main, bool& sub) {
    CBattleClips& clips = character->clips;
    const bool hasEnded = !isPaused[0] && clips.StepEso(slice, main, BattleLayer::Main);
    if (!isPaused[1]) {
        clips.StepEso(slice, sub, BattleLayer::Sub);
    }
    return hasEnded;
}

/// In small slices, so that no event of the animation is passed over.
bool CWork_BattleCharTask::StepAnimation(std::uint32_t milliseconds, bool& stepped, SEvents& events) {
    constexpr std::uint32_t largestSlice = 33;
    constexpr std::int64_t slow = 100;
    const Clock::time_point start = Clock::now();
    const bool hasMain = character->clips.HasClip(BattleLayer::Main);
    bool hasEnded = false, main = false, sub = false, isOver = false;
    hasStopped = false;
    for (std::uint32_t left = milliseconds; left > 0 && !hasEnded && !isOver;) {
        const std::uint32_t slice = std::min(left, largestSlice);
        hasEnded = StepLayers(slice, main, sub);
        left -= slice;
        isOver = main && Latch(events);
    }
    hasStopped = events.stop;
    if (!isPaused[0]) {
        character->clips.UpdateCentreX();
    }
    const std::int64_t took = std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - start).count();
    if (took > slow) {
        LogSlowStep(took, milliseconds);
    }
    stepped = hasMain ? main : sub;
    return hasEnded;
}

void CWork_BattleCharTask::LogSlowStep(std::int64_t took, std::uint32_t milliseconds) const {
    const std::u16string_view name = character->data ? CharDataGetName(*character->data) : u"null";
    if (const SBattleClip* const clip = character->clips.GetClip(BattleLayer::Main)) {
        LogPrint(Here(), LogType::Warning,
                 u"Name = %s\nCashName = \"%s\" [CompName = %s]\nProcess Time = %d (dwTime = %d)", name, clip->file,
                 clip->layer, took, milliseconds);
    } else {
        LogPrint(Here(), LogType::Warning, u"Name = %s\nProcess Time = %d (dwTime = %d)", name, took, milliseconds);
    }
}

/// True when the rest of the frame's time is dropped: the battle must see this picture.
bool CWork_BattleCharTask::Latch(SEvents& events) const {
    const CBattleClips& clips = character->clips;
    const auto latch = [&clips](bool& flag, BattleClipEvent event) {
        const bool isNow = clips.HasEvent(event);
        flag = flag || isNow;
        return isNow;
    };
    events.damages += clips.HasEvent(BattleClipEvent::Damage) ? 1 : 0;
    latch(events.hit, BattleClipEvent::Hit);
    latch(events.secondHit, BattleClipEvent::SecondHit);
    latch(events.hidesHud, BattleClipEvent::HideHud);
    latch(events.showsHud, BattleClipEvent::ShowHud);
    const bool stops = latch(events.stop, BattleClipEvent::Stop);
    const bool flashes = latch(events.flash, BattleClipEvent::Flash);
    D3DVECTOR offset;
    const bool applies = clips.GetEsoEventData(offset);
    if (applies) {
        events.hasOffset = true;
        events.offset = offset;
    }
    return stops || flashes || applies;
}

void CWork_BattleCharTask::PostCameraEvents(CTaskInfo& task) const {
    SBattleEvent camera(BattleEvent::Camera);
    SBattleEvent angle(BattleEvent::CameraAngle);
    if (character && character->clips.HasEsoCamera() &&
        character->clips.GetEsoCamera(camera.eye, camera.at, angle.angle)) {
        BattleSendEvent(task, camera);
        BattleSendEvent(task, angle);
    }
}

void CWork_BattleCharTask::PostEvents(CTaskInfo& task, const SEvents& events) const {
    PostCameraEvents(task);
    const auto post = [this, &task](bool happened, BattleEvent kind, std::int32_t value = 0, std::int32_t value2 = 0,
                                    POINT position = {}) {
        if (happened && character) {
            SBattleEvent event(kind);
            event.value = value;
            event.value2 = value2;
            event.position = position;
            BattleSendEvent(task, event);
        }
    };
    CBattleClips& clips = character->clips;
    post(clips.HasCentreObject(), BattleEvent::Scroll, clips.GetCentreX() - clips.GetPreviousCentreX());
    post(events.hit, BattleEvent::Hit, clips.GetHitEventCount());
    std::int32_t total = 0;
    const std::int32_t count = clips.GetDamageEventCount(total);
    for (std::int32_t i = count - events.damages; i < count; ++i) {
        post(true, BattleEvent::ShowResults, i, total);
    }
    post(events.hasOffset, BattleEvent::ApplyEffect, 0, 0,
         {static_cast<std::int32_t>(events.offset.x), static_cast<std::int32_t>(events.offset.y)});
    post(events.secondHit, BattleEvent::SecondHit);
    post(events.stop, BattleEvent::Nothing);
    post(events.flash, BattleEvent::Flash);
    post(events.hidesHud, BattleEvent::Hud, 1);
    post(events.showsHud, BattleEvent::Hud, 0);
}

namespace {

CWork_BattleCharTask* Find(const CTaskInfo* task) {
    return FindWork<CWork_BattleCharTask>(task);
}

CBattleClips* FindClips(const CTaskInfo* task) {
    const CWork_BattleCharTask* const work = Find(task);
    return work && work->character ? &work->character->clips : nullptr;
}

}  // namespace

HRESULT TMake_BattleCharTask(CTaskInfo& parent, BattleSlot slot, CBattleChar& character) {
    if (BattleTaskCreate<CWork_BattleCharTask>(slot)) {
        TaskAttach(&parent, BattleGetTaskSlot(slot));
    }
    CTaskInfo* const task = BattleGetTaskSlot(slot);
    CWork_BattleCharTask* const work = Find(task);
    if (!work) {
        return LogFail(E_FAIL);
    }
    if (work->character && work->character != &character && work->character->animationTask == task) {
        work->character->animationTask = nullptr;
    }
    work->character = &character;
    character.animationTask = task;
    task->Hide();
    work->SetState(*task, CWork_BattleCharTask::State::Idle);
    return S_OK;
}

void TCtrlChild_BattleChar_Play(CTaskInfo* task) {
    if (CWork_BattleCharTask* const work = Find(task)) {
        work->SetState(*task, CWork_BattleCharTask::State::Playing);
    }
}

void TCtrlChild_BattleChar_End(CTaskInfo* task) {
    if (CWork_BattleCharTask* const work = Find(task)) {
        if (work->character && work->character->animationTask == task) {
            work->character->animationTask = nullptr;
        }
        TaskKill(task);  // its slot may be needed in this frame
    }
}

CBattleChar* TCtrlChild_BattleChar_GetChar(CTaskInfo* task) {
    const CWork_BattleCharTask* const work = Find(task);
    return work ? work->character : nullptr;
}

bool TCtrlChild_BattleChar_IsIdle(CTaskInfo* task) {
    const CBattleClips* const clips = FindClips(task);
    return !clips || !clips->HasClip(BattleLayer::Main) || Find(task)->state != CWork_BattleCharTask::State::Playing;
}

bool TCtrlChild_BattleChar_IsMainLayerDone(CTaskInfo* task) {
    const CBattleClips* const clips = FindClips(task);
    const bool plays =
        clips && clips->HasClip(BattleLayer::Main) && Find(task)->state != CWork_BattleCharTask::State::Idle;
    return !plays || Find(task)->IsLayerFinished(BattleLayer::Main);
}

bool TCtrlChild_BattleChar_IsBusy(CTaskInfo* task) {
    const CBattleClips* const clips = FindClips(task);
    if (!clips) {
        return false;
    }
    if (!clips->HasClip(BattleLayer::Main)) {
        return clips->HasClip(BattleLayer::Sub);
    }
    return !Find(task)->IsLayerFinished(BattleLayer::Sub) || !Find(task)->IsLayerFinished(BattleLayer::Main);
}

bool TCtrlChild_BattleChar_IsLooping(CTaskInfo* task) {
    const CBattleClips* const clips = FindClips(task);
    return clips && clips->IsLooping(BattleLayer::Main);
}

bool TCtrlChild_BattleChar_AreClipsLoaded(CTaskInfo* task, HRESULT& failure) {
    CBattleClips* const clips = FindClips(task);
    failure = clips ? S_OK : E_FAIL;
    return clips && clips->AreClipsLoaded(failure);
}

void TCtrlChild_BattleChar_StopEso(CTaskInfo* task) {
    if (CBattleClips* const clips = FindClips(task)) {
        clips->StopLastClip();
    }
}

HRESULT TCtrlChild_BattleChar_NextClip(CTaskInfo* task) {
    CBattleClips* const clips = FindClips(task);
    return clips ? clips->NextClip(BattleLayer::Main) : S_FALSE;
}

HRESULT TCtrlChild_BattleChar_RestartClip(CTaskInfo* task) {
    CBattleClips* const clips = FindClips(task);
    return clips ? clips->RestartNextClip(false, BattleLayer::Main) : S_FALSE;
}

void TCtrlChild_BattleChar_SetLayerPaused(CTaskInfo* task, bool pause, BattleLayer layer) {
    if (CWork_BattleCharTask* const work = Find(task)) {
        work->isPaused.at(static_cast<std::size_t>(layer)) = pause;
    }
}

bool TCtrlChild_BattleChar_GetEventFlag(CTaskInfo* task) {
    CWork_BattleCharTask* const work = Find(task);
    return work && std::exchange(work->hasStopped, false);
}

void TCtrlChild_BattleChar_PostCameraEvents(CTaskInfo* task) {
    if (const CWork_BattleCharTask* const work = Find(task)) {
        work->PostCameraEvents(*task);
    }
}
