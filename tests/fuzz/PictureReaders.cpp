#include <algorithm>

#include "FuzzReader.h"
#include "FuzzScreen.h"
#include "PictureWriter.h"
#include "WagWriter.h"
#include "app/DataKeys.h"
#include "pictures/PngUtility.h"
#include "pictures/WagUtility.h"
#include "user/wag/Gaf004Loader.h"
#include "user/wag/Gaf004Utility.h"

namespace {

constexpr std::uint32_t MaxEdge = 1024;  // larger pictures only cost time

/// Decodes as textures do, into memory of exactly the picture's size: so the sanitizer sees what is written beyond it.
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

constexpr std::u16string_view ContainerName = u"fuzz.wag";  ///< The keys of containers are made from their names.

void ReadContainer(const MemoryFile& input) {
    File file = input.Open();
    CGaf004Loader reader;
    reader.OpenHandle(file, WagKeyFromFileName(ContainerName));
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

/// As the stage loads its pictures.
void LoadTextures(const MemoryFile& input) {
    OpenFuzzScreen();
    for (std::uint32_t entry = 0; entry < 2; ++entry) {
        CSTexture texture;
        File file = input.Open();
        WagFrame frame;
        frame.fileName = ContainerName;
        frame.entry = entry;
        frame.maxEdge = MaxEdge;
        WagLoadFrameToTexture(texture, nullptr, file, frame);
    }
}

Picture SmallPicture() {
    return {5, 3, [](int x, int y) { return D3DCOLOR::Argb(x * 50, y * 80, 20, 200); }};
}
FuzzSeeds MakePngs() {
    FuzzSeeds seeds;
    for (const PngColorType type : {PngColorType::Rgba, PngColorType::Rgb, PngColorType::Grey}) {
        seeds.push_back(EncodePng(SmallPicture(), type));
    }
    return seeds;
}
FuzzSeeds MakeJpegs() {
    return {EncodeJpeg(SmallPicture()), EncodeJpeg(SmallPicture(), true)};
}
FuzzSeeds MakeContainers() {
    const std::vector<WagEntry> entries{
        {.picture = EncodePng(SmallPicture()), .names = {u"Face\\Smile"}, .comment = "comment"},
        {.picture = EncodeJpeg(SmallPicture()), .alpha = EncodePng(SmallPicture(), PngColorType::Grey)}};
    return {MakeWag(ContainerName, entries)};
}

const FuzzReader png("png", Decode<CPngLoader>, MakePngs);
const FuzzReader jpeg("jpeg", Decode<CJpegLoader>, MakeJpegs);
const FuzzReader container("picture-container", ReadContainer, MakeContainers);
const FuzzReader texture("picture-texture", LoadTextures, MakeContainers);

}  // namespace
