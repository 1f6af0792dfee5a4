#include "app/VeskArc.h"

#include <algorithm>
#include <cstring>
#include <memory>

#include "app/ArcFormat.h"
#include "app/ByteReader.h"
#include "app/Crc.h"
#include "app/DataKeys.h"
#include "app/Log.h"
#include "text/Text.h"

namespace {

using namespace ArcFormat;

ArcCode CodeFromOpenError(HRESULT hr) {
    switch (hr) {
        case E_FILE_NOT_FOUND:
            return ArcCode::FileNotFound;
        case E_PATH_NOT_FOUND:
            return ArcCode::PathNotFound;
        case E_ACCESS_DENIED:
            return ArcCode::AccessDenied;
        case E_SHARING_VIOLATION:
            return ArcCode::InUse;
        default:
            return ArcCode::CannotOpen;
    }
}

struct Entry {
    std::u16string name;
    std::uint16_t addressRow = 0;
};

/// One open archive. Every operation says what is wrong with the bytes it meets.
class Archive {
public:
    ArcCode Open(const Path& path) {
        const HRESULT hr = m_file.Open(path, FileMode::Read);
        if (Failed(hr)) {
            LogPrint(Here(), LogType::Error, u"error : hr=0x%08x, file=\"%s\"", hr, path);
            return CodeFromOpenError(hr);
        }
        return ReadHead(HeadSize) ? ReadHeaders() : ArcCode::ReadError;
    }

    ArcCode FindByName(std::u16string_view name, Entry& entry) {
        name = name.substr(0, NameLimit);
        if (const ArcCode code = CheckTag(NameIndexPosition, NameIndexTag); code != ArcCode::Ok) {
            return code;
        }
        for (std::int64_t low = 0, high = std::int64_t{m_count} - 1; low <= high;) {
            const std::int64_t middle = (low + high) / 2;
            if (const ArcCode code = ReadByPlace(middle, entry); code != ArcCode::Ok) {
                return code;
            }
            const int order = CompareNoCase(name, entry.name);
            if (order == 0) {
                return ArcCode::Ok;
            }
            (order < 0 ? high : low) = order < 0 ? middle - 1 : middle + 1;
        }
        return FindInAnyOrder(name, entry);
    }

    ArcCode ReadByNumber(std::uint32_t number, Entry& entry) {
        if (number >= m_count) {
            return ArcCode::NoSuchNumber;
        }
        const std::int64_t index = NameIndexPosition + TagSize + std::int64_t{m_count} * IndexRecordSize;
        const ArcCode code = CheckTag(index, NumberIndexTag);
        return code != ArcCode::Ok ? code : ReadEntry(index + TagSize + std::int64_t{number} * IndexRecordSize, entry);
    }

    /// Hands out the file, which then stands at the entry's first byte.
    ArcCode OpenData(const Entry& entry, File& out, SArcEntryInfo& info) {
        std::int64_t dataBlock = 0;
        if (const ArcCode code = ReadAddress(entry.addressRow, dataBlock); code != ArcCode::Ok) {
            return code;
        }
        // Read from the file itself, which then stands at the data.
        m_headSize = 0;
        std::array<std::byte, DataHeaderSize> header;
        if (const ArcCode code = ReadBlock(dataBlock, header, DataTag); code != ArcCode::Ok) {
            return code;
        }
        ByteReader reader(header);
        reader.Seek(TagSize);
        info.attribute = reader.Read<std::int32_t>();
        info.values = reader.Read<decltype(info.values)>();
        info.size = reader.Read<std::uint32_t>();
        if (info.size > DataSizeLimit) {
            return ArcCode::Malformed;
        }
        info.name = entry.name;
        info.position = dataBlock + DataHeaderSize;
        out = std::move(m_file);
        return ArcCode::Ok;
    }

private:
    /// Reads the start of the archive in one go. Headers, indexes and entry records stand there: ReadAt then takes them
    /// from memory.
    bool ReadHead(std::size_t size) {
        m_head = std::make_unique_for_overwrite<std::byte[]>(size);
        return Succeeded(m_file.Seek(0, SeekFrom::Start)) && Succeeded(m_file.ReadSome(m_head.get(), size, m_headSize));
    }

    ArcCode ReadAt(std::int64_t position, std::span<std::byte> bytes) {
        if (position >= 0 && static_cast<std::uint64_t>(position) + bytes.size() <= m_headSize) {
            std::memcpy(bytes.data(), m_head.get() + position, bytes.size());
            return ArcCode::Ok;
        }
        if (Failed(m_file.Seek(position, SeekFrom::Start))) {
            return ArcCode::SeekFailed;
        }
        return Succeeded(m_file.Read(bytes.data(), bytes.size())) ? ArcCode::Ok : ArcCode::ReadError;
    }

