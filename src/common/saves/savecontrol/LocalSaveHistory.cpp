#include "savecontrol/LocalSaveHistory.h"

#include <algorithm>

#include "app/ByteReader.h"
#include "app/Log.h"
#include "app/SaveDataChunk.h"
#include "savecontrol/LocalSaveData.h"

namespace {

constexpr SaveTag ChunkTag = MakeTag("LSH_");
constexpr SaveTag HeadTag = MakeTag("LSHH");
constexpr std::size_t HeadSize = 12;
constexpr std::uint32_t MaxStoredCount = 1000;
constexpr std::uint32_t Limit = 10;

}  // namespace

CLocalSaveHistory::CLocalSaveHistory() = default;
CLocalSaveHistory::~CLocalSaveHistory() = default;

HRESULT CLocalSaveHistory::CopyFrom(const ILocalSaveHistory& other) {
    const auto* const from = dynamic_cast<const CLocalSaveHistory*>(&other);
    if (!from) {
        return LogFail(E_WRONG_TYPE);
    }
    Clear();
    for (const std::unique_ptr<CLocalSavePrivateDataSet>& entry : from->m_entries) {
        TRY(AddEntry());
        TRY(m_entries.back()->CopyFrom(*entry));
    }
    m_position = from->m_position;
    return S_OK;
}

HRESULT CLocalSaveHistory::Write(File& file) {
    CSaveDataChunk chunk;
    TRY(chunk.Begin(file, ChunkTag, 0));
    ByteWriter head;
    head.Write(HeadTag);
    head.Write(GetCount());
    head.Write(m_position);
    TRY(WriteCheckedBlock(file, head));
    for (const std::unique_ptr<CLocalSavePrivateDataSet>& entry : m_entries) {
        TRY(entry->Write(file));
    }
    return chunk.End();
}

HRESULT CLocalSaveHistory::Read(File& file) {
    TRY(SaveDataOpenChunk(file, ChunkTag));
    std::array<std::byte, HeadSize> bytes;
    TRY(ReadCheckedBlock(file, bytes, E_BAD_CHUNK));
    ByteReader head(bytes);
    const bool isHead = head.Read<SaveTag>() == HeadTag;
    const auto count = head.Read<std::uint32_t>();
    const auto position = head.Read<std::uint32_t>();
    if (!isHead || count > MaxStoredCount) {
        return LogFail(E_BAD_CHUNK);
    }
    Clear();
    for (std::uint32_t index = 0; index < count; ++index) {
        TRY(AddEntry());
        if (const HRESULT hr = m_entries.back()->Read(file); Failed(hr)) {
            m_entries.pop_back();
            return hr;
        }
    }
    m_position = std::min(position, count);
    return S_OK;
}

/// Drops entries beyond the limit, first those that are farthest from the position.
void CLocalSaveHistory::Trim() {
    while (GetCount() > Limit) {
        if (m_position > GetCount() / 2) {
            m_entries.erase(m_entries.begin());
            --m_position;
        } else {
            m_entries.pop_back();
        }
    }
}

HRESULT CLocalSaveHistory::Append(const ILocalSavePrivateDataSet& states) {
    return dynamic_cast<const CLocalSavePrivateDataSet*>(&states) ? S_OK : LogFail(E_WRONG_TYPE);
}

HRESULT CLocalSaveHistory::Restore(ILocalSavePrivateDataSet& states, std::uint32_t index) {
    const ILocalSavePrivateDataSet* const entry = GetEntry(index);
    if (!entry) {
        return E_NO_MORE_ITEMS;
    }
    TRY(states.CopyFrom(*entry));
    m_position = index;
    return S_OK;
}

void CLocalSaveHistory::Clear() {
    m_entries.clear();
    m_position = 0;
}

ILocalSavePrivateDataSet* CLocalSaveHistory::GetEntry(std::uint32_t index) const {
    if (index >= m_entries.size()) {
        LogFail(E_NO_MORE_ITEMS);
        return nullptr;
    }
    return m_entries[index].get();
}

HRESULT CLocalSaveHistory::AddEntry() {
    auto entry = std::make_unique<CLocalSavePrivateDataSet>();
    TRY(LogHr(entry->Initialize()));
    m_entries.push_back(std::move(entry));
    return S_OK;
}
