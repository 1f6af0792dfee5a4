#include "TextFlow.h"

#include <gtest/gtest.h>

// What the player does and wants, and what becomes of a page: whether the rest of it appears at once, whether it then
// waits for him, and whether its voice is heard.
TEST(TextFlow, PagesWaitForThePlayerUnlessHeIsInAHurry) {
    struct Case {
        const char* name;
        STextFlow flow;
        bool finishes, waits, speaks;
    };
    const Case cases[] = {
        {"he only reads", {}, false, true, true},
        {"he clicks", {.input = true}, true, true, true},
        {"he clicks on a system button", {.input = true, .trayTook = true}, false, true, true},
        {"he has clicked the animation before it away", {.isHurried = true}, true, true, false},
        {"he wants text at once", {.isInstant = true}, true, true, true},
        {"he reads automatically", {.autoMode = true}, false, false, true},
        {"he holds the fast-forward key", {.skipKey = true, .input = true}, true, false, false},
        {"he holds it over new text", {.skipKey = true, .input = true, .canSkip = false}, true, false, false},
        {"he skips", {.skipMode = true}, true, false, false},
        {"he skips and presses a system button", {.skipMode = true, .trayTook = true}, true, false, false},
        {"skipping has come to new text", {.skipMode = true, .canSkip = false}, true, false, true},
        {"the dungeon talks", {.autoMode = true, .inDungeon = true}, false, false, true},
        {"he clicks while it talks", {.input = true, .inDungeon = true}, false, false, true},
        {"he holds the fast-forward key while it talks", {.skipKey = true, .inDungeon = true}, true, false, false},
        {"he wants text at once while it talks", {.isInstant = true, .inDungeon = true}, false, false, true},
        {"the dungeon lets its text pass", {.inDungeon = true, .passes = true}, true, false, false},
        {"the script doesn't wait for him", {.neverWaits = true}, false, false, true},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(TextIsFinished(c.flow), c.finishes) << c.name;
        EXPECT_EQ(!TextGoesOn(c.flow), c.waits) << c.name;
        EXPECT_EQ(TextIsSpoken(c.flow), c.speaks) << c.name;
    }
}
