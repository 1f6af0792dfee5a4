#include "textcontrol/AdvText.h"

#include "TestText.h"
#include "text/Text.h"
#include "textcontrol/TextCharDefColor.h"
#include "textcontrol/TextFont.h"
#include "textcontrol/TextIndent.h"
#include "textcontrol/TextRuby.h"

namespace {

using Texts = std::vector<std::string>;

constexpr std::int32_t Cell = 30;
constexpr std::int32_t Top = 50;
constexpr COLORREF Red = COLORREF::Rgb(255, 0, 0);
constexpr COLORREF Green = COLORREF::Rgb(0, 255, 0);

bool HasColor(const Pixels& pixels, const RECT& rect, COLORREF color) {
    return pixels.Has(D3DCOLOR::From(color, 255), rect);
}

constexpr RECT CellAt(std::int32_t line, std::int32_t column) {
    return {column * Cell, Top + line * Cell, (column + 1) * Cell, Top + (line + 1) * Cell};
}

/// White characters of 30 pixels in lines of ten, with a green shadow.
class AdvTextTest : public TextFixture {
protected:
    void SetUp() override {
        TextFixture::SetUp();
        const SAdvTextParam param{.maxLines = 4,
                                  .glyphs = &m_glyphs,
                                  .getLineStyle =
                                      [](SAdvTextAltStyle&, SAdvTextLineStyle& style) {
                                          style.size = Cell;
                                          return S_OK;
                                      },
                                  .getCharStyle =
                                      [](STextCharStyle& style, const SAdvTextAltStyle&, const SAdvTextLineStyle&) {
                                          style.flags = TextStyleFlag::Shadow;
                                          style.shadowColor = Green;
                                          return S_OK;
                                      },
                                  .getColor = [](std::int32_t) { return Red; }};
        ASSERT_EQ(m_text.Init(TheGraphics, param), S_OK);
        ASSERT_EQ(m_text.SetSize(10 * Cell, 300), S_OK);
        m_text.SetPosition(0, Top);
    }
    void TearDown() override {
        m_text.Release();
        TextFixture::TearDown();
    }

    /// What is on the screen: the number of white characters in each line.
    std::vector<int> CountShown(std::int32_t lines) {
        BeginOn(Black);
        EXPECT_EQ(m_text.Draw(), S_OK);
        const Pixels pixels = EndAndRead();
        std::vector<int> shown;
        for (std::int32_t line = 0; line < lines; ++line) {
            int count = 0;
            while (HasColor(pixels, CellAt(line, count), White)) {
                ++count;
            }
            shown.push_back(count);
        }
        return shown;
    }
    int CountUpdates(std::uint32_t elapsed) {
        int updates = 0;
        for (; m_text.IsFeeding() && updates < 100; ++updates) {
            EXPECT_EQ(m_text.Update(elapsed), S_OK);
        }
        return updates;
    }

    CAdvText m_text;
};

using Counts = std::vector<int>;

}  // namespace

TEST_F(AdvTextTest, MovesWithItsWindow) {
    const Texts page = Page({u"一二"});
    ASSERT_EQ(m_text.SetText({.records = page}), S_OK);
    m_text.SetPosition(Cell, Top);
    EXPECT_EQ(CountShown(1), std::vector<int>{0});
    m_text.SetPosition(0, Top);
    EXPECT_EQ(CountShown(1), std::vector<int>{2});
}

TEST_F(AdvTextTest, CharactersAppearInTheirTime) {
    const Texts page = Page({u"國國國", u"國國國國國"});
    ASSERT_EQ(m_text.SetText({.records = page, .charWait = 20}), S_OK);
    m_text.Update(500);
    m_text.Update(500);
    EXPECT_EQ(CountShown(2), (Counts{0, 0})) << "the first two frames show nothing";
    m_text.Update(50);
    EXPECT_EQ(CountShown(2), (Counts{2, 0}));
    m_text.Update(10);
    EXPECT_EQ(CountShown(2), (Counts{3, 0})) << "the rest of the time counts on";
    m_text.Update(20);
    EXPECT_EQ(CountShown(2), (Counts{3, 1}));
    EXPECT_EQ(m_text.FinishFeed(), S_OK);
    EXPECT_EQ(m_text.FinishFeed(), S_FALSE);
    EXPECT_EQ(CountShown(2), (Counts{3, 5}));
    EXPECT_EQ(m_text.GetCharCount(), 9u);
}

