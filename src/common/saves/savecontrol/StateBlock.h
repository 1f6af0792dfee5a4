// What the saved states of the stage and of the sounds are made of: blocks with a tag in front and their CRC behind, in
// a chunk of their own.
#pragma once

#include <cstddef>
#include <span>
#include <string_view>
#include <vector>

#include "app/ByteReader.h"
#include "app/ByteWriter.h"
#include "base/Result.h"
#include "files/File.h"

inline constexpr std::string_view StatePresetsTag = "AdPr";
inline constexpr std::string_view StateObjectsTag = "AdvO";
inline constexpr std::string_view StateObjectTag = "OBJC";
inline constexpr std::string_view StateModuleTag = "OMod";
inline constexpr std::string_view StateModuleBodyTag = "Modl";

/// How many bytes the file still has: no size from a file is believed beyond that.
HRESULT GetBytesLeft(const File& file, std::uint64_t& left);

/// The next block without its CRC. `size` includes the tag. A wrong tag or CRC fails `in`.
ByteReader ReadStateBlock(ByteReader& in, std::string_view tag, std::size_t size);

/// The head of a list: how many objects follow.
void WriteStateListHead(ByteWriter& out, std::string_view tag, std::size_t count);
std::uint32_t ReadStateListHead(ByteReader& in, std::string_view tag);

HRESULT WriteStateChunk(File& file, std::span<const std::byte> state);
/// E_FILE_CORRUPT when it is damaged; `state` then stays as it was.
HRESULT ReadStateChunk(const File& file, std::vector<std::byte>& state);
