// The adventure's stage, the 3D background behind it, and the theater in its place.
#include "AdvWork.h"
#include "advobject/AdvObjectManager.h"
#include "app/Log.h"
#include "object3d/AdvWedObject.h"
#include "savecontrol/LocalSaveData.h"
#include "theater/AdvTheater.h"

namespace {

constexpr std::uint32_t TheaterPriority = 0x4000000;

}  // namespace

HRESULT CTWork_Adventure::ClearStage() {
    TRY(EndTheater());
    for (std::size_t task = 0; task <= static_cast<std::size_t>(AdvTask::Animation); ++task) {
        TaskKill(m_tasks[task]);
    }
    Release3DObject();
    CAdvSaveData::ForEachEffect(record, [](auto& effect) { effect.active = false; });
    m_vibration.Reset();
    TheObjectManager.DeleteAllObjects();
    TRY(LogHr(CurrentGameState().ResetPart(SavePart::Objects)));
    return ClearAllText();
}

/// The game state forgets the old one as well: it would come back with what was saved of it last.
HRESULT CTWork_Adventure::NewStage() {
    TheObjectManager.DeleteAll();
    TRY(LogHr(CurrentGameState().ResetPart(SavePart::Objects)));
    return LogHr(AdvObject::InitImageBuffer(StoryPages));
}

HRESULT CTWork_Adventure::Create3DObject(std::uint32_t drawPriority, std::u16string_view name) {
    record.object3DName = name;
    TRY(AdvWedObjectCreate({Slot(AdvTask::Object3D), m_task, 0, drawPriority}));
    record.object3D = {.active = true, .drawPriority = drawPriority, .param = {}};
    record.object3DShown = false;
    return S_OK;
}

/// Its animation doesn't play again.
HRESULT CTWork_Adventure::Restore3DObject() {
    TRY(AdvWedObjectCreate({Slot(AdvTask::Object3D), m_task, 0, record.object3D.drawPriority}, record.object3D.param));
    TaskSetVisible(GetTask(AdvTask::Object3D), record.object3DShown);
    return S_OK;
}

void CTWork_Adventure::Remember3DObject() {
    if (const auto* const object = FindWork<CTWork_AdvWedObject>(GetTask(AdvTask::Object3D))) {
        record.object3D.param = object->params;
    }
}

void CTWork_Adventure::Release3DObject() {
    TaskDeactivateDetach(GetTask(AdvTask::Object3D));
    record.object3D.active = false;
    record.object3DShown = false;
}

HRESULT CTWork_Adventure::Set3DObjectAnimation(std::u16string_view name, bool loops) {
    record.object3DAnimation = name;
    record.object3DAnimationOption = loops;
    CTWork_AdvWedObject* object = nullptr;
    HRESULT hr = AdvWedObjectGetWork(GetTask(AdvTask::Object3D), object);
    hr = Failed(hr) ? hr : object->LoadAnimation(name, loops);
    if (Failed(hr)) {
        Clear3DObjectAnimation();
    }
    return hr;
}

void CTWork_Adventure::Clear3DObjectAnimation() {
    if (auto* const object = FindWork<CTWork_AdvWedObject>(GetTask(AdvTask::Object3D))) {
        object->ClearAnimation();
    }
    record.object3DAnimation.clear();
}

HRESULT CTWork_Adventure::BeginTheater() {
    if (GetTask(AdvTask::Theater)) {
        return S_OK;
    }
    TRY(LogHr(AdvTheaterCreate({Slot(AdvTask::Theater), m_task, 0, TheaterPriority})));
    UpdateActionAvailability();
    return NewStage();
}

HRESULT CTWork_Adventure::EndTheater() {
    if (!GetTask(AdvTask::Theater)) {
        return S_OK;
    }
    TaskDeactivateDetach(GetTask(AdvTask::Theater));
    UpdateActionAvailability();
    return NewStage();
}
