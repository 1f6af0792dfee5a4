#include "user/wag/PngLoader.h"

#include <png.h>

#include <csetjmp>
#include <string>

#include "app/Log.h"
#include "text/Text.h"
#include "user/wag/RowWriter.h"

namespace {

struct MessageCode {
    std::string_view text;  // in lower case
    ImageResult result;
};

/// The first text that occurs in the library's message decides.
constexpr MessageCode MessageCodes[] = {
    {"oversubscribed", ImageResult::Damaged},  {"crc error", ImageResult::Damaged},
    {"not a png file", ImageResult::Damaged},  {"invalid", ImageResult::Damaged},
    {"incorrect", ImageResult::Damaged},       {"bad ", ImageResult::Damaged},
    {"not enough", ImageResult::Damaged},      {"read error", ImageResult::ReadFailed},
    {"write error", ImageResult::WriteFailed},
};

ImageResult ResultOfMessage(std::string message) {
    for (char& c : message) {
        c = c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
    }
    for (const MessageCode& code : MessageCodes) {
        if (message.find(code.text) != std::string::npos) {
            return code.result;
        }
    }
    return ImageResult::PngError;
}

}  // namespace

/// The library reports errors by a long jump. Each call of it goes through Try, so that the jump never leaves a frame
/// whose objects have destructors.
class CPngLoader::Reader {
public:
    explicit Reader(IImageSource& source) : m_source(source) {}
    ~Reader() { png_destroy_read_struct(&m_png, &m_info, nullptr); }
    Reader(const Reader&) = delete;
    Reader& operator=(const Reader&) = delete;

    ImageResult Open() {
        if (const ImageResult result = m_source.Rewind(); result != ImageResult::Ok) {
            return LogResult(result);
        }
        m_png = png_create_read_struct(PNG_LIBPNG_VER_STRING, this, OnError, OnWarning);
        if (!m_png) {
            return LogFail(ImageResult::NoReadStructure);
        }
        m_info = png_create_info_struct(m_png);
        if (!m_info) {
            return LogFail(ImageResult::NoInfoStructure);
        }
        png_set_read_fn(m_png, this, OnRead);
#ifdef KESTROVA_FUZZ
        png_set_crc_action(m_png, PNG_CRC_QUIET_USE, PNG_CRC_QUIET_USE);
        png_set_option(m_png, PNG_IGNORE_ADLER32, PNG_OPTION_ON);
#endif
        return ImageResult::Ok;
    }

    ImageResult ReadHeader(Header& header) {
        return Try([this, &header] {
            png_read_info(m_png, m_info);
            header.width = png_get_image_width(m_png, m_info);
            header.height = png_get_image_height(m_png, m_info);
            header.bitDepth = png_get_bit_depth(m_png, m_info);
            header.colorType = static_cast<PngColorType>(png_get_color_type(m_png, m_info));
            header.interlace = png_get_interlace_type(m_png, m_info);
            header.compression = png_get_compression_type(m_png, m_info);
            header.filter = png_get_filter_type(m_png, m_info);
        });
    }
    /// Rows come with 8 bits a sample, whatever is stored.
    ImageResult Start(const Header& header, std::size_t& rowSize) {
        return Try([this, &header, &rowSize] {
            png_set_strip_16(m_png);
            if (header.colorType == PngColorType::Palette) {
                png_set_packing(m_png);
            } else if (header.bitDepth < 8) {
                png_set_expand_gray_1_2_4_to_8(m_png);
            }
            png_read_update_info(m_png, m_info);
            rowSize = png_get_rowbytes(m_png, m_info);
        });
    }
    ImageResult ReadRow(std::uint8_t* row) {
        return Try([this, row] { png_read_row(m_png, row, nullptr); });
    }
    ImageResult Finish() {
        return Try([this] { png_read_end(m_png, nullptr); });
    }
    /// Indexes beyond the stored colours are black.
    std::uint32_t GetPalette(PngPalette& palette) const {
        png_colorp colors = nullptr;
        int count = 0;
        if (png_get_PLTE(m_png, m_info, &colors, &count) == 0) {
            return 0;
        }
        for (int i = 0; i < count; ++i) {
            palette[static_cast<std::size_t>(i)] = {colors[i].red, colors[i].green, colors[i].blue};
        }
        return static_cast<std::uint32_t>(count);
    }

private:
    template <typename Call>
    [[gnu::noinline]] ImageResult Try(Call call) {
        if (setjmp(png_jmpbuf(m_png)) != 0) {
            return m_error;
        }
        call();
        return ImageResult::Ok;
    }

