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
                 "\", 1, a, -1\nto-title\n";
    }
    return story;
}

struct Case {
    const char* name;
    std::string_view party;
    std::string_view battle;
    std::string_view outcome;
};
constexpr std::string_view Alone = "party-join 0\n", Both = "party-join 0\nparty-join 1\n";
const Case Cases[] = {
    {"PlayerFirst", Alone, R"(0, 20, 0, 1, 0, 100, 100, 25, 25, 25, 25, "Rats in the Reeds", 1, a, -1)", "won"},
    {"EnemyFirst", Both, R"(0, 20, 1, 1, 0, 100, 100, 25, 25, 25, 25, "Rats in the Reeds", 1, a, -1)", "won"},
    {"TooStrong", Alone, R"(0, 40, 3, 1, 0, 100, 100, 25, 25, 25, 25, "The Drowned Watch", 1, a, -1)", "lost"},
    {"TooLong", Alone, R"(1, 1, 0, 1, 0, 100, 100, 25, 25, 25, 25, "The Drowned Watch", 1, a, -1)", "drawn"},
};

class Battle : public testing::TestWithParam<Case> {};

TEST_P(Battle, GoesOnWithTheStory) {
    Journey journey;
    journey.TellStory(Fight(GetParam().party, GetParam().battle));
    const std::string outcome = "\"" + std::string(GetParam().outcome) + "\"";
    EXPECT_EQ(journey.Run(ToStory + "until log " + outcome + "\n+1 quit\n"), 0);
}

INSTANTIATE_TEST_SUITE_P(All, Battle, testing::ValuesIn(Cases), [](const auto& each) { return each.param.name; });

}  // namespace
