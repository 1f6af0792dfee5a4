// Movies and questions in the middle of the story.
#include <gtest/gtest.h>

#include "Journey.h"
#include "MovieWriter.h"

namespace {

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
    journey.TellStory(R"(
        movie 7, 0
        ask "Was it\nwhite?", "Yes", "No"
        if rv == 0 jump unseen
        movie 7, 1
        movie 8, 1
        label unseen
        wait 60000, 0
    )");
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
