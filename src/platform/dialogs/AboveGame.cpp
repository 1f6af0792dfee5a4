#include "dialogs/AboveGame.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <gdk/gdkx.h>
#include <gtk/gtk.h>

#include "dialogs/GtkLoop.h"

namespace {

/// Null unless GTK and the game are both on X.
GdkWindow* ToGdkWindow(SDL_Window* game) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (SDL_GetWindowWMInfo(game, &info) == SDL_FALSE || info.subsystem != SDL_SYSWM_X11 || !StartGtk()) {
        return nullptr;
    }
    GdkDisplay* const display = gdk_display_get_default();
    return GDK_IS_X11_DISPLAY(display) ? gdk_x11_window_foreign_new_for_display(display, info.info.x11.window)
                                       : nullptr;
}

}  // namespace

void StandAboveGame(GtkWindow* window, SDL_Window* game) {
    if (GdkWindow* const below = ToGdkWindow(game)) {
        gdk_window_set_transient_for(gtk_widget_get_window(GTK_WIDGET(window)), below);
        g_object_unref(below);
    }
}

void FocusGame(SDL_Window* game) {
    if (GdkWindow* const window = ToGdkWindow(game)) {
        gdk_window_focus(window, GetScreenTime());
        gdk_display_flush(gdk_window_get_display(window));
        g_object_unref(window);
    }
}
