#include "windowcontrol/ControlGuide.h"

#include "AppFolders.h"
#include "PictureWriter.h"
#include "TestFiles.h"
#include "TestGraphics.h"
#include "systemoption/KeyAssignInfo.h"
#include "systemoption/SystemInf.h"
#include "window/KeyCodes.h"

namespace {

constexpr D3DCOLOR Nothing{0xFF000000};

class ControlGuide : public GraphicsFixture {
protected:
    void SetUp() override {
        GraphicsFixture::SetUp();
        AppFolders().data = m_folder.Root();
        m_folder.Put("gd/ControlGuide.png", EncodePng({512, 512, [](int x, int y) { return Texel(x, y); }}));
        TheKeyAssign.Clear();
        TheKeyAssign.Add(Button::Confirm, SKeyAssignKey::Of(SKeyAssignKey::FirstPad, 1));
        TheKeyAssign.Add(Button::Confirm, SKeyAssignKey::Of(SKeyAssignKey::Keyboard, 'Z'));
        TheKeyAssign.Add(Button::Cancel, SKeyAssignKey::Of(SKeyAssignKey::FirstPad, 2));
        for (const std::uint64_t button : {Button::Up, Button::Down, Button::Left, Button::Right, Button::Menu}) {
            TheKeyAssign.Add(button, SKeyAssignKey::Of(SKeyAssignKey::Keyboard, VK_SPACE + m_next++));
        }
        TheControlGuide.SetPosition({400, 500});
    }
    void TearDown() override {
        TheControlGuide.Release();
        TheControlGuide.SetAlign(ControlGuideAlign::Start);
        TheKeyAssign.Clear();
        AppFolders() = {};
        GraphicsFixture::TearDown();
    }

    /// Tells its own place in the image.
    static D3DCOLOR Texel(int x, int y) {
        return D3DCOLOR::Argb(255, static_cast<std::uint8_t>(x / 2), static_cast<std::uint8_t>(y / 2), 99);
    }
    Pixels Draw() {
        BeginOn(Black);
        EXPECT_TRUE(Succeeded(TheControlGuide.Draw()));
        return EndAndRead();
    }

    const TempFolder m_folder;
    std::uint32_t m_next = 0;
};

constexpr std::int32_t KeyWidth = 14;  // of Z
constexpr POINT KeySource{45, 410};

}  // namespace

TEST_F(ControlGuide, ShowsKeysAndWhatTheyDo) {
    EXPECT_EQ(TheControlGuide.AddEntry(GuideDecide), E_PENDING);
    ASSERT_EQ(TheControlGuide.Load(), S_OK);
    ASSERT_EQ(TheControlGuide.SetEntries({{GuideDecide, GuideCancel}}), S_OK);
    struct Case {
        ControlGuideAlign align;
        std::int32_t left;
    };
    constexpr std::int32_t Width = KeyWidth + GuideDecide.advance + 10 + GuideCancel.advance;
    const Case cases[] = {{ControlGuideAlign::Start, 400},
                          {ControlGuideAlign::End, 400 - Width},
                          {ControlGuideAlign::Centre, 400 - Width / 2}};
    for (const Case& c : cases) {
        TheControlGuide.SetAlign(c.align);
        const Pixels screen = Draw();
        EXPECT_EQ(screen.At(c.left - 1, 490), Nothing);
        EXPECT_EQ(screen.At(c.left, 490), Texel(KeySource.x, KeySource.y + 2));
        const std::int32_t words = c.left + KeyWidth + GuideDecide.at.x;
        EXPECT_EQ(screen.At(words - 1, 490), Nothing);
        EXPECT_EQ(screen.At(words, 490), Texel(248, 334 + 96 + 3));
        const std::int32_t next = c.left + KeyWidth + GuideDecide.advance + 10 + GuideCancel.at.x;
        EXPECT_EQ(screen.At(next - 1, 490), Nothing) << "only a pad's button cancels";
        EXPECT_EQ(screen.At(next, 490), Texel(248, 334 + 96 + 16 + 3));
        EXPECT_EQ(screen.At(next, 490), Draw().At(next, 490)) << "it stays for the next frame";
    }
}

TEST_F(ControlGuide, HoldsSixEntriesWithFourKeysEach) {
    ASSERT_EQ(TheControlGuide.Load(), S_OK);
    TheControlGuide.ClearEntries();
    SControlGuideEntry entry = GuideWords(Button::Up | Button::Down | Button::Left | Button::Right | Button::Menu, 0);
    for (std::size_t n = 0; n < CUserControlGuide::MaxEntries; ++n) {
        EXPECT_EQ(TheControlGuide.AddEntry(entry), S_OK);
    }
    EXPECT_EQ(TheControlGuide.AddEntry(entry), E_NO_MORE_ITEMS);
    constexpr std::int32_t FourKeys = 47 + 42 + 46 + 35;  // Space, PageUp, PageDown, End
    constexpr std::int32_t LastWords = 6 * (FourKeys + 31) + 5 * 10 - 28;
    TheControlGuide.SetPosition({-600, 500});
    EXPECT_EQ(Draw().At(LastWords - 600, 490), Texel(248, 334 + 96 + 3));
}

TEST_F(ControlGuide, TakesCaptionsThatScreensBring) {
    CSTexture image;
    PaintTexture(image, 64, [](std::uint32_t x, std::uint32_t y) {
        return D3DCOLOR::Argb(255, 200, static_cast<std::uint8_t>(x), static_cast<std::uint8_t>(y));
    });
    ASSERT_EQ(TheControlGuide.Load(), S_OK);
    const SControlGuideEntry entries[] = {{.at = {0, -20}, .advance = 30, .source = {5, 6}, .size = {20, 20}},
                                          {.at = {0, -20}, .advance = 30, .source = {30, 40}, .size = {20, 20}}};
    for (int again = 0; again < 2; ++again) {
        ASSERT_EQ(TheControlGuide.SetEntries(entries, &image), S_OK);
        const Pixels screen = Draw();
        EXPECT_EQ(screen.At(400, 480), D3DCOLOR::Argb(255, 200, 5, 6));
        EXPECT_EQ(screen.At(440, 480), D3DCOLOR::Argb(255, 200, 30, 40));
    }
}
