#include "EffectCommand.h"

#include <algorithm>

#include "advobject/AdvObjectIds.h"
#include "scenariocontrol/ScenarioInput.h"
#include "systemoption/SystemInf.h"
#include "tasksystem/TaskPriorities.h"
#include "tasksystem/TaskUtility.h"

std::uint32_t GetEffectPriority(std::int32_t layer, std::int32_t order) {
    constexpr auto FilterLayer = static_cast<std::uint32_t>(AdvObjectType::Filter);
    return AdvObjectTypeBaseOrder(static_cast<std::uint32_t>(layer), FilterLayer) | static_cast<std::uint32_t>(order);
}

SEffectPlace GetEffectPlace(CTWork_Adventure& adventure, AdvTask effect, std::int32_t layer, std::int32_t order) {
    return {adventure.Slot(effect), adventure.GetAdventureTask(), MovePriority::Screen,
            GetEffectPriority(layer, order)};
}

std::uint32_t GetEffectTime(std::int32_t milliseconds) {
    constexpr std::uint32_t Longest = 30000;
    return std::min(static_cast<std::uint32_t>(milliseconds), Longest);
}

bool ArePassingEffectsShown() {
    return !ScenarioIsSkipping() && TheSystemInf.IsScreenEffectEnabled();
}

HRESULT WaitForEffect(ScriptCall& call, CTWork_Adventure& adventure, AdvTask effect) {
    return call.WaitUntil([&adventure, effect] {
        ScenarioCheckSkip();
        if (ScenarioIsSkipping()) {
            TaskDeactivateDetach(adventure.GetTask(effect));
        }
        return !TaskIsActive(adventure.GetTask(effect));
    });
}
