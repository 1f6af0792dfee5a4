#include "EffectBlock.h"

#include "FocusLine.h"
#include "RecordFile.h"
#include "Shake.h"
#include "Smooth.h"
#include "Vibrate.h"

namespace {

/// The functions of a block as a record that can be tested like all others.
template <typename Param, auto save, auto load>
struct Block {
    Param param;
    HRESULT Write(File& file) const { return save(file, param); }
    HRESULT Read(File& file) { return load(file, param); }
};
using ShakeBlock = Block<SShakeParam, ShakeSave, ShakeLoad>;
using VibrateBlock = Block<SVibrateParam, VibrateSave, VibrateLoad>;
using FocusLineBlock = Block<SFocusLineParam, FocusLineSave, FocusLineLoad>;
using SmoothBlock = Block<SSmoothParam, SmoothSave, SmoothLoad>;

template <typename Record>
void ExpectStored(const Record& record, std::string_view hex) {
    std::vector<std::byte> bytes = WriteRecord(record);
    Record read;
    EXPECT_EQ(ReadRecord(read, bytes), S_OK);
    EXPECT_EQ(read.param, record.param);
    ExpectDamageIsNoticed<Record>(bytes);
    bytes.resize(bytes.size() - sizeof(std::uint16_t));  // the CRC
    EXPECT_EQ(ToHex(bytes), hex);
}

}  // namespace

TEST(EffectBlock, IsStoredFieldByField) {
    ExpectStored(ShakeBlock{{-2, 3, 4, 5, 1, true}},
                 "53 48 41 4B FE FF FF FF 03 00 00 00 04 00 00 00 05 00 00 00 01 00 00 00 01");
    ExpectStored(VibrateBlock{{1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, -1}},
                 "56 49 42 42 01 00 00 00 02 00 00 00 03 00 00 00 04 00 00 00 05 00 00 00 06 00 00 00 07 00 00 00 08 "
                 "00 00 00 09 00 00 00 0A 00 00 00 0B 00 00 00 0C 00 00 00 FF FF FF FF");
    ExpectStored(FocusLineBlock{{3, {400, 300}, 2, 6, 200, 0.5f, 1, 4, 40, 158, COLORREF::Rgb(1, 2, 3), 255}},
                 "46 43 53 4C 03 00 00 00 90 01 00 00 2C 01 00 00 02 00 00 00 06 00 00 00 C8 00 00 00 00 00 00 3F 00 "
                 "00 80 3F 04 00 00 00 28 00 00 00 9E 01 02 03 00 FF");
    ExpectStored(SmoothBlock{{10, 3, 255}}, "53 4D 54 48 0A 00 00 00 03 00 00 00 FF 00 00 00");
}

TEST(EffectBlock, OfAnotherEffectIsRefused) {
    SmoothBlock other;
    const std::vector<std::byte> bytes = WriteRecord(other);
    File file;
    const TempFolder folder;
    ASSERT_EQ(file.Open(folder.Put("block", bytes), FileMode::Read), S_OK);
    SSmoothParam param;
    EXPECT_EQ(ReadEffectBlock(file, MakeTag("SHAK"), param), E_FILE_CORRUPT);
}
