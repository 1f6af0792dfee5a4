// Widgets for the parts of a dialog, and what they report.
#include <cmath>

#include "dialogs/GtkDialogWindow.h"

namespace {

constexpr int Gap = 8;
constexpr int LiveBarHeight = 4;
constexpr int UprightSliderHeight = 150;

/// 0 leaves it to what the widget holds.
void SetLeastSize(GtkWidget* widget, SIZE size) {
    gtk_widget_set_size_request(widget, size.cx > 0 ? size.cx : -1, size.cy > 0 ? size.cy : -1);
}

std::int32_t IndexOf(GtkTreeModel* model, GtkTreeIter* row) {
    gint index = -1;
    gtk_tree_model_get(model, row, 0, &index, -1);
    return index;
}

DialogListClick FindClickedCell(GtkTreeView* view, const GdkEventButton& event) {
    DialogListClick click;
    GtkTreePath* path = nullptr;
    GtkTreeViewColumn* column = nullptr;
    if (event.window != gtk_tree_view_get_bin_window(view) ||
        gtk_tree_view_get_path_at_pos(view, int(event.x), int(event.y), &path, &column, nullptr, nullptr) == FALSE) {
        return click;
    }
    click.row = gtk_tree_path_get_indices(path)[0];
    click.column = GPOINTER_TO_INT(g_object_get_data(G_OBJECT(column), "number"));
    GdkRectangle cell;
    gtk_tree_view_get_cell_area(view, path, column, &cell);
    int left = 0, top = 0;
    gdk_window_get_root_coords(event.window, cell.x, cell.y, &left, &top);
    click.place = {left, top, left + cell.width, top + cell.height};
    gtk_tree_path_free(path);
    return click;
}

GtkWidget* MakeNote() {
    GtkWidget* const note = gtk_label_new(nullptr);
    gtk_label_set_line_wrap(GTK_LABEL(note), TRUE);
    gtk_label_set_max_width_chars(GTK_LABEL(note), 1);  // as wide as its place, not as its text
    gtk_label_set_xalign(GTK_LABEL(note), 0);
    gtk_label_set_yalign(GTK_LABEL(note), 0);
    return note;
}

}  // namespace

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

GdkPixbuf* MakeColorSample(COLORREF color) {
    GdkPixbuf* const sample = gdk_pixbuf_new(GDK_COLORSPACE_RGB, FALSE, 8, 64, 16);
    gdk_pixbuf_fill(sample,
                    guint32{color.Red()} << 24 | guint32{color.Green()} << 16 | guint32{color.Blue()} << 8 | 0xFF);
    return sample;
}

