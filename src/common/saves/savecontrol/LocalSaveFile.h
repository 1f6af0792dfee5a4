// Slot files: a head that save screens read quickly, a small picture, the game state, and a fingerprint of all of it.
#pragma once

#include "base/Result.h"
#include "files/File.h"
#include "savecontrol/LocalSaveHeader.h"

class CSSurface;
class ILocalSaveData;

/// Puts together what the file is to hold. Without a picture the data's own is taken.
HRESULT LocalSavePackFile(const SLocalSaveHeader& header, CSSurface* thumbnail, ILocalSaveData& data,
                          std::vector<std::byte>& content);
/// The fingerprint isn't checked. After a failure the header is as it was; the data may be partly replaced.
HRESULT LocalSaveReadFile(const Path& path, SLocalSaveHeader& header, ILocalSaveData& data);
/// Reads what is the same in two saves only if both stand at the same place of the same game. The picture is left out:
/// it may be that of an earlier quick or automatic save.
HRESULT LocalSaveReadForComparison(const Path& path, std::vector<std::byte>& game);
/// Checks the fingerprint, then the head.
HRESULT LocalSaveVerifyFile(const Path& path);

/// From the start of the file. It stands before the picture afterwards; `bodyOffset` may be null. After a failure the
/// header is as it was. E_FILE_CORRUPT for a damaged head, E_BAD_VERSION for another version's.
HRESULT LocalSaveReadHeader(File& file, SLocalSaveHeader& header, std::uint32_t* bodyOffset = nullptr);
