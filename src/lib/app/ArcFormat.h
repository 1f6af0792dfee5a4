// How archives are laid out, for their reader and their writer. Little-endian; every record starts with a tag or the
// record version and ends with its CRC.
//
//   file header      "VESK", int32 version
//   archive header   version, uint32 kind, uint32 entry count
//   name block       "DFNM", int64 position of the address table
//   name index       "NDIX", an index record for each entry, sorted by name
//   number index     "EDIX", the same in the order of numbers
//   index record     version, uint32 position of an entry record
//   entry record     version, uint16 volume, uint16 row of the address table, uint16 name length; then name and CRC
//   address table    "CADR", rows of version and int64 position of a data block
//   data block       "DATA", int32 attribute, eight uint16, uint32 size; then the data
#pragma once

#include <cstdint>
#include <string_view>

namespace ArcFormat {

inline constexpr std::string_view FileTag = "VESK";
inline constexpr std::string_view NameBlockTag = "DFNM";
inline constexpr std::string_view NameIndexTag = "NDIX";
inline constexpr std::string_view NumberIndexTag = "EDIX";
inline constexpr std::string_view AddressTag = "CADR";
inline constexpr std::string_view DataTag = "DATA";
inline constexpr std::string_view RecordVersion = "\x01\x10";
inline constexpr std::int32_t FileVersion = 2;

inline constexpr std::uint32_t KindMask = 0xF;
inline constexpr std::uint32_t KindSingleFile = 0;
inline constexpr std::uint32_t KindVolumeIndex = 1;
inline constexpr std::uint32_t KindVolume = 2;

inline constexpr int CrcSize = 2;
inline constexpr int TagSize = 4;
inline constexpr int FileHeaderSize = 10;
inline constexpr int ArchiveHeaderSize = 12;
inline constexpr int NameBlockSize = 14;
inline constexpr int IndexRecordSize = 8;
inline constexpr int EntryRecordSize = 10;
inline constexpr int AddressRowSize = 12;
inline constexpr int DataHeaderSize = 30;
inline constexpr std::int64_t NameIndexPosition = FileHeaderSize + ArchiveHeaderSize + NameBlockSize;

inline constexpr std::size_t NameLimit = 260;
inline constexpr std::uint32_t DataSizeLimit = 0x80000000;

}  // namespace ArcFormat
