#include "battlecommon/BattleObjects.h"

namespace {

std::unique_ptr<SBattleObjects> objects;

}  // namespace

SBattleObjects* FindBattleObjects() {
    return objects.get();
}

void CreateBattleObjects() {
    if (!objects) {
        objects = std::make_unique<SBattleObjects>();
    }
}

void ReleaseBattleObjects() {
    objects.reset();
}

CBattleCtrl& TheBattleCtrl() {
    return objects->ctrl;
}

CAdvTextInfoPack& TheBattleText() {
    return objects->text;
}
