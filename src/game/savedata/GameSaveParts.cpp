#include "GameSaveParts.h"

#include "AdvSaveData.h"
#include "CharSaveData.h"
#include "DungeonSaveData.h"
#include "FieldMapSaveData.h"
#include "ShopSaveData.h"
#include "StdPartySaveData.h"

namespace {

/// A script that has changed since the recovery point goes on at its label.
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
    SavePartJoin(CharactersSavePart, {.write = &CEmptyCharSaveData::Write,
                                      .read = &CEmptyCharSaveData::Read,
                                      .clear = [](CEmptyCharSaveData&) {},
                                      .copy = [](CEmptyCharSaveData&, const CEmptyCharSaveData&) { return S_OK; }});
    SavePartJoin(PartySavePart, {.write = &CStdPartySaveData::Write,
                                 .read = &CStdPartySaveData::Read,
                                 .clear = &CStdPartySaveData::Clear,
                                 .copy = &CStdPartySaveData::CopyFrom});
    SavePartJoin(ShopSavePart, {.write = &Shop::CShopSaveData::Write,
                                .read = &Shop::CShopSaveData::Read,
                                .clear = &Shop::CShopSaveData::Reset,
                                .copy = &Shop::CShopSaveData::CopyFrom});
}
