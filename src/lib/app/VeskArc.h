// Vesk archives (".arc"). Reading only; nothing is kept between calls.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "base/Result.h"
#include "files/File.h"

enum class ArcCode : std::uint32_t {
    Ok = 0,
    ReadError = 4,
    CannotOpen = 6,
    NoSuchNumber = 9,
    WrongTag = 10,  ///< No archive, or one of several volumes, which are not supported.
    WrongCrc = 11,
    NoSuchName = 12,
    SeekFailed = 16,
    WrongVersion = 18,
    Malformed = 19,
    AccessDenied = 20,
    InUse = 21,
    FileNotFound = 22,
    PathNotFound = 23,
};
HRESULT HResultFromArcError(ArcCode code);

struct SArcEntryInfo {
    Path file;
    std::int32_t number = -1;  ///< -1 when the entry was opened by name.
    std::u16string name;
    std::int64_t position = 0;  ///< Of the first byte of data in the file.
    std::uint32_t size = 0;
    std::int32_t attribute = 0;
    std::array<std::uint16_t, 8> values{};
};

/// Opens the archive; the file then stands at the entry's first byte. Names don't distinguish case.
ArcCode VeskArcOpenEntryByName(File& out, const Path& archive, std::u16string_view name, SArcEntryInfo& info);
/// By place in the archive, from 0.
ArcCode VeskArcOpenEntryByIndex(File& out, const Path& archive, std::uint32_t number, SArcEntryInfo& info);
/// Ok or NoSuchName, else what is wrong with the archive.
ArcCode VeskArcFindEntry(const Path& archive, std::u16string_view name);
