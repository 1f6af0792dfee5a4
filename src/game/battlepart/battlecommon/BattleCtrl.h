// The battle itself: who fights, whose turn it is, who may do what, and what an action does. It draws nothing.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "battlecommon/BattleActionTable.h"
#include "battlecommon/BattleApPool.h"
#include "battlecommon/BattleChain.h"
#include "battlecommon/BattleSides.h"
#include "battlecommon/BattleSkill.h"

class CEsoOnePlay;

namespace BattleFlag {
inline constexpr std::uint32_t TextWaitsForClick = 0x2;  // these three: what texts of scripts wait for
inline constexpr std::uint32_t TextWaitsTimed = 0x4;
inline constexpr std::uint32_t TextWaitsForVoice = 0x8;
inline constexpr std::uint32_t VoicePlayed = 0x10;
inline constexpr std::uint32_t SideChanged = 0x20;     ///< The next action opens with a slide.
inline constexpr std::uint32_t PhaseShown = 0x40;      ///< The banner of this phase.
inline constexpr std::uint32_t EffectApplied = 0x100;  ///< The animation has applied the action's effect already.
inline constexpr std::uint32_t SecondHitSeen = 0x200;  ///< The target has commented on the hit.
inline constexpr std::uint32_t ConclusionShown = 0x400;
inline constexpr std::uint32_t WaitsForVoice = 0x800;
inline constexpr std::uint32_t ReactionAccepted = 0x10000;
inline constexpr std::uint32_t ReactionMode = 0x20000;          ///< The chain holds reactions: only they are usable.
inline constexpr std::uint32_t CutInPresentation = 0x1000000;   ///< The next one acts in a band across the picture.
inline constexpr std::uint32_t WithoutConclusion = 0x10000000;  ///< Actions end without their last picture.
inline constexpr std::uint32_t AudienceShift = 0x20000000;      ///< `audienceShift` is still to be applied.
inline constexpr std::uint32_t GiveUp = 0x40000000;
inline constexpr std::uint32_t ForcedEnd = 0x80000000;
}  // namespace BattleFlag

/// When a skill can be used.
enum class BattleTiming : std::int32_t {
    None = -1,
    TurnStart = 0,
    PhaseStart = 1,
    Attack = 2,
    PhaseEnd = 3,
    TurnEnd = 4
};

class CBattleCtrl : public CBattleSides {
public:
    static constexpr POINT ActorNumberPos{400, 410};

    CBattleCtrl();
    ~CBattleCtrl();

    /// For a new battle.
    HRESULT Begin(BattleScripts scripts = BattleScripts::Load);
    void End();
    void Reset();

    bool Has(std::uint32_t flag) const { return (flags & flag) != 0; }
    void Set(std::uint32_t flag, bool on = true) { flags = on ? flags | flag : flags & ~flag; }
    /// What an action has shown so far.
    void ClearHitState();
    /// Ignores a place without a positive x and y.
    void SetActorNumberPos(std::int32_t x, std::int32_t y);

    // Scripts. Without a label they go on where they wait; S_FALSE while they wait.
    HRESULT LoadCommonScript(std::u16string_view name);
    HRESULT RunCommonScriptLabel(CTaskInfo& task, CWork_Battle& work, std::u16string_view label);
    /// Each once a battle. 0 for a side that the player commands.
    HRESULT LoadAiScripts(std::int32_t id0, std::int32_t id1);
    /// At once, to the label's end.
    HRESULT RunAiScriptLabel(std::int32_t side, CTaskInfo& task, CWork_Battle& work, std::u16string_view label);

    // Active Points.
    CBattleApPool& Ap(std::int32_t side) { return m_ap.at(static_cast<std::size_t>(side)); }
    /// For what the character in the slot plans. S_FALSE when too few are free.
    HRESULT ReserveApForSlot(std::int32_t side, std::int32_t amount, std::int32_t slot);

    // Targets and usability.
    struct STargets {
        std::array<SBattlePlace, BattleSideCount * BattleSlotCount> places{};
        std::size_t count = 0;
        auto begin() const { return places.begin(); }
        auto end() const { return places.begin() + static_cast<std::ptrdiff_t>(count); }
    };
    STargets ExpandTargets(SkillTarget type, const CBattleChar& character) const;
    /// Slot 4: anybody behind the front.
    bool IsSlotAlive(std::int32_t side, std::int32_t slot) const;
    bool HasValidTarget(const CBattleChar& character, const CCharSkillData* skill) const;
    /// At the current `timing`. `actingSide`: whose phase it is, or -1. The last two only count in
    /// BattleFlag::ReactionMode.
    bool CanUseSkill(std::int32_t actingSide, const CBattleChar& user, const CCharSkillData* skill,
                     const CBattleChar* reactedTo = nullptr, const CCharSkillData* reactedSkill = nullptr) const;
    /// As a reaction to a character and what it does; either may be null.
    bool CanReactWith(const CCharSkillData* reactedSkill, const CBattleChar* reactedTo, std::int32_t actingSide,
                      const CCharSkillData* skill, const CBattleChar& user) const;
    bool CanAct(const CBattleChar* character) const;
    // Null when nobody can.
    CBattleChar* FindActor() const;
    CBattleChar* FindSideActor(std::int32_t side) const;
    CBattleChar* FindNextActor() const;

