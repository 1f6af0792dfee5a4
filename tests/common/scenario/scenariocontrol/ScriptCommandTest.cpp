// ScriptCommand.h isn't for the story's interpreter alone: here it serves one that was made up for the test.
#include "scenariocontrol/ScriptCommand.h"

#include <gtest/gtest.h>

#include "ScenarioAssembler.h"
#include "ScenarioWriter.h"
#include "savecontrol/ScenarioVariable.h"
#include "scenariocontrol/CdReader31.h"
#include "scenariocontrol/ScriptCommandTable.h"
#include "scenariocontrol/ScriptSharedCommands.h"
#include "text/Text.h"

namespace {

/// Notes what its commands are given.
struct PuppetCall {
    static constexpr bool MayEndEarly = true;
    CParamAccess3& access;
    std::string& notes;
    bool atEnd = false;

    CParamAccess3& Access() const { return access; }
    HRESULT Next() {
        atEnd = access.cursor.Next();
        return S_OK;
    }
    HRESULT GoTo(const ScriptPlace& place, const ScriptForm& form) {
        notes += "to " + ToUtf8(place.label + u"@" + place.file) + (form.returnLabel.empty() ? ";" : " and back;");
        return Next();
    }
};

struct Clip {
    std::u16string name;
    std::int32_t layer;
};

HRESULT PlayClips(PuppetCall& call, bool loop, const ScriptGroups<Clip, std::u16string, std::int32_t>& clips) {
    for (const Clip& clip : clips.entries) {
        call.notes += ToUtf8(clip.name) + std::to_string(clip.layer + (loop ? 100 : 0)) + ";";
    }
    return call.Next();
}

/// The first way whose chance isn't 0.
HRESULT Choose(PuppetCall& call, const ScriptForm& form, const ScriptCases& ways) {
    const auto way = std::ranges::find_if(ways.entries, [](const ScriptCase& entry) { return entry.value != 0; });
    return way == ways.entries.end() ? call.Next() : call.GoTo(way->place, form);
}

HRESULT Measure(PuppetCall& call, std::int32_t& result, std::int32_t left, std::int32_t right) {
    result = left * 10 + right;
    return call.Next();
}

constexpr ScriptCommandOf<PuppetCall> Commands[] = {
    Command<PlayClips>(0, "play"),
    Command<Choose>(1, "choose"),
    Command<Measure>(10, "measure"),
    Command<ScriptJump<PuppetCall>>(11, "jump"),
    Command<ScriptChange<PuppetCall, ScriptMultiply>>(12, "multiply"),
    Command<ScriptSwitch<PuppetCall>>(13, "switch"),
};

}  // namespace

TEST(ScriptCommand, OtherInterpretersListTheirCommandsAlike) {
    CScriptTable<PuppetCall> table(14);
    ASSERT_TRUE(table.Add(Commands));
    EXPECT_FALSE(table.Add(Commands));
    EXPECT_EQ(table.GetHandler(2), nullptr);
    EXPECT_EQ(table.GetHandler(14), nullptr);

    CCdReader3Factor script;
    ASSERT_EQ(script.Load(AssembleScenario(R"(
        play 1, "wave", 1, "nod", 2
        play 0
        choose call 0, home, 30, away in town
        choose jump 1, home
        measure a, 4, 2
        multiply a, 0x40000000
        switch 7 call other, 7: home, 8: away in town
        label home
        label other
        jump home
    )",
                                           table.Words(), {{u"a", 0}})),
              S_OK);
    CScenarioVariable global;
    CScenarioVariable local;
    ASSERT_EQ(global.Create(1, nullptr), S_OK);
    ASSERT_EQ(local.Create(1, nullptr), S_OK);
    CParamAccess3 access;
    ASSERT_EQ(access.SetVariableStores(&global, &local, 1), S_OK);
    access.cursor = CCdReader31(script);

    std::string notes;
    PuppetCall call{access, notes};
    while (!call.atEnd) {
        ASSERT_EQ(table.GetHandler(access.cursor.Current().kind)(call), S_OK) << notes;
    }
    EXPECT_EQ(notes, "wave101;nod102;to away@town and back;to home@;to home@ and back;to home@;");
    EXPECT_EQ(*global.GetValuePtr(0), static_cast<std::int32_t>(0x80000000));  // 42 times 2^30, wrapped
}

TEST(ScriptCommand, MissingArgumentsAreNothingWhereTheRecordCounts) {
    ScenarioWriter writer;
    writer.Command(10, 2);
    writer.Variable(0);
    writer.Number(5);
    writer.Command(10, 0);
    CCdReader3Factor script;
    ASSERT_EQ(script.Load(writer.File()), S_OK);
    CScenarioVariable global;
    CScenarioVariable local;
    ASSERT_EQ(global.Create(1, nullptr), S_OK);
    ASSERT_EQ(local.Create(1, nullptr), S_OK);
    CParamAccess3 access;
    ASSERT_EQ(access.SetVariableStores(&global, &local, 1), S_OK);
    access.cursor = CCdReader31(script);
    std::string notes;
    PuppetCall call{access, notes};
    EXPECT_EQ(Commands[2].handler(call), S_OK);
    EXPECT_EQ(*global.GetValuePtr(0), 50);
    EXPECT_EQ(Commands[2].handler(call), E_FAIL);  // there is no place for the result
}
