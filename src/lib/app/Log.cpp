#include "app/Log.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <mutex>

#include "app/ByteWriter.h"
#include "app/DataKeys.h"
#include "app/LogText.h"
#include "files/File.h"
#include "text/Text.h"
#include "threads/Clock.h"
#include "threads/Threads.h"

namespace {

constexpr std::int32_t FileVersion = 1;
constexpr std::uint64_t FileSizeLimit = 0xA00000;
constexpr std::size_t StoredTextLimit = 1024;
constexpr std::size_t MessageLimit = 1024;
constexpr std::size_t LineLimit = 2048;
constexpr HRESULT NoResult{-1};

struct LogState {
    std::mutex lock;
    Path path;
    bool enabled = false;
    std::atomic<LogHook> hook = nullptr;
    std::atomic<LogHook> debugHook = nullptr;
};

LogState& State() {
    static LogState state;
    return state;
}

void WriteText(ByteWriter& record, std::string_view text) {
    text = text.substr(0, StoredTextLimit);
    record.Write(static_cast<std::int32_t>(text.size()));
    for (const char c : text) {
        record.Write(static_cast<std::uint8_t>(static_cast<std::uint8_t>(c) ^ DataKeys::LogText));
    }
}

/// The path below src. A compiler that runs through a cache names files from the build folder.
std::string_view SourceName(const SSourceLocation& where) {
    std::string_view name = where.file ? where.file : "";
    for (const std::string_view prefix : {"../", "src/"}) {
        while (name.starts_with(prefix)) {
            name.remove_prefix(prefix.size());
        }
    }
    return name;
}

ByteWriter MakeRecord(const SSourceLocation& where, LogType type, std::u16string_view message) {
    ByteWriter record;
    record.WriteText("DATA");
    record.Write(static_cast<std::uint32_t>(type) << 16);
    record.Write(Clock::LocalTime());
    WriteText(record, SourceName(where));
    record.Write(where.line);
    record.Write(CurrentThreadId());
    WriteText(record, LogTextToBytes(message));
    record.WriteCrc();
    return record;
}

/// Appends the record as a whole or not at all.
void Append(const File& file, const ByteWriter& record) {
    std::uint64_t size = 0;
    if (Failed(file.GetSize(size)) || size >= FileSizeLimit || Failed(file.Seek(0, SeekFrom::End))) {
        return;
    }
    if (Failed(file.Write(record.Data().data(), record.Size()))) {
        MayFail(file.SetSize(size));
    }
}

void WriteRecord(const SSourceLocation& where, LogType type, std::u16string_view message) {
    LogState& state = State();
    const std::lock_guard guard(state.lock);
    if (!state.enabled || state.path.empty()) {
        return;
    }
    // Opened for each record, so that the file is complete even if the program dies.
    File file;
    if (Succeeded(file.Open(state.path, FileMode::ReadWrite))) {
        Append(file, MakeRecord(where, type, message));
    }
}

std::u16string FormatMessage(std::u16string_view format, std::span<const FormatArg> args) {
    std::u16string message = FormatV(format, args);
    message.resize(std::min(message.size(), MessageLimit));
    return message;
}

std::u16string FileName(const SSourceLocation& where) {
    return MbToWide(SourceName(where));
}

std::u16string MakeLine(const SSourceLocation& where, HRESULT hr, std::u16string_view message) {
    std::u16string line = Format(u"%s(%u) : [0x%x] : ", FileName(where), where.line, CurrentThreadId());
    if (hr != NoResult) {
        line += Format(u"hr=0x%08X : ", hr);
    }
    line += message;
    line.resize(std::min(line.size(), LineLimit - 1));
    return line + u'\n';
}

void CallHook(const std::atomic<LogHook>& hook, LogType type, const std::u16string& text) {
    if (const LogHook call = hook) {
        call(type, text.c_str());
    }
}

void DebugOutput([[maybe_unused]] std::u16string_view line) {
#ifndef NDEBUG
    std::fputs(ToUtf8(line).c_str(), stderr);
#endif
}

struct ResultName {
    HRESULT hr;
    const char16_t* name;
};
constexpr ResultName ResultNames[] = {
    {S_OK, u"S_OK"},
    {S_FALSE, u"S_FALSE"},
    {E_NOTIMPL, u"E_NOTIMPL"},
    {E_POINTER, u"E_POINTER"},
    {E_FAIL, u"E_FAIL"},
    {E_PENDING, u"E_PENDING"},
    {E_OUTOFMEMORY, u"E_OUTOFMEMORY"},
    {E_INVALIDARG, u"E_INVALIDARG"},
    {E_FILE_NOT_FOUND, u"E_FILE_NOT_FOUND"},
    {E_PATH_NOT_FOUND, u"E_PATH_NOT_FOUND"},
    {E_ACCESS_DENIED, u"E_ACCESS_DENIED"},
    {E_INVALID_HANDLE, u"E_INVALID_HANDLE"},
    {E_INVALID_DATA, u"E_INVALID_DATA"},
    {E_SEEK, u"E_SEEK"},
    {E_WRITE_FAULT, u"E_WRITE_FAULT"},
    {E_READ_FAULT, u"E_READ_FAULT"},
    {E_SHARING_VIOLATION, u"E_SHARING_VIOLATION"},
    {E_END_OF_FILE, u"E_END_OF_FILE"},
    {E_OPEN_FAILED, u"E_OPEN_FAILED"},
    {E_DISK_FULL, u"E_DISK_FULL"},
    {E_INSUFFICIENT_BUFFER, u"E_INSUFFICIENT_BUFFER"},
    {E_NEGATIVE_SEEK, u"E_NEGATIVE_SEEK"},
    {E_ALREADY_EXISTS, u"E_ALREADY_EXISTS"},
    {E_NO_MORE_ITEMS, u"E_NO_MORE_ITEMS"},
    {E_NOT_FOUND, u"E_NOT_FOUND"},
    {E_FILE_CORRUPT, u"E_FILE_CORRUPT"},
    {E_CANCELLED, u"E_CANCELLED"},
    {E_OBJECT_EXISTS, u"E_OBJECT_EXISTS"},
    {E_READ_ONLY, u"E_READ_ONLY"},
    {E_ROOT_PENDING, u"E_ROOT_PENDING"},
    {E_WRONG_STATE, u"E_WRONG_STATE"},
    {E_NOT_INITIALISED, u"E_NOT_INITIALISED"},
    {E_WRONG_TYPE, u"E_WRONG_TYPE"},
    {E_BAD_CHUNK, u"E_BAD_CHUNK"},
    {E_BAD_VERSION, u"E_BAD_VERSION"},
};

const char16_t* NameOf(HRESULT hr) {
    for (const ResultName& row : ResultNames) {
        if (row.hr == hr) {
            return row.name;
        }
    }
    return u"";
}

LogType TypeFromIcon(std::uint32_t style) {
    constexpr std::uint32_t IconMask = 0xF0, Stop = 0x10, Exclamation = 0x30;
    const std::uint32_t icon = style & IconMask;
    return icon == Stop ? LogType::Error : icon == Exclamation ? LogType::Warning : LogType::Information;
}

}  // namespace

