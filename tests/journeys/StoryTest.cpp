// From the start to the end of the sample game's story, and back.
#include <gtest/gtest.h>

#include "Journey.h"
#include "text/Text.h"

namespace {

TEST(Story, PlaysToItsEndAndReturnsToTheTitle) {
    Journey journey;
    ASSERT_EQ(journey.Run("15 screenshot wait.png\n"
                          "100 screenshot logo.png\n"
                          "240 screenshot title.png\n"
                          "+1 click 600 410\n"
                          "+700 screenshot again.png\n"
                          "+1 click 600 480\n"),
              0)
        << journey.Output();
    EXPECT_EQ(journey.Errors(), std::vector<std::u16string>());
    EXPECT_EQ(ReadAll(journey.File("title.png")), ReadAll(journey.File("again.png")));
}

}  // namespace
