#include "DungeonData.h"

#include "DungeonFixture.h"

namespace {

/// 13 bands from 0 to 32.
std::vector<SBTTable> Bands() {
    std::vector<SBTTable> bands;
    for (std::int32_t i = 0; i < 13; ++i) {
        bands.push_back({.weights = {i == 0 ? 100 : 0, 8, 8, i == 12 ? 100 : 0},
                         .width = i == 12 ? 9 : 2,
                         .fakeOmen = i * 8,
                         .shortcutWeight = i == 1 ? 100 : 0});
    }
    return bands;
}

const CModeTable Modes{{.nextMode = {30, 0, 60, 0},
                        .nextModeAfterShortcut = {10, 0, 20, 0},
                        .noShortcut = {90, 0},
                        .noSeries = {80, 0, 50, 0},
                        .treasures = {50, 30, 20, 0, 0, 90},
                        .decorations = {70, 10, 10, 10},
                        .extraDropHealth = {10, 30, 60, 90},
                        .rareChange = {10, 20, 30}}};

}  // namespace

TEST(DungeonData, BonusBattlesAreDrawnInBands) {
    const std::vector<SBTTable> bands = Bands();
    EXPECT_EQ(ChoiceBT(bands, 1, Draws({99, 1})), 1);
    EXPECT_EQ(ChoiceBT(bands, BTColumnMode1, Draws({0, 8})), 32);
    EXPECT_EQ(ChoiceBT(bands, BTColumnShortcut, Draws({0, 0})), 2);
    EXPECT_EQ(ChoiceBT(bands, 0, Draws({})), MostBT);
    EXPECT_EQ(ChoiceBT({}, 1, Draws({0})), MostBT);
    EXPECT_EQ(ChoiceBT({{.weights = {100}, .width = 0}}, 1, Draws({0, 5})), 0) << "a band of one";
    EXPECT_TRUE(ChoiceFakeZentyou(bands, 3, Draws({7})));
    EXPECT_FALSE(ChoiceFakeZentyou(bands, 3, Draws({8})));
    EXPECT_FALSE(ChoiceFakeZentyou(bands, -1, Draws({})));
    EXPECT_FALSE(ChoiceFakeZentyou(bands, 33, Draws({})));
}

TEST(DungeonData, SettingsAnswerByTheirChances) {
    EXPECT_EQ(ChoiceNextMode(Modes, 1, 0, Draws({29})), 1);
    EXPECT_EQ(ChoiceNextMode(Modes, 1, 1, Draws({60})), 0);
    EXPECT_EQ(ChoiceTansyukuNextMode(Modes, 1, 1, Draws({19})), 1);
    EXPECT_TRUE(Choice1BRen(Modes, 1, 0, Draws({80})));
    EXPECT_FALSE(Choice1BRen(Modes, 1, 1, Draws({49})));
    EXPECT_TRUE(ChoiceTansyuku(Modes, 1, Draws({91})));
    EXPECT_FALSE(ChoiceTansyuku(Modes, 1, Draws({90})));
    EXPECT_EQ(ChoiceTreasureType(Modes, 1, 0, Draws({80})), 2);
    EXPECT_EQ(ChoiceTreasureType(Modes, 1, 1, Draws({95})), -1) << "a gap";
    EXPECT_EQ(ChoiceShisaObjectIndex(Modes, 1, Draws({70})), 1);
    EXPECT_TRUE(ChoiceExtraDrop(Modes, 1, 10, Draws({74})));
    EXPECT_FALSE(ChoiceExtraDrop(Modes, 1, 11, Draws({50})));
    EXPECT_FALSE(ChoiceExtraDrop(Modes, 1, 100, Draws({3})));
    bool isRare = false;
    EXPECT_EQ(ChoiceRareChange(Modes, 1, isRare, Draws({75, 30})), 31);
    EXPECT_FALSE(isRare);
    EXPECT_EQ(ChoiceRareChange(Modes, 1, isRare, Draws({0, 9})), 7);
    EXPECT_TRUE(isRare);
    EXPECT_EQ(ChoiceRareChange(Modes, 1, isRare, Draws({25, 99})), 17);
    EXPECT_TRUE(isRare) << "it stays";
}