    /// A block begins with a tag or a version, and ends with its CRC.
    ArcCode ReadBlock(std::int64_t position, std::span<std::byte> block, std::string_view start,
                      ArcCode wrongStart = ArcCode::Malformed) {
        if (const ArcCode code = ReadAt(position, block); code != ArcCode::Ok) {
            return code;
        }
        if (ByteReader(block).ReadText(start.size()) != start) {
            return wrongStart;
        }
        return Crc16Update(block.data(), block.size()) == 0 ? ArcCode::Ok : ArcCode::WrongCrc;
    }

    ArcCode CheckTag(std::int64_t position, std::string_view tag) {
        std::array<std::byte, TagSize> found;
        const ArcCode code = ReadAt(position, found);
        return code != ArcCode::Ok                          ? code
               : ByteReader(found).ReadText(TagSize) == tag ? ArcCode::Ok
                                                            : ArcCode::Malformed;
    }

    ArcCode ReadHeaders() {
        std::array<std::byte, FileHeaderSize> file;
        if (const ArcCode code = ReadBlock(0, file, FileTag, ArcCode::WrongTag); code != ArcCode::Ok) {
            return code;
        }
        ByteReader fileReader(file);
        fileReader.Seek(TagSize);
        if (fileReader.Read<std::int32_t>() != FileVersion) {
            return ArcCode::WrongVersion;
        }

        std::array<std::byte, ArchiveHeaderSize> archive;
        if (const ArcCode code = ReadBlock(FileHeaderSize, archive, RecordVersion); code != ArcCode::Ok) {
            return code;
        }
        ByteReader archiveReader(archive);
        archiveReader.Seek(RecordVersion.size());
        const std::uint32_t kind = archiveReader.Read<std::uint32_t>() & KindMask;
        m_count = archiveReader.Read<std::uint32_t>();
        if (kind == KindVolumeIndex || kind == KindVolume) {
            return ArcCode::WrongTag;
        }
        if (kind != KindSingleFile || m_count == 0) {
            return ArcCode::Malformed;
        }

        std::array<std::byte, NameBlockSize> names;
        if (const ArcCode code = ReadBlock(FileHeaderSize + ArchiveHeaderSize, names, NameBlockTag);
            code != ArcCode::Ok) {
            return code;
        }
        ByteReader nameReader(names);
        nameReader.Seek(TagSize);
        m_addresses = nameReader.Read<std::int64_t>();
        return m_addresses >= 0 ? ArcCode::Ok : ArcCode::Malformed;
    }

    ArcCode ReadByPlace(std::int64_t place, Entry& entry) {
        return ReadEntry(NameIndexPosition + TagSize + place * IndexRecordSize, entry);
    }

    /// For archives made elsewhere, where a binary search misses names: they are sorted by the rules of a language, in
    /// which '-' hardly counts and kanji have an order of their own.
    ArcCode FindInAnyOrder(std::u16string_view name, Entry& entry) {
        if (!ReadHead(static_cast<std::size_t>(std::min(m_addresses, LongHeadLimit)))) {
            return ArcCode::ReadError;
        }
        for (std::int64_t place = 0; place < m_count; ++place) {
            if (const ArcCode code = ReadByPlace(place, entry); code != ArcCode::Ok) {
                return code;
            }
            if (CompareNoCase(name, entry.name) == 0) {
                return ArcCode::Ok;
            }
        }
        return ArcCode::NoSuchName;
    }

    ArcCode ReadEntry(std::int64_t indexRecord, Entry& entry) {
        std::array<std::byte, IndexRecordSize> index;
        if (const ArcCode code = ReadBlock(indexRecord, index, RecordVersion); code != ArcCode::Ok) {
            return code;
        }
        ByteReader indexReader(index);
        indexReader.Seek(RecordVersion.size());
        const std::int64_t position = indexReader.Read<std::uint32_t>();

        std::array<std::byte, EntryRecordSize> record;
        if (const ArcCode code = ReadBlock(position, record, RecordVersion); code != ArcCode::Ok) {
            return code;
        }
        ByteReader reader(record);
        reader.Seek(RecordVersion.size() + sizeof(std::uint16_t));  // no volumes here
        entry.addressRow = reader.Read<std::uint16_t>();
        const std::uint16_t nameLength = reader.Read<std::uint16_t>();
        if (nameLength > NameLimit) {
            return ArcCode::Malformed;
        }
        return ReadName(position + EntryRecordSize, nameLength, entry.name);
    }

