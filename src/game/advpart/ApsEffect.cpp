#include "ApsEffect.h"

std::span<const ScriptCommand> ApsEffectCommands() {
    return {};
}
