// Logging. Every failure is logged where it is detected, with the place in the source.
#pragma once

#include <array>
#include <cstdint>
#include <source_location>
#include <span>
#include <string_view>

#include "base/Result.h"
#include "text/Format.h"

struct SSourceLocation {
    const char* file = "";
    std::uint32_t line = 0;

    constexpr SSourceLocation(const char* sourceFile, std::uint32_t sourceLine) : file(sourceFile), line(sourceLine) {}
};

/// The place of the caller: LogPrint(Here(), LogType::Error, u"error").
constexpr SSourceLocation Here(std::source_location where = std::source_location::current()) {
    return {where.file_name(), where.line()};
}

enum class LogType : std::int32_t {
    Error = 0,
    Information = 1,
    Warning = 2,
    HookOnly = 0x10000,  ///< Never written to the file.
};

using LogHook = int (*)(LogType type, const char16_t* text);

void LogInitialize();
void LogTerminate();
/// Starts the file anew.
bool LogFileOpen(const std::u16string& path);
// Hooks get the lines as well; null takes a hook away.
void LogSetHandler(LogHook hook);       ///< For all lines but those of LogPrintDebug.
void LogSetDebugHandler(LogHook hook);  ///< For those of LogPrintDebug.

void LogPrintV(const SSourceLocation& where, LogType type, std::u16string_view format, std::span<const FormatArg> args);
const HRESULT& LogPrintHrV(const HRESULT& hr, const SSourceLocation& where, LogType type, std::u16string_view format,
                           std::span<const FormatArg> args);
void LogPrintDebugV(const SSourceLocation& where, std::u16string_view format, std::span<const FormatArg> args);
void DebugPrintV(const SSourceLocation& where, std::u16string_view format, std::span<const FormatArg> args);
int DebugMsgBoxV(const SSourceLocation& where, std::uint32_t style, std::u16string_view format,
                 std::span<const FormatArg> args);

/// How bad a fault in scripts or data is.
enum class DataFault : std::int32_t { Error = 0, Warning = 1, Information = 2 };
void DebugErrorBoxV(const SSourceLocation& where, DataFault kind, std::u16string_view caption,
                    std::u16string_view format, std::span<const FormatArg> args);

/// Logs one line and returns -1.
template <typename... Args>
int LogPrint(const SSourceLocation& where, LogType type, std::u16string_view format, const Args&... args) {
    const std::array<FormatArg, sizeof...(Args)> list{FormatArg(args)...};
    LogPrintV(where, type, format, list);
    return -1;
}

// The functions that log a result return it by reference. The compiler only insists on results that are returned by
// value, so a caller may leave it at the line in the log.

/// Logs one line and returns the result. Hooks get its number with the line, the file doesn't.
template <typename... Args>
const HRESULT& LogPrintHr(const HRESULT& hr, const SSourceLocation& where, LogType type, std::u16string_view format,
                          const Args&... args) {
    const std::array<FormatArg, sizeof...(Args)> list{FormatArg(args)...};
    return LogPrintHrV(hr, where, type, format, list);
}

/// For the syntax messages of readers of text.
template <typename... Args>
void LogPrintDebug(const SSourceLocation& where, std::u16string_view format, const Args&... args) {
    const std::array<FormatArg, sizeof...(Args)> list{FormatArg(args)...};
    LogPrintDebugV(where, format, list);
}

/// A line for whoever debugs: it goes to the standard error of a debug build and nowhere else.
template <typename... Args>
void DebugPrint(const SSourceLocation& where, std::u16string_view format, const Args&... args) {
    const std::array<FormatArg, sizeof...(Args)> list{FormatArg(args)...};
    DebugPrintV(where, format, list);
}

/// A message for developers: it is logged, never shown. Returns IDOK.
template <typename... Args>
int DebugMsgBox(const SSourceLocation& where, std::uint32_t style, std::u16string_view format, const Args&... args) {
    const std::array<FormatArg, sizeof...(Args)> list{FormatArg(args)...};
    return DebugMsgBoxV(where, style, format, list);
}

/// Reports a fault in scripts or data to their author, in the log and on the terminal. `caption` begins the line and
/// says where the fault is.
template <typename... Args>
void DebugErrorBox(const SSourceLocation& where, DataFault kind, std::u16string_view caption,
                   std::u16string_view format, const Args&... args) {
    const std::array<FormatArg, sizeof...(Args)> list{FormatArg(args)...};
    DebugErrorBoxV(where, kind, caption, format, list);
}

/// Logs a failed result with its name. Returns -1.
int LogHrError(const SSourceLocation& where, HRESULT hr);

/// Logs "error" at the caller and hands the result on: return LogFail(E_INVALIDARG);
const HRESULT& LogFail(const HRESULT& hr, std::source_location where = std::source_location::current());

/// Hands the result of a lower call on, and logs a failure with its name, at the caller: TRY(LogHr(file.Flush()));
const HRESULT& LogHr(const HRESULT& hr, std::source_location where = std::source_location::current());
