// The running program without its story: the sample's data, a screen, tasks and threads. One at a time.
#pragma once

#include "BenchScreen.h"

class BenchGame {
public:
    BenchGame();
    ~BenchGame();
    BenchGame(const BenchGame&) = delete;
    BenchGame& operator=(const BenchGame&) = delete;

    /// False without a drawing device or a sample game.
    bool IsReady() const { return m_isReady; }
    /// What a frame does, but for presenting it.
    static void Frame();

private:
    BenchScreen m_screen{TheGraphics};
    bool m_isReady = false;
};
