// Commands for effects over the whole screen. With a duration the script waits until the effect has ended, and a click
// ends it; with 0 the effect goes on, also in saves, until it is stopped. Times are milliseconds:
//
//     vibrate 500, 30, 10, 6               # duration, steps of its pattern in a second, x, y
//     vibrate-custom 0, 0, 500, 30, 10, 6, 5, 5, 20    # layer, order, then as above, zoom x and y in percent, rotation
//                                                      # in tenths of a degree
//     vibrate-stop
//     flash 0xFFFFFF
//     flash-custom 0, 0, 50, 100, 300, 2, 0, 200, 0xFFFFFF     # layer, order, rise, hold, fall, how often, blend,
//                                                              # opacity, colour
//     surprise 400, 1                      # duration, look from 0 to 8
//     shake 12, 0, 200, 3, 0, 1            # x, y, ms of a swing, swings, half a swing more, whether it dies away
//     shake-custom 0, 0, 12, 0, 200, 3, 0, 1                   # layer, order, then as above
//     shake-stop 4                         # half swings in which it dies away
//     focus-lines 800, 4, 400, 300, 0xFFFFFF, 1, 0     # duration, look from 0 to 11, centre, colour, blur, flicker
//     focus-lines-custom ...               # layer, order, duration, centre, then SFocusLineParam with lengths in
//                                          # percent, flicker
//     focus-lines-stop
//     animation "petals:NAME", 0           # effect, and its layer unless that is called 出力; whether it repeats.
//                                          # Saves don't keep it
//     animation-stop
//     blur 0, 0, 0                         # layer, order, 0; it stays until blur-stop
//     blur-custom 0, 0, 0, 5, 2, 200       # ... then copies, their distance, strength
//     blur-stop 0
#pragma once

#include <span>

#include "scenariocontrol/ScriptCommand.h"

std::span<const ScriptCommand> ApsEffectCommands();
