// A cursor over a compiled script, with a second one in its pool of texts. It must not outlive the script.
#pragma once

#include <cstring>
#include <optional>
#include <string>
#include <type_traits>

#include "scenariocontrol/CdReader3Factor.h"

class CCdReader31 {
public:
    CCdReader31() = default;
    /// Stands on the first record.
    explicit CCdReader31(const CCdReader3Factor& script) : m_script(&script) {}

    bool IsOpen() const { return m_script != nullptr; }
    const CCdReader3Factor* Script() const { return m_script; }

    /// The record under the cursor; at the stream's end, the first one.
    const SScenarioRecord& Current() const;
    /// One record on. True when that went past the end, back to the first record.
    bool Next();

    /// A label may stand behind the last record; the script then goes on with the first one.
    bool IsAtEnd() const { return m_script && m_index >= m_script->Records().size(); }

    std::uint32_t GetOffset() const { return static_cast<std::uint32_t>(m_index * sizeof(SScenarioRecord)); }
    /// An offset behind the stream, or inside a record, gives the first record.
    void SeekOffset(std::uint32_t offset);
    /// False without the label; the cursor then stays.
    bool SeekLabel(ScenarioLabelKind kind, std::u16string_view name);

    // The pool. A read that would go beyond its end gives nothing, and the cursor stays.
    bool SeekPool(std::uint32_t offset);
    std::optional<std::string> ReadPoolString(std::uint32_t length);
    /// A number, or a record of plain numbers, that is stored unscrambled.
    template <typename T>
    requires std::is_trivially_copyable_v<T> std::optional<T> ReadPoolRecord() {
        const std::span<const std::byte> bytes = ReadPoolBytes(sizeof(T));
        if (bytes.empty()) {
            return std::nullopt;
        }
        T value;
        std::memcpy(&value, bytes.data(), sizeof(T));
        return value;
    }

private:
    std::span<const std::byte> ReadPoolBytes(std::uint32_t count);

    const CCdReader3Factor* m_script = nullptr;
    std::size_t m_index = 0;
    std::uint32_t m_pool = 0;
};
