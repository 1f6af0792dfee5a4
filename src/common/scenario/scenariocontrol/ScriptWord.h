// A command as writers of scripts know it: its word and what stands behind it. The assembler needs nothing else.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

/// What may stand for an argument in the source form.
enum class ScriptArgument : std::uint8_t {
    Number,
    Variable,
    Text,
    JapaneseText,
    OptionalText,
    Place,        ///< A label, perhaps in another script: two arguments.
    Form,         ///< "jump" or "call"; the record holds it, and a call adds its return label here.
    RecordValue,  ///< A number that goes into the command's record.
    NumberList,   ///< Last: up to 32 numbers.
    Groups,       ///< What follows repeats as often as it is written.
    Any,          ///< Last: any number of arguments of any kind.
};

struct ScriptWord {
    std::uint16_t id = 0;
    std::string_view name{};  ///< Some ids have none, such as a second one of the same command.
    std::span<const ScriptArgument> arguments{};
    bool leadsAway = false;  ///< The script never goes on behind it.
};

/// The name of the command that shows lines of text; nobody writes it. Without it a script can't hold text.
inline constexpr std::string_view ScriptTextWord = "[text]";

/// What a branch does, in its command's record.
enum class ScriptBranch : std::uint16_t { Jump = 1, Call = 2 };
