#include "pictures/WagUtility.h"

#include "AppFolders.h"
#include "MainWindow.h"
#include "PictureWriter.h"
#include "TestFiles.h"
#include "TestGraphics.h"
#include "WagWriter.h"
#include "app/File.h"
#include "app/ThreadWorker.h"
#include "pictures/STextureArray.h"
#include "threads/Clock.h"
#include "user/wag/4agContentsInfo.h"

namespace {

std::vector<std::byte> Plain(std::uint32_t width, std::uint32_t height, std::uint32_t argb) {
    return EncodePng({width, height, [argb](int, int) { return D3DCOLOR{argb}; }});
}

/// A data folder with one container: a picture with an origin, one without a name, and one that is square.
class WagUtility : public GraphicsFixture {
protected:
    void SetUp() override {
        GraphicsFixture::SetUp();
        MarkMainThread();
        AppFolders().data = folder.Root();
        std::vector<std::byte> withOrigin = Plain(300, 200, 0xFF102030);
        AppendOrigin(withOrigin, {-3, 40});
        entries = {{.picture = withOrigin, .names = {u"Face\\Smile"}},
                   {.picture = Plain(8, 8, 0xFF0000FF)},
                   {.picture = Plain(512, 512, 0x80808080), .names = {u"Face\\Sad"}}};
        Put(u"bu0000.wag", "bu0000.wag");
    }
    void TearDown() override {
        AppFolders() = {};
        GraphicsFixture::TearDown();
    }

    void Put(std::u16string_view keyName, std::string_view name) { folder.Put(name, MakeWag(keyName, entries)); }
    static WagFrame Frame(std::uint32_t entry) {
        WagFrame frame;
        frame.fileName = u"BU0000.wag";
        frame.entry = entry;
        return frame;
    }

    TempFolder folder;
    std::vector<WagEntry> entries;
    CSTexture texture;
    SIZE size;
};

}  // namespace

TEST_F(WagUtility, LoadsWhereAPictureFits) {
    ASSERT_EQ(WagLoadFrameFromFile(texture, &size, Frame(0)), S_OK);
    EXPECT_EQ(size, (SIZE{300, 200}));
    EXPECT_EQ(texture.GetEdge(), 512u);

    struct Case {
        std::uint32_t entry;
        POINT at;
        HRESULT result;
    };
    const Case cases[] = {{0, {200, 300}, S_OK},       {0, {300, 0}, E_FAIL}, {0, {-1, 0}, E_INVALIDARG},
                          {0, {INT32_MAX, 0}, E_FAIL}, {2, {0, 0}, S_OK},     {3, {0, 0}, E_FILE_CORRUPT}};
    for (const Case& test : cases) {
        texture.FillColor(0, 0, 0, 0);
        WagFrame frame = Frame(test.entry);
        frame.create = false;
        frame.at = test.at;
        EXPECT_EQ(WagLoadFrameFromFile(texture, &size, frame), test.result) << test.at.x;
    }
    WagFrame corner = Frame(0);
    corner.create = false;
    corner.at = {200, 300};
    texture.FillColor(0, 0, 0, 0);
    WagLoadFrameFromFile(texture, &size, corner);
    const Pixels pixels = ReadPixels(texture);
    EXPECT_EQ(pixels.At(499, 499), D3DCOLOR{0xFF102030});
    EXPECT_EQ(pixels.At(199, 300), D3DCOLOR{0});
    EXPECT_EQ(pixels.At(500, 499), D3DCOLOR{0});
}

TEST_F(WagUtility, TakesNoMemoryForPicturesThatNobodyCanUse) {
    entries = {{.picture = Plain(MaxImageEdge + 1, 1, 0xFF102030)}};
    Put(u"bu0000.wag", "bu0000.wag");
    WagFrame frame = Frame(0);
    EXPECT_EQ(WagLoadFrameFromFile(texture, &size, frame), E_FILE_CORRUPT);
    EXPECT_FALSE(texture.IsCreated());
    frame.maxEdge = MaxImageEdge + 1;
    EXPECT_EQ(WagLoadFrameFromFile(texture, &size, frame), S_OK);
}

TEST_F(WagUtility, KeepsTheTopBitsIn16BitTextures) {
    WagFrame frame = Frame(0);
    frame.format = D3DFMT_A4R4G4B4;
    ASSERT_EQ(WagLoadFrameFromFile(texture, &size, frame), S_OK);
    EXPECT_EQ(ReadPixels(texture).At(0, 0), D3DCOLOR{0xFF112233});
}

TEST_F(WagUtility, LoadsInTheBackground) {
    TheThreadWorker.Start();
    JobId good = 0, bad = 0, offThread = 0;
    CSTexture other;
    EXPECT_EQ(WagLoadBustup(texture, 2, true, &size, nullptr, &good), S_OK);
    EXPECT_EQ(WagLoadFrameAsync(other, nullptr, Frame(3), bad), S_OK);
    std::thread([&] { EXPECT_EQ(WagLoadFrameAsync(other, nullptr, Frame(0), offThread), E_WRONG_STATE); }).join();
    EXPECT_EQ(offThread, 0u);
    JobWait(bad);
    EXPECT_EQ(JobPoll(good), S_OK);
    EXPECT_EQ(JobPoll(bad), E_FILE_CORRUPT);
    TheThreadWorker.Stop();
    EXPECT_EQ(size, (SIZE{512, 512}));
    EXPECT_EQ(ReadPixels(texture).At(511, 511), D3DCOLOR{0x80808080});
}

