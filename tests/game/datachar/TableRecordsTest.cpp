// The widths of all tables' records: a column too many or too few would only show in the game's own data.
#include <gtest/gtest.h>

#include "charinfo/CharDefine.h"
#include "charinfo/CharGrowth.h"
#include "charinfo/CharSetting.h"
#include "skillinfo/AbilityData.h"
#include "skillinfo/Explanation.h"
#include "skillinfo/ItemData.h"
#include "skillinfo/SkillData.h"
#include "skillinfo/UnjudgeName.h"

namespace {

struct Width {
    std::size_t numbers = 0;  ///< Bytes.
    std::size_t texts = 0;    ///< Units of the fields.

    bool operator==(const Width&) const = default;
};

void PrintTo(const Width& width, std::ostream* out) {
    *out << width.numbers << " bytes, " << width.texts << " units";
}

template <typename Record>
Width WidthOf() {
    const Record record{};
    Width width;
    ForEachStored(record, [&](const auto& value) {
        if constexpr (IsFixedText<std::remove_cvref_t<decltype(value)>>) {
            width.texts += value.Capacity + 1;
        } else {
            width.numbers += sizeof value;
        }
    });
    return width;
}

}  // namespace

TEST(TableRecords, HaveTheseWidths) {
    EXPECT_EQ(WidthOf<SCharDefineData>(), (Width{28, 64 + 24 + 16 + 16 + 21 + 21 + 2 * 16 + 64 + 64 + 2 * 8}));
    EXPECT_EQ(WidthOf<SCharGrowth>(), (Width{152, 0}));
    EXPECT_EQ(WidthOf<SCharSettingData>(), (Width{6 + 13 * 2, 24 + 13 * 32}));
    EXPECT_EQ(WidthOf<SSkillData>(), (Width{264, 64 + 24 + 64}));
    EXPECT_EQ(WidthOf<SSkillDefine>(), (Width{16 + 5 * 6, 64 + 64 + 24 + 5 * 24}));
    EXPECT_EQ(WidthOf<SAbility_MainData>(), (Width{254, 64 + 24 + 64}));
    EXPECT_EQ(WidthOf<SAbility_SubData>(), (Width{106, 64 + 24}));
    EXPECT_EQ(WidthOf<SItemData>(), (Width{158, 64 + 32 + 128}));
    EXPECT_EQ(WidthOf<SUnjudgeName>(), (Width{4, 16 + 22}));
    EXPECT_EQ(WidthOf<SSkillExplanation>(), (Width{2, 24 + 42 + 13 + 4 * 296}));
    EXPECT_EQ(WidthOf<SAbilityExplanation>(), (Width{0, 24 + 296}));
}
