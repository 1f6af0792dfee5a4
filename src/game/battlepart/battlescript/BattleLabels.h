// The labels for which a battle looks in its scripts. Those with a star must be there; without the others nothing
// happens.
//
// "BtlCom" is asked for what belongs to the battle itself:
//
//     EM_Start                 before anything is seen
//     EM_Start_BG          *   names the scene of the field, with "field"
//     EM_MenuOpen              the command menu has come; before the player can do anything in it
//     EM_MenuClose             it goes
//     EM_CMDMenuOpen           the same for the menu of the characters' orders
//     EM_CMDMenuClose
//
// A script "BtlAI_..." plays a side for the computer:
//
//     PosChange                once a turn from the second on: may change places
//     AIStart                  after that, for each character: chooses what he does
//
// A character's own script says how he moves, with "clip":
//
//     WaitESO              *   stands: while the player commands, behind the front, and when his own side helps him
//     InESO                *   steps to the front to act
//     ActiveSkillESO       *   acts from the front
//     ActiveSkillFinESO    *   the same when the target falls
//     BackyardSkillESO         acts from behind; a song is named here, with "song"
//     ItemESO                  uses an item
//     DamageESO            *   is hit
//     DefenceSkillESO          is hit, and his guard holds
//     DeadESO              *   falls
//     CutinESO                 interrupts the one whom the picture shows, in a band across it
//     ConclusionESO            shows the end of his action over the whole screen, with "cut-in"
//
// An action has two halves. The clip that stops ends the first one; what follows it is seen together with the target,
// and carries the events "marker1", "result" and "marker2", as in sample/fighters/fighter.txt. Without a second half
// the actor stays in the picture, and the target isn't shown.
//
// What is said, in the message window:
//
//     BtlStart                 one of those who fight opens the battle
//     Wait, Item               announces an action, or the use of an item
//     ActiveSkill              while he acts from the front
//     BackyardSkill            while he acts from behind
//     ActiveSkillHit           at the hit, which is "marker1"
//     Damage, Recover          what the target says to it, at "marker2": hurt, healed,
//     Assist, Obstruct         helped by his own side, hindered by the other one,
//     Banish                   or driven away
//
// When he may interrupt somebody:
//
//     InterruptBaloon          names the picture of what he calls out, with "reaction-image"
//     Interrupt                the question comes to him
#pragma once

#include <span>
#include <string_view>

/// Those with a star.
inline std::span<const std::string_view> GetNeededBattleLabels(std::string_view script) {
    static constexpr std::string_view common[] = {"EM_Start_BG"};
    static constexpr std::string_view character[] = {"WaitESO",           "InESO",     "ActiveSkillESO",
                                                     "ActiveSkillFinESO", "DamageESO", "DeadESO"};
    if (script == "BtlCom") {
        return common;
    }
    return script.starts_with("BtlAI_") ? std::span<const std::string_view>() : character;
}
