#include "app/MosaicArea.h"

#include <algorithm>
#include <limits>

#include "app/ByteReader.h"
#include "app/Crc.h"
#include "app/Log.h"
#include "app/Tag.h"

namespace {

constexpr std::uint32_t Magic = MakeTag("MOZ0");

struct IndexEntry {
    MosaicShape::Type type;
    std::uint32_t offset;
    std::uint16_t crc;
};

std::int32_t Clamp(std::int64_t value) {
    using Limits = std::numeric_limits<std::int32_t>;
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(value, Limits::min(), Limits::max()));
}

std::uint16_t ReadCrc(ByteReader& reader) {
    const auto high = reader.Read<std::uint8_t>();
    return static_cast<std::uint16_t>(high << 8 | reader.Read<std::uint8_t>());
}

bool ReadIndex(ByteReader& reader, std::vector<IndexEntry>& entries) {
    const auto magic = reader.Read<std::uint32_t>();
    const auto count = reader.Read<std::uint32_t>();
    if (magic != Magic || count > MaxMosaicShapes) {
        return false;
    }
    for (std::uint32_t i = 0; i < count; ++i) {
        const auto type = reader.Read<std::uint8_t>();
        const auto offset = reader.Read<std::uint32_t>();
        if (type > static_cast<std::uint8_t>(MosaicShape::Type::Cornered)) {
            return false;
        }
        entries.push_back({static_cast<MosaicShape::Type>(type), offset, ReadCrc(reader)});
    }
    ReadCrc(reader);
    return reader.Ok();
}

bool ReadShape(ByteReader& reader, const IndexEntry& entry, std::vector<MosaicShape>& shapes) {
    reader.Seek(entry.offset);
    const std::span<const std::byte> record = reader.ReadBytes(4 * sizeof(std::int32_t));
    if (!reader.Ok() || Crc16Update(record.data(), record.size()) != entry.crc) {
        return false;
    }
    ByteReader fields(record);
    MosaicShape shape{.type = entry.type};
    for (std::int32_t* field : {&shape.a, &shape.b, &shape.c, &shape.d}) {
        *field = fields.Read<std::int32_t>();
    }
    shapes.push_back(shape);
    return shape.c >= 1 && shape.d >= 1;
}

bool ReadBlock(std::span<const std::byte> block, std::vector<MosaicShape>& shapes) {
    ByteReader reader(block);
    std::vector<IndexEntry> entries;
    if (!ReadIndex(reader, entries) || Crc16Update(block.data(), reader.Position()) != 0) {
        return false;
    }
    return std::all_of(entries.begin(), entries.end(),
                       [&](const IndexEntry& entry) { return ReadShape(reader, entry, shapes); });
}

}  // namespace

RECT MosaicShape::ToRect() const {
    const std::int64_t x = a, y = b, width = c, height = d;
    if (type == Type::Centred) {
        return {Clamp(x - width), Clamp(y - height), Clamp(x + width), Clamp(y + height)};
    }
    return {a, b, Clamp(x + width), Clamp(y + height)};
}

HRESULT ReadMosaicArea(std::span<const std::byte> block, std::vector<MosaicShape>& shapes) {
    shapes.clear();
    if (ReadBlock(block, shapes)) {
        return S_OK;
    }
    shapes.clear();
    return LogFail(E_FILE_CORRUPT);
}
