// The status menu: the pieces that the program cuts its panels from, and the heroines in them.
#include "ItemTransferArt.h"
#include "StatusMenuArt.h"

#include "Pictures.h"

namespace {

namespace Common = StatusMenuArt::Common;
namespace Items = StatusMenuArt::Items;
namespace Members = StatusMenuArt::Members;

constexpr Ink Cream = Ink::Hex(0xFFF6DC), Gold = Ink::Hex(0xE8C07A);
constexpr Ink NightTop = Ink::Hex(0x3A4788), NightBottom = Ink::Hex(0x171E46);

struct Area {
    float left, top, right, bottom;

    explicit Area(const RECT& piece)
        : left(static_cast<float>(piece.left)),
          top(static_cast<float>(piece.top)),
          right(static_cast<float>(piece.right)),
          bottom(static_cast<float>(piece.bottom)) {}

    Outline All() const { return Box(left, top, right, bottom); }
    /// For what the program stretches: it mixes the edge with what lies beside it.
    Outline WithRim() const { return Box(left - 1, top - 1, right + 1, bottom + 1); }
    Spot Middle() const { return {(left + right) / 2, (top + bottom) / 2}; }
};

void PaintDigits(Canvas& canvas, const SGsNumberCells& cells, int height, Ink ink) {
    for (std::size_t n = 0; n < cells.digits.size(); ++n) {
        const char16_t digit = static_cast<char16_t>(u'0' + n);
        canvas.WriteRimmed({&digit, 1}, Area(GsRectFromPosSize(cells.digits[n])).Middle(), height, ink, NightBottom);
    }
}

void PaintEdges(Canvas& canvas, float left, float top, float right, float bottom, float width, Ink ink) {
    canvas.Fill(Box(left, top, right, top + width), ink);
    canvas.Fill(Box(left, bottom - width, right, bottom), ink);
    canvas.Fill(Box(left, top, left + width, bottom), ink);
    canvas.Fill(Box(right - width, top, right, bottom), ink);
}

void PaintFrame(Canvas& canvas) {
    const Area frame(Common::Frame);
    PaintEdges(canvas, frame.left + 1, frame.top + 1, frame.right - 1, frame.bottom - 1, 2, Gold);
}

/// Light over the row that has the focus.
void PaintCursor(Canvas& canvas) {
    const Area area(Common::Cursor);
    canvas.Fill(area.All(), Ink::Hex(0xFFE0A0, 0.25f));
    PaintEdges(canvas, area.left, area.top, area.right, area.bottom, 1, Cream);
}

/// From top to bottom, in a strip at the right.
void PaintTitleStrip(Canvas& canvas, const RECT& piece, std::u16string_view title) {
    const Area area(piece);
    canvas.Fill(area.All(), Fade(Ink::Hex(0x8A4A6A), NightBottom, area.top, area.bottom));
    Spot middle{area.Middle().x, area.top + 20};
    for (const char16_t& sign : title) {
        canvas.Write({&sign, 1}, middle, 15, Cream);
        middle.y += 20;
    }
}

/// The ground of a member's values, with a thin line for each.
void PaintGraph(Canvas& canvas) {
    constexpr float First = 41, Distance = 34, Count = 5;
    const Area area(Common::Graph);
    canvas.Fill(area.All(), Fade(Ink::Hex(0x2A3468), NightBottom, area.top, area.bottom));
    for (float n = 0; n < Count; ++n) {
        const float y = area.top + First + n * Distance;
        canvas.Fill(Box(area.left, y, area.right, y + 1), Ink::Hex(0x8090D0, 0.5f));
    }
}

void PaintHeroineBand(Canvas& canvas, const RECT& piece, Ink top) {
    const Area area(piece);
    canvas.Fill(area.WithRim(), Fade(top, NightBottom, area.top, area.bottom));
}

void PaintScrollBar(Canvas& canvas) {
    const struct {
        const RECT& piece;
        Ink ink;
    } pieces[] = {{Common::BarArrow, Gold},
                  {Common::BarArrowLit, Cream},
                  {Common::BarThumb, Ink::Hex(0xC8D0F0)},
                  {Common::BarThumbLit, Cream}};
    for (const auto& [piece, ink] : pieces) {
        const Area area(piece);
        canvas.Fill(RoundBox(area.left + 3, area.top + 1, area.right - 3, area.bottom - 1, 3), ink);
    }
    canvas.Fill(Area(Common::BarLine).WithRim(), Ink::Hex(0xE8C07A, 0.6f));
}

/// A bright line around a piece that stretches.
void PaintRim(Canvas& canvas, const RECT& piece, Ink ground, Ink rim) {
    const Area area(piece);
    canvas.Fill(RoundBox(area.left, area.top, area.right, area.bottom, 4), rim);
    canvas.Fill(RoundBox(area.left + 1.5f, area.top + 1.5f, area.right - 1.5f, area.bottom - 1.5f, 3), ground);
}

void PaintButton(Canvas& canvas, const RECT& piece) {
    PaintRim(canvas, piece, Ink::Hex(0x1D2550, 0.8f), Ink::Hex(0xC8D0F0));
    PaintRim(canvas, StatusMenuArt::Items::LitButton(piece), Ink::Hex(0x96642A), Ink::Hex(0xFFF1C8));
}

void PaintItemIcon(Canvas& canvas, const RECT& piece, std::u16string_view sign, Ink ink) {
    const Area area(piece);
    canvas.Fill(RoundBox(area.left + 1, area.top + 1, area.right - 1, area.bottom - 1, 4), ink);
    canvas.Write(sign, area.Middle(), 13, Ink::Hex(0xFFFFFF));
}

void PaintItemPage(Canvas& canvas) {
    constexpr std::u16string_view Captions[] = {u"全部",   u"消耗品",   u"裝備品",   u"素材",     u"未鑑定",
                                                u"貴重品", u"整理道具", u"全部選取", u"全部取消", u"捨棄"};
    constexpr std::u16string_view Containers[] = {u"背包", u"倉庫"};
    constexpr Ink Rose = Ink::Hex(0xB4586A), Blue = Ink::Hex(0x4A7AB4), Green = Ink::Hex(0x5A8A4A),
                  Grey = Ink::Hex(0x6A6E80), Violet = Ink::Hex(0x8A6AB4);
    PaintButton(canvas, Items::Button);
    for (std::size_t n = 0; n < std::size(Captions); ++n) {
        canvas.Write(Captions[n], Area(Items::Captions[n]).Middle(), 18, Ink::Hex(0xFFFFFF));
    }
    constexpr std::u16string_view Commands[] = {u"關閉", u"使用", u"移動", u"捨棄"};
    for (std::size_t n = 0; n < std::size(Commands); ++n) {
        canvas.Write(Commands[n], Area(Items::Commands[n]).Middle(), 16, Ink::Hex(0xFFFFFF));
    }
    for (std::size_t n = 0; n < std::size(Containers); ++n) {
        canvas.WriteRimmed(Containers[n], Area(Items::Containers[n]).Middle(), 20, Gold, NightBottom);
    }
    canvas.Write(u"◀", Area(Items::TurnBack).Middle(), 15, Ink::Hex(0xFFFFFF));
    canvas.Write(u"▶", Area(Items::TurnForward).Middle(), 15, Ink::Hex(0xFFFFFF));
    for (const bool isLit : {false, true}) {
        const Spot middle = Area(isLit ? Items::DetailsLit : Items::Details).Middle();
        canvas.Fill(Oval(middle, 7.5f, 7.5f), isLit ? Gold : Ink::Hex(0x70A8E8));
        canvas.Write(u"i", middle, 13, Ink::Hex(0xFFFFFF));
    }
    canvas.Write(u"/", Area(Items::Slash).Middle(), 17, Cream);
    canvas.Write(u"×", Area(Items::Times).Middle(), 11, Ink::Hex(0xFFFFFF));
    canvas.WriteRimmed(u"NEW", Area(Items::New).Middle(), 11, Ink::Hex(0xFFE060), Ink::Hex(0x9A2A3A));
    canvas.WriteRimmed(u"E", Area(Items::Worn).Middle(), 11, Cream, Green);
    PaintDigits(canvas, Items::CountDigits, 15, Ink::Hex(0xFFFFFF));

    const struct {
        const RECT& piece;
        std::u16string_view sign;
        Ink ink;
    } icons[] = {{Items::KeyItem, u"鑰", Gold},         {Items::UsedIcon, u"用", Rose},
                 {Items::EquipmentIcon, u"裝", Blue},   {Items::MaterialIcon, u"材", Green},
                 {Items::UnknownUsedIcon, u"？", Grey}, {Items::UnknownEquipmentIcon, u"？", Grey},
                 {Items::SkillIcon, u"技", Violet}};
    for (const auto& [piece, sign, ink] : icons) {
        PaintItemIcon(canvas, piece, sign, ink);
    }
}

/// Who can wear a piece, and in grey who can't.
void PaintMemberBadges(Canvas& canvas, const std::vector<std::u16string_view>& names) {
    constexpr Ink Colors[] = {Ink::Hex(0xB4586A), Ink::Hex(0x4A7AB4), Ink::Hex(0x6A9A5A), Ink::Hex(0x8A6AB4)};
    for (std::size_t n = 0; n < std::size(Colors); ++n) {
        const int height = FitHeight(names[n], Items::MemberBadges[n][0].Width() - 4, 17);
        for (const bool can : {true, false}) {
            const Area area(Items::MemberBadges[n][can ? 0 : 1]);
            canvas.Fill(RoundBox(area.left + 1, area.top + 1, area.right - 1, area.bottom - 1, 5),
                        can ? Colors[n] : Ink::Hex(0x4A4E60, 0.7f));
            canvas.Write(names[n], area.Middle(), height, can ? Ink::Hex(0xFFFFFF) : Ink::Hex(0x9AA0B4));
        }
    }
}

}  // namespace

