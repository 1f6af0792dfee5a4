// The panel of the portal room: on which floor the party begins.
#pragma once

#include <cstdint>
#include <vector>

#include "EffectTask.h"

struct SFloorSelect {
    std::int32_t place = 1;                  ///< 1 to 4.
    std::int32_t highestFloor = 1;           ///< The player chooses in steps of five floors.
    std::vector<std::int32_t> warpPoints{};  ///< Or only these.
    bool mustGo = false;                     ///< It can't be cancelled.
};

struct SFloorSelectResult {
    bool isDone = false;
    bool isAccepted = false;
    std::int32_t floor = 1;
};

/// A slot that still holds a panel shows that one again, as the player left it.
HRESULT FloorSelectCreate(const SEffectPlace& place, const SFloorSelect& choice);
HRESULT FloorSelectGetResult(const CTaskInfo* task, SFloorSelectResult& result);
