#include "dialogs/GtkDialogFace.h"

#include <gtk/gtk.h>

#include "dialogs/GdkKeys.h"
#include "dialogs/GtkLoop.h"
#include "dialogs/MessageBox.h"
#include "text/Text.h"
#include "window/KeyCodes.h"

namespace {

constexpr int Gap = 8;
constexpr guint ClockInterval = 10;         // ms
constexpr std::uint32_t LongestStep = 100;  // ms: timers don't make up for a standstill
constexpr int LiveBarHeight = 4;
constexpr int UprightSliderHeight = 150;

/// "&x" marks a key there, "_x" does here.
std::string ToMnemonic(std::u16string_view text) {
    std::u16string marked;
    for (std::size_t n = 0; n < text.size(); ++n) {
        if (text[n] == u'_') {
            marked += u"__";
        } else if (text[n] != u'&') {
            marked += text[n];
        } else if (n + 1 < text.size() && text[n + 1] == u'&') {
            marked += text[n++];
        } else {
            marked += u'_';
        }
    }
    return ToUtf8(marked);
}

GdkRGBA ToGdk(COLORREF color) {
    return {color.Red() / 255.0, color.Green() / 255.0, color.Blue() / 255.0, 1.0};
}

std::int32_t IndexOf(GtkTreeModel* model, GtkTreeIter* row) {
    gint index = -1;
    gtk_tree_model_get(model, row, 0, &index, -1);
    return index;
}

bool IsEnter(const GdkEventKey& event) {
    return event.keyval == GDK_KEY_Return || event.keyval == GDK_KEY_KP_Enter;
}

bool IsAlt(std::uint8_t key) {
    return key == VK_MENU || key == VK_LMENU || key == VK_RMENU;
}

class GtkDialogFace : public DialogFace {
public:
    GtkDialogFace(Dialog& dialog, DialogMode mode, std::optional<POINT> popup);
    ~GtkDialogFace() override;

    void Refresh(DialogControl& control, DialogChange change) override;
    void SetTitle(std::u16string_view title) override { gtk_window_set_title(m_window, ToUtf8(title).c_str()); }
    void Show(bool visible) override;
    void OnEnd() override;
    POINT GetCentre() const override;
    bool IsActive() const override { return gtk_window_is_active(m_window) != FALSE; }

private:
    /// A control's widget. `box` carries it and notices the mouse; signals find their control through it.
    struct Shown {
        GtkDialogFace* face;
        DialogControl* control;
        GtkWidget* box = nullptr;
        GtkWidget* widget = nullptr;
        std::vector<GtkTreeIter> items{};  ///< Of a tree.
    };

    void PlacePopup(POINT place);
    GtkWidget* Build(Dialog& owner, const DialogPart& part);
    GtkWidget* BuildBox(Dialog& owner, const DialogPart& part);
    GtkWidget* BuildGrid(Dialog& owner, const DialogPart& part);
    GtkWidget* BuildGroup(Dialog& owner, const DialogPart& part);
    GtkWidget* BuildControl(Dialog& owner, const DialogPart& part);
    GtkWidget* MakeWidget(Shown* shown, const DialogPart& part);
    GtkWidget* MakeList(Shown& shown, const DialogPart& part);
    GtkWidget* MakeTree(Shown& shown);
    GtkWidget* MakeSlider(Shown& shown, GtkOrientation orientation);
    void ConnectLabel(GtkWidget* widget, const DialogPart& part);

    void RefreshAll(const Dialog& owner);
    void RefreshLook(Shown& shown);
    void RefreshValue(Shown& shown);
    void RefreshEntries(Shown& shown);
    void RemovePage(const Shown& area);
    void AddPage(const Shown& area);

