#include "dialogs/GtkDialogFace.h"

#include <cmath>

#include "dialogs/GtkDialogWindow.h"

std::unique_ptr<DialogFace> MakeGtkDialogFace(Dialog& dialog, DialogMode mode, std::optional<POINT> popup) {
    return std::make_unique<GtkDialogWindow>(dialog, mode, popup);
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
    GtkWidget* const chooser = gtk_color_chooser_dialog_new("色", nullptr);
    gtk_window_set_modal(GTK_WINDOW(chooser), TRUE);
    gtk_color_chooser_set_use_alpha(GTK_COLOR_CHOOSER(chooser), FALSE);
    GdkRGBA color = ToGdk(start);
    gtk_color_chooser_set_rgba(GTK_COLOR_CHOOSER(chooser), &color);
    g_signal_connect(chooser, "response", G_CALLBACK(+[](GtkColorChooser* answered, gint, gpointer to) {
                         gtk_color_chooser_get_rgba(answered, static_cast<GdkRGBA*>(to));
                     }),
                     &color);
    const int response = RunGtkDialog(GTK_DIALOG(chooser));
    const auto byte = [](double share) { return static_cast<std::uint8_t>(std::lround(share * 255)); };
    return response == GTK_RESPONSE_OK
               ? std::optional(COLORREF::Rgb(byte(color.red), byte(color.green), byte(color.blue)))
               : std::nullopt;
}
