#pragma once

#include "KnownNames.h"
#include "ScenarioAssembler.h"

/// Checks the names that commands of scripts take. `known` must outlive the returned function.
CheckScriptName CheckScriptNames(const KnownNames& known);
