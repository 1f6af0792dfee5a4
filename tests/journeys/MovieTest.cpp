// Movies and questions in the middle of the story.
#include <gtest/gtest.h>

#include "Journey.h"
#include "MovieWriter.h"
#include "ScenarioAssembler.h"
#include "VariableWriter.h"
#include "scenariocontrol/ScriptCommandTable.h"
#include "scenariocontrol/ScriptMath.h"
#include "scenariocontrol/ScriptStd.h"

namespace {

// Only the words of the story's own commands count here.
HRESULT Movie(ScriptCall& /*call*/, std::int32_t /*number*/, bool /*isSkippable*/) {
    return E_FAIL;
}
HRESULT Ask(ScriptCall& /*call*/, const std::u16string& /*text*/, const std::optional<std::u16string>& /*yes*/,
            const std::optional<std::u16string>& /*no*/) {
    return E_FAIL;
}
constexpr ScriptCommand StoryCommands[] = {Command<Movie>(173, "movie"), Command<Ask>(295, "ask")};

std::string Assemble(std::string_view source) {
    CScriptCommandTable commands;
    for (const std::span<const ScriptCommand> family :
         {ScriptStdCommands(), ScriptMathCommands(), std::span<const ScriptCommand>(StoryCommands)}) {
        commands.Add(family);
    }
    return Text(AssembleScenario(source, commands.Words(), ParseVariableSource("local rv\n")));
}

/// Two seconds: green, then white.
std::string MakeMovie() {
    const TempFolder folder;
    const Path file = folder.Root() + u"movie";
    WriteMovie(std::filesystem::path(file), {.size = {800, 600},
                                             .picturesPerSecond = 5,
                                             .seconds = 2,
                                             .pictureAt =
                                                 [](double time) {
                                                     return Picture(800, 600, [time](int, int) {
                                                         return D3DCOLOR{time < 0.99 ? 0xFF00C000 : 0xFFFFFFFF};
                                                     });
                                                 },
                                             .sampleAt = {}});
    return ReadAll(file);
}

TEST(Movie, PlaysIsSkippedOrMissingAndTheStoryGoesOn) {
    Journey journey;
    journey.ChangeData("data/mv0007.bin", MakeMovie());
    journey.ChangeData("data/tev/main2.bin", Assemble(R"(
        movie 7, 0
        ask "Was it\nwhite?", "Yes", "No"
        if rv == 0 jump unseen
        movie 7, 1
        movie 8, 1
        label unseen
        wait 60000, 0
    )"));
    ASSERT_EQ(journey.Run("until title\n"
                          "+60 press Enter\n"
                          "until story\n"
                          "+15 press Enter\n"  // not this one
                          "+1 screenshot green.png\n"
                          "+1 fullscreen\n"
                          "+60 screenshot white.png\n"
                          "+1 fullscreen\n"
                          "+80 screenshot question.png\n"
                          "+1 press Enter\n"
                          "+20 screenshot again.png\n"
                          "+1 click 400 300\n"
                          "until log 無法開啟動畫檔案。略過播放。\n"
                          "+5 screenshot end.png\n"),
              0)
        << journey.Output();
    const auto pixel = [&](std::string_view name) { return journey.GetScreenshot(name).At(799, 400); };
    EXPECT_NEAR(pixel("green.png").Green(), 0xC0, 3);
    EXPECT_LT(pixel("green.png").Red(), 4);
    EXPECT_GT(pixel("white.png").Red(), 250);
    EXPECT_EQ(pixel("question.png").value, 0xFF000000);
    EXPECT_NE(journey.GetScreenshot("question.png").At(400, 230).value, 0xFF000000);
    EXPECT_NEAR(pixel("again.png").Green(), 0xC0, 3);
    EXPECT_EQ(pixel("end.png").value, 0xFF000000);
}

}  // namespace
