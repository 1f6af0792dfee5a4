// A dungeon without pictures: variables, tables and parties of the test's own.
#pragma once

#include <gtest/gtest.h>

#include "AppFolders.h"
#include "DataChar.h"
#include "DungeonQuests.h"
#include "DungeonState.h"
#include "ExitErrorReport.h"
#include "GameSaveParts.h"
#include "GameTables.h"
#include "TableWriter.h"
#include "TestFiles.h"
#include "VariableWriter.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioVariables.h"

/// Gives exactly these numbers.
inline CDraws Draws(std::vector<int> numbers) {
    return [numbers = std::move(numbers), next = std::size_t{0}]() mutable {
        EXPECT_LT(next, numbers.size()) << "too many draws";
        return next < numbers.size() ? numbers[next++] : 0;
    };
}
inline CDraws SeededDraws(std::uint32_t seed) {
    return [random = CrtRandom(seed)]() mutable { return random.Next(); };
}

class DungeonFixture : public testing::Test {
protected:
    DungeonFixture() {
        JoinGameSaveParts();
        JoinDataCharSaveParts();
    }
    void SetUp() override {
        AppFolders().data = AppFolders().install = folder.Root();
        folder.Put("tev/sarvel.var",
                   WriteVariableFile(ParseVariableSource(
                       "local nDungeonPlace\nlocal nDungeonMissionPlace\nlocal nDungeonMissionBlock\n"
                       "local nDungeonMissionExecNo\nlocal nDungeonQuestIndex\nlocal nDungeonQuestNo_01\n"
                       "local nDungeonQuestNo_02\nlocal nDungeonQuestNo_03\nlocal nDungeonQuestProgress_01\n"
                       "local nDungeonQuestProgress_02\nlocal nDungeonQuestProgress_03\nlocal nDungeonEnterTalk1\n"
                       "local nDungeonEnterTalk2\nlocal nDungeonEnterTalk3\nlocal nDungeonEnterChara1\n"
                       "local nDungeonEnterChara2\nlocal nDungeonEnterChara3\nlocal gcnDgnAreaOpen_N_Cp\n"
                       "local gcnDgnAreaOpen_H_Cp\nlocal gcnDgnAreaOpen_SH_Cp\nlocal nDungeonAllDead\n")));
        ASSERT_EQ(ScenarioVariablesInit(), S_OK);
        TheLocalSaveData().Initialize();
        CurrentGameState().GetSceneParam().Reset();
        DungeonRecord().Reset();
        TheQuestTables() = {};
    }
    void TearDown() override {
        GetCharInfoList().ReleaseAll();
        GetItemInfoCtrl().Reset();
        TheGameTables().items.Clear();
        TheGameTables().parties.ReleaseAll();
        TheQuestTables() = {};
        ScenarioVariablesRelease();
        ExitErrorReportShow();
        AppFolders() = {};
    }

    template <typename Record>
    void Put(const std::string& file, const std::vector<Record>& records) {
        folder.Put(file, MakeTable<Record>(records));
    }
    static std::int32_t& Value(std::u16string_view name) { return *ScenarioFindVariable(name); }

    TempFolder folder;
};