GtkWidget* GtkDialogWindow::Build(Dialog& owner, const DialogPart& part) {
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

GtkWidget* GtkDialogWindow::BuildBox(Dialog& owner, const DialogPart& part) {
    const bool row = part.kind == PartKind::Row;
    GtkWidget* const box = gtk_box_new(row ? GTK_ORIENTATION_HORIZONTAL : GTK_ORIENTATION_VERTICAL, Gap);
    for (const DialogPart& inner : part.parts) {
        const gboolean fills = inner.fills ? TRUE : FALSE;
        gtk_box_pack_start(GTK_BOX(box), Build(owner, inner), fills, fills, 0);
    }
    SetLeastSize(box, part.size);
    return box;
}

GtkWidget* GtkDialogWindow::BuildGrid(Dialog& owner, const DialogPart& part) {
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

GtkWidget* GtkDialogWindow::BuildGroup(Dialog& owner, const DialogPart& part) {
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

GtkWidget* GtkDialogWindow::BuildControl(Dialog& owner, const DialogPart& part) {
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
    SetLeastSize(shown.box, part.size);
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

void GtkDialogWindow::ConnectLabel(GtkWidget* widget, const DialogPart& part) {
    if (part.kind == PartKind::Label) {
        m_label = part.text.find(u'&') != part.text.npos ? widget : m_label;
    } else if (m_label != nullptr) {
        gtk_label_set_mnemonic_widget(GTK_LABEL(m_label), widget);
        m_label = nullptr;
    }
}

GtkWidget* GtkDialogWindow::MakeWidget(Shown* shown, const DialogPart& part) {
    const std::string text = ToMnemonic(part.text);
    const auto onClick = +[](GtkWidget*, gpointer to) {
        Report(to, [](Dialog& dialog, DialogControl& control, Shown&) { dialog.Click(control.GetId()); });
    };
    GtkWidget* widget = nullptr;
    switch (part.kind) {
        case PartKind::Note:
            return MakeNote();
        case PartKind::Warning:
            return gtk_image_new_from_icon_name("dialog-warning", GTK_ICON_SIZE_BUTTON);
        case PartKind::Edit:
        case PartKind::Value:
        case PartKind::KeyField:
            return MakeEntry(shown, part.kind);
        case PartKind::Button:
        case PartKind::ColorButton:
            widget = gtk_button_new_with_mnemonic(text.c_str());
            g_signal_connect(widget, "clicked", G_CALLBACK(onClick), shown);
            return widget;
        case PartKind::Check:
            widget = gtk_check_button_new_with_mnemonic(text.c_str());
            g_signal_connect(widget, "toggled", G_CALLBACK(onClick), shown);
            return widget;
        case PartKind::Radio:
            return MakeRadio(shown, part);
        case PartKind::Combo:
            return MakeCombo(shown);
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

GtkWidget* GtkDialogWindow::MakeEntry(Shown* shown, PartKind kind) {
    GtkWidget* const entry = gtk_entry_new();
    gtk_editable_set_editable(GTK_EDITABLE(entry), kind == PartKind::Edit ? TRUE : FALSE);
    if (kind == PartKind::Value) {
        gtk_widget_set_can_focus(entry, FALSE);
        gtk_entry_set_width_chars(GTK_ENTRY(entry), 5);
    }
    g_signal_connect(entry, "changed", G_CALLBACK(+[](GtkEntry* changed, gpointer to) {
                         Report(to, [changed](Dialog& dialog, DialogControl& control, Shown&) {
                             dialog.Type(control.GetId(), FromUtf8(gtk_entry_get_text(changed)));
                         });
                     }),
                     shown);
    return entry;
}

GtkWidget* GtkDialogWindow::MakeCombo(Shown* shown) {
    GtkWidget* const combo = gtk_combo_box_text_new();
    // While it gets new entries it has none, and would lose the focus.
    gtk_combo_box_set_button_sensitivity(GTK_COMBO_BOX(combo), GTK_SENSITIVITY_ON);
    g_signal_connect(combo, "changed", G_CALLBACK(+[](GtkComboBox* changed, gpointer to) {
                         Report(to, [changed](Dialog& dialog, DialogControl& control, Shown&) {
                             dialog.Choose(control.GetId(), gtk_combo_box_get_active(changed));
                         });
                     }),
                     shown);
    return combo;
}

GtkWidget* GtkDialogWindow::MakeRadio(Shown* shown, const DialogPart& part) {
    const std::string text = ToMnemonic(part.text);
    GtkWidget*& first = m_radios[part.group];
    GtkWidget* const radio =
        first == nullptr ? gtk_radio_button_new_with_mnemonic(nullptr, text.c_str())
                         : gtk_radio_button_new_with_mnemonic_from_widget(GTK_RADIO_BUTTON(first), text.c_str());
    first = radio;
    g_signal_connect(
        radio, "toggled", G_CALLBACK(+[](GtkToggleButton* button, gpointer to) {
            if (gtk_toggle_button_get_active(button) != FALSE) {
                Report(to, [](Dialog& dialog, DialogControl& control, Shown&) { dialog.Click(control.GetId()); });
            }
        }),
        shown);
    return radio;
}

GtkWidget* GtkDialogWindow::MakeSlider(Shown& shown, GtkOrientation orientation) {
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

GtkWidget* GtkDialogWindow::MakeList(Shown& shown, const DialogPart& part) {
    GtkListStore* const rows = gtk_list_store_new(1, G_TYPE_INT);
    GtkWidget* const list = gtk_tree_view_new_with_model(GTK_TREE_MODEL(rows));
    g_object_unref(rows);
    gtk_tree_view_set_grid_lines(GTK_TREE_VIEW(list), GTK_TREE_VIEW_GRID_LINES_BOTH);
    gtk_tree_view_set_enable_search(GTK_TREE_VIEW(list), FALSE);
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
            gtk_tree_view_column_set_cell_data_func(column, cell, DrawCell, &shown, nullptr);
        }
        gtk_tree_view_append_column(GTK_TREE_VIEW(list), column);
    }
    ConnectChoice(list, shown);
    g_signal_connect(list, "button-release-event",
                     G_CALLBACK(+[](GtkWidget* widget, GdkEventButton* event, gpointer to) -> gboolean {
                         Report(to, [&](Dialog& dialog, DialogControl& control, Shown&) {
                             dialog.ClickCell(control.GetId(), FindClickedCell(GTK_TREE_VIEW(widget), *event));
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

/// Each column has a piece of colour and a text, of which one is seen: a cell's background would not show in the
/// selected row.
void GtkDialogWindow::DrawCell(GtkTreeViewColumn* column, GtkCellRenderer* cell, GtkTreeModel* model, GtkTreeIter* at,
                               gpointer shown) {
    DialogControl& control = *static_cast<Shown*>(shown)->control;
    const std::int32_t row = IndexOf(model, at);
    const std::int32_t number = GPOINTER_TO_INT(g_object_get_data(G_OBJECT(column), "number"));
    const DialogCellLook look = control.GetOwner().GetHandler().GetCellLook(control, row, number);
    if (GTK_IS_CELL_RENDERER_PIXBUF(cell)) {
        g_object_set(cell, "visible", look.fill ? TRUE : FALSE, nullptr);
        if (look.fill) {
            GdkPixbuf* const fill = MakeColorSample(*look.fill);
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
}

void GtkDialogWindow::ConnectChoice(GtkWidget* view, Shown& shown) {
    g_signal_connect(gtk_tree_view_get_selection(GTK_TREE_VIEW(view)), "changed",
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
}

GtkWidget* GtkDialogWindow::MakeTree(Shown& shown) {
    GtkTreeStore* const items = gtk_tree_store_new(2, G_TYPE_INT, G_TYPE_STRING);
    GtkWidget* const tree = gtk_tree_view_new_with_model(GTK_TREE_MODEL(items));
    g_object_unref(items);
    gtk_tree_view_set_headers_visible(GTK_TREE_VIEW(tree), FALSE);
    gtk_tree_view_set_enable_search(GTK_TREE_VIEW(tree), FALSE);
    gtk_tree_view_append_column(GTK_TREE_VIEW(tree), gtk_tree_view_column_new_with_attributes(
                                                         "", gtk_cell_renderer_text_new(), "text", 1, nullptr));
    ConnectChoice(tree, shown);
    return tree;
}