Picture PaintStatusMenu(const std::vector<std::u16string_view>& names) {
    constexpr std::u16string_view Labels[] = {u"道具",     u"狀態", u"技能",         u"能力", u"裝備",
                                              u"隊伍順序", u"任務", u"系統",         u"儲存", u"讀取",
                                              u"視窗模式", u"設定", u"返回遊戲選單", u"結束"};
    constexpr std::u16string_view Titles[] = {u"選單", u"狀態", u"道具",     u"隊伍順序",
                                              u"技能", u"能力", u"技能整理", u"任務"};
    Canvas canvas(StatusMenuArt::Edge, StatusMenuArt::Edge);
    PaintFrame(canvas);
    const Area ground(Common::Background), panel(Common::SidePanel);
    canvas.Fill(ground.WithRim(), Fade(Ink::Hex(0x2844A4), Ink::Hex(0x121F58), ground.top, ground.bottom));
    canvas.Fill(panel.WithRim(), Ink::Hex(0x1D2550, 0.85f));
    for (std::size_t n = 0; n < std::size(Labels); ++n) {
        canvas.Write(Labels[n], Area(Common::Labels[n]).Middle(), 22, Ink::Hex(0xFFFFFF));
    }
    for (std::size_t n = 0; n < std::size(Titles); ++n) {
        PaintTitleStrip(canvas, Common::Titles[n], Titles[n]);
    }
    canvas.Write(u"時間", Area(Common::PlayTime).Middle(), 16, Gold);
    canvas.Write(u":", Area(Common::Colon).Middle(), 18, Cream);
    const Spot coin = Area(Common::Money).Middle();
    canvas.Fill(Oval(coin, 11, 11), Gold);
    canvas.Fill(Oval(coin, 8, 8), Ink::Hex(0xB4803A));
    PaintScrollBar(canvas);
    PaintGraph(canvas);
    PaintCursor(canvas);
    PaintItemPage(canvas);
    PaintMemberBadges(canvas, names);
    PaintDigits(canvas, Common::SideDigits, 20, Cream);
    PaintDigits(canvas, Common::LargeDigits, 25, Ink::Hex(0xFFFFFF));
    PaintDigits(canvas, Common::SmallDigits, 20, Ink::Hex(0xFFFFFF));
    PaintAbilityPieces(canvas);
    return canvas.Finish();
}

