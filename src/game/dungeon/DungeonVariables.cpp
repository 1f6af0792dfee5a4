#include "DungeonVariables.h"

#include <string>

#include "app/Log.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "text/Format.h"

namespace {

constexpr std::int32_t QuestSlots = 3;

std::int32_t* Find(std::u16string_view name) {
    std::int32_t* const value = ScenarioFindVariable(name);
    if (!value) {
        LogPrint(Here(), LogType::Error, u"error: no variable %s", name);
    }
    return value;
}

/// Empty for a slot that doesn't exist.
std::u16string OfSlot(std::u16string_view name, std::int32_t slot) {
    if (slot < 0 || slot >= QuestSlots) {
        LogFail(E_INVALIDARG);
        return {};
    }
    return Format(u"%s_%02d", name, slot + 1);
}

void SetOfSlot(std::u16string_view name, std::int32_t slot, std::int32_t value) {
    if (const std::u16string variable = OfSlot(name, slot); !variable.empty()) {
        DungeonSetVariable(variable, value);
    }
}

constexpr std::u16string_view Progress = u"nDungeonQuestProgress";

}  // namespace

std::int32_t DungeonGetVariable(std::u16string_view name) {
    const std::int32_t* const value = Find(name);
    return value ? *value : 0;
}

void DungeonSetVariable(std::u16string_view name, std::int32_t value) {
    if (std::int32_t* const variable = Find(name)) {
        *variable = value;
    }
}

void DungeonSetQuestNoVar(std::int32_t slot, std::int32_t value) {
    SetOfSlot(u"nDungeonQuestNo", slot, value);
}

void DungeonSetQuestProgressVar(std::int32_t slot, std::int32_t value) {
    SetOfSlot(Progress, slot, value);
}

std::int32_t DungeonGetQuestProgressVar(std::int32_t slot) {
    const std::u16string variable = OfSlot(Progress, slot);
    return variable.empty() ? 0 : DungeonGetVariable(variable);
}
