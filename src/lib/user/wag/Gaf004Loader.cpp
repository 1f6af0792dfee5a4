#include "user/wag/Gaf004Loader.h"

#include <algorithm>
#include <cstring>

#include "app/ByteReader.h"
#include "app/Crc.h"
#include "text/Text.h"
#include "user/wag/PixelWriter.h"
#include "user/wag/WagScrambling.h"

namespace {

ImageResult ResultOfOpening(HRESULT hr) {
    switch (hr) {
        case S_OK:
            return ImageResult::Ok;
        case E_FILE_NOT_FOUND:
            return ImageResult::FileNotFound;
        case E_ACCESS_DENIED:
            return ImageResult::AccessDenied;
        case E_SHARING_VIOLATION:
            return ImageResult::SharingViolation;
        default:
            return ImageResult::OpenFailed;
    }
}

/// Calls `work` with a decoder for the stream, of the codec that the entry names.
template <typename Work>
ImageResult WithCodec(IImageSource& source, std::uint32_t codecWord, Work work) {
    const std::uint32_t number = codecWord >> WagFormat::CodecShift & 0xF;
    if (number == WagFormat::CodecPng) {
        CPngLoader png;
        png.Init(&source);
        return work(png);
    }
    if (number == WagFormat::CodecJpeg) {
        CJpegLoader jpeg;
        jpeg.Init(&source);
        return work(jpeg);
    }
    return LogFail(ImageResult::UnsupportedCodec);
}

void DescribeColors(const CPngLoader& png, SGaf004ImageInfo& info) {
    constexpr std::uint32_t HasAlpha = 2;
    info.codec |= png.HasAlpha() ? HasAlpha : 0;
    info.colorKind = static_cast<std::uint32_t>(png.GetColorType());
}

void DescribeColors(const CJpegLoader& jpeg, SGaf004ImageInfo& info) {
    info.colorKind = static_cast<std::uint32_t>(jpeg.GetColorSpace());
}

SImageTarget CodecTarget(const SGaf004Target& target) {
    return {.base = target.base,
            .pitch = target.pitch,
            .bytesPerPixel = target.bytesPerPixel,
            .redMask = target.red,
            .greenMask = target.green,
            .blueMask = target.blue,
            .alphaMask = target.alpha};
}

/// What the picture itself fills. With a second picture for alpha, targets that only want that are left out.
std::vector<SImageTarget> ColorTargets(std::span<const SGaf004Target> targets, bool hasAlphaPicture) {
    std::vector<SImageTarget> list;
    for (const SGaf004Target& target : targets) {
        if (!hasAlphaPicture || target.ownAlpha || (target.red | target.green | target.blue) != 0) {
            list.push_back(CodecTarget(target));
        }
    }
    return list;
}

/// What the second picture fills: its first channel goes into the alpha bits and leaves all others alone.
std::vector<SImageTarget> AlphaTargets(std::span<const SGaf004Target> targets) {
    std::vector<SImageTarget> list;
    for (const SGaf004Target& target : targets) {
        if (!target.ownAlpha && target.alpha != 0) {
            SImageTarget alpha = CodecTarget(target);
            alpha.redMask = alpha.greenMask = alpha.blueMask = 0;
            alpha.channelSource = 0;
            list.push_back(alpha);
        }
    }
    return list;
}

}  // namespace

/// A codec's stream inside the container, unscrambled as it is read. It ends with its block.
class CGaf004Loader::StreamSource final : public IImageSource {
public:
    StreamSource(CGaf004Loader& loader, const SGaf004Block& block)
        : m_loader(loader),
          m_begin(std::int64_t{block.position} + WagFormat::CodecWordSize),
          m_end(std::int64_t{block.position} + block.size),
          m_position(m_begin) {}

    ImageResult Rewind() override {
        m_position = m_begin;
        m_buffered = {};
        return ImageResult::Ok;
    }

