#include "battlecommon/BattleSides.h"

#include <gtest/gtest.h>

#include "Growth.h"

namespace {

/// A to D on side 1, by their letters. Small letters are down, a blank is an empty slot.
class BattleSides : public testing::Test {
protected:
    void Stand(std::string_view letters) {
        for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
            const char letter = letters[static_cast<std::size_t>(slot)];
            CCharInfo& character = m_characters[static_cast<std::size_t>(slot)];
            EXPECT_EQ(character.Init(m_define, m_growth, 1), S_OK);
            character.id = std::toupper(letter);
            EXPECT_EQ(m_sides.SetupMembers(1, slot, letter == ' ' ? nullptr : &character, false), S_OK);
            character.hp = std::isupper(letter) ? 100 : 0;
        }
    }
    std::string Read() const {
        std::string letters;
        for (const CBattleChar* const each : m_sides.GetPlaces(1)) {
            letters += !each ? ' ' : static_cast<char>(each->IsDown() ? std::tolower(each->data->id) : each->data->id);
            EXPECT_TRUE(!each || each->place.slot + 1 == static_cast<std::int32_t>(letters.size()));
        }
        return letters;
    }

    class CSides : public CBattleSides {
    public:
        CSides() { m_scripts = BattleScripts::Leave; }
    };
    const SCharDefineData m_define;
    const CCharGrowthTable m_growth = MakeGrowth({100, 900});
    std::array<CCharInfo, 4> m_characters;
    CSides m_sides;
};

}  // namespace

TEST_F(BattleSides, ChangeTheirLineUp) {
    struct Case {
        const char* before;
        const char* after;
        HRESULT (*change)(CBattleSides& sides, std::int32_t& oldFront);
        HRESULT result;
        std::int32_t oldFront;
    };
    const auto compact = [](CBattleSides& sides, std::int32_t&) { return sides.CompactSide(1); };
    const auto bring2 = [](CBattleSides& sides, std::int32_t& old) { return sides.MoveToFront(1, 2, old); };
    const auto rotate = [](CBattleSides& sides, std::int32_t& old) { return sides.RotateFront(1, old); };
    const auto replace = [](CBattleSides& sides, std::int32_t&) { return sides.ReplaceDownedFront(1); };
    const auto swap = [](CBattleSides& sides, std::int32_t&) { return sides.SwapSlots(1, 0, 3); };
    const Case cases[] = {
        {"aB C", "BCa ", compact, S_OK, -1}, {"ABCD", "CBDA", bring2, S_OK, 3},   {"ABcD", "ABcD", bring2, S_FALSE, -1},
        {"ABC ", "CBA ", bring2, S_OK, 2},   {"AbCD", "CDAb", rotate, S_OK, 2},   {"Abcd", "Abcd", rotate, S_FALSE, -1},
        {"aBCD", "BCDa", replace, S_OK, -1}, {"abcd", "abcd", replace, S_OK, -1}, {"ABC ", " BCA", swap, S_OK, -1},
    };
    for (const Case& each : cases) {
        Stand(each.before);
        std::int32_t oldFront = -1;
        EXPECT_EQ(each.change(m_sides, oldFront), each.result) << each.before;
        EXPECT_EQ(Read(), each.after) << each.before;
        EXPECT_EQ(oldFront, each.oldFront) << each.before;
    }
    Stand("aBCD");
    EXPECT_EQ(m_sides.ReplaceDownedFront(1), S_OK);
    EXPECT_TRUE(m_sides.GetChar(1, 0)->Has(BattleCharFlag::Acted)) << "it waits until the next turn";
    Stand("aBCD");
    m_sides.GetChar(1, 1)->Set(BattleCharFlag::Started);
    EXPECT_EQ(m_sides.ReplaceDownedFront(1), S_OK);
    EXPECT_FALSE(m_sides.GetChar(1, 0)->Has(BattleCharFlag::AtResult)) << "what it has begun is still to be seen";
}

TEST_F(BattleSides, HelpIsForWhomeverWasChosenWhileItCanReachHer) {
    CSkillInfo gift;
    constexpr struct {
        SkillTarget type;
        std::int32_t effects, chosen, stands;
    } cases[] = {{SkillTarget::Own, 0, 2, 1},
                 {SkillTarget::OwnBack, 0, 2, 1},
                 {SkillTarget::Own, 0, 0, 0},
                 {SkillTarget::Own, SkillEffect::Revives, 0, 3}};
    for (const auto& [type, effects, chosen, stands] : cases) {
        gift.data.targetType = static_cast<std::int32_t>(type);
        gift.data.effects = effects;
        CCharSkillData skill;
        skill.SetSkill(&gift, true);
        Stand("aBCD");
        CBattleChar& giver = *m_sides.GetChar(1, 3);
        giver.currentSkill = &skill;
        giver.target = {1, chosen};
        EXPECT_EQ(m_sides.ReplaceDownedFront(1), S_OK);
        EXPECT_EQ(giver.target, (SBattlePlace{1, stands}));
    }
    Stand("ABCD");
    CBattleChar& giver = *m_sides.GetChar(1, 3);
    giver.target = {1, 2};
    EXPECT_EQ(m_sides.SwapSlots(1, 0, 2), S_OK);
    EXPECT_EQ(giver.target, (SBattlePlace{1, 0})) << "the order can be repeated";
}

TEST_F(BattleSides, RefusePlacesThatDoNotExist) {
    EXPECT_EQ(m_sides.SwapSlots(0, 0, 4), E_INVALIDARG);
    EXPECT_EQ(m_sides.SwapSlots(-1, 0, 1), E_INVALIDARG);
    EXPECT_EQ(m_sides.SetChar(2, 0, nullptr), E_INVALIDARG);
    EXPECT_EQ(m_sides.GetChar(0, -1), nullptr);
    EXPECT_EQ(m_sides.CountMembers(2), 0);
}

TEST_F(BattleSides, ShareThePartnersHp) {
    Stand("ABcD");
    CCharInfo partner;
    EXPECT_EQ(partner.Init(m_define, m_growth, 1), S_OK);
    EXPECT_EQ(m_characters[1].SetLevel(2), S_OK);
    EXPECT_EQ(m_sides.SetupSharedPartner(1, true, &partner), S_OK);
    EXPECT_EQ(m_sides.LinkPartner(1, true), S_OK);
    EXPECT_EQ(partner.hp, 900u) << "at the highest level";
    EXPECT_EQ(m_sides.GetChar(1, 2)->data->GetHp(), partner.hp);
    EXPECT_FALSE(m_sides.GetChar(1, 2)->IsDown());
}
