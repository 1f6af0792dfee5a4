// Chunks whose header tells the size of what follows.
#pragma once

#include <cstdint>

#include "app/File.h"

/// Writes a chunk around whatever is written to the file between Begin and End.
class CDataChunk {
public:
    /// Ends a chunk that is still open.
    HRESULT Begin(const File& file);
    HRESULT Begin(IRFile& file) { return Begin(file.GetHandle()); }
    /// Fills in the size. S_FALSE without an open chunk.
    HRESULT End();

    /// E_FILE_CORRUPT when no intact header stands at the file's position; behind it stands the payload.
    static HRESULT ReadHeader(const File& file, std::uint32_t& size);
    static HRESULT WriteHeader(const File& file, std::uint32_t size);

private:
    File m_file;  // a duplicate, closed while no chunk is open
    std::int64_t m_start = -1;
};
