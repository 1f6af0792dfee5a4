#include "DataFile.h"

#include <algorithm>

#include "AppFolders.h"
#include "ExitErrorReport.h"
#include "app/Log.h"
#include "app/StringUtility.h"
#include "app/VeskArc.h"
#include "systemoption/SystemInf.h"

namespace {

constexpr std::size_t PathLimit = 520;
constexpr std::uint64_t LooseFileLimit = 0x10000000;

enum class DataSource { Archive = 0, Loose = 1, LooseFirst = 2 };

DataSource Source() {
    return static_cast<DataSource>(SystemInfGetDataSource());
}

Path ArchivePath(std::u16string_view archive) {
    return AppFolders().data + Path(archive);
}

/// Names come from scripts, saves and animations: one that leads out of the folder names no file.
HRESULT MakeDataPath(Path& out, const Path& folder, std::u16string_view entry) {
    Path name(entry);
    std::replace(name.begin(), name.end(), u'/', u'\\');
    Path base;
    if (CombinePath(base, PathLimit, folder, u"") != CombineResult::Ok) {
        return LogFail(E_FAIL);
    }
    const CombineResult result = CombinePath(out, PathLimit, folder, name);
    if (result == CombineResult::TooLong) {
        return LogFail(E_FAIL);
    }
    return result == CombineResult::Ok && out.starts_with(base + u'\\') ? S_OK : E_FILE_NOT_FOUND;
}

HRESULT OpenWindow(ArcCode code, File& file, const SArcEntryInfo& info, CPartialFile& window) {
    if (code != ArcCode::Ok) {
        return LogHr(HResultFromArcError(code));
    }
    const HRESULT hr = window.Open(std::move(file), info.size);
    return hr == E_INVALIDARG ? LogFail(E_END_OF_FILE) : hr;  // the archive ends before the entry does
}

HRESULT OpenArchiveEntry(CPartialFile& window, std::u16string_view archive, std::u16string_view entry) {
    File file;
    SArcEntryInfo info;
    const ArcCode code = VeskArcOpenEntryByName(file, ArchivePath(archive), entry, info);
    return OpenWindow(code, file, info, window);
}

HRESULT ArchiveHasEntry(std::u16string_view archive, std::u16string_view entry) {
    if (!FileExists(ArchivePath(archive))) {
        return E_NOT_FOUND;
    }
    const ArcCode code = VeskArcFindEntry(ArchivePath(archive), entry);
    return code == ArcCode::NoSuchName ? E_NOT_FOUND : code == ArcCode::Ok ? S_OK : LogHr(HResultFromArcError(code));
}

/// The loose file's path, or E_FILE_NOT_FOUND when the archive is to be asked.
HRESULT FindLooseFile(Path& path, std::u16string_view archive, std::u16string_view entry) {
    if (Source() == DataSource::Archive) {
        return E_FILE_NOT_FOUND;
    }
    const HRESULT hr = MakeDataPath(path, ArchivePath(archive.substr(0, archive.rfind(u'.'))), entry);
    return Succeeded(hr) && !FileExists(path) ? E_FILE_NOT_FOUND : hr;
}

template <typename OpenEntry>
HRESULT OpenFromSource(CPartialFile& window, std::u16string_view archive, std::u16string_view entry, bool* fromArchive,
                       OpenEntry&& openEntry) {
    Path path;
    HRESULT hr = FindLooseFile(path, archive, entry);
    const bool archived = hr == E_FILE_NOT_FOUND && Source() != DataSource::Loose;
    if (archived) {
        hr = openEntry();
    } else if (Succeeded(hr)) {
        hr = OpenLooseFile(path, window);
    }
    if (fromArchive) {
        *fromArchive = archived;
    }
    if (Failed(hr)) {
        window.Close();
        LogPrintHr(NameDataFile(hr, archive, entry), Here(), LogType::Error, u"archive=\"%s\", entry=\"%s\", hr=0x%08x",
                   archive, entry, hr);
    }
    return hr;
}

template <typename Exists>
HRESULT ResolveExtension(std::u16string_view base, std::u16string& out, bool& isBinary, Exists&& exists) {
    constexpr std::size_t NameLimit = 260;
    if (base.empty() || base.size() > NameLimit) {
        return LogFail(E_INVALIDARG);
    }
    for (const bool binary : {false, true}) {
        out = std::u16string(base) + (binary ? u".bin" : u".dtax");
        if (exists(out)) {
            isBinary = binary;
            return S_OK;
        }
    }
    out.clear();
    return E_FILE_NOT_FOUND;
}

}  // namespace

