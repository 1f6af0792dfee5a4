// Records found by a name or a number. The maps don't own them; equal keys stay in the order in which they were added.
//
//     for (const auto& [name, skill] : skills) {...}
//
// The cursor is for callers that go through a map in several steps. It belongs to the map, and every call that says so
// moves it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <iterator>
#include <map>
#include <ranges>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

/// What both maps share. Names are compared by their units: capitals before small letters, "AB" before "ABC".
template <typename Key, typename Record>
class TCursorMap {
public:
    using Entries = std::multimap<Key, Record*, std::less<>>;
    using KeyView = std::conditional_t<std::is_same_v<Key, std::u16string>, std::u16string_view, Key>;

    TCursorMap() = default;
    TCursorMap(const TCursorMap&) = delete;
    TCursorMap& operator=(const TCursorMap&) = delete;

    std::size_t GetCount() const { return m_entries.size(); }
    typename Entries::const_iterator begin() const { return m_entries.begin(); }
    typename Entries::const_iterator end() const { return m_entries.end(); }

    // These leave the cursor alone.
    /// The first of that key, or null.
    Record* Get(KeyView key) const {
        const auto found = m_entries.lower_bound(key);
        return found == m_entries.end() || key < found->first ? nullptr : found->second;
    }
    /// All of that key.
    auto Equal(KeyView key) const {
        const auto [first, last] = m_entries.equal_range(key);
        return std::ranges::subrange(first, last);
    }

    // Each of these moves the cursor to the entry that it returns, and behind the last one for null.

    /// The cursor rests on the first entry of that key.
    void Add(KeyView key, Record* record) {
        m_entries.emplace(Key(key), record);
        Find(key);
    }
    Record* Find(KeyView key) {
        const auto found = m_entries.lower_bound(key);
        m_cursor = found == m_entries.end() || key < found->first ? m_entries.end() : found;
        return GetCurrent();
    }
    /// Null beyond the last entry, and the cursor stays.
    Record* GetAt(std::size_t number) {
        if (number >= GetCount()) {
            return nullptr;
        }
        m_cursor = std::next(m_entries.begin(), static_cast<std::ptrdiff_t>(number));
        return GetCurrent();
    }
    Record* GetNext() {
        if (m_cursor != m_entries.end()) {
            ++m_cursor;
        }
        return GetCurrent();
    }
    Record* GetCurrent() const { return m_cursor == m_entries.end() ? nullptr : m_cursor->second; }

    void RemoveAll() {
        m_entries.clear();
        m_cursor = m_entries.end();
    }

protected:
    Entries m_entries;
    typename Entries::iterator m_cursor = m_entries.end();
};

template <typename Record>
class CIntMap : public TCursorMap<std::int32_t, Record> {};

template <typename Record>
class CNameMap : public TCursorMap<std::u16string, Record> {
    using Base = TCursorMap<std::u16string, Record>;

public:
    /// FindNext goes on through the entries of the same name.
    Record* FindFirst(std::u16string_view name) {
        m_range = this->m_entries.equal_range(name);
        this->m_cursor = m_range.first == m_range.second ? this->m_entries.end() : m_range.first;
        return this->GetCurrent();
    }
    Record* FindNext() {
        if (m_range.first != m_range.second) {
            ++m_range.first;
        }
        this->m_cursor = m_range.first == m_range.second ? this->m_entries.end() : m_range.first;
        return this->GetCurrent();
    }

    /// Goes on to the entry behind it.
    Record* RemoveCurrent() {
        if (this->m_cursor == this->m_entries.end()) {
            return nullptr;
        }
        const auto removed = this->m_cursor++;
        for (auto* const end : {&m_range.first, &m_range.second}) {
            if (*end == removed) {
                *end = this->m_cursor;
            }
        }
        this->m_entries.erase(removed);
        return this->GetCurrent();
    }
    void RemoveAll() {
        Base::RemoveAll();
        m_range = {this->m_entries.end(), this->m_entries.end()};
    }

    /// In the order of their names.
    std::vector<Record*> ToArray() const {
        std::vector<Record*> records;
        records.reserve(this->GetCount());
        for (const auto& [name, record] : *this) {
            records.push_back(record);
        }
        return records;
    }

private:
    using Place = typename Base::Entries::iterator;
    std::pair<Place, Place> m_range{this->m_entries.end(), this->m_entries.end()};  // what FindNext still has
};
