#include "Pictures.h"

namespace {

constexpr float Width = 240;
constexpr float Height = 56;

void PaintButton(Canvas& canvas, Spot corner, bool focused) {
    const Outline rim = RoundBox(corner.x + 3, corner.y + 3, corner.x + Width - 3, corner.y + Height - 3, 24);
    const Outline inside = RoundBox(corner.x + 6, corner.y + 6, corner.x + Width - 6, corner.y + Height - 6, 21);
    canvas.Fill(rim, Ink::Hex(focused ? 0xFFF1C8 : 0xC9A878));
    canvas.Fill(inside, focused ? Fade(Ink::Hex(0xF0A862), Ink::Hex(0xB4586A), corner.y, corner.y + Height)
                                : Fade(Ink::Hex(0x3A4480), Ink::Hex(0x1B2550), corner.y, corner.y + Height));
}

}  // namespace

Picture PaintTitleMenu() {
    constexpr std::u16string_view Captions[] = {u"尾聲",     u"繼續遊戲", u"開始遊戲",
                                                u"讀取進度", u"環境設定", u"結束遊戲"};
    Canvas canvas(static_cast<int>(2 * Width), static_cast<int>(Height) * static_cast<int>(std::size(Captions)));
    float top = 0;
    for (const std::u16string_view caption : Captions) {
        for (const bool focused : {false, true}) {
            const float left = focused ? Width : 0;
            PaintButton(canvas, {left, top}, focused);
            canvas.Write(caption, {left + Width / 2, top + Height / 2}, 28, Ink::Hex(0xFFF6DC));
        }
        top += Height;
    }
    return canvas.Finish();
}
