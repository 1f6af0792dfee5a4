// Compiles the story's scripts. A script is a plain UTF-8 text; a line that begins with a letter is a command, any
// other line is text that the player reads.
//
//     # A line like this is a comment.
//     label morning
//     [小雪 voice Greeting]
//     「早安！」
//     「今天也要一起{上學|ㄕㄤˋ ㄒㄩㄝˊ}嗎？」
//
//     她笑了。
//     add nFriendship, 1
//     if nFriendship > 3 jump walk
//     wait 500, 1
//     jump start in chapter2
//
// Text: lines that follow each other are shown together; an empty line or a command ends them. [name] before the text
// says who speaks, [name voice 100001] also plays his voice, whose number may be a constant; [voice 100001] is a voice
// without a name. {base|ruby} sets small text over the base. A line that would begin with a letter, '#', '[' or '>'
// gets a '>' in front.
//
// Commands: a word, then its arguments with commas between them. An argument is a number (12, -3, 0xFF), a variable, or
// a text in quotation marks ("..." with \" and \\ and \n). Each command's word and arguments are in the list of its
// family; these are the ones that steer the script:
//
//     label NAME                               a place to go to
//     jump LABEL                               every LABEL can lie in another script: LABEL in SCRIPT
//     call LABEL                               the same, and "return" comes back
//     return
//     if A == B jump LABEL                     or != < > <= >=, and "call" in place of "jump"
//     switch A jump OTHER, 1: LABEL, 2: LABEL  OTHER is where all remaining values go; "call" works too
//
//     select A                                 a block of cases, for battles: each begins with "case VALUE" and ends
//                                              with "break"; "select-end" ends them all. No case holds another block
//
//     function greet who, times                a function; its parameters are used like variables up to its end, and
//     ...                                      changing one changes the variable that was passed
//     end                                      "return" leaves it earlier
//     do greet with nFriend, 3                 calls it; also: do greet in SCRIPT with ...
//
//     constant Cream 0xD6F4FF                  a name for a number, in all scripts of the folder; colours are
//                                              0xBBGGRR: blue, green, red
//     constant Greeting 100001
//
// A script must not run into a function: before it stands a command that leads away, like "jump" or "return". Only the
// function itself can go to the labels in it. Where arguments repeat, as the choices of a question do, they are simply
// written one after the other.
//
// A function that hands a parameter on to another one writes "copy who" when the other one must not change a number
// that was passed as such.
//
// Labels, functions and scripts with spaces in their names stand in quotation marks.
#pragma once

#include <cstddef>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "ArchiveWriter.h"
#include "ScenarioDeclarations.h"
#include "scenariocontrol/ScriptWord.h"
#include "scenariocontrol/TevVariableDataBase.h"

/// Labels that the program itself asks a script for.
using NeededScriptLabels = std::span<const std::string_view> (*)(std::string_view script);

/// Compiles all scripts of a folder, each named like its file, and beside each a list of its lines (ScenarioLines.h).
/// They are checked against each other, and also know the constants of one more source. Throws std::runtime_error with
/// the file and line of the first mistake.
std::vector<ArchiveEntry> AssembleScenarioFolder(const std::filesystem::path& folder, std::span<const ScriptWord> words,
                                                 const CTevVariableDataBase& variables, std::string_view constants = {},
                                                 NeededScriptLabels neededLabels = nullptr,
                                                 const CheckScriptName& checkName = nullptr);

/// Compiles one script alone; what it expects of others is not checked.
std::vector<std::byte> AssembleScenario(std::string_view source, std::span<const ScriptWord> words,
                                        const CTevVariableDataBase& variables);
