#include "pictures/WagUtility.h"

#include "AppFolders.h"
#include "ExitErrorReport.h"
#include "MainWindow.h"
#include "app/File.h"
#include "app/Log.h"
#include "app/StringUtility.h"
#include "pictures/ThreadJob_Load4agForSTexture.h"
#include "pictures/WagFrameLoad.h"
#include "text/Format.h"

namespace {

Path InDataFolder(std::u16string_view name) {
    return AppFolders().data + std::u16string(name);
}

/// How ids of a kind of picture name a container and an entry.
struct PackedIds {
    std::u16string_view fileName;
    std::uint32_t perFile;

    WagFrame FrameOf(std::uint32_t id) const {
        WagFrame frame;
        frame.fileName = Format(fileName, id / perFile);
        frame.entry = id % perFile;
        return frame;
    }
};

constexpr PackedIds Backgrounds{u"bg%04d.wag", BackgroundsPerFile};
constexpr PackedIds Bustups{u"bu%04d.wag", FiguresPerFile};
constexpr PackedIds Faces{u"fa%04u.wag", FiguresPerFile};

HRESULT LoadPacked(CSTexture& texture, SIZE* size, WagFrame frame, bool create, CEsMosaicArea* mosaic,
                   std::uint32_t* jobId) {
    frame.create = create;
    if (mosaic) {
        const Path path = InDataFolder(frame.fileName);
        TRY(LogHr(ExitErrorNameFile(WagReadMosaicInfoFromFile(path, frame.entry, {}, *mosaic), frame.fileName)));
    }
    return jobId ? WagLoadFrameAsync(texture, size, frame, *jobId) : WagLoadFrameFromFile(texture, size, frame);
}

HRESULT OpenInDataFolder(File& file, std::u16string_view name) {
    return LogHr(ExitErrorNameFile(file.Open(InDataFolder(name), FileMode::Read), name));
}

bool CheckPlace(const WagFrame& frame) {
    return !frame.fileName.empty() && frame.at.x >= 0 && frame.at.y >= 0;
}

HRESULT QueueLoad(CSTexture& texture, SIZE* size, File file, const WagFrame& frame, std::uint32_t& jobId,
                  std::uint32_t budget) {
    return JobAdd(&jobId, std::make_unique<CThreadJob_Load4agForSTexture>(texture, size, std::move(file), frame),
                  budget);
}

/// How the origin is stored, behind the picture.
struct OriginTrailer {
    char tag[4];
    POINT origin;
    std::uint8_t crc[2];
    std::uint8_t padding[2];
};
constexpr std::size_t OriginTrailerSize = 14;

HRESULT CheckOrigin(const OriginTrailer& trailer, std::uint16_t crc, POINT& origin) {
    if (std::string_view(trailer.tag, 4) != "ORGN" || crc != 0) {
        return LogFail(E_FILE_CORRUPT);
    }
    origin = trailer.origin;
    return S_OK;
}

}  // namespace

// Loading.

HRESULT WagLoadFrameToTexture(CSTexture& texture, SIZE* size, File& file, const WagFrame& frame) {
    if (!CheckPlace(frame)) {
        return LogFail(E_INVALIDARG);
    }
    CGaf004Loader reader;
    TRY(ExitErrorNameFile(WagOpen(reader, file, frame.fileName, frame.key), frame.fileName));
    return ExitErrorNameFile(WagLoadFrame(reader, texture, size, frame, {}), frame.fileName);
}

HRESULT WagLoadFrameFromFile(CSTexture& texture, SIZE* size, const WagFrame& frame) {
    File file;
    TRY(OpenInDataFolder(file, frame.fileName));
    return WagLoadFrameToTexture(texture, size, file, frame);
}

HRESULT WagLoadFrameAsync(CSTexture& texture, SIZE* size, const WagFrame& frame, std::uint32_t& jobId,
                          std::uint32_t budget) {
    if (!CheckPlace(frame)) {
        return LogFail(E_INVALIDARG);
    }
    if (!IsMainThread()) {
        return LogFail(E_WRONG_STATE);
    }
    File file;
    TRY(OpenInDataFolder(file, frame.fileName));
    return QueueLoad(texture, size, std::move(file), frame, jobId, budget);
}

HRESULT WagLoad4agAsync(CSTexture& texture, SIZE* size, File& file, const WagFrame& frame, std::uint32_t& jobId,
                        std::uint32_t budget) {
    if (!CheckPlace(frame)) {
        return LogFail(E_INVALIDARG);
    }
    if (!IsMainThread()) {
        return LogFail(E_WRONG_STATE);
    }
    File own;  // with a position of its own, for the caller may read on meanwhile
    TRY(LogHr(file.Reopen(own)));
    return QueueLoad(texture, size, std::move(own), frame, jobId, budget);
}

// Packed ids.

void WagMakeBustupName(std::uint32_t id, std::u16string& name, std::uint32_t& entry) {
    const WagFrame frame = Bustups.FrameOf(id);
    name = frame.fileName;
    entry = frame.entry;
}

HRESULT WagLoadBackground(CSTexture& texture, std::uint32_t id, bool create, SIZE* size, CEsMosaicArea* mosaic,
                          std::uint32_t* jobId, std::uint32_t maxEdge) {
    WagFrame frame = Backgrounds.FrameOf(id);
    frame.maxEdge = maxEdge;
    return LoadPacked(texture, size, std::move(frame), create, mosaic, jobId);
}

