// The story's time as the map shows it: the date in the upper left, and beside it a gauge and a second number.
#pragma once

#include <cstdint>
#include <string>

#include "FieldMapSaveData.h"
#include "directgraphics/GsSprite.h"

/// The title of saves that are made on the map.
std::u16string FieldMapFormatSaveTitle(const CFieldMapSaveData& record);

HRESULT FieldMapDrawDate(CGsSprite& sprites, const CVTexture& atlas, const CFieldMapSaveData& record);
/// The gauge shows `value`, which may still be on its way to the record's. `flash` lights it up, 0 to 255.
HRESULT FieldMapDrawGauge(CGsSprite& sprites, const CVTexture& atlas, const CFieldMapSaveData& record,
                          std::int32_t value, std::uint16_t flash);
