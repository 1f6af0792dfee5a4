// GTK and the game's window. Apart from the others: the names of the X server's headers clash with ours.
#pragma once

typedef struct _GtkWindow GtkWindow;
struct SDL_Window;

/// Under X, a full screen that has the focus covers all windows but its own. The window is realized, but not shown yet.
void StandAboveGame(GtkWindow* window, SDL_Window* game);

/// Gives the game's window the focus, also while the player works elsewhere. Under X, SDL asks with the time of the game's
/// last key, and some window managers refuse what is older than the last key of all.
void FocusGame(SDL_Window* game);
