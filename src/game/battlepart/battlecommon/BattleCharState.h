// What a character of a battle has chosen and what has happened to it. HP, level and skills are those of its `data`.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "battlecommon/BattleFunction.h"
#include "charinfo/CharInfo.h"

class CBattleChar;
class CItemInfo;

namespace BattleCharFlag {
inline constexpr std::uint32_t Acted = 0x1;            ///< It can't act again in this turn.
inline constexpr std::uint32_t Started = 0x100;        ///< Its action has begun.
inline constexpr std::uint32_t AtResult = 0x200;       ///< Its action's first half is over: the result comes next.
inline constexpr std::uint32_t ActionClosed = 0x400;   ///< Its action has had its effect, or won't have any.
inline constexpr std::uint32_t DefenceAsked = 0x800;   ///< Others were already asked whether they react before its hit.
inline constexpr std::uint32_t BesideActor = 0x1000;   ///< Somebody of its own side acts on it.
inline constexpr std::uint32_t Leaving = 0x2000;       ///< It leaves the picture.
inline constexpr std::uint32_t NoAction = 0x10000;     ///< It does nothing in this turn.
inline constexpr std::uint32_t Reacting = 0x20000;     ///< It has accepted, and will react.
inline constexpr std::uint32_t Interrupted = 0x40000;  ///< By a reaction to it.
inline constexpr std::uint32_t Cancelled = 0x80000;    ///< A hit undoes its prepared skill; see BreakSeen.
inline constexpr std::uint32_t GuardBroken = 0x100000;
inline constexpr std::uint32_t SongStopped = 0x200000;        ///< By the skill that hit or guarded it.
inline constexpr std::uint32_t Fumbled = 0x400000;            ///< The audience doesn't give what its skill needs.
inline constexpr std::uint32_t WeaknessHit = 0x800000;        ///< The last hit met a weakness.
inline constexpr std::uint32_t HasAnswerClip = 0x1000000;     ///< Clips for the hit are queued behind what it shows.
inline constexpr std::uint32_t Frozen = 0x2000000;            ///< Its animation stands still.
inline constexpr std::uint32_t OnSubLayer = 0x4000000;        ///< Its clips are on the sub layer: it is its own target.
inline constexpr std::uint32_t ScriptToSubLayer = 0x8000000;  ///< Its script queues clips there.
inline constexpr std::uint32_t LosesEffects = 0x10000000;     ///< At the end of the phase.
inline constexpr std::uint32_t BreakSeen = 0x20000000;        ///< The hit that cancels or breaks something has come.
inline constexpr std::uint32_t Previewed = 0x40000000;        ///< Menus show the skill under the cursor, not its item.

/// For whoever steps to the front in place of one who fell: until the next turn he neither acts nor reacts.
inline constexpr std::uint32_t JustStepped = Acted | ActionClosed;
}  // namespace BattleCharFlag

/// When others are asked for reactions: to a declared action, to the target's guard before the hit, and to the target
/// after the result.
enum class ReactionKind : std::int32_t { None = -1, Declared = 0, Defence = 1, After = 2, Other = 255 };

/// Places in the character's slots; -1 for none.
struct SBattleChoice {
    std::int32_t skill = -1;
    std::int32_t item = -1;
    std::int32_t specialSkill = -1;
};

struct SBattlePlace {
    static constexpr std::int32_t BothSides = 2;  ///< As `side`.
    static constexpr std::int32_t WholeSide = 5;  ///< As `slot`.

    std::int32_t side = -1;
    std::int32_t slot = -1;
    /// One place and not several.
    bool IsSingle() const { return side >= 0 && side < 2 && slot >= 0 && slot < 4; }
    bool operator==(const SBattlePlace&) const = default;
};

class CBattleCharState {
public:
    CBattleCharState() = default;
    CBattleCharState(const CBattleCharState&) = delete;

    bool Has(std::uint32_t flag) const { return (flags & flag) != 0; }
    void Set(std::uint32_t flag, bool on = true) { flags = on ? flags | flag : flags & ~flag; }

    /// No character, or one without HP.
    bool IsDown() const { return !data || data->IsDead(); }
    bool IsFront() const { return place.slot == 0; }
    bool IsBackyard() const { return !IsFront(); }
    /// 0 level, 1 id, 2 experience, 3 HP, 4 most HP, 5 HP in percent, 6 to 10 the status values; for scripts.
    std::int32_t GetParam(std::int32_t number) const;

    // False for an empty place. Nothing is chosen then.
    bool SelectSkill(std::int32_t slot);
    bool SelectItem(std::int32_t slot);
    bool SelectSpecialSkill(std::int32_t slot);
    // Null without one.
    CCharSkillData* GetSelectedSkill() const;
    CCharSkillData* GetSelectedItem() const;
    /// When none is chosen, the one that goes on from an earlier turn.
    CCharSkillData* GetSelectedSpecialSkill();
    /// What goes on from an earlier turn.
    CCharSkillData* GetContinuedSkill() { return continuedSkill.IsEmpty() ? nullptr : &continuedSkill; }
    void ClearContinuedSkill() { continuedSkill.Clear(); }
    /// It sings.
    bool HasSkillFlag8() const;

    /// The item that it will use; the caller has taken one piece out of the bag already. Null for none. Nothing happens
    /// for an item without a skill.
    void SetActionRecord(CItemInfo* item);
    CCharSkillData* GetActionSkill() { return useItem ? &useItemSkill : nullptr; }
    /// The guard that it used in this phase costs a charge.
    void UseSelectedItem();
    void ResetSkillRanks();
    /// After the actions of a phase; `acts` in that of its own side. True when its skill goes on by itself from now on.
    bool CommitAction(bool acts);

    void SetTargetFromSkill(const CCharSkillData* skill);
    void UpdateTarget() { SetTargetFromSkill(currentSkill); }

    // They fill `preview`. For null all values are 0, and so are those of one who is down.
    /// Attacks are meant for `foe`, skills that heal for `reactionTarget`.
    void PreviewOwnAction(const CBattleCharState* foe, const CBattleCharState* reactionTarget);
    void PreviewReaction(const CBattleCharState* foe);  ///< Only what it heals.
    /// What its guard holds off.
    void PreviewIncoming(CBattleCharState* actor);

    bool isGroup = false;  ///< All places of its side are the same character.
    SBattlePlace place;
    std::uint32_t flags = 0;
    CCharInfo* data = nullptr;
    CBattleChar* partner = nullptr;  ///< Whose HP it shares.
    std::int32_t rankCounter = 0;    ///< Hits change it. It makes the next skill stronger or weaker.
    std::int32_t predictedDamage = 0;
    SBattleChoice chosen;
    std::shared_ptr<CItemInfo> useItem;
    CCharSkillData useItemSkill;
    CCharSkillData* currentSkill = nullptr;  ///< The action that it has prepared.
    CCharSkillData continuedSkill;           ///< A copy of the skill that goes on from an earlier turn.
    SBattlePreview preview;
    SBattlePlace target;
    ReactionKind reactionKind = ReactionKind::None;  ///< Of a reaction whose target it is.
    CBattleChar* reactingTo = nullptr;               ///< Whose action it interrupts.
    CBattleChar* linked = nullptr;                   ///< The target of its reaction.
    std::uint32_t reactionVoice = 0;
    std::u16string reactionText;

    void SetReactionText(std::u16string_view text) { reactionText = text.substr(0, 32); }

protected:
    CBattleCharState& operator=(const CBattleCharState&) = default;
    void ResetState() { *this = CBattleCharState(); }

private:
    const CCharSkillData* GetPreviewSkill();
};
