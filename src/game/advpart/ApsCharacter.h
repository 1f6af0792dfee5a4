// Commands for the party and what its characters know. Heroines and the party's places have the numbers 0 to 3:
//
//     heroines-create                          # the four, as a new game has them
//     character-create 2                       # a ready-made one, from 1 on
//     character-delete 1                       # also before she comes back at another level
//     party-place 2, 0                         # place, heroine; below 0 the place becomes empty
//     party-join 1
//     party-leave 1
//     party-place-of nPlace, 1                 # variable, heroine; -1 for one that stands outside
//     heal 0, 100                              # heroine, percent
//     party-heal 100
//     recharge 0
//     party-recharge
//     skill-add "Needle", 1                    # key, level; 0 makes a new random one. For another level of a skill
//                                              # that the party has, `skill-lose "Needle", 0` comes first
//     skill-count nSkills, "Needle"
//     ability-learn 0, "Blade", 2              # heroine, ability, level; below 0 the one that it begins with
//     ability-raise 0, "Blade", 3              # paid with ability points
//     ability-learned nOpen, 0, "Blade"        # 1 as soon as she can learn it
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

class CCharInfo;

/// By her number, from 0. Null, with a word to the script's author, when there is no such heroine.
CCharInfo* FindHeroine(const ScriptCall& call, std::int32_t number);

std::span<const ScriptCommand> ApsCharacterCommands();
