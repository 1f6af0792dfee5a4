// The parts that a saved game state gets from the rooms above the saves.
#pragma once

/// Once, before the first game state is made.
void JoinSaveParts();