    [[gnu::noinline]] static ImageResult LogError(const char* message) {
        LogPrint(Here(), LogType::Error, u"CPngLoader : PngError : \"%s\"", MbToWide(message));
        return ResultOfMessage(message);
    }
    static void OnError(png_structp png, png_const_charp message) {
        static_cast<Reader*>(png_get_error_ptr(png))->m_error = LogError(message);
        png_longjmp(png, 1);
    }
    static void OnWarning(png_structp, png_const_charp message) {
        LogPrint(Here(), LogType::HookOnly, u"CPngLoader : PngWarning : \"%s\"\n", MbToWide(message));
    }
    static void OnRead(png_structp png, png_bytep to, std::size_t count) {
        std::size_t got = 0;
        const ImageResult result = static_cast<Reader*>(png_get_io_ptr(png))->m_source.Read(to, count, got);
        if (result != ImageResult::Ok || got != count) {
            png_error(png, "Read Error");
        }
    }

    IImageSource& m_source;
    png_structp m_png = nullptr;
    png_infop m_info = nullptr;
    ImageResult m_error = ImageResult::PngError;
};

namespace {

bool RowKindOf(PngColorType colorType, RowKind& kind) {
    switch (colorType) {
        case PngColorType::Grey:
            kind = RowKind::Grey;
            return true;
        case PngColorType::Rgb:
            kind = RowKind::Rgb;
            return true;
        case PngColorType::Palette:
            kind = RowKind::Palette;
            return true;
        case PngColorType::GreyAlpha:
            kind = RowKind::GreyAlpha;
            return true;
        case PngColorType::Rgba:
            kind = RowKind::Rgba;
            return true;
    }
    return false;
}

}  // namespace

ImageResult CPngLoader::Init(IImageSource* source) {
    if (!source) {
        return LogFail(ImageResult::BadArgument);
    }
    m_source = source;
    return ImageResult::Ok;
}

ImageResult CPngLoader::ReadHeader() {
    if (!m_source) {
        return LogFail(ImageResult::NotInitialised);
    }
    Reader reader(*m_source);
    if (const ImageResult result = reader.Open(); result != ImageResult::Ok) {
        return result;
    }
    return reader.ReadHeader(m_header);
}

ImageResult CPngLoader::DecodeRows(const CancelPoll& cancelled, const PaletteHandler& onPalette,
                                   const RowHandler& onRow) {
    Reader reader(*m_source);
    if (const ImageResult result = reader.Open(); result != ImageResult::Ok) {
        return result;
    }
    if (const ImageResult result = reader.ReadHeader(m_header); result != ImageResult::Ok) {
        return result;
    }
    RowKind kind{};
    if (m_header.interlace != PNG_INTERLACE_NONE || !RowKindOf(m_header.colorType, kind)) {
        return LogFail(ImageResult::UnsupportedKind);
    }
    std::size_t rowSize = 0;
    if (const ImageResult result = reader.Start(m_header, rowSize); result != ImageResult::Ok) {
        return result;
    }
    PngPalette palette{};
    if (const std::uint32_t colors = reader.GetPalette(palette); kind == RowKind::Palette && onPalette) {
        onPalette(palette, colors);
    }
    std::vector<std::uint8_t> samples(rowSize);
    const ImageRow row{.kind = kind, .samples = samples.data(), .count = m_header.width, .palette = &palette};
    for (std::uint32_t y = 0; y < m_header.height; ++y) {
        if (cancelled && cancelled()) {
            return LogFail(ImageResult::Cancelled);
        }
        if (const ImageResult result = reader.ReadRow(samples.data()); result != ImageResult::Ok) {
            return result;
        }
        if (const ImageResult result = onRow(row, y); result != ImageResult::Ok) {
            return result;
        }
    }
    return reader.Finish();
}

ImageResult CPngLoader::Decode(const PixelHandler& onPixel) {
    if (!m_source) {
        return LogFail(ImageResult::NotInitialised);
    }
    if (!onPixel) {
        return LogFail(ImageResult::BadArgument);
    }
    return DecodeRows({}, {}, [&](const ImageRow& row, std::uint32_t y) {
        ReadPixels(row, y, m_header.height, onPixel);
        return ImageResult::Ok;
    });
}

ImageResult CPngLoader::DecodeToSurface(std::span<const SImageTarget> targets, const CancelPoll& cancelled) {
    if (targets.empty()) {
        return LogFail(ImageResult::BadArgument);
    }
    if (!m_source) {
        return LogFail(ImageResult::NotInitialised);
    }
    std::vector<RowWriter> writers;
    if (const ImageResult result = RowWriter::Prepare(targets, RowWriter::Codec::Png, writers);
        result != ImageResult::Ok) {
        return result;
    }
    if (cancelled && cancelled()) {
        return LogFail(ImageResult::Cancelled);
    }
    const auto writePalette = [&](const PngPalette& palette, std::uint32_t count) {
        for (const RowWriter& writer : writers) {
            writer.WritePalette(palette, count);
        }
    };
    return DecodeRows(cancelled, writePalette,
                      [&](const ImageRow& row, std::uint32_t y) { return WriteRow(writers, row, y); });
}
