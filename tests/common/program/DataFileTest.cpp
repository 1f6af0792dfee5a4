#include "DataFile.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "AppFolders.h"
#include "ArchiveWriter.h"
#include "TestFiles.h"

namespace {

class DataFile : public testing::Test {
protected:
    void SetUp() override {
        AppFolders().data = folder.Root() + u"data/";
        folder.Put("data/gd.arc", MakeArchive({{u"logo.png", Bytes("archived")}, {u"..\\out.png", Bytes("odd name")}}));
    }
    void TearDown() override { AppFolders() = {}; }

    std::string Read(std::u16string_view entry) {
        CArchiveReader window;
        fromArchive = false;
        std::vector<std::byte> content;
        EXPECT_EQ(OpenDataFile(window, u"Gd.arc", entry, &fromArchive), S_OK);
        EXPECT_EQ(window.ReadAll(content), S_OK);
        return {reinterpret_cast<const char*>(content.data()), content.size()};
    }

    TempFolder folder;
    bool fromArchive = false;
};

}  // namespace

TEST_F(DataFile, LooseFilesWinOverTheArchive) {
    EXPECT_EQ(Read(u"logo.png"), "archived");
    EXPECT_TRUE(fromArchive);
    folder.Put("data/gd/Logo.png", "loose");
    EXPECT_EQ(Read(u"logo.png"), "loose");
    EXPECT_FALSE(fromArchive);
    CPartialFile window;
    EXPECT_EQ(OpenDataFileByIndex(window, u"gd.arc", 0, &fromArchive), S_OK);
    EXPECT_FALSE(fromArchive);

    folder.Put("data/gd/sub/a.png", "below");
    EXPECT_EQ(Read(u"sub/x\\../a.png"), "below");
    EXPECT_EQ(OpenDataFile(window, u"gd.arc", u"sub"), E_FILE_CORRUPT);  // a folder is no loose file
}

TEST_F(DataFile, OnlyTheArchivesOwnExtensionIsLeftOut) {
    AppFolders().data = folder.Root() + u".local/data/";
    folder.Put(".local/data/gd/a.png", "loose");
    for (const std::u16string_view archive : {u"gd", u"gd.arc"}) {
        EXPECT_EQ(DataFileExists(archive, u"a.png"), S_OK);
    }
}

TEST_F(DataFile, NamesThatLeaveTheArchivesFolderAreNoLooseFiles) {
    folder.Put("data/out.png", "must not be read");
    folder.Put("data/gd/x", "");
    EXPECT_EQ(Read(u"..\\out.png"), "odd name");
    const Path outside = folder.Root() + u"data/out.png";
    for (const std::u16string& name : {std::u16string(u"../out.png"), std::u16string(u"x/../../out.png"), outside,
                                       u"\\" + outside, std::u16string(u"C:\\out.png")}) {
        EXPECT_EQ(DataFileExists(u"gd.arc", name), E_NOT_FOUND);
    }
}

TEST_F(DataFile, FailuresHaveTheirResults) {
    CPartialFile window;
    EXPECT_EQ(OpenDataFile(window, u"gd.arc", u"none"), E_FILE_CORRUPT);
    EXPECT_EQ(DataFileExists(u"gd.arc", u"none"), E_NOT_FOUND);
    EXPECT_EQ(OpenDataFile(window, u"none.arc", u"none"), E_FILE_NOT_FOUND);
    EXPECT_EQ(DataFileExists(u"none.arc", u"none"), E_NOT_FOUND);
    folder.Put("data/gd/big", "");
    std::filesystem::resize_file(folder.Root() + u"data/gd/big", 0x10000000);
    EXPECT_EQ(OpenDataFile(window, u"gd.arc", u"big"), E_FILE_CORRUPT);
    EXPECT_FALSE(window.GetHandle().IsOpen());
}

TEST_F(DataFile, DefinitionFilesPreferTheirTextForm) {
    Path path;
    bool binary = false;
    EXPECT_EQ(ResolveDataExt(path, AppFolders().data + u"skin", binary), E_FILE_NOT_FOUND);
    folder.Put("data/skin.bin", "");
    EXPECT_EQ(ResolveDataExt(path, AppFolders().data + u"skin", binary), S_OK);
    EXPECT_TRUE(binary);
    folder.Put("data/skin.dtax", "");
    EXPECT_EQ(ResolveDataExt(path, AppFolders().data + u"skin", binary), S_OK);
    EXPECT_FALSE(binary);
    folder.Put("data/gd/map.bin", "");
    EXPECT_EQ(ResolveDataExt2(u"gd.arc", path, u"map", binary), S_OK);
    EXPECT_EQ(path, u"map.bin");
}
