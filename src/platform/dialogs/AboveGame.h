// The game's window as GTK and the X server see it. A file of its own: names in the X server's headers clash with ours.
#pragma once

typedef struct _GtkWindow GtkWindow;
struct SDL_Window;

/// Makes the window one of the game's: under X, a full screen that has the focus covers all others. Call it once the
/// window is realized, before it is shown.
void StandAboveGame(GtkWindow* window, SDL_Window* game);

/// Gives the game's window the focus, also while the player works elsewhere. Under X, SDL asks with the time of the
/// game's last key, and some window managers refuse what is older than the last key of all.
void FocusGame(SDL_Window* game);

/// Asks the window manager to give the game's window this size. `SDL_SetWindowSize` takes the new size for granted, but
/// a window that fills half of the screen, or a tile, keeps its own: the picture would then stand in a corner.
void AskForSize(SDL_Window* game, int width, int height);
