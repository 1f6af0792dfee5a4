#include <climits>
#include <cmath>

#include "ScriptTest.h"

using ScriptMath = ScriptTest;

TEST_F(ScriptMath, Operators) {
    const struct {
        const char* command;
        std::int32_t target, value, result;
    } cases[] = {
        {"set", 1, 2, 2},
        {"add", INT_MAX, 1, INT_MIN},
        {"subtract", INT_MIN, 1, INT_MAX},
        {"multiply", 0x10001, 0x10001, 0x20001},
        {"divide", -7, 2, -3},
        {"divide", 5, 0, 5},
        {"divide", INT_MIN, -1, INT_MIN},
        {"and", 12, 10, 8},
        {"or", 12, 10, 14},
        {"xor", 12, 10, 6},
    };
    for (const auto& row : cases) {
        Value(u"a") = row.target;
        Value(u"b") = row.value;
        Run(std::string(row.command) + " a, b\nyield\n");
        EXPECT_EQ(Value(u"a"), row.result) << row.command;

        for (const int rv : {0, 1, 2, 3}) {
            Value(u"a") = row.target;
            Value(u"rv") = rv;
            Run(std::string(row.command) + "-by-rv a, 77, b\nyield\n");
            if (rv != 1) {
                EXPECT_EQ(Value(u"a"), rv == 2 ? row.result : row.target) << row.command << " by " << rv;
            }
        }
    }
}

TEST_F(ScriptMath, BitsLieInTheVariablesThatFollowEachOther) {
    Run("set-bits 2, bits, 0, 31, 63\nclear-bits 1, bits, 31\nyield\n");
    EXPECT_EQ(Value(u"bits"), 1);
    EXPECT_EQ(Value(u"bits2"), INT_MIN);

    const struct {
        const char* test;
        std::int32_t rv;
    } cases[] = {
        {"test-all-bits 2, 5, bits, 0, 63", 5}, {"test-all-bits 2, 5, bits, 0, 1", -1}, {"test-all-bits 2, 5, bits", 5},
        {"test-any-bit 2, 5, bits, 1, 63", 5},  {"test-any-bit 2, 5, bits, 1, 2", -1},  {"test-any-bit 2, 5, bits", -1},
    };
    for (const auto& row : cases) {
        Run("set rv, -1\n" + std::string(row.test) + "\nyield\n");
        EXPECT_EQ(Value(u"rv"), row.rv) << row.test;
    }
}

TEST_F(ScriptMath, RandomNumbersStayBelowTheirLimit) {
    for (const int limit : {0, 1, 3, -3}) {
        for (int i = 0; i < 20; ++i) {
            Run("random " + std::to_string(limit) + "\nyield\n");
            EXPECT_GE(Value(u"rv"), 0);
            EXPECT_LT(Value(u"rv"), std::max(1, std::abs(limit)));
        }
    }
}
