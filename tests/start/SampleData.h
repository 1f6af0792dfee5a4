// The running program's data: save parts, variables and tables of the sample game.
#pragma once

#include "AppFolders.h"
#include "DataChar.h"
#include "DungeonQuests.h"
#include "GameTables.h"
#include "SaveParts.h"
#include "TestGraphics.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "skillinfo/AbilityTrees.h"

class SampleData : public GraphicsFixture {
protected:
    static void SetUpTestSuite() { JoinSaveParts(); }
    void SetUp() override {
        GraphicsFixture::SetUp();
        AppFolders().data = FromUtf8(KESTROVA_SAMPLE_GAME) + u"/data/";
        ASSERT_EQ(ScenarioVariablesInit(), S_OK);
        ASSERT_EQ(LoadDataChar(), S_OK);
        ASSERT_EQ(LoadAbilityTrees(), S_OK);
        ASSERT_EQ(DungeonQuestTablesLoad(), S_OK);
        ASSERT_EQ(TheLocalSaveData().Initialize(), S_OK);
    }
    void TearDown() override {
        TheLocalSaveData().Reset();
        ReleaseDataChar();
        ScenarioVariablesRelease();
        AppFolders() = {};
        GraphicsFixture::TearDown();
    }
};
