// The pieces of choices and system buttons, each where the program's tables look for it.
#include "Pictures.h"
#include "windowcontrol/SystemTrayArt.h"

namespace {

constexpr Ink Gold = Ink::Hex(0xE8C07A);
constexpr Ink PaleGold = Ink::Hex(0xFFF1C8);
constexpr Ink NightTop = Ink::Hex(0x33407E);
constexpr Ink NightBottom = Ink::Hex(0x161D42);
constexpr Ink WarmTop = Ink::Hex(0xF0A862);
constexpr Ink WarmBottom = Ink::Hex(0xB4586A);

Outline BoxAt(POINT place, SIZE size, float inside = 0) {
    const auto x = static_cast<float>(place.x), y = static_cast<float>(place.y);
    return Box(x + inside, y + inside, x + static_cast<float>(size.cx) - inside,
               y + static_cast<float>(size.cy) - inside);
}

/// A choice's face: an edge, a middle that stretches, and a tail that runs out.
void PaintFace(Canvas& canvas, float left, bool lit) {
    constexpr float Top = 1, Height = 44;
    const Shade fill =
        lit ? Fade(WarmTop, WarmBottom, Top, Top + Height) : Fade(NightTop, NightBottom, Top, Top + Height);
    canvas.Fill(Box(left, Top, left + 39, Top + Height), fill);
    const Ink rim = lit ? PaleGold : Gold;
    canvas.Fill(Box(left, Top, left + 39, Top + 1.5f), rim);
    canvas.Fill(Box(left, Top + Height - 1.5f, left + 39, Top + Height), rim);
    canvas.Fill(Box(left, Top, left + 1.5f, Top + Height), rim);
    canvas.Fill(Box(left + 37.5f, Top, left + 39, Top + Height), rim);
}

/// What lies behind a choice and reaches beyond it: 6 pixels to the left and above, 21 to the right, 15 below.
void PaintGlow(Canvas& canvas, float left, bool lit) {
    constexpr float Top = 46, Width = 57, Height = 65;
    const Ink ink = lit ? Ink::Hex(0xFFD98A) : Ink::Hex(0x05081C);
    for (int step = 0; step < 6; ++step) {
        const auto grow = static_cast<float>(step);
        const Outline ring = Box(left + grow, Top + grow, left + Width - 15 - grow, Top + Height - 9 - grow);
        Outline line = ring;
        line.push_back(ring.front());
        const Outline inner = Box(left + grow + 1, Top + grow + 1, left + Width - 16 - grow, Top + Height - 10 - grow);
        line.push_back(inner.front());
        line.insert(line.end(), inner.rbegin(), inner.rend());
        Ink faint = ink;
        faint.a = 0.09f * (grow + 1);
        canvas.Fill(line, faint);
    }
}

// The looks of a system button, in the order of the rows.
struct ButtonInk {
    Ink top, bottom, text;
};
constexpr ButtonInk Looks[SystemTrayArt::LookCount] = {{Ink::Hex(0x4A5794), Ink::Hex(0x273063), Ink::Hex(0xFFF6DC)},
                                                       {Ink::Hex(0x7F8CCB), Ink::Hex(0x414E92), Ink::Hex(0xFFFFFF)},
                                                       {WarmTop, WarmBottom, Ink::Hex(0xFFFFFF)},
                                                       {Ink::Hex(0x2B3052), Ink::Hex(0x20243F), Ink::Hex(0x7D819C)}};

void PaintPin(Canvas& canvas, Spot middle, Ink ink) {
    canvas.Fill(Oval({middle.x, middle.y - 2}, 3.2f, 3.2f), ink);
    canvas.Fill({{middle.x - 1, middle.y}, {middle.x + 1, middle.y}, {middle.x, middle.y + 6}}, ink);
}
void PaintCross(Canvas& canvas, Spot middle, Ink ink) {
    canvas.Fill(Stroke({{middle.x - 4, middle.y - 4}, {middle.x + 4, middle.y + 4}}, 2, 2), ink);
    canvas.Fill(Stroke({{middle.x + 4, middle.y - 4}, {middle.x - 4, middle.y + 4}}, 2, 2), ink);
}

void PaintTrayButtons(Canvas& canvas) {
    constexpr std::u16string_view Captions[] = {u"自動", u"略過",   u"記錄",   u"存檔",
                                                u"讀檔", u"快速存", u"快速讀", u"設定"};
    for (std::size_t id = 0; id < SystemTrayArt::Buttons.size(); ++id) {
        const SystemTrayArt::Button& button = SystemTrayArt::Buttons[id];
        POINT place{button.artX, SystemTrayArt::FirstLookY};
        for (const ButtonInk& look : Looks) {
            const auto x = static_cast<float>(place.x), y = static_cast<float>(place.y);
            const auto width = static_cast<float>(button.size.cx), height = static_cast<float>(button.size.cy);
            canvas.Fill(RoundBox(x + 0.5f, y + 0.5f, x + width - 0.5f, y + height - 0.5f, 4),
                        Fade(look.top, look.bottom, y, y + height));
            const Spot middle{x + width / 2, y + height / 2};
            if (id < std::size(Captions)) {
                canvas.Write(Captions[id], middle, 12, look.text);
            } else {
                (id == 8 ? PaintCross : PaintPin)(canvas, middle, look.text);
            }
            place.y += SystemTrayArt::LookDistance;
        }
    }
}

/// The wide one begins five pixels before its button.
void PaintFocus(Canvas& canvas, const SystemTrayArt::Strip& strip, std::int32_t before) {
    const std::int32_t width = 2 * strip.border + strip.middle - before;
    canvas.Fill(BoxAt({strip.place.x + before, strip.place.y}, {width, strip.height}, 1), Ink::Hex(0x6A5A30, 0.6f));
}

}  // namespace

Picture PaintChoices() {
    Canvas canvas(128, 128);
    PaintFace(canvas, 1, true);
    PaintFace(canvas, 42, false);
    PaintGlow(canvas, 1, true);
    PaintGlow(canvas, 60, false);
    return canvas.Finish();
}

Picture PaintSystemTray() {
    using namespace SystemTrayArt;
    Canvas canvas(512, 512);
    const auto size = [](const Strip& strip) { return SIZE{2 * strip.border + strip.middle, strip.height}; };
    constexpr std::int32_t Row = 19;  // where the row of buttons begins: a page's last line stands above it
    canvas.Fill(BoxAt({Ground.place.x, Ground.place.y + Row}, {size(Ground).cx, Ground.height - Row}),
                Fade(Ink::Hex(0x1D2550, 0), Ink::Hex(0x0C1030, 0.95f), Row, 42));
    canvas.Fill(BoxAt({Trim.place.x, Trim.place.y + Trim.height - 1}, {size(Trim).cx, 1}), Gold);
    PaintFocus(canvas, WideFocus, 5);
    PaintFocus(canvas, SmallFocus, 0);
    PaintTrayButtons(canvas);

    const RECT& notice = AutoSaveNotice;
    canvas.Fill(BoxAt({notice.left, notice.top}, {notice.Width(), notice.Height()}), Ink::Hex(0x10142E, 0.8f));
    canvas.Write(
        u"已自動存檔",
        {static_cast<float>(notice.left + notice.right) / 2, static_cast<float>(notice.top + notice.bottom) / 2}, 13,
        PaleGold);
    return canvas.Finish();
}
