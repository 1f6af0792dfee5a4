#pragma once

#include "KnownNames.h"
#include "ScenarioAssembler.h"

/// Looks for the names that scripts of all kinds say in their texts. `known` must stay.
CheckScriptText CheckScriptNames(const KnownNames& known);