TEST_F(WagUtility, PackedIdsNameContainerAndEntry) {
    std::u16string name;
    std::uint32_t entry = 0;
    WagMakeBustupName(0x0A05, name, entry);
    EXPECT_EQ(name, u"bu0005.wag");
    EXPECT_EQ(entry, 5u);

    Put(u"fa0005.wag", "fa0005.wag");
    Put(u"bg0005.wag", "bg0005.wag");
    EXPECT_EQ(WagLoadFace(texture, 0x0A02, true, &size), S_OK);
    EXPECT_EQ(size, (SIZE{8, 8}));
    EXPECT_EQ(WagLoadFace(texture, 0, true, &size), E_INVALIDARG);
    EXPECT_EQ(WagLoadBackground(texture, 0x1401, true, &size), S_OK);
    EXPECT_EQ(size, (SIZE{8, 8}));
    EXPECT_TRUE(WagGetBackgroundFrameSize(0x1401, &size));
    EXPECT_EQ(size, (SIZE{300, 200}));

    EXPECT_TRUE(WagGetBustupFrameSize(1, true, &size));
    EXPECT_TRUE(WagGetBustupFrameSize(2, false, &size));
    EXPECT_FALSE(WagGetBustupFrameSize(2, true, &size));
    EXPECT_FALSE(WagGetBustupFrameSize(0, false, &size));
}

TEST_F(WagUtility, TellsWhatAContainerHolds) {
    CRWFile file;
    ASSERT_EQ(file.Open(folder.Root() + u"bu0000.wag", FileMode::Read), S_OK);
    File& handle = file.GetHandle();
    const auto rewind = [&handle] { handle.Seek(0, SeekFrom::Start); };
    C4agContentsInfo contents;
    ASSERT_EQ(contents.Load(handle, u"bu0000.wag"), S_OK);
    ASSERT_EQ(contents.Entries().size(), 3u);
    EXPECT_EQ(contents.Entries()[1].name, u"");
    EXPECT_EQ(contents.Entries()[0].height, 200u);
    EXPECT_EQ(contents.FindByName(u"SAD", false), 2);
    EXPECT_EQ(contents.FindByName(u"SAD", true), -1);
    EXPECT_EQ(contents.FindByName(u"face\\smile", true), 0);

    std::uint32_t entry = 9;
    rewind();
    EXPECT_EQ(WagFindEntryByName(entry, handle, u"bu0000.wag", u"S", false), S_OK);
    EXPECT_EQ(entry, 0u);
    rewind();
    EXPECT_EQ(WagFindEntryByName(entry, handle, u"bu0000.wag", u"s", false), E_NOT_FOUND);

    POINT origin;
    rewind();
    EXPECT_EQ(WagReadEntryOrigin(origin, handle, u"bu0000.wag", 0), S_OK);
    EXPECT_EQ(origin, (POINT{-3, 40}));
    rewind();
    EXPECT_EQ(WagReadEntryOrigin(origin, handle, u"bu0000.wag", 1), E_FILE_CORRUPT);

    CRWFile plain;
    plain.Open(folder.Put("plain.png", entries[0].picture), FileMode::Read);
    origin = {};
    EXPECT_EQ(WagReadOrigin(origin, plain), S_OK);
    EXPECT_EQ(origin, (POINT{-3, 40}));
}

TEST_F(WagUtility, TextureArraysHoldAllOrNothing) {
    CRWFile file;
    file.Open(folder.Root() + u"bu0000.wag", FileMode::Read);
    CSTextureArray textures;
    ASSERT_EQ(textures.LoadFromOpenFile(file, u"bu0000.wag"), S_OK);
    ASSERT_EQ(textures.GetCount(), 3u);
    EXPECT_EQ(ReadPixels(*textures.GetTexture(1)).At(7, 7), D3DCOLOR{0xFF0000FF});
    EXPECT_EQ(textures.GetTexture(3), nullptr);

    entries[1].picture.resize(60);
    Put(u"cut.wag", "cut.wag");
    file.Open(folder.Root() + u"cut.wag", FileMode::Read);
    EXPECT_TRUE(Failed(textures.LoadFromOpenFile(file, u"cut.wag")));
    EXPECT_EQ(textures.GetCount(), 0u);
}

// The screen holds its lock while it changes its mode, and the picture that loads meanwhile asks it for its format.
TEST_F(WagUtility, JobsMayBePolledWhileTheScreenChangesItsMode) {
    TheThreadWorker.Start();
    JobId job = 0;
    HRESULT last = S_FALSE;
    TheGraphics.SetDeviceCallbacks(nullptr, [&](CGraphics&) {
        WagFrame frame = Frame(2);
        frame.create = true;
        EXPECT_EQ(WagLoadFrameAsync(texture, &size, frame, job), S_OK);
        for (int i = 0; i < 50 && last == S_FALSE; ++i) {
            Clock::Sleep(1);
            last = JobPoll(job);
        }
        return true;
    });
    EXPECT_EQ(TheGraphics.ChangeDisplayMode(DisplayMode::Window, true), S_OK);
    TheGraphics.SetDeviceCallbacks(nullptr, nullptr);
    if (last == S_FALSE) {
        MayFail(JobWait(job));
        last = JobPoll(job);
    }
    EXPECT_EQ(last, S_OK);
    EXPECT_EQ(size, (SIZE{512, 512}));
    TheThreadWorker.Stop();
}
