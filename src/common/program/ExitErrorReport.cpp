#include "ExitErrorReport.h"

#include <array>
#include <mutex>

#include "MsgBox.h"
#include "direct3d/Direct3DTypes.h"

namespace {

struct Report {
    ExitMessage message = ExitMessage::None;
    ExitCodeType type = ExitCodeType::None;
    std::uint32_t code = 0;
    std::u16string file{};  ///< The data file that is probably damaged.
};
Report report;

/// The last failure that came from a data file.
struct FileFault {
    std::mutex lock;
    HRESULT hr = S_OK;
    std::u16string file;
};
FileFault fileFault;

std::u16string FileOf(std::uint32_t code) {
    const std::lock_guard guard(fileFault.lock);
    return static_cast<std::uint32_t>(fileFault.hr) == code ? fileFault.file : u"";
}

constexpr std::array<const char16_t*, 17> Messages{
    u"",
    u"發生錯誤。",
    u"安裝可能發生錯誤，請重新安裝。",
    u"安裝的檔案可能錯誤或破損，請重新安裝。",
    u"儲存的檔案可能發生錯誤。",
    u"沒有開啟檔案的權限。",
    u"沒有讀取檔案的權限。",
    u"沒有修改檔案的權限。",
    u"檔案正被其他應用程式所使用，因此無法開啟。",
    u"檔案正被其他應用程式所使用，因此無法讀取。",
    u"檔案正被其他應用程式所使用，因此無法修改。",
    u"Direct3D 無法初始化。",
    u"Direct3D 的Device無法初始化。\n請使用其他模式。",
    u"3D Device無法支援指定的模式。\n請嘗試使用其他的模式。",
    u"沒有足以進行Direct3D 處理的顯示卡記憶體。",
    u"發生錯誤。",
    u"儲存記錄檔對應的遊戲版本不符合，請安裝最新的修正檔。",
};
constexpr std::array<const char16_t*, 4> Prefixes{u"", u"gr", u"xr", u"hr"};

struct ResultMessage {
    HRESULT hr;
    ExitMessage reading;
    ExitMessage writing;
};
constexpr ResultMessage ResultMessages[] = {
    {E_BAD_CHUNK, ExitMessage::SaveFileDamaged, ExitMessage::SaveFileDamaged},
    // Nothing in the program gives these four.
    {MakeResult(0x80040206), ExitMessage::InUseReading, ExitMessage::InUseReading},
    {MakeResult(0x80040207), ExitMessage::InUseWriting, ExitMessage::InUseWriting},
    {MakeResult(0x80040208), ExitMessage::NoRightToRead, ExitMessage::NoRightToRead},
    {MakeResult(0x80040209), ExitMessage::NoRightToWrite, ExitMessage::NoRightToWrite},
    {E_FILE_NOT_FOUND, ExitMessage::DataFilesDamaged, ExitMessage::DataFilesDamaged},
    {E_PATH_NOT_FOUND, ExitMessage::DataFilesDamaged, ExitMessage::DataFilesDamaged},
    {E_END_OF_FILE, ExitMessage::DataFilesDamaged, ExitMessage::DataFilesDamaged},
    {E_FILE_CORRUPT, ExitMessage::DataFilesDamaged, ExitMessage::DataFilesDamaged},
    // Contents that make no sense, as those of a damaged archive (HResultFromArcError).
    {E_INVALID_DATA, ExitMessage::DataFilesDamaged, ExitMessage::DataFilesDamaged},
    {E_READ_FAULT, ExitMessage::DataFilesDamaged, ExitMessage::DataFilesDamaged},
    {E_SEEK, ExitMessage::DataFilesDamaged, ExitMessage::DataFilesDamaged},
    {E_ACCESS_DENIED, ExitMessage::NoRightToRead, ExitMessage::NoRightToWrite},
    {E_SHARING_VIOLATION, ExitMessage::InUseReading, ExitMessage::InUseWriting},
    {D3DERR_OUTOFVIDEOMEMORY, ExitMessage::OutOfVideoMemory, ExitMessage::OutOfVideoMemory},
    {D3DERR_NOTAVAILABLE, ExitMessage::ModeNotSupported, ExitMessage::ModeNotSupported},
};

}  // namespace

bool ExitErrorReportEntry(const SSourceLocation& where, ExitMessage message, ExitCodeType type, std::uint32_t code) {
    LogPrint(where, LogType::Error, u"ExitErrorReprot entry : error=%u, type=%u, code=0x%08x", message, type, code);
    if (ExitErrorIsPending()) {
        return true;
    }
    report = {message, type, code};
    if (message == ExitMessage::DataFilesDamaged || (message == ExitMessage::Error && type == ExitCodeType::Result)) {
        report.file = FileOf(code);
    }
    if (!report.file.empty()) {
        report.message = ExitMessage::DataFilesDamaged;  // the file's name tells the player more than the code
    }
    return false;
}

void ExitErrorReportHr(const SSourceLocation& where, HRESULT hr) {
    LogHrError(where, hr);
    ExitErrorReportEntry(where, ExitErrorIndexFromHr(hr, false), ExitCodeType::Result, static_cast<std::uint32_t>(hr));
}

HRESULT ExitErrorNameFile(HRESULT hr, std::u16string_view file) {
    if (Failed(hr)) {
        const std::lock_guard guard(fileFault.lock);
        fileFault.hr = hr;
        fileFault.file = file;
    }
    return hr;
}

ExitMessage ExitErrorIndexFromHr(HRESULT hr, bool writing) {
    if (Succeeded(hr)) {
        return ExitMessage::None;
    }
    for (const ResultMessage& row : ResultMessages) {
        if (row.hr == hr) {
            return writing ? row.writing : row.reading;
        }
    }
    return ExitMessage::Error;
}

bool ExitErrorIsPending() {
    return report.message != ExitMessage::None;
}

void ExitErrorReportShow() {
    if (!ExitErrorIsPending()) {
        return;
    }
    const auto type = static_cast<std::uint32_t>(report.type);
    const bool known = type < Prefixes.size();
    const std::u16string prefix = known ? Prefixes[type] : Format(u"%u-", type);
    std::u16string message = known ? Messages[static_cast<std::uint32_t>(report.message)] : u"";
    if (!report.file.empty()) {
        message += Format(u"\n\"%s\"", report.file);
    }
    MsgBox(MB_ICONSTOP, u"%s\n錯誤編號 : %s%08x\n\n應用程式結束。", message, prefix, report.code);
    report.message = ExitMessage::None;
}
