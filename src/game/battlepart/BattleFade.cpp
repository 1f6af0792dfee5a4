#include <algorithm>
#include <array>

#include "BattlePlaneFilter.h"

namespace {

constexpr std::array Planes{BattleSlot::PlaneFront, BattleSlot::PlaneMiddle, BattleSlot::PlaneBehind};

bool Covers(BattleSlot plane) {
    return BattleGetTaskSlot(plane) && TCtrlChild_BattlePlaneFilter_GetState(plane) == PlaneState::Covered &&
           TCtrlChild_BattlePlaneFilter_IsIdle(plane);
}

}  // namespace

void BattleFadeFillAll() {
    const auto covering = std::ranges::find_if(Planes, Covers);
    if (covering == Planes.end()) {
        return;
    }
    for (auto behind = covering + 1; behind != Planes.end(); ++behind) {
        MayFail(TCtrlChild_BattlePlaneFilter_Set(*behind, PlaneState::Clear));
    }
}

HRESULT BattleFadeCall(const std::function<HRESULT(BattleSlot plane)>& fade) {
    const auto covering = std::ranges::find_if(Planes, Covers);
    if (covering == Planes.end()) {
        return S_OK;
    }
    BattleFadeFillAll();
    return fade(*covering);
}
