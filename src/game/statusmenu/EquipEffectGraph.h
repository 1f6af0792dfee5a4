// Rows that name a value and what is added to it.
#pragma once

#include "directgraphics/GsSprite.h"

/// `kind` is that of an ability's level: 0 HP, 1 to 5 the status values, 6 the first two, 7 the next two, 8 all five.
/// The batch must have the common sheet as its texture.
HRESULT DrawEffectRow(CGsSprite& sprites, POINT at, std::int32_t kind, std::int32_t amount);
