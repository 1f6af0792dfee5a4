#include "user/wag/Gaf004Loader.h"

#include <gtest/gtest.h>

#include "MosaicWriter.h"
#include "PictureWriter.h"
#include "TestFiles.h"
#include "WagWriter.h"
#include "app/ByteWriter.h"
#include "app/DataKeys.h"
#include "user/wag/Gaf004Utility.h"
#include "user/wag/WagScrambling.h"

namespace {

constexpr std::u16string_view Name = u"title.wag";
constexpr std::uint32_t Edge = 8;

Picture Plain(std::uint32_t argb, std::uint32_t edge = Edge) {
    return {edge, edge, [argb](int, int) { return D3DCOLOR{argb}; }};
}

struct Argb {
    std::array<std::uint32_t, Edge * Edge> pixels{};

    SGaf004Target Target() {
        return {.pitch = Edge * 4,
                .red = 0xFF0000,
                .green = 0xFF00,
                .blue = 0xFF,
                .alpha = 0xFF000000,
                .bytesPerPixel = 4,
                .base = reinterpret_cast<std::byte*>(pixels.data())};
    }
};

/// A container on the disk, opened and unlocked.
class Container {
public:
    explicit Container(std::span<const std::byte> bytes) {
        m_file.Open(m_folder.Put("title.wag", bytes), FileMode::Read);
        opened = reader.OpenHandle(m_file, WagKeyFromFileName(Name));
        reader.SetKeyMaterial(WagKeyFromName(DataKeys::PictureOwner));
    }

    CGaf004Loader reader;
    ImageResult opened = ImageResult::Failed;

private:
    TempFolder m_folder;
    File m_file;
};

ImageResult Decode(CGaf004Loader& reader, std::uint32_t entry, const SGaf004Target& target) {
    return reader.DecodeEntryToSurfaces(entry, {&target, 1}, {});
}

}  // namespace

TEST(Gaf004Loader, ReadsEverythingThatAnEntryHolds) {
    std::vector<std::byte> withOrigin = EncodePng(Plain(0x80102030));
    AppendOrigin(withOrigin, {-3, 40});
    const WagEntry entries[] = {
        {.picture = withOrigin,
         .names = {u"顔\\笑い", u"second"},
         .comment = "made by hand",
         .mosaic = {{.a = 4, .b = 4, .c = 2, .d = 1}}},
        {.picture = EncodeJpeg(Plain(0xFF808080)), .alpha = EncodeJpeg(Plain(0xFF404040), true)},
    };
    Container container(MakeWag(Name, entries));
    CGaf004Loader& reader = container.reader;
    ASSERT_EQ(container.opened, ImageResult::Ok);
    ASSERT_EQ(reader.GetEntryCount(), 2u);

    SGaf004EntryInfo info;
    ASSERT_EQ(reader.GetEntryInfo(0, info), ImageResult::Ok);
    EXPECT_EQ(info.picture.width, Edge);
    EXPECT_EQ(info.picture.dataSize, withOrigin.size());
    EXPECT_EQ(info.picture.codec, 2u);  // a PNG with alpha
    EXPECT_TRUE(info.HasName());
    std::u16string name;
    ASSERT_EQ(reader.GetEntryName(0, 0, name), ImageResult::Ok);
    EXPECT_EQ(name, u"顔\\笑い");
    EXPECT_EQ(reader.GetEntryName(0, 2, name), ImageResult::OutOfRange);
    std::vector<std::byte> bytes;
    ASSERT_EQ(reader.ReadComment(0, bytes), ImageResult::Ok);
    EXPECT_EQ(bytes, Bytes("made by hand"));
    ASSERT_EQ(reader.ReadMosaic(0, bytes), ImageResult::Ok);
    EXPECT_EQ(bytes, MakeMosaicBlock(entries[0].mosaic));
    ASSERT_EQ(reader.ReadImageStream(0, bytes), ImageResult::Ok);
    EXPECT_EQ(bytes, withOrigin);

    ASSERT_EQ(reader.GetEntryInfo(1, info), ImageResult::Ok);
    EXPECT_EQ(info.alpha.colorKind, static_cast<std::uint32_t>(JpegColorSpace::Grey));
    EXPECT_FALSE(info.HasName());
    ASSERT_EQ(reader.ReadAlphaStream(1, bytes), ImageResult::Ok);
    EXPECT_EQ(bytes, entries[1].alpha);
    EXPECT_EQ(reader.ReadMosaic(1, bytes), ImageResult::NoSuchEntry);
}

