// What authors get wrong, and what the build says to it.
#include <gtest/gtest.h>
#include <png.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "TestFiles.h"
#include "text/Text.h"

namespace {

/// A copy of the sample's sources, to be changed.
struct SampleCopy {
    TempFolder folder;
    std::string root = ToUtf8(folder.Root()), sources = root + "sample/";

    SampleCopy() { std::filesystem::copy(KESTROVA_SAMPLE_SOURCES, sources, std::filesystem::copy_options::recursive); }
    /// What the build says. Empty when all is well.
    std::string Make(const std::string& part = "texts") const {
        const std::string make =
            "\"" KESTROVA_MAKE_SAMPLE "\" " + part + " '" + sources + "' '" + root + "game' 2>'" + root + "told'";
        if (std::system(make.c_str()) == 0) {
            return "";
        }
        const std::string told = ReadAll(folder.Root() + u"told");
        return told.substr(told.rfind('\n', told.size() - 2) + 1);  // debug builds log on standard error, too
    }
};

}  // namespace

TEST(SampleSources, MistypedNamesAreToldWithFileAndLine) {
    const struct {
        std::string file, text, mistyped, mistake;
    } cases[] = {
        {"story/falselights.txt", "item-give \"嗅鹽\"", "item-give \"嗅盬\"", "there is no item \"嗅盬\""},
        {"story/falselights.txt", "\"False Lights\"", "\"False Light\"", "there is no group \"False Light\""},
        {"story/below.txt", "shop-name \"港口雜貨店\"", "shop-name \"港口\"", "there is no shop \"港口\""},
        {"story/below.txt", "map-event \"市集\"", "map-event \"市場\"", "there is no place \"市場\""},
        {"story/below.txt", "dungeon \"stairs\"", "dungeon \"stars\"", "there is no label \"stars\" in below"},
        {"story/main.txt", "animation \"petals\"", "animation \"petal\"", "there is no effect \"petal\""},
        {"theater/scripts/pier-scene.txt", "\"stand\"", "\"stands\"", "there is no layer \"stands\""},
        {"battles/Fighter.txt", "0, \"fighter.eso\", \"wait\"", "0, \"fighter.eso\", \"await\"",
         "there is no layer \"await\""},
        {"battles/BtlCom.txt", "\"pier.vgs\"", "\"peir.vgs\"", "there is no battlefield \"peir.vgs\""},
        {"battles/Alicia.txt", "吹き出し味方ALI", "吹き出し味方ALL", "there is no picture \"吹き出し味方ALL.png\""},
        {"names.txt", "[music from 36]", "[music from 3]",
         "only 2 names of [music] fit above: the others go behind a new [music] at the end of the file"},
        {"definitions/eudd.dtax", "# Characters", "Characters", "this is neither a word nor a number"},
        {"definitions/skin.dtax", "Weight Bold", "Weight Bald", "this word isn't known here"},
        {"definitions/skin.dtax", "normal.wag", "normal.wga", "MakeSample.cpp paints no \"normal.wga\""},
        {"definitions/skin.dtax", "\"Battle\" {\n    Option NameExist;\n    ImageSet \"normal.wag\";", "\"Battle\" {",
         "an ImageSet with the picture of the windows is missing"},
        {"tables/characters.txt", "script: Wisp", "script: Whisp", "there is no battle script \"Whisp\""},
        {"tables/characters.txt", "growth: Veta", "growth: Vega", "there is no growth \"Vega\""},
        {"tables/characters.txt", "key: EN003", "key: EN005\nkey: EN003", "there is no growth \"\""},
        {"tables/characters.txt", "weaponsByLevel: WeaponLv002", "weaponsByLevel: none",
         "there is no table of weapons \"none\""},
        {"tables/abilities.txt", "CH001:sa002 1 ", "CH001:sa002 9 ", "there is no ability and level \"CH001:sa002 9\""},
        {"tables/items.txt", "ItemData000", "ItemData0", "the program looks for no table \"ItemData0\""},
        {"tables/rules.txt", "[enchantments EnchantParam_S]\n", "[enchantments EnchantParam_S]\nlevels: 1\n",
         "EnchantParam_S has 111 records, and the program wants 110; \"again 5\" counts as five"},
        {"tables/dungeon.txt", "EnchantTable{01..03}_S", "EnchantTable{01...03}_S",
         "\"EnchantTable{01...03}_S\" needs a first and a last number in its braces, as in {01..04}"},
        {"tables/enemies.txt", "Pincer 1", "Pincer 7", "there is no skill and level \"Pincer 7\""},
    };
    const SampleCopy sample;
    ASSERT_EQ(sample.Make(), "");
    for (const auto& [file, text, mistyped, mistake] : cases) {
        const std::string right = ReadAll(FromUtf8(sample.sources + file));
        const std::size_t at = right.find(text);
        ASSERT_NE(at, right.npos) << text;
        sample.folder.Put("sample/" + file, std::string(right).replace(at, text.size(), mistyped));
        const auto line = std::count(right.begin(), right.begin() + static_cast<std::ptrdiff_t>(at), '\n') + 1;
        EXPECT_EQ(sample.Make(), sample.sources + file + ":" + std::to_string(line) + ": " + mistake + "\n");
        sample.folder.Put("sample/" + file, right);
    }
}

