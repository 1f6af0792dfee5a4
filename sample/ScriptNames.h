#pragma once

#include "KnownNames.h"
#include "ScenarioAssembler.h"

/// Looks for the names that scripts of all kinds say in their texts. `known` must stay.
CheckScriptName CheckScriptNames(const KnownNames& known);
