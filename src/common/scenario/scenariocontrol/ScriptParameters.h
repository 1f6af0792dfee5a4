// What parameters of a command's handler can be, and how they are filled from the script. ScriptCommand.h lists them.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "scenariocontrol/ParamCtrl3.h"
#include "scenariocontrol/ScriptWord.h"

struct JapaneseText {
    std::u16string text;
};
struct RecordValue {
    std::int32_t value = 0;
};
struct VariableArray {
    std::span<std::int32_t> values;  ///< Up to the end of the store.
};
struct NumberList {
    static constexpr std::size_t Limit = 32;
    std::vector<std::int32_t> numbers;
};
/// A label, in another file if there is one.
struct ScriptPlace {
    std::u16string label;
    std::u16string file;
};
/// How a branch goes to its place.
struct ScriptForm {
    ScriptBranch branch = ScriptBranch::Jump;
    std::u16string returnLabel{};  ///< Of a call.
};
/// Each entry is made of arguments of these types: ScriptGroups<Choice, std::u16string, std::int32_t>.
template <typename Entry, typename... Arguments>
struct ScriptGroups {
    std::vector<Entry> entries;
};

namespace detail {

struct ScriptArguments {
    SScenarioRecord record;  ///< The command's own.
    CParamCtrl3 list;
    bool mayEndEarly;    ///< Arguments past the record's count are 0 or none.
    bool countsGroups;   ///< The record's value is the number of groups.
    std::size_t at = 0;  ///< The next argument.

    std::size_t Left() const { return list.Count() - std::min(at, list.Count()); }
    bool IsPastEnd() const { return mayEndEarly && Left() == 0; }
};

template <typename T, ScriptArgument... Kinds>
struct ScriptParameterBase {
    static constexpr std::array<ScriptArgument, sizeof...(Kinds)> Shape{Kinds...};
    T value{};
    T Get() { return std::move(value); }
};

/// How a parameter is filled from the next arguments. False when they are not what it asks for.
template <typename T>
struct ScriptParameter;

template <>
struct ScriptParameter<std::int32_t> : ScriptParameterBase<std::int32_t, ScriptArgument::Number> {
    bool Read(ScriptArguments& from);
};
template <>
struct ScriptParameter<bool> : ScriptParameter<std::int32_t> {
    bool Get() const { return value != 0; }
};
template <>
struct ScriptParameter<std::int32_t&> : ScriptParameterBase<std::int32_t*, ScriptArgument::Variable> {
    bool Read(ScriptArguments& from);
    std::int32_t& Get() const { return *value; }
};
template <>
struct ScriptParameter<VariableArray> : ScriptParameterBase<VariableArray, ScriptArgument::Variable> {
    bool Read(ScriptArguments& from);
};
template <>
struct ScriptParameter<std::u16string> : ScriptParameterBase<std::u16string, ScriptArgument::Text> {
    bool Read(ScriptArguments& from);
};
template <>
struct ScriptParameter<JapaneseText> : ScriptParameterBase<JapaneseText, ScriptArgument::JapaneseText> {
    bool Read(ScriptArguments& from);
};
template <>
struct ScriptParameter<std::optional<std::u16string>>
    : ScriptParameterBase<std::optional<std::u16string>, ScriptArgument::OptionalText> {
    bool Read(ScriptArguments& from);
};
template <>
struct ScriptParameter<ScriptPlace> : ScriptParameterBase<ScriptPlace, ScriptArgument::Place> {
    bool Read(ScriptArguments& from);
};
template <>
struct ScriptParameter<ScriptForm> : ScriptParameterBase<ScriptForm, ScriptArgument::Form> {
    bool Read(ScriptArguments& from);
};
template <>
struct ScriptParameter<RecordValue> : ScriptParameterBase<RecordValue, ScriptArgument::RecordValue> {
    bool Read(ScriptArguments& from);
};
template <>
struct ScriptParameter<NumberList> : ScriptParameterBase<NumberList, ScriptArgument::NumberList> {
    bool Read(ScriptArguments& from);
};
template <>
struct ScriptParameter<CParamCtrl3&> : ScriptParameterBase<CParamCtrl3*, ScriptArgument::Any> {
    bool Read(ScriptArguments& from) {
        value = &from.list;
        return true;
    }
    CParamCtrl3& Get() const { return *value; }
};
template <typename T>
struct ScriptParameter<const T&> : ScriptParameter<T> {
    const T& Get() const { return this->value; }
};

/// One list out of several. A parameter's shape lists the arguments that it takes, a handler's those of all parameters.
template <std::size_t... Sizes>
constexpr auto JoinShapes(const std::array<ScriptArgument, Sizes>&... parts) {
    std::array<ScriptArgument, (std::size_t{0} + ... + Sizes)> joined{};
    [[maybe_unused]] auto out = joined.begin();
    ((out = std::ranges::copy(parts, out).out), ...);
    return joined;
}

constexpr std::size_t CountArguments(ScriptArgument shape) {
    switch (shape) {
        case ScriptArgument::Place:
            return 2;
        case ScriptArgument::Form:
        case ScriptArgument::RecordValue:
        case ScriptArgument::NumberList:
        case ScriptArgument::Groups:
        case ScriptArgument::Any:
            return 0;
        default:
            return 1;
    }
}
/// How many arguments there are before any groups, at the least.
constexpr std::size_t CountArguments(std::span<const ScriptArgument> shape) {
    std::size_t count = 0;
    for (const ScriptArgument argument : shape) {
        if (argument == ScriptArgument::Groups) {
            break;
        }
        count += CountArguments(argument);
    }
    return count;
}

template <typename Entry, typename... Arguments>
struct ScriptParameter<ScriptGroups<Entry, Arguments...>> {
    static constexpr auto Shape = JoinShapes(std::array{ScriptArgument::Groups}, ScriptParameter<Arguments>::Shape...);
    static constexpr std::size_t Size = CountArguments(std::span<const ScriptArgument>(Shape).subspan(1));
    ScriptGroups<Entry, Arguments...> value;

    bool Read(ScriptArguments& from) {
        const std::size_t count = from.Left() / Size;  // without a group that isn't complete
        if (from.countsGroups && (from.Left() % Size != 0 || count != (from.record.value & 0xFFFF))) {
            return false;
        }
        while (value.entries.size() < count) {
            std::tuple<ScriptParameter<Arguments>...> group;
            const auto read = [&](auto&... parameters) { return (parameters.Read(from) && ...); };
            if (!std::apply(read, group)) {
                return false;
            }
            value.entries.push_back(std::apply([](auto&... parameters) { return Entry{parameters.Get()...}; }, group));
        }
        return true;
    }
    ScriptGroups<Entry, Arguments...> Get() { return std::move(value); }
};

}  // namespace detail
