#include "ThisGame.h"

#include "savecontrol/LocalSaveData.h"

void CThisGame::ReleaseSaveData() {
    TheLocalSaveData().Reset();
}

HRESULT CThisGame::ResetSaveData() {
    return TheLocalSaveData().Initialize();
}
