// Fights of the sample that the computer plays with itself.
#include <filesystem>
#include <map>

#include "BattlePartyEso.h"
#include "SampleData.h"
#include "ScenarioAssembler.h"
#include "StagedBattle.h"
#include "TestDevice.h"
#include "TestFiles.h"
#include "battlecommon/BattleObjects.h"
#include "battlecommon/BattleTask.h"
#include "battlescript/BattleCall.h"
#include "text/Text.h"

namespace {

class SampleBattle : public SampleData {
protected:
    /// A copy that tests can damage and change.
    std::string CopyData() const {
        namespace fs = std::filesystem;
        const std::string data = ToUtf8(m_folder.Root()) + "data/";
        fs::copy(KESTROVA_SAMPLE_GAME "/data", data, fs::copy_options::recursive);
        AppFolders().data = FromUtf8(data);
        return data;
    }
    static void Fight() {
        constexpr int mostFrames = 3000;
        StagedBattle battle;
        TheInput.AddButtons(Button::FastForward, 0, 0, 0);
        ASSERT_EQ(battle.Start(u"The Drowned Watch", u"Low Tide"), S_OK);
        int frames = 0;
        while (battle.Frame(100) && frames < mostFrames) {
            TheGraphics.GetDevice()->SkipFrame();  // nobody looks
            ++frames;
        }
        TheInput = {};
        EXPECT_LT(frames, mostFrames);
        EXPECT_EQ(battle.param.result, BattleResult::Victory);
        EXPECT_GT(battle.param.phaseCount, 1u);
    }

    const TempFolder m_folder;
};

TEST_F(SampleBattle, TheComputerFightsItself) {
    Fight();
}

TEST_F(SampleBattle, GoesOnWithDamagedFightersAndTellsOfThemOnce) {
    static std::map<std::u16string, int> errors;
    const std::string good = ReadAll(FromUtf8(CopyData() + "bscp/fighter.eso"));
    std::string shifted = good;
    shifted.insert(good.size() / 8, "xyz");
    for (const std::string& damaged : {good.substr(0, 100), shifted}) {
        m_folder.Put("data/bscp/fighter.eso", damaged);
        errors.clear();
        LogSetHandler([](LogType type, const char16_t* text) {
            errors[text] += type == LogType::Error ? 1 : 0;
            return 0;
        });
        Fight();
        LogSetHandler(nullptr);
        for (const auto& [text, times] : errors) {
            EXPECT_LE(times, 1) << ToUtf8(text);
        }
    }
}

TEST_F(SampleBattle, WaitsForWhatItSaysItself) {
    CopyData();
    constexpr std::string_view script = "label EM_Start\ntext-waits-for-time 1\n一\n\n二\n\nfinish\n";
    m_folder.Put("data/bscp/BtlCom.bin", AssembleScenario(script, GetBattleCommandTable().Words(), {}));
    StagedBattle battle;
    ASSERT_EQ(battle.Start(u"The Drowned Watch", u"Low Tide"), S_OK);
    const std::vector<std::string> second{WideToMb(u"二")};
    int frames = 0, shown = 0;
    for (; frames < 100 && !BattleGetTaskSlot(BattleSlot::Stage); ++frames) {
        ASSERT_TRUE(battle.Frame(50));
        shown += TheBattleText().text.GetRecords() == second;
    }
    EXPECT_LT(frames, 100) << "nobody has to click";
    EXPECT_GE(shown, 250 / 50);
}

TEST_F(SampleBattle, FightersComeBackAfterTheCutInThatConcludesASkill) {
    CopyData();
    constexpr std::string_view script =
        "label WaitESO\nlabel DamageESO\nlabel DefenceSkillESO\nclip \"fighter.eso\", \"stand\", 1, 0, 0\nfinish\n"
        "label ActiveSkillESO\nlabel ActiveSkillFinESO\n"
        "clip \"fighter.eso\", \"strike\", 0, 1, 0, \"fighter.eso\", \"stand\", 1, 0, 0\nfinish\n"
        "label ConclusionESO\ncut-in-with \"fighter.eso\", \"speak\", \"body\", \"alicia\"\nfinish\n";
    m_folder.Put("data/bscp/Fighter.bin", AssembleScenario(script, GetBattleCommandTable().Words(), {}));
    StagedBattle battle;
    ASSERT_EQ(battle.Start(u"The Drowned Watch", u"Low Tide"), S_OK);
    int frames = 0;
    for (const bool isOver : {false, true}) {
        while (TCtrlChild_BattleCharESO_IsIdle() != isOver && ++frames < 1000) {
            TheGraphics.GetDevice()->SkipFrame();
            ASSERT_TRUE(battle.Frame(33));
        }
    }
    EXPECT_LT(frames, 1000);
    battle.Frame(33);
    const Pixels screen = ReadScreen(*TheGraphics.GetDevice());
    for (const POINT& fighter : {POINT{264, 377}, POINT{541, 352}}) {
        EXPECT_GT(screen.At(fighter.x, fighter.y).value >> 16 & 0xFF, 0x60u) << fighter.x;
    }
}

}  // namespace
