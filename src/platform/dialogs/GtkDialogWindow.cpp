#include "dialogs/GtkDialogWindow.h"

#include <algorithm>
#include <utility>

#include "dialogs/GdkKeys.h"
#include "dialogs/MessageBox.h"
#include "window/KeyCodes.h"

namespace {

constexpr int Border = 8;
constexpr guint ClockInterval = 10;         // ms
constexpr std::uint32_t LongestStep = 100;  // ms: timers don't make up for a standstill

bool IsEnter(const GdkEventKey& event) {
    return event.keyval == GDK_KEY_Return || event.keyval == GDK_KEY_KP_Enter;
}

bool IsAlt(std::uint8_t key) {
    return key == VK_MENU || key == VK_LMENU || key == VK_RMENU;
}

}  // namespace

GtkDialogWindow::GtkDialogWindow(Dialog& dialog, DialogMode mode, std::optional<POINT> popup)
    : m_dialog(dialog), m_window(GTK_WINDOW(gtk_window_new(GTK_WINDOW_TOPLEVEL))), m_onTop(m_window) {
    SetTitle(dialog.GetTitle());
    gtk_window_set_modal(m_window, mode == DialogMode::Modal ? TRUE : FALSE);
    gtk_window_set_type_hint(m_window, GDK_WINDOW_TYPE_HINT_DIALOG);
    gtk_window_set_position(m_window, GTK_WIN_POS_CENTER);
    gtk_window_set_resizable(m_window, FALSE);
    gtk_container_set_border_width(GTK_CONTAINER(m_window), Border);
    gtk_container_add(GTK_CONTAINER(m_window), Build(dialog, dialog.GetTemplate().content));
    gtk_widget_show_all(gtk_bin_get_child(GTK_BIN(m_window)));
    RefreshAll(dialog);
    if (Dialog* const page = dialog.GetPage()) {
        AddPage(m_shown.at(page->GetArea()));
    }
    g_signal_connect(m_window, "delete-event", G_CALLBACK(+[](GtkWidget*, GdkEvent*, gpointer self) -> gboolean {
                         static_cast<GtkDialogWindow*>(self)->m_dialog.Command(IDCANCEL);
                         return TRUE;
                     }),
                     this);
    g_signal_connect(m_window, "key-press-event", G_CALLBACK(+[](GtkWidget*, GdkEventKey* event, gpointer self) {
                         return static_cast<GtkDialogWindow*>(self)->OnKeyPress(event);
                     }),
                     this);
    g_signal_connect(m_window, "key-release-event", G_CALLBACK(+[](GtkWidget*, GdkEventKey* event, gpointer self) {
                         return static_cast<GtkDialogWindow*>(self)->OnKeyRelease(event);
                     }),
                     this);
    g_signal_connect_after(m_window, "set-focus", G_CALLBACK(+[](GtkWindow*, GtkWidget*, gpointer to) {
                               auto& self = *static_cast<GtkDialogWindow*>(to);
                               Shown* const focused = self.Focused();
                               self.m_dialog.MoveFocus(focused != nullptr ? focused->control : nullptr);
                           }),
                           this);
    m_lastTick = g_get_monotonic_time();
    m_clock = g_timeout_add(
        ClockInterval,
        [](gpointer self) -> gboolean {
            static_cast<GtkDialogWindow*>(self)->Tick();
            return G_SOURCE_CONTINUE;
        },
        this);
    if (DialogControl* const focus = dialog.GetFocus()) {
        Refresh(*focus, DialogChange::Focus);
    }
    if (popup) {
        PlacePopup(*popup);
    }
    PresentGtkWindow(m_window);
}

void GtkDialogWindow::PlacePopup(POINT place) {
    gtk_window_set_decorated(m_window, FALSE);
    // The grab brings clicks elsewhere here, also while a modal dialog lies below. Were the popup itself modal, window
    // managers would leave it the focus when the player clicks the game, and it would stay open.
    g_signal_connect(m_window, "show", G_CALLBACK(gtk_grab_add), nullptr);
    g_signal_connect(m_window, "hide", G_CALLBACK(gtk_grab_remove), nullptr);
    gtk_window_set_position(m_window, GTK_WIN_POS_NONE);
    int width = 0;
    gtk_widget_get_preferred_width(GTK_WIDGET(m_window), nullptr, &width);
    gtk_window_move(m_window, place.x - width / 2, place.y);
    g_signal_connect(m_window, "focus-out-event", G_CALLBACK(+[](GtkWidget*, GdkEvent*, gpointer self) -> gboolean {
                         static_cast<GtkDialogWindow*>(self)->m_dialog.Command(IDCANCEL);
                         return FALSE;
                     }),
                     this);
    // A click on another dialog may leave the focus here: then the click itself closes the popup.
    g_signal_connect(
        m_window, "button-press-event", G_CALLBACK(+[](GtkWidget* window, GdkEventButton* event, gpointer self) {
            const bool outside = gdk_window_get_toplevel(event->window) != gtk_widget_get_window(window);
            return outside && static_cast<GtkDialogWindow*>(self)->m_dialog.Command(IDCANCEL) ? TRUE : FALSE;
        }),
        this);
}

