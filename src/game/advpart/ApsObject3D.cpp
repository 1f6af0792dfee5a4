#include "ApsObject3D.h"

std::span<const ScriptCommand> ApsObject3DCommands() {
    return {};
}
