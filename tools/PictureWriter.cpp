#include "PictureWriter.h"

#include <cstdio>  // the library's header needs it first

#include <jpeglib.h>

#include <cstdlib>
#include <stdexcept>

#include "app/ByteWriter.h"
#include "user/wag/PngWriter.h"

Picture::Picture(std::uint32_t pictureWidth, std::uint32_t pictureHeight,
                 const std::function<D3DCOLOR(int x, int y)>& colorAt)
    : width(pictureWidth), height(pictureHeight) {
    pixels.reserve(std::size_t{width} * height);
    for (std::uint32_t y = 0; y < height; ++y) {
        for (std::uint32_t x = 0; x < width; ++x) {
            pixels.push_back(colorAt(static_cast<int>(x), static_cast<int>(y)));
        }
    }
}

std::vector<std::byte> EncodePng(const Picture& picture, PngColorType colorType) {
    std::vector<std::byte> file;
    CPngWriter writer;
    writer.Init([&file](std::span<const std::byte> bytes) {
        file.insert(file.end(), bytes.begin(), bytes.end());
        return ImageResult::Ok;
    });
    const RECT area{0, 0, static_cast<std::int32_t>(picture.width), static_cast<std::int32_t>(picture.height)};
    const auto pixelAt = [&picture, colorType](SImageWritePixel& pixel) {
        const D3DCOLOR color = picture.At(pixel.x, pixel.y);
        pixel.red = color.Red();
        pixel.green = colorType == PngColorType::GreyAlpha ? color.Alpha() : color.Green();
        pixel.blue = color.Blue();
        pixel.alpha = color.Alpha();
    };
    if (writer.Write(area, pixelAt, colorType) != ImageResult::Ok) {
        throw std::runtime_error("can't encode a PNG picture");
    }
    return file;
}

std::vector<std::byte> EncodeJpeg(const Picture& picture, bool grey, int quality) {
    jpeg_compress_struct jpeg{};
    jpeg_error_mgr errors{};  // its way to report an error is to end the program, which suits a tool
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    jpeg_mem_dest(&jpeg, &bytes, &size);
    jpeg.image_width = picture.width;
    jpeg.image_height = picture.height;
    jpeg.input_components = grey ? 1 : 3;
    jpeg.in_color_space = grey ? JCS_GRAYSCALE : JCS_RGB;
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, quality, TRUE);
    jpeg_start_compress(&jpeg, TRUE);
    for (std::uint32_t y = 0; y < picture.height; ++y) {
        std::vector<std::uint8_t> row;
        for (std::uint32_t x = 0; x < picture.width; ++x) {
            const D3DCOLOR color = picture.At(x, y);
            row.push_back(color.Red());
            if (!grey) {
                row.push_back(color.Green());
                row.push_back(color.Blue());
            }
        }
        JSAMPROW rows[] = {row.data()};
        jpeg_write_scanlines(&jpeg, rows, 1);
    }
    jpeg_finish_compress(&jpeg);
    const auto* first = reinterpret_cast<const std::byte*>(bytes);
    std::vector<std::byte> file(first, first + size);
    jpeg_destroy_compress(&jpeg);
    std::free(bytes);
    return file;
}

void AppendOrigin(std::vector<std::byte>& file, POINT origin) {
    ByteWriter trailer;
    trailer.WriteText("ORGN");
    trailer.Write(origin);
    trailer.WriteCrc();
    file.insert(file.end(), trailer.Data().begin(), trailer.Data().end());
}
