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
// Parameters: std::int32_t a number; bool a number that is not 0; std::int32_t& a variable to write to, which stays
// valid for as long as the command waits; std::u16string a text; JapaneseText one in code page 932;
// std::optional<std::u16string> one that may be missing; RecordValue the number in the command's own record; a work's
// class by reference (not an argument) whom the interpreter works for; and, last, CParamCtrl3& all of the arguments, as
// many as the script gives.
//
// An argument that is not what its parameter asks for fails the command before the handler runs.
#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <utility>

#include "scenariocontrol/ParamCtrl3.h"
#include "scenariocontrol/ScriptCall.h"

/// What may stand for an argument in the source form.
enum class ScriptArgument : char {
    Number = 'i',
    Variable = 'v',
    Text = 't',
    JapaneseText = 'j',
    OptionalText = 'o',
    RecordValue = 'r',
    Rest = '*',  ///< Any number of arguments of any kind.
};

struct ScriptCommand {
    std::uint16_t id = 0;
    std::string_view name;  ///< Empty for a second id of the same command.
    ScriptHandler handler = nullptr;
    std::string_view arguments;   ///< A ScriptArgument each.
    std::uint16_t uncounted = 0;  ///< Arguments that the record's count leaves out.
};

struct JapaneseText {
    std::u16string text;
};
struct RecordValue {
    std::int32_t value;
};

enum class SkipCheck { Yes, No };  ///< Whether an advance input during the command counts.

namespace detail {

/// How a parameter of a handler is filled. `Arguments` is how many of the command's arguments it takes.
template <typename T>
struct ScriptParameter;

template <char Letter>
struct ScriptOneArgument {
    static constexpr char Shape = Letter;
    static constexpr std::size_t Arguments = 1;
};

template <>
struct ScriptParameter<std::int32_t> : ScriptOneArgument<'i'> {
    std::int32_t value = 0;
    bool Read(ScriptCall&, CParamCtrl3& arguments, std::size_t i);
    std::int32_t Get() const { return value; }
};
template <>
struct ScriptParameter<bool> : ScriptParameter<std::int32_t> {
    bool Get() const { return value != 0; }
};
template <>
struct ScriptParameter<std::int32_t&> : ScriptOneArgument<'v'> {
    std::int32_t* place = nullptr;
    bool Read(ScriptCall&, CParamCtrl3& arguments, std::size_t i);
    std::int32_t& Get() const { return *place; }
};
template <>
struct ScriptParameter<std::u16string> : ScriptOneArgument<'t'> {
    std::u16string text;
    bool Read(ScriptCall&, CParamCtrl3& arguments, std::size_t i);
    std::u16string Get() { return std::move(text); }
};
template <>
struct ScriptParameter<const std::u16string&> : ScriptParameter<std::u16string> {
    const std::u16string& Get() const { return text; }
};
template <>
struct ScriptParameter<JapaneseText> : ScriptOneArgument<'j'> {
    JapaneseText text;
    bool Read(ScriptCall&, CParamCtrl3& arguments, std::size_t i);
    JapaneseText Get() { return std::move(text); }
};
template <>
struct ScriptParameter<std::optional<std::u16string>> : ScriptOneArgument<'o'> {
    std::optional<std::u16string> text;
    bool Read(ScriptCall&, CParamCtrl3& arguments, std::size_t i);
    std::optional<std::u16string> Get() { return std::move(text); }
};

template <>
struct ScriptParameter<RecordValue> {
    static constexpr char Shape = 'r';
    static constexpr std::size_t Arguments = 0;
    RecordValue value{};
    bool Read(ScriptCall& call, CParamCtrl3&, std::size_t);
    RecordValue Get() const { return value; }
};
template <>
struct ScriptParameter<CParamCtrl3&> {
    static constexpr char Shape = '*';
    static constexpr std::size_t Arguments = 0;
    CParamCtrl3* arguments = nullptr;
    bool Read(ScriptCall&, CParamCtrl3& all, std::size_t) {
        arguments = &all;
        return true;
    }
    CParamCtrl3& Get() const { return *arguments; }
};
template <std::derived_from<ITaskWork> T>
struct ScriptParameter<T&> {
    static constexpr char Shape = 0;
    static constexpr std::size_t Arguments = 0;
    T* owner = nullptr;
    bool Read(ScriptCall& call, CParamCtrl3&, std::size_t) { return Succeeded(call.GetOwner(owner)); }
    T& Get() const { return *owner; }
};

/// Decodes `fixed` arguments, or as many as the record counts when the handler takes them all.
HRESULT SetUpArguments(ScriptCall& call, CParamCtrl3& arguments, std::size_t fixed, bool all);
HRESULT LogBadArgument(ScriptCall& call, std::size_t parameter);
void RunSkipCheck();

template <typename Function>
struct ScriptSignature;

template <typename... Parameters>
struct ScriptSignature<HRESULT (*)(ScriptCall&, Parameters...)> {
    static constexpr std::size_t Count = (std::size_t{0} + ... + ScriptParameter<Parameters>::Arguments);
    static constexpr bool TakesAll = (std::is_same_v<Parameters, CParamCtrl3&> || ...);

    /// The letters of the arguments, with a terminator.
    static constexpr auto Shape = [] {
        std::array<char, sizeof...(Parameters) + 1> letters{};
        std::size_t used = 0;
        ((ScriptParameter<Parameters>::Shape != 0 ? void(letters[used++] = ScriptParameter<Parameters>::Shape)
                                                  : void()),
         ...);
        return letters;
    }();

    template <auto Function, SkipCheck Check>
    static HRESULT Run(ScriptCall& call) {
        if constexpr (Check == SkipCheck::Yes) {
            RunSkipCheck();
        }
        std::tuple<ScriptParameter<Parameters>...> parameters;
        CParamCtrl3 arguments(call.Access());
        return Fill<Function>(call, arguments, parameters, std::index_sequence_for<Parameters...>());
    }

private:
    template <auto Function, std::size_t... I>
    static HRESULT Fill(ScriptCall& call, CParamCtrl3& arguments,
                        [[maybe_unused]] std::tuple<ScriptParameter<Parameters>...>& parameters,
                        std::index_sequence<I...>) {
        // The command's own record is out of reach once the arguments are decoded.
        const HRESULT hr = SetUpArguments(call, arguments, Count, TakesAll);
        if (Failed(hr)) {
            return hr;
        }
        [[maybe_unused]] std::size_t argument = 0;
        [[maybe_unused]] std::size_t parameter = 0;
        const auto read = [&](auto& target) {
            ++parameter;
            const std::size_t at = argument;
            argument += target.Arguments;
            return target.Read(call, arguments, at);
        };
        if (!(read(std::get<I>(parameters)) && ...)) {
            return LogBadArgument(call, parameter);
        }
        return Function(call, std::get<I>(parameters).Get()...);
    }
};

}  // namespace detail

/// One row of a family's list.
template <auto Function, SkipCheck Check = SkipCheck::Yes>
constexpr ScriptCommand Command(std::uint16_t id, std::string_view name = {}) {
    using Signature = detail::ScriptSignature<decltype(Function)>;
    return {id, name, &Signature::template Run<Function, Check>, std::string_view(Signature::Shape.data())};
}
