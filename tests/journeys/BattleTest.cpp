// Battles that the story starts, from its command to the next line.
#include <gtest/gtest.h>

#include "Journey.h"

namespace {

/// The story tells how the battle ended: it then asks for enemies whom nobody knows.
std::string Fight(std::string_view party, std::string_view battle) {
    std::string story = "heroines-create\n" + std::string(party) + "set a, 50\nbattle " + std::string(battle) +
                        "\nif rv == 0 jump won\nif rv == 1 jump lost\njump drawn\n";
    for (const char* const outcome : {"won", "lost", "drawn"}) {
        story += std::string("label ") + outcome + "\nbattle 0, 9, 0, 1, 0, 100, 100, 25, 25, 25, 25, \"" + outcome +
                 "\", 1, a, -1\nwait 1000000, 0\n";
    }
    return story;
}

/// With what is chosen already: "fight" in the command menu, then "do it" for who is in front.
std::string FightOn(int rounds) {
    std::string script;
    for (int i = 0; i < rounds; ++i) {
        script += "+60 click 724 576\n+15 click 330 576\n";
    }
    return script;
}

struct Case {
    const char* name;
    std::string_view battle;
    int rounds;
    std::u16string_view outcome;
};
const Case Cases[] = {
    {"ToVictory", R"(0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, "Rats in the Reeds", 1, a, -1)", 60, u"\"won\""},
    {"UntilItTakesTooLong", R"(0, 1, 0, 1, 0, 100, 100, 25, 25, 25, 25, "The Drowned Watch", 1, a, -1)", 26,
     u"\"drawn\""},
};

class Battle : public testing::TestWithParam<Case> {};

TEST_P(Battle, GoesOnWithTheStory) {
    Journey journey;
    journey.TellStory(Fight("party-join 0\n", GetParam().battle));
    EXPECT_EQ(journey.Run(ToStory + FightOn(GetParam().rounds) + "+1 quit\n"), 0) << journey.Output();
    EXPECT_TRUE(journey.LogHas(GetParam().outcome));
}

INSTANTIATE_TEST_SUITE_P(All, Battle, testing::ValuesIn(Cases), [](const auto& each) { return each.param.name; });

}  // namespace