    // Phases and turns.
    void StartTurnAp(std::int32_t side) { Ap(side).StartTurn(); }
    /// When nobody in the battle has skills of a heroine, half her listeners go over to the others. False if none do.
    bool CalcAudienceShift(const AudienceShares& shares, AudienceShares& changes) const;
    void CommitAllActions();
    void EndCurrentAction();
    void EndActionPhase();
    void EndTurn();

    // What an action does: build, simulate, apply.
    HRESULT BuildActionRecords(CBattleChar& actor, const CCharSkillData& skill, const SBattleAudience& audience);
    /// Gives the skill its actor's rank, which lasts until the skill's owner is recalculated.
    HRESULT SimulateAll(CCharSkillData& skill, const CBattleChar& actor, const SBattleAudience& audience);
    void ApplyHits(CBattleChar& actor, const CCharSkillData& skill);
    void ApplyPreviews(const CCharSkillData& skill);
    /// Effects that last. With `beforeHit` those that are over with the phase, else all others.
    void ApplyEffects(bool beforeHit, CBattleChar& actor, CCharSkillData& skill, SBattleAudience& audience);
    struct SAudienceSums {
        std::int32_t approval = 0;
        std::int32_t total = 0;
        AudienceShares shares{};
    };
    /// Uses a charge of the action, and marks the guards as used: `sums` grows by their changes of the audience.
    void ConsumeCharges(CBattleChar& actor, CCharSkillData& skill, SAudienceSums& sums);
    SBattleActionResult* GetActionRecord(std::int32_t side, std::int32_t slot) {
        return m_actions.GetRecord(side, slot);
    }
    std::int32_t CountFilledRecords(std::int32_t side) const { return m_actions.CountFilled(side); }
    /// With `finishing` one who falls comes first, then the preferred one, then any. Null when nobody is hit.
    CBattleChar* FindRecordTarget(std::int32_t side, bool finishing, const CBattleChar* preferred);

    // Animations of all.
    void ResetCharDisplay();
    HRESULT FreezeChar(CBattleChar& character);
    HRESULT FreezeChain();
    /// `on` false moves those again that this froze.
    HRESULT FreezeAll(bool on);
    void ResetExtraWindows();
    CEsoOnePlay* GetSharedPlayer() { return m_sharedPlayer.get(); }

    std::uint32_t flags = 0;
    BattleTiming timing = BattleTiming::None;
    std::int32_t currentSide = -1;  ///< Whose phase it is.
    std::int32_t aiSide = -1;
    std::array<std::int32_t, BattleSideCount> rowChangeCost{2, 2};  ///< Active Points for another line-up.
    AudienceShares audienceShift{};

    // The running action.
    CBattleChain chain;
    CCharSkillData* currentSkill = nullptr;
    CBattleChar* currentTarget = nullptr;
    // Labels of scripts.
    std::u16string hitLabel;      ///< The actor's: what it says when it hits.
    std::u16string hitKindLabel;  ///< The target's: what it says to the hit.
    std::u16string answerLabel;   ///< The target's: its clips show how it takes the hit.
    POINT actorNumberPos = ActorNumberPos;

private:
    struct SAiScript {
        std::u16string name;
        CBattleScript script;
    };

    bool FitsTiming(const SSkillData& skill) const;
    void EndMemberPhase(CBattleChar& member);
    void ClearSameCopies(std::int32_t side, std::int32_t slot);
    void ClearChainedCopies(std::int32_t side, std::int32_t slot);
    std::vector<SBattleActionResult*> FindHitCharacters() const;
    void TakeHitStates(CBattleChar& target, const CBattleChar& actor, const CCharSkillData& skill,
                       const CCharSkillData* guard);

    CBattleScript m_commonScript;
    std::array<SAiScript, BattleSideCount> m_aiScripts;
    std::array<CBattleApPool, BattleSideCount> m_ap;
    CBattleActionTable m_actions;
    std::vector<CBattleChar*> m_frozen;  // by FreezeAll
    std::unique_ptr<CEsoOnePlay> m_sharedPlayer;
};

/// Of the running battle: it lives from its start until its task is released.
CBattleCtrl& TheBattleCtrl();
