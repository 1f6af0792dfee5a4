#include "ApsTheater.h"

std::span<const ScriptCommand> ApsTheaterCommands() {
    return {};
}
