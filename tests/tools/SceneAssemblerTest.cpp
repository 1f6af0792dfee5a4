#include "SceneAssembler.h"

#include <gtest/gtest.h>

#include <stdexcept>

TEST(SceneAssembler, NamesTheLineOfAMistake) {
    const std::u16string pictures[] = {u"a.png"};
    const std::pair<const char*, const char*> cases[] = {
        {"material m\n\nmesh a\n box stone\n", "4: there is no material \"stone\""},
        {"material m picture a.png second b.png\n", "1: there is no picture \"b.png\""},
        {"object a mesh b # too early\nmesh a\n", "1: there is no mesh \"b\""},
        {"mesh a\nmesh a\n", "2: there is another mesh of this name"},
        {"light sun diffuse 1 2 300\n", "1: a number from 0 to 255 belongs here"},
        {"fog haze start near\n", "1: \"near\" is no number"},
        {"material m shiny\n", "1: \"shiny\" isn't known here"},
        {"material m\n jump 1\n", "2: \"jump\" isn't known here"},
        {"material m\n track 3\n", "2: there are tracks from 1 to 2"},
        {"light sun\n box m\n", "2: nothing stands above that has parts"},
        {"mesh a\n heights m rows 1 2 / 3 4 / 5\n", "2: rows of heights are of one length"},
    };
    for (const auto& [text, expected] : cases) {
        try {
            AssembleScene(text, pictures);
            ADD_FAILURE() << text;
        } catch (const std::runtime_error& mistake) {
            EXPECT_STREQ(mistake.what(), expected);
        }
    }
}
