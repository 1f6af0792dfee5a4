#include "FuzzReader.h"
#include "app/DataKeys.h"
#include "user/wag/Gaf004Loader.h"
#include "user/wag/Gaf004Utility.h"

namespace {

constexpr std::uint32_t MaxEdge = 1024;  // larger pictures only cost time

/// Decodes the way that textures are filled, into memory that ends with the picture.
template <typename Codec>
void Decode(const MemoryFile& input) {
    File file = input.Open();
    FileImageSource source(file);
    Codec codec;
    codec.Init(&source);
    if (codec.ReadHeader() != ImageResult::Ok || codec.GetWidth() > MaxEdge || codec.GetHeight() > MaxEdge) {
        return;
    }
    std::vector<std::uint32_t> pixels(std::size_t{codec.GetWidth()} * codec.GetHeight());
    const SImageTarget target{.base = reinterpret_cast<std::byte*>(pixels.data()),
                              .pitch = static_cast<std::int32_t>(codec.GetWidth() * 4),
                              .bytesPerPixel = 4,
                              .redMask = 0xFF0000,
                              .greenMask = 0xFF00,
                              .blueMask = 0xFF,
                              .alphaMask = 0xFF000000};
    codec.DecodeToSurface({&target, 1}, {});
}

/// Samples are containers made under the name "fuzz.wag".
void ReadContainer(const MemoryFile& input) {
    File file = input.Open();
    CGaf004Loader reader;
    reader.OpenHandle(file, WagKeyFromFileName(u"fuzz.wag"));
    reader.SetKeyMaterial(WagKeyFromName(DataKeys::PictureOwner));
    std::u16string name;
    std::vector<std::byte> bytes;
    for (std::uint32_t entry = 0; entry < std::min(reader.GetEntryCount(), 4u); ++entry) {
        SGaf004EntryInfo info;
        reader.GetEntryInfo(entry, info);
        reader.GetEntryName(entry, 0, name);
        reader.ReadComment(entry, bytes);
        reader.ReadMosaic(entry, bytes);
        reader.ReadImageStream(entry, bytes);
    }
}

const FuzzReader png("png", Decode<CPngLoader>);
const FuzzReader jpeg("jpeg", Decode<CJpegLoader>);
const FuzzReader container("picture-container", ReadContainer);

}  // namespace