HRESULT CArchiveReader::DuplicateHandle(File& out) {
    return LogHr(GetHandle().Duplicate(out));
}

HRESULT OpenDataFile(CPartialFile& window, std::u16string_view archive, std::u16string_view entry, bool* fromArchive) {
    window.Close();
    return OpenFromSource(window, archive, entry, fromArchive,
                          [&] { return OpenArchiveEntry(window, archive, entry); });
}

HRESULT NameDataFile(HRESULT hr, std::u16string_view archive, std::u16string_view entry) {
    return ExitErrorNameFile(hr, Path(archive) + u'/' + Path(entry));
}

HRESULT OpenDataFileByIndex(CPartialFile& window, std::u16string_view archive, std::uint32_t number,
                            bool* fromArchive) {
    window.Close();
    File file;
    SArcEntryInfo info;
    const ArcCode code = VeskArcOpenEntryByIndex(file, ArchivePath(archive), number, info);
    if (code != ArcCode::Ok) {
        return LogHr(HResultFromArcError(code));
    }
    return OpenFromSource(window, archive, info.name, fromArchive,
                          [&] { return OpenWindow(code, file, info, window); });
}

HRESULT DataFileExists(std::u16string_view archive, std::u16string_view entry, bool* fromArchive) {
    Path path;
    HRESULT hr = FindLooseFile(path, archive, entry);
    const bool ask = hr == E_FILE_NOT_FOUND && Source() != DataSource::Loose;
    if (ask) {
        hr = ArchiveHasEntry(archive, entry);
    }
    if (fromArchive) {
        *fromArchive = ask && Succeeded(hr);
    }
    return hr == E_FILE_NOT_FOUND ? E_NOT_FOUND : hr;
}

HRESULT OpenLooseDataFile(CPartialFile& window, std::u16string_view folder, std::u16string_view name) {
    window.Close();
    Path path;
    const HRESULT hr = MakeDataPath(path, AppFolders().data + Path(folder), name);
    if (hr == E_FILE_NOT_FOUND || (Succeeded(hr) && !FileExists(path))) {
        return E_NOT_FOUND;
    }
    return Failed(hr) ? hr : OpenLooseFile(path, window);
}

HRESULT OpenLooseFile(const Path& path, CPartialFile& window) {
    File file;
    std::uint64_t size = 0;
    HRESULT hr = file.Open(path, FileMode::Read);
    if (Succeeded(hr)) {
        hr = file.GetSize(size);
    }
    if (Succeeded(hr) && size >= LooseFileLimit) {
        hr = E_FILE_CORRUPT;
    }
    return Failed(hr) ? LogHr(hr) : window.Open(std::move(file), static_cast<std::uint32_t>(size));
}

HRESULT ResolveDataExt(Path& out, std::u16string_view pathWithoutExtension, bool& isBinary) {
    return ResolveExtension(pathWithoutExtension, out, isBinary, [](const Path& path) { return FileExists(path); });
}

HRESULT ResolveDataExt2(std::u16string_view archive, std::u16string& out, std::u16string_view nameWithoutExtension,
                        bool& isBinary) {
    return ResolveExtension(nameWithoutExtension, out, isBinary,
                            [&](const std::u16string& name) { return DataFileExists(archive, name) == S_OK; });
}
