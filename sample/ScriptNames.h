#pragma once

#include "KnownNames.h"
#include "ScenarioAssembler.h"

/// Checks the names that commands of scripts take as texts. `known` must outlive the returned function.
CheckScriptName CheckScriptNames(const KnownNames& known);
