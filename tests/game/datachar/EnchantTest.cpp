#include <functional>

#include "skillinfo/Enchant.h"

#include "DataCharFixture.h"
#include "skillinfo/ItemInfo.h"

namespace {

class EnchantTest : public DataCharFixture {};

/// The amounts tell where they stand: a hundred times the row, plus the level.
std::vector<SEnchantInfo> MakeAmounts(std::size_t rows) {
    std::vector<SEnchantInfo> table(rows);
    for (std::size_t row = 0; row < rows; ++row) {
        for (std::size_t level = 0; level < SEnchant::Levels; ++level) {
            table[row].levels[level] = static_cast<std::int16_t>(row * 100 + level);
        }
    }
    return table;
}

}  // namespace

TEST_F(EnchantTest, IdsHoldKindVariantAndLevel) {
    EXPECT_EQ(MakeEnchantId(3, 2, 40), 0x03020009) << "the last of 10 levels";
    struct Case {
        std::uint32_t id;
        HRESULT result;
        SEnchant enchant;
    };
    const Case cases[] = {
        {0x03020009, S_OK, {3, 2, 9}}, {0x00000030, S_OK, {0, 0, 24}}, {0x21010002, S_OK, {33, 1, 2}},
        {0x22000000, E_FAIL, {}},      {0x15020000, E_FAIL, {}},       {0x0000FFFF, E_FAIL, {}},
        {0xFF000001, E_FAIL, {}},
    };
    for (const Case& row : cases) {
        SEnchant enchant;
        EXPECT_EQ(DecodeEnchantId(static_cast<std::int32_t>(row.id), enchant), row.result) << std::hex << row.id;
        EXPECT_EQ(enchant, row.enchant) << std::hex << row.id;
    }
}

TEST_F(EnchantTest, AmountsAreAddedOrMultiply) {
    struct Case {
        SEnchant enchant;
        std::int16_t amount;
        std::function<std::int64_t(const SEnchantEffect& effect)> value;
        std::int64_t expected;
    };
    const Case cases[] = {
        {{0, 0, 0}, -7, [](auto& e) { return e.itemMods[0]; }, -7},
        {{0, 2, 0}, 15, [](auto& e) { return e.itemMods[1]; }, 1150},
        {{5, 3, 0}, -15, [](auto& e) { return e.itemMods[11]; }, 850},
        {{6, 2, 0}, 1, [](auto& e) { return e.opponentMods[2]; }, 1010},
        {{13, 1, 0}, 4, [](auto& e) { return e.ownMods[5]; }, 4},
        {{17, 2, 0}, 32767, [](auto& e) { return e.sharedMods[7]; }, 328670},
        {{20, 0, 0}, 30, [](auto& e) { return e.sharedMods[12]; }, 1030},
        {{21, 1, 0}, 30, [](auto& e) { return e.sharedShortMods[0]; }, 0},
        {{24, 0, 0}, 3, [](auto& e) { return e.sharedShortMods[1] + e.sharedShortMods[5] * 100; }, 303},
        {{27, 0, 0}, 25, [](auto& e) { return e.shortMods[1]; }, 1250},
        {{33, 1, 0}, -50, [](auto& e) { return e.rateMods[3]; }, 500},
    };
    for (const Case& row : cases) {
        SEnchantEffect effect;
        EXPECT_EQ(ApplyEnchantToEffect(effect, row.enchant, row.amount), S_OK);
        EXPECT_EQ(row.value(effect), row.expected) << "kind " << row.enchant.kind;
    }
}

TEST_F(EnchantTest, EffectsComeFromTheTables) {
    Put("full.bin", MakeAmounts(110));
    Put("short.bin", MakeAmounts(109));
    CEnchantCtrl control;
    ASSERT_EQ(control.LoadParams(u"full.bin", u"short.bin"), S_OK);
    EXPECT_EQ(control.skillAmounts.Get({33, 1, 2}), 10902);
    EXPECT_EQ(control.skillAmounts.Get({21, 0, 1}), 8401);
    EXPECT_EQ(control.itemAmounts.Get({0, 0, 5}), 0);

    SEnchantEffect effect;
    const std::int32_t ids[] = {0, 5, MakeEnchantId(6, 2, 1)};
    ASSERT_EQ(control.MakeSkillEffect(ids, effect), S_OK);
    EXPECT_EQ(effect.itemMods[0], 5);
    const SEnchantEffect before = effect;
    const std::int32_t bad[] = {7, 0x0000FFFF};
    EXPECT_EQ(control.MakeSkillEffect(bad, effect), E_FAIL);
    EXPECT_EQ(effect, before);
}

TEST_F(EnchantTest, UnknownKindsAreNeverFound) {
    std::vector<SEnchantProbability> rows(2);
    rows[0].chances[0] = {33, 10};
    rows[0].chances[10] = {4, 20};
    rows[1].chances[0] = {34, 30};
    Put("kinds.bin", rows);
    CEnchantCtrl control;
    ASSERT_EQ(control.LoadProbabilities(u"kinds.bin", u"kinds.bin"), S_OK);
    EXPECT_EQ(control.skillKindChances[0][0].chance, 10);
    EXPECT_EQ(control.skillKindChances[10][0].kind, 4);
    EXPECT_EQ(control.itemKindChances[0][1].chance, 0);
    EXPECT_EQ(control.itemKindChances[0][33].chance, 0);
    EXPECT_EQ(control.LoadProbabilities(u"", u"none.bin"), E_FILE_NOT_FOUND);
    EXPECT_EQ(control.skillKindChances[0][0].chance, 0);
}

TEST_F(EnchantTest, FoundThingsHaveUpToFive) {
    CEnchantCtrl control;
    std::vector<SEnchantInfo> levels(110);
    levels[4].levels[0] = 100;          // the first level of kind 1
    levels[3 * 4 + 2].levels[9] = 100;  // the last factor of kind 3
    Put("levels.bin", levels);
    ASSERT_EQ(control.LoadTables(u"levels.bin", u"levels.bin"), S_OK);
    for (const std::size_t kind : {1, 2, 3, 4, 5, 6}) {
        control.itemKindChances[1][kind] = {static_cast<std::int32_t>(kind), 100};
    }
    CItemInfo item;
    item.data.enchantSlots = {7, 7, 7, 7, 7};
    item.data.kind = 7;
    control.RollItemEnchants(item);
    EXPECT_EQ(item.data.enchantSlots[0], 7);
    item.data.kind = 4;
    control.RollItemEnchants(item);
    EXPECT_EQ(item.data.enchantSlots, (std::array<std::int32_t, 5>{MakeEnchantId(1, 0, 0), MakeEnchantId(3, 2, 9)}));
}
