// The game's data files, by archive and entry name: u"gd.arc" and u"logo.png". A loose file in the folder named after
// the archive (gd\logo.png) wins over the archive's entry. Any thread.
#pragma once

#include <cstdint>
#include <string_view>

#include "app/File.h"

/// The window that loaders read a data file through.
class CArchiveReader : public CPartialFile {
public:
    /// To read on when the window is gone. Shares its position.
    HRESULT DuplicateHandle(File& out);
};

/// Opens the window over exactly the file's data, at its start. `fromArchive` may be null.
HRESULT OpenDataFile(CPartialFile& window, std::u16string_view archive, std::u16string_view entry,
                     bool* fromArchive = nullptr);
/// For callers that find the content damaged: if `hr` ends the game, the player reads which file it was. Returns `hr`.
HRESULT NameDataFile(HRESULT hr, std::u16string_view archive, std::u16string_view entry);
/// By the entry's place in the archive, from 0. The archive must exist even where the loose file is taken.
HRESULT OpenDataFileByIndex(CPartialFile& window, std::u16string_view archive, std::uint32_t number,
                            bool* fromArchive = nullptr);
/// E_NOT_FOUND when there is none, which is not logged.
HRESULT DataFileExists(std::u16string_view archive, std::u16string_view entry, bool* fromArchive = nullptr);

/// A file that always lies loose, in a folder below the data folder. E_NOT_FOUND when there is none, which is not
/// logged.
HRESULT OpenLooseDataFile(CPartialFile& window, std::u16string_view folder, std::u16string_view name);
/// A file outside of archives, by its whole path.
HRESULT OpenLooseFile(const Path& path, CPartialFile& window);

/// Completes the path of a definition file: ".dtax" (text) when that exists, else ".bin" (binary).
HRESULT ResolveDataExt(Path& out, std::u16string_view pathWithoutExtension, bool& isBinary);
/// The same for an entry of an archive.
HRESULT ResolveDataExt2(std::u16string_view archive, std::u16string& out, std::u16string_view nameWithoutExtension,
                        bool& isBinary);
