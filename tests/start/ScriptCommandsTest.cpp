#include "ScriptCommands.h"

#include <gtest/gtest.h>

#include <set>

#include "scenariocontrol/ScriptStd.h"

TEST(ScriptCommands, EachIdHasOneCommandAndEachWordOneMeaning) {
    CScriptCommandTable table;
    EXPECT_TRUE(FillScriptCommandTable(table));
    std::set<std::string_view> names;
    for (const ScriptWord& command : table.Words()) {
        EXPECT_TRUE(command.name.empty() || names.insert(command.name).second) << command.name;
    }
    EXPECT_EQ(ScriptUnusedCommands().size(), 143u);
    EXPECT_EQ(table.GetHandler(147), nullptr);
    EXPECT_FALSE(table.Add(ScriptStdCommands()));
}
