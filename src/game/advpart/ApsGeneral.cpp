#include "ApsGeneral.h"

#include "AdvWork.h"

namespace {

/// The last command of the run: nothing follows it.
HRESULT ReturnToTitle(ScriptCall& call, CTWork_Adventure& adventure) {
    adventure.ReturnToTitle();
    return call.WaitUntil([] { return false; });
}

constexpr ScriptCommand Commands[] = {
    LastCommand<ReturnToTitle>(172, "to-title"),
};

}  // namespace

std::span<const ScriptCommand> ApsGeneralCommands() {
    return Commands;
}
