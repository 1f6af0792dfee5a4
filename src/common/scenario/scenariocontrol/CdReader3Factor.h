// One compiled script in memory: the stream of commands, the labels that point into it and the pool of texts.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "app/Md5.h"
#include "app/Tag.h"
#include "base/Result.h"
#include "files/File.h"

/// The stream's unit: a command, or one of the arguments that follow it.
struct SScenarioRecord {
    std::uint16_t kind = 0;   ///< Command id, or argument kind 2 to 9.
    std::uint16_t count = 0;  ///< Of a command, mostly the number of its arguments; of an argument, a length or an id.
    std::uint32_t value = 0;
};
static_assert(sizeof(SScenarioRecord) == 8);

inline constexpr std::uint32_t ScenarioFileMagic = MakeTag("VELM");
inline constexpr std::uint32_t ScenarioFileVersion = 0x00010000;

struct SScenarioLabel {
    std::string name;          ///< Code page 950.
    std::uint32_t target = 0;  ///< Byte offset in the stream; the stream's end is allowed.
};

enum class ScenarioLabelKind {
    Entry,     ///< Where jumps, calls and starts may enter.
    Function,  ///< Where script functions begin.
    Return,    ///< Marks a call command; a return goes on behind it.
};

class CCdReader3Factor {
public:
    /// Takes a whole file. On failure what was loaded before stays.
    HRESULT Load(std::span<const std::byte> file);
    void Release();

    std::span<const SScenarioRecord> Records() const { return m_records; }
    std::uint32_t StreamSize() const { return static_cast<std::uint32_t>(m_records.size() * sizeof(SScenarioRecord)); }
    /// As stored: texts are still scrambled, numbers are plain.
    std::span<const std::byte> Pool() const { return m_pool; }
    /// Sorted by the bytes of the names.
    std::span<const SScenarioLabel> Labels(ScenarioLabelKind kind) const {
        return m_labels[static_cast<std::size_t>(kind)];
    }
    /// The label's byte offset in the stream.
    std::optional<std::uint32_t> FindLabel(ScenarioLabelKind kind, std::u16string_view name) const;

private:
    std::vector<SScenarioLabel> m_labels[3];
    std::vector<SScenarioRecord> m_records;
    std::vector<std::byte> m_pool;
};

/// Opens name + ".bin" in the archive, or the loose file, and loads it. The digest is the whole file's MD5.
HRESULT LoadScenarioContainer(std::u16string_view archive, std::u16string_view name, CCdReader3Factor& out,
                              Md5Digest* digest = nullptr);

/// For saves: the bytes are scrambled as in compiled scripts. The CRC runs over them as stored.
HRESULT CdWriteScrambled(File& file, std::span<const std::byte> bytes, std::uint16_t& crc);
HRESULT CdReadScrambled(File& file, std::span<std::byte> bytes, std::uint16_t& crc);