TEST(SampleSources, WhatIsUnusualButRightIsTaken) {
    const struct {
        std::string file, text, unusual;
    } cases[] = {
        {"names.txt", "[figures]\nAlicia\n", "[figures ]\t\nAlicia \n"},
        // Blanks that are as wide as a Chinese character look like any others.
        {"names.txt", "[voices of ", "[voices of　"},
        {"story/main2.txt", "[艾莉希亞 voice ", "[A voice　voice　"},
        {"tables/dungeon.txt", "again 109", "again　109"},
        {"story/below.txt", "label stairs", "label　stairs"},
        {"shops/harbour.txt", "[shopGoods ", "[shopGoods　"},
        {"tables/items.txt", "| 藥水 ", "|　藥水　"},
        {"tables/enemies.txt", "| Pincer 1 ", "| Pincer 1,　Pincer 1 "},
        {"fighters/fighter.txt", "\nlayer ", "\n　layer "},
        {"story/main2.txt", "[薇塔] ", "[A voice] "},
        {"story/main2.txt", "爺爺總是這麼說。", "　Alicia\""},  // the end of what a line above began
        {"definitions/skin.dtax", "\n    ImageSet", " ImageSet"},
        {"definitions/skin.dtax", "}\n\nSkin", "} Skin"},
        {"tables/enemies.txt", "Low Tide", "Low Tide, 5"},
        {"dungeon/maps/first-steps.txt", "DUNGEON_MAP_999", "DUNGEON_MAP_999 "},
        {"dungeon/maps/vault.txt", "##\n", "##\t\n"},
        {"dungeon/maps/vault.txt", "gd = 箱良", "gd = 敵 "},
        {"tables/abilities.txt", "| CH001:sa010 | atLeast",  // the one above then needs one of several groups
         "| | groups | 1 | | | | |\n| | atLeast | 1 | CH001:ma001 1 | | | |\n| CH001:sa010 | atLeast"},
    };
    const SampleCopy sample;
    for (const auto& [file, text, unusual] : cases) {
        const std::string usual = ReadAll(FromUtf8(sample.sources + file));
        std::string changed = usual;
        for (std::size_t at = changed.find(text); at != changed.npos; at = changed.find(text, at + unusual.size())) {
            changed.replace(at, text.size(), unusual);
        }
        ASSERT_NE(changed, usual);
        sample.folder.Put("sample/" + file, changed);
        EXPECT_EQ(sample.Make(), "") << unusual;
    }
}

TEST(SampleSources, AFileWinsOverWhatTheSamplePaintsAndPlays) {
    constexpr std::pair<const char*, const char*> files[] = {
        {"scenes", "pictures/alicia.png"}, {"pictures", "pictures/HarbourAtDusk.png"}, {"sounds", "sounds/Waves.ogg"}};
    const SampleCopy sample;
    for (const auto& [part, file] : files) {
        sample.folder.Put("sample/" + std::string(file), "damaged");
        EXPECT_NE(sample.Make(part).find(file), std::string::npos) << file;
    }
}

TEST(SampleSources, AFigureWithSixteenBitsKeepsItsColours) {
    constexpr std::uint8_t Grey = 0x60;
    const SampleCopy sample;
    const std::vector<std::uint16_t> deep(std::size_t{400} * 600, Grey << 8);
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = 400;
    image.height = 600;
    image.format = PNG_FORMAT_LINEAR_Y;
    const Path file = sample.folder.Put("figure.png", "");
    ASSERT_NE(png_image_write_to_file(&image, ToUtf8(file).c_str(), 0, deep.data(), 0, nullptr), 0);
    std::string figure = ReadAll(file);
    figure.erase(figure.find("gAMA") - 4, 16);  // many programs write none
    sample.folder.Put("sample/pictures/alicia-lamp.png", figure);
    ASSERT_EQ(sample.Make("scenes"), "");

    image = {};
    image.version = PNG_IMAGE_VERSION;
    const std::string made = sample.root + "game/data/atsg/alicia-lamp.png";
    ASSERT_NE(png_image_begin_read_from_file(&image, made.c_str()), 0);
    image.format = PNG_FORMAT_RGBA;
    std::vector<std::uint8_t> pixels(PNG_IMAGE_SIZE(image));
    ASSERT_NE(png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr), 0);
    EXPECT_EQ(pixels.front(), Grey);
}

TEST(SampleSources, AStoryIsEnough) {
    const SampleCopy sample;
    for (const char* const part :
         {"story", "battles", "fighters", "dungeon", "maps", "theater", "shops", "effects", "tables/dungeon.txt"}) {
        std::filesystem::remove_all(sample.sources + part);
    }
    sample.folder.Put("sample/story/main2.txt", "to-title\n");
    sample.folder.Put("sample/story/main.txt", "label root.final\nto-title\n");
    sample.folder.Put("sample/variables.txt", "local rv\nglobal any\n");
    EXPECT_EQ(sample.Make(), "");
    EXPECT_EQ(sample.Make("scenes"), "");
    sample.folder.Put("sample/variables.txt", "local rv\n");
    EXPECT_EQ(sample.Make(), sample.sources +
                                 "variables.txt: every game has \"local rv\" and a \"global\" variable, "
                                 "used or not\n");
}
