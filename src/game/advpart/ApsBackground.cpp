#include "ApsBackground.h"

std::span<const ScriptCommand> ApsBackgroundCommands() {
    return {};
}
