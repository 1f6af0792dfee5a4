#include "scenariocontrol/ParamAccess3.h"

#include <gtest/gtest.h>

#include "ScenarioWriter.h"
#include "TestFiles.h"
#include "savecontrol/ScenarioVariable.h"
#include "scenariocontrol/ParamCtrl3.h"

namespace {

class ParamAccess3 : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_EQ(global.Create(2, nullptr), S_OK);
        ASSERT_EQ(local.Create(2, nullptr), S_OK);
        ASSERT_EQ(access.SetVariableStores(&global, &local, 0x8000), S_OK);
    }
    HRESULT Decode(const ScenarioWriter& writer, std::size_t count) {
        EXPECT_EQ(script.Load(writer.File()), S_OK);
        access.cursor = CCdReader31(script);
        return arguments.ParamSetup(count);
    }

    CCdReader3Factor script;
    CScenarioVariable global;
    CScenarioVariable local;
    CParamAccess3 access;
    CParamCtrl3 arguments{access};
};

}  // namespace

TEST_F(ParamAccess3, DecodesEachKind) {
    ScenarioWriter writer;
    writer.Command(12, 6);
    writer.Number(-5);
    writer.Text("abc");
    writer.Variable(1);
    writer.Variable(0x8001);
    writer.Storage(7);
    writer.Variable(2);
    ASSERT_EQ(Decode(writer, 6), S_OK);
    *local.GetValuePtr(1) = 11;
    EXPECT_EQ(arguments.GetInt(0), -5);
    EXPECT_EQ(arguments.GetValuePtr(0), nullptr);
    EXPECT_EQ(*arguments.GetString(1), "abc");
    EXPECT_EQ(arguments.GetInt(1), std::nullopt);
    EXPECT_EQ(arguments.GetString(2), nullptr);
    EXPECT_EQ(arguments.GetValuePtr(2), global.GetValuePtr(1));
    EXPECT_EQ(arguments.GetInt(3), 11);
    ++*arguments.GetValuePtr(4);
    EXPECT_EQ(arguments.GetInt(4), 8);
    EXPECT_EQ(arguments.GetInt(5), std::nullopt);  // outside its store
    EXPECT_EQ(arguments.GetValuePtr(6), nullptr);
    EXPECT_EQ(Decode(writer, 7), E_FAIL);  // there are only six
}

TEST_F(ParamAccess3, ReferencesFollowTheCallsDown) {
    access.stack = {
        {{ParamType::Parameter, 1}, {ParamType::Parameter, 2}},                                 // the innermost call
        {{ParamType::Integer, 1}, {ParamType::Parameter, 0}, {ParamType::Text, 0, 0, "text"}},  // its caller
        {{ParamType::Variable, 0x8000}, {ParamType::Integer, 2}}};
    ScenarioWriter writer;
    writer.Command(12, 3);
    writer.Parameter(0);
    writer.Parameter(0, true);
    writer.Parameter(1);
    ASSERT_EQ(Decode(writer, 3), S_OK);
    EXPECT_EQ(arguments.GetValuePtr(0), local.GetValuePtr(0));
    EXPECT_EQ(arguments.GetValuePtr(1), local.GetValuePtr(0));
    EXPECT_EQ(*arguments.GetString(2), "text");

    access.stack.clear();
    EXPECT_EQ(arguments.GetValuePtr(0), nullptr);
    EXPECT_EQ(Decode(writer, 1), E_FAIL);
    access.PopParams();  // logs that there is nothing to pop
}

TEST_F(ParamAccess3, TheSavedStackComesBackAndDamageIsRefused) {
    const ScriptParamStack stack{{{ParamType::Integer, 5}, {ParamType::Text, 0, 0, "text"}},
                                 {{ParamType::Variable, 0x8000}, {ParamType::Pool, 4}}};
    TempFolder folder;
    File file;
    ASSERT_EQ(file.Open(folder.Root() + u"stack", FileMode::Create), S_OK);
    ASSERT_EQ(CParamAccess3::Write(file, stack), S_OK);
    file.Seek(0, SeekFrom::Start);
    ScriptParamStack read;
    ASSERT_EQ(CParamAccess3::Read(file, read), S_OK);
    ASSERT_EQ(read.size(), 2u);
    EXPECT_EQ(read[0][0].value, 5);
    EXPECT_EQ(read[0][1].text, "text");
    EXPECT_EQ(read[1][0].type, ParamType::Variable);
    EXPECT_EQ(read[1][1].type, ParamType::Pool);

    // Frame count, item count, type, text length, a value: each huge, then the file cut.
    const std::string intact = ReadAll(folder.Root() + u"stack");
    for (const std::size_t offset : {0u, 4u, 8u, 20u, 12u, 100u}) {
        std::string damaged = intact;
        if (offset < damaged.size()) {
            damaged[offset + 3] ^= 0x40;
        } else {
            damaged.pop_back();
        }
        File other;
        ASSERT_EQ(other.Open(folder.Put("damaged", damaged), FileMode::Read), S_OK);
        EXPECT_EQ(CParamAccess3::Read(other, read), offset == 100 ? E_END_OF_FILE : E_FILE_CORRUPT) << offset;
        EXPECT_EQ(read.size(), 2u);
    }
}
