// Commands that scripts of every kind steer themselves with: branches and arithmetic. Each interpreter lists them with
// its own call record, which needs Next() and GoTo(place, form):
//
//     Command<ScriptIf<ScriptCall, std::less<>>>(17, "if <"),
//     Command<ScriptChange<ScriptCall, ScriptAdd>>(34, "add"),
#pragma once

#include <functional>
#include <string_view>

#include "scenariocontrol/ScenarioVariables.h"
#include "scenariocontrol/ScriptCommand.h"

template <typename Call>
HRESULT ScriptJump(Call& call, const ScriptPlace& place) {
    return call.GoTo(place, {});
}

template <typename Call>
HRESULT ScriptCallLabel(Call& call, const ScriptForm& form, const ScriptPlace& place) {
    return form.branch == ScriptBranch::Call ? call.GoTo(place, form) : LogFail(E_FAIL);
}

template <typename Call, typename Compare>
HRESULT ScriptIf(Call& call, std::int32_t a, std::int32_t b, const ScriptPlace& place, const ScriptForm& form) {
    return Compare()(a, b) ? call.GoTo(place, form) : call.Next();
}

template <typename Call>
HRESULT ScriptIfRv(Call& call, std::int32_t value, const ScriptPlace& place, const ScriptForm& form) {
    const std::int32_t* const rv = ScenarioFindVariable(ScenarioResultName);
    if (!rv) {
        return LogFail(E_FAIL);
    }
    return *rv == value ? call.GoTo(place, form) : call.Next();
}

struct ScriptCase {
    std::int32_t value;
    ScriptPlace place;
};
using ScriptCases = ScriptGroups<ScriptCase, std::int32_t, ScriptPlace>;

template <typename Call>
HRESULT ScriptSwitch(Call& call, std::int32_t value, const ScriptPlace& other, const ScriptCases& cases,
                     const ScriptForm& form) {
    const auto found = std::ranges::find(cases.entries, value, &ScriptCase::value);
    return call.GoTo(found == cases.entries.end() ? other : found->place, form);
}

using ScriptOperator = void (*)(std::int32_t& target, std::int32_t value);

void ScriptSet(std::int32_t& target, std::int32_t value);
void ScriptAdd(std::int32_t& target, std::int32_t value);
void ScriptSubtract(std::int32_t& target, std::int32_t value);
void ScriptMultiply(std::int32_t& target, std::int32_t value);
void ScriptDivide(std::int32_t& target, std::int32_t value);  ///< By 0: the target stays, and the log says so.
void ScriptAnd(std::int32_t& target, std::int32_t value);
void ScriptOr(std::int32_t& target, std::int32_t value);
void ScriptXor(std::int32_t& target, std::int32_t value);

template <typename Call, ScriptOperator Apply>
HRESULT ScriptChange(Call& call, std::int32_t& target, std::int32_t value) {
    Apply(target, value);
    return call.Next();
}
