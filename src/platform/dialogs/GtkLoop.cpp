#include "dialogs/GtkLoop.h"

#include <SDL.h>
#include <gtk/gtk.h>

#include <clocale>
#include <ranges>
#include <vector>

#include "dialogs/AboveGame.h"
#include "window/GameWindow.h"

namespace {

constexpr guint WindowServiceInterval = 15;  // ms
constexpr guint FocusInterval = 300;         // ms: longer than SDL takes to notice that the focus has gone

bool started = false;
std::vector<GtkWindow*> openWindows;  // the newest stands above the others

gboolean ServeWindow(gpointer) {
    ServeWindowBehindDialog();
    return G_SOURCE_CONTINUE;
}

gboolean PresentHighest(gpointer) {
    for (GtkWindow* const window : std::views::reverse(openWindows)) {
        if (gtk_widget_get_visible(GTK_WIDGET(window)) != FALSE) {
            PresentGtkWindow(window);
            break;
        }
    }
    return G_SOURCE_REMOVE;
}

/// Some window managers give the game the focus when the player clicks it beside a dialog, or chooses it with Alt+Tab.
gboolean TakeFocusFromGame(gpointer) {
    if (SDL_GetKeyboardFocus() != nullptr) {
        PresentHighest(nullptr);
    }
    return G_SOURCE_CONTINUE;
}

void TakeResponse(GtkDialog*, gint response, gpointer to) {
    *static_cast<std::optional<int>*>(to) = response;
}

}  // namespace

bool StartGtk() {
    static bool tried = false;
    if (!tried) {
        tried = true;
        gtk_disable_setlocale();  // numbers in files must not change with the user's language
        std::setlocale(LC_MESSAGES, "");
        gdk_set_allowed_backends("x11,*");  // like the game's window: else neither can be placed by the other
        started = gtk_init_check(nullptr, nullptr) != FALSE;
    }
    return started;
}

std::uint32_t GetScreenTime() {
    return static_cast<std::uint32_t>(g_get_monotonic_time() / 1000);
}

void PresentGtkWindow(GtkWindow* window) {
    const std::uint32_t now = GetScreenTime();
    if (gtk_widget_get_visible(GTK_WIDGET(window)) == FALSE) {
        gtk_window_present_with_time(window, now);  // one that was hidden comes back without the focus
    }
    gtk_window_present_with_time(window, now);
}

void HideGtkWindow(GtkWindow* window) {
    const bool isActive = gtk_window_is_active(window) != FALSE;
    gtk_widget_hide(GTK_WIDGET(window));
    if (isActive) {
        g_idle_add(PresentHighest, nullptr);  // later: the answer to a question may close the dialog below it, too
    }
}

void ServeGtkEvents() {
    while (started && g_main_context_iteration(nullptr, FALSE)) {
    }
}

bool IsGtkStarted() {
    return started;
}

void ServeGtkUntil(const std::function<bool()>& done) {
    const guint service = g_timeout_add(WindowServiceInterval, ServeWindow, nullptr);
    const guint focus = g_timeout_add(FocusInterval, TakeFocusFromGame, nullptr);
    while (!done()) {
        g_main_context_iteration(nullptr, TRUE);
    }
    g_source_remove(focus);
    g_source_remove(service);
}

int RunGtkDialog(GtkDialog* dialog) {
    const GtkWindowOnTop onTop(GTK_WINDOW(dialog));
    std::optional<int> response;
    g_signal_connect(dialog, "response", G_CALLBACK(TakeResponse), &response);
    g_signal_connect(dialog, "delete-event", G_CALLBACK(gtk_true), nullptr);  // else it would destroy itself
    PresentGtkWindow(GTK_WINDOW(dialog));
    gtk_window_set_focus_visible(GTK_WINDOW(dialog), TRUE);  // what Enter would choose
    ServeGtkUntil([&response] { return response.has_value(); });
    HideGtkWindow(GTK_WINDOW(dialog));
    gtk_widget_destroy(GTK_WIDGET(dialog));
    gdk_display_flush(gdk_display_get_default());  // takes it off the screen now; further clicks wait for the caller
    return *response;
}

GtkWindowOnTop::GtkWindowOnTop(GtkWindow* window) : m_window(window) {
    if (!openWindows.empty()) {
        gtk_window_set_transient_for(window, openWindows.back());
    } else if (SDL_Window* const game = GetShownWindow()) {
        // Not yet: only PresentGtkWindow realizes the window with the time that gives it the focus.
        g_signal_connect_after(window, "realize", G_CALLBACK(StandAboveGame), game);
    }
    openWindows.push_back(window);
}

GtkWindowOnTop::~GtkWindowOnTop() {
    std::erase(openWindows, m_window);
}