TEST_F(AdvTextTest, FeedModesTakeDifferentTimes) {
    const Texts page = Page({u"國國國", u"", u"國國國國國"});
    const struct {
        TextFeedMode mode;
        int updates;
    } cases[] = {
        {TextFeedMode::Characters, 2 + 3 + 1 + 5 + 1}, {TextFeedMode::Page, 1}, {TextFeedMode::Columns, 2 + 6}};
    for (const auto& [mode, updates] : cases) {
        m_text.Clear();
        ASSERT_EQ(m_text.SetFeedMode(mode), S_OK);
        ASSERT_EQ(m_text.SetText({.records = page, .charWait = 20}), S_OK);
        EXPECT_EQ(CountUpdates(20), updates);
        EXPECT_EQ(CountShown(3), (Counts{3, 0, 5}));
    }
    m_text.Clear();
    ASSERT_EQ(m_text.SetText({.records = page}), S_OK);
    EXPECT_FALSE(m_text.IsFeeding()) << "without a wait the text is there at once";
    EXPECT_EQ(CountShown(3), (Counts{3, 0, 5}));
}

TEST_F(AdvTextTest, TextJoinsThePage) {
    Texts page = Page({u"國國", u"國"});
    ASSERT_EQ(m_text.SetText({.records = page}), S_OK);
    page[1] += WideToMb(u"國國");
    page.push_back(WideToMb(u"國"));
    ASSERT_EQ(m_text.SetText({.records = page, .startRecord = 1, .startOffset = 2, .charWait = 20}), S_OK);
    EXPECT_EQ(CountShown(3), (Counts{2, 1, 0})) << "what was there stays";
    CountUpdates(20);
    EXPECT_EQ(CountShown(3), (Counts{2, 3, 1}));
    RECT rect;
    ASSERT_EQ(m_text.GetLastCharScreenRect(rect), S_OK);
    EXPECT_EQ(rect.left, 0);
    EXPECT_EQ(rect.top, Top + 2 * Cell);
    EXPECT_EQ(m_text.SetText({.records = page, .startRecord = 4}), E_INVALIDARG);
    EXPECT_EQ(m_text.SetText({.records = page, .startRecord = 2, .startOffset = 3}), E_FAIL);
    EXPECT_EQ(m_text.SetText({}), E_INVALIDARG);
}

TEST_F(AdvTextTest, ShowsOfALongPageWhatFits) {
    CTextRubyInfoBuffer ruby;
    ruby.Add({.line = 4, .baseLength = 1, .text = WideToMb(u"國")});
    const Texts tall = Page({u"國", u"國國", u"國國國", u"國國", u"國", u"國國"});
    ASSERT_EQ(m_text.SetText({.records = tall, .ruby = &ruby}), S_OK);
    EXPECT_EQ(CountShown(5), (Counts{1, 2, 3, 2, 0}));
    RECT last;
    ASSERT_EQ(m_text.GetLastCharScreenRect(last), S_OK);
    EXPECT_EQ(last.top, Top + 3 * Cell);

    // Glyphs of double height: a few fill the texture.
    m_text.Clear();
    CTextFontInfoBuffer fonts;
    fonts.Add({.count = 16, .sizeCode = 7});
    const Texts large = Page({u"國國國", u"國國國", u"國國國", u"國國國"});
    ASSERT_EQ(m_text.SetText({.records = large, .fonts = &fonts}), S_OK);
    EXPECT_EQ(m_text.Draw(), S_OK);
}

