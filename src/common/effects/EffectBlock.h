// The parameters of an effect as saves hold them: a tag, the fields, a CRC. Each record lists its fields once, in a
// function that hands them to its argument.
#pragma once

#include <array>
#include <type_traits>

#include "app/ByteReader.h"
#include "app/Log.h"
#include "app/SaveDataChunk.h"

template <typename Param>
void WriteEffectFields(ByteWriter& out, const Param& param) {
    Param::ForEachField(param, [&out](const auto& field) { out.Write(field); });
}
template <typename Param>
void ReadEffectFields(ByteReader& in, Param& param) {
    Param::ForEachField(param, [&in](auto& field) {
        using Field = std::remove_reference_t<decltype(field)>;
        if constexpr (std::is_same_v<Field, bool>) {
            field = in.Read<std::uint8_t>() != 0;
        } else {
            field = in.Read<Field>();
        }
    });
}

template <typename Param>
HRESULT WriteEffectBlock(File& file, SaveTag tag, const Param& param) {
    ByteWriter out;
    out.Write(tag);
    WriteEffectFields(out, param);
    return WriteCheckedBlock(file, out);
}

/// A damaged block leaves the record alone.
template <typename Param>
HRESULT ReadEffectBlock(File& file, SaveTag tag, Param& param) {
    Param read;
    std::size_t size = sizeof(tag);
    Param::ForEachField(read, [&size](const auto& field) { size += sizeof(field); });
    std::vector<std::byte> block(size);
    TRY(ReadCheckedBlock(file, block));

    ByteReader in(block);
    if (in.Read<SaveTag>() != tag) {
        return LogFail(E_FILE_CORRUPT);
    }
    ReadEffectFields(in, read);
    param = read;
    return S_OK;
}
