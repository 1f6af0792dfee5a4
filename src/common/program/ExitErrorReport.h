// The error that ended the run. Only the first one is kept, so that the player reads the cause and not a consequence.
// Main thread only.
#pragma once

#include <cstdint>
#include <string_view>

#include "app/Log.h"
#include "base/Result.h"

/// What the player reads.
enum class ExitMessage : std::uint32_t {
    None = 0,
    Error = 1,
    InstallationFaulty = 2,
    DataFilesDamaged = 3,
    SaveFileDamaged = 4,
    NoRightToOpen = 5,
    NoRightToRead = 6,
    NoRightToWrite = 7,
    InUseOpening = 8,
    InUseReading = 9,
    InUseWriting = 10,
    NoDirect3D = 11,
    NoDevice = 12,
    ModeNotSupported = 13,
    OutOfVideoMemory = 14,
    TaskSystem = 15,
    SaveVersion = 16,
};

/// What the number below the message is: an ImageResult, an ArcCode or an HRESULT. "gr", "xr" or "hr" stands before it.
enum class ExitCodeType : std::uint32_t { None = 0, Picture = 1, Archive = 2, Result = 3 };

/// Logs the error and records it. True when an earlier one is recorded already, which then stays.
bool ExitErrorReportEntry(const SSourceLocation& where, ExitMessage message, ExitCodeType type, std::uint32_t code);
/// The usual call, for failures that the caller can't handle.
void ExitErrorReportHr(const SSourceLocation& where, HRESULT hr);
/// Says which data file a failure comes from, and hands the failure on. If it ends the game, the player reads the name
/// with the advice to install again. Any thread.
HRESULT ExitErrorNameFile(HRESULT hr, std::u16string_view file);
ExitMessage ExitErrorIndexFromHr(HRESULT hr, bool writing);
bool ExitErrorIsPending();
/// Shows the recorded error, if any, and forgets it.
void ExitErrorReportShow();