    gboolean OnKeyPress(GdkEventKey* event);
    gboolean OnKeyRelease(GdkEventKey* event);
    void CaptureKey(const DialogControl& field, const GdkEventKey& event);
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
    GtkWidget* m_label = nullptr;  ///< The text built last: its key reaches the control after it.
    std::map<std::int32_t, GtkWidget*> m_radios;
    bool m_refreshing = false;   ///< What widgets report now comes from the program.
    std::uint8_t m_heldKey = 0;  ///< In a field that captures keys.
    guint m_clock = 0;
    guint m_closing = 0;
    gint64 m_lastTick = 0;
};

GtkDialogFace::GtkDialogFace(Dialog& dialog, DialogMode mode, std::optional<POINT> popup)
    : m_dialog(dialog), m_window(GTK_WINDOW(gtk_window_new(GTK_WINDOW_TOPLEVEL))), m_onTop(m_window) {
    SetTitle(dialog.GetTitle());
    gtk_window_set_modal(m_window, mode == DialogMode::Modal ? TRUE : FALSE);
    gtk_window_set_type_hint(m_window, GDK_WINDOW_TYPE_HINT_DIALOG);
    gtk_window_set_position(m_window, GTK_WIN_POS_CENTER);
    gtk_window_set_resizable(m_window, FALSE);
    gtk_window_set_keep_above(m_window, TRUE);  // the game may cover the whole screen
    gtk_container_set_border_width(GTK_CONTAINER(m_window), Gap);
    gtk_container_add(GTK_CONTAINER(m_window), Build(dialog, dialog.GetTemplate().content));
    gtk_widget_show_all(gtk_bin_get_child(GTK_BIN(m_window)));
    RefreshAll(dialog);
    if (Dialog* const page = dialog.GetPage()) {
        AddPage(m_shown.at(page->GetArea()));
    }
    g_signal_connect(m_window, "delete-event", G_CALLBACK(+[](GtkWidget*, GdkEvent*, gpointer self) -> gboolean {
                         static_cast<GtkDialogFace*>(self)->m_dialog.Command(IDCANCEL);
                         return TRUE;
                     }),
                     this);
    g_signal_connect(m_window, "key-press-event", G_CALLBACK(+[](GtkWidget*, GdkEventKey* event, gpointer self) {
                         return static_cast<GtkDialogFace*>(self)->OnKeyPress(event);
                     }),
                     this);
    g_signal_connect(m_window, "key-release-event", G_CALLBACK(+[](GtkWidget*, GdkEventKey* event, gpointer self) {
                         return static_cast<GtkDialogFace*>(self)->OnKeyRelease(event);
                     }),
                     this);
    g_signal_connect_after(m_window, "set-focus", G_CALLBACK(+[](GtkWindow*, GtkWidget*, gpointer to) {
                               auto& self = *static_cast<GtkDialogFace*>(to);
                               Shown* const focused = self.Focused();
                               self.m_dialog.MoveFocus(focused != nullptr ? focused->control : nullptr);
                           }),
                           this);
    m_lastTick = g_get_monotonic_time();
    m_clock = g_timeout_add(
        ClockInterval,
        [](gpointer self) -> gboolean {
            static_cast<GtkDialogFace*>(self)->Tick();
            return G_SOURCE_CONTINUE;
        },
        this);
    if (DialogControl* const focus = dialog.GetFocus()) {
        Refresh(*focus, DialogChange::Focus);
    }
    if (popup) {
        PlacePopup(*popup);
    }
    gtk_window_present(m_window);
}

void GtkDialogFace::PlacePopup(POINT place) {
    gtk_window_set_decorated(m_window, FALSE);
    gtk_window_set_modal(m_window, TRUE);  // clicks elsewhere come here while a modal dialog lies below
    gtk_window_set_position(m_window, GTK_WIN_POS_NONE);
    int width = 0;
    gtk_widget_get_preferred_width(GTK_WIDGET(m_window), nullptr, &width);
    gtk_window_move(m_window, place.x - width / 2, place.y);
    g_signal_connect(m_window, "focus-out-event", G_CALLBACK(+[](GtkWidget*, GdkEvent*, gpointer self) -> gboolean {
                         static_cast<GtkDialogFace*>(self)->m_dialog.Command(IDCANCEL);
                         return FALSE;
                     }),
                     this);
    // Window managers leave a modal window the focus when the player clicks one below it.
    g_signal_connect(m_window, "button-press-event",
                     G_CALLBACK(+[](GtkWidget* window, GdkEventButton* event, gpointer self) {
                         const bool outside = gdk_window_get_toplevel(event->window) != gtk_widget_get_window(window);
                         return outside && static_cast<GtkDialogFace*>(self)->m_dialog.Command(IDCANCEL) ? TRUE : FALSE;
                     }),
                     this);
}

GtkDialogFace::~GtkDialogFace() {
    g_source_remove(m_clock);
    if (m_closing != 0) {
        g_source_remove(m_closing);
    }
    m_refreshing = true;
    gtk_widget_destroy(GTK_WIDGET(m_window));
}

void GtkDialogFace::Tick() {
    const gint64 now = g_get_monotonic_time();
    const auto elapsed = static_cast<std::uint32_t>((now - m_lastTick) / 1000);
    m_lastTick += gint64{elapsed} * 1000;
    m_dialog.Advance(std::min(elapsed, LongestStep));
}

POINT GtkDialogFace::GetCentre() const {
    int left = 0, top = 0, width = 0, height = 0;
    gtk_window_get_position(m_window, &left, &top);
    gtk_window_get_size(m_window, &width, &height);
    return {left + width / 2, top + height / 2};
}

void GtkDialogFace::Show(bool visible) {
    if (visible) {
        gtk_window_present(m_window);
    } else {
        gtk_widget_hide(GTK_WIDGET(m_window));
    }
}

/// A dialog that nobody waits for closes when the signal that ended it has been served.
void GtkDialogFace::OnEnd() {
    gtk_widget_hide(GTK_WIDGET(m_window));
    m_closing = g_idle_add(
        [](gpointer self) -> gboolean {
            auto& face = *static_cast<GtkDialogFace*>(self);
            face.m_closing = 0;
            face.m_dialog.CloseIfNobodyWaits();
            return G_SOURCE_REMOVE;
        },
        this);
}

GtkDialogFace::Shown* GtkDialogFace::Focused() {
    GtkWidget* const focus = gtk_window_get_focus(m_window);
    for (auto& [control, shown] : m_shown) {
        if (shown.widget == focus) {
            return &shown;
        }
    }
    return nullptr;
}

/// Enter and Escape are for the dialog, unless a field captures keys or a button has the focus.
gboolean GtkDialogFace::OnKeyPress(GdkEventKey* event) {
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
    if (IsEnter(*event) && kind != PartKind::Button && kind != PartKind::ColorButton) {
        m_dialog.Command(IDOK);
        return TRUE;
    }
    return FALSE;
}

/// Alt and a marked key still work: without them the keyboard could not leave the field. So Alt itself counts when it
/// goes up alone.
void GtkDialogFace::CaptureKey(const DialogControl& field, const GdkEventKey& event) {
    const std::uint8_t key = VirtualKeyFromGdk(event);
    const bool repeated = std::exchange(m_heldKey, key) == key;
    if (IsAlt(key)) {
        return;
    }
    if ((event.state & GDK_MOD1_MASK) != 0 && gtk_window_mnemonic_activate(m_window, event.keyval, GDK_MOD1_MASK)) {
        gtk_widget_child_focus(GTK_WIDGET(m_window), GTK_DIR_TAB_FORWARD);
        return;
    }
    field.GetOwner().Press(field.GetId(), {.key = key, .down = true, .repeated = repeated});
}

gboolean GtkDialogFace::OnKeyRelease(GdkEventKey* event) {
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

GtkWidget* GtkDialogFace::Build(Dialog& owner, const DialogPart& part) {
    switch (part.kind) {
        case PartKind::Row:
        case PartKind::Column:
            return BuildBox(owner, part);
        case PartKind::Grid:
            return BuildGrid(owner, part);
        case PartKind::Group:
            return BuildGroup(owner, part);
        default:
            return BuildControl(owner, part);
    }
}

GtkWidget* GtkDialogFace::BuildBox(Dialog& owner, const DialogPart& part) {
    const bool row = part.kind == PartKind::Row;
    GtkWidget* const box = gtk_box_new(row ? GTK_ORIENTATION_HORIZONTAL : GTK_ORIENTATION_VERTICAL, Gap);
    for (const DialogPart& inner : part.parts) {
        const gboolean fills = inner.fills ? TRUE : FALSE;
        gtk_box_pack_start(GTK_BOX(box), Build(owner, inner), fills, fills, 0);
    }
    if (part.size.cx != 0 || part.size.cy != 0) {
        gtk_widget_set_size_request(box, part.size.cx > 0 ? part.size.cx : -1, part.size.cy > 0 ? part.size.cy : -1);
    }
    return box;
}

GtkWidget* GtkDialogFace::BuildGrid(Dialog& owner, const DialogPart& part) {
    GtkWidget* const grid = gtk_grid_new();
    gtk_grid_set_row_spacing(GTK_GRID(grid), Gap);
    gtk_grid_set_column_spacing(GTK_GRID(grid), Gap);
    std::int32_t place = 0;
    for (const DialogPart& inner : part.parts) {
        GtkWidget* const widget = Build(owner, inner);
        gtk_widget_set_hexpand(widget, inner.fills ? TRUE : FALSE);
        gtk_grid_attach(GTK_GRID(grid), widget, place % part.across, place / part.across, 1, 1);
        ++place;
    }
    return grid;
}

GtkWidget* GtkDialogFace::BuildGroup(Dialog& owner, const DialogPart& part) {
    GtkWidget* const frame = gtk_frame_new(ToUtf8(part.text).c_str());
    GtkWidget* const box = BuildBox(owner, part);
    gtk_container_set_border_width(GTK_CONTAINER(box), Gap);
    gtk_container_add(GTK_CONTAINER(frame), box);
    if (part.id != 0) {
        DialogControl& control = owner.Control(part.id);
        m_shown.insert_or_assign(&control, Shown{this, &control, frame, frame});
    }
    return frame;
}

GtkWidget* GtkDialogFace::BuildControl(Dialog& owner, const DialogPart& part) {
    if (part.id == 0) {
        GtkWidget* const widget = MakeWidget(nullptr, part);
        ConnectLabel(widget, part);
        return widget;
    }
    DialogControl& control = owner.Control(part.id);
    Shown& shown = m_shown.insert_or_assign(&control, Shown{this, &control}).first->second;
    shown.widget = MakeWidget(&shown, part);
    ConnectLabel(shown.widget, part);
    shown.box = gtk_event_box_new();
    const bool scrolls = part.kind == PartKind::List || part.kind == PartKind::Tree;
    if (scrolls) {
        GtkWidget* const scroller = gtk_scrolled_window_new(nullptr, nullptr);
        gtk_scrolled_window_set_policy(GTK_SCROLLED_WINDOW(scroller), GTK_POLICY_NEVER, GTK_POLICY_AUTOMATIC);
        gtk_scrolled_window_set_shadow_type(GTK_SCROLLED_WINDOW(scroller), GTK_SHADOW_IN);
        gtk_container_add(GTK_CONTAINER(scroller), shown.widget);
        gtk_container_add(GTK_CONTAINER(shown.box), scroller);
    } else {
        gtk_container_add(GTK_CONTAINER(shown.box), shown.widget);
    }
    if (part.size.cx != 0 || part.size.cy != 0) {
        gtk_widget_set_size_request(shown.box, part.size.cx > 0 ? part.size.cx : -1,
                                    part.size.cy > 0 ? part.size.cy : -1);
    }
    const auto onCross = +[](GtkWidget*, GdkEventCrossing* event, gpointer to) -> gboolean {
        if (event->detail != GDK_NOTIFY_INFERIOR) {
            Report(to, [event](Dialog& dialog, DialogControl& at, Shown&) {
                dialog.Hover(at.GetId(), event->type == GDK_ENTER_NOTIFY);
            });
        }
        return FALSE;
    };
    g_signal_connect(shown.box, "enter-notify-event", G_CALLBACK(onCross), &shown);
    g_signal_connect(shown.box, "leave-notify-event", G_CALLBACK(onCross), &shown);
    RefreshEntries(shown);
    return shown.box;
}

void GtkDialogFace::ConnectLabel(GtkWidget* widget, const DialogPart& part) {
    if (part.kind == PartKind::Label) {
        m_label = part.text.find(u'&') != part.text.npos ? widget : m_label;
    } else if (m_label != nullptr) {
        gtk_label_set_mnemonic_widget(GTK_LABEL(m_label), widget);
        m_label = nullptr;
    }
}

GtkWidget* GtkDialogFace::MakeWidget(Shown* shown, const DialogPart& part) {
    const std::string text = ToMnemonic(part.text);
    const auto onClick = +[](GtkWidget*, gpointer to) {
        Report(to, [](Dialog& dialog, DialogControl& control, Shown&) { dialog.Click(control.GetId()); });
    };
    GtkWidget* widget = nullptr;
    switch (part.kind) {
        case PartKind::Note:
            widget = gtk_label_new(nullptr);
            gtk_label_set_line_wrap(GTK_LABEL(widget), TRUE);
            gtk_label_set_max_width_chars(GTK_LABEL(widget), 1);  // as wide as its place, not as its text
            gtk_label_set_xalign(GTK_LABEL(widget), 0);
            gtk_label_set_yalign(GTK_LABEL(widget), 0);
            return widget;
        case PartKind::Warning:
            return gtk_image_new_from_icon_name("dialog-warning", GTK_ICON_SIZE_BUTTON);
        case PartKind::Edit:
        case PartKind::Value:
        case PartKind::KeyField:
            widget = gtk_entry_new();
            gtk_editable_set_editable(GTK_EDITABLE(widget), part.kind == PartKind::Edit ? TRUE : FALSE);
            if (part.kind == PartKind::Value) {
                gtk_widget_set_can_focus(widget, FALSE);
                gtk_entry_set_width_chars(GTK_ENTRY(widget), 5);
            }
            g_signal_connect(widget, "changed", G_CALLBACK(+[](GtkEditable* entry, gpointer to) {
                                 Report(to, [entry](Dialog& dialog, DialogControl& control, Shown&) {
                                     dialog.Type(control.GetId(), FromUtf8(gtk_entry_get_text(GTK_ENTRY(entry))));
                                 });
                             }),
                             shown);
            return widget;
        case PartKind::Button:
        case PartKind::ColorButton:
            widget = gtk_button_new_with_mnemonic(text.c_str());
            g_signal_connect(widget, "clicked", G_CALLBACK(onClick), shown);
            return widget;
        case PartKind::Check:
            widget = gtk_check_button_new_with_mnemonic(text.c_str());
            g_signal_connect(widget, "toggled", G_CALLBACK(onClick), shown);
            return widget;
        case PartKind::Radio: {
            GtkWidget*& first = m_radios[part.group];
            widget = first == nullptr
                         ? gtk_radio_button_new_with_mnemonic(nullptr, text.c_str())
                         : gtk_radio_button_new_with_mnemonic_from_widget(GTK_RADIO_BUTTON(first), text.c_str());
            first = widget;
            g_signal_connect(widget, "toggled", G_CALLBACK(+[](GtkToggleButton* radio, gpointer to) {
                                 if (gtk_toggle_button_get_active(radio) != FALSE) {
                                     Report(to, [](Dialog& dialog, DialogControl& control, Shown&) {
                                         dialog.Click(control.GetId());
                                     });
                                 }
                             }),
                             shown);
            return widget;
        }
        case PartKind::Combo:
            widget = gtk_combo_box_text_new();
            g_signal_connect(widget, "changed", G_CALLBACK(+[](GtkComboBox* combo, gpointer to) {
                                 Report(to, [combo](Dialog& dialog, DialogControl& control, Shown&) {
                                     dialog.Choose(control.GetId(), gtk_combo_box_get_active(combo));
                                 });
                             }),
                             shown);
            return widget;
        case PartKind::Slider:
            return MakeSlider(*shown, GTK_ORIENTATION_HORIZONTAL);
        case PartKind::UprightSlider:
            return MakeSlider(*shown, GTK_ORIENTATION_VERTICAL);
        case PartKind::List:
            return MakeList(*shown, part);
        case PartKind::Tree:
            return MakeTree(*shown);
        case PartKind::PageArea:
            return gtk_box_new(GTK_ORIENTATION_VERTICAL, 0);
        case PartKind::Picture:
            return gtk_image_new();
        default:
            widget = gtk_label_new_with_mnemonic(text.c_str());
            gtk_label_set_xalign(GTK_LABEL(widget), 0);
            return widget;
    }
}

GtkWidget* GtkDialogFace::MakeSlider(Shown& shown, GtkOrientation orientation) {
    GtkWidget* const scale = gtk_scale_new(orientation, nullptr);
    gtk_scale_set_draw_value(GTK_SCALE(scale), FALSE);
    gtk_range_set_round_digits(GTK_RANGE(scale), 0);
    if (orientation == GTK_ORIENTATION_VERTICAL) {
        gtk_scale_set_has_origin(GTK_SCALE(scale), FALSE);  // it would fill the part above, and 0 lies there
        gtk_widget_set_size_request(scale, -1, UprightSliderHeight);
    } else {
        gtk_widget_set_size_request(scale, 100, -1);
    }
    g_signal_connect(scale, "value-changed", G_CALLBACK(+[](GtkRange* range, gpointer to) {
                         Report(to, [range](Dialog& dialog, DialogControl& control, Shown&) {
                             const auto position = static_cast<std::int32_t>(std::lround(gtk_range_get_value(range)));
                             if (position != control.GetPosition()) {
                                 dialog.Scroll(control.GetId(), position);
                             }
                         });
                     }),
                     &shown);
    g_signal_connect_after(scale, "draw", G_CALLBACK(+[](GtkWidget* widget, cairo_t* cairo, gpointer to) -> gboolean {
                               const DialogControl& control = *static_cast<Shown*>(to)->control;
                               if (control.GetLiveFrom() == control.GetLiveTo() || control.GetEnd() == 0) {
                                   return FALSE;
                               }
                               GdkRectangle trough;
                               gtk_range_get_range_rect(GTK_RANGE(widget), &trough);
                               const double step = double(trough.width) / control.GetEnd();
                               cairo_set_source_rgb(cairo, 0.2, 0.6, 0.2);
                               cairo_rectangle(cairo, trough.x + control.GetLiveFrom() * step,
                                               trough.y + trough.height - LiveBarHeight,
                                               (control.GetLiveTo() - control.GetLiveFrom()) * step, LiveBarHeight);
                               cairo_fill(cairo);
                               return FALSE;
                           }),
                           &shown);
    return scale;
}

GtkWidget* GtkDialogFace::MakeList(Shown& shown, const DialogPart& part) {
    GtkListStore* const rows = gtk_list_store_new(1, G_TYPE_INT);
    GtkWidget* const list = gtk_tree_view_new_with_model(GTK_TREE_MODEL(rows));
    g_object_unref(rows);
    gtk_tree_view_set_grid_lines(GTK_TREE_VIEW(list), GTK_TREE_VIEW_GRID_LINES_BOTH);
    gtk_tree_view_set_enable_search(GTK_TREE_VIEW(list), FALSE);

    const auto draw =
        +[](GtkTreeViewColumn* column, GtkCellRenderer* cell, GtkTreeModel* model, GtkTreeIter* at, gpointer to) {
            DialogControl& control = *static_cast<Shown*>(to)->control;
            const std::int32_t row = IndexOf(model, at);
            const std::int32_t number = GPOINTER_TO_INT(g_object_get_data(G_OBJECT(column), "number"));
            const DialogCellLook look = control.GetOwner().GetHandler().GetCellLook(control, row, number);
            if (GTK_IS_CELL_RENDERER_PIXBUF(cell)) {  // a cell's background would not show in the selected row
                g_object_set(cell, "visible", look.fill ? TRUE : FALSE, nullptr);
                if (look.fill) {
                    GdkPixbuf* const fill = gdk_pixbuf_new(GDK_COLORSPACE_RGB, FALSE, 8, 64, 16);
                    gdk_pixbuf_fill(fill, guint32{look.fill->Red()} << 24 | guint32{look.fill->Green()} << 16 |
                                              guint32{look.fill->Blue()} << 8 | 0xFF);
                    g_object_set(cell, "pixbuf", fill, nullptr);
                    g_object_unref(fill);
                }
                return;
            }
            const auto& texts = control.GetRows().at(static_cast<std::size_t>(row));
            const std::size_t index = static_cast<std::size_t>(number);
            const std::string text = index < texts.size() ? ToUtf8(texts[index]) : std::string();
            const GdkRGBA color = ToGdk(look.text.value_or(Black));
            g_object_set(cell, "text", text.c_str(), "visible", look.fill ? FALSE : TRUE, "foreground-rgba",
                         look.text ? &color : nullptr, nullptr);
        };
    int number = 0;
    for (const DialogColumn& description : part.columns) {
        GtkTreeViewColumn* const column = gtk_tree_view_column_new();
        gtk_tree_view_column_set_title(column, ToUtf8(description.title).c_str());
        gtk_tree_view_column_set_sizing(column, GTK_TREE_VIEW_COLUMN_FIXED);
        gtk_tree_view_column_set_fixed_width(column, description.width);
        g_object_set_data(G_OBJECT(column), "number", GINT_TO_POINTER(number++));
        for (GtkCellRenderer* const cell : {gtk_cell_renderer_pixbuf_new(), gtk_cell_renderer_text_new()}) {
            g_object_set(cell, "xalign", description.align, nullptr);
            gtk_tree_view_column_pack_start(column, cell, TRUE);
            gtk_tree_view_column_set_cell_data_func(column, cell, draw, &shown, nullptr);
        }
        gtk_tree_view_append_column(GTK_TREE_VIEW(list), column);
    }

    g_signal_connect(gtk_tree_view_get_selection(GTK_TREE_VIEW(list)), "changed",
                     G_CALLBACK(+[](GtkTreeSelection* selection, gpointer to) {
                         Report(to, [selection](Dialog& dialog, DialogControl& control, Shown&) {
                             GtkTreeModel* model = nullptr;
                             GtkTreeIter row;
                             if (gtk_tree_selection_get_selected(selection, &model, &row) != FALSE) {
                                 dialog.Choose(control.GetId(), IndexOf(model, &row));
                             }
                         });
                     }),
                     &shown);
    g_signal_connect(list, "button-release-event",
                     G_CALLBACK(+[](GtkWidget* widget, GdkEventButton* event, gpointer to) -> gboolean {
                         Report(to, [&](Dialog& dialog, DialogControl& control, Shown&) {
                             GtkTreeView* const view = GTK_TREE_VIEW(widget);
                             DialogListClick click;
                             GtkTreePath* path = nullptr;
                             GtkTreeViewColumn* column = nullptr;
                             if (event->window == gtk_tree_view_get_bin_window(view) &&
                                 gtk_tree_view_get_path_at_pos(view, int(event->x), int(event->y), &path, &column,
                                                               nullptr, nullptr) != FALSE) {
                                 click.row = gtk_tree_path_get_indices(path)[0];
                                 click.column = GPOINTER_TO_INT(g_object_get_data(G_OBJECT(column), "number"));
                                 GdkRectangle cell;
                                 gtk_tree_view_get_cell_area(view, path, column, &cell);
                                 int left = 0, top = 0;
                                 gdk_window_get_root_coords(event->window, cell.x, cell.y, &left, &top);
                                 click.place = {left, top, left + cell.width, top + cell.height};
                                 gtk_tree_path_free(path);
                             }
                             dialog.ClickCell(control.GetId(), click);
                         });
                         return FALSE;
                     }),
                     &shown);
    g_signal_connect(
        list, "row-activated", G_CALLBACK(+[](GtkTreeView*, GtkTreePath* path, GtkTreeViewColumn*, gpointer to) {
            const std::int32_t row = gtk_tree_path_get_indices(path)[0];
            Report(to,
                   [row](Dialog& dialog, DialogControl& control, Shown&) { dialog.DoubleClick(control.GetId(), row); });
        }),
        &shown);
    return list;
}

GtkWidget* GtkDialogFace::MakeTree(Shown& shown) {
    GtkTreeStore* const items = gtk_tree_store_new(2, G_TYPE_INT, G_TYPE_STRING);
    GtkWidget* const tree = gtk_tree_view_new_with_model(GTK_TREE_MODEL(items));
    g_object_unref(items);
    gtk_tree_view_set_headers_visible(GTK_TREE_VIEW(tree), FALSE);
    gtk_tree_view_set_enable_search(GTK_TREE_VIEW(tree), FALSE);
    gtk_tree_view_append_column(GTK_TREE_VIEW(tree), gtk_tree_view_column_new_with_attributes(
                                                         "", gtk_cell_renderer_text_new(), "text", 1, nullptr));
    g_signal_connect(gtk_tree_view_get_selection(GTK_TREE_VIEW(tree)), "changed",
                     G_CALLBACK(+[](GtkTreeSelection* selection, gpointer to) {
                         Report(to, [selection](Dialog& dialog, DialogControl& control, Shown&) {
                             GtkTreeModel* model = nullptr;
                             GtkTreeIter item;
                             if (gtk_tree_selection_get_selected(selection, &model, &item) != FALSE) {
                                 dialog.Choose(control.GetId(), IndexOf(model, &item));
                             }
                         });
                     }),
                     &shown);
    return tree;
}

void GtkDialogFace::Refresh(DialogControl& control, DialogChange change) {
    const auto found = m_shown.find(&control);
    if (found == m_shown.end()) {
        return;
    }
    Shown& shown = found->second;
    const bool before = std::exchange(m_refreshing, true);
    switch (change) {
        case DialogChange::Look:
            RefreshLook(shown);
            break;
        case DialogChange::Value:
            RefreshValue(shown);
            break;
        case DialogChange::Entries:
            RefreshEntries(shown);
            RefreshValue(shown);
            break;
        case DialogChange::PageLeaves:
            RemovePage(shown);
            break;
        case DialogChange::PageComes:
            AddPage(shown);
            break;
        case DialogChange::Focus:
            gtk_widget_grab_focus(shown.widget);
            break;
    }
    m_refreshing = before;
}

/// Sliders need their range before their value.
void GtkDialogFace::RefreshAll(const Dialog& owner) {
    const bool before = std::exchange(m_refreshing, true);
    for (auto& [control, shown] : m_shown) {
        if (&control->GetOwner() == &owner) {
            RefreshLook(shown);
            RefreshValue(shown);
        }
    }
    m_refreshing = before;
}

void GtkDialogFace::RefreshLook(Shown& shown) {
    const DialogControl& control = *shown.control;
    gtk_widget_set_visible(shown.box, control.IsVisible() ? TRUE : FALSE);
    gtk_widget_set_sensitive(shown.widget, control.IsEnabled() ? TRUE : FALSE);
    if (GTK_IS_ENTRY(shown.widget)) {
        gtk_entry_set_max_length(GTK_ENTRY(shown.widget), control.GetTextLimit());
    } else if (GTK_IS_RANGE(shown.widget)) {
        gtk_range_set_range(GTK_RANGE(shown.widget), 0, std::max(control.GetEnd(), 1));
        gtk_range_set_increments(GTK_RANGE(shown.widget), 1, control.GetPageStep());
    }
}

void GtkDialogFace::RefreshValue(Shown& shown) {
    const bool before = std::exchange(m_refreshing, true);
    const DialogControl& control = *shown.control;
    GtkWidget* const widget = shown.widget;
    switch (control.GetKind()) {
        case PartKind::Label:
            gtk_label_set_text_with_mnemonic(GTK_LABEL(widget), ToMnemonic(control.GetText()).c_str());
            break;
        case PartKind::Note:
            gtk_label_set_text(GTK_LABEL(widget), ToUtf8(control.GetText()).c_str());
            break;
        case PartKind::Edit:
        case PartKind::Value:
        case PartKind::KeyField:
            gtk_entry_set_text(GTK_ENTRY(widget), ToUtf8(control.GetText()).c_str());
            break;
        case PartKind::Button:
            gtk_button_set_label(GTK_BUTTON(widget), ToMnemonic(control.GetText()).c_str());
            break;
        case PartKind::ColorButton: {
            const COLORREF color = control.GetColor();
            GdkPixbuf* const fill = gdk_pixbuf_new(GDK_COLORSPACE_RGB, FALSE, 8, 64, 16);
            gdk_pixbuf_fill(
                fill, guint32{color.Red()} << 24 | guint32{color.Green()} << 16 | guint32{color.Blue()} << 8 | 0xFF);
            gtk_button_set_label(GTK_BUTTON(widget), nullptr);
            gtk_button_set_image(GTK_BUTTON(widget), gtk_image_new_from_pixbuf(fill));
            gtk_button_set_always_show_image(GTK_BUTTON(widget), TRUE);
            g_object_unref(fill);
            break;
        }
        case PartKind::Check:
        case PartKind::Radio:
            gtk_toggle_button_set_active(GTK_TOGGLE_BUTTON(widget), control.IsChecked() ? TRUE : FALSE);
            break;
        case PartKind::Combo:
            gtk_combo_box_set_active(GTK_COMBO_BOX(widget), control.GetSelected());
            break;
        case PartKind::Slider:
        case PartKind::UprightSlider:
            gtk_range_set_value(GTK_RANGE(widget), control.GetPosition());
            gtk_widget_queue_draw(widget);
            break;
        case PartKind::List:
        case PartKind::Tree: {
            GtkTreeSelection* const selection = gtk_tree_view_get_selection(GTK_TREE_VIEW(widget));
            const auto selected = static_cast<std::size_t>(control.GetSelected());
            if (control.GetSelected() < 0 || selected >= shown.items.size()) {
                gtk_tree_selection_unselect_all(selection);
                break;
            }
            GtkTreePath* const path =
                gtk_tree_model_get_path(gtk_tree_view_get_model(GTK_TREE_VIEW(widget)), &shown.items[selected]);
            gtk_tree_view_set_cursor(GTK_TREE_VIEW(widget), path, nullptr, FALSE);
            gtk_tree_path_free(path);
            break;
        }
        case PartKind::Picture: {
            const DialogPicture& picture = control.GetPicture();
            if (picture.size.cx == 0) {
                break;
            }
            cairo_surface_t* const image =
                cairo_image_surface_create(CAIRO_FORMAT_ARGB32, picture.size.cx, picture.size.cy);
            for (std::int32_t y = 0; y < picture.size.cy; ++y) {
                std::memcpy(cairo_image_surface_get_data(image) + y * cairo_image_surface_get_stride(image),
                            &picture.pixels[static_cast<std::size_t>(y * picture.size.cx)],
                            static_cast<std::size_t>(picture.size.cx) * 4);
            }
            cairo_surface_mark_dirty(image);
            gtk_image_set_from_surface(GTK_IMAGE(widget), image);
            cairo_surface_destroy(image);
            break;
        }
        default:
            break;
    }
    m_refreshing = before;
}

void GtkDialogFace::RefreshEntries(Shown& shown) {
    const bool before = std::exchange(m_refreshing, true);
    const DialogControl& control = *shown.control;
    if (control.GetKind() == PartKind::Combo) {
        gtk_combo_box_text_remove_all(GTK_COMBO_BOX_TEXT(shown.widget));
        for (const std::u16string& entry : control.GetEntries()) {
            gtk_combo_box_text_append_text(GTK_COMBO_BOX_TEXT(shown.widget), ToUtf8(entry).c_str());
        }
    } else if (control.GetKind() == PartKind::List) {
        GtkListStore* const rows = GTK_LIST_STORE(gtk_tree_view_get_model(GTK_TREE_VIEW(shown.widget)));
        for (; shown.items.size() > control.GetRows().size(); shown.items.pop_back()) {
            gtk_list_store_remove(rows, &shown.items.back());
        }
        while (shown.items.size() < control.GetRows().size()) {
            const auto index = static_cast<int>(shown.items.size());
            gtk_list_store_insert_with_values(rows, &shown.items.emplace_back(), -1, 0, index, -1);
        }
        gtk_widget_queue_draw(shown.widget);  // the texts are read as they are drawn
    } else if (control.GetKind() == PartKind::Tree) {
        GtkTreeStore* const items = GTK_TREE_STORE(gtk_tree_view_get_model(GTK_TREE_VIEW(shown.widget)));
        gtk_tree_store_clear(items);
        shown.items.clear();
        for (const DialogTreeEntry& entry : control.GetTree()) {
            GtkTreeIter parent =
                entry.parent >= 0 ? shown.items.at(static_cast<std::size_t>(entry.parent)) : GtkTreeIter{};
            GtkTreeIter item;
            gtk_tree_store_insert_with_values(items, &item, entry.parent >= 0 ? &parent : nullptr, -1, 0,
                                              static_cast<int>(shown.items.size()), 1, ToUtf8(entry.text).c_str(), -1);
            shown.items.push_back(item);
        }
        gtk_tree_view_expand_all(GTK_TREE_VIEW(shown.widget));
    }
    m_refreshing = before;
}

void GtkDialogFace::RemovePage(const Shown& area) {
    const Dialog* const page = area.control->GetPage();
    gtk_container_foreach(
        GTK_CONTAINER(area.widget), [](GtkWidget* widget, gpointer) { gtk_widget_destroy(widget); }, nullptr);
    std::erase_if(m_shown, [page](const auto& entry) { return &entry.first->GetOwner() == page; });
}

void GtkDialogFace::AddPage(const Shown& area) {
    Dialog& page = *area.control->GetPage();
    m_radios.clear();
    m_label = nullptr;
    GtkWidget* const content = Build(page, page.GetTemplate().content);
    gtk_box_pack_start(GTK_BOX(area.widget), content, TRUE, TRUE, 0);
    gtk_widget_show_all(content);
    RefreshAll(page);
}

}  // namespace

std::unique_ptr<DialogFace> MakeGtkDialogFace(Dialog& dialog, DialogMode mode, std::optional<POINT> popup) {
    return std::make_unique<GtkDialogFace>(dialog, mode, popup);
}

DialogPicture GetGtkCursor() {
    DialogPicture picture;
    GdkCursor* cursor = gdk_cursor_new_from_name(gdk_display_get_default(), "default");
    GdkPixbuf* image = cursor != nullptr ? gdk_cursor_get_image(cursor) : nullptr;
    if (image != nullptr && gdk_pixbuf_get_n_channels(image) == 4) {
        picture.size = {gdk_pixbuf_get_width(image), gdk_pixbuf_get_height(image)};
        for (int y = 0; y < picture.size.cy; ++y) {
            const guint8* pixel = gdk_pixbuf_read_pixels(image) + y * gdk_pixbuf_get_rowstride(image);
            for (int x = 0; x < picture.size.cx; ++x, pixel += 4) {
                picture.pixels.push_back(D3DCOLOR::Argb(pixel[3], pixel[0], pixel[1], pixel[2]).value);
            }
        }
    }
    g_clear_object(&image);
    g_clear_object(&cursor);
    return picture;
}

std::optional<COLORREF> ChooseGtkColor(COLORREF start) {
    GtkWidget* const chooser = gtk_color_chooser_dialog_new(nullptr, nullptr);
    gtk_window_set_keep_above(GTK_WINDOW(chooser), TRUE);
    gtk_color_chooser_set_use_alpha(GTK_COLOR_CHOOSER(chooser), FALSE);
    GdkRGBA color = ToGdk(start);
    gtk_color_chooser_set_rgba(GTK_COLOR_CHOOSER(chooser), &color);
    g_object_ref(chooser);
    const int response = RunGtkDialog(GTK_DIALOG(chooser));
    gtk_color_chooser_get_rgba(GTK_COLOR_CHOOSER(chooser), &color);
    g_object_unref(chooser);
    const auto byte = [](double share) { return static_cast<std::uint8_t>(std::lround(share * 255)); };
    return response == GTK_RESPONSE_OK
               ? std::optional(COLORREF::Rgb(byte(color.red), byte(color.green), byte(color.blue)))
               : std::nullopt;
}
