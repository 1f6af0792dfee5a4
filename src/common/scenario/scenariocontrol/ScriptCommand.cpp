#include "scenariocontrol/ScriptCommand.h"

HRESULT detail::LogBadArgument(const ScriptArguments& arguments, std::size_t parameter) {
    return LogPrintHr(E_FAIL, Here(), LogType::Error, u"command %u: parameter %u can't be had from the script",
                      arguments.record.kind, parameter);
}
