// Script commands. A handler is a function whose parameters are the command's arguments, so that it reads like the
// command's description:
//
//     /// Puts the character into the role; a number below 0 empties the role.
//     HRESULT SetRole(ScriptCall& call, CTWork_Adventure& adventure, std::int32_t role, std::int32_t character) {
//         ...
//         return call.Next();
//     }
//
// Each family lists its commands beside their handlers and exports the list:
//
//     constexpr ScriptCommand Commands[] = {
//         Command<SetRole>(369, "set-role"),
//     };
//     std::span<const ScriptCommand> CharacterCommands() { return Commands; }
//
// The start room puts the lists together (ScriptCommandTable.h). The names are the words of the source form that
// writers of stories use, and the parameters' types tell the assembler what may stand behind them.
//
// What a parameter can be:
//     std::int32_t                   a number: a literal, a variable's value or a parameter of a script function
//     bool                           a number that is not 0
//     std::int32_t&                  a variable to write to; it stays valid while the command waits
//     std::u16string                 a text (or const std::u16string&)
//     JapaneseText                   a text in code page 932
//     std::optional<std::u16string>  a text that may be left out (or a const reference)
//     VariableArray                  a variable with all that follow it
//     NumberList                     last: any number of numbers; the record counts these alone
//     CParamCtrl3&                   last: all arguments, as many as the record counts, for handlers that look
//     themselves RecordValue                    not an argument: the value in the command's own record a work's class&
//     not an argument: whom the interpreter works for
//
// An argument that is not what its parameter asks for fails the command before the handler runs.
#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <utility>

#include "scenariocontrol/ParamCtrl3.h"
#include "scenariocontrol/ScriptCall.h"

/// What may stand for an argument in the source form.
enum class ScriptArgument {
    None,
    Number,
    Variable,
    Text,
    JapaneseText,
    OptionalText,
    NumberList,
    RecordValue,  ///< A number that goes into the command's record.
    Any,          ///< Any number of arguments of any kind.
};

struct ScriptCommand {
    std::uint16_t id = 0;
    std::string_view name;  ///< Empty for a second id of the same command.
    ScriptHandler handler = nullptr;
    std::span<const ScriptArgument> arguments;
};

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
    std::array<std::int32_t, Limit> numbers{};
    std::size_t count = 0;
    std::span<const std::int32_t> Get() const { return std::span(numbers).first(count); }
};

enum class SkipCheck { Yes, No };  ///< Whether an advance input during the command counts.

namespace detail {

struct ScriptArguments {
    ScriptCall& call;
    SScenarioRecord record;  ///< The command's own.
    CParamCtrl3 list;
};

template <ScriptArgument Kind, std::size_t Taken>
struct ScriptParameterBase {
    static constexpr ScriptArgument Shape = Kind;
    static constexpr std::size_t Arguments = Taken;
};

/// How a parameter of a handler is filled from the argument at an index.
template <typename T>
struct ScriptParameter;

template <>
struct ScriptParameter<std::int32_t> : ScriptParameterBase<ScriptArgument::Number, 1> {
    std::int32_t value = 0;
    bool Read(const ScriptArguments& from, std::size_t i) {
        const std::optional<std::int32_t> number = from.list.GetInt(i);
        value = number.value_or(0);
        return number.has_value();
    }
    std::int32_t Get() const { return value; }
};
template <>
struct ScriptParameter<bool> : ScriptParameter<std::int32_t> {
    bool Get() const { return value != 0; }
};
template <>
struct ScriptParameter<std::int32_t&> : ScriptParameterBase<ScriptArgument::Variable, 1> {
    std::int32_t* place = nullptr;
    bool Read(const ScriptArguments& from, std::size_t i) {
        place = from.list.GetValuePtr(i);
        return place != nullptr;
    }
    std::int32_t& Get() const { return *place; }
};
template <>
struct ScriptParameter<VariableArray> : ScriptParameterBase<ScriptArgument::Variable, 1> {
    VariableArray array;
    bool Read(const ScriptArguments& from, std::size_t i) {
        array.values = from.list.GetValues(i);
        return !array.values.empty();
    }
    VariableArray Get() const { return array; }
};
template <>
struct ScriptParameter<std::u16string> : ScriptParameterBase<ScriptArgument::Text, 1> {
    std::u16string text;
    bool Read(const ScriptArguments& from, std::size_t i);
    std::u16string Get() { return std::move(text); }
};
template <>
struct ScriptParameter<const std::u16string&> : ScriptParameter<std::u16string> {
    const std::u16string& Get() const { return text; }
};
template <>
struct ScriptParameter<JapaneseText> : ScriptParameterBase<ScriptArgument::JapaneseText, 1> {
    JapaneseText text;
    bool Read(const ScriptArguments& from, std::size_t i);
    JapaneseText Get() { return std::move(text); }
};
template <>
struct ScriptParameter<std::optional<std::u16string>> : ScriptParameterBase<ScriptArgument::OptionalText, 1> {
    std::optional<std::u16string> text;
    bool Read(const ScriptArguments& from, std::size_t i);
    std::optional<std::u16string> Get() { return std::move(text); }
};
template <>
struct ScriptParameter<const std::optional<std::u16string>&> : ScriptParameter<std::optional<std::u16string>> {
    const std::optional<std::u16string>& Get() const { return text; }
};
template <>
struct ScriptParameter<NumberList> : ScriptParameterBase<ScriptArgument::NumberList, 0> {
    NumberList list;
    bool Read(const ScriptArguments& from, std::size_t i);
    const NumberList& Get() const { return list; }
};
template <>
struct ScriptParameter<CParamCtrl3&> : ScriptParameterBase<ScriptArgument::Any, 0> {
    CParamCtrl3* list = nullptr;
    bool Read(ScriptArguments& from, std::size_t) {
        list = &from.list;
        return true;
    }
    CParamCtrl3& Get() const { return *list; }
};
template <>
struct ScriptParameter<RecordValue> : ScriptParameterBase<ScriptArgument::RecordValue, 0> {
    RecordValue value;
    bool Read(const ScriptArguments& from, std::size_t) {
        value.value = static_cast<std::int32_t>(from.record.value);
        return true;
    }
    RecordValue Get() const { return value; }
};
template <std::derived_from<ITaskWork> T>
struct ScriptParameter<T&> : ScriptParameterBase<ScriptArgument::None, 0> {
    T* owner = nullptr;
    bool Read(const ScriptArguments& from, std::size_t) { return Succeeded(from.call.GetOwner(owner)); }
    T& Get() const { return *owner; }
};

void RunSkipCheck();
HRESULT LogBadArgument(const ScriptArguments& arguments, std::size_t parameter);

template <typename Function>
struct ScriptSignature;

template <typename... Parameters>
struct ScriptSignature<HRESULT (*)(ScriptCall&, Parameters...)> {
    static constexpr std::size_t Fixed = (std::size_t{0} + ... + ScriptParameter<Parameters>::Arguments);
    static constexpr bool Has([[maybe_unused]] ScriptArgument shape) {
        return ((ScriptParameter<Parameters>::Shape == shape) || ...);
    }

