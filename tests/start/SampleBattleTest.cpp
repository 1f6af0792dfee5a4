// Fights of the sample that the computer plays with itself.
#include <filesystem>
#include <map>

#include "SampleData.h"
#include "StagedBattle.h"
#include "TestFiles.h"

namespace {

class SampleBattle : public SampleData {
protected:
    static void Fight() {
        constexpr int mostFrames = 3000;
        StagedBattle battle;
        TheInput.AddButtons(Button::FastForward, 0, 0, 0);
        ASSERT_EQ(battle.Start(u"The Drowned Watch", u"Low Tide"), S_OK);
        int frames = 0;
        while (battle.Frame(100) && frames < mostFrames) {
            ++frames;
        }
        TheInput = {};
        EXPECT_LT(frames, mostFrames);
        EXPECT_EQ(battle.param.result, BattleResult::Victory);
        EXPECT_GT(battle.param.phaseCount, 1u);
    }
};

TEST_F(SampleBattle, TheComputerFightsItself) {
    Fight();
}

TEST_F(SampleBattle, GoesOnWithDamagedFightersAndTellsOfThemOnce) {
    static std::map<std::u16string, int> errors;
    namespace fs = std::filesystem;
    const TempFolder folder;
    const std::string data = ToUtf8(folder.Root()) + "data/";
    fs::copy(KESTROVA_SAMPLE_GAME "/data", data, fs::copy_options::recursive);
    AppFolders().data = FromUtf8(data);
    const std::string good = ReadAll(FromUtf8(data + "bscp/fighter.eso"));
    std::string shifted = good;
    shifted.insert(good.size() / 8, "xyz");
    for (const std::string& damaged : {good.substr(0, 100), shifted}) {
        folder.Put("data/bscp/fighter.eso", damaged);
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

}  // namespace
