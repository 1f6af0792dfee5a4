#pragma once

class GameWindow;

/// Between the window and the full screen. A failure ends the game.
void ToggleScreenMode(GameWindow& window);
