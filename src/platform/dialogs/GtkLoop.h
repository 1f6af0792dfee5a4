// GTK beside the game window: its events are served wherever the window's are.
#pragma once

typedef struct _GtkDialog GtkDialog;

/// Starts GTK at the first call; false where there is no screen.
bool StartGtk();
/// What GTK has to do at the moment. Costs nothing before StartGtk.
void ServeGtkEvents();
bool IsGtkStarted();
/// Shows the dialog, waits for its response while the game window stays alive, and destroys it.
int RunGtkDialog(GtkDialog* dialog);
