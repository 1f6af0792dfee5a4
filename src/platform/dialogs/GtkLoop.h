// GTK beside the game window: its events are served wherever the window's are.
#pragma once

#include <cstdint>
#include <functional>

typedef struct _GtkDialog GtkDialog;
typedef struct _GtkWindow GtkWindow;

/// Starts GTK at the first call; false where there is no screen.
bool StartGtk();
/// What GTK has to do at the moment. Costs nothing before StartGtk.
void ServeGtkEvents();
bool IsGtkStarted();
/// Now, on the X server's clock.
std::uint32_t GetScreenTime();
/// Shows the window and gives it the focus. Window managers refuse that when the request seems older than the last key
/// press, and GTK doesn't see those in the game's window: so the request bears the present time.
void PresentGtkWindow(GtkWindow* window);
/// Hands the focus down to the dialog below. Some window managers would pass it to the game, below both.
void HideGtkWindow(GtkWindow* window);
/// Shows the dialog, waits for its response while the game window stays alive, and destroys it.
int RunGtkDialog(GtkDialog* dialog);
/// Waits while the game window stays alive.
void ServeGtkUntil(const std::function<bool()>& done);

/// While it lives, dialogs that open later stand above the window.
class GtkWindowOnTop {
public:
    explicit GtkWindowOnTop(GtkWindow* window);
    ~GtkWindowOnTop();
    GtkWindowOnTop(const GtkWindowOnTop&) = delete;
    GtkWindowOnTop& operator=(const GtkWindowOnTop&) = delete;

private:
    GtkWindow* m_window;
};
