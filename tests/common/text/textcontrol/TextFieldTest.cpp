#include "textcontrol/TextField.h"

#include "TestText.h"
#include "text/Text.h"
#include "textcontrol/TextFieldCharEffect.h"

namespace {

constexpr std::int32_t LinkColor = 1;
constexpr COLORREF Blue = COLORREF::Rgb(90, 160, 255);

/// How much is painted in a rectangle of a black screen.
std::uint32_t Ink(const Pixels& pixels, const RECT& rect) {
    std::uint32_t sum = 0;
    for (std::int32_t y = rect.top; y < rect.bottom; ++y) {
        for (std::int32_t x = rect.left; x < rect.right; ++x) {
            sum += pixels.At(x, y).Green();
        }
    }
    return sum;
}

}  // namespace

using TextFieldTest = TextFixture;

TEST_F(TextFieldTest, DrawsAPage) {
    CTextField page, column;
    Start(page, 400, 400);
    page.SetPosition(40, 60);
    page.SetLineSpace(16);
    page.SetColorResolver([](std::int32_t) { return Blue; });
    ASSERT_EQ(page.SetText({.text = u"「旅人啊，歡迎來到月光之城。這裡的夜晚很長，請慢慢地走。」\n"}), S_OK);
    ASSERT_EQ(page.AddText({.text = u"請參閱舊地圖，再往北門去。\n"}), S_OK);
    ASSERT_EQ(page.AddText({.text = u"大字 Big 123", .size = 40}), S_OK);
    page.SetIndent(0, 1);
    ASSERT_EQ(page.AddRuby({.line = 0, .column = 9, .count = 2, .text = u"つきひかり"}), S_OK);
    page.SetDefaultColor(1, 3, LinkColor);
    page.SetDefaultColor(1, 6, CTextField::NoColorId);

    Start(column, 100, 300);
    column.SetPosition(740, 60);
    column.SetFlags(TextFieldFlag::Vertical);
    column.SetLineSpace(10);
    STextCharStyle vertical;
    vertical.flags |= TextStyleFlag::Vertical | TextStyleFlag::Outline;
    vertical.outlineX = vertical.outlineY = 2;
    vertical.outlineColor = COLORREF::Rgb(160, 0, 0);
    ASSERT_EQ(column.SetText({.text = u"「春眠不覺曉，處處聞啼鳥。」ABC—夜來風雨聲…", .style = vertical}), S_OK);
    ASSERT_EQ(column.AddRuby({.line = 0, .column = 1, .count = 2, .text = u"しゅん", .style = vertical}), S_OK);

    BeginOn(COLORREF::Rgb(0, 0, 60));
    ASSERT_EQ(page.Draw(), S_OK);
    ASSERT_EQ(column.Draw(), S_OK);
    const Pixels pixels = EndAndRead();

    const D3DCOLOR linkColor = D3DCOLOR::From(Blue, 255);
    const D3DCOLOR white = D3DCOLOR::From(White, 255);
    EXPECT_TRUE(pixels.Has(white, {64, 60, 88, 84})) << "the first line";
    EXPECT_FALSE(pixels.Has(white, {40, 100, 64, 124})) << "the indent below it";
    EXPECT_TRUE(pixels.Has(white, {256, 48, 304, 60})) << "ruby";
    EXPECT_TRUE(pixels.Has(linkColor, {112, 140, 184, 164})) << "the link";
    EXPECT_FALSE(pixels.Has(linkColor, {184, 140, 400, 164})) << "behind the link";
    EXPECT_TRUE(pixels.Has(white, {40, 180, 80, 220})) << "large characters";
    EXPECT_TRUE(pixels.Has(white, {715, 84, 739, 108})) << "the first column";
}