    ImageResult Read(void* to, std::size_t count, std::size_t& got) override {
        for (got = 0; got < count;) {
            if (m_buffered.empty()) {
                if (const ImageResult result = Fill(); result != ImageResult::Ok || m_buffered.empty()) {
                    return result;
                }
            }
            const std::size_t part = std::min(count - got, m_buffered.size());
            std::memcpy(static_cast<std::byte*>(to) + got, m_buffered.data(), part);
            m_buffered = m_buffered.subspan(part);
            got += part;
        }
        return ImageResult::Ok;
    }

private:
    ImageResult Fill() {
        if (const ImageResult result = m_loader.SeekTo(m_position); result != ImageResult::Ok) {
            return result;
        }
        const auto count = static_cast<std::size_t>(std::min<std::int64_t>(m_end - m_position, BufferSize));
        std::size_t got = 0;
        if (Failed(m_loader.m_file->ReadSome(m_buffer.data(), count, got))) {
            return LogFail(ImageResult::ReadFailed);
        }
        const std::span<std::byte> bytes(m_buffer.data(), got);
        WagScramble(bytes, static_cast<std::uint64_t>(m_position - m_loader.m_start), m_loader.m_bodyKey);
        m_buffered = bytes;
        m_position += static_cast<std::int64_t>(got);
        return ImageResult::Ok;
    }

    static constexpr std::int64_t BufferSize = 32 * 1024;

    CGaf004Loader& m_loader;
    std::int64_t m_begin, m_end, m_position;
    std::vector<std::byte> m_buffer = std::vector<std::byte>(BufferSize);
    std::span<std::byte> m_buffered;
};

// Opening.

ImageResult CGaf004Loader::OpenHandle(File& file, Key headerKey) {
    Close();
    if (!file.IsOpen()) {
        return LogFail(ImageResult::BadValue);
    }
    m_file = &file;
    const ImageResult result =
        Succeeded(file.Tell(m_start)) ? ReadContainer(headerKey) : LogFail(ImageResult::SeekFailed);
    if (result != ImageResult::Ok) {
        Close();
    }
    return LogResult(result);
}

ImageResult CGaf004Loader::OpenFile(const Path& path, Key headerKey) {
    File file;
    if (const ImageResult result = ResultOfOpening(file.Open(path, FileMode::Read)); result != ImageResult::Ok) {
        Close();
        return LogResult(result);
    }
    const ImageResult result = OpenHandle(file, headerKey);
    if (result == ImageResult::Ok) {
        m_ownFile = std::move(file);
        m_file = &m_ownFile;
    }
    return result;
}

void CGaf004Loader::Close() {
    m_ownFile.Close();
    m_file = nullptr;
    m_start = 0;
    m_info = {};
    m_offsets.clear();
}

ImageResult CGaf004Loader::SetKeyMaterial(Key key) {
    if (key.size() < 2) {
        return LogFail(ImageResult::BadArgument);
    }
    m_bodyKey.assign(key.begin(), key.end());
    return ImageResult::Ok;
}

