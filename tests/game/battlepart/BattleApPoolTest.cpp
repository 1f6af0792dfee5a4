#include "battlecommon/BattleApPool.h"

#include <gtest/gtest.h>

#include "battlecommon/BattleChar.h"

TEST(BattleApPool, PaysWhatIsConfirmed) {
    struct Case {
        const char* what;
        int turnsBefore;
        std::int32_t amount;
        bool confirmed;
        std::int32_t expected;
    };
    const Case cases[] = {
        {"three of five", 2, 3, true, 5},
        {"only planned", 2, 5, false, 5},
        {"all", 2, 5, true, 4},
        {"all of the first turn", 1, 4, true, 4},
    };
    for (const Case& each : cases) {
        CBattleChar character;
        CBattleApPool pool;
        for (int turn = 0; turn < each.turnsBefore; ++turn) {
            pool.StartTurn();
        }
        EXPECT_EQ(pool.Reserve(each.amount, &character), S_OK) << each.what;
        if (each.confirmed) {
            pool.Confirm(&character);
        }
        pool.StartTurn();
        EXPECT_EQ(pool.GetTotal(), each.expected) << each.what;
        EXPECT_EQ(pool.GetFree(), each.expected) << each.what;
    }
}

TEST(BattleApPool, KnowsWhosePointIsWhose) {
    std::array<CBattleChar, 5> characters;
    CBattleApPool pool;
    pool.StartTurn();
    pool.StartTurn();
    EXPECT_EQ(pool.Reserve(6, &characters[0]), S_FALSE);
    EXPECT_EQ(pool.Reserve(2, &characters[0]), S_OK);
    EXPECT_EQ(pool.Reserve(1, nullptr), S_OK) << "a change of the line-up is confirmed at once";
    EXPECT_EQ(pool.Reserve(1, &characters[1]), S_OK);
    EXPECT_EQ(pool.GetAt(1)->owner, &characters[0]);
    EXPECT_TRUE(pool.GetAt(2)->confirmed);
    EXPECT_EQ(pool.GetAt(3)->owner, &characters[1]);
    EXPECT_EQ(pool.GetAt(4), nullptr);
    EXPECT_EQ(pool.GetAt(-1), nullptr);
    EXPECT_EQ(pool.Find(&characters[1], false).before, 3);
    EXPECT_EQ(pool.Find(&characters[1], true).before, 2);
    EXPECT_EQ(pool.Find(&characters[2], true).amount, 0);

    pool.Cancel(&characters[0]);
    EXPECT_EQ(pool.GetFree(), 3);
    EXPECT_EQ(pool.Reserve(0, &characters[2]), S_OK);
    EXPECT_EQ(pool.Reserve(0, &characters[3]), S_OK);
    EXPECT_EQ(pool.Reserve(0, &characters[4]), S_OK);
    EXPECT_EQ(pool.Reserve(0, &characters[0]), E_FAIL);
}