TEST_F(AdvTextTest, RecordsChangePartsOfThePage) {
    CTextFontInfoBuffer fonts;
    fonts.Add({.line = 0, .column = 1, .count = 1, .colorCode = COLORREF::Rgb(0, 0, 255).value});
    fonts.Add({.line = 1, .column = 1, .count = 1, .sizeCode = 6});
    CTextRubyInfoBuffer ruby;
    ruby.Add({.column = 3, .baseLength = 1, .placement = TextRubyMode::Centre, .text = WideToMb(u"國")});
    CTextIndentInfoBuffer indents;
    indents.Add({.line = 1, .column = 1});
    CTextCharDefColorInfoBuffer colors;
    colors.Add({.line = 0, .column = 2, .colorId = 1});
    colors.Add({.line = 0, .column = 3, .colorId = -1});
    const Texts page = Page({u"國國國國", u"國國國國國國國國國國"});
    ASSERT_EQ(m_text.SetText(
                  {.records = page, .fonts = &fonts, .ruby = &ruby, .indents = &indents, .defaultColors = &colors}),
              S_OK);
    BeginOn(Black);
    ASSERT_EQ(m_text.Draw(), S_OK);
    const Pixels pixels = EndAndRead();
    EXPECT_TRUE(HasColor(pixels, CellAt(0, 0), White));
    EXPECT_TRUE(HasColor(pixels, CellAt(0, 1), COLORREF::Rgb(0, 0, 255)));
    EXPECT_FALSE(HasColor(pixels, CellAt(0, 1), White));
    EXPECT_TRUE(HasColor(pixels, CellAt(0, 2), Red));
    EXPECT_TRUE(HasColor(pixels, {3 * Cell, Top - 14, 4 * Cell, Top}, White)) << "ruby";
    EXPECT_FALSE(HasColor(pixels, {0, Top - 14, 3 * Cell, Top}, White));
    const std::int32_t wrapped = Top + 3 * Cell;  // the line above has a character of twice the size
    EXPECT_FALSE(HasColor(pixels, {0, wrapped, Cell, wrapped + Cell}, White)) << "indent";
    EXPECT_TRUE(HasColor(pixels, {Cell, wrapped, 2 * Cell, wrapped + Cell}, White));

    fonts.Add({.sizeCode = 9});
    EXPECT_EQ(m_text.SetText({.records = page, .fonts = &fonts}), E_FAIL) << "a size that does not exist";
    ruby.Add({.baseLength = 1, .text = std::string(1024, 'a')});
    EXPECT_EQ(m_text.SetText({.records = page, .ruby = &ruby}), E_FAIL) << "a ruby that is too long";
}

TEST_F(AdvTextTest, RubyKeepsTheColourOfItsSpeaker) {
    CTextRubyInfoBuffer ruby;
    ruby.Add({.column = 1, .baseLength = 1, .placement = TextRubyMode::Centre, .text = WideToMb(u"國")});
    CTextCharDefColorInfoBuffer colors;
    colors.Add({.colorId = 1});
    ASSERT_EQ(m_text.SetText({.records = Page({u"國國"}), .ruby = &ruby, .defaultColors = &colors}), S_OK);
    m_text.SetPlain(true);
    ASSERT_EQ(m_text.Restyle(false), S_OK);
    BeginOn(Black);
    ASSERT_EQ(m_text.Draw(), S_OK);
    const Pixels pixels = EndAndRead();
    constexpr RECT above{Cell, Top - 14, 2 * Cell, Top};
    EXPECT_TRUE(HasColor(pixels, CellAt(0, 1), Red));
    EXPECT_TRUE(HasColor(pixels, above, Red));
    EXPECT_FALSE(HasColor(pixels, above, White));
}

TEST_F(AdvTextTest, CharactersOfDifferentSizesStandOnOneLine) {
    CTextFontInfoBuffer fonts;
    fonts.Add({.column = 1, .count = 1, .sizeCode = 6});
    ASSERT_EQ(m_text.SetDrawFlags(0), S_OK);
    ASSERT_EQ(m_text.SetText({.records = Page({u"國國"}), .fonts = &fonts}), S_OK);
    BeginOn(Black);
    ASSERT_EQ(m_text.Draw(), S_OK);
    const Pixels pixels = EndAndRead();
    EXPECT_FALSE(HasColor(pixels, CellAt(0, 0), White));
    EXPECT_TRUE(HasColor(pixels, CellAt(1, 0), White));
}

TEST_F(AdvTextTest, PlainTextHasNoShadow) {
    const auto hasShadow = [this] {
        BeginOn(Black);
        m_text.Draw();
        return HasColor(EndAndRead(), CellAt(0, 0), Green);
    };
    m_text.SetPlain(true);
    ASSERT_EQ(m_text.SetText({.records = Page({u"國"})}), S_OK);
    EXPECT_TRUE(m_text.IsPlainApplied());
    EXPECT_FALSE(hasShadow());
    m_text.SetPlain(false);
    EXPECT_TRUE(m_text.IsPlainApplied());
    ASSERT_EQ(m_text.Restyle(true), S_OK);
    EXPECT_FALSE(m_text.IsPlainApplied());
    EXPECT_TRUE(hasShadow());
}

TEST_F(AdvTextTest, EffectsHaveNumbers) {
    EXPECT_EQ(m_text.SetCharEffect(6), S_OK);
    EXPECT_EQ(m_text.SetCharEffect(7), E_INVALIDARG);
    EXPECT_EQ(m_text.SetCharEffect(0), S_OK);
    EXPECT_EQ(m_text.SetDrawFlags(0x40), E_INVALIDARG);
}
