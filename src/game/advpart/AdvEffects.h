// Effects that a save remembers: they run on after loading.
#pragma once

#include "AdvSaveData.h"
#include "EffectBlock.h"

/// While it runs; `record.effects[effect].active` becomes false with its end.
template <typename Param>
void RememberEffect(CAdvSaveData& record, CAdvSaveData::Effect effect, std::int32_t drawPriority, const Param& param) {
    ByteWriter out;
    WriteEffectFields(out, param);
    record.effects.at(effect) = {.active = true, .drawPriority = drawPriority, .parameters = out.Take()};
}

/// What the save remembers, which has the size of its block.
template <typename Param>
Param RecallEffect(const SAdvSavedEffect& effect) {
    Param param;
    ByteReader in(effect.parameters);
    ReadEffectFields(in, param);
    return param;
}
