#include "battlecommon/BattleGauge.h"

#include <algorithm>

namespace {

constexpr std::int32_t GaugeWidth = 680;

/// Small shares have small numbers.
float GetNumberScale(float share) {
    return share >= 40 ? 1.0f : share < 10 ? 0.8f : 0.8f + (share - 10) * 30 / 100 / 100;
}

}  // namespace

HRESULT BattleDrawShares(const SBattleShares& gauge, float approval) {
    constexpr std::int32_t RoomForNumber = 34;
    if (!gauge.image || !gauge.digitImage) {
        return S_OK;
    }
    const std::int32_t other =
        std::clamp(static_cast<std::int32_t>((100 - approval) * GaugeWidth / 100), 0, GaugeWidth);
    struct SPart {
        std::int32_t x, width;
        float share;
        RECT source;
    };
    const SPart parts[] = {{gauge.x + other, GaugeWidth - other, approval, gauge.parts[0]},
                           {gauge.x, other, 100 - approval, gauge.parts[1]}};
    for (const SPart& part : parts) {
        const SBattleSprite bar{part.x, gauge.y, part.width, gauge.height, part.source, 0xFFFFFF, gauge.alpha};
        TRY(BattleDrawSprites(gauge.image, {&bar, 1}));
    }
    CNumberSprite number;
    number.SetGlyphs(gauge.digits);
    for (const SPart& part : parts) {
        if (part.width >= RoomForNumber) {
            TRY(number.DrawNumberScaled(TheBattleQuad, gauge.digitImage,
                                        {part.x + (part.width >> 1), gauge.y, gauge.alpha, NumberAlign::Centre},
                                        static_cast<std::int64_t>(part.share), GetNumberScale(part.share)));
        }
    }
    return S_OK;
}