ImageResult CGaf004Loader::ReadContainer(Key headerKey) {
    std::vector<std::byte> header(WagFormat::HeaderSize);
    if (Failed(m_file->Read(header.data(), header.size()))) {
        return LogFail(ImageResult::ReadFailed);
    }
    ByteReader reader(header);
    if (reader.Read<std::uint32_t>() != WagFormat::Container) {
        return LogFail(ImageResult::NotAContainer);
    }
    SGaf004Info info;
    info.version = reader.Read<std::uint16_t>();
    if (info.version != WagFormat::Version) {
        return LogFail(ImageResult::UnsupportedContainer);
    }
    if (headerKey.empty()) {
        return LogFail(ImageResult::NoKey);
    }
    info.block = reader.Read<std::array<char, WagFormat::OwnerBlockSize>>();
    info.entryCount = reader.Read<std::uint32_t>();

    const WagPadding padding = WagPaddingOf(headerKey);
    const std::uint64_t tableSize = std::uint64_t{info.entryCount} * 4;
    const std::uint64_t rest = padding.before + tableSize + padding.after + WagFormat::CrcSize;
    std::uint64_t fileSize = 0;
    if (Failed(m_file->GetSize(fileSize)) || static_cast<std::uint64_t>(m_start) + header.size() + rest > fileSize) {
        return LogFail(ImageResult::ReadFailed);
    }
    header.resize(header.size() + static_cast<std::size_t>(rest));
    if (Failed(m_file->Read(header.data() + WagFormat::HeaderSize, static_cast<std::size_t>(rest)))) {
        return LogFail(ImageResult::ReadFailed);
    }
    if (Crc16Update(header.data(), header.size()) != 0) {
        return LogFail(ImageResult::NotAContainer);
    }
    const std::size_t tableStart = WagFormat::HeaderSize + padding.before;
    m_offsets.resize(info.entryCount);
    if (info.entryCount > 0) {
        const std::span<std::byte> table = std::span(header).subspan(tableStart, static_cast<std::size_t>(tableSize));
        WagScramble(table, tableStart, WagOffsetKey(headerKey, info.entryCount));
        std::memcpy(m_offsets.data(), table.data(), table.size());
    }
    m_info = info;
    return ImageResult::Ok;
}

// Reading.

ImageResult CGaf004Loader::SeekTo(std::int64_t position) {
    if (!m_file) {
        return LogFail(ImageResult::NotOpen);
    }
    return Failed(m_file->Seek(position, SeekFrom::Start)) ? LogFail(ImageResult::SeekFailed) : ImageResult::Ok;
}

ImageResult CGaf004Loader::ReadUnscrambled(void* to, std::size_t count, std::uint16_t* crc) {
    if (!to) {
        return LogFail(ImageResult::BadArgument);
    }
    if (!m_file) {
        return LogFail(ImageResult::NotOpen);
    }
    if (m_bodyKey.empty()) {
        return LogFail(ImageResult::NoKey);
    }
    std::int64_t position = 0;
    if (Failed(m_file->Tell(position))) {
        return LogFail(ImageResult::SeekFailed);
    }
    if (Failed(m_file->Read(to, count))) {
        return LogFail(ImageResult::ReadFailed);
    }
    WagScramble({static_cast<std::byte*>(to), count}, static_cast<std::uint64_t>(position - m_start), m_bodyKey);
    if (crc) {
        Crc16Update(to, count, crc);
    }
    return ImageResult::Ok;
}

ImageResult CGaf004Loader::ReadWords(std::span<std::uint32_t> words) {
    std::array<std::byte, 8 + WagFormat::CrcSize> stored;
    const std::size_t size = words.size_bytes();
    std::int64_t position = 0;
    if (m_bodyKey.empty()) {
        return LogFail(ImageResult::NoKey);
    }
    if (Failed(m_file->Tell(position)) || Failed(m_file->Read(stored.data(), size + WagFormat::CrcSize))) {
        return LogFail(ImageResult::ReadFailed);
    }
    if (Crc16Update(stored.data(), size + WagFormat::CrcSize) != 0) {
        return LogFail(ImageResult::Damaged);
    }
    WagScramble({stored.data(), size}, static_cast<std::uint64_t>(position - m_start), m_bodyKey);
    std::memcpy(words.data(), stored.data(), size);
    return ImageResult::Ok;
}