    static constexpr std::size_t ShapeCount =
        (std::size_t{0} + ... + (ScriptParameter<Parameters>::Shape != ScriptArgument::None));
    static constexpr std::array<ScriptArgument, ShapeCount> Shape = [] {
        std::array<ScriptArgument, ShapeCount> shape{};
        [[maybe_unused]] std::size_t used = 0;
        [[maybe_unused]] const auto add = [&](ScriptArgument argument) {
            if (argument != ScriptArgument::None) {
                shape[used++] = argument;
            }
        };
        (add(ScriptParameter<Parameters>::Shape), ...);
        return shape;
    }();

    static constexpr std::size_t CountArguments(const SScenarioRecord& record) {
        if constexpr (Has(ScriptArgument::NumberList)) {
            return Fixed + record.count;
        } else if constexpr (Has(ScriptArgument::Any)) {
            return std::max<std::size_t>(Fixed, record.count);
        } else {
            return Fixed;
        }
    }

    template <auto Function, SkipCheck Check>
    static HRESULT Run(ScriptCall& call) {
        if constexpr (Check == SkipCheck::Yes) {
            RunSkipCheck();
        }
        ScriptArguments arguments{call, call.Record(), CParamCtrl3(call.Access())};
        const HRESULT hr = arguments.list.ParamSetup(CountArguments(arguments.record));
        return Failed(hr) ? hr : Call<Function>(arguments, std::index_sequence_for<Parameters...>());
    }

private:
    template <auto Function, std::size_t... I>
    static HRESULT Call(ScriptArguments& arguments, std::index_sequence<I...>) {
        [[maybe_unused]] std::tuple<ScriptParameter<Parameters>...> parameters;
        [[maybe_unused]] std::size_t index = 0;
        std::size_t read = 0;
        [[maybe_unused]] const auto fill = [&](auto& parameter) {
            ++read;
            const std::size_t at = index;
            index += parameter.Arguments;
            return parameter.Read(arguments, at);
        };
        if (!(fill(std::get<I>(parameters)) && ...)) {
            return LogBadArgument(arguments, read);
        }
        return Function(arguments.call, std::get<I>(parameters).Get()...);
    }
};

}  // namespace detail

/// One row of a family's list.
template <auto Function, SkipCheck Check = SkipCheck::Yes>
constexpr ScriptCommand Command(std::uint16_t id, std::string_view name = {}) {
    using Signature = detail::ScriptSignature<decltype(Function)>;
    return {id, name, &Signature::template Run<Function, Check>, Signature::Shape};
}
