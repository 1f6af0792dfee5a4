#include "dialogs/AboveGame.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <gdk/gdkx.h>
#include <gtk/gtk.h>

#include <optional>

#include "dialogs/GtkLoop.h"

namespace {

std::optional<SDL_SysWMinfo> GetX11Info(SDL_Window* game) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    const bool isOnX = SDL_GetWindowWMInfo(game, &info) != SDL_FALSE && info.subsystem == SDL_SYSWM_X11;
    return isOnX ? std::optional(info) : std::nullopt;
}

/// Null unless GTK and the game are both on X.
GdkWindow* ToGdkWindow(SDL_Window* game) {
    const std::optional<SDL_SysWMinfo> onX = GetX11Info(game);
    if (!onX || !StartGtk()) {
        return nullptr;
    }
    GdkDisplay* const display = gdk_display_get_default();
    return GDK_IS_X11_DISPLAY(display) ? gdk_x11_window_foreign_new_for_display(display, onX->info.x11.window)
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

void AskForSize(SDL_Window* game, int width, int height) {
    if (const std::optional<SDL_SysWMinfo> onX = GetX11Info(game)) {
        const auto& [display, window] = onX->info.x11;
        XResizeWindow(display, window, static_cast<unsigned>(width), static_cast<unsigned>(height));
        XFlush(display);
    } else {
        SDL_SetWindowSize(game, width, height);
    }
}
