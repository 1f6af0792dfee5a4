#pragma once

/// At start-up: what saves keep of the game's own rooms.
void JoinGameSaveParts();
