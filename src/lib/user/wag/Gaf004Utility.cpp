#include "user/wag/Gaf004Utility.h"

#include <algorithm>

#include "app/DataKeys.h"
#include "app/Log.h"
#include "app/MosaicAreaEs.h"
#include "text/Text.h"

namespace {

/// By the number of the ImageResult, including numbers that nothing here returns.
constexpr HRESULT ResultOfCode[] = {
    /*  0 */ S_OK,
    E_FAIL,
    E_OUTOFMEMORY,
    E_FAIL,
    E_INVALIDARG,
    E_INVALID_DATA,
    E_OPEN_FAILED,
    E_FILE_CORRUPT,
    E_FILE_CORRUPT,
    E_FILE_CORRUPT,
    /* 10 */ E_READ_FAULT,
    E_WRITE_FAULT,
    E_FAIL,
    E_FAIL,
    E_FAIL,
    E_FAIL,
    E_NOT_INITIALISED,
    E_FILE_CORRUPT,
    E_FAIL,
    E_FILE_CORRUPT,
    /* 20 */ E_CANCELLED,
    E_SEEK,
    E_FAIL,
    E_FAIL,
    E_FILE_CORRUPT,
    E_FAIL,
    E_FILE_CORRUPT,
    E_FAIL,
    E_FAIL,
    E_FAIL,
    /* 30 */ E_FILE_CORRUPT,
    E_FILE_CORRUPT,
    E_FILE_CORRUPT,
    E_FAIL,
    E_FILE_CORRUPT,
    E_FILE_CORRUPT,
    E_FILE_CORRUPT,
    E_FAIL,
    E_NOTIMPL,
    E_ACCESS_DENIED,
    /* 40 */ E_SHARING_VIOLATION,
    E_FILE_NOT_FOUND,
    E_PATH_NOT_FOUND,
};

}  // namespace

HRESULT WagErrorToHr(ImageResult code) {
    const auto number = static_cast<std::size_t>(code);
    return number < std::size(ResultOfCode) ? ResultOfCode[number] : E_FAIL;
}

bool WagCheckOwner(const SGaf004Info& info) {
    const std::string_view block(info.block.data(), info.block.size());
    const std::string_view owner = block.substr(0, block.find('\0'));
    if (owner.size() < block.size() && (owner == DataKeys::PictureOwner || owner == DataKeys::PictureOwnerAny)) {
        return true;
    }
    LogPrint(Here(), LogType::Error, u"error");
    return false;
}

WagKey WagKeyFromName(std::string_view name) {
    if (name.empty()) {
        return {};
    }
    const auto letter = [name](std::size_t i) { return static_cast<std::int8_t>(name[i % name.size()]); };
    const auto length = static_cast<int>(name.size());
    std::uint16_t value = 0;
    for (int i = 0; i < length; ++i) {
        value = static_cast<std::uint16_t>(((letter(static_cast<std::size_t>(i)) + i) ^ value) + length);
    }
    WagKey key((value & 0xFFu) + DataKeys::PictureKeyLengthOffset);
    for (std::size_t i = 0; i < name.size(); ++i) {
        value = static_cast<std::uint16_t>(value + letter(i));
    }
    key[0] = static_cast<std::uint8_t>(value & DataKeys::PictureKeyFirstByteMask);
    key[1] = static_cast<std::uint8_t>(value >> 8);
    std::copy(DataKeys::PictureKeyFixedBytes.begin(), DataKeys::PictureKeyFixedBytes.end(), key.begin() + 2);
    std::uint8_t running = key[0];
    for (std::size_t i = 4; i + 1 < key.size(); ++i) {
        running = static_cast<std::uint8_t>(running + (running ^ letter(i)) + static_cast<int>(i));
        key[i] = running;
    }
    key.back() = 0;
    return key;
}

WagKey WagKeyFromFileName(std::u16string_view path) {
    std::size_t separator = path.rfind(u'\\');
    if (separator == std::u16string_view::npos) {
        separator = path.rfind(u'/');
    }
    const std::u16string_view name = separator == std::u16string_view::npos ? path : path.substr(separator + 1);
    return WagKeyFromName(WideToMb(ToLower(name), CodePage::Japanese));
}

HRESULT WagOpen(CGaf004Loader& reader, File& file, std::u16string_view fileName, const WagKey& key) {
    const ImageResult opened = reader.OpenHandle(file, key.empty() ? WagKeyFromFileName(fileName) : key);
    if (opened != ImageResult::Ok) {
        return LogHr(WagErrorToHr(opened));
    }
    if (!WagCheckOwner(reader.GetInfo())) {
        return E_FAIL;
    }
    return WagErrorToHr(reader.SetKeyMaterial(WagKeyFromName(reader.GetInfo().block.data())));
}

HRESULT WagReadName(CGaf004Loader& reader, const SGaf004EntryInfo& info, std::u16string& name) {
    name.clear();
    if (!info.HasName()) {
        return S_OK;
    }
    const auto slot = static_cast<std::uint32_t>(info.directory.pictureOrdinal);
    const ImageResult result = reader.GetEntryName(info.entry, slot, name);
    return result == ImageResult::Ok ? S_OK : LogHr(WagErrorToHr(result));
}

HRESULT WagReadMosaicInfo(CGaf004Loader& reader, std::uint32_t entry, CEsMosaicArea& areas) {
    SGaf004EntryInfo info;
    if (const ImageResult result = reader.GetEntryInfo(entry, info); result != ImageResult::Ok) {
        return LogHr(WagErrorToHr(result));
    }
    areas.Clear();
    if (info.directory.mosaic.size == 0) {
        return S_FALSE;
    }
    std::vector<std::byte> block;
    if (const ImageResult result = reader.ReadMosaic(entry, block); result != ImageResult::Ok) {
        return LogHr(WagErrorToHr(result));
    }
    std::vector<MosaicShape> shapes;
    TRY(LogHr(ReadMosaicArea(block, shapes)));
    const auto isSupported = [](const MosaicShape& shape) { return shape.type == MosaicShape::Type::Centred; };
    if (!std::all_of(shapes.begin(), shapes.end(), isSupported)) {
        DebugMsgBox(Here(), 0x10, u"馬賽克情報にサポートしない形状が含まれています。: index=%u  size=%u\n", entry,
                    info.directory.mosaic.size);
        return LogFail(E_FILE_CORRUPT);
    }
    areas.Append(shapes);
    return S_OK;
}

HRESULT WagReadMosaicInfoFromHandle(File& file, std::uint32_t entry, const WagKey& key, CEsMosaicArea& areas) {
    CGaf004Loader reader;
    TRY(WagOpen(reader, file, {}, key));
    return WagReadMosaicInfo(reader, entry, areas);
}

HRESULT WagReadMosaicInfoFromFile(const Path& path, std::uint32_t entry, const WagKey& key, CEsMosaicArea& areas) {
    File file;
    TRY(LogHr(file.Open(path, FileMode::Read)));
    return WagReadMosaicInfoFromHandle(file, entry, key.empty() ? WagKeyFromFileName(path) : key, areas);
}
