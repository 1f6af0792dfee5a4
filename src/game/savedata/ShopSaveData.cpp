#include "ShopSaveData.h"

#include <algorithm>

#include "app/ByteReader.h"
#include "app/Log.h"
#include "app/SaveDataChunk.h"
#include "savecontrol/LocalSaveData.h"

namespace {

constexpr SaveTag ChunkTag = MakeTag("SpHd");
constexpr std::size_t NameUnits = 64;

constexpr std::size_t HeadSize = sizeof(std::int32_t) + NameUnits * sizeof(char16_t) + sizeof(std::uint32_t);
constexpr std::size_t SoldSize = 2 * sizeof(std::int32_t) + NameUnits * sizeof(char16_t);

}  // namespace

namespace Shop {

HRESULT CShopSaveData::Write(File& file) const {
    CSaveDataChunk chunk;
    TRY(chunk.Begin(file, ChunkTag, 0));
    ByteWriter head;
    head.Write(money);
    head.WriteFixedText(shopName, NameUnits);
    head.Write(static_cast<std::uint32_t>(soldCounts.size()));
    TRY(WriteCheckedBlock(file, head));
    for (const auto& [goods, count] : soldCounts) {
        ByteWriter record;
        record.Write(goods.first);
        record.WriteFixedText(goods.second, NameUnits);
        record.Write(count);
        TRY(WriteCheckedBlock(file, record));
    }
    return chunk.End();
}

HRESULT CShopSaveData::Read(File& file) {
    TRY(SaveDataOpenChunk(file, ChunkTag));
    std::array<std::byte, HeadSize> head;
    TRY(ReadCheckedBlock(file, head));
    ByteReader headReader(head);
    CShopSaveData loaded;
    loaded.money = std::clamp(headReader.Read<std::int32_t>(), 0, MaxMoney);
    loaded.shopName = headReader.ReadFixedText(NameUnits);
    for (auto left = headReader.Read<std::uint32_t>(); left > 0; --left) {
        std::array<std::byte, SoldSize> record;
        TRY(ReadCheckedBlock(file, record));
        ByteReader in(record);
        const auto kind = in.Read<std::int32_t>();
        const std::u16string name = in.ReadFixedText(NameUnits);
        loaded.soldCounts[{kind, name}] = std::max(in.Read<std::int32_t>(), 0);
    }
    *this = std::move(loaded);
    return S_OK;
}

}  // namespace Shop

void AddMoney(std::int32_t amount) {
    std::int32_t& money = CurrentGameState().Find(ShopSavePart)->money;
    const std::int64_t sum = std::int64_t{money} + amount;
    money = static_cast<std::int32_t>(std::clamp<std::int64_t>(sum, 0, Shop::CShopSaveData::MaxMoney));
}
