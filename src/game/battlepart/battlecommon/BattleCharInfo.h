// What menus show of a character: a header with its name, level and HP, and a row for its skill and one for its battle
// item, with what they are expected to do.
#pragma once

#include <array>
#include <span>

#include "battlecommon/BattleChar.h"
#include "battlecommon/BattleMenuArt.h"
#include "battlecommon/BattleTextLabel.h"

enum class BattleRow : std::uint8_t { Skill, Item };

/// What the character will use. Null for nothing. An item of the bag takes the skill's place, unless the cursor shows
/// another skill.
CCharSkillData* BattleGetShownSkill(CBattleChar& character, BattleRow row);
/// Whether an item of the bag takes the skill's place now.
bool BattleShowsUsedItem(const CBattleChar& character);

/// Numbers on the battle's panels.
enum class BattleNumber : std::uint8_t { Plain, Signed, Suffixed };
HRESULT BattleDrawNumber(MenuDigitArt::Set set, const SNumberPlace& place, std::int32_t value,
                         BattleNumber form = BattleNumber::Plain, std::uint32_t argb = 0xFFFFFFFF);
/// Three, where a value means nothing.
HRESULT BattleDrawDashes(MenuDigitArt::Set set, const SNumberPlace& place);
/// Whether the skill is shown by what it heals, which is one number in place of two. Some guards only heal.
bool BattleShowsHealing(const SSkillData& skill);
/// What the character's skill or guard is expected to do, at the places of its two numbers.
HRESULT BattleDrawPreviews(const CBattleChar& character, BattleRow row, const SSkillData& skill,
                           const SNumberPlace& first, const SNumberPlace& second);

/// The panels of both sides.
class CBattleCharInfo {
public:
    struct SPanel {
        SBattlePlace place;
        std::uint8_t alpha = 255;
        BattleRow row = BattleRow::Skill;
        bool isLower = false;  ///< Below another row.
    };
    struct SHeader {
        SBattlePlace place;
        std::uint8_t alpha = 255;
        BattleRow row = BattleRow::Skill;  ///< To which the labels belong.
        bool hasItemRow = false;
        bool isSingle = false;
        bool hasMarker = false;
    };

    /// Null leaves the plate empty.
    HRESULT DrawHeader(CBattleChar* character, const SHeader& header, std::int32_t x, std::int32_t y) const;
    HRESULT DrawPanel(CBattleChar* character, const SPanel& panel, std::int32_t x, std::int32_t y);
    /// Both rows with their header. Those without a skill are dark.
    HRESULT DrawCharacter(CBattleChar& character, const SBattlePlace& place, POINT header, POINT body,
                          std::uint8_t alpha);
    static HRESULT DrawShade(BattleRow row, std::int32_t x, std::int32_t y, std::uint8_t strength);

    /// Names of skills and items, of all characters or of one.
    HRESULT RefreshLabels();
    HRESULT RefreshLabels(const SBattlePlace& place, BattleRow row);
    void ReleaseLabels();

private:
    struct STexts {
        CBattleTextLabel name, summary;
    };
    STexts& GetTexts(const SBattlePlace& place, BattleRow row) {
        return m_texts[static_cast<std::size_t>(row)][static_cast<std::size_t>(place.side * 4 + place.slot)];
    }

    std::array<std::array<STexts, 8>, 2> m_texts;
};
/// What the choices of all characters will do.
void BattleRefreshPreviews();

/// The choice of one character in detail. There is one for each side while the player is asked who reacts.
class CBattleSkillPanel {
public:
    /// Null for none.
    HRESULT SetCharacter(CBattleChar* newCharacter, BattleRow newRow);
    const CBattleChar* GetCharacter() const { return m_character; }
    HRESULT Draw(std::int32_t side, std::int32_t x, std::int32_t y, std::uint8_t alpha = 255);

private:
    HRESULT DrawFrames(std::int32_t side, const SSkillData& skill, std::int32_t x, std::int32_t y, std::uint8_t alpha);

    CBattleChar* m_character = nullptr;
    BattleRow m_row = BattleRow::Skill;
    CBattleTextLabel m_name;
};
/// What the skill changes of the opponent and of the own side.
HRESULT BattleDrawEffectBox(const SSkillData& skill, std::int32_t x, std::int32_t y, std::uint8_t alpha = 255);
/// The sign for a value above, below or equal to 0.
HRESULT BattleDrawChangeSign(std::int32_t value, std::int32_t x, std::int32_t y, std::uint8_t alpha = 255);
/// What panels have icons for: guard pierce, drain, the sum of the first four guard rates, reflect and absorb.
std::array<std::int32_t, 5> BattleGetShownAdjustments(std::span<const std::int16_t, 9> adjustments);
