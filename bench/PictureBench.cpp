// Decoding pictures from a container into a texture's memory, against the bare libraries into a plain buffer.
#include "PictureBench.h"

#include <cstdio>  // the library's header needs it first

#include <jpeglib.h>
#include <png.h>

#include <cstring>
#include <filesystem>

#include "Bench.h"
#include "DataFileWriter.h"
#include "PictureWriter.h"
#include "WagWriter.h"
#include "app/DataKeys.h"
#include "user/wag/Gaf004Utility.h"

namespace {

constexpr std::uint32_t Width = 800, Height = 600;

/// Soft colours with some grain, like a painted background.
Picture Scene() {
    std::uint32_t noise = 1;
    return {Width, Height, [&noise](int x, int y) {
                noise = noise * 1664525 + 1013904223;
                const auto grain = static_cast<int>(noise >> 29);
                const auto channel = [grain](int value) {
                    return static_cast<std::uint8_t>((value & 0xFF) / 2 + grain);
                };
                return D3DCOLOR::Argb(255, channel(x / 4), channel(y / 3), channel((x + y) / 8));
            }};
}

void DecodeBarePng(std::span<const std::byte> file, std::vector<std::uint8_t>& pixels) {
    png_structp png = png_create_read_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    png_set_read_fn(png, &file, [](png_structp reader, png_bytep to, std::size_t count) {
        auto& left = *static_cast<std::span<const std::byte>*>(png_get_io_ptr(reader));
        std::memcpy(to, left.data(), count);
        left = left.subspan(count);
    });
    png_read_info(png, info);
    const std::size_t rowSize = png_get_rowbytes(png, info);
    pixels.resize(rowSize * Height);
    for (std::uint32_t y = 0; y < Height; ++y) {
        png_read_row(png, pixels.data() + y * rowSize, nullptr);
    }
    png_read_end(png, nullptr);
    png_destroy_read_struct(&png, &info, nullptr);
}

void DecodeBareJpeg(std::span<const std::byte> file, std::vector<std::uint8_t>& pixels) {
    jpeg_decompress_struct jpeg{};
    jpeg_error_mgr errors{};
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(file.data()), file.size());
    jpeg_read_header(&jpeg, TRUE);
    jpeg_start_decompress(&jpeg);
    pixels.resize(std::size_t{Width} * 3 * Height);
    while (jpeg.output_scanline < Height) {
        JSAMPROW row = pixels.data() + std::size_t{jpeg.output_scanline} * Width * 3;
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_decompress(&jpeg);
    jpeg_destroy_decompress(&jpeg);
}

std::string Measure(const std::vector<std::byte>& picture,
                    void (*decodeBare)(std::span<const std::byte>, std::vector<std::uint8_t>&)) {
    constexpr int Runs = 30;
    std::vector<std::uint8_t> plain;
    const double bare = BestOf(Runs, [&] { decodeBare(picture, plain); });

    const std::filesystem::path path = std::filesystem::temp_directory_path() / "kestrova-bench.wag";
    const WagEntry entry{.picture = picture};
    WriteDataFile(path, MakeWag(path.u16string(), {&entry, 1}));
    File file;
    CGaf004Loader reader;
    file.Open(path.u16string(), FileMode::Read);
    if (Failed(WagOpen(reader, file, path.u16string()))) {
        return "can't open the container";
    }
    std::vector<std::uint32_t> texture(1024 * 1024);
    const SGaf004Target target{.pitch = 1024 * 4,
                               .red = 0xFF0000,
                               .green = 0xFF00,
                               .blue = 0xFF,
                               .alpha = 0xFF000000,
                               .bytesPerPixel = 4,
                               .base = reinterpret_cast<std::byte*>(texture.data())};
    const double ours = BestOf(Runs, [&] { reader.DecodeEntryToSurfaces(0, {&target, 1}, {}); });
    file.Close();
    std::filesystem::remove(path);
    char text[64];
    std::snprintf(text, sizeof text, "%.2f  (%.2f ms)", ours / bare, ours * 1000);
    return text;
}

}  // namespace

std::string MeasurePngDecoding() {
    return Measure(EncodePng(Scene(), PngColorType::Rgba), DecodeBarePng);
}
std::string MeasureJpegDecoding() {
    return Measure(EncodeJpeg(Scene()), DecodeBareJpeg);
}
