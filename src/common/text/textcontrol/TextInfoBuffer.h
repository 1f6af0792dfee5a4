// What TextRuby.h, TextFont.h, TextHyperlink.h, TextIndent.h and TextCharDefColor.h have in common: lists of what is to
// be done with parts of a page. Each entry has a place: the page's line and the character in it, both from 0.
//
// An entry counts as committed once the text that it belongs to is; saves keep the committed ones. A kind of entry says
// how it is stored:
//
//     struct STextIndentInfo {
//         static constexpr std::string_view Tag = "INDT";
//         static constexpr auto Fields = std::tuple(&STextIndentInfo::line, &STextIndentInfo::column);
//         ...
//     };
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <tuple>
#include <vector>

#include "app/ByteReader.h"
#include "app/CheckedBlock.h"
#include "app/Log.h"
#include "base/Result.h"
#include "files/File.h"

template <typename Info>
class TTextInfoBuffer {
public:
    static constexpr std::size_t MaxTextSize = 1024;  ///< Of the text that an entry may carry.

    struct SEntry {
        Info info{};
        bool committed = false;
        bool operator==(const SEntry&) const = default;
    };

    HRESULT Add(const Info& info) { return AddRecord(info, false); }
    HRESULT AddRecord(const Info& info, bool committed) {
        if (!IsValid(info)) {
            return LogFail(E_INVALIDARG);
        }
        m_entries.push_back({info, committed || NeedsNoCommit});
        return S_OK;
    }
    void Clear() { m_entries.clear(); }
    void Commit() {
        for (SEntry& entry : m_entries) {
            entry.committed = true;
        }
    }
    std::size_t CountCommitted() const {
        return static_cast<std::size_t>(std::ranges::count_if(m_entries, &SEntry::committed));
    }
    HRESULT CopyFrom(const TTextInfoBuffer& other) {
        if (&other == this) {
            return LogFail(E_INVALIDARG);
        }
        m_entries = other.m_entries;
        return S_OK;
    }
    const std::vector<SEntry>& GetEntries() const { return m_entries; }
    bool operator==(const TTextInfoBuffer&) const = default;

    HRESULT Write(const File& file) const {
        ByteWriter chunk;
        chunk.WriteText(Info::Tag);
        chunk.Write(static_cast<std::uint32_t>(CountCommitted()));
        chunk.WriteCrc();
        for (const SEntry& entry : m_entries) {
            if (entry.committed) {
                WriteEntry(chunk, entry.info);
            }
        }
        TRY(LogHr(file.Write(chunk.Data().data(), chunk.Size())));
        return S_OK;
    }
    /// All that is read counts as committed. What was read before a failure stays.
    HRESULT Read(const File& file) {
        Clear();
        std::array<std::byte, HeadSize> head;
        TRY(ReadCheckedBlock(file, head));
        ByteReader reader(head);
        if (reader.ReadText(Info::Tag.size()) != Info::Tag) {
            return LogFail(E_FILE_CORRUPT);
        }
        for (auto count = reader.Read<std::uint32_t>(); count > 0; --count) {
            SEntry entry{.committed = true};
            TRY(LogHr(ReadEntry(file, entry.info)));
            m_entries.push_back(std::move(entry));
        }
        return S_OK;
    }

protected:
    /// Whether the entry lies at this place or behind it.
    static bool IsFrom(const Info& info, std::uint16_t line, std::uint16_t column) {
        return std::tie(info.line, info.column) >= std::tie(line, column);
    }
    /// Calls the function with each entry from this place on, until one fails.
    template <typename Function>
    HRESULT ForEachFrom(std::uint16_t line, std::uint16_t column, Function&& function) const {
        for (const SEntry& entry : m_entries) {
            TRY(LogHr(IsFrom(entry.info, line, column) ? function(entry.info) : S_OK));
        }
        return S_OK;
    }

    std::vector<SEntry> m_entries;

private:
    static constexpr std::size_t HeadSize = 8;
    static constexpr bool HasText = requires { Info::Text; };
    static constexpr bool NeedsNoCommit = requires { Info::NeedsNoCommit; };  ///< Committed as soon as it is added.

    static bool IsValid(const Info& info) {
        if constexpr (HasText) {
            return (info.*Info::Text).size() <= MaxTextSize && info.IsValid();
        }
        return true;
    }

    template <typename AnyInfo, typename Function>
    static void ForEachField(AnyInfo& info, Function&& function) {
        std::apply([&](auto... field) { (function(info.*field), ...); }, Info::Fields);
    }

    static void WriteEntry(ByteWriter& chunk, const Info& info) {
        const std::size_t start = chunk.Size();
        ForEachField(info, [&](const auto& field) { chunk.Write(field); });
        if constexpr (HasText) {
            chunk.Write(static_cast<std::uint32_t>((info.*Info::Text).size()));
            chunk.WriteText(info.*Info::Text);
        }
        chunk.WriteCrc(start);
    }

    /// The fields come one by one, since only they tell how long the entry is.
    static HRESULT ReadEntry(const File& file, Info& info) {
        std::uint16_t crc = 0;
        HRESULT hr = S_OK;
        const auto read = [&](void* to, std::size_t size) {
            hr = Failed(hr) ? hr : file.Read(to, size);
            Crc16Update(to, size, &crc);
        };
        ForEachField(info, [&](auto& field) { read(&field, sizeof(field)); });
        if constexpr (HasText) {
            std::uint32_t size = 0;
            read(&size, sizeof(size));
            if (size > MaxTextSize) {
                return E_FILE_CORRUPT;
            }
            (info.*Info::Text).resize(size);
            read((info.*Info::Text).data(), size);
        }
        std::array<std::byte, sizeof(crc)> stored{};
        read(stored.data(), stored.size());
        return Succeeded(hr) && crc != 0 ? E_FILE_CORRUPT : hr;
    }
};