TEST(Gaf004Loader, TakesAlphaFromThePictureOrFromTheSecondOne) {
    const WagEntry entries[] = {
        {.picture = EncodePng(Plain(0x80102030))},
        {.picture = EncodePng(Plain(0xFF102030), PngColorType::Rgb), .alpha = EncodePng(Plain(0xFF40FFFF))},
        {.picture = EncodePng(Plain(0xFF102030)), .alpha = EncodePng(Plain(0xFF404040, Edge + 1))},
    };
    Container container(MakeWag(Name, entries));
    Argb argb;
    ASSERT_EQ(Decode(container.reader, 0, argb.Target()), ImageResult::Ok);
    EXPECT_EQ(argb.pixels.back(), 0x80102030);
    ASSERT_EQ(Decode(container.reader, 1, argb.Target()), ImageResult::Ok);
    EXPECT_EQ(argb.pixels.back(), 0x40102030);

    SGaf004Target ownAlpha = argb.Target();
    ownAlpha.ownAlpha = true;
    ASSERT_EQ(Decode(container.reader, 1, ownAlpha), ImageResult::Ok);
    EXPECT_EQ(argb.pixels.back(), 0xFF102030);

    argb.pixels.fill(0x00556677);
    SGaf004Target alphaOnly = argb.Target();
    alphaOnly.red = alphaOnly.green = alphaOnly.blue = 0;
    ASSERT_EQ(Decode(container.reader, 1, alphaOnly), ImageResult::Ok);
    EXPECT_EQ(argb.pixels.back(), 0x40556677);

    // An alpha picture larger than the picture would be written beyond the target.
    argb.pixels.fill(0);
    EXPECT_EQ(Decode(container.reader, 2, argb.Target()), ImageResult::Damaged);
    EXPECT_EQ(argb.pixels, Argb{}.pixels);
}

TEST(Gaf004Loader, DecodesIntoEveryPixelFormat) {
    const WagEntry entries[] = {{.picture = EncodePng(Plain(0x80FF4020, 1))}};
    Container container(MakeWag(Name, entries));
    struct Case {
        Gaf004Format format;
        std::array<std::uint32_t, 4> channels;
        std::uint32_t expected;  // over bytes that were 0xEE
    };
    const Case cases[] = {
        {Gaf004Format::Rgba32, {0, 1, 2, 3}, 0x802040FF},
        {Gaf004Format::Rgb32, {2, 1, 0, 3}, 0xEEFF4020},
        {Gaf004Format::Rgb24, {2, 1, 0, 0}, 0xEEFF4020},
        {Gaf004Format::Rgba16, {0x0F00, 0x00F0, 0x000F, 0xF000}, 0xEEEE8F42},
        {Gaf004Format::Rgb16, {0xF800, 0x07E0, 0x001F, 0xFFFF}, 0xEEEEFA04},
        {Gaf004Format::Grey8, {}, 0xEEEEEE75},
        {Gaf004Format::Alpha8, {}, 0xEEEEEE80},
    };
    for (const Case& test : cases) {
        std::uint32_t pixel = 0xEEEEEEEE;
        const SGaf004Target target{.format = test.format,
                                   .pitch = 4,
                                   .red = test.channels[0],
                                   .green = test.channels[1],
                                   .blue = test.channels[2],
                                   .alpha = test.channels[3],
                                   .base = reinterpret_cast<std::byte*>(&pixel)};
        EXPECT_EQ(container.reader.DecodeEntry(0, {&target, 1}, {}), ImageResult::Ok);
        EXPECT_EQ(pixel, test.expected) << static_cast<int>(test.format);
    }
    SGaf004Target bad{.format = static_cast<Gaf004Format>(8)};
    EXPECT_EQ(container.reader.DecodeEntry(0, {&bad, 1}, {}), ImageResult::NotImplemented);
    bad.format = static_cast<Gaf004Format>(11);
    EXPECT_EQ(container.reader.DecodeEntry(0, {&bad, 1}, {}), ImageResult::BadValue);
}

