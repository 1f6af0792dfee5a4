#include "pictures/PngUtility.h"

#include "AppFolders.h"
#include "ArchiveWriter.h"
#include "PictureWriter.h"
#include "TestFiles.h"
#include "TestGraphics.h"
#include "app/ThreadWorker.h"
#include "pictures/ThreadJob_LoadPngSetForSTexture.h"

namespace {

D3DCOLOR ColorAt(int x, int y) {
    return D3DCOLOR::Argb(128, static_cast<std::uint8_t>(x), static_cast<std::uint8_t>(y), 7);
}

class PngUtility : public GraphicsFixture {
protected:
    File& Open(std::span<const std::byte> content) {
        EXPECT_EQ(file.Open(folder.Put("picture", content), FileMode::ReadWrite), S_OK);
        return file;
    }

    TempFolder folder;
    File file;
    SIZE size;
};

}  // namespace

TEST_F(PngUtility, LoadsIntoATextureThatFits) {
    // Inside another file, as in an archive.
    std::vector<std::byte> content = Bytes("before");
    const std::vector<std::byte> png = EncodePng({300, 200, ColorAt});
    content.insert(content.end(), png.begin(), png.end());
    Open(content).Seek(6, SeekFrom::Start);

    CSTexture texture;
    ASSERT_EQ(PngLoadToTexture(texture, &size, file, D3DFMT_A8R8G8B8, true), S_OK);
    EXPECT_EQ(texture.GetEdge(), 512u);
    EXPECT_EQ(size, (SIZE{300, 200}));
    EXPECT_EQ(ReadPixels(texture).At(299, 199), ColorAt(299, 199));

    CSTexture small;
    small.CreateSystemMemory(TheGraphics, 256);
    file.Seek(6, SeekFrom::Start);
    EXPECT_EQ(PngLoadToTexture(small, &size, file, D3DFMT_UNKNOWN, false), E_INVALID_DATA);
    EXPECT_TRUE(small.IsCreated());

    file.Seek(6, SeekFrom::Start);
    EXPECT_EQ(PngLoadToTexture(texture, &size, file, D3DFMT_A8R8G8B8, true, [] { return true; }), E_CANCELLED);
    EXPECT_FALSE(texture.IsCreated());
}

TEST_F(PngUtility, WritesAndReadsThumbnails) {
    CSSurface surface;
    ASSERT_EQ(surface.CreateSystemMemory(TheGraphics, 100, 75, D3DFMT_A8R8G8B8), S_OK);
    surface.FillColor({0x40112233});
    struct Case {
        RECT area;
        HRESULT result;
        SIZE size;
    };
    const Case cases[] = {{{-10, -10, 50, 50}, S_OK, {50, 50}},
                          {{0, 0, 1000, 1000}, S_OK, {100, 75}},
                          {{100, 0, 120, 10}, E_INVALID_DATA, {}}};
    for (const Case& test : cases) {
        Open({});
        EXPECT_EQ(SurfaceWritePng(file, surface, &test.area), test.result);
        if (Failed(test.result)) {
            continue;
        }
        file.Seek(0, SeekFrom::Start);
        CSSurface read;
        ASSERT_EQ(PngLoadToSurface(read, &size, file, D3DFMT_A8R8G8B8, true), S_OK);
        EXPECT_EQ(size, test.size);
        EXPECT_EQ(ReadPixels(read.GetSurface()).At(size.cx - 1, size.cy - 1), D3DCOLOR{0xFF112233});
    }
    File closed;
    EXPECT_EQ(SurfaceWritePng(closed, surface), E_WRITE_FAULT);
}

TEST_F(PngUtility, ASetGoesOnAfterAMissingFile) {
    AppFolders().data = folder.Root();
    const std::vector<std::byte> png = EncodePng({8, 8, ColorAt});
    folder.Put("gd.arc", MakeArchive({{u"a.png", png}, {u"c.png", png}}));
    CSTexture a, b, c;
    auto job = std::make_unique<CThreadJob_LoadPngSetForSTexture>();
    EXPECT_EQ(job->AddEntry(u"gd.arc", u"", a, nullptr, true), E_INVALIDARG);
    job->AddEntry(u"gd.arc", u"a.png", a, nullptr, true);
    job->AddEntry(u"gd.arc", u"b.png", b, nullptr, true);
    job->AddEntry(u"gd.arc", u"c.png", c, &size, true);
    TheThreadWorker.Start();
    JobId id = 0;
    ASSERT_EQ(JobAdd(&id, std::move(job), 0), S_OK);
    EXPECT_EQ(JobWait(id), S_OK);
    EXPECT_EQ(JobPoll(id), E_FILE_CORRUPT);
    TheThreadWorker.Stop();
    EXPECT_TRUE(a.IsCreated());
    EXPECT_FALSE(b.IsCreated());
    EXPECT_EQ(size, (SIZE{8, 8}));
    AppFolders() = {};
}
