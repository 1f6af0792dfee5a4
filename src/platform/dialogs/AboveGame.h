// Windows that belong to the game's. Apart from the others: the names of the X server's headers clash with ours.
#pragma once

typedef struct _GtkWindow GtkWindow;
struct SDL_Window;

/// Under X, a full screen that has the focus covers all windows but its own. The window is realized, but not shown yet.
void StandAboveGame(GtkWindow* window, SDL_Window* game);
