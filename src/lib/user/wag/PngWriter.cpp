#include "user/wag/PngWriter.h"

#include <png.h>

#include <algorithm>
#include <csetjmp>
#include <vector>

#include "app/Log.h"
#include "text/Text.h"

/// The library reports errors by a long jump. Each call of it goes through Try, so that the jump never leaves a frame
/// whose objects have destructors.
class CPngWriter::Encoder {
public:
    explicit Encoder(const Output& output) : m_output(output) {}
    ~Encoder() { png_destroy_write_struct(&m_png, &m_info); }
    Encoder(const Encoder&) = delete;
    Encoder& operator=(const Encoder&) = delete;

    ImageResult Start(std::uint32_t width, std::uint32_t height, PngColorType colorType) {
        m_png = png_create_write_struct(PNG_LIBPNG_VER_STRING, this, OnError, OnWarning);
        if (!m_png) {
            return LogFail(ImageResult::NoWriteStructure);
        }
        m_info = png_create_info_struct(m_png);
        if (!m_info) {
            return LogFail(ImageResult::NoInfoStructure);
        }
        png_set_write_fn(m_png, this, OnWrite, [](png_structp) {});
        return Try([=, this] {
            png_set_IHDR(m_png, m_info, width, height, 8, static_cast<int>(colorType), PNG_INTERLACE_NONE,
                         PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
            png_write_info(m_png, m_info);
        });
    }
    ImageResult WriteRow(const std::uint8_t* row) {
        return Try([this, row] { png_write_row(m_png, row); });
    }
    ImageResult Finish() {
        return Try([this] { png_write_end(m_png, m_info); });
    }

private:
    template <typename Call>
    [[gnu::noinline]] ImageResult Try(Call call) {
        if (setjmp(png_jmpbuf(m_png)) != 0) {
            return LogFail(m_error);
        }
        call();
        return ImageResult::Ok;
    }

    [[gnu::noinline]] static void Show(std::u16string_view format, const char* message) {
        LogPrint(Here(), LogType::HookOnly, format, MbToWide(message));
    }
    static void OnError(png_structp png, png_const_charp message) {
        Show(u"CPngWriter : PngError : \"%s\"\n", message);
        png_longjmp(png, 1);
    }
    static void OnWarning(png_structp, png_const_charp message) {
        Show(u"CPngWriter : PngWarning : \"%s\"\n", message);
    }
    static void OnWrite(png_structp png, png_bytep bytes, std::size_t count) {
        Encoder& self = *static_cast<Encoder*>(png_get_io_ptr(png));
        if (self.m_output(std::as_bytes(std::span(bytes, count))) != ImageResult::Ok) {
            self.m_error = ImageResult::WriteFailed;
            png_error(png, "Write Error");
        }
    }

    const Output& m_output;
    png_structp m_png = nullptr;
    png_infop m_info = nullptr;
    ImageResult m_error = ImageResult::PngError;
};

namespace {

std::size_t ChannelsOf(PngColorType colorType) {
    switch (colorType) {
        case PngColorType::Grey:
            return 1;
        case PngColorType::GreyAlpha:
            return 2;
        case PngColorType::Rgb:
            return 3;
        case PngColorType::Rgba:
            return 4;
        case PngColorType::Palette:
            break;
    }
    return 0;
}

}  // namespace

ImageResult CPngWriter::Init(Output output) {
    if (!output) {
        return LogFail(ImageResult::BadArgument);
    }
    m_output = std::move(output);
    return ImageResult::Ok;
}

ImageResult CPngWriter::Write(const RECT& area, const PixelSource& pixelAt, PngColorType colorType) {
    if (!m_output) {
        return LogFail(ImageResult::NotInitialised);
    }
    if (!pixelAt) {
        return LogFail(ImageResult::BadArgument);
    }
    const std::size_t channels = ChannelsOf(colorType);
    if (channels == 0) {
        return LogFail(ImageResult::UnsupportedKind);
    }
    if (area.IsEmpty()) {
        return LogFail(ImageResult::EmptyArea);
    }
    SImageWritePixel pixel{.width = static_cast<std::uint32_t>(area.right) - static_cast<std::uint32_t>(area.left),
                           .height = static_cast<std::uint32_t>(area.bottom) - static_cast<std::uint32_t>(area.top),
                           .left = area.left,
                           .top = area.top};
    Encoder encoder(m_output);
    if (const ImageResult result = encoder.Start(pixel.width, pixel.height, colorType); result != ImageResult::Ok) {
        return result;
    }
    std::vector<std::uint8_t> row(pixel.width * channels);
    for (pixel.y = 0; pixel.y < pixel.height; ++pixel.y) {
        for (pixel.x = 0; pixel.x < pixel.width; ++pixel.x) {
            pixelAt(pixel);
            const std::uint8_t color[] = {pixel.red, pixel.green, pixel.blue, pixel.alpha};
            std::copy_n(color, channels, row.begin() + static_cast<std::ptrdiff_t>(pixel.x * channels));
        }
        if (const ImageResult result = encoder.WriteRow(row.data()); result != ImageResult::Ok) {
            return result;
        }
    }
    return encoder.Finish();
}