ImageResult CGaf004Loader::WalkEntry(std::uint32_t entry, SGaf004Directory& directory) {
    if (!m_file) {
        return LogFail(ImageResult::NotOpen);
    }
    if (entry >= m_info.entryCount) {
        return LogFail(ImageResult::OutOfRange);
    }
    std::int64_t position = m_start + m_offsets[entry];
    if (const ImageResult result = SeekTo(position); result != ImageResult::Ok) {
        return result;
    }
    std::array<std::uint32_t, 2> header{};  // tag, number of blocks
    if (const ImageResult result = ReadWords(header); result != ImageResult::Ok) {
        return result;
    }
    if (header[0] != WagFormat::Entry || header[1] > WagFormat::SizeLimit) {
        return LogFail(ImageResult::Damaged);
    }
    constexpr std::int64_t HeaderSize = 8 + WagFormat::CrcSize;
    position += HeaderSize;
    std::int32_t ordinal = 0;
    for (std::uint32_t i = 0; i < header[1]; ++i) {
        std::array<std::uint32_t, 2> chunk{};  // tag, size
        if (const ImageResult result = ReadWords(chunk); result != ImageResult::Ok) {
            return result;
        }
        position += HeaderSize;
        if (chunk[1] > WagFormat::SizeLimit || position > UINT32_MAX) {
            return LogFail(ImageResult::NotAContainer);
        }
        const SGaf004Block block{static_cast<std::uint32_t>(position), chunk[1]};
        if (const ImageResult result = RecordBlock(chunk[0], block, directory, ordinal); result != ImageResult::Ok) {
            return result;
        }
        position += block.size;
        if (const ImageResult result = SeekTo(position); result != ImageResult::Ok) {
            return result;
        }
    }
    return ImageResult::Ok;
}

ImageResult CGaf004Loader::RecordBlock(std::uint32_t tag, const SGaf004Block& block, SGaf004Directory& directory,
                                       std::int32_t& ordinal) {
    const auto recordPicture = [&](SGaf004Block& place, std::uint32_t& codec, std::int32_t& number) {
        if (place.position != 0) {
            return ImageResult::Ok;  // only the first counts
        }
        if (block.size < WagFormat::CodecWordSize) {
            return LogFail(ImageResult::Damaged);
        }
        if (const ImageResult result = ReadWords({&codec, 1}); result != ImageResult::Ok) {
            return result;
        }
        if ((codec & 0xFFFF) != 0) {
            return LogFail(ImageResult::Damaged);
        }
        place = block;
        number = ordinal++;
        return ImageResult::Ok;
    };
    switch (tag) {
        case WagFormat::Picture:
            return recordPicture(directory.picture, directory.pictureCodec, directory.pictureOrdinal);
        case WagFormat::Alpha:
            return recordPicture(directory.alpha, directory.alphaCodec, directory.alphaOrdinal);
        case WagFormat::Name:
            if (block.size < WagFormat::CrcSize) {
                return LogFail(ImageResult::Damaged);
            }
            if (directory.nameCount < directory.names.size()) {
                directory.names[directory.nameCount++] = block;
            }
            break;
        case WagFormat::Comment:
            if (block.size < WagFormat::CrcSize) {
                return LogFail(ImageResult::Damaged);
            }
            if (directory.comment.position == 0) {
                directory.comment = block;
            }
            break;
        case WagFormat::Mosaic:
            if (directory.mosaic.position == 0) {
                directory.mosaic = block;
                directory.mosaicOrdinal = ordinal++;
            }
            break;
        default:
            break;
    }
    return ImageResult::Ok;
}

ImageResult CGaf004Loader::ReadBlock(const SGaf004Block& block, std::uint32_t skip, std::vector<std::byte>& out) {
    if (block.position == 0) {
        return LogFail(ImageResult::NoSuchEntry);
    }
    std::uint64_t fileSize = 0;
    if (Failed(m_file->GetSize(fileSize)) || std::uint64_t{block.position} + block.size > fileSize) {
        return LogFail(ImageResult::ReadFailed);
    }
    if (const ImageResult result = SeekTo(std::int64_t{block.position} + skip); result != ImageResult::Ok) {
        return result;
    }
    out.resize(block.size - skip);
    return out.empty() ? ImageResult::Ok : ReadUnscrambled(out.data(), out.size());
}

