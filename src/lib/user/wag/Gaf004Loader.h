// Reads picture containers (.wag, .4ag): numbered entries, each a PNG or JPEG picture, perhaps with a second picture
// for its alpha, up to three names, a comment and mosaic areas. Everything inside is lightly scrambled.
#pragma once

#include <array>
#include <span>
#include <string>
#include <vector>

#include "user/wag/ImageCodec.h"
#include "user/wag/JpegLoader.h"
#include "user/wag/PngLoader.h"

struct SGaf004Info {
    std::uint32_t version = 0;
    std::uint32_t entryCount = 0;
    std::array<char, 64> block{};  ///< Begins with the owner's name and a zero.
};

struct SGaf004ImageInfo {
    std::uint32_t dataSize = 0;  ///< The codec's stream with what trails it; 0 without the picture.
    std::uint32_t width = 0, height = 0;
    std::uint32_t codec = 0;      ///< As stored, with bit 1 set for a PNG picture that has alpha.
    std::uint32_t colorKind = 0;  ///< PngColorType or JpegColorSpace.
};

struct SGaf004Block {
    std::uint32_t position = 0;  ///< In the file; 0 when the entry has no such block.
    std::uint32_t size = 0;
};

/// Where the blocks of an entry lie.
struct SGaf004Directory {
    SGaf004Block picture, alpha, comment, mosaic;
    std::array<SGaf004Block, 3> names;
    std::uint32_t nameCount = 0;
    /// The picture, alpha and mosaic blocks are numbered together, from 0, in the order of the file. -1 for a missing
    /// one. A block's name has the same number.
    std::int32_t pictureOrdinal = -1, alphaOrdinal = -1, mosaicOrdinal = -1;
    std::uint32_t pictureCodec = 0, alphaCodec = 0;
};

struct SGaf004EntryInfo {
    std::uint32_t entry = 0;
    SGaf004ImageInfo picture, alpha;
    SGaf004Directory directory;

    /// Whether GetEntryName(entry, directory.pictureOrdinal) has something to give.
    bool HasName() const {
        return directory.pictureOrdinal >= 0 &&
               static_cast<std::uint32_t>(directory.pictureOrdinal) < directory.nameCount;
    }
};

enum class Gaf004Format : std::uint32_t {
    Rgba32 = 0,  ///< Bytes at the offsets that the channel fields name.
    Rgb32 = 1,   ///< The same; the fourth byte is left alone.
    Rgb24 = 2,
    Rgba16 = 3,  ///< 16-bit pixels, channels placed by masks.
    Rgb16 = 4,
    Grey8 = 5,
    Alpha8 = 6,
    Masks = 7,  ///< Channels placed by masks in 1 to 4 bytes.
};

/// Memory that receives an entry's picture. It must have room for the whole picture.
struct SGaf004Target {
    Gaf004Format format = Gaf004Format::Masks;
    bool ownAlpha = false;  ///< Takes alpha from the picture itself, never from the second picture.
    std::int32_t pitch = 0;
    std::uint32_t red = 0, green = 0, blue = 0, alpha = 0;  ///< Masks, or byte offsets.
    std::uint32_t bytesPerPixel = 0;
    std::byte* base = nullptr;  ///< Row 0.
};

/// One container at a time, used by one thread at a time. After a failed call the container stays usable.
class CGaf004Loader {
public:
    using Key = std::span<const std::uint8_t>;
    using RowDone = std::function<void(std::uint32_t row, std::uint32_t height)>;

    CGaf004Loader() = default;
    CGaf004Loader(const CGaf004Loader&) = delete;
    CGaf004Loader& operator=(const CGaf004Loader&) = delete;

    /// Opens the container that starts where the file stands. The file must stay open until Close.
    ImageResult OpenHandle(File& file, Key headerKey);
    ImageResult OpenFile(const Path& path, Key headerKey);
    void Close();
    bool IsOpen() const { return m_file != nullptr; }

    /// Unlocks the entries; the key follows from the owner's name in GetInfo. It outlives Close.
    ImageResult SetKeyMaterial(Key key);
    void ClearKeyMaterial() { m_bodyKey.clear(); }

    std::uint32_t GetEntryCount() const { return m_info.entryCount; }
    const SGaf004Info& GetInfo() const { return m_info; }
    ImageResult GetEntryInfo(std::uint32_t entry, SGaf004EntryInfo& info);
    ImageResult GetEntryName(std::uint32_t entry, std::uint32_t slot, std::u16string& name);

    /// Decodes into targets of format Masks: the picture first, then its alpha from the second picture.
    ImageResult DecodeEntryToSurfaces(std::uint32_t entry, std::span<const SGaf004Target> targets,
                                      const CancelPoll& cancelled);
    /// Decodes the picture alone, pixel by pixel, into targets of any format.
    ImageResult DecodeEntry(std::uint32_t entry, std::span<const SGaf004Target> targets, const RowDone& onRow);

    ImageResult ReadComment(std::uint32_t entry, std::vector<std::byte>& comment);
    ImageResult ReadMosaic(std::uint32_t entry, std::vector<std::byte>& block);
    ImageResult ReadImageStream(std::uint32_t entry, std::vector<std::byte>& stream);
    ImageResult ReadAlphaStream(std::uint32_t entry, std::vector<std::byte>& stream);

    /// To a position in the file, for ReadUnscrambled.
    ImageResult SeekTo(std::int64_t position);
    /// Exactly `count` bytes of an entry, with their running CRC when one is given.
    ImageResult ReadUnscrambled(void* to, std::size_t count, std::uint16_t* crc = nullptr);

private:
    class StreamSource;

    ImageResult ReadContainer(Key headerKey);
    ImageResult WalkEntry(std::uint32_t entry, SGaf004Directory& directory);
    ImageResult RecordBlock(std::uint32_t tag, const SGaf004Block& block, SGaf004Directory& directory,
                            std::int32_t& ordinal);
    /// Up to two scrambled numbers and the CRC of their stored bytes.
    ImageResult ReadWords(std::span<std::uint32_t> words);
    ImageResult ReadBlock(const SGaf004Block& block, std::uint32_t skip, std::vector<std::byte>& out);
    ImageResult ReadText(const SGaf004Block& block, std::vector<std::byte>& text);
    ImageResult ReadImageInfo(const SGaf004Block& block, std::uint32_t codecWord, SGaf004ImageInfo& info);
    ImageResult CheckAlphaFits(const SGaf004Directory& directory);
    ImageResult DecodeStream(const SGaf004Block& block, std::uint32_t codecWord, std::span<const SImageTarget> targets,
                             const CancelPoll& cancelled);

    File m_ownFile;
    File* m_file = nullptr;
    std::int64_t m_start = 0;
    SGaf004Info m_info;
    std::vector<std::uint32_t> m_offsets;  // of the entries, from the container's start
    std::vector<std::uint8_t> m_bodyKey;
};
