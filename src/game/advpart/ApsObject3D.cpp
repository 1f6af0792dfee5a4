#include "ApsObject3D.h"

#include "AdvWork.h"
#include "advobject/AdvObjectIds.h"
#include "app/Log.h"
#include "object3d/AdvWedObject.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScriptStd.h"

namespace {

CTWork_AdvWedObject* FindObject(const CTWork_Adventure& adventure) {
    return FindWork<CTWork_AdvWedObject>(adventure.GetTask(AdvTask::Object3D));
}

HRESULT Create(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t type, std::int32_t priority,
               const std::u16string& name, bool /*waits*/) {
    constexpr std::uint32_t DefaultType = 1, HighestPriority = 0xFFFFFF;
    const auto order = static_cast<std::uint32_t>(priority);
    if (order > HighestPriority) {
        LogFail(E_INVALIDARG);
    }
    const std::uint32_t base = AdvObjectTypeBaseOrder(static_cast<std::uint32_t>(type), DefaultType);
    if (Failed(adventure.Create3DObject(order | base, name))) {
        call.ReportMistake(Here(), u"the space \"%s\" can't be shown", name);
    }
    return call.Next();
}
HRESULT Delete(ScriptCall& call, CTWork_Adventure& adventure) {
    adventure.Release3DObject();
    return call.Next();
}
HRESULT SetVisible(ScriptCall& call, CTWork_Adventure& adventure, bool visible) {
    adventure.record.object3DShown = visible;
    TaskSetVisible(adventure.GetTask(AdvTask::Object3D), visible);
    return call.Next();
}
HRESULT DoNothing(ScriptCall& call) {
    return call.Next();
}

/// Sets one parameter of the background's camera.
template <auto Parameter, typename Value>
HRESULT SetParameter(ScriptCall& call, const CTWork_Adventure& adventure, const Value& value) {
    if (CTWork_AdvWedObject* const object = FindObject(adventure)) {
        object->params.*Parameter = value;
    } else {
        call.ReportMistake(Here(), u"there is no space");
    }
    return call.Next();
}
template <auto Parameter>
HRESULT SetPoint(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t x, std::int32_t y, std::int32_t z) {
    const D3DVECTOR point{static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)};
    return SetParameter<Parameter>(call, adventure, point);
}
HRESULT SetCamFov(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t value) {
    return SetParameter<&SWedObjectParams::camFov>(call, adventure, static_cast<float>(value));
}

HRESULT PlayAnimation(ScriptCall& call, CTWork_Adventure& adventure, const std::u16string& name, bool loops) {
    if (Failed(adventure.Set3DObjectAnimation(name, loops))) {
        call.ReportMistake(Here(), u"there is no space, or no animation \"%s\"", name);
    } else {
        MayFail(FindObject(adventure)->Play());
    }
    return call.Next();
}
void SkipAnimation(CTWork_Adventure& adventure) {
    if (CTWork_AdvWedObject* const object = FindObject(adventure)) {
        object->SkipToEnd();
    }
    adventure.Clear3DObjectAnimation();
}
HRESULT EndAnimation(ScriptCall& call, CTWork_Adventure& adventure) {
    SkipAnimation(adventure);
    return call.Next();
}
HRESULT WaitForAnimation(ScriptCall& call, CTWork_Adventure& adventure, bool isSkippable) {
    const CTWork_AdvWedObject* const object = FindObject(adventure);
    if (!object || object->IsLoop()) {
        return call.Next();
    }
    return call.WaitUntil([&adventure, isSkippable] {
        ScenarioCheckSkip();
        if (isSkippable && (ScenarioIsSkipping() || ScenarioIsAdvanceInput())) {
            SkipAnimation(adventure);
        }
        const CTWork_AdvWedObject* const waited = FindObject(adventure);
        return !waited || !waited->IsPlaying();
    });
}

constexpr ScriptCommand Commands[] = {
    Command<ScriptRefuse>(114),
    Command<ScriptRefuse>(122),
    Command<Create>(154, "space"),
    Command<DoNothing>(155),
    Command<SetVisible>(156, "space-visible"),
    Command<Delete>(157, "space-delete"),
    Command<SetPoint<&SWedObjectParams::camPosition>>(158, "space-eye"),
    Command<SetPoint<&SWedObjectParams::camLookAt>>(159, "space-look"),
    Command<SetCamFov>(160, "space-view"),
    Command<PlayAnimation>(161, "space-animation"),
    Command<WaitForAnimation>(162, "space-animation-wait"),
    Command<DoNothing>(163),
    Command<DoNothing>(164),
    Command<EndAnimation>(165, "space-animation-end"),
};

}  // namespace

std::span<const ScriptCommand> ApsObject3DCommands() {
    return Commands;
}
