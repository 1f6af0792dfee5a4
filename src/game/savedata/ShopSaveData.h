// What saves keep of the shops: the player's money, where the next visit goes, and what was sold of goods that run out.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>

#include "savecontrol/SavePart.h"

namespace Shop {

class CShopSaveData {
public:
    static constexpr std::int32_t MaxMoney = 999'999'999;
    using Goods = std::pair<std::int32_t, std::u16string>;  ///< Their kind and name.

    void Reset() { *this = {}; }
    HRESULT CopyFrom(const CShopSaveData& other) {
        *this = other;
        return S_OK;
    }
    bool operator==(const CShopSaveData&) const = default;

    HRESULT Write(File& file) const;
    /// The record stays as it was when something in the file is wrong.
    HRESULT Read(File& file);

    std::int32_t money = 0;
    std::u16string shopName;
    std::map<Goods, std::int32_t> soldCounts;  ///< Nothing was sold of goods that aren't here.
};

}  // namespace Shop

inline constexpr SavePartKey<Shop::CShopSaveData> ShopSavePart{SavePart::Shop};

/// To what the player has in the running game; below 0 it is taken away.
void AddMoney(std::int32_t amount);