Picture PaintItemTransfer() {
    namespace Art = ItemTransferArt;
    constexpr std::u16string_view Captions[] = {u"移動", u"購買", u"賣出", u"取消"};
    Canvas canvas(Art::Edge, Art::Edge);
    const Area ground(Art::Ground);
    canvas.Fill(ground.WithRim(), Fade(NightTop, NightBottom, ground.top, ground.bottom));
    const Area frame(Art::Frame);
    PaintEdges(canvas, frame.left + 1, frame.top + 1, frame.right - 1, frame.bottom - 1, 2, Gold);
    PaintButton(canvas, Art::Button);
    for (std::size_t n = 0; n < std::size(Captions); ++n) {
        canvas.Write(Captions[n], Area(Art::Captions[n]).Middle(), 16, Ink::Hex(0xFFFFFF));
    }
    const Spot up = Area(Art::Up).Middle(), down = Area(Art::Down).Middle();
    canvas.Fill({{up.x, up.y - 6}, {up.x + 9, up.y + 5}, {up.x - 9, up.y + 5}}, Cream);
    canvas.Fill({{down.x, down.y + 6}, {down.x - 9, down.y - 5}, {down.x + 9, down.y - 5}}, Cream);
    const Spot coin = Area(Art::Money).Middle();
    canvas.Fill(Oval(coin, 9, 9), Gold);
    canvas.Fill(Oval(coin, 6, 6), Ink::Hex(0xB4803A));
    PaintDigits(canvas, Art::Digits, 25, Ink::Hex(0xFFFFFF));
    return canvas.Finish();
}

