#include "app/CrtRand.h"

#include <gtest/gtest.h>

#include <thread>

TEST(CrtRand, DrawsItsKnownSequence) {
    std::thread([] {  // unseeded
        EXPECT_EQ(CrtRand(), 41);
        EXPECT_EQ(CrtRand(), 18467);
        CrtSrand(1);
        EXPECT_EQ(CrtRand(), 41);
    })
        .join();
}
