#include <string>

#include "Pictures.h"
#include "savedatawindow/SaveDataWindowArt.h"

namespace {

constexpr Ink Cream = Ink::Hex(0xFFF6DC);
constexpr Ink Gold = Ink::Hex(0xE8C88C);
constexpr Ink Pale = Ink::Hex(0xC4BED6);
constexpr Ink Night = Ink::Hex(0x141A3C);

Outline Area(const RECT& cell, float inset = 0, float radius = 0) {
    const auto left = static_cast<float>(cell.left) + inset, top = static_cast<float>(cell.top) + inset;
    const auto right = static_cast<float>(cell.right) - inset, bottom = static_cast<float>(cell.bottom) - inset;
    return radius > 0 ? RoundBox(left, top, right, bottom, radius) : Box(left, top, right, bottom);
}

void Write(Canvas& canvas, std::u16string_view text, const RECT& cell, int height, Ink ink) {
    canvas.Write(text, {static_cast<float>(cell.left + cell.right) / 2, static_cast<float>(cell.top + cell.bottom) / 2},
                 height, ink);
}

void PaintTitles(Canvas& canvas) {
    constexpr std::u16string_view Titles[] = {u"儲存進度", u"讀取進度", u"刪除進度"};
    constexpr unsigned Colors[] = {0x8A4E74, 0x2F6E86, 0x8C3A3A};
    for (std::int32_t mode = 0; mode < 3; ++mode) {
        const RECT cell = SaveArt::Title(mode);
        canvas.Fill(Area(cell), Ink::Hex(Colors[mode]));
        Write(canvas, Titles[mode], {cell.left, cell.top, cell.left + 110, cell.bottom}, 16, Cream);
        Write(canvas, Titles[mode], SaveArt::Mode(mode), 13, Cream);
    }
}

void PaintSlotParts(Canvas& canvas) {
    canvas.Fill(Area(SaveArt::NoPicture), Ink::Hex(0x0C1028));
    Write(canvas, u"KESTROVA", SaveArt::NoPicture, 16, Ink::Hex(0x4A5288));
    canvas.Fill(Area(SaveArt::Rule), Ink::Hex(0xE8C88C, 0.6f));
    canvas.Fill(Area(SaveArt::NewestBadge, 0, 4), Ink::Hex(0xD8434E));
    Write(canvas, u"NEW", SaveArt::NewestBadge, 14, Cream);
    for (std::int32_t lamp = 0; lamp < SaveArt::LampCount; lamp += SaveArt::LampCount / 2) {
        for (const bool isLit : {false, true}) {
            const RECT cell = SaveArt::Lamp(lamp, isLit);
            const unsigned color = lamp == 0 ? 0xFFC04A : 0x62D8FF;
            canvas.Fill(Area(cell, 3, 5), Cream);
            canvas.Fill(Area(cell, 4, 4), isLit ? Ink::Hex(color) : Night);
        }
    }
}

void PaintTabs(Canvas& canvas) {
    for (std::int32_t page = 0; page < SaveArt::PageCount; ++page) {
        std::u16string text = u"自動儲存";
        if (page < SaveArt::ManualPageCount) {
            const std::string number = std::to_string(page + 1);
            text.assign(number.begin(), number.end());
        } else if (page > SaveArt::ManualPageCount) {
            text = u"快速儲存";
        }
        const RECT shown = SaveArt::Tab(page, true);
        canvas.Fill(Area(shown, 1, 4), Gold);
        Write(canvas, text, shown, 14, Night);
        Write(canvas, text, SaveArt::Tab(page, false), 14, Cream);
    }
}

void PaintCommands(Canvas& canvas) {
    constexpr std::u16string_view Commands[] = {u"結束遊戲", u"返回遊戲選單", u"關閉"};
    for (std::int32_t command = 0; command < SaveArt::CommandCount; ++command) {
        Write(canvas, Commands[command], SaveArt::CommandCell(command), 13, Cream);
    }
    for (const bool isNext : {false, true}) {
        const RECT cell = SaveArt::Arrow(isNext);
        const float tip = static_cast<float>(isNext ? cell.right - 4 : cell.left + 4);
        const float back = static_cast<float>(isNext ? cell.left + 4 : cell.right - 4);
        const float middle = static_cast<float>(cell.top + cell.bottom) / 2;
        canvas.Fill({{tip, middle}, {back, middle - 10}, {back, middle + 10}}, Cream);
    }
}

void PaintFrames(Canvas& canvas) {
    struct Look {
        Ink ground, rim;
    };
    constexpr Ink None = Ink::Hex(0, 0);
    constexpr Look Looks[SaveArt::FrameCount] = {
        {Ink::Hex(0x10142E), None},        {None, Ink::Hex(0xE8C88C, 0.7f)},
        {Ink::Hex(0x26306A, 0.85f), Pale}, {Ink::Hex(0x24543F, 0.85f), Pale},
        {Ink::Hex(0x5A3A66, 0.85f), Pale}, {Ink::Hex(0xFFC87A, 0.28f), Ink::Hex(0xFFD68A)},
        {Ink::Hex(0x3A4480, 0.9f), None},  {Ink::Hex(0xF0A862, 0.55f), Ink::Hex(0xFFF1C8)},
    };
    for (std::int32_t frame = 0; frame < SaveArt::FrameCount; ++frame) {
        const RECT cell = SaveArt::FrameCell(frame);
        const Look& look = Looks[frame];
        canvas.Fill(Area(cell), look.ground);
        for (const RECT& side : {RECT{cell.left, cell.top, cell.right, cell.top + 1},
                                 RECT{cell.left, cell.bottom - 1, cell.right, cell.bottom},
                                 RECT{cell.left, cell.top + 1, cell.left + 1, cell.bottom - 1},
                                 RECT{cell.right - 1, cell.top + 1, cell.right, cell.bottom - 1}}) {
            canvas.Fill(Area(side), look.rim);
        }
    }
}

}  // namespace

Picture PaintSaveDataWindow() {
    Canvas canvas(SaveArt::Edge, SaveArt::Edge);
    PaintTitles(canvas);
    PaintSlotParts(canvas);
    PaintTabs(canvas);
    PaintCommands(canvas);
    PaintFrames(canvas);
    return canvas.Finish();
}