TEST_F(TextFieldTest, BreaksAndPlacesLines) {
    struct Case {
        std::u16string_view name, text;
        std::int32_t charSpace, lineSpace;
        std::uint32_t flags;
        std::uint32_t placement;
        std::uint16_t indent;
        std::vector<std::int32_t> lines;  ///< How many characters each has.
        RECT last;                        ///< The last character's cell.
    };
    constexpr std::uint32_t usual = TextPlacement::Default;
    constexpr std::uint32_t bottom = TextPlacement::Bottom;
    const Case cases[] = {
        {u"width", u"一二三四", 0, 0, 0, usual, 0, {3, 1}, {0, 30, 30, 60}},
        {u"character spacing", u"一二三四", 5, 0, 0, usual, 0, {2, 2}, {35, 30, 65, 60}},
        {u"line spacing", u"一二三四", 0, 7, 0, usual, 0, {3, 1}, {0, 37, 30, 67}},
        {u"indent", u"一二三四", 0, 0, 0, usual, 1, {3, 1}, {30, 30, 60, 60}},
        {u"newlines", u"一\n\n二", 0, 0, 0, usual, 0, {1, 0, 1}, {0, 60, 30, 90}},
        {u"newline at the end", u"一二\n", 0, 0, 0, usual, 0, {2}, {30, 0, 60, 30}},
        {u"block in the middle", u"一\n二", 0, 10, 1, usual, 0, {1, 1}, {0, 60, 30, 90}},
        {u"block at the end", u"一", 0, 0, 2, usual, 0, {1}, {0, 70, 30, 100}},
        {u"single line spread", u"一", 0, 0, 3, usual, 0, {1}, {0, 35, 30, 65}},
        {u"centre", u"一二", 0, 0, 0, bottom | TextPlacement::Centre, 0, {2}, {50, 0, 80, 30}},
        {u"end", u"一二", 0, 0, 0, bottom | TextPlacement::End, 0, {2}, {70, 0, 100, 30}},
        {u"spread", u"一二", 0, 0, 0, bottom | TextPlacement::Spread, 0, {2}, {70, 0, 100, 30}},
        {u"columns", u"一二三四", 0, 0, TextFieldFlag::Vertical, usual, 0, {3, 1}, {-61, 0, -31, 30}},
        {u"nothing", u"", 0, 0, 0, usual, 0, {}, {}},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(ToUtf8(test.name));
        CTextField field;
        Start(field, 100, 100);
        field.SetFlags(test.flags);
        field.SetCharSpace(test.charSpace);
        field.SetLineSpace(test.lineSpace);
        STextFieldString string{.text = test.text, .size = 30, .placement = test.placement};
        string.style.flags = test.flags == TextFieldFlag::Vertical ? TextStyleFlag::Vertical : 0;
        ASSERT_EQ(field.SetText(string), S_OK);
        field.SetIndent(0, test.indent);
        RECT last;
        ASSERT_EQ(field.GetLastCharRect(last), S_OK);
        std::vector<std::int32_t> lines;
        for (std::int32_t line = 0; line < field.GetLineCount(); ++line) {
            lines.push_back(field.GetLineEnd(static_cast<std::uint32_t>(line)));
        }
        EXPECT_EQ(lines, test.lines);
        EXPECT_EQ(last, test.last);
    }
}

TEST_F(TextFieldTest, RubyFollowsItsBaseToTheNextLine) {
    CTextField field;
    Start(field, 100, 200);
    field.SetPosition(0, 50);
    field.SetLineSpace(20);
    ASSERT_EQ(field.SetText({.text = u"　　　　　　", .size = 30}), S_OK);  // only the ruby is painted
    ASSERT_EQ(field.AddRuby({.line = 0, .column = 2, .count = 2, .text = u"上下"}), S_OK);
    ASSERT_EQ(field.AddRuby({.line = 0, .column = 9, .count = 1, .text = u"無"}), S_OK);
    ASSERT_EQ(field.AddRuby({.line = 0, .column = 0, .count = 1, .text = u""}), S_OK);
    BeginOn(Black);
    ASSERT_EQ(field.DrawLine(0, 3), S_OK);
    const Pixels first = EndAndRead();
    EXPECT_GT(Ink(first, {60, 38, 90, 51}), 1000u);
    EXPECT_EQ(Ink(first, {0, 51, 800, 600}), 0u);

    BeginOn(Black);
    ASSERT_EQ(field.Draw(), S_OK);
    const Pixels both = EndAndRead();
    EXPECT_GT(Ink(both, {0, 88, 30, 101}), 1000u);
    EXPECT_EQ(Ink(both, {0, 0, 60, 50}), 0u) << "a ruby without a base is not drawn";
}

