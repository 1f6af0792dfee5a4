// The script file of an interpreter: the last one stays loaded, so that jumps inside it read nothing.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "scenariocontrol/CdReader3Factor.h"

inline constexpr std::u16string_view ScenarioArchive = u"tev.arc";
inline constexpr std::size_t ScenarioNameLimit = 128;  ///< Characters in the names of scripts.

struct SScenarioFileEntry {
    std::u16string name;
    CCdReader3Factor script;
    Md5Digest digest{};
};

/// Copies share the loaded file.
class CScenarioFile {
public:
    explicit CScenarioFile(std::u16string_view archive = ScenarioArchive) : m_archive(archive) {}

    /// Names compare without case. `out` is valid until another file has been loaded.
    HRESULT Get(std::u16string_view name, const SScenarioFileEntry*& out);
    void Clear() { m_entry.reset(); }

private:
    std::u16string m_archive;
    std::shared_ptr<const SScenarioFileEntry> m_entry;
};
