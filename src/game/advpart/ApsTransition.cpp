#include "ApsTransition.h"

std::span<const ScriptCommand> ApsTransitionCommands() {
    return {};
}
