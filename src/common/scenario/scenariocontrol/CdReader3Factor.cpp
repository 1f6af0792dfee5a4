#include "scenariocontrol/CdReader3Factor.h"

#include <algorithm>
#include <numeric>

#include "app/ByteReader.h"
#include "app/Crc.h"
#include "app/DataKeys.h"
#include "app/Log.h"
#include "text/Text.h"

namespace {

constexpr std::size_t CrcSize = 2;
constexpr std::uint32_t LengthMask = DataKeys::ScenarioContainer * 0x01010101u;

/// The file begins with this. The sections of labels follow, in the order of ScenarioLabelKind, then the stream and the
/// pool; each part has a CRC behind it.
struct Header {
    std::uint32_t magic;
    std::uint32_t version;
    struct {
        std::int32_t count;
        std::int32_t size;
    } sections[3];
    std::int32_t streamSize;
    std::int32_t poolSize;
};
static_assert(sizeof(Header) == 40);

void Unscramble(std::span<std::byte> bytes) {
    for (std::byte& byte : bytes) {
        byte ^= std::byte{DataKeys::ScenarioContainer};
    }
}

bool IsValid(const Header& header, std::size_t bytesLeft) {
    std::uint64_t total = (std::size(header.sections) + 2) * CrcSize;
    for (const auto& section : header.sections) {
        if (section.count < 0 || section.size < 0) {
            return false;
        }
        total += static_cast<std::uint32_t>(section.size);
    }
    if (header.streamSize < 0 || header.poolSize < 0 || header.streamSize % sizeof(SScenarioRecord) != 0) {
        return false;
    }
    total += static_cast<std::uint64_t>(header.streamSize) + static_cast<std::uint32_t>(header.poolSize);
    return total <= bytesLeft;
}

/// A block and its CRC, which runs over the bytes as stored.
bool ReadBlock(ByteReader& reader, std::int32_t size, std::span<const std::byte>& block) {
    block = reader.ReadBytes(static_cast<std::uint32_t>(size));
    std::uint16_t crc = 0;
    Crc16Update(block.data(), block.size(), &crc);
    const std::span<const std::byte> stored = reader.ReadBytes(CrcSize);
    return reader.Ok() && Crc16Update(stored.data(), stored.size(), &crc) == 0;
}

/// A section's records fill it without gaps; its CRC runs over the plain bytes.
bool ReadLabels(ByteReader& reader, std::int32_t count, std::int32_t size, std::uint32_t streamSize,
                std::vector<SScenarioLabel>& labels) {
    ByteReader section(reader.ReadBytes(static_cast<std::uint32_t>(size)));
    if (!section.CheckCount(static_cast<std::uint32_t>(count), 2 * sizeof(std::uint32_t))) {
        return false;
    }
    std::uint16_t crc = 0;
    labels.reserve(static_cast<std::size_t>(count));
    for (std::int32_t i = 0; i < count; ++i) {
        SScenarioLabel& label = labels.emplace_back();
        label.target = section.Read<std::uint32_t>();
        const std::uint32_t length = section.Read<std::uint32_t>() ^ LengthMask;
        label.name = section.ReadText(length);
        if (!section.Ok() || label.target > streamSize || label.target % sizeof(SScenarioRecord) != 0) {
            return false;
        }
        Unscramble(std::as_writable_bytes(std::span(label.name)));
        Crc16Update(&label.target, sizeof(label.target), &crc);
        Crc16Update(&length, sizeof(length), &crc);
        Crc16Update(label.name.data(), label.name.size(), &crc);
    }
    const std::span<const std::byte> stored = reader.ReadBytes(CrcSize);
    return section.Left() == 0 && Crc16Update(stored.data(), stored.size(), &crc) == 0;
}

}  // namespace

HRESULT CCdReader3Factor::Load(std::span<const std::byte> file) {
    ByteReader reader(file);
    std::span<const std::byte> headerBytes;
    if (file.size() < sizeof(Header) + CrcSize) {
        return E_END_OF_FILE;
    }
    const bool headerValid = ReadBlock(reader, sizeof(Header), headerBytes);
    const Header header = ByteReader(headerBytes).Read<Header>();
    if (!headerValid || header.magic != ScenarioFileMagic || header.version != ScenarioFileVersion ||
        !IsValid(header, reader.Left())) {
        return E_FILE_CORRUPT;
    }

    CCdReader3Factor loaded;
    for (std::size_t i = 0; i < std::size(header.sections); ++i) {
        const auto& section = header.sections[i];
        if (!ReadLabels(reader, section.count, section.size, static_cast<std::uint32_t>(header.streamSize),
                        loaded.m_labels[i])) {
            return LogFail(E_FILE_CORRUPT);
        }
    }
    std::span<const std::byte> stream;
    std::span<const std::byte> pool;
    if (!ReadBlock(reader, header.streamSize, stream) || !ReadBlock(reader, header.poolSize, pool)) {
        return LogFail(E_FILE_CORRUPT);
    }
    loaded.m_records.resize(stream.size() / sizeof(SScenarioRecord));
    std::ranges::copy(stream, std::as_writable_bytes(std::span(loaded.m_records)).begin());
    loaded.m_pool.assign(pool.begin(), pool.end());
    *this = std::move(loaded);
    return S_OK;
}

void CCdReader3Factor::Release() {
    *this = CCdReader3Factor();
}

std::optional<std::uint32_t> CCdReader3Factor::FindLabel(ScenarioLabelKind kind, std::u16string_view name) const {
    const std::string narrow = WideToMb(name);
    const std::span<const SScenarioLabel> labels = Labels(kind);
    const auto found = std::ranges::lower_bound(labels, narrow, {}, &SScenarioLabel::name);
    if (found == labels.end() || found->name != narrow) {
        return std::nullopt;
    }
    return found->target;
}

HRESULT CdWriteScrambled(File& file, std::span<const std::byte> bytes, std::uint16_t& crc) {
    std::vector<std::byte> stored(bytes.begin(), bytes.end());
    Unscramble(stored);  // the same step both ways
    Crc16Update(stored.data(), stored.size(), &crc);
    return file.Write(stored.data(), stored.size());
}

HRESULT CdReadScrambled(File& file, std::span<std::byte> bytes, std::uint16_t& crc) {
    TRY(file.Read(bytes.data(), bytes.size()));
    Crc16Update(bytes.data(), bytes.size(), &crc);
    Unscramble(bytes);
    return S_OK;
}