HRESULT WagLoadBustup(CSTexture& texture, std::uint32_t id, bool create, SIZE* size, CEsMosaicArea* mosaic,
                      std::uint32_t* jobId, std::uint32_t maxEdge) {
    WagFrame frame = Bustups.FrameOf(id);
    frame.maxEdge = maxEdge;
    return LoadPacked(texture, size, std::move(frame), create, mosaic, jobId);
}

HRESULT WagLoadFace(CSTexture& texture, std::uint32_t id, bool create, SIZE* size, std::uint32_t* jobId) {
    if (id == 0) {
        return LogFail(E_INVALIDARG);
    }
    return LoadPacked(texture, size, Faces.FrameOf(id - 1), create, nullptr, jobId);
}

bool WagGetBackgroundFrameSize(std::uint32_t id, SIZE* size) {
    SIZE found;
    const WagFrame frame = Backgrounds.FrameOf(id - 1);
    if (id == 0 || Failed(WagGetFrameSizeFromFile(frame.fileName, frame.entry, found))) {
        LogPrint(Here(), LogType::Error, u"error");
        return false;
    }
    if (size) {
        *size = found;
    }
    return true;
}

bool WagGetBustupFrameSize(std::uint32_t id, bool requireOrigin, SIZE* size) {
    SIZE found;
    POINT origin;
    const WagFrame frame = Bustups.FrameOf(id - 1);
    if (id == 0 || Failed(WagGetFrameSizeFromFile(frame.fileName, frame.entry, found)) ||
        (requireOrigin && Failed(WagReadEntryOriginFromFile(origin, frame.fileName, frame.entry)))) {
        LogPrint(Here(), LogType::Error, u"error");
        return false;
    }
    if (size) {
        *size = found;
    }
    return true;
}

// What containers say.

HRESULT WagGetFrameSize(File& file, std::u16string_view name, std::uint32_t entry, SIZE& size) {
    std::int64_t position = 0;
    TRY(LogHr(file.Tell(position)));
    CGaf004Loader reader;
    SGaf004EntryInfo info;
    HRESULT hr = WagOpen(reader, file, name);
    if (Succeeded(hr)) {
        hr = WagErrorToHr(reader.GetEntryInfo(entry, info));
    }
    const HRESULT restored = file.Seek(position, SeekFrom::Start);
    if (Failed(hr) || Failed(restored)) {
        return LogHr(Failed(hr) ? hr : restored);
    }
    size = {static_cast<std::int32_t>(info.picture.width), static_cast<std::int32_t>(info.picture.height)};
    return S_OK;
}

HRESULT WagGetFrameSizeFromFile(std::u16string_view name, std::uint32_t entry, SIZE& size) {
    File file;
    TRY(OpenInDataFolder(file, name));
    return WagGetFrameSize(file, name, entry, size);
}

HRESULT WagFindEntryByName(std::uint32_t& entry, File& file, std::u16string_view fileName,
                           std::u16string_view entryName, bool fullPath, const WagKey& key) {
    CGaf004Loader reader;
    TRY(WagOpen(reader, file, fileName, key));
    for (std::uint32_t i = 0; i < reader.GetEntryCount(); ++i) {
        SGaf004EntryInfo info;
        if (const ImageResult result = reader.GetEntryInfo(i, info); result != ImageResult::Ok) {
            return LogHr(WagErrorToHr(result));
        }
        std::u16string name;
        TRY(WagReadName(reader, info, name));
        const std::u16string_view compared = fullPath ? name : PathFileName(name);
        if (!name.empty() && compared.starts_with(entryName)) {
            entry = i;
            return S_OK;
        }
    }
    return E_NOT_FOUND;
}

HRESULT WagReadEntryOrigin(POINT& origin, File& file, std::u16string_view fileName, std::uint32_t entry,
                           const WagKey& key) {
    CGaf004Loader reader;
    TRY(WagOpen(reader, file, fileName, key));
    SGaf004EntryInfo info;
    if (const ImageResult result = reader.GetEntryInfo(entry, info); result != ImageResult::Ok) {
        return LogHr(WagErrorToHr(result));
    }
    if (info.picture.dataSize < OriginTrailerSize) {
        return LogFail(E_FILE_CORRUPT);
    }
    const SGaf004Block& picture = info.directory.picture;
    OriginTrailer trailer;
    std::uint16_t crc = 0;
    ImageResult result = reader.SeekTo(std::int64_t{picture.position} + picture.size - OriginTrailerSize);
    if (result == ImageResult::Ok) {
        result = reader.ReadUnscrambled(&trailer, OriginTrailerSize, &crc);
    }
    return result == ImageResult::Ok ? CheckOrigin(trailer, crc, origin) : LogHr(WagErrorToHr(result));
}

HRESULT WagReadEntryOriginFromFile(POINT& origin, std::u16string_view name, std::uint32_t entry, const WagKey& key) {
    File file;
    TRY(OpenInDataFolder(file, name));
    return WagReadEntryOrigin(origin, file, name, entry, key);
}

HRESULT WagReadOrigin(POINT& origin, IRFile& file) {
    OriginTrailer trailer;
    std::uint16_t crc = 0;
    HRESULT hr = file.Seek64(-static_cast<std::int64_t>(OriginTrailerSize), SeekFrom::End);
    if (Succeeded(hr)) {
        hr = file.ReadCrc(&trailer, OriginTrailerSize, crc);
    }
    return Succeeded(hr) ? CheckOrigin(trailer, crc, origin) : LogHr(hr);
}
