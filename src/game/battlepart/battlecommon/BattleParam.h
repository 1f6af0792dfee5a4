// What a battle is to be, and what became of it. Whoever starts one fills this, keeps it until the battle has ended,
// and reads the outcome there. The characters stay his own.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "base/Result.h"
#include "battlecommon/BattleAudience.h"
#include "partylist/EnemyParty.h"

class CCharInfo;

/// Side 0 is the player's. Slot 0 stands in front, the others behind.
inline constexpr std::int32_t BattleSideCount = 2;
inline constexpr std::int32_t BattleSlotCount = 4;
constexpr std::int32_t OtherSide(std::int32_t side) {
    return side == 0 ? 1 : 0;
}

enum class BattleResult : std::int32_t { Victory = 0, Defeat = 1, Draw = 2 };

/// Which side acts first.
enum class BattleInitiative : std::int32_t {
    None = -1,
    Player = 0,
    Enemy = 1,
    PlayerAlone = 2,  ///< In the first turn only this side acts.
    EnemyAlone = 3,
};

struct SBattleSide {
    bool marker = false;  ///< Menus show a sign beside its characters, as for rare enemies.
    bool single = false;  ///< Only its first member fights.
    // The partner fights for others of the side: they have its HP.
    bool rframeMode = false;    ///< A frame partner: for those who are made for it (CharDefineFlag::HasPartner).
    bool evantineMode = false;  ///< A shared partner: for all.
    std::int32_t aiScript = 0;  ///< 0: the player commands the side.
    std::array<CCharInfo*, BattleSlotCount> members{};
    CCharInfo* partner = nullptr;
};

class CBattleParam {
public:
    static constexpr std::int32_t ByMode = -1;  ///< For `bgm`: the music of the mode.
    static constexpr std::uint32_t MaxPhases = 1000;

    /// For a new battle: no sides, no outcome, and nothing that a victory needs or the battle forbids. The rest stays.
    void Clear();
    /// The outcome, and what the sides sing.
    void ResetProgress();

    // E_INVALIDARG, and nothing changes, for numbers that don't exist.
    HRESULT SetMode(std::int32_t newMode, std::int32_t limitWord);
    /// -1 asks for the most that there can be.
    void SetPhaseLimit(std::int32_t limit);
    HRESULT SetInitiative(std::int32_t state);
    /// -1 for a field by its name.
    HRESULT SetField(std::int32_t index, std::u16string_view name = {}, std::u16string_view subName = {});
    void SetCommonScript(std::u16string_view name) { commonScript = name.substr(0, 127); }
    void SetDropTable(const SDropBlock* table);
    /// Null empties the slot.
    HRESULT SetMember(std::int32_t side, std::int32_t slot, CCharInfo* character);
    HRESULT SetSideAi(std::int32_t side, bool isSingle, std::int32_t script, bool sideMarker);
    HRESULT SetSidePartner(std::int32_t side, bool rframe, bool evantine, CCharInfo* character);
    void SetOptionWord(std::int32_t value) { option = value; }

    // The approval: how many percent of the audience are for side 0.
    void SetAudience(std::int32_t value);
    void AddAudience(std::int32_t delta);
    std::int32_t GetAudienceShare(std::int32_t side) const { return side == 0 ? approval : 100 - approval; }
    void SetVictoryThreshold(std::int32_t value);

    /// One without a ground, and so without shadows.
    bool IsSpecialField() const { return fieldIndex >= 36 && fieldIndex <= 39; }
    bool GetSideSingleFlag(std::int32_t side) const;
    bool GetSideControlWord(std::int32_t side) const;

    void SetupAudience(std::int16_t minimum, std::int16_t maximum, std::int16_t total, const AudienceShares* shares);
    AudienceShares ChangeAudience(std::int32_t delta, const AudienceShares& changes) {
        return audience.AddTotal(delta, changes);
    }
    /// Without a modifier for it, the head count doesn't change at all.
    void ApplyAudienceModifiers(std::int32_t& approvalDelta, AudienceShares& shareChanges,
                                std::int32_t& totalDelta) const;

    void ApplyExperience();
    void ApplyResultMoney();
    /// Ends the effects that the battle left on audience and members.
    void ReleaseMembers();

    std::int32_t option = 0;
    /// 2 in the dungeon. In the story the script chooses, from 0 to 4. Banner, music and result screen differ.
    std::int32_t mode = -1;
    BattleInitiative initiative = BattleInitiative::None;
    std::int32_t fieldIndex = -1;
    std::u16string fieldName;
    std::u16string fieldSubName;
    bool keepBgm = false;  ///< The music goes on after the battle.
    std::int32_t bgm = 3;
    std::array<std::int32_t, BattleSideCount> song{};  ///< What each side sings; 0 for none.
    std::u16string commonScript;
    std::int32_t approval = 0;
    std::int32_t victoryApproval = 0;  ///< A victory needs it; 0 for any.
    SBattleAudience audience;
    std::int32_t expRate = 100;    ///< In percent.
    std::int32_t moneyRate = 100;  ///< In percent.
    std::int32_t dropBonus = 0;    ///< For each chance, in thousandths.
    std::array<SBattleSide, BattleSideCount> sides;
    bool secondDrops = false;  ///< The second part of the table drops something, too.
    SDropBlock dropTable{};
    bool restrictFlaggedSkills = false;  ///< Forbids items whose skill is SkillFlag::Restricted.
    std::uint32_t phaseLimit = 0;        ///< A phase more is a draw.

    // The outcome.
    std::int32_t turnCount = 0;
    std::uint32_t phaseCount = 0;
    BattleResult result = BattleResult::Draw;
    std::array<std::int32_t, BattleSlotCount> exp{};
    std::int32_t money = 0;
    std::array<SDropList, 2> drops;
};

/// That of the running battle; null outside of one.
CBattleParam* GetBattleParam();
void SetBattleParam(CBattleParam* param);
