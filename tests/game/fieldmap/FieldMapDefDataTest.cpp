#include "FieldMapDefData.h"

#include <gtest/gtest.h>

#include "AppFolders.h"
#include "FieldMapSaveData.h"
#include "GameSaveParts.h"
#include "TestFiles.h"
#include "savecontrol/LocalSaveData.h"
#include "text/Text.h"

namespace {

std::u16string said;

int Listen(LogType /*type*/, const char16_t* text) {
    said += text;
    return 0;
}

class FieldMapDefinition : public testing::Test {
protected:
    static void SetUpTestSuite() { JoinGameSaveParts(); }
    void SetUp() override { LogSetHandler(Listen); }
    void TearDown() override {
        LogSetHandler(nullptr);
        AppFolders() = {};
        TheFieldMapDefinition.Reset();
        CurrentGameState().Find(FieldMapSavePart)->Reset();
    }

    HRESULT Parse(const std::string& text) {
        said.clear();
        File file;
        EXPECT_EQ(file.Open(m_folder.Put("map.dtax", text), FileMode::Read), S_OK);
        return m_map.Parse(file, static_cast<std::uint32_t>(text.size()), false);
    }

    const TempFolder m_folder;
    CFieldMapDefData m_map;
};

std::string Repeat(int count, const std::string& keyword, const std::string& block) {
    std::string text;
    for (int n = 0; n < count; ++n) {
        text += keyword + " \"" + keyword + std::to_string(n) + "\" { " + block + " }\n";
    }
    return text;
}

}  // namespace

TEST_F(FieldMapDefinition, SaysWhatTheMapShowsAndWhere) {
    ASSERT_EQ(Parse("Scene \"town.vgs\"; Bg \"town.wag\"; NameList \"\";\n"
                    "Camera { Position 1 2 3; Up 0 1 0; } Camera { Look 0 -20 5; }\n"
                    "Place \"Harbour\" { Image 1 2 3 4 5; Position 120 -20; }\n"
                    "Alias \"Pier\" { Place \"Harbour\"; }"),
              S_OK);
    EXPECT_EQ(m_map.GetScene(), u"town.vgs");
    EXPECT_EQ(m_map.GetBackground(), u"town.wag");
    EXPECT_EQ(m_map.GetCamera()->position, D3DVECTOR()) << "the second camera takes the first one's place";
    EXPECT_EQ(m_map.GetCamera()->look, (D3DVECTOR{0, -20, 5}));
    const SFieldMapPlace* const harbour = m_map.FindPlace(u"Harbour", false);
    ASSERT_TRUE(harbour);
    EXPECT_EQ(harbour->position, (POINT{120, -20}));
    EXPECT_EQ(m_map.FindPlace(u"Pier", true), harbour);
    EXPECT_FALSE(m_map.FindPlace(u"Pier", false));
    EXPECT_FALSE(m_map.FindPlace(u"harbour", true));
}

TEST_F(FieldMapDefinition, RefusesWhatItCantHold) {
    const std::string name(31, 'n');
    const struct {
        std::string text;
        HRESULT result;
        std::u16string_view message;
    } cases[] = {
        {Repeat(32, "Place", "") + Repeat(32, "Alias", "Place \"Place3\";"), S_OK, u""},
        {Repeat(33, "Place", ""), E_FILE_CORRUPT, u"Place : 場所の最大定義数を超えています。"},
        {Repeat(1, "Place", "") + Repeat(33, "Alias", "Place \"Place0\";"), E_FILE_CORRUPT,
         u"Alias : 場所の最大定義数を超えています。"},
        {"Place \"a\" { } Place \"a\" { }", E_FILE_CORRUPT, u"Place : 同名の場所が既に定義されています。"},
        {"Place \"a\" { } Alias \"b\" { Place \"a\"; } Place \"b\" { }", E_FILE_CORRUPT,
         u"Place : 同名のエイリアスが既に定義されています。"},
        {"Place \"a\" { } Alias \"a\" { Place \"a\"; }", E_FILE_CORRUPT, u"Alias : 同名の場所が既に定義されています。"},
        {"Alias \"b\" { Place \"later\"; } Place \"later\" { }", E_FILE_CORRUPT,
         u"Place : 指定された場所 \"later\" は定義されていません。"},
        {"Alias \"b\" { }", E_FILE_CORRUPT, u"Alias : エイリアス対象が指定されていません。"},
        {"Place \"\" { }", E_FILE_CORRUPT, u"Place : the name is empty"},
        {"Alias \"\" { }", E_FILE_CORRUPT, u"Alias : the name is empty"},
        {"Place \"" + name + "\" { } Place \"" + name + "x\" { }", E_FILE_CORRUPT,
         u"Place : 同名の場所が既に定義されています。"},
        {"Place \"" + name + "x\" { }", E_INSUFFICIENT_BUFFER, u""},
        {"Bg \"" + std::string(259, 'b') + "\";", S_OK, u""},
        {"Bg \"" + std::string(260, 'b') + "\";", E_INVALIDARG, u""},
    };
    for (const auto& [text, result, message] : cases) {
        SCOPED_TRACE(text.substr(0, 80));
        EXPECT_EQ(Parse(text), result);
        EXPECT_TRUE(said.find(message) != said.npos) << ToUtf8(said);
    }
}

TEST_F(FieldMapDefinition, AGameWhoseMapIsGoneGoesOnWithAnEmptyOne) {
    std::u16string& map = CurrentGameState().Find(FieldMapSavePart)->mapName;
    AppFolders().data = m_folder.Root();
    EXPECT_EQ(FieldMapLoadDefData(TheFieldMapDefinition), E_NO_MORE_ITEMS);
    m_folder.Put("fm/town.dtax", "Place \"a\" { }");
    m_folder.Put("fm/broken.dtax", "Place \"b\" { } Place \"b\" { }");
    map = u"town";
    FieldMapRestoreDefinition();
    EXPECT_EQ(TheFieldMapDefinition.GetPlaces().size(), 1u);

    map = u"gone";
    EXPECT_EQ(FieldMapLoadDefData(TheFieldMapDefinition), E_FILE_NOT_FOUND);
    EXPECT_TRUE(TheFieldMapDefinition.FindPlace(u"a", false)) << "a script goes on with the map that it had";
    for (const std::u16string_view lost : {u"gone", u"broken"}) {
        said.clear();
        map = lost;
        FieldMapRestoreDefinition();
        EXPECT_TRUE(TheFieldMapDefinition.GetPlaces().empty());
        EXPECT_TRUE(said.find(u"can't be read") != said.npos);
    }
}
