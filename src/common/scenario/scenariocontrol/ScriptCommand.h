// Script commands. A handler is a function whose parameters are the command's arguments, so that it reads like the
// command's description:
//
//     /// Puts the heroine into the party's place; a number below 0 empties the place.
//     HRESULT SetPlace(ScriptCall& call, std::int32_t place, std::int32_t number) {
//         ...
//         return call.Next();
//     }
//
// Each family lists its commands beside their handlers and exports the list:
//
//     constexpr ScriptCommand Commands[] = {
//         Command<SetPlace>(369, "party-place"),
//     };
//     std::span<const ScriptCommand> ApsCharacterCommands() { return Commands; }
//
// The start room puts the lists together (ScriptCommandTable.h). The names are the words of the source form that
// writers of stories use, and the parameters' types tell the assembler what may stand behind them.
//
// What a parameter can be. "The record" is the SScenarioRecord with which the command begins in the compiled script:
//     std::int32_t                   a number: a literal, a variable's value or a parameter of a script function
//     bool                           a number that is not 0
//     std::int32_t&                  a variable to write to; it stays valid while the command waits
//     std::u16string                 a text
//     JapaneseText                   a text in code page 932
//     std::optional<std::u16string>  a text that may be left out
//     ScriptPlace                    a label, perhaps in another script
//     ScriptForm                     "jump" or "call", for branches
//     VariableArray                  a variable with all that follow it
//     ScriptGroups<Entry, ...>       arguments that repeat: a vector of entries, each made of arguments of these types
//     NumberList                     last: up to 32 numbers; the record counts these alone
//     CParamCtrl3&                   last: all arguments, as many as the record counts, for handlers that look
//                                    themselves
//     RecordValue                    not an argument: the value in the command's own record
//     a work's class&                not an argument: whom the interpreter works for
// Texts, places and the like can be const references, too. An argument that is not what its parameter asks for fails
// the command before the handler runs.
//
// Other interpreters have call records of their own in place of ScriptCall, and lists of ScriptCommandOf<TheirCall>;
// all else is the same. Their record gives
//     CParamAccess3& Access() const                  where the arguments come from
//     static constexpr bool MayEndEarly              whether arguments past the record's count are 0 or none
//     HRESULT GetOwner(T*&) const, void CheckSkip()  only if their commands use them
#pragma once

#include "app/Log.h"
#include "scenariocontrol/ScriptCall.h"
#include "scenariocontrol/ScriptParameters.h"

/// A command's word and what it does. After a failure the interpreter reports the mistake and goes on.
template <typename Call>
struct ScriptCommandOf {
    ScriptWord word;
    HRESULT (*handler)(Call& call) = nullptr;
};
using ScriptCommand = ScriptCommandOf<ScriptCall>;

enum class SkipCheck { Yes, No };  ///< Whether an advance input in the command's frame cuts waits short.

namespace detail {

/// Whom the interpreter works for.
template <std::derived_from<ITaskWork> T>
struct ScriptParameter<T&> : ScriptParameterBase<T*> {
    T& Get() const { return *this->value; }
};

template <typename Parameter, typename Call>
bool ReadParameter(Parameter& parameter, Call& call, ScriptArguments& arguments) {
    if constexpr (requires { parameter.Read(arguments); }) {
        return parameter.Read(arguments);
    } else {
        return Succeeded(call.GetOwner(parameter.value));
    }
}

HRESULT LogBadArgument(const ScriptArguments& arguments, std::size_t parameter);

template <typename Function>
struct ScriptSignature;

template <typename CallRecord, typename... Parameters>
struct ScriptSignature<HRESULT (*)(CallRecord&, Parameters...)> {
    using Call = CallRecord;
    static constexpr auto Shape = JoinShapes(ScriptParameter<Parameters>::Shape...);
    static constexpr std::size_t Fixed = CountArguments(Shape);

    static constexpr bool Has(ScriptArgument argument) { return std::ranges::find(Shape, argument) != Shape.end(); }

    /// How many arguments stand behind the command. What its record's count means depends on the parameters.
    static constexpr std::size_t CountRecordArguments(const SScenarioRecord& record) {
        if constexpr (Call::MayEndEarly) {
            return record.count;
        } else if constexpr (Has(ScriptArgument::NumberList)) {
            return Fixed + record.count;
        } else if constexpr (Has(ScriptArgument::Any) || Has(ScriptArgument::Groups) || Has(ScriptArgument::Form)) {
            return std::max<std::size_t>(Fixed, record.count);
        } else {
            return Fixed;
        }
    }

    template <auto Function, SkipCheck Check>
    static HRESULT Run(Call& call) {
        if constexpr (Check == SkipCheck::Yes && requires { call.CheckSkip(); }) {
            call.CheckSkip();
        }
        CParamAccess3& access = call.Access();
        ScriptArguments arguments{.record = access.cursor.Current(),
                                  .list = CParamCtrl3(access),
                                  .mayEndEarly = Call::MayEndEarly,
                                  .countsGroups = !Call::MayEndEarly && !Has(ScriptArgument::Form)};
        TRY(arguments.list.ParamSetup(CountRecordArguments(arguments.record)));
        std::tuple<ScriptParameter<Parameters>...> parameters;
        return std::apply(
            [&](auto&... parameter) {
                [[maybe_unused]] std::size_t read = 0;
                const bool all = ((++read, ReadParameter(parameter, call, arguments)) && ...);
                return all ? Function(call, parameter.Get()...) : LogBadArgument(arguments, read);
            },
            parameters);
    }
};

}  // namespace detail

/// One row of a family's list.
template <auto Function, SkipCheck Check = SkipCheck::Yes>
constexpr auto Command(std::uint16_t id, std::string_view name = {}) {
    using Signature = detail::ScriptSignature<decltype(Function)>;
    return ScriptCommandOf<typename Signature::Call>{{.id = id, .name = name, .arguments = Signature::Shape},
                                                     &Signature::template Run<Function, Check>};
}

/// The same for a command behind which the script never goes on: it may stand before a function or at the end.
template <auto Function, SkipCheck Check = SkipCheck::Yes>
constexpr auto LeavingCommand(std::uint16_t id, std::string_view name = {}) {
    auto command = Command<Function, Check>(id, name);
    command.word.leadsAway = true;
    return command;
}