void LogInitialize() {
    const std::lock_guard guard(State().lock);
    State().enabled = true;
}

void LogTerminate() {
    const std::lock_guard guard(State().lock);
    State().enabled = false;
    State().path.clear();
}

bool LogFileOpen(const std::u16string& path) {
    ByteWriter header;
    header.WriteText("LOG ");
    header.Write(FileVersion);
    header.Write(Clock::LocalTime());
    header.WriteCrc();

    LogState& state = State();
    const std::lock_guard guard(state.lock);
    state.path = path;
    File file;
    return Succeeded(file.Open(path, FileMode::Create)) && Succeeded(file.Write(header.Data().data(), header.Size()));
}

void LogSetHandler(LogHook hook) {
    State().hook = hook;
}

void LogSetDebugHandler(LogHook hook) {
    State().debugHook = hook;
}

void LogPrintV(const SSourceLocation& where, LogType type, std::u16string_view format,
               std::span<const FormatArg> args) {
    LogPrintHrV(NoResult, where, type, format, args);
}

const HRESULT& LogPrintHrV(const HRESULT& hr, const SSourceLocation& where, LogType type, std::u16string_view format,
                           std::span<const FormatArg> args) {
    const std::u16string message = FormatMessage(format, args);
    if (type != LogType::HookOnly) {
        WriteRecord(where, type, message);
    }
    if (State().hook) {
        CallHook(State().hook, type, MakeLine(where, hr, message));
    }
    return hr;
}

void LogPrintDebugV(const SSourceLocation& where, std::u16string_view format, std::span<const FormatArg> args) {
    const std::u16string message = FormatMessage(format, args);
    WriteRecord(where, LogType::Error, message);
    DebugOutput(Format(u"%s(%u) : %s\n", FileName(where), where.line, message));
    CallHook(State().debugHook, LogType::Error, message + u'\n');
}

void DebugPrintV(const SSourceLocation& where, std::u16string_view format, std::span<const FormatArg> args) {
    DebugOutput(MakeLine(where, NoResult, FormatMessage(format, args)));
}

int DebugMsgBoxV(const SSourceLocation& where, std::uint32_t style, std::u16string_view format,
                 std::span<const FormatArg> args) {
    constexpr int Ok = 1;
    LogPrint(where, TypeFromIcon(style), u"%s", FormatMessage(format, args));
    return Ok;
}

void DebugErrorBoxV(const SSourceLocation& where, DataFault kind, std::u16string_view caption,
                    std::u16string_view format, std::span<const FormatArg> args) {
    const LogType type = kind == DataFault::Warning       ? LogType::Warning
                         : kind == DataFault::Information ? LogType::Information
                                                          : LogType::Error;
    const std::u16string text = Format(u"%s: %s", caption, FormatMessage(format, args));
    LogPrint(where, type, u"%s", text);
    std::fprintf(stderr, "%s\n", ToUtf8(text).c_str());
}

int LogHrError(const SSourceLocation& where, HRESULT hr) {
    return LogPrint(where, LogType::Error, u"error : hr=0x%08x [%s]", hr, NameOf(hr));
}

const HRESULT& LogFail(const HRESULT& hr, std::source_location where) {
    LogPrint(Here(where), LogType::Error, u"error");
    return hr;
}

const HRESULT& LogHr(const HRESULT& hr, std::source_location where) {
    if (Failed(hr)) {
        LogHrError(Here(where), hr);
    }
    return hr;
}
