// All variables of the story: the global ones live in the global save, the local ones in each game's saves.
#pragma once

#include <cstdint>
#include <string_view>

#include "base/Result.h"
#include "savecontrol/ScenarioVariable.h"

inline constexpr std::u16string_view ScenarioResultName = u"rv";  ///< Many commands leave their answer there.

/// Reads the names of all variables, once at start-up.
HRESULT ScenarioVariablesInit();
void ScenarioVariablesRelease();

/// The local variable of that name, else the global one, else null.
std::int32_t* ScenarioFindVariable(std::u16string_view name);
/// Sets "rv"; E_FAIL when the story declares none.
HRESULT ScenarioSetResult(std::int32_t value);
