// What an installer records about the game: a small per-user file of named values. The environment variable
// KESTROVA_STORE names another file, for the sample game and the tests.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "files/File.h"

class SettingsStore {
public:
    /// The store in use.
    static Path Location();

    /// Reads the section (such as u"Software\\Brex\\Sarvel"); E_FILE_NOT_FOUND without the file or the section.
    HRESULT Open(std::u16string_view section);
    std::optional<std::u16string> GetText(std::u16string_view name) const;
    std::optional<std::uint32_t> GetNumber(std::u16string_view name) const;

private:
    struct Value {
        std::u16string name;
        std::u16string text;
    };
    std::vector<Value> m_values;
};
