#pragma once

#include "Game.h"

/// What the program asks of this game at its fixed points.
class CThisGame final : public CGame {
public:
    HRESULT InitOnMainThread() override;
    void Terminate() override;
    void ReleaseSaveData() override;
    HRESULT ResetSaveData() override;
};
