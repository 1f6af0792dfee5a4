// Result codes. A negative code is a failure. Callers compare them by value; the log and error messages show them.
//
// The compiler refuses a result that nobody looks at. There are two words for what to do with it:
//
//     TRY(file.Open(path, FileMode::Read));  // a failure ends this function, which returns it
//     MayFail(pad.StopVibration());          // it may fail, and we go on
//
// LogHr writes a failure into the log, and fits both: TRY(LogHr(...)) logs it and returns it, LogHr(...) alone logs it
// and goes on.
#pragma once

#include <cstdint>

enum class [[nodiscard]] HRESULT : std::int32_t{};

constexpr HRESULT MakeResult(std::uint32_t code) {
    return static_cast<HRESULT>(code);
}
constexpr bool Succeeded(HRESULT hr) {
    return static_cast<std::int32_t>(hr) >= 0;
}
constexpr bool Failed(HRESULT hr) {
    return !Succeeded(hr);
}

#define TRY(...) TRY_COUNTED(__COUNTER__, __VA_ARGS__)  // numbered variables: one TRY may stand in another
#define TRY_COUNTED(count, ...) TRY_NAMED(count, __VA_ARGS__)
#define TRY_NAMED(count, ...)                                                       \
    do {                                                                            \
        if (const HRESULT failure##count = (__VA_ARGS__); Failed(failure##count)) { \
            return failure##count;                                                  \
        }                                                                           \
    } while (false)

constexpr void MayFail(HRESULT) {}

inline constexpr HRESULT S_OK{0};
inline constexpr HRESULT S_FALSE{1};

inline constexpr HRESULT E_NOTIMPL = MakeResult(0x80004001);
inline constexpr HRESULT E_POINTER = MakeResult(0x80004003);
inline constexpr HRESULT E_FAIL = MakeResult(0x80004005);
inline constexpr HRESULT E_PENDING = MakeResult(0x8000000A);
inline constexpr HRESULT E_OUTOFMEMORY = MakeResult(0x8007000E);
inline constexpr HRESULT E_INVALIDARG = MakeResult(0x80070057);

inline constexpr HRESULT E_FILE_NOT_FOUND = MakeResult(0x80070002);
inline constexpr HRESULT E_PATH_NOT_FOUND = MakeResult(0x80070003);
inline constexpr HRESULT E_ACCESS_DENIED = MakeResult(0x80070005);
inline constexpr HRESULT E_INVALID_HANDLE = MakeResult(0x80070006);
inline constexpr HRESULT E_INVALID_DATA = MakeResult(0x8007000D);
inline constexpr HRESULT E_SEEK = MakeResult(0x80070019);
inline constexpr HRESULT E_WRITE_FAULT = MakeResult(0x8007001D);
inline constexpr HRESULT E_READ_FAULT = MakeResult(0x8007001E);
inline constexpr HRESULT E_SHARING_VIOLATION = MakeResult(0x80070020);
inline constexpr HRESULT E_END_OF_FILE = MakeResult(0x80070026);
inline constexpr HRESULT E_OPEN_FAILED = MakeResult(0x8007006E);
inline constexpr HRESULT E_DISK_FULL = MakeResult(0x80070070);
inline constexpr HRESULT E_INSUFFICIENT_BUFFER = MakeResult(0x8007007A);
inline constexpr HRESULT E_NEGATIVE_SEEK = MakeResult(0x80070083);
inline constexpr HRESULT E_ALREADY_EXISTS = MakeResult(0x800700B7);
inline constexpr HRESULT E_NO_MORE_ITEMS = MakeResult(0x80070103);
inline constexpr HRESULT E_NOT_FOUND = MakeResult(0x80070490);
inline constexpr HRESULT E_FILE_CORRUPT = MakeResult(0x8007049C);
inline constexpr HRESULT E_CANCELLED = MakeResult(0x800704C7);
inline constexpr HRESULT E_OBJECT_EXISTS = MakeResult(0x80071392);
inline constexpr HRESULT E_READ_ONLY = MakeResult(0x80071779);

// The program's own codes.
inline constexpr HRESULT E_ROOT_PENDING = MakeResult(0x80040200);  ///< Another modal screen is about to open.
inline constexpr HRESULT E_WRONG_STATE = MakeResult(0x80040202);   ///< Also: called on the wrong thread.
inline constexpr HRESULT E_NOT_INITIALISED = MakeResult(0x80040203);
inline constexpr HRESULT E_WRONG_TYPE = MakeResult(0x80040204);
inline constexpr HRESULT E_BAD_CHUNK = MakeResult(0x80040205);
inline constexpr HRESULT E_BAD_VERSION = MakeResult(0x8004020A);
