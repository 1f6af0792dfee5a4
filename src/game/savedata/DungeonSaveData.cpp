#include "DungeonSaveData.h"

#include <cstdint>
#include <cstring>
#include <string_view>

namespace {

constexpr std::u16string_view Tag = u"DUNG";

struct StartValue {
    std::size_t offset;
    std::int32_t value;
};
constexpr std::int32_t KeysOnAFloor = 20;
constexpr std::array StartValues{
    StartValue{12, 1},             // spare
    StartValue{16, 2},             // place
    StartValue{20, 1},             // floor
    StartValue{36, 1},             // setting
    StartValue{68, KeysOnAFloor},  // treasure keys left
    StartValue{72, KeysOnAFloor},  // treasure keys of a floor
    StartValue{720, 1},            // the reached area of each place
    StartValue{724, 1},
    StartValue{728, 1},
    StartValue{732, 1},
};

}  // namespace

void CDungeonSaveData::Reset() {
    m_record = {};
    std::memcpy(m_record.data(), Tag.data(), Tag.size() * sizeof(char16_t));
    for (const StartValue& start : StartValues) {
        std::memcpy(m_record.data() + start.offset, &start.value, sizeof start.value);
    }
}

HRESULT CDungeonSaveData::Read(File& file) {
    std::array<std::byte, Size> record;
    TRY(file.Read(record.data(), record.size()));
    m_record = record;
    return S_OK;
}
