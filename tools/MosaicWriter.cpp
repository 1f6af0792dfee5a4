#include "MosaicWriter.h"

#include "app/ByteWriter.h"

std::vector<std::byte> MakeMosaicBlock(std::span<const MosaicShape> shapes) {
    constexpr std::size_t IndexEntrySize = 7;
    constexpr std::size_t RecordSize = 16;
    const std::size_t recordsStart = 8 + IndexEntrySize * shapes.size() + 2;

    ByteWriter block, records;
    block.WriteText("MOZ0");
    block.Write(static_cast<std::uint32_t>(shapes.size()));
    for (const MosaicShape& shape : shapes) {
        const std::size_t offset = records.Size();
        for (const std::int32_t value : {shape.a, shape.b, shape.c, shape.d}) {
            records.Write(value);
        }
        const std::uint16_t crc = Crc16Update(records.Data().data() + offset, RecordSize);
        block.Write(shape.type);
        block.Write(static_cast<std::uint32_t>(recordsStart + offset));
        block.Write(static_cast<std::uint8_t>(crc >> 8));
        block.Write(static_cast<std::uint8_t>(crc));
    }
    block.WriteCrc();
    block.WriteBytes(records.Data());
    return block.Take();
}
