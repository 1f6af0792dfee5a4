// Runs small scripts of battles, beside a fight that stands still.
#pragma once

#include "../SkillFixture.h"
#include "ScriptTest.h"
#include "battlecommon/BattleObjects.h"
#include "battlecommon/BattleParam.h"
#include "battlescript/BattleCall.h"

class BattleScriptTest : public ScriptTest {
protected:
    void SetUp() override {
        ScriptTest::SetUp();
        CreateBattleObjects();
        SetBattleParam(&param);
    }
    void TearDown() override {
        script.Release();
        ReleaseBattleObjects();
        SetBattleParam(nullptr);
        ScriptTest::TearDown();
    }

    void Put(const std::string& name, std::string_view source) {
        folder.Put("data/bscp/" + name + ".bin", AssembleScenario(source, GetBattleCommandTable().Words(), variables));
    }
    void Load(std::string_view source) {
        Put("Script" + std::to_string(++scripts), source);
        ASSERT_EQ(script.Load(FromUtf8("Script" + std::to_string(scripts))), S_OK);
    }
    HRESULT Run(std::u16string_view label = {}) { return script.Run(*task, work, label); }
    /// Runs a script without a label from its beginning.
    HRESULT RunLines(const std::string& lines) {
        Load("label start\n" + lines + "\nfinish\n");
        return Run(u"start");
    }

    CBattleParam param;
    CWork_Battle work;
    CBattleScript script;
};
