#include "GameSaveParts.h"

#include "AdvSaveData.h"
#include "DungeonSaveData.h"
#include "FieldMapSaveData.h"
#include "ShopSaveData.h"

namespace {

/// From a recovery point the script goes on at its label: it may have changed since.
void BecomeRecovery(CAdvSaveData& adventure) {
    if (adventure.restoreMode == AdvRestoreMode::Continue) {
        adventure.restoreMode = AdvRestoreMode::RecoveryPoint;
    }
}

}  // namespace

void JoinGameSaveParts() {
    SavePartJoin(AdventureSavePart, {.write = &CAdvSaveData::WriteChunk,
                                     .read = &CAdvSaveData::ReadChunk,
                                     .clear = &CAdvSaveData::Reset,
                                     .copy = &CAdvSaveData::CopyFrom,
                                     .becomeRecovery = &BecomeRecovery});
    SavePartJoin(FieldMapSavePart, {.write = &CFieldMapSaveData::Write,
                                    .read = &CFieldMapSaveData::Read,
                                    .clear = &CFieldMapSaveData::Reset,
                                    .copy = &CFieldMapSaveData::Copy});
    SavePartJoin(DungeonSavePart, {.write = &CDungeonSaveData::Write,
                                   .read = &CDungeonSaveData::Read,
                                   .clear = &CDungeonSaveData::Reset,
                                   // Going back in the story doesn't undo what was done in the dungeon.
                                   .copy = [](CDungeonSaveData&, const CDungeonSaveData&) { return S_OK; }});
    SavePartJoin(ShopSavePart, {.write = &Shop::CShopSaveData::Write,
                                .read = &Shop::CShopSaveData::Read,
                                .clear = &Shop::CShopSaveData::Reset,
                                .copy = &Shop::CShopSaveData::CopyFrom});
}
