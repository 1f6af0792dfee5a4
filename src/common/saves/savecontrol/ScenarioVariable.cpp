#include "savecontrol/ScenarioVariable.h"

#include <algorithm>

#include "app/ByteWriter.h"
#include "app/DataKeys.h"
#include "app/File.h"
#include "app/Log.h"
#include "app/Tag.h"

namespace {

constexpr std::uint32_t ChunkTag = MakeTag("SVAR");
constexpr std::uint32_t CountLimit = 0x10000000;
constexpr std::uint32_t NameBytesLimit = 1024;

void SwitchScrambling(std::span<std::byte> bytes) {
    for (std::byte& byte : bytes) {
        byte ^= std::byte{DataKeys::ScenarioVariables};
    }
}

/// A name and its value.
HRESULT ReadEntry(File& file, std::uint16_t& crc, std::u16string& name, std::int32_t& value) {
    std::uint32_t length = 0;
    TRY(ReadFileCrc(file, &length, sizeof(length), crc));
    if (length > NameBytesLimit || length % sizeof(char16_t) != 0) {
        return LogFail(E_FILE_CORRUPT);
    }
    name.resize(length / sizeof(char16_t));
    TRY(ReadFileCrc(file, name.data(), length, crc));
    SwitchScrambling(std::as_writable_bytes(std::span(name)));
    return ReadFileCrc(file, &value, sizeof(value), crc);
}

HRESULT ReadChunkHeader(File& file, std::uint32_t& count) {
    std::array<std::uint32_t, 2> header{};
    TRY(LogHr(file.Read(header.data(), sizeof(header))));
    count = header[1];
    return header[0] != ChunkTag || count >= CountLimit ? LogFail(E_FILE_CORRUPT) : S_OK;
}

}  // namespace

HRESULT CScenarioVariableNameList::Add(std::u16string_view name, std::int32_t index) {
    return m_names.emplace(name, index).second ? S_OK : LogFail(E_FAIL);
}

std::int32_t CScenarioVariableNameList::Find(std::u16string_view name) const {
    const auto found = m_names.find(name);
    if (found == m_names.end()) {
        return LogPrint(Here(), LogType::Error, u"腳本変数 ix=\"%s\" は存在していません。", name);
    }
    return found->second;
}

HRESULT CScenarioVariable::Create(std::uint32_t count, const CScenarioVariableNameList* names) {
    Release();
    if (count == 0 || count > CountLimit) {
        return LogFail(E_INVALIDARG);
    }
    m_values.resize(count);
    m_names = names;
    return S_OK;
}

void CScenarioVariable::Release() {
    m_values.clear();
    m_names = nullptr;
}

void CScenarioVariable::ClearValues() {
    std::ranges::fill(m_values, 0);
}

std::int32_t* CScenarioVariable::GetValuePtr(std::uint32_t index) {
    if (index >= m_values.size()) {
        LogPrint(Here(), LogType::Error, u"腳本変数 ix=%u は存在していません。（インデックスが範囲外です）", index);
        return nullptr;
    }
    return &m_values[index];
}

std::int32_t CScenarioVariable::FindIndex(std::u16string_view name) const {
    return m_names ? m_names->Find(name) : -1;
}

std::int32_t* CScenarioVariable::FindValue(std::u16string_view name) {
    const std::int32_t index = FindIndex(name);
    return index < 0 ? nullptr : GetValuePtr(static_cast<std::uint32_t>(index));
}

HRESULT CScenarioVariable::CopyValues(const CScenarioVariable& from) {
    if (&from == this) {
        return LogFail(E_INVALIDARG);
    }
    if (m_values.empty() || from.m_values.size() != m_values.size()) {
        return LogFail(E_INVALID_DATA);
    }
    m_values = from.m_values;
    return S_OK;
}

HRESULT CScenarioVariable::WriteChunk(File& file, std::uint32_t* size) const {
    if (!m_names) {
        return LogFail(E_NOT_INITIALISED);
    }
    if (m_names->Names().empty()) {
        return LogFail(E_INVALID_DATA);
    }
    ByteWriter chunk;
    chunk.Write(ChunkTag);
    chunk.Write(static_cast<std::uint32_t>(m_names->Names().size()));
    const std::size_t entries = chunk.Size();
    for (const auto& [name, index] : m_names->Names()) {
        if (static_cast<std::uint32_t>(index) >= m_values.size()) {
            return LogFail(E_INVALID_DATA);
        }
        std::u16string stored = name;
        SwitchScrambling(std::as_writable_bytes(std::span(stored)));
        chunk.Write(static_cast<std::uint32_t>(stored.size() * sizeof(char16_t)));
        chunk.WriteBytes(std::as_bytes(std::span(stored)));
        chunk.Write(m_values[static_cast<std::uint32_t>(index)]);
    }
    chunk.WriteCrc(entries);
    const HRESULT hr = file.Write(chunk.Data().data(), chunk.Size());
    if (Succeeded(hr) && size) {
        *size = static_cast<std::uint32_t>(chunk.Size());
    }
    return Failed(hr) ? LogHr(hr) : S_OK;
}

HRESULT CScenarioVariable::ReadChunk(File& file, std::uint32_t* size) {
    if (!m_names) {
        return LogFail(E_NOT_INITIALISED);
    }
    std::uint32_t count = 0;
    std::int64_t start = 0;
    TRY(LogHr(file.Tell(start)));
    TRY(ReadChunkHeader(file, count));
    std::vector<std::int32_t> values = m_values;
    std::uint16_t crc = 0;
    std::u16string name;
    for (std::uint32_t i = 0; i < count; ++i) {
        std::int32_t value = 0;
        TRY(ReadEntry(file, crc, name, value));
        const auto known = m_names->Names().find(name);
        if (known == m_names->Names().end() || static_cast<std::uint32_t>(known->second) >= values.size()) {
            return LogPrintHr(E_FILE_CORRUPT, Here(), LogType::Error, u"腳本変数 \"%s\" は無効な変数名です。", name);
        }
        values[static_cast<std::uint32_t>(known->second)] = value;
    }
    std::uint16_t stored = 0;
    TRY(ReadFileCrc(file, &stored, sizeof(stored), crc));
    if (crc != 0) {
        return LogFail(E_FILE_CORRUPT);
    }
    std::ranges::copy(values, m_values.begin());  // in place: a waiting command may still hold one of them
    std::int64_t end = 0;
    if (size && Succeeded(file.Tell(end))) {
        *size = static_cast<std::uint32_t>(end - start);
    }
    return S_OK;
}

CScenarioVariableNameList& GlobalVariableNames() {
    static CScenarioVariableNameList names;
    return names;
}

CScenarioVariableNameList& LocalVariableNames() {
    static CScenarioVariableNameList names;
    return names;
}

CScenarioVariable& GlobalVariables() {
    static CScenarioVariable variables;
    return variables;
}