/// A text with a CRC over its stored, still scrambled bytes.
ImageResult CGaf004Loader::ReadText(const SGaf004Block& block, std::vector<std::byte>& text) {
    if (const ImageResult result = ReadBlock(block, 0, text); result != ImageResult::Ok) {
        return result;
    }
    const auto position = static_cast<std::uint64_t>(block.position - m_start);
    WagScramble(text, position, m_bodyKey);  // back to the stored bytes
    if (Crc16Update(text.data(), text.size()) != 0) {
        return LogFail(ImageResult::Damaged);
    }
    text.resize(text.size() - WagFormat::CrcSize);
    WagScramble(text, position, m_bodyKey);
    return ImageResult::Ok;
}

// What entries hold.

ImageResult CGaf004Loader::GetEntryInfo(std::uint32_t entry, SGaf004EntryInfo& info) {
    if (!m_file) {
        return LogFail(ImageResult::NotOpen);
    }
    if (entry >= m_info.entryCount) {
        return LogFail(ImageResult::NoSuchEntry);
    }
    info = {};
    info.entry = entry;
    SGaf004Directory& directory = info.directory;
    if (const ImageResult result = WalkEntry(entry, directory); result != ImageResult::Ok) {
        return LogResult(result);
    }
    if (const ImageResult result = ReadImageInfo(directory.picture, directory.pictureCodec, info.picture);
        result != ImageResult::Ok) {
        return LogResult(result);
    }
    return LogResult(ReadImageInfo(directory.alpha, directory.alphaCodec, info.alpha));
}

ImageResult CGaf004Loader::ReadImageInfo(const SGaf004Block& block, std::uint32_t codecWord, SGaf004ImageInfo& info) {
    if (block.position == 0) {
        return ImageResult::Ok;
    }
    info.dataSize = block.size - WagFormat::CodecWordSize;
    info.codec = codecWord;
    StreamSource source(*this, block);
    return WithCodec(source, codecWord, [&info](auto& codec) {
        const ImageResult result = codec.ReadHeader();
        info.width = codec.GetWidth();
        info.height = codec.GetHeight();
        DescribeColors(codec, info);
        return result;
    });
}

ImageResult CGaf004Loader::GetEntryName(std::uint32_t entry, std::uint32_t slot, std::u16string& name) {
    name.clear();
    SGaf004Directory directory;
    if (const ImageResult result = WalkEntry(entry, directory); result != ImageResult::Ok) {
        return LogResult(result);
    }
    if (slot >= directory.nameCount) {
        return LogFail(ImageResult::OutOfRange);
    }
    std::vector<std::byte> text;
    if (const ImageResult result = ReadText(directory.names[slot], text); result != ImageResult::Ok) {
        return LogResult(result);
    }
    const std::string_view bytes(reinterpret_cast<const char*>(text.data()), text.size());
    name = MbToWide(bytes.substr(0, bytes.find('\0')), CodePage::Japanese);
    return ImageResult::Ok;
}

ImageResult CGaf004Loader::ReadComment(std::uint32_t entry, std::vector<std::byte>& comment) {
    SGaf004Directory directory;
    const ImageResult result = WalkEntry(entry, directory);
    return LogResult(result == ImageResult::Ok ? ReadText(directory.comment, comment) : result);
}

ImageResult CGaf004Loader::ReadMosaic(std::uint32_t entry, std::vector<std::byte>& block) {
    SGaf004Directory directory;
    const ImageResult result = WalkEntry(entry, directory);
    return LogResult(result == ImageResult::Ok ? ReadBlock(directory.mosaic, 0, block) : result);
}

ImageResult CGaf004Loader::ReadImageStream(std::uint32_t entry, std::vector<std::byte>& stream) {
    SGaf004Directory directory;
    const ImageResult result = WalkEntry(entry, directory);
    return LogResult(result == ImageResult::Ok ? ReadBlock(directory.picture, WagFormat::CodecWordSize, stream)
                                               : result);
}

