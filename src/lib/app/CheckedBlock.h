// Blocks of a file that are followed by their CRC.
#pragma once

#include <cstddef>
#include <span>

#include "app/ByteWriter.h"
#include "app/File.h"
#include "base/Result.h"
#include "files/File.h"

/// Whether a reader's failure means that the file is damaged. One that can't be read for another reason may be intact.
bool IsDamage(HRESULT hr);

/// Reads a block of known size and the CRC behind it; `damaged` is the result when they don't match.
HRESULT ReadCheckedBlock(IRFile& file, std::span<std::byte> block, HRESULT damaged = E_FILE_CORRUPT);
HRESULT ReadCheckedBlock(const File& file, std::span<std::byte> block, HRESULT damaged = E_FILE_CORRUPT);
/// Appends the CRC to the block and writes both.
HRESULT WriteCheckedBlock(const File& file, ByteWriter& block);
