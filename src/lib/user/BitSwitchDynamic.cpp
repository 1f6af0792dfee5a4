#include "user/BitSwitchDynamic.h"

#include "app/ByteReader.h"
#include "app/CheckedBlock.h"
#include "app/Log.h"

namespace {

constexpr std::string_view Tag = "SWTC";
constexpr std::size_t HeadSize = 8;
constexpr std::size_t StoredNameSize = CBitSwitchDynamic::NameLength * sizeof(char16_t);
constexpr std::uint32_t BitsPerWord = 32;
constexpr std::uint32_t WordsPerStep = 64;
constexpr std::uint32_t StoredSizeStep = 64;  ///< Bytes that the size of a stored row is a multiple of.

constexpr std::size_t RoundUp(std::size_t words) {
    return (words + WordsPerStep - 1) / WordsPerStep * WordsPerStep;
}

std::u16string_view KeyOf(std::u16string_view name) {
    return name.substr(0, CBitSwitchDynamic::NameLength);
}

}  // namespace

CBitSwitchDynamic TheReadTextFlags;
CBitSwitchDynamic TheSpareTextFlags;

bool CBitSwitchDynamic::TestBit(std::u16string_view name, std::uint32_t bit) const {
    const auto found = m_rows.find(KeyOf(name));
    const std::uint32_t word = bit / BitsPerWord;
    return found != m_rows.end() && word < found->second.size() &&
           (found->second[word] >> (bit % BitsPerWord) & 1) != 0;
}

HRESULT CBitSwitchDynamic::SetBit(std::u16string_view name, std::uint32_t bit) {
    const std::uint32_t word = bit / BitsPerWord;
    if (word >= MaxWords) {
        return LogFail(E_FAIL);
    }
    Row& row = m_rows[std::u16string(KeyOf(name))];
    if (word >= row.size()) {
        row.resize(RoundUp(word + 1));
    }
    row[word] |= 1u << (bit % BitsPerWord);
    return S_OK;
}

HRESULT CBitSwitchDynamic::Save(const File& file) const {
    ByteWriter head;
    head.WriteText(Tag);
    head.Write(static_cast<std::uint32_t>(m_rows.size()));
    TRY(WriteCheckedBlock(file, head));
    for (const auto& [name, row] : m_rows) {
        const std::span<const std::byte> words = std::as_bytes(std::span(row));
        ByteWriter entry;
        entry.WriteFixedText(name, NameLength);
        entry.Write(static_cast<std::uint32_t>(words.size()));
        entry.WriteCrc();
        if (!words.empty()) {
            const std::size_t start = entry.Size();
            entry.WriteBytes(words);
            entry.WriteCrc(start);
        }
        TRY(LogHr(file.Write(entry.Data().data(), entry.Size())));
    }
    return S_OK;
}

HRESULT CBitSwitchDynamic::Load(const File& file) {
    Clear();
    std::array<std::byte, HeadSize> head;
    TRY(ReadCheckedBlock(file, head));
    ByteReader reader(head);
    if (reader.ReadText(Tag.size()) != Tag) {
        return LogFail(E_FILE_CORRUPT);
    }
    for (auto count = reader.Read<std::uint32_t>(); count > 0; --count) {
        TRY(LoadRow(file));
    }
    return S_OK;
}

HRESULT CBitSwitchDynamic::LoadRow(const File& file) {
    std::array<std::byte, StoredNameSize + sizeof(std::uint32_t)> entry;
    TRY(ReadCheckedBlock(file, entry));
    ByteReader reader(entry);
    std::u16string name = reader.ReadFixedText(NameLength);
    const auto size = reader.Read<std::uint32_t>();
    const auto [row, added] = m_rows.try_emplace(std::move(name));
    if (!added || size % StoredSizeStep != 0 || size / sizeof(std::uint32_t) > MaxWords) {
        return LogFail(E_FILE_CORRUPT);
    }
    if (size == 0) {
        return S_OK;
    }
    row->second.resize(RoundUp(size / sizeof(std::uint32_t)));
    return ReadCheckedBlock(file, std::as_writable_bytes(std::span(row->second)).first(size));
}
