#pragma once

#include "Game.h"

/// What this game does at the points where the program calls CGame.
class CThisGame final : public CGame {
public:
    HRESULT InitOnMainThread() override;
    HRESULT InitOnJobThread(IThreadJobHandlerInterface& handler) override;
    void Terminate() override;
    HRESULT SetupSaveData() override;
    void ReleaseSaveData() override;
    HRESULT ResetSaveData() override;
    HRESULT RestoreSaveData(int slot) override;
    HRESULT ClearRestoreInfo() override;
    void OnAdventureEnd() override;
};
