#include "dialogs/GtkLoop.h"

#include <gtk/gtk.h>

#include "window/GameWindow.h"

namespace {

constexpr guint WindowServiceInterval = 15;  // ms

bool started = false;

gboolean ServeWindow(gpointer) {
    ServeWindowBehindDialog();
    return G_SOURCE_CONTINUE;
}

void TakeResponse(GtkDialog*, gint response, gpointer to) {
    *static_cast<std::optional<int>*>(to) = response;
}

}  // namespace

bool StartGtk() {
    if (!started) {
        gtk_disable_setlocale();  // numbers in files must not change with the user's language
        started = gtk_init_check(nullptr, nullptr) != FALSE;
    }
    return started;
}

void ServeGtkEvents() {
    while (started && g_main_context_iteration(nullptr, FALSE)) {
    }
}

bool IsGtkStarted() {
    return started;
}

int RunGtkDialog(GtkDialog* dialog) {
    std::optional<int> response;
    g_signal_connect(dialog, "response", G_CALLBACK(TakeResponse), &response);
    const guint service = g_timeout_add(WindowServiceInterval, ServeWindow, nullptr);
    gtk_window_present(GTK_WINDOW(dialog));
    while (!response) {
        g_main_context_iteration(nullptr, TRUE);
    }
    g_source_remove(service);
    gtk_widget_destroy(GTK_WIDGET(dialog));
    ServeGtkEvents();  // takes the dialog off the screen now
    return *response;
}
