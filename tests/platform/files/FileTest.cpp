#include "files/File.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>

#include "TestFiles.h"
#include "files/Folders.h"
#include "files/SettingsStore.h"
#include "text/Text.h"

TEST(File, FindsNamesWhateverTheirCaseAndSlashes) {
    const TempFolder folder;
    folder.Put("Data/Wnd.arc", "abc");
    File file;
    EXPECT_EQ(file.Open(folder.Root() + u"data\\WND.ARC", FileMode::Read), S_OK);
    EXPECT_TRUE(FileExists(folder.Root() + u"DATA/wnd.arc"));
    EXPECT_FALSE(FileExists(folder.Root() + u"data"));
    EXPECT_TRUE(FolderExists(folder.Root() + u"data\\"));
    // A new file goes into the folder that is there.
    EXPECT_EQ(file.Open(folder.Root() + u"DATA\\New.bin", FileMode::Create), S_OK);
    EXPECT_TRUE(FileExists(folder.Root() + u"Data/New.bin"));
    EXPECT_EQ(folder.Count(), 1u);
}

TEST(File, ReadsExactlyAndSharesThePositionOfDuplicates) {
    const TempFolder folder;
    File file, duplicate, reopened;
    ASSERT_EQ(file.Open(folder.Put("a", "0123456789"), FileMode::ReadWrite), S_OK);
    char two[2];
    ASSERT_EQ(file.Read(two, 2), S_OK);
    ASSERT_EQ(file.Duplicate(duplicate), S_OK);
    ASSERT_EQ(file.Reopen(reopened), S_OK);
    ASSERT_EQ(duplicate.Read(two, 2), S_OK);
    std::int64_t position = 0;
    EXPECT_EQ(file.Tell(position), S_OK);
    EXPECT_EQ(position, 4);
    ASSERT_EQ(reopened.Read(two, 2), S_OK);
    EXPECT_EQ(std::string_view(two, 2), "23");
    EXPECT_EQ(file.Seek(-1, SeekFrom::End), S_OK);
    EXPECT_EQ(file.Read(two, 2), E_END_OF_FILE);
    EXPECT_EQ(file.Seek(-1, SeekFrom::Start), E_NEGATIVE_SEEK);
}

TEST(File, FailuresHaveTheirOwnResults) {
    const TempFolder folder;
    File file;
    EXPECT_EQ(file.Open(folder.Root() + u"none", FileMode::Read), E_FILE_NOT_FOUND);
    EXPECT_EQ(file.Open(folder.Root() + u"no/file", FileMode::Read), E_PATH_NOT_FOUND);
    EXPECT_EQ(file.Open(folder.Root(), FileMode::Read), E_ACCESS_DENIED);
    char byte;
    EXPECT_EQ(file.Read(&byte, 1), E_INVALID_HANDLE);
    if (Succeeded(file.Open(u"/dev/full", FileMode::ReadWrite))) {
        EXPECT_EQ(file.Write("x", 1), E_DISK_FULL);
    }
    EXPECT_TRUE(Failed(ResultFromErrno(0)));
}

TEST(File, MakeFolderMakesThoseAboveIt) {
    const TempFolder folder;
    EXPECT_EQ(MakeFolder(folder.Root() + u"a\\b\\c\\"), S_OK);
    EXPECT_EQ(MakeFolder(folder.Root() + u"A/B"), S_OK);
    EXPECT_TRUE(FolderExists(folder.Root() + u"a/b/c"));
    folder.Put("file", "");
    EXPECT_EQ(MakeFolder(folder.Root() + u"file"), E_ALREADY_EXISTS);
}

TEST(SafeFileWriter, KeepsTheOldFileUntilCommit) {
    const TempFolder folder;
    const Path save = folder.Put("save.bin", "old");
    {
        SafeFileWriter writer(save);
        ASSERT_EQ(writer.Write(Bytes("new, but the power fails")), S_OK);
    }
    EXPECT_EQ(ReadAll(save), "old");
    EXPECT_EQ(folder.Count(), 1u);
    {
        SafeFileWriter writer(folder.Root() + u"SAVE.bin");
        ASSERT_EQ(writer.Write(Bytes("new")), S_OK);
        ASSERT_EQ(writer.Commit(), S_OK);
    }
    EXPECT_EQ(ReadAll(save), "new");
    EXPECT_EQ(folder.Count(), 1u);
}