ImageResult CGaf004Loader::ReadAlphaStream(std::uint32_t entry, std::vector<std::byte>& stream) {
    SGaf004Directory directory;
    const ImageResult result = WalkEntry(entry, directory);
    return LogResult(result == ImageResult::Ok ? ReadBlock(directory.alpha, WagFormat::CodecWordSize, stream) : result);
}

// Decoding.

ImageResult CGaf004Loader::DecodeEntryToSurfaces(std::uint32_t entry, std::span<const SGaf004Target> targets,
                                                 const CancelPoll& cancelled) {
    for (const SGaf004Target& target : targets) {
        if (target.format != Gaf004Format::Masks) {
            return LogFail(ImageResult::BadArgument);
        }
    }
    if (cancelled && cancelled()) {
        return LogFail(ImageResult::Cancelled);
    }
    SGaf004Directory directory;
    if (const ImageResult result = WalkEntry(entry, directory); result != ImageResult::Ok) {
        return LogResult(result);
    }
    const bool hasAlpha = directory.alpha.position != 0;
    if (const ImageResult result = hasAlpha ? CheckAlphaFits(directory) : ImageResult::Ok; result != ImageResult::Ok) {
        return LogResult(result);
    }
    const ImageResult result =
        DecodeStream(directory.picture, directory.pictureCodec, ColorTargets(targets, hasAlpha), cancelled);
    if (result != ImageResult::Ok || !hasAlpha) {
        return LogResult(result);
    }
    return LogResult(DecodeStream(directory.alpha, directory.alphaCodec, AlphaTargets(targets), cancelled));
}

/// Targets have the picture's size, so a larger alpha picture would be written beyond them.
ImageResult CGaf004Loader::CheckAlphaFits(const SGaf004Directory& directory) {
    SGaf004ImageInfo picture, alpha;
    if (const ImageResult result = ReadImageInfo(directory.picture, directory.pictureCodec, picture);
        result != ImageResult::Ok) {
        return result;
    }
    if (const ImageResult result = ReadImageInfo(directory.alpha, directory.alphaCodec, alpha);
        result != ImageResult::Ok) {
        return result;
    }
    return alpha.width > picture.width || alpha.height > picture.height ? LogFail(ImageResult::Damaged)
                                                                        : ImageResult::Ok;
}

ImageResult CGaf004Loader::DecodeStream(const SGaf004Block& block, std::uint32_t codecWord,
                                        std::span<const SImageTarget> targets, const CancelPoll& cancelled) {
    if (targets.empty()) {
        return ImageResult::Ok;
    }
    if (block.position == 0) {
        return LogFail(ImageResult::NoSuchEntry);
    }
    StreamSource source(*this, block);
    return WithCodec(source, codecWord, [&](auto& codec) { return codec.DecodeToSurface(targets, cancelled); });
}

ImageResult CGaf004Loader::DecodeEntry(std::uint32_t entry, std::span<const SGaf004Target> targets,
                                       const RowDone& onRow) {
    if (entry >= m_info.entryCount || targets.empty()) {
        return LogFail(ImageResult::BadArgument);
    }
    SGaf004Directory directory;
    if (const ImageResult result = WalkEntry(entry, directory); result != ImageResult::Ok) {
        return LogResult(result);
    }
    std::vector<PixelWriter> writers;
    if (const ImageResult result = PixelWriter::Prepare(targets, writers); result != ImageResult::Ok) {
        return LogResult(result);
    }
    if (directory.picture.position == 0) {
        return LogFail(ImageResult::NoSuchEntry);
    }
    const PixelHandler writePixel = [&](const SImagePixel& pixel) {
        if (onRow && pixel.x + 1 == pixel.width) {
            onRow(pixel.y, pixel.height);
        }
        for (const PixelWriter& writer : writers) {
            writer.Write(pixel);
        }
    };
    StreamSource source(*this, directory.picture);
    return LogResult(WithCodec(source, directory.pictureCodec, [&](auto& codec) { return codec.Decode(writePixel); }));
}
