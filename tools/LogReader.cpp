#include "LogReader.h"

#include "app/ByteReader.h"
#include "app/Crc.h"
#include "app/DataKeys.h"
#include "app/LogText.h"

namespace {

constexpr std::size_t CrcSize = 2;

std::string ReadString(ByteReader& reader) {
    std::string text(reader.ReadText(reader.Read<std::uint32_t>()));
    for (char& c : text) {
        c = static_cast<char>(static_cast<std::uint8_t>(c) ^ DataKeys::LogText);
    }
    return text;
}

/// The record that began at `start` ends with its CRC.
bool CheckCrc(std::span<const std::byte> bytes, ByteReader& reader, std::size_t start) {
    reader.ReadBytes(CrcSize);
    return reader.Ok() && Crc16Update(&bytes[start], reader.Position() - start) == 0;
}

}  // namespace

std::optional<std::vector<LogLine>> ReadLog(std::span<const std::byte> bytes) {
    ByteReader reader(bytes);
    const bool isLog = reader.ReadText(4) == "LOG " && reader.Read<std::uint32_t>() == 1;
    reader.Read<SYSTEMTIME>();
    if (!isLog || !CheckCrc(bytes, reader, 0)) {
        return std::nullopt;
    }
    std::vector<LogLine> lines;
    while (reader.Left() > 0) {
        const std::size_t start = reader.Position();
        const bool isLine = reader.ReadText(4) == "DATA";
        LogLine line;
        line.type = static_cast<LogType>(reader.Read<std::uint32_t>() >> 16);
        line.time = reader.Read<SYSTEMTIME>();
        line.file = ReadString(reader);
        line.line = reader.Read<std::uint32_t>();
        line.thread = reader.Read<std::uint32_t>();
        line.text = LogTextFromBytes(ReadString(reader));
        if (!isLine || !CheckCrc(bytes, reader, start)) {
            return std::nullopt;
        }
        lines.push_back(std::move(line));
    }
    return lines;
}
