// The container of the game's music, effects and voices: an Ogg Vorbis stream, scrambled, behind a header with its
// length, loop points and key. Packs hold many of them. Readers and writers share what stands here.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

#include "app/File.h"
#include "base/Result.h"
#include "dx/VorbisReader.h"

namespace PelariFormat {

inline constexpr std::string_view StreamMagic = "PELARi";
inline constexpr std::string_view PackMagic = "PELARI";
inline constexpr std::uint32_t MagicTag = 0x001A1A00;
inline constexpr std::uint32_t HeaderTag = 0x0100A618;
inline constexpr std::int32_t Version = 0;

inline constexpr std::size_t MagicSize = 14;   ///< Magic, tag and version; a CRC follows, as behind each block.
inline constexpr std::size_t StreamSize = 32;  ///< Tag, total, loop start, loop end, key.
inline constexpr std::size_t PackSize = 6;     ///< Tag, entry count.
inline constexpr std::size_t EntrySize = 4;    ///< Offset from the pack's start.
inline constexpr std::size_t CrcSize = 2;
inline constexpr std::size_t PackTableStart = MagicSize + PackSize + 2 * CrcSize;

}  // namespace PelariFormat

/// Lengths and places in sample frames.
struct PelariStreamInfo {
    std::uint32_t loopStart = 0;
    std::uint32_t loopEnd = 0;  ///< 0: the end of the stream.
    VorbisReader::Key key{};
    std::int64_t payloadStart = 0;  ///< Where the Ogg stream begins in the file.

    bool HasLoop() const { return loopStart != 0 || loopEnd != 0; }
};

/// From the file's current position.
HRESULT PelariReadStreamHeader(IRFile& file, PelariStreamInfo& info);
HRESULT PelariReadPackHeader(IRFile& file, std::uint32_t& entryCount);
HRESULT PelariReadPackEntry(IRFile& file, std::uint32_t& offset);

/// Narrows the window from the whole pack to one entry, counted from 0. E_NOT_FOUND when there is none of that number.
HRESULT PelariOpenPackEntry(CPartialFile& pack, std::uint32_t entry);
HRESULT PelariOpenPackEntryFile(CPartialFile& file, const Path& pack, std::uint32_t entry);
