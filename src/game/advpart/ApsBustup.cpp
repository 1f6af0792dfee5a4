#include "ApsBustup.h"

std::span<const ScriptCommand> ApsBustupCommands() {
    return {};
}