TEST(SafeFileWriter, KilledWritesLeaveOneFileAtMost) {
    const TempFolder folder;
    const Path save = folder.Put("save.bin", "old");
    for (int run = 0; run < 2; ++run) {
        if (const pid_t child = fork(); child == 0) {
            SafeFileWriter writer(save);
            MayFail(writer.Write(Bytes("new, but the program is killed")));
            _exit(0);
        } else {
            waitpid(child, nullptr, 0);
        }
    }
    EXPECT_EQ(ReadAll(save), "old");
    EXPECT_EQ(folder.Count(), 2u);
    SafeFileWriter writer(save);
    EXPECT_EQ(writer.Write(Bytes("new")), S_OK);
    EXPECT_EQ(writer.Commit(), S_OK);
    EXPECT_EQ(ReadAll(save), "new");
    EXPECT_EQ(folder.Count(), 1u);
}

TEST(SafeFileWriter, AFailedReplacementLeavesTheOldFile) {
    const TempFolder folder;
    const Path readOnly = folder.Put("locked", "old");
    chmod(ToUtf8(readOnly).c_str(), 0444);
    EXPECT_TRUE(FileIsReadOnly(readOnly));
    SafeFileWriter locked(readOnly);
    EXPECT_EQ(locked.Write(Bytes("new")), E_READ_ONLY);
    EXPECT_EQ(locked.Commit(), E_READ_ONLY);
    EXPECT_EQ(ReadAll(readOnly), "old");

    folder.Put("folder/inside", "old");
    {
        SafeFileWriter overFolder(folder.Root() + u"folder");
        EXPECT_EQ(overFolder.Write(Bytes("new")), S_OK);
        EXPECT_TRUE(Failed(overFolder.Commit()));  // the rename fails
    }
    EXPECT_EQ(ReadAll(folder.Root() + u"folder/inside"), "old");
    EXPECT_EQ(folder.Count(), 2u);
}

TEST(SettingsStore, ReadsItsSection) {
    const TempFolder folder;
    const Path path = folder.Put(
        "store.ini", "[Other]\nInstall=no\n[Software\\Brex\\Sarvel]\r\nInstall = /遊戲/a=b/ \r\nPatch=7\nBad=x1\n");
    const ScopedVariable variable("KESTROVA_STORE", ToUtf8(path));
    SettingsStore store;
    ASSERT_EQ(store.Open(u"Software\\Brex\\Sarvel"), S_OK);
    EXPECT_EQ(store.GetText(u"install"), u"/遊戲/a=b/");
    EXPECT_EQ(store.GetNumber(u"Patch"), 7u);
    EXPECT_EQ(store.GetNumber(u"Bad"), std::nullopt);
    EXPECT_EQ(store.GetText(u"Voice"), std::nullopt);
    EXPECT_EQ(store.Open(u"Software\\Nobody"), E_FILE_NOT_FOUND);
}

/// In a process of its own, since the answer stays the same for as long as one runs.
void ExpectDocumentsFolder(const std::string& configFolder, std::u16string_view expected) {
    const ScopedVariable home("HOME", "/home/player");
    const ScopedVariable config("XDG_CONFIG_HOME", configFolder);
    EXPECT_EXIT(_exit(DocumentsFolder() == expected ? 0 : 1), testing::ExitedWithCode(0), "") << configFolder;
}

TEST(Folders, DocumentsFolderIsTheOneTheUserNamed) {
    const TempFolder folder;
    folder.Put("user-dirs.dirs", "# comment\nXDG_DOCUMENTS_DIR=\"$HOME/Dokumente/\"\n");
    ExpectDocumentsFolder(ToUtf8(folder.Root()), u"/home/player/Dokumente");
    ExpectDocumentsFolder("/nowhere", u"/home/player/Documents");
}