TEST_F(TextFieldTest, ChangesTheStyleOfSomeCharacters) {
    CTextField field;
    Start(field, 300, 100);
    ASSERT_EQ(field.SetText({.text = u"一二\n三四", .size = 30}), S_OK);
    STextStyleChange change{.line = 0, .column = 1, .count = 2, .size = 60, .mask = TextChange::Size};
    ASSERT_EQ(field.ChangeStyle(change), S_OK);
    RECT rect;
    ASSERT_EQ(field.GetLayoutRect(rect, false), S_OK);
    EXPECT_EQ(rect, (RECT{0, 0, 90, 120}));
    change.line = 5;
    EXPECT_EQ(field.ChangeStyle(change), S_OK);
}

TEST_F(TextFieldTest, ALineGetsSmallerLettersBeforeItLosesItsEnd) {
    constexpr std::int32_t Width = 160;
    const struct {
        std::u16string_view text;
        std::int32_t shown;  // characters
    } cases[] = {{u"", 0},
                 {u"燈塔", 2},
                 {u"\n燈塔", 1},
                 {u"一二三四五六七八", 8},
                 {u"一二三四五六七八九十", 10},
                 {u"一二三四五六七八九十甲乙丙丁戊己庚辛", 11}};
    for (const auto& [text, shown] : cases) {
        SCOPED_TRACE(text.size());
        CTextField field;
        Start(field, Width, 30);
        ASSERT_EQ(field.SetText({.text = text, .size = 20}), S_OK);
        ASSERT_EQ(field.KeepToOneLine(), S_OK);
        RECT rect;
        ASSERT_EQ(field.GetLayoutRect(rect, false), S_OK);
        EXPECT_LE(rect.right, Width);
        EXPECT_LE(rect.bottom, 20);
        EXPECT_EQ(field.GetLineCount(), shown == 0 ? 0 : 1);
        EXPECT_EQ(shown == 0 ? 0 : field.GetLineEnd(0), shown);
    }
}

TEST_F(TextFieldTest, ATextStaysWithinItsBoxInTheSameWay) {
    constexpr std::int32_t Width = 100, Height = 52;
    const struct {
        std::size_t length;  // behind a first line of its own
        std::int32_t bottom;
        bool isWhole;
    } cases[] = {{5, 45, true}, {6, 37, true}, {14, 52, true}, {40, 52, false}};
    for (const auto& [length, bottom, isWhole] : cases) {
        SCOPED_TRACE(length);
        CTextField field;
        Start(field, Width, Height);
        field.SetLineSpace(5);
        const std::u16string text = u"燈\n" + std::u16string(length, u'塔');
        ASSERT_EQ(field.SetText({.text = text, .size = 20}), S_OK);
        ASSERT_EQ(field.KeepToBox(), S_OK);
        RECT rect;
        ASSERT_EQ(field.GetLayoutRect(rect, false), S_OK);
        EXPECT_LE(rect.right, Width);
        EXPECT_EQ(rect.bottom, bottom);
        EXPECT_EQ(field.GetCharCount() == text.size(), isWhole);
    }
}

TEST_F(TextFieldTest, TextThatDoesNotFitTheTexturesIsNotDrawn) {
    ASSERT_EQ(m_glyphs.Init(TheGraphics, {{32, 64}}), S_OK);
    CTextField field;
    Start(field, 300, 100);
    ASSERT_EQ(field.SetText({.text = u"國國", .size = 30}), S_OK);
    EXPECT_EQ(field.Update(), S_OK);
    ASSERT_EQ(field.AddText({.text = u"國國國國國國", .size = 30}), S_OK);
    EXPECT_EQ(field.Draw(), E_NO_MORE_ITEMS);
    ASSERT_EQ(field.SetText({.text = u"國", .size = 30}), S_OK);
    EXPECT_EQ(field.Update(), S_OK);
}

TEST_F(TextFieldTest, PumpShrinksFromTheFirstTimeItIsSeen) {
    const CTextFieldCharaEffect_Pump effect(1.3f, 1.3f, 300);
    const auto unit = effect.CreateUnit();
    const auto scale = [&unit] {
        STextCharTransform transform;
        unit->Apply(transform);
        return transform.scaleX;
    };
    unit->Advance(200);
    EXPECT_FLOAT_EQ(scale(), 1.3f);
    unit->Advance(150);
    EXPECT_FLOAT_EQ(scale(), 1.15f);
    unit->Advance(1000);
    EXPECT_FLOAT_EQ(scale(), 1.0f);
}
