// The window of a dialog, and a widget for each of its controls. Only this folder's Gtk files know it.
#pragma once

#include <gtk/gtk.h>

#include <map>
#include <string>
#include <vector>

#include "dialogs/GtkDialogFace.h"
#include "dialogs/GtkLoop.h"
#include "text/Text.h"

class GtkDialogWindow : public DialogFace {
public:
    GtkDialogWindow(Dialog& dialog, DialogMode mode, std::optional<POINT> popup);
    ~GtkDialogWindow() override;

    void Refresh(DialogControl& control, DialogChange change) override;
    void SetTitle(std::u16string_view title) override { gtk_window_set_title(m_window, ToUtf8(title).c_str()); }
    void Show(bool visible) override;
    void OnEnd() override;
    POINT GetCentre() const override;
    bool IsActive() const override { return gtk_window_is_active(m_window) != FALSE; }

private:
    /// A control's widget. `box` carries it and notices the mouse. Signals get this record, to find their control.
    struct Shown {
        GtkDialogWindow* face;
        DialogControl* control;
        GtkWidget* box = nullptr;
        GtkWidget* widget = nullptr;
        std::vector<GtkTreeIter> items{};  ///< Of a list or a tree.
    };

    void PlacePopup(POINT place);
    GtkWidget* Build(Dialog& owner, const DialogPart& part);
    GtkWidget* BuildBox(Dialog& owner, const DialogPart& part);
    GtkWidget* BuildGrid(Dialog& owner, const DialogPart& part);
    GtkWidget* BuildGroup(Dialog& owner, const DialogPart& part);
    GtkWidget* BuildControl(Dialog& owner, const DialogPart& part);
    GtkWidget* MakeWidget(Shown* shown, const DialogPart& part);
    static GtkWidget* MakeEntry(Shown* shown, PartKind kind);
    static GtkWidget* MakeCombo(Shown* shown);
    GtkWidget* MakeRadio(Shown* shown, const DialogPart& part);
    GtkWidget* MakeList(Shown& shown, const DialogPart& part);
    static void DrawCell(GtkTreeViewColumn* column, GtkCellRenderer* cell, GtkTreeModel* model, GtkTreeIter* at,
                         gpointer shown);
    GtkWidget* MakeTree(Shown& shown);
    GtkWidget* MakeSlider(Shown& shown, GtkOrientation orientation);
    void ConnectLabel(GtkWidget* widget, const DialogPart& part);
    /// Of a list or a tree.
    static void ConnectChoice(GtkWidget* view, Shown& shown);

    void RefreshAll(const Dialog& owner);
    void RefreshLook(Shown& shown);
    void RefreshValue(Shown& shown);
    void RefreshEntries(Shown& shown);
    void RemovePage(const Shown& area);
    void AddPage(const Shown& area);

    gboolean OnKeyPress(GdkEventKey* event);
    gboolean OnKeyRelease(GdkEventKey* event);
    void CaptureKey(const DialogControl& field, GdkEventKey& event);
    Shown* Focused();
    void Tick();

    template <typename Act>
    static void Report(gpointer to, Act act) {
        Shown& shown = *static_cast<Shown*>(to);
        if (!shown.face->m_refreshing) {
            act(shown.control->GetOwner(), *shown.control, shown);
        }
    }

    Dialog& m_dialog;
    GtkWindow* m_window;
    GtkWindowOnTop m_onTop;
    std::map<const DialogControl*, Shown> m_shown;
    GtkWidget* m_label = nullptr;  ///< The last text with a marked key, which reaches the control after it.
    std::map<std::int32_t, GtkWidget*> m_radios;
    bool m_refreshing = false;   ///< What widgets report now comes from the program.
    std::uint8_t m_heldKey = 0;  ///< In a field that captures keys.
    guint m_clock = 0;
    guint m_closing = 0;
    gint64 m_lastTick = 0;
};

/// Dialog templates mark a control's key as "&x", GTK as "_x".
std::string ToMnemonic(std::u16string_view text);
GdkRGBA ToGdk(COLORREF color);
/// A plain piece of the colour. The caller unrefs it.
GdkPixbuf* MakeColorSample(COLORREF color);
