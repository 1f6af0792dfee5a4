// What all picture codecs share: their result codes, where they read from, and how pixels are handed over.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <source_location>
#include <vector>

#include "files/File.h"

/// Codes of the codecs. Logs show them as numbers ("gr=10"), and WagErrorToHr gives each its HRESULT.
enum class ImageResult : std::uint32_t {
    Ok = 0,
    Failed = 1,
    OutOfMemory = 2,
    BadInterfaceVersion = 3,
    BadArgument = 4,
    BadValue = 5,  ///< A field of a target is out of its range.
    OpenFailed = 6,
    NotAContainer = 7,
    UnsupportedKind = 8,  ///< Interlaced, or a colour type that isn't written.
    Damaged = 9,
    ReadFailed = 10,
    WriteFailed = 11,
    NoReadStructure = 13,
    NoWriteStructure = 14,
    NoInfoStructure = 15,
    NotInitialised = 16,
    EmptyArea = 17,
    PngError = 18,
    Cancelled = 20,
    SeekFailed = 21,
    BadRecordSize = 22,
    NotOpen = 23,
    OutOfRange = 24,
    BadInterfaceRevision = 25,
    UnsupportedContainer = 26,
    NoKey = 28,
    UnsupportedCodec = 31,
    NoPalette = 32,
    JpegError = 33,
    NoSuchEntry = 34,  ///< Also: the entry lacks the block that was asked for.
    NotImplemented = 38,
    AccessDenied = 39,
    SharingViolation = 40,
    FileNotFound = 41,
    PathNotFound = 42,
};

/// Logs "error" at the caller, or "cancel", which the log file doesn't get, and hands the code on.
ImageResult LogFail(ImageResult code, std::source_location where = std::source_location::current());
/// Logs a failure of a lower call as "gr=%u" and hands the code on; silent for Ok.
ImageResult LogResult(ImageResult code, std::source_location where = std::source_location::current());

/// No picture of the game is wider or higher. A file that claims more is damaged, and must not take memory for it.
inline constexpr std::uint32_t MaxImageEdge = 4096;

/// A stream that a codec may read from its start more than once.
class IImageSource {
public:
    virtual ~IImageSource() = default;

    /// Up to `count` bytes; fewer only at the end of the stream.
    virtual ImageResult Read(void* to, std::size_t count, std::size_t& got) = 0;
    virtual ImageResult Rewind() = 0;
};

/// A picture that starts where the file stands now, so that one inside an archive is read in place.
class FileImageSource final : public IImageSource {
public:
    explicit FileImageSource(File& file) : m_file(file) {}

    /// Remembers the file's position as the start.
    HRESULT Begin() { return m_file.Tell(m_start); }
    ImageResult Read(void* to, std::size_t count, std::size_t& got) override;
    ImageResult Rewind() override;

private:
    File& m_file;
    std::int64_t m_start = 0;
};

/// Asked between rows; true stops the work with ImageResult::Cancelled. May be empty.
using CancelPoll = std::function<bool()>;

struct SImagePixel {
    std::uint32_t width = 0, height = 0;  ///< Of the whole picture.
    std::uint32_t x = 0, y = 0;
    std::uint8_t red = 0, green = 0, blue = 0, alpha = 0;
};

/// Rows from top to bottom, pixels from left to right.
using PixelHandler = std::function<void(const SImagePixel& pixel)>;

struct ImageRow;
using RowHandler = std::function<ImageResult(const ImageRow& row, std::uint32_t y)>;

enum class ImageFormat : std::uint32_t {
    Masks = 7,            ///< Pixels, each channel placed by its mask.
    PaletteColors = 8,    ///< The palette as one row of pixels; no picture.
    PaletteIndexes = 10,  ///< The indexes of a palette picture, a byte each.
    Nothing = 11,
};

/// Marks the record's version; it is no size in memory.
inline constexpr std::uint32_t ImageTargetSize = 60;

/// Memory that receives a picture. It must have room for the whole picture.
struct SImageTarget {
    std::uint32_t size = ImageTargetSize;
    std::byte* base = nullptr;  ///< Row 0.
    std::int32_t pitch = 0;     ///< Bytes from one row to the next.
    ImageFormat format = ImageFormat::Masks;
    std::uint32_t bytesPerPixel = 0;                                        ///< 1 to 4.
    std::uint32_t redMask = 0, greenMask = 0, blueMask = 0, alphaMask = 0;  ///< Bits outside all masks are kept.
    std::int32_t channelSource = -1;  ///< 0 or more: this one component of the source goes into every mask.
};