TEST(DungeonData, WhatIsNotThereHasAnAnswerToo) {
    for (const std::int32_t setting : {0, 2, 4, -5}) {
        EXPECT_EQ(ChoiceNextMode(Modes, setting, 0, Draws({})), 0);
        EXPECT_FALSE(Choice1BRen(Modes, setting, 0, Draws({})));
        EXPECT_FALSE(ChoiceTansyuku(Modes, setting, Draws({})));
        EXPECT_EQ(ChoiceTreasureType(Modes, setting, 0, Draws({})), -1);
        EXPECT_FALSE(ChoiceExtraDrop(Modes, setting, 0, Draws({})));
    }
    EXPECT_EQ(ChoiceNextMode(Modes, 1, 7, Draws({})), 0);
    EXPECT_EQ(ChoiceTreasureType(Modes, 1, -1, Draws({})), -1);
    EXPECT_EQ(GetTableIndex({}, 1, Draws({})), -1);
    EXPECT_EQ(ChooseEnsyutu({}, 0, 0, 0, Draws({5})), -1);
    EXPECT_EQ(ChooseEnsyutu({{.staging = 9}}, 3, 3, 0, Draws({})), -1);
    EXPECT_EQ(ChooseZentyouEnsyutu({{.staging = 9}}, 3, Draws({})), -1);
    EXPECT_EQ(ChooseFaceChange({}, 0, Draws({})), 0);
    EXPECT_EQ(ChooseExtraMap({}, 5, Draws({})), -1);
    EXPECT_EQ(ChoiceTalkNo({}, 1, 1, Draws({0})), 1);
    EXPECT_FALSE(IsRareLampOn({}, 0, 1));
}

TEST(DungeonData, StagingsArePickedByWeight) {
    const CEnsyutuTable table{{.weights = {0, 0, 0, 20, 40}, .staging = 1},
                              {.weights = {0, 0, 0, 20, 0}, .staging = 2},
                              {.weights = {0, 0, 0, 20, 0}, .staging = 3}};
    EXPECT_EQ(ChooseEnsyutu(table, 1, 0, 0, Draws({39})), 2);
    EXPECT_EQ(ChooseEnsyutu(table, 1, 0, 2, Draws({59})), 2) << "drawn below 30";
    EXPECT_EQ(ChooseEnsyutu(table, 1, 0, 1, Draws({119})), 3) << "drawn below 60";
    EXPECT_EQ(ChooseEnsyutu(table, 1, 1, 0, Draws({40})), 3) << "the last one when none is picked";
    const std::vector<S1BRenDungeonTable> series{
        {.bonusWeights = {0, 100, 0}, .battleWeights = {100, 0, 0}, .staging = 4},
        {.bonusWeights = {100, 0, 0}, .battleWeights = {0, 100, 0}, .staging = 5},
        {.battleWeights = {0, 0, 100}, .staging = 6}};
    EXPECT_EQ(Choose1BRenEnsyutu(series, 2, 0, Draws({5})), 4);
    EXPECT_EQ(Choose1BRenEnsyutu(series, 1, 9, Draws({5})), 4);
    EXPECT_EQ(Choose1BRenEnsyutu(series, 1, 7, Draws({5})), 5);
    EXPECT_EQ(Choose1BRenEnsyutu(series, 1, 10, Draws({5})), 6);
    const std::vector<SFaceChangeDungeonTable> faces{{{50, 0, 0}, 3}, {{50, 0, 0}, 8}, {{20, 0, 0}, 0}};
    EXPECT_EQ(ChooseFaceChange(faces, 0, Draws({19, 50})), 8);
    EXPECT_EQ(ChooseFaceChange(faces, 0, Draws({20})), 0);
    EXPECT_TRUE(IsRareLampOn({{.lamps = {0, 0, 0, 1}}}, 0, 1));
    EXPECT_FALSE(IsRareLampOn({{.lamps = {0, 0, 0, 1}}}, 0, 4));
}

TEST(DungeonData, AChestHoldsTheFirstEntryThatItsDrawAllows) {
    const std::vector<STreasureItemList> lists{
        {.entries = {{{u"Elixir", 10}, {u"Potion", -400}, {u"none", 900}, {u"", 1000}, {u"Bead", 1}}}}};
    const auto choose = [&](std::int32_t list, std::int32_t grade, std::int32_t bonus, std::vector<int> draws) {
        return ChooseTreasure(lists, list, grade, bonus, Draws(std::move(draws)));
    };
    EXPECT_EQ(choose(1, 0, 0, {9}).item, u"Elixir");
    EXPECT_TRUE(choose(1, 0, 50, {59}).isUnidentified);
    EXPECT_EQ(choose(1, 0, 0, {399}).item, u"Potion");
    EXPECT_FALSE(choose(1, 0, 0, {399}).isUnidentified);
    EXPECT_EQ(choose(1, 0, 0, {999}).item, u"none") << "nothing fits";
    EXPECT_EQ(choose(1, 1, 0, {0}).item, u"Bead");
    EXPECT_EQ(choose(2, 0, 0, {}).item, u"none");
    EXPECT_EQ(choose(1, 3, 0, {}).item, u"none");
}

TEST(DungeonData, RowsAreFoundByTheirId) {
    const std::vector<SEnemyChoiceTable> contents{{.id = 1}, {.id = 100}, {.id = 3}};
    EXPECT_EQ(FindContents(contents, 100), &contents[1]);
    EXPECT_EQ(FindContents(contents, 3), &contents[2]);
    EXPECT_EQ(FindContents(contents, 2), nullptr);
    EXPECT_EQ(FindContents(contents, 0), nullptr);
}
