// Widgets follow what the program does with their controls.
#include <algorithm>
#include <cstring>
#include <utility>

#include "dialogs/GtkDialogWindow.h"

namespace {

void ShowColor(GtkButton* button, COLORREF color) {
    GdkPixbuf* const fill = MakeColorSample(color);
    gtk_button_set_label(button, nullptr);
    gtk_button_set_image(button, gtk_image_new_from_pixbuf(fill));
    gtk_button_set_always_show_image(button, TRUE);
    g_object_unref(fill);
}

/// -1 selects none.
void SelectRow(GtkTreeView* view, std::vector<GtkTreeIter>& rows, std::int32_t selected) {
    const auto row = static_cast<std::size_t>(selected);
    if (selected < 0 || row >= rows.size()) {
        gtk_tree_selection_unselect_all(gtk_tree_view_get_selection(view));
        return;
    }
    GtkTreePath* const path = gtk_tree_model_get_path(gtk_tree_view_get_model(view), &rows[row]);
    gtk_tree_view_set_cursor(view, path, nullptr, FALSE);
    gtk_tree_path_free(path);
}

void ShowPicture(GtkImage* widget, const DialogPicture& picture) {
    if (picture.size.cx == 0) {
        return;
    }
    cairo_surface_t* const image = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, picture.size.cx, picture.size.cy);
    for (std::int32_t y = 0; y < picture.size.cy; ++y) {
        std::memcpy(cairo_image_surface_get_data(image) + y * cairo_image_surface_get_stride(image),
                    &picture.pixels[static_cast<std::size_t>(y * picture.size.cx)],
                    static_cast<std::size_t>(picture.size.cx) * 4);
    }
    cairo_surface_mark_dirty(image);
    gtk_image_set_from_surface(widget, image);
    cairo_surface_destroy(image);
}

}  // namespace

void GtkDialogWindow::Refresh(DialogControl& control, DialogChange change) {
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
void GtkDialogWindow::RefreshAll(const Dialog& owner) {
    const bool before = std::exchange(m_refreshing, true);
    for (auto& [control, shown] : m_shown) {
        if (&control->GetOwner() == &owner) {
            RefreshLook(shown);
            RefreshValue(shown);
        }
    }
    m_refreshing = before;
}

void GtkDialogWindow::RefreshLook(Shown& shown) {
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

void GtkDialogWindow::RefreshValue(Shown& shown) {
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
        case PartKind::ColorButton:
            ShowColor(GTK_BUTTON(widget), control.GetColor());
            break;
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
        case PartKind::Tree:
            SelectRow(GTK_TREE_VIEW(widget), shown.items, control.GetSelected());
            break;
        case PartKind::Picture:
            ShowPicture(GTK_IMAGE(widget), control.GetPicture());
            break;
        default:
            break;
    }
    m_refreshing = before;
}

void GtkDialogWindow::RefreshEntries(Shown& shown) {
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

void GtkDialogWindow::RemovePage(const Shown& area) {
    const Dialog* const page = area.control->GetPage();
    gtk_container_foreach(
        GTK_CONTAINER(area.widget), [](GtkWidget* widget, gpointer) { gtk_widget_destroy(widget); }, nullptr);
    std::erase_if(m_shown, [page](const auto& entry) { return &entry.first->GetOwner() == page; });
}

void GtkDialogWindow::AddPage(const Shown& area) {
    Dialog& page = *area.control->GetPage();
    m_radios.clear();
    m_label = nullptr;
    GtkWidget* const content = Build(page, page.GetTemplate().content);
    gtk_box_pack_start(GTK_BOX(area.widget), content, TRUE, TRUE, 0);
    gtk_widget_show_all(content);
    RefreshAll(page);
}
