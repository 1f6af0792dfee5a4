#include "scenariocontrol/ScenarioFlagInfo.h"

#include <gtest/gtest.h>

#include "TestFiles.h"

namespace {

HRESULT Load(CScenarioFlagInfo& info, std::string_view text) {
    const TempFolder folder;
    File file;
    EXPECT_EQ(file.Open(folder.Put("flags", text), FileMode::Read), S_OK);
    return info.Load(file, static_cast<std::uint32_t>(text.size()), false);
}

}  // namespace

TEST(ScenarioFlagInfo, FlagsCountOnFromTheirIndexes) {
    CScenarioFlagInfo info;
    ASSERT_EQ(Load(info, R"(flags "one" "main.txt" 3 {
        flag "a"; comment "first";
        separator "evening";
        flag "b"; index 20; flag "c";
    } flags "two" "main.txt" 4 { flag "a"; })"),
              S_OK);
    ASSERT_EQ(info.GetSets().size(), 2u);
    const CScenarioFlagInfoSet& set = info.GetSets().at(u"\"one\" @ main.txt[3]");
    EXPECT_EQ(set.number, 3);
    ASSERT_EQ(set.GetFlags().size(), 4u);
    EXPECT_EQ(set.Find(u"a")->comment, u"first");
    EXPECT_EQ(set.GetFlags()[1].index, SScenarioFlag::Separator);
    EXPECT_EQ(set.Find(u"b")->index, 20);
    EXPECT_EQ(set.Find(u"c")->index, 21);
}

TEST(ScenarioFlagInfo, RowsWithoutAFlagAndNamesThatAreTakenAreRefused) {
    const struct {
        const char* rows;
        HRESULT hr;
    } cases[] = {
        {"flag \"a\"; flag \"a\";", E_OBJECT_EXISTS},
        {"flag \"a\"; separator \"a\";", E_OBJECT_EXISTS},
        {"index 3;", E_FILE_CORRUPT},
        {"flag \"a\"; separator \"-\"; comment \"x\";", E_FILE_CORRUPT},
        {"flag \"\";", E_INVALIDARG},
    };
    for (const auto& row : cases) {
        CScenarioFlagInfo info;
        EXPECT_EQ(Load(info, std::string("flags \"one\" \"f\" 1 {") + row.rows + "}"), row.hr) << row.rows;
    }
}
