#include "partylist/StdPartySaveData.h"

#include "app/ByteReader.h"
#include "app/DataKeys.h"
#include "app/Log.h"
#include "app/SaveDataChunk.h"
#include "charinfo/CharInfo.h"
#include "partylist/StdPartyInfo.h"

namespace {

constexpr SaveTag ChunkTag = MakeTag("ParD");
constexpr std::size_t NameUnits = 64;
constexpr std::size_t NameSize = NameUnits * sizeof(char16_t);

void MaskName(std::span<std::byte> name) {
    for (std::byte& byte : name) {
        byte ^= std::byte{DataKeys::SavedPartyName};
    }
}

}  // namespace

void CStdPartySaveData::SetFromPartyInfo(const CStdPartyInfo& party) {
    Clear();
    for (std::size_t i = 0; i < PlaceCount; ++i) {
        if (const CCharInfo* const member = party.Members()[i]) {
            entries[i] = {std::u16string(member->define->name.View()), member->id};
        }
    }
}

HRESULT CStdPartySaveData::Write(File& file) const {
    CSaveDataChunk chunk;
    TRY(chunk.Begin(file, ChunkTag, 0));
    for (const Entry& entry : entries) {
        ByteWriter name;
        name.WriteFixedText(std::u16string_view(entry.name).substr(0, NameUnits - 1), NameUnits);
        std::vector<std::byte> masked = name.Take();
        MaskName(masked);
        ByteWriter record;
        record.WriteBytes(masked);
        record.Write(entry.id);
        TRY(WriteCheckedBlock(file, record));
    }
    return chunk.End();
}

HRESULT CStdPartySaveData::Read(File& file) {
    TRY(SaveDataOpenChunk(file, ChunkTag));
    CStdPartySaveData loaded;
    for (Entry& entry : loaded.entries) {
        std::array<std::byte, NameSize + sizeof entry.id> record;
        TRY(ReadCheckedBlock(file, record));
        MaskName(std::span(record).first(NameSize));
        ByteReader in(record);
        entry.name = in.ReadFixedText(NameUnits);
        entry.id = in.Read<std::int32_t>();
        if (entry.name.size() == NameUnits) {
            return LogFail(E_FILE_CORRUPT);
        }
    }
    *this = std::move(loaded);
    return S_OK;
}