GtkDialogWindow::~GtkDialogWindow() {
    g_source_remove(m_clock);
    if (m_closing != 0) {
        g_source_remove(m_closing);
    }
    m_refreshing = true;
    gtk_widget_destroy(GTK_WIDGET(m_window));
}

void GtkDialogWindow::Tick() {
    const gint64 now = g_get_monotonic_time();
    const auto elapsed = static_cast<std::uint32_t>((now - m_lastTick) / 1000);
    m_lastTick += gint64{elapsed} * 1000;
    m_dialog.Advance(std::min(elapsed, LongestStep));
}

POINT GtkDialogWindow::GetCentre() const {
    int left = 0, top = 0, width = 0, height = 0;
    gtk_window_get_position(m_window, &left, &top);
    gtk_window_get_size(m_window, &width, &height);
    const int scale = gtk_widget_get_scale_factor(GTK_WIDGET(m_window));  // others count pixels, GTK scaled units
    return {(left + width / 2) * scale, (top + height / 2) * scale};
}

void GtkDialogWindow::Show(bool visible) {
    if (visible) {
        PresentGtkWindow(m_window);
    } else {
        gtk_widget_hide(GTK_WIDGET(m_window));
    }
}

/// A dialog that nobody waits for closes when the signal that ended it has been served.
void GtkDialogWindow::OnEnd() {
    HideGtkWindow(m_window);
    m_closing = g_idle_add(
        [](gpointer self) -> gboolean {
            auto& face = *static_cast<GtkDialogWindow*>(self);
            face.m_closing = 0;
            face.m_dialog.CloseIfNobodyWaits();
            return G_SOURCE_REMOVE;
        },
        this);
}

GtkDialogWindow::Shown* GtkDialogWindow::Focused() {
    GtkWidget* const focus = gtk_window_get_focus(m_window);
    for (auto& [control, shown] : m_shown) {
        if (shown.widget == focus) {
            return &shown;
        }
    }
    return nullptr;
}

/// Enter and Escape are for the dialog, unless a field captures keys. On a button, Enter presses it.
gboolean GtkDialogWindow::OnKeyPress(GdkEventKey* event) {
    Shown* const focused = Focused();
    const PartKind kind = focused != nullptr ? focused->control->GetKind() : PartKind::Label;
    if (kind == PartKind::KeyField) {
        CaptureKey(*focused->control, *event);
        return TRUE;
    }
    if (GtkWidget* const focus = gtk_window_get_focus(m_window);
        GTK_IS_ENTRY(focus) && (IsEnter(*event) || event->keyval == GDK_KEY_Escape) &&
        gtk_entry_im_context_filter_keypress(GTK_ENTRY(focus), event) != FALSE) {
        return TRUE;  // it ends a word that is being composed
    }
    if (event->keyval == GDK_KEY_Escape) {
        m_dialog.Command(IDCANCEL);
        return TRUE;
    }
    if (IsEnter(*event) && (event->state & GDK_MOD1_MASK) != 0) {
        return TRUE;  // Alt+Enter: the player wants another screen mode, not to accept
    }
    if (IsEnter(*event) && kind != PartKind::Button && kind != PartKind::ColorButton) {
        m_dialog.Command(IDOK);
        return TRUE;
    }
    return FALSE;
}

/// Alt and a marked key still work: without them the keyboard could not leave the field. So Alt itself counts when it
/// goes up alone.
void GtkDialogWindow::CaptureKey(const DialogControl& field, GdkEventKey& event) {
    const std::uint8_t key = VirtualKeyFromGdk(event);
    const bool repeated = std::exchange(m_heldKey, key) == key;
    if (IsAlt(key)) {
        return;
    }
    if (gtk_window_activate_key(m_window, &event) != FALSE) {
        gtk_widget_child_focus(GTK_WIDGET(m_window), GTK_DIR_TAB_FORWARD);
        return;
    }
    field.GetOwner().Press(field.GetId(), {.key = key, .down = true, .repeated = repeated});
}

gboolean GtkDialogWindow::OnKeyRelease(GdkEventKey* event) {
    Shown* const focused = Focused();
    const std::uint8_t held = std::exchange(m_heldKey, std::uint8_t{0});
    if (focused == nullptr || focused->control->GetKind() != PartKind::KeyField) {
        return FALSE;
    }
    const std::uint8_t key = VirtualKeyFromGdk(*event);
    const DialogControl& field = *focused->control;
    if (IsAlt(key) && held == key) {
        field.GetOwner().Press(field.GetId(), {.key = key});
    }
    field.GetOwner().Press(field.GetId(), {.key = key, .down = false});
    return TRUE;
}
