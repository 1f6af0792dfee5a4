#include "windowcontrol/SkinDefinition.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "TestFiles.h"
#include "windowcontrol/SkinDatabase.h"

namespace {

using namespace AdvWindow;

HRESULT Read(CSkinDatabase& database, const std::string& text) {
    const TempFolder folder;
    File file;
    EXPECT_EQ(file.Open(folder.Put("skin.dtax", text), FileMode::Read), S_OK);
    return database.ParseDefinition(file, static_cast<std::uint32_t>(text.size()), false);
}

const SSkinVariableLayer& Variable(const CSkinData& skin) {
    return std::get<SSkinVariableLayer>(skin.messageWindow.layers.at(0));
}
const SSkinFixedLayer& Fixed(const CSkinData& skin) {
    return std::get<SSkinFixedLayer>(skin.messageWindow.layers.at(0));
}

}  // namespace

TEST(SkinDefinition, StoresWhatStatementsSayAndRefusesTheRest) {
    const std::string text = "MessageWindow { Text { ";
    const std::string variable = "MessageWindow { Variable { ";
    const std::string fixed = "MessageWindow { Fixed { ";
    const std::string icon = "WaitIcon HiddenAuto { Image 0 1 2 3 4; ";
    constexpr std::int32_t Refused = -99;
    using Getter = std::int32_t (*)(const CSkinData&);
    const Getter opacity = [](const CSkinData& skin) { return Variable(skin).opacity; };
    const Getter size = [](const CSkinData& skin) -> std::int32_t { return skin.messageWindow.textStyle.size; };
    const Getter lineHeight = [](const CSkinData& skin) -> std::int32_t {
        return skin.messageWindow.textStyle.lineHeight;
    };
    const struct {
        std::string statements;  // the test adds the closing braces
        std::int32_t expected;
        Getter stored;
    } cases[] = {
        {variable + "Opacity 200;", 202, opacity},
        {variable + "Opacity Base;", 0, opacity},
        {variable + "Opacity Frame;", 1, opacity},
        {variable + "Opacity 255;", 257, opacity},
        {variable + "Opacity 256;", Refused, opacity},
        {variable + "Opacity Glass;", Refused, opacity},
        {variable + "Image -1;", Refused, opacity},
        {variable + "Blend Multi;", 3, [](const CSkinData& skin) { return Variable(skin).blend; }},
        {variable + "AreaMargin { Right End -7; }", -7,
         [](const CSkinData& skin) { return Variable(skin).right.offset; }},
        {variable + "AreaMargin { Right Last 0; }", Refused, opacity},
        {variable, -1, [](const CSkinData& skin) { return Variable(skin).minSize.cy; }},
        {variable + "Parts { Left 3 4 Stretch Wrap; }", 0x21,
         [](const CSkinData& skin) { return Variable(skin).parts[6].mode; }},
        {variable + "Parts { Left -3 4 Stretch Wrap; }", Refused, opacity},
        {fixed + "Image 2 -5 6 7 8;", -5, [](const CSkinData& skin) { return Fixed(skin).source.x; }},
        {fixed + "Image 2 5 6 -7 8;", Refused, opacity},
        {fixed + "StatusOffset { CheckedDisable 1 9; }", 9,
         [](const CSkinData& skin) { return Fixed(skin).statusOffsets[7].y; }},
        {text + "TextFontSize 32767;", 32767, size},
        {text + "TextFontSize 32768;", Refused, size},
        {text + "TextFontSize 0;", Refused, size},
        {text, 1, size},
        {text + "LineHeight Default;", -1, lineHeight},
        {text + "LineHeight 30;", 30, lineHeight},
        {text + "LineHeight -30;", Refused, lineHeight},
        {text + "LineSpace -4;", -4,
         [](const CSkinData& skin) -> std::int32_t { return skin.messageWindow.textStyle.lineSpace; }},
        {text, 600, [](const CSkinData& skin) -> std::int32_t { return skin.messageWindow.textStyle.weight; }},
        {text + "} Text {", Refused, size},
        {"MessageWindow {} MessageWindow {", Refused, size},
        {"MessageWindow { DefaultSize -1 0;", Refused, size},
        {"Option NameExist FaceExist;", 3, [](const CSkinData& skin) { return skin.optionFlags; }},
        {"Option;", 0, [](const CSkinData& skin) { return skin.optionFlags; }},
        {"Option Nobody;", Refused, size},
        {"NameWindow { Position End -5 Begin 0;", -5, [](const CSkinData& skin) { return skin.nameLayout.x.offset; }},
        {"NameWindow {", 0, [](const CSkinData& skin) { return skin.nameLayout.maxWidth; }},
        {icon + "Option Window HRight VBottom;", 0x221,
         [](const CSkinData& skin) { return skin.GetWaitIconImage(false, WaitIconState::Auto).placement; }},
        {icon + "} WaitIcon HiddenAuto { Animation { Frame 4; }", 3,
         [](const CSkinData& skin) { return skin.GetWaitIconImage(false, WaitIconState::Auto).size.cx; }},
        {icon + "Animation { Frame 0; }", Refused, size},
        {"WaitIcon Never {", Refused, size},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.statements);
        const auto open = std::ranges::count(c.statements, '{') - std::ranges::count(c.statements, '}');
        CSkinDatabase database;
        // The skin before it has values of its own, which must not come along.
        const HRESULT hr = Read(database, "Skin \"first\" { NameWindow { Size { WidthMax 9; } } }\nSkin \"a\" { " +
                                              c.statements + std::string(static_cast<std::size_t>(open + 1), '}'));
        EXPECT_EQ(Failed(hr), c.expected == Refused);
        if (Succeeded(hr)) {
            EXPECT_EQ(c.stored(*database.FindSkin(u"a")), c.expected);
        }
    }
}

TEST(SkinDefinition, SkinsHaveNamesOfTheirOwnAndMayShareImages) {
    CSkinDatabase database;
    EXPECT_EQ(Read(database, "Skin \"a\" { ImageSet \"One.wag\"; } Skin \"b\" { ImageSet \"one.WAG\"; }"), S_OK);
    EXPECT_EQ(database.FindImageSet(u"one.wag"), database.FindImageSet(u"ONE.wag"));
    EXPECT_EQ(database.FindSkin(u"b")->GetImageSetName(), u"one.WAG");
    EXPECT_EQ(database.FindSkin(u"B"), nullptr);
    EXPECT_EQ(Read(database, "Skin \"a\" {} Skin \"a\" {}"), E_FAIL);
}
