#include "Installation.h"

#include "AppFolders.h"
#include "AppStrings.h"
#include "ExitErrorReport.h"
#include "MsgBox.h"
#include "Version.h"
#include "app/Log.h"
#include "files/Folders.h"
#include "files/SettingsStore.h"
#include "systemoption/SystemInf.h"
#include "threads/MachineInfo.h"
#include "threads/Threads.h"

namespace {

constexpr std::size_t LongestFolder = 210;  // leaves room for the names of files

/// Tells the player why the installation can't be used. Always false, for the caller to return.
template <typename... Args>
bool Refuse(const SSourceLocation& where, std::u16string_view format, const Args&... args) {
    MsgBox(MB_ICONSTOP, format, args...);
    LogPrint(where, LogType::Error, u"error");
    return false;
}

Path FolderOf(const Path& file) {
    return file.substr(0, file.find_last_of(u"/\\") + 1);
}

Path WithoutSeparator(Path folder) {
    while (folder.size() > 1 && (folder.back() == u'/' || folder.back() == u'\\')) {
        folder.pop_back();
    }
    return folder;
}

Path WithSeparator(Path folder) {
    if (!folder.empty() && folder.back() != u'/' && folder.back() != u'\\') {
        folder += u'/';
    }
    return folder;
}

/// The file that stands where a part of the folder's path should be; the folder itself when it is a link to nowhere.
Path FileInTheWay(const Path& folder) {
    Path file = folder;
    while (file.size() > 1 && !FileExists(file)) {
        file = WithoutSeparator(FolderOf(file));
    }
    return file.size() > 1 ? file : folder;
}

void AppLogStartupInfo() {
    constexpr auto Version = ProgramVersion;
    const MachineInfo machine = GetMachineInfo();
    LogPrint(Here(), LogType::Information, u"%s", ProgramPath());
    LogPrint(Here(), LogType::Information, u"%s : release build", ProductInternalName);
    LogPrint(Here(), LogType::Information, u"%s boot", ProductTitle);
    LogPrint(Here(), LogType::Information, u"exe ver. %u.%u.%u.%u", Version[0], Version[1], Version[2], Version[3]);
    LogPrint(Here(), LogType::Information, u"Main Thread ID : 0x%x", CurrentThreadId());
    LogPrint(
        Here(), LogType::Information,
        u"pc spec.\n  active processor mask = 0x%08x \n  number of processer = %u \n  processer architecture = %u \n"
        u"  processer type = %u \n  processer level = 0x%08x \n  processer revision = 0x%08x \n",
        machine.processorMask, machine.processors, machine.architecture, machine.type, machine.level, machine.revision);
}

void AppLogFolders() {
    const SAppFolders& folders = AppFolders();
    LogPrint(Here(), LogType::Information,
             u"マルチユーザー環境 : %s\r\nインストール先 : %s\r\nData Dateフォルダ : %s\r\nVoice Dateフォルダ: %s\r\n"
             u"儲存Dateフォルダ: %s\r\n",
             SystemInfIsMultiUser() ? u"有効" : u"無効", folders.install, folders.data, folders.voice, folders.save);
}

bool RefuseMissingValue(HRESULT hr, std::u16string_view line, std::u16string_view text) {
    LogPrint(Here(), LogType::Error, u"%s", line);
    DebugMsgBox(Here(), MB_ICONSTOP, u"%s", text);
    ExitErrorReportEntry(Here(), ExitMessage::InstallationFaulty, ExitCodeType::Result, static_cast<std::uint32_t>(hr));
    return false;
}

struct StoredFolder {
    std::u16string_view name;
    Path SAppFolders::*folder;
    std::u16string_view missing;
    std::u16string_view tooLong;
};
constexpr StoredFolder StoredFolders[] = {
    {u"Install", &SAppFolders::install, u"Registry 安裝部分有誤。", u"インストール先のパスが長すぎます。(Install)"},
    {u"Data", &SAppFolders::data, u"Registry Data部分有誤。", u"インストール先のパスが長すぎます。(Data)"},
    {u"Voice", &SAppFolders::voice, u"Registry Voice部分有誤。", u"インストール先のパスが長すぎます。(Voice)"},
};

bool ReadFolders(const SettingsStore& store) {
    for (const StoredFolder& stored : StoredFolders) {
        const std::optional<std::u16string> text = store.GetText(stored.name);
        if (!text) {
            return RefuseMissingValue(E_FILE_NOT_FOUND, Format(u"Reg \"%s\" read failed.", stored.name),
                                      stored.missing);
        }
        AppFolders().*stored.folder = WithSeparator(*text);
    }
    return true;
}

bool ReadMultiUser(const SettingsStore& store) {
    if (const std::optional<std::uint32_t> multiUser = store.GetNumber(u"MultiUser")) {
        return *multiUser != 0;
    }
    LogPrint(Here(), LogType::Warning, u"Key %s 取得失敗 : hr=0x%08x", u"MultiUser", E_FILE_NOT_FOUND);
    LogPrint(Here(), LogType::Information, u"デフォルト値與してマルチユーザーモードに設定します。");
    return true;
}

}  // namespace

