#include "dialogs/AboveGame.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <gdk/gdkx.h>
#include <gtk/gtk.h>

void StandAboveGame(GtkWindow* window, SDL_Window* game) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    GdkWindow* const above = gtk_widget_get_window(GTK_WIDGET(window));
    if (SDL_GetWindowWMInfo(game, &info) == SDL_FALSE || info.subsystem != SDL_SYSWM_X11 || !GDK_IS_X11_WINDOW(above)) {
        return;
    }
    GdkDisplay* const display = gdk_window_get_display(above);
    if (GdkWindow* const below = gdk_x11_window_foreign_new_for_display(display, info.info.x11.window)) {
        gdk_window_set_transient_for(above, below);
        g_object_unref(below);
    }
}
