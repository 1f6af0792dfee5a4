#include "scenariocontrol/ScriptParameters.h"

#include "text/Text.h"

namespace detail {

namespace {

/// The next argument's text; none when it is something else.
std::optional<std::u16string> TakeText(ScriptArguments& from, CodePage page = CodePage::Chinese) {
    const std::string* const narrow = from.list.GetString(from.at++);
    return narrow ? std::optional(MbToWide(*narrow, page)) : std::nullopt;
}

/// Whether there is a text, or may be none; it goes to `out`.
bool ReadText(ScriptArguments& from, std::u16string& out, CodePage page = CodePage::Chinese) {
    const bool isPastEnd = from.IsPastEnd();
    const std::optional<std::u16string> text = TakeText(from, page);
    out = text.value_or(u"");
    return text || isPastEnd;
}

}  // namespace

bool ScriptParameter<std::int32_t>::Read(ScriptArguments& from) {
    const bool isPastEnd = from.IsPastEnd();
    const std::optional<std::int32_t> number = from.list.GetInt(from.at++);
    value = number.value_or(0);
    return number || isPastEnd;
}

bool ScriptParameter<std::int32_t&>::Read(ScriptArguments& from) {
    value = from.list.GetValuePtr(from.at++);
    return value != nullptr;
}

bool ScriptParameter<VariableArray>::Read(ScriptArguments& from) {
    value.values = from.list.GetValues(from.at++);
    return !value.values.empty();
}

bool ScriptParameter<std::u16string>::Read(ScriptArguments& from) {
    return ReadText(from, value);
}

bool ScriptParameter<JapaneseText>::Read(ScriptArguments& from) {
    return ReadText(from, value.text, CodePage::Japanese);
}

bool ScriptParameter<std::optional<std::u16string>>::Read(ScriptArguments& from) {
    value = TakeText(from);
    return true;
}

bool ScriptParameter<ScriptPlace>::Read(ScriptArguments& from) {
    const bool hasLabel = ReadText(from, value.label);
    value.file = TakeText(from).value_or(u"");
    return hasLabel;
}

bool ScriptParameter<ScriptForm>::Read(ScriptArguments& from) {
    value.branch = static_cast<ScriptBranch>(from.record.value & 0xFFFF);
    if (value.branch == ScriptBranch::Call) {
        value.returnLabel = TakeText(from).value_or(u"");
    }
    return value.branch == ScriptBranch::Jump || value.branch == ScriptBranch::Call;
}

bool ScriptParameter<RecordValue>::Read(ScriptArguments& from) {
    value.value = static_cast<std::int32_t>(from.record.value);
    return true;
}

bool ScriptParameter<NumberList>::Read(ScriptArguments& from) {
    if (from.Left() > NumberList::Limit) {
        return false;
    }
    while (from.Left() > 0) {
        const std::optional<std::int32_t> number = from.list.GetInt(from.at++);
        if (!number) {
            return false;
        }
        value.numbers.push_back(*number);
    }
    return true;
}

}  // namespace detail
