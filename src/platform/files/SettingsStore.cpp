#include "files/SettingsStore.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>

#include "files/ConfigFolder.h"
#include "text/Text.h"

namespace {

std::string_view Trim(std::string_view text) {
    constexpr std::string_view Blanks = " \t\r";
    const std::size_t first = text.find_first_not_of(Blanks);
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(Blanks) - first + 1);
}

}  // namespace

Path SettingsStore::Location() {
    const char* named = std::getenv("KESTROVA_STORE");
    return FromUtf8(named && *named ? named : ConfigFolder() + "/kestrova/store.ini");
}

HRESULT SettingsStore::Open(std::u16string_view section) {
    m_values.clear();
    std::vector<std::byte> bytes;
    if (const HRESULT hr = ReadWholeFile(Location(), bytes); Failed(hr)) {
        return hr == E_PATH_NOT_FOUND ? E_FILE_NOT_FOUND : hr;
    }
    std::string_view rest(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    bool found = false;
    bool inside = false;
    while (!rest.empty()) {
        const std::size_t end = std::min(rest.find('\n'), rest.size());
        const std::string_view line = Trim(rest.substr(0, end));
        rest.remove_prefix(std::min(end + 1, rest.size()));
        const std::size_t equals = line.find('=');
        if (line.starts_with('[') && line.ends_with(']')) {
            inside = CompareNoCase(FromUtf8(line.substr(1, line.size() - 2)), section) == 0;
            found = found || inside;
        } else if (inside && equals != line.npos) {
            m_values.push_back({FromUtf8(Trim(line.substr(0, equals))), FromUtf8(Trim(line.substr(equals + 1)))});
        }
    }
    return found ? S_OK : E_FILE_NOT_FOUND;
}

std::optional<std::u16string> SettingsStore::GetText(std::u16string_view name) const {
    for (const Value& value : m_values) {
        if (CompareNoCase(value.name, name) == 0) {
            return value.text;
        }
    }
    return std::nullopt;
}

std::optional<std::uint32_t> SettingsStore::GetNumber(std::u16string_view name) const {
    const std::string text = ToUtf8(GetText(name).value_or(u""));
    std::uint32_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    const bool whole = error == std::errc{} && end == text.data() + text.size();
    return whole ? std::optional(number) : std::nullopt;
}
