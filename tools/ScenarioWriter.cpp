#include "ScenarioWriter.h"

#include <algorithm>
#include <stdexcept>

#include "app/DataKeys.h"

namespace {

/// The first character that isn't the same in both.
std::u16string_view FindChanged(std::u16string_view text, std::u16string_view other) {
    const std::u16string_view rest(std::ranges::mismatch(text, other).in1, text.end());
    const bool isPair = !rest.empty() && rest[0] >= 0xD800 && rest[0] < 0xDC00;
    return rest.substr(0, isPair ? 2 : 1);
}

}  // namespace

std::string EncodeGameText(std::u16string_view text, CodePage page) {
    const std::string encoded = WideToMb(text, page);
    if (const std::u16string decoded = MbToWide(encoded, page); decoded != text) {
        const std::string reason =
            page == CodePage::Japanese ? ": this text takes only characters that Japanese has, too" : "";
        throw std::runtime_error("the game can't write the \"" + ToUtf8(FindChanged(text, decoded)) + "\" of \"" +
                                 ToUtf8(text) + "\"" + reason);
    }
    return encoded;
}

void ScenarioWriter::Command(std::uint16_t id, std::size_t count, std::uint32_t value) {
    m_command = m_records.size();
    m_lines.push_back({Offset(), m_line});
    m_records.push_back({id, 0, 0});
    CompleteCommand(count, value);
}

void ScenarioWriter::CompleteCommand(std::size_t count, std::uint32_t value) {
    if (count > UINT16_MAX) {
        throw std::runtime_error("too many arguments");
    }
    m_records[m_command].count = static_cast<std::uint16_t>(count);
    m_records[m_command].value = value;
}

void ScenarioWriter::Argument(ParamKind kind, std::int32_t value, std::uint16_t count) {
    m_records.push_back({static_cast<std::uint16_t>(kind), count, static_cast<std::uint32_t>(value)});
}

void ScenarioWriter::Text(std::string_view encoded) {
    if (encoded.size() > UINT16_MAX) {
        throw std::runtime_error("a text is too long");
    }
    auto found = m_texts.find(encoded);
    if (found == m_texts.end()) {
        const std::string stored = Scramble(encoded);
        found = m_texts.emplace(encoded, AddToPool(std::as_bytes(std::span(stored)))).first;
    }
    Argument(ParamKind::Text, static_cast<std::int32_t>(found->second), static_cast<std::uint16_t>(encoded.size()));
}

bool ScenarioWriter::Label(ScenarioLabelKind kind, std::u16string_view name, std::uint32_t offset) {
    return m_labels[static_cast<std::size_t>(kind)].emplace(EncodeGameText(name), offset).second;
}

bool ScenarioWriter::HasLabel(ScenarioLabelKind kind, std::u16string_view name) const {
    return m_labels[static_cast<std::size_t>(kind)].contains(EncodeGameText(name));
}

std::uint32_t ScenarioWriter::AddToPool(std::span<const std::byte> bytes) {
    const auto offset = static_cast<std::uint32_t>(m_pool.Size());
    m_pool.WriteBytes(bytes);
    return offset;
}

std::string ScenarioWriter::Scramble(std::string_view text) {
    std::string scrambled(text);
    for (char& c : scrambled) {
        c = static_cast<char>(c ^ DataKeys::ScenarioContainer);
    }
    return scrambled;
}

namespace {

/// A section as stored, behind it the CRC of its plain form.
std::vector<std::byte> WriteLabels(const std::map<std::string, std::uint32_t>& labels) {
    constexpr std::uint32_t LengthMask = DataKeys::ScenarioContainer * 0x01010101u;
    ByteWriter plain;
    ByteWriter stored;
    for (const auto& [name, target] : labels) {
        const auto length = static_cast<std::uint32_t>(name.size());
        plain.Write(target);
        plain.Write(length);
        plain.WriteText(name);
        stored.Write(target);
        stored.Write(length ^ LengthMask);
        stored.WriteText(ScenarioWriter::Scramble(name));
    }
    plain.WriteCrc();
    stored.WriteBytes(std::span(plain.Data()).last(sizeof(std::uint16_t)));
    return stored.Take();
}

void WriteBlock(ByteWriter& file, std::span<const std::byte> bytes) {
    const std::size_t start = file.Size();
    file.WriteBytes(bytes);
    file.WriteCrc(start);
}

}  // namespace

std::vector<std::byte> ScenarioWriter::Lines() const {
    const auto bytes = std::as_bytes(std::span(m_lines));
    return {bytes.begin(), bytes.end()};
}

std::vector<std::byte> ScenarioWriter::File() const {
    std::vector<std::byte> sections[3];
    ByteWriter file;
    file.Write(ScenarioFileMagic);
    file.Write(ScenarioFileVersion);
    for (std::size_t i = 0; i < std::size(sections); ++i) {
        sections[i] = WriteLabels(m_labels[i]);
        file.Write(static_cast<std::int32_t>(m_labels[i].size()));
        file.Write(static_cast<std::int32_t>(sections[i].size() - sizeof(std::uint16_t)));
    }
    file.Write(static_cast<std::int32_t>(Offset()));
    file.Write(static_cast<std::int32_t>(m_pool.Size()));
    file.WriteCrc();
    for (const std::vector<std::byte>& section : sections) {
        file.WriteBytes(section);
    }
    WriteBlock(file, std::as_bytes(std::span(m_records)));
    WriteBlock(file, m_pool.Data());
    return file.Take();
}