Picture PaintStatusMembers() {
    Canvas canvas(StatusMenuArt::Edge, StatusMenuArt::Edge);
    constexpr Ink Colors[] = {Ink::Hex(0xB4586A), Ink::Hex(0x4A7AB4), Ink::Hex(0x6A9A5A), Ink::Hex(0x8A6AB4)};
    constexpr Ink Grey = Ink::Hex(0x3A3E58);
    for (std::size_t n = 0; n + 1 < std::size(Colors); ++n) {
        PaintHeroineBand(canvas, Members::Bands[n], Colors[n]);
    }
    // The last one ends in grey, for places where nobody stands.
    const Area last(Members::Bands.back()), grey(Members::GreyBand);
    canvas.Fill(last.WithRim(), Fade(Colors[3], Grey, last.top, grey.top));
    canvas.Fill(grey.WithRim(), Grey);
    for (const Members::SDecoration& decoration : Members::Decorations) {
        const Area area(decoration.piece);
        const float radius = (area.right - area.left) / 2 - 4;
        canvas.Fill(Oval(area.Middle(), radius, radius * 0.6f), Ink::Hex(0xFFF6DC, 0.5f));
    }
    for (const RECT& badge : {Members::FirstBadge, Members::OtherBadge}) {
        const Area area(badge);
        canvas.Fill(Box(area.left, area.bottom - 3, area.right, area.bottom - 1), Ink::Hex(0xE8C07A, 0.6f));
    }
    canvas.Fill(Area(Members::NameBand).WithRim(), Ink::Hex(0x171E46, 0.75f));
    canvas.WriteRimmed(u"Lv", Area(Members::Level).Middle(), 22, Gold, NightBottom);
    canvas.WriteRimmed(u"HP", Area(Members::Hp).Middle(), 22, Gold, NightBottom);
    canvas.WriteRimmed(u"/", Area(Members::Slash).Middle(), 22, Cream, NightBottom);
    canvas.Write(u"NEXT", Area(Members::NextLevel).Middle(), 18, Gold);
    return canvas.Finish();
}

Picture PaintMemberName(std::u16string_view name) {
    constexpr int Letter = 30, Height = 40;
    const int width = Letter * static_cast<int>(name.size()) + 10;
    Canvas canvas(width, Height);
    canvas.WriteRimmed(name, {static_cast<float>(width) / 2, Height / 2.0f}, Letter, Cream, NightBottom, 2);
    return canvas.Finish();
}

/// From the head down to the waist. Small panels show only what lies between 50 and 190: the face.
Picture PaintMember(const Picture& figure) {
    constexpr RECT Whole{0, 0, Members::Picture.cx, Members::Picture.cy};
    constexpr RECT Bust{30, 50, 370, 390};
    Canvas canvas(Whole.right, Whole.bottom);
    canvas.Paste(figure, Bust, Whole);
    return canvas.Finish();
}
