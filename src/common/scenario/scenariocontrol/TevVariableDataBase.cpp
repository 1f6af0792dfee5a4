#include "scenariocontrol/TevVariableDataBase.h"

#include <bit>

#include "app/ByteReader.h"
#include "app/Crc.h"
#include "app/DataKeys.h"
#include "app/Log.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "text/Text.h"

namespace {

struct Header {
    std::uint32_t magic;
    std::uint32_t version;
    std::uint32_t reserved[2];
    std::uint32_t count;
    std::uint32_t reserved2[3];
};
static_assert(sizeof(Header) == 32);

/// Reads scrambled bytes; the CRC runs over the plain ones.
class EntryReader {
public:
    EntryReader(ByteReader& reader, std::uint16_t crc) : m_reader(reader), m_crc(crc) {}

    std::string ReadText(std::size_t length) {
        std::string text(m_reader.ReadText(length));
        for (char& c : text) {
            c = static_cast<char>(std::rotr(static_cast<std::uint8_t>(c), 1) ^ DataKeys::ScenarioContainer);
        }
        Crc16Update(text.data(), text.size(), &m_crc);
        return text;
    }
    std::uint32_t ReadNumber() {
        const std::string bytes = ReadText(sizeof(std::uint32_t));
        return ByteReader(std::as_bytes(std::span(bytes))).Read<std::uint32_t>();
    }
    std::uint16_t GetCrc() const { return m_crc; }

private:
    ByteReader& m_reader;
    std::uint16_t m_crc;
};

HRESULT ReadEntry(EntryReader& reader, CTevVariableDataBase& variables) {
    const std::uint32_t id = reader.ReadNumber();
    if (id > UINT16_MAX) {
        return LogFail(E_FILE_CORRUPT);
    }
    const std::uint32_t length = reader.ReadNumber();
    if (length > VariableNameBytes) {
        DebugMsgBox(Here(), 0, u"腳本変数 0x%08x の名前が長すぎます。%u バイト以内にしてください。", id,
                    VariableNameBytes);
        return E_FILE_CORRUPT;
    }
    const std::u16string name = MbToWide(reader.ReadText(length));
    return variables.emplace(name, static_cast<std::uint16_t>(id)).second ? S_OK : LogFail(E_OBJECT_EXISTS);
}

HRESULT ReadEntries(ByteReader& reader, std::uint32_t count, std::uint16_t crc, CTevVariableDataBase& variables) {
    EntryReader entries(reader, crc);
    for (std::uint32_t i = 0; i < count; ++i) {
        const HRESULT hr = ReadEntry(entries, variables);
        if (!reader.Ok()) {
            return LogFail(E_END_OF_FILE);
        }
        if (Failed(hr)) {
            return hr;
        }
    }
    std::uint16_t total = entries.GetCrc();
    const std::span<const std::byte> stored = reader.ReadBytes(sizeof(total));
    if (!reader.Ok()) {
        return LogFail(E_END_OF_FILE);
    }
    return Crc16Update(stored.data(), stored.size(), &total) == 0 ? S_OK : LogFail(E_FILE_CORRUPT);
}

}  // namespace

HRESULT ScenarioVarFileParse(std::span<const std::byte> file, CTevVariableDataBase& variables) {
    variables.clear();
    ByteReader reader(file);
    const Header header = reader.Read<Header>();
    if (!reader.Ok()) {
        return LogFail(E_END_OF_FILE);
    }
    if (header.magic != VariableFileMagic || header.version != VariableFileVersion) {
        return LogFail(E_FILE_CORRUPT);
    }
    if (header.count > GlobalVariableCount + LocalVariableCount) {
        return LogPrintHr(E_FILE_CORRUPT, Here(), LogType::Error, u"腳本変数の個数が多すぎます。");
    }
    const HRESULT hr = ReadEntries(reader, header.count, Crc16Update(&header, sizeof(header)), variables);
    if (Failed(hr)) {
        variables.clear();
    }
    return hr;
}
