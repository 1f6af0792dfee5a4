#include "ApsCharacter.h"

std::span<const ScriptCommand> ApsCharacterCommands() {
    return {};
}
