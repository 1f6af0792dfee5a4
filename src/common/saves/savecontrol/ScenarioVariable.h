// Values of script variables, and the names by which code and saves know them.
#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "files/File.h"

/// Names to places in a store, ascending by name; the case counts.
class CScenarioVariableNameList {
public:
    /// E_FAIL when the name exists.
    HRESULT Add(std::u16string_view name, std::int32_t index);
    std::int32_t Find(std::u16string_view name) const;  ///< -1, with a line in the log, when there is none.
    void Clear() { m_names.clear(); }
    const std::map<std::u16string, std::int32_t, std::less<>>& Names() const { return m_names; }

private:
    std::map<std::u16string, std::int32_t, std::less<>> m_names;
};

class CScenarioVariable {
public:
    /// All 0. The name list is the caller's.
    HRESULT Create(std::uint32_t count, const CScenarioVariableNameList* names);
    void Release();
    void ClearValues();

    std::uint32_t GetCount() const { return static_cast<std::uint32_t>(m_values.size()); }
    std::span<std::int32_t> Values() { return m_values; }
    std::int32_t* GetValuePtr(std::uint32_t index);  ///< Null outside the store.
    std::int32_t FindIndex(std::u16string_view name) const;
    std::int32_t* FindValue(std::u16string_view name);

    HRESULT CopyValues(const CScenarioVariable& from);

    /// An "SVAR" block at the file's position; `size` receives its bytes.
    HRESULT WriteChunk(File& file, std::uint32_t* size = nullptr) const;
    /// Variables that the block doesn't name keep their values. A failed read changes none.
    HRESULT ReadChunk(File& file, std::uint32_t* size = nullptr);

private:
    std::vector<std::int32_t> m_values;
    const CScenarioVariableNameList* m_names = nullptr;
};

inline constexpr std::uint32_t GlobalVariableCount = 50;
inline constexpr std::uint32_t LocalVariableCount = 500;

/// The names that the story declares; its room fills them at start-up.
CScenarioVariableNameList& GlobalVariableNames();
CScenarioVariableNameList& LocalVariableNames();
/// The running program's global variables; the global save keeps them.
CScenarioVariable& GlobalVariables();