TEST(Gaf004Loader, SaysWhyItRefuses) {
    const WagEntry entries[] = {{.picture = EncodePng(Plain(0xFF102030))}};
    Container container(MakeWag(Name, entries));
    CGaf004Loader& reader = container.reader;
    SGaf004EntryInfo info;
    Argb argb;
    const SGaf004Target target = argb.Target();
    EXPECT_EQ(reader.GetEntryInfo(1, info), ImageResult::NoSuchEntry);
    EXPECT_EQ(reader.DecodeEntry(1, {&target, 1}, {}), ImageResult::BadArgument);
    EXPECT_EQ(Decode(reader, 1, target), ImageResult::OutOfRange);
    EXPECT_EQ(reader.DecodeEntryToSurfaces(0, {&target, 1}, [] { return true; }), ImageResult::Cancelled);
    EXPECT_EQ(reader.SetKeyMaterial(std::array<std::uint8_t, 1>{1}), ImageResult::BadArgument);
    reader.ClearKeyMaterial();
    EXPECT_EQ(reader.GetEntryInfo(0, info), ImageResult::NoKey);
    reader.Close();
    EXPECT_EQ(reader.GetEntryInfo(0, info), ImageResult::NotOpen);
    EXPECT_EQ(reader.OpenFile(u"/nowhere.wag", WagKeyFromFileName(Name)), ImageResult::FileNotFound);
}

TEST(Gaf004Loader, NoticesDamage) {
    const WagEntry entry{.picture = EncodePng(Plain(0xFF102030)), .names = {u"name"}};
    const std::vector<std::byte> intact = MakeWag(Name, {&entry, 1});
    const WagPadding padding = WagPaddingOf(WagKeyFromFileName(Name));
    const std::size_t table = WagFormat::HeaderSize + padding.before;
    const std::size_t body = table + 4 + padding.after + 2;
    struct Case {
        const char* name;
        std::size_t at;
        ImageResult opened;
        ImageResult decoded = ImageResult::NotOpen;
    };
    const Case cases[] = {
        {"tag", 0, ImageResult::NotAContainer},
        {"version", 5, ImageResult::UnsupportedContainer},
        {"owner block", 30, ImageResult::NotAContainer},
        {"entry count, far too large", 73, ImageResult::ReadFailed},
        {"padding", WagFormat::HeaderSize, ImageResult::NotAContainer},
        {"offsets", table, ImageResult::NotAContainer},
        {"entry", body + 4, ImageResult::Ok, ImageResult::Damaged},
        {"block size", body + 10 + 7, ImageResult::Ok, ImageResult::Damaged},
        {"codec", body + 20 + 2, ImageResult::Ok, ImageResult::Damaged},
        {"picture", body + 20 + 6 + 50, ImageResult::Ok, ImageResult::Damaged},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        std::vector<std::byte> bytes = intact;
        bytes[test.at] ^= std::byte{0x42};
        Container container(bytes);
        EXPECT_EQ(container.opened, test.opened);
        Argb argb;
        EXPECT_EQ(Decode(container.reader, 0, argb.Target()), test.decoded);
    }
    for (const std::size_t size : {std::size_t{0}, std::size_t{80}, body + 15, body + 60}) {
        Container container({intact.data(), size});
        Argb argb;
        EXPECT_NE(Decode(container.reader, 0, argb.Target()), ImageResult::Ok) << size;
    }
}
