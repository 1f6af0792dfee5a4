// Chunks, the unit in which game state is saved: a header with tag, version, size and CRC, then the data, which may
// hold further chunks. Readers expect them in the order in which they were written; any other is a failure.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

#include "app/CheckedBlock.h"
#include "app/Tag.h"
#include "base/Result.h"
#include "files/File.h"

/// Every save and settings file begins with this; no CRC covers it in saves.
inline constexpr std::string_view SaveFileMagic = "BREXSarvel";
/// E_FILE_CORRUPT when the file goes on with anything else.
HRESULT ReadSaveFileMagic(File& file);

using SaveTag = std::uint32_t;  ///< Made with MakeTag.

struct SChunkHeader {
    static constexpr std::size_t StoredSize = 14;
    static constexpr std::uint32_t MaxDataSize = 0x10000000;

    SaveTag tag = 0;
    std::uint32_t version = 0;
    std::uint32_t size = 0;  ///< Of everything behind the header up to the end of the chunk.
};

/// Writes one chunk: Begin, the data, End.
class CSaveDataChunk {
public:
    HRESULT Begin(File& file, SaveTag tag, std::uint32_t version);
    /// Fills in the header and leaves the file behind the chunk. The chunk is closed even when this fails.
    HRESULT End();

private:
    File* m_file = nullptr;
    std::int64_t m_start = 0;
    SChunkHeader m_header;
};

/// E_BAD_CHUNK when the header's CRC is wrong. Tag and version are for the caller to judge.
HRESULT SaveDataReadChunkHeader(File& file, SaveTag& tag, std::uint32_t& version, std::uint32_t& size);
/// The same for a reader that wants this one chunk: another tag is E_FILE_CORRUPT, another version E_BAD_VERSION.
/// `end` receives where the chunk ends in the file.
HRESULT SaveDataOpenChunk(File& file, SaveTag tag, std::uint32_t version = 0, std::int64_t* end = nullptr);
