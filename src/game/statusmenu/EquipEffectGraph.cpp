#include "EquipEffectGraph.h"

#include "AbilityArt.h"

HRESULT DrawEffectRow(CGsSprite& sprites, POINT at, std::int32_t kind, std::int32_t amount) {
    using namespace StatusMenuArt::Abilities;
    if (kind < 0 || kind >= EffectCount) {
        return S_OK;
    }
    const RECT name = Effect(kind);
    TRY(sprites.AddSimple(at.x, at.y, name));
    return GsSpriteDrawNumber(sprites, at.x + name.Width() + 4, at.y, White, 255, Digits, GsNumberLeft | GsNumberPlus,
                              amount);
}
