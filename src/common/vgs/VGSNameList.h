#pragma once

#include <cstdint>
#include <iterator>
#include <map>
#include <string>
#include <string_view>

#include "app/StringUtility.h"

/// Things by their names, in the order of the names. Folders in front of a name don't count. Where several have one
/// name, the first is found.
template <typename Thing>
class TVGSNameList {
public:
    /// False, and nothing changes, when the name is there already.
    bool Add(std::u16string_view name, Thing thing) {
        return m_things.try_emplace(std::u16string(PathFileName(name)), std::move(thing)).second;
    }
    void Clear() { m_things.clear(); }

    /// Null, or whatever an empty thing is, when there is none.
    Thing Find(std::u16string_view name) const {
        const auto found = m_things.find(PathFileName(name));
        return found == m_things.end() ? Thing() : found->second;
    }
    /// The first whose name contains the text.
    Thing FindPartial(std::u16string_view text) const {
        for (const auto& [name, thing] : m_things) {
            if (name.find(text) != name.npos) {
                return thing;
            }
        }
        return Thing();
    }
    /// The n-th, from 0.
    Thing GetAt(std::int32_t n) const {
        const bool isThere = n >= 0 && static_cast<std::size_t>(n) < m_things.size();
        return isThere ? std::next(m_things.begin(), n)->second : Thing();
    }

    std::size_t Count() const { return m_things.size(); }
    auto begin() const { return m_things.begin(); }
    auto end() const { return m_things.end(); }

private:
    std::map<std::u16string, Thing, std::less<>> m_things;
};
