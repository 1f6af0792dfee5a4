#include "scenariocontrol/ScriptCommand.h"

#include "app/Log.h"
#include "scenariocontrol/ScenarioInput.h"
#include "text/Text.h"

namespace detail {

bool ScriptParameter<std::u16string>::Read(const ScriptArguments& from, std::size_t i) {
    const std::string* const narrow = from.list.GetString(i);
    text = narrow ? MbToWide(*narrow) : std::u16string();
    return narrow != nullptr;
}

bool ScriptParameter<JapaneseText>::Read(const ScriptArguments& from, std::size_t i) {
    const std::string* const narrow = from.list.GetString(i);
    text.text = narrow ? MbToWide(*narrow, CodePage::Japanese) : std::u16string();
    return narrow != nullptr;
}

bool ScriptParameter<std::optional<std::u16string>>::Read(const ScriptArguments& from, std::size_t i) {
    const std::string* const narrow = from.list.GetString(i);
    text = narrow ? std::optional(MbToWide(*narrow)) : std::nullopt;
    return true;
}

bool ScriptParameter<NumberList>::Read(const ScriptArguments& from, std::size_t i) {
    const std::size_t count = from.list.Count() - i;
    if (count > NumberList::Limit) {
        return false;
    }
    for (list.count = 0; list.count < count; ++list.count) {
        const std::optional<std::int32_t> number = from.list.GetInt(i + list.count);
        if (!number) {
            return false;
        }
        list.numbers[list.count] = *number;
    }
    return true;
}

void RunSkipCheck() {
    ScenarioCheckSkip();
}

HRESULT LogBadArgument(const ScriptArguments& arguments, std::size_t parameter) {
    return LogPrintHr(E_FAIL, Here(), LogType::Error, u"command %u: parameter %u can't be had from the script",
                      arguments.record.kind, parameter);
}

}  // namespace detail
