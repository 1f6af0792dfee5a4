#pragma once

#include <algorithm>
#include <span>
#include <vector>

#include "VGSIO.h"
#include "VGSNameList.h"

/// The records of a kind: all of them in the file's order, and the first of each name in the order of the names.
template <typename Record>
struct TVGSRecords {
    std::vector<Record> all;  ///< Not resized after loading: others point into it.
    TVGSNameList<Record*> byName;

    /// All chunks of the kind.
    HRESULT Load(std::span<const SVGSChunk> chunks);
    /// The n-th by name becomes the only one in use. Where there is no n-th it is the last one that was in use; null
    /// when none was.
    Record* Select(std::int32_t n);
    /// The n-th by name, or for a negative number the first one in use. May be null.
    Record* Get(std::int32_t n) const;
};

template <typename Record>
HRESULT TVGSRecords<Record>::Load(std::span<const SVGSChunk> chunks) {
    const auto isOfKind = [](const SVGSChunk& chunk) { return chunk.kind == Record::Kind; };
    all = std::vector<Record>(static_cast<std::size_t>(std::count_if(chunks.begin(), chunks.end(), isOfKind)));
    auto record = all.begin();
    for (const SVGSChunk& chunk : chunks) {
        if (isOfKind(chunk)) {
            TRY(record->Load(chunk));
            byName.Add(record->name, &*record);
            ++record;
        }
    }
    return S_OK;
}

template <typename Record>
Record* TVGSRecords<Record>::Select(std::int32_t n) {
    Record* selected = byName.GetAt(n);
    if (!selected) {
        const auto last = std::find_if(all.rbegin(), all.rend(), [](const Record& record) { return record.IsOn(); });
        selected = last == all.rend() ? nullptr : &*last;
    }
    for (Record& record : all) {
        record.flags = &record == selected ? record.flags | CVGSIO::FlagOn : record.flags & ~CVGSIO::FlagOn;
    }
    return selected;
}

template <typename Record>
Record* TVGSRecords<Record>::Get(std::int32_t n) const {
    if (n >= 0) {
        return byName.GetAt(n);
    }
    const auto found =
        std::find_if(byName.begin(), byName.end(), [](const auto& entry) { return entry.second->IsOn(); });
    return found == byName.end() ? nullptr : found->second;
}