    ArcCode ReadName(std::int64_t position, std::size_t length, std::u16string& name) {
        std::array<std::byte, NameLimit + CrcSize> buffer;
        const std::span<std::byte> stored = std::span(buffer).first(length + CrcSize);
        if (const ArcCode code = ReadBlock(position, stored, ""); code != ArcCode::Ok) {
            return code;
        }
        std::string narrow(length, '\0');
        std::transform(stored.begin(), stored.end() - CrcSize, narrow.begin(),
                       [](std::byte byte) { return static_cast<char>(byte ^ std::byte{DataKeys::ArchiveName}); });
        name = MbToWide(narrow, CodePage::Japanese);
        return ArcCode::Ok;
    }

    ArcCode ReadAddress(std::uint16_t row, std::int64_t& dataBlock) {
        if (const ArcCode code = CheckTag(m_addresses, AddressTag); code != ArcCode::Ok) {
            return code;
        }
        std::array<std::byte, AddressRowSize> address;
        const std::int64_t position = m_addresses + TagSize + std::int64_t{row} * AddressRowSize;
        if (const ArcCode code = ReadBlock(position, address, RecordVersion); code != ArcCode::Ok) {
            return code;
        }
        ByteReader reader(address);
        reader.Seek(RecordVersion.size());
        dataBlock = reader.Read<std::int64_t>();
        return ArcCode::Ok;
    }

    static constexpr std::size_t HeadSize = 0x10000;          ///< All that most searches need.
    static constexpr std::int64_t LongHeadLimit = 0x1000000;  ///< Of what a longer search reads at once.

    File m_file;
    std::unique_ptr<std::byte[]> m_head;
    std::size_t m_headSize = 0;
    std::uint32_t m_count = 0;
    std::int64_t m_addresses = 0;
};

ArcCode Logged(ArcCode code) {
    if (code != ArcCode::Ok) {
        LogPrint(Here(), LogType::Error, u"xr=%u", code);
    }
    return code;
}

}  // namespace

HRESULT HResultFromArcError(ArcCode code) {
    switch (code) {
        case ArcCode::Ok:
            return S_OK;
        case ArcCode::ReadError:
            return E_READ_FAULT;
        case ArcCode::CannotOpen:
            return E_OPEN_FAILED;
        case ArcCode::WrongTag:
        case ArcCode::WrongCrc:
        case ArcCode::NoSuchName:
        case ArcCode::WrongVersion:
            return E_FILE_CORRUPT;
        case ArcCode::SeekFailed:
            return E_SEEK;
        case ArcCode::Malformed:
            return E_INVALID_DATA;
        case ArcCode::AccessDenied:
            return E_ACCESS_DENIED;
        case ArcCode::InUse:
            return E_SHARING_VIOLATION;
        case ArcCode::FileNotFound:
            return E_FILE_NOT_FOUND;
        case ArcCode::PathNotFound:
            return E_PATH_NOT_FOUND;
        default:
            return E_FAIL;
    }
}

ArcCode VeskArcOpenEntryByName(File& out, const Path& archive, std::u16string_view name, SArcEntryInfo& info) {
    Archive arc;
    Entry entry;
    ArcCode code = arc.Open(archive);
    if (code == ArcCode::Ok) {
        code = arc.FindByName(name, entry);
    }
    if (code == ArcCode::Ok) {
        code = arc.OpenData(entry, out, info);
        info.file = archive;
        info.number = -1;
    }
    return Logged(code);
}

ArcCode VeskArcOpenEntryByIndex(File& out, const Path& archive, std::uint32_t number, SArcEntryInfo& info) {
    Archive arc;
    Entry entry;
    ArcCode code = arc.Open(archive);
    if (code == ArcCode::Ok) {
        code = arc.ReadByNumber(number, entry);
    }
    if (code == ArcCode::Ok) {
        code = arc.OpenData(entry, out, info);
        info.file = archive;
        info.number = static_cast<std::int32_t>(number);
    }
    return Logged(code);
}

ArcCode VeskArcFindEntry(const Path& archive, std::u16string_view name) {
    Archive arc;
    Entry entry;
    ArcCode code = arc.Open(archive);
    if (code == ArcCode::Ok) {
        code = arc.FindByName(name, entry);
    }
    return code == ArcCode::NoSuchName ? code : Logged(code);
}
