// The settings file, and what acts on the settings in force as a whole.
#include "AppFolders.h"
#include "AppStrings.h"
#include "app/ByteReader.h"
#include "app/CheckedBlock.h"
#include "app/Log.h"
#include "app/SaveDataChunk.h"
#include "dialogs/MessageBox.h"
#include "systemoption/AnalogKeySetting.h"
#include "systemoption/KeyAssignInfo.h"
#include "systemoption/SystemInf.h"

namespace {

constexpr std::string_view SettingsTag = "SYSM";
constexpr std::uint32_t SettingsVersion = 0;
constexpr std::size_t HeadSize = SaveFileMagic.size() + SettingsTag.size() + sizeof(SettingsVersion);

bool isMultiUser = false;
bool isConfigMode = false;

HRESULT WriteFields(File& file, const CSystemInf& settings) {
    ByteWriter head;
    head.WriteText(SaveFileMagic);
    head.WriteText(SettingsTag);
    head.Write(SettingsVersion);
    TRY(WriteCheckedBlock(file, head));
    ByteWriter fields;
    fields.Write(settings.Store());
    return WriteCheckedBlock(file, fields);
}

/// The caller judges the version, after it has set the defaults: they stay when a file of another version is refused.
HRESULT ReadHead(File& file, std::uint32_t& version) {
    std::array<std::byte, HeadSize> head;
    TRY(ReadCheckedBlock(file, head));
    ByteReader reader(head);
    if (reader.ReadText(SaveFileMagic.size()) != SaveFileMagic || reader.ReadText(SettingsTag.size()) != SettingsTag) {
        return LogFail(E_FILE_CORRUPT);
    }
    version = reader.Read<std::uint32_t>();
    return S_OK;
}

HRESULT ReadFields(File& file, CSystemInf& settings) {
    std::array<std::byte, CSystemInf::StoredSize> fields;
    TRY(ReadCheckedBlock(file, fields));
    settings.Restore(fields);
    return S_OK;
}

/// The bytes from `start` to the file's position.
HRESULT CountSince(const File& file, std::int64_t start, std::uint32_t* count) {
    std::int64_t end = 0;
    TRY(LogHr(file.Tell(end)));
    if (count) {
        *count = static_cast<std::uint32_t>(end - start);
    }
    return S_OK;
}

}  // namespace

void SystemInfSetDefaults(CSystemInf& settings) {
    settings.SetDefaults();
}

void SystemInfResetAll() {
    TheSystemInf.SetDefaults();
    SystemInfSetDefaultKeyMap(TheKeyAssign);
    TheAnalogSettings.ResetAll();
}

bool SystemInfClearConfirm(std::uint32_t id, bool clear) {
    if (id == Confirm::Never || id == Confirm::Always) {
        return true;
    }
    if (id >= Confirm::Count) {
        LogFail(E_INVALIDARG);
        return false;
    }
    return !clear || TheSystemInf.SetConfirmEnabled(id, false);
}

HRESULT SystemInfWrite(File& file, const CSystemInf& settings, const CKeyAssignInfo& keys,
                       const CAnalogKeySettingPack& analog, std::uint32_t* count) {
    std::int64_t start = 0;
    TRY(LogHr(file.Tell(start)));
    TRY(WriteFields(file, settings));
    TRY(keys.Write(file));
    TRY(analog.Write(file));
    return CountSince(file, start, count);
}

HRESULT SystemInfRead(File& file, CSystemInf& settings, CKeyAssignInfo& keys, CAnalogKeySettingPack& analog,
                      std::uint32_t* count) {
    std::int64_t start = 0;
    TRY(LogHr(file.Tell(start)));
    std::uint32_t version = 0;
    TRY(ReadHead(file, version));
    settings.SetDefaults();
    SystemInfSetDefaultKeyMap(keys);
    analog.ResetAll();
    if (version != SettingsVersion) {
        return LogFail(E_FILE_CORRUPT);
    }
    TRY(ReadFields(file, settings));
    TRY(keys.Read(file));
    TRY(analog.Read(file));
    return CountSince(file, start, count);
}

HRESULT SystemInfWriteFile(const Path& path, const CSystemInf& settings, const CKeyAssignInfo& keys,
                           const CAnalogKeySettingPack& analog, std::uint32_t* count) {
    SafeFileWriter writer(path);
    if (!writer.Stream().IsOpen()) {
        return LogHr(writer.Commit());
    }
    TRY(SystemInfWrite(writer.Stream(), settings, keys, analog, count));
    TRY(LogHr(writer.Commit()));
    return S_OK;
}

HRESULT SystemInfReadFile(const Path& path, CSystemInf& settings, CKeyAssignInfo& keys, CAnalogKeySettingPack& analog,
                          std::uint32_t* count) {
    File file;
    TRY(LogHr(file.Open(path, FileMode::Read)));
    return SystemInfRead(file, settings, keys, analog, count);
}

HRESULT SystemInfLoad() {
    return SystemInfReadFile(AppFolders().save + Path(SettingsFileName), TheSystemInf, TheKeyAssign, TheAnalogSettings);
}

HRESULT SystemInfSave() {
    if (isConfigMode) {
        DebugMsgBox(
            Here(), MB_ICONINFORMATION,
            u"現在、構成モードのため儲存できません。\n正しく構成モードを終了させてからゲームを終了してください。");
        return E_WRONG_STATE;
    }
    return SystemInfWriteFile(AppFolders().save + Path(SettingsFileName), TheSystemInf, TheKeyAssign,
                              TheAnalogSettings);
}

void SystemInfSetMultiUser(bool multiUser) {
    isMultiUser = multiUser;
}
bool SystemInfIsMultiUser() {
    return isMultiUser;
}
void SystemInfEnterConfigMode() {
    isConfigMode = true;
}
void SystemInfLeaveConfigMode() {
    isConfigMode = false;
}
bool SystemInfIsConfigMode() {
    return isConfigMode;
}
