// The settings in real windows, on a virtual display of the test's own, with clicks that come from there.
#include <gtest/gtest.h>
#include <gtk/gtk.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <csignal>
#include <deque>

#include "AppFolders.h"
#include "SettingDialog.h"
#include "TestFiles.h"
#include "dialogs/GtkLoop.h"
#include "dialogs/MessageBox.h"
#include "soundcontrol/SoundControl.h"
#include "systemoption/SystemInf.h"

namespace {

constexpr unsigned LongestRun = 120;  // s: a dialog that nobody closes would wait for ever
constexpr guint Pause = 20;           // ms between two steps

/// Starts a display that ends with this process, and returns its name.
std::string StartDisplay() {
    int ends[2];
    if (pipe(ends) != 0) {
        return {};
    }
    if (fork() == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        const std::string report = std::to_string(ends[1]);
        execlp("Xvfb", "Xvfb", "-displayfd", report.c_str(), "-screen", "0", "1920x1200x24", "-nolisten", "tcp",
               nullptr);
        _exit(1);
    }
    close(ends[1]);
    std::string name = ":";
    for (char digit = 0; read(ends[0], &digit, 1) == 1 && digit != '\n';) {
        name += digit;
    }
    close(ends[0]);
    return name;
}

using Matches = bool (*)(GtkWidget* widget);

/// The first one that matches; null while there is none.
GtkWidget* Find(GtkWidget* in, Matches matches) {
    if (in == nullptr || matches(in)) {
        return in;
    }
    GtkWidget* found = nullptr;
    GList* const children = GTK_IS_CONTAINER(in) ? gtk_container_get_children(GTK_CONTAINER(in)) : nullptr;
    for (GList* child = children; child != nullptr && found == nullptr; child = child->next) {
        found = Find(GTK_WIDGET(child->data), matches);
    }
    g_list_free(children);
    return found;
}

GtkWidget* FindWindow(Matches matches) {
    GList* const windows = gtk_window_list_toplevels();
    GList* window = windows;
    while (window != nullptr &&
           (gtk_widget_get_mapped(GTK_WIDGET(window->data)) == FALSE || !matches(GTK_WIDGET(window->data)))) {
        window = window->next;
    }
    GtkWidget* const found = window != nullptr ? GTK_WIDGET(window->data) : nullptr;
    g_list_free(windows);
    return found;
}

GtkWidget* Chooser() {
    return FindWindow([](GtkWidget* window) -> bool { return GTK_IS_COLOR_CHOOSER(window); });
}
GtkWidget* Settings() {
    return FindWindow([](GtkWidget* window) -> bool { return !GTK_IS_COLOR_CHOOSER(window); });
}

void Press(GdkWindow* window, int x, int y) {
    for (const GdkEventType type : {GDK_BUTTON_PRESS, GDK_BUTTON_RELEASE}) {
        gdk_test_simulate_button(window, x, y, GDK_BUTTON_PRIMARY, GdkModifierType{}, type);
    }
}

bool Click(GtkWidget* widget) {
    const bool hasPlace = widget != nullptr && gtk_widget_get_allocated_width(widget) > 1;
    if (!hasPlace || gtk_widget_is_sensitive(widget) == FALSE) {
        return false;
    }
    GtkWidget* const window = gtk_widget_get_toplevel(widget);
    int x = 0, y = 0;
    gtk_widget_translate_coordinates(widget, window, gtk_widget_get_allocated_width(widget) / 2,
                                     gtk_widget_get_allocated_height(widget) / 2, &x, &y);
    Press(gtk_widget_get_window(window), x, y);
    return true;
}

// What the player does. Each is false while it can't be done yet.

bool TurnToCharacters() {
    GtkWidget* const tree = Find(Settings(), [](GtkWidget* widget) -> bool { return GTK_IS_TREE_VIEW(widget); });
    if (tree == nullptr) {
        return false;
    }
    gtk_window_move(GTK_WINDOW(Settings()), 0, 0);
    GtkTreePath* const second = gtk_tree_path_new_from_indices(1, -1);
    GdkRectangle row;
    gtk_tree_view_get_cell_area(GTK_TREE_VIEW(tree), second, nullptr, &row);
    gtk_tree_path_free(second);
    Press(gtk_tree_view_get_bin_window(GTK_TREE_VIEW(tree)), row.x + 5, row.y + row.height / 2);
    return true;
}

bool PressAltEnter() {
    gdk_test_simulate_key(gtk_widget_get_window(Settings()), 1, 1, GDK_KEY_Return, GDK_MOD1_MASK, GDK_KEY_PRESS);
    return true;
}

bool AskForColor() {
    return Click(Find(Settings(), [](GtkWidget* widget) {
        return GTK_IS_BUTTON(widget) && gtk_button_get_image(GTK_BUTTON(widget)) != nullptr;
    }));
}

bool ClickOk() {
    return Click(Find(Settings(), [](GtkWidget* widget) {
        return GTK_IS_BUTTON(widget) && g_strcmp0(gtk_button_get_label(GTK_BUTTON(widget)), "OK") == 0;
    }));
}

/// Clicks the settings' own OK while the colour is still being chosen: it must do nothing.
bool AcceptTooEarly() {
    if (Chooser() == nullptr) {
        return false;
    }
    gtk_window_move(GTK_WINDOW(Chooser()), 1000, 0);
    return ClickOk();
}

bool ChooseColor() {
    const GdkRGBA color{0x10 / 255.0, 0x20 / 255.0, 0x30 / 255.0, 1};
    gtk_color_chooser_set_rgba(GTK_COLOR_CHOOSER(Chooser()), &color);
    return Click(gtk_dialog_get_widget_for_response(GTK_DIALOG(Chooser()), GTK_RESPONSE_OK));
}

bool Accept() {
    return Chooser() == nullptr && ClickOk();
}

/// While it lives, it does the steps one after the other, in whatever loop the dialogs wait.
class Player {
public:
    explicit Player(std::deque<bool (*)()> steps) : m_steps(std::move(steps)) {
        m_clock = g_timeout_add(
            Pause,
            [](gpointer to) -> gboolean {
                auto& left = static_cast<Player*>(to)->m_steps;
                if (!left.empty() && left.front()()) {
                    left.pop_front();
                }
                return G_SOURCE_CONTINUE;
            },
            this);
    }
    ~Player() { g_source_remove(m_clock); }
    Player(const Player&) = delete;
    Player& operator=(const Player&) = delete;
    std::size_t StepsLeft() const { return m_steps.size(); }

private:
    std::deque<bool (*)()> m_steps;
    guint m_clock;
};

void OpenBesideGame() {
    ASSERT_TRUE(SettingDialogOpenModeless());
    ServeGtkUntil([] { return !SettingDialogIsOpen(); });
}

void OpenBeforeGame() {
    ASSERT_TRUE(SettingDialogRun());
}

}  // namespace

TEST(SettingsWindow, KeepsTheColorThatWasChosenOnAnotherPage) {
    alarm(LongestRun);
    const ScopedVariable display("DISPLAY", StartDisplay()), backend("GDK_BACKEND", "x11"), access("NO_AT_BRIDGE", "1"),
        userSettings("GSETTINGS_BACKEND", "memory");
    gdk_disable_multidevice();  // simulated clicks are those of the core pointer
    ASSERT_TRUE(StartGtk());
    const TempFolder folder;
    AppFolders().save = folder.Root();
    for (void (*const open)() : {OpenBesideGame, OpenBeforeGame}) {
        SystemInfResetAll();
        ScriptMessageBoxAnswers({IDYES});
        const Player player({TurnToCharacters, PressAltEnter, AskForColor, AcceptTooEarly, ChooseColor, Accept});
        open();
        EXPECT_EQ(player.StepsLeft(), 0u);
        ASSERT_EQ(SystemInfLoad(), S_OK);
        EXPECT_EQ(TheSystemInf.GetCharacterTextColor(3, true), 0x102030);
    }
    AppFolders() = {};
}