bool AppReadRegistry() {
    SettingsStore store;
    if (const HRESULT hr = store.Open(StoreSection); Failed(hr)) {
        return RefuseMissingValue(hr, u"Reg key read failed.", u"Registry無法開啟。");
    }
    if (!ReadFolders(store)) {
        return false;
    }
    if (!store.GetNumber(u"Patch")) {  // only has to be there
        return RefuseMissingValue(E_FILE_NOT_FOUND, u"Reg \"Patch\" read failed.", u"Registry Patch 部分有誤。");
    }
    const bool multiUser = ReadMultiUser(store);
    for (const StoredFolder& stored : StoredFolders) {
        if ((AppFolders().*stored.folder).size() > LongestFolder) {
            return Refuse(Here(), u"%s", stored.tooLong);
        }
    }
    SystemInfSetMultiUser(multiUser);
    return true;
}

bool AppGetSaveFolder() {
    Path& save = AppFolders().save;
    if (SystemInfIsMultiUser()) {
        save = DocumentsFolder();
        if (save.empty()) {
            ExitErrorReportEntry(Here(), ExitMessage::Error, ExitCodeType::None, 0);
            return false;
        }
        LogPrint(Here(), LogType::Information, u"マルチユーザー用儲存Dateフォルダ基準：\"%s\"", save);
        save += u"/Brex/Kestrova/";
    } else {
        save = AppFolders().install + u"SaveData/";
    }
    LogPrint(Here(), LogType::Information, u"儲存Dateフォルダ：\"%s\"", save);
    return save.size() <= LongestFolder || Refuse(Here(), u"儲存資料夾的名稱過長。");
}

bool AppCreateSaveFolder() {
    const SAppFolders& folders = AppFolders();
    if (!FolderExists(folders.install)) {
        return Refuse(Here(), u"安裝目標的資料夾 \"%s\" 並不存在。\n無法正常地完成安裝，程式結構可能有損壞。\n",
                      folders.install);
    }
    const Path save = WithoutSeparator(folders.save);
    if (FolderExists(save)) {
        LogPrint(Here(), LogType::Information, u"儲存資料夾已存在。\n");
        return true;
    }
    if (FileExists(save)) {
        return Refuse(Here(),
                      u"儲存資料夾新增失敗。\n已有與資料夾同名的檔案存在。\n"
                      u"請變更檔案的名字、移往其他的資料夾，或是刪除。\n\npath=\"%s\"",
                      save);
    }
    LogPrint(Here(), LogType::Information, u"新增儲存資料夾。\n");
    if (const HRESULT hr = MakeFolder(save); Failed(hr)) {
        LogHrError(Here(), hr);
        if (hr == E_ALREADY_EXISTS) {
            return Refuse(Here(),
                          u"資料夾新增失敗。\n已有與資料夾同名的檔案存在。\n"
                          u"請變更檔案的名字、移往其他的資料夾，或是刪除。\n\npath=\"%s\"",
                          FileInTheWay(save));
        }
        return Refuse(Here(), u"儲存資料夾新增失敗。\n\npath=\"%s\"\ncode=0x%08x", save, hr);
    }
    LogPrint(Here(), LogType::Information, u"儲存資料夾新增結束\n");
    return true;
}

bool AppStartup() {
    const Path program = FolderOf(ProgramPath());
    LogFileOpen(program + u"Sarvel.log");
    if (program.size() > LongestFolder) {
        return Refuse(Here(), u"實行檔案のパスが長すぎます。");
    }
    AppLogStartupInfo();
    if (!AppReadRegistry()) {
        LogPrint(Here(), LogType::Error, u"read registry failed.");
        return false;
    }
    if (!AppGetSaveFolder() || !AppCreateSaveFolder()) {
        return false;
    }
    AppLogFolders();
    return true;
}
