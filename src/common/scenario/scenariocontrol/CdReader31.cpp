#include "scenariocontrol/CdReader31.h"

#include "app/DataKeys.h"

const SScenarioRecord& CCdReader31::Current() const {
    static constexpr SScenarioRecord Nothing;
    const std::span<const SScenarioRecord> records =
        m_script ? m_script->Records() : std::span<const SScenarioRecord>();
    if (records.empty()) {
        return Nothing;
    }
    return records[m_index < records.size() ? m_index : 0];
}

bool CCdReader31::Next() {
    if (m_script && m_index + 1 < m_script->Records().size()) {
        ++m_index;
        return false;
    }
    m_index = 0;
    return true;
}

void CCdReader31::SeekOffset(std::uint32_t offset) {
    const bool isValid = m_script && offset <= m_script->StreamSize() && offset % sizeof(SScenarioRecord) == 0;
    m_index = isValid ? offset / sizeof(SScenarioRecord) : 0;
}

bool CCdReader31::SeekLabel(ScenarioLabelKind kind, std::u16string_view name) {
    const std::optional<std::uint32_t> target = m_script ? m_script->FindLabel(kind, name) : std::nullopt;
    if (target) {
        SeekOffset(*target);
    }
    return target.has_value();
}

bool CCdReader31::SeekPool(std::uint32_t offset) {
    if (!m_script || offset > m_script->Pool().size()) {
        return false;
    }
    m_pool = offset;
    return true;
}

std::span<const std::byte> CCdReader31::ReadPoolBytes(std::uint32_t count) {
    if (!m_script || count > m_script->Pool().size() - m_pool) {
        return {};
    }
    const std::span<const std::byte> bytes = m_script->Pool().subspan(m_pool, count);
    m_pool += count;
    return bytes;
}

std::optional<std::string> CCdReader31::ReadPoolString(std::uint32_t length) {
    const std::span<const std::byte> bytes = ReadPoolBytes(length);
    if (bytes.size() != length) {
        return std::nullopt;
    }
    std::string text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    for (char& c : text) {
        c = static_cast<char>(c ^ DataKeys::ScenarioContainer);
    }
    return text;
}
