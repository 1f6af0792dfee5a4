// A battle of the rules alone: both sides are the computer's, and nothing is shown. Characters, skills and choices come
// from a seed.
#pragma once

#include <array>
#include <cmath>
#include <deque>
#include <memory>

#include "DataChar.h"
#include "app/CrtRand.h"
#include "battlecommon/BattleCtrl.h"
#include "battlescript/BattleSkillChoice.h"

class CRulesBattle {
public:
    struct SOutcome {
        BattleResult result = BattleResult::Draw;
        std::int32_t turns = 0;
        std::array<std::uint32_t, 8> hp{};
        bool isValid = true;  ///< No value left its range, and nobody acted without end.

        bool operator==(const SOutcome&) const = default;
    };

    explicit CRulesBattle(std::uint32_t seed) : m_random(seed) {
        CrtSrand(seed);
        constexpr AudienceShares listeners{90, 80, 70, 60, 0};
        m_param.SetPhaseLimit(-1);
        m_param.SetupAudience(40, 9999, 400, &listeners);
        m_param.SetAudience(50);
        for (std::int32_t side = 0; side < BattleSideCount; ++side) {
            const int count = 1 + Draw(4);
            for (std::int32_t slot = 0; slot < count; ++slot) {
                MayFail(m_param.SetMember(side, slot, MakeCharacter(slot)));
            }
            if (Draw(8) == 0) {
                MayFail(m_param.SetSidePartner(side, Draw(2) == 0, true, MakeCharacter(0)));
            }
        }
    }

    SOutcome Play(CBattleCtrl& ctrl) {
        m_ctrl = &ctrl;
        Check(ctrl.Begin(BattleScripts::Leave) == S_OK);
        for (std::int32_t side = 0; side < BattleSideCount; ++side) {
            SetupSide(side);
        }
        while (!IsOver()) {
            PlayTurn();
        }
        for (std::size_t i = 0; i < m_outcome.hp.size(); ++i) {
            const CCharInfo* const member = m_param.sides[i / 4].members[i % 4];
            m_outcome.hp[i] = member ? member->GetHp() : 0;
        }
        m_outcome.turns = m_param.turnCount;
        ctrl.End();
        Check(std::ranges::all_of(m_characters, [](const CCharInfo& each) { return !each.GetBaseChar(); }));
        m_param.ReleaseMembers();
        return m_outcome;
    }

private:
    static constexpr int MostActions = 100;  // of one phase

    int Draw(int limit) { return m_random.Next() % limit; }
    void Check(bool isTrue) { m_outcome.isValid = m_outcome.isValid && isTrue; }

    CSkillInfo* MakeSkill(int style, bool isReaction, bool isGuard) {
        constexpr std::int32_t targets[] = {0, 1, 3, 4, 5, 7, 8, 9, 11};
        CSkillInfo& skill = m_skills.emplace_back();
        SSkillData& data = skill.data;
        data.id = static_cast<std::int32_t>(m_skills.size());
        data.owner = style;
        data.level = static_cast<std::int16_t>(1 + Draw(9));
        data.charges = static_cast<std::int16_t>(1 + Draw(20));
        data.flags = Draw(4) == 0 ? SkillFlag::Recovery : SkillFlag::Active | SkillFlag::Attack;
        data.usage = SkillUsage::Action | (isReaction ? SkillUsage::Reaction : SkillUsage::PhaseEnd);
        data.targetType = isGuard ? 0 : targets[Draw(std::size(targets))];
        data.hpThreshold = -1;
        data.activePoints = static_cast<std::int16_t>(Draw(4));
        data.approvalChange = static_cast<std::int16_t>(Draw(21) - 10);
        data.shareChanges[0] = static_cast<std::int16_t>(Draw(21) - 10);
        data.headCountChange = static_cast<std::int16_t>(Draw(101) - 50);
        data.own.duration = static_cast<std::int16_t>(Draw(5));
        data.own.attack1 = data.opponent.defence1 = Draw(50);
        if ((data.flags & SkillFlag::Recovery) != 0) {
            data.atOnce.heal = Draw(1000);
            data.effects = Draw(2) * SkillEffect::Revives;
        } else {
            data.atOnce.power1 = Draw(Draw(10) == 0 ? 30'000 : 500);
            data.atOnce.power2 = Draw(500);
            data.effects = Draw(2) * SkillEffect::Breaks;
            data.guardRates = {10, 20, 20, 20, 20, 20, static_cast<std::int16_t>(Draw(50)), 5, 10};
        }
        return &skill;
    }

    CCharInfo* MakeCharacter(int style) {
        SCharGrowth row;
        row.level = 1;
        row.maxHp = 100 + Draw(2000);
        row.attack1 = Draw(300);
        row.attack2 = Draw(300);
        row.defence1 = Draw(300), row.defence2 = Draw(300), row.amplifier = Draw(100);
        row.attributeRate.fill(100);
        m_growths.push_back({row});
        CCharInfo& character = m_characters.emplace_back();
        Check(character.Init(m_define, m_growths.back(), 1) == S_OK);
        for (std::size_t i = 0; i < 4; ++i) {
            Check(character.SetSkill(i, MakeSkill(style, i == 3, false), true) == S_OK);
        }
        for (std::size_t i = 0; i < CCharInfo::SpecialSkillCount; ++i) {
            Check(character.SetSpecialSkill(i, MakeSkill(style, i != 0, false), true) == S_OK);
        }
        Check(character.SetBattleItem(0, MakeSkill(-1, false, true), true) == S_OK);
        character.HealByPercent(100);
        return &character;
    }

    void SetupSide(std::int32_t side) {
        const SBattleSide& own = m_param.sides[static_cast<std::size_t>(side)];
        Check(Succeeded(m_ctrl->SetupFramePartner(side, own.rframeMode, own.partner)));
        if (!own.rframeMode) {
            Check(Succeeded(m_ctrl->SetupSharedPartner(side, own.evantineMode, own.partner)));
        }
        for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
            Check(Succeeded(m_ctrl->SetupMembers(side, slot, own.members[static_cast<std::size_t>(slot)], false)));
            m_ctrl->ResetSelections(side, slot);
        }
        Check(Succeeded(m_ctrl->LinkPartner(side, true)) && Succeeded(m_ctrl->CompactSide(side)));
        if (m_ctrl->CountMembers(side) == 1) {
            Check(Succeeded(m_ctrl->RebuildSide(side)));
        }
    }

    bool HasFighter(std::int32_t side) const {
        return std::ranges::any_of(m_ctrl->GetPlaces(side),
                                   [](const CBattleChar* each) { return each && !each->IsDown(); });
    }
    bool IsOver() {
        const bool own = HasFighter(0), other = HasFighter(1);
        m_outcome.result = own && !other   ? BattleResult::Victory
                           : !own && other ? BattleResult::Defeat
                                           : BattleResult::Draw;
        return !own || !other || m_param.phaseCount > m_param.phaseLimit;
    }

    void Choose(CBattleChar& character) {
        std::vector<const CCharSkillData*> candidates;
        const bool isFront = character.IsFront();
        const std::size_t count = isFront ? CCharInfo::SkillCount : CCharInfo::SpecialSkillCount;
        for (std::size_t i = 0; i < count; ++i) {
            candidates.push_back(isFront ? character.data->GetSkillSlot(i) : character.data->GetSpecialSkillSlot(i));
        }
        const std::int32_t choice = BtlScriptAiChooseSkill(m_param.audience.shares, candidates) - 1;
        isFront ? character.SelectSkill(choice) : character.SelectSpecialSkill(choice);
        character.target = {OtherSide(character.place.side), Draw(BattleSlotCount)};
        character.currentSkill = isFront ? character.GetSelectedSkill() : character.GetSelectedSpecialSkill();
        character.UpdateTarget();
        if (HoldsSkill(character.currentSkill) &&
            m_ctrl->ReserveApForSlot(character.place.side, character.currentSkill->skill.data.activePoints,
                                     character.place.slot) == S_OK) {
            m_ctrl->Ap(character.place.side).Confirm(&character);
        } else {
            character.currentSkill = nullptr;
        }
    }

    void PlayTurn() {
        AudienceShares changes;
        if (m_ctrl->CalcAudienceShift(m_param.audience.shares, changes)) {
            m_param.ChangeAudience(0, changes);
        }
        for (std::int32_t side = 0; side < BattleSideCount; ++side) {
            m_ctrl->StartTurnAp(side);
            Check(m_ctrl->Ap(side).GetTotal() >= 0 && m_ctrl->Ap(side).GetTotal() <= CBattleApPool::MaxPoints);
            for (CBattleChar* const character : m_ctrl->GetPlaces(side)) {
                if (character && !character->IsDown()) {
                    Choose(*character);
                }
            }
        }
        for (std::int32_t side = 0; side < BattleSideCount && !IsOver(); ++side) {
            ++m_param.phaseCount;
            m_ctrl->currentSide = side;
            PlayPhase();
        }
        m_ctrl->EndTurn();
        ++m_param.turnCount;
    }

    void PlayPhase() {
        for (const BattleTiming timing : {BattleTiming::PhaseStart, BattleTiming::Attack, BattleTiming::PhaseEnd}) {
            m_ctrl->timing = timing;
            int actions = 0;
            for (CBattleChar* actor = m_ctrl->FindNextActor(); actor; actor = m_ctrl->FindNextActor()) {
                m_ctrl->chain.Add(*actor);
                PlayChain();
                Check(++actions < MostActions);
                if (timing == BattleTiming::Attack || !m_outcome.isValid) {
                    break;
                }
            }
            if (timing == BattleTiming::Attack) {
                m_ctrl->CommitAllActions();
            }
        }
        m_ctrl->EndActionPhase();
        m_param.audience.CountDownEffects();
    }

    /// Others may react to each action; their reactions come first.
    void PlayChain() {
        for (int actions = 0; m_ctrl->chain.Current() && actions < MostActions; ++actions) {
            CBattleChar& actor = *m_ctrl->chain.Current();
            const bool isNew = !actor.Has(BattleCharFlag::Started);
            const bool acts = !actor.IsDown() && !actor.Has(BattleCharFlag::ActionClosed);
            actor.Set(BattleCharFlag::Started);
            if (isNew && acts && AddReactions(actor)) {
                continue;
            }
            if (acts && HoldsSkill(actor.currentSkill)) {
                Act(actor, *actor.currentSkill);
            }
            m_ctrl->EndCurrentAction();
            for (std::int32_t side = 0; side < BattleSideCount; ++side) {
                Check(Succeeded(m_ctrl->ReplaceDownedFront(side)));
            }
        }
        Check(m_ctrl->chain.Count() == 0);
    }

    bool AddReactions(CBattleChar& actor) {
        bool reacts = false;
        m_ctrl->ForEachMember([&](CBattleChar& other) {
            if (!other.Has(BattleCharFlag::Acted | BattleCharFlag::Started) && !other.IsDown() &&
                HoldsSkill(other.currentSkill) && other.currentSkill->charges > 0 &&
                m_ctrl->CanReactWith(actor.currentSkill, &actor, actor.place.side, other.currentSkill, other)) {
                other.linked = other.reactingTo = &actor;
                m_ctrl->chain.Add(other);
                m_ctrl->Set(BattleFlag::ReactionMode);
                reacts = true;
            }
        });
        return reacts;
    }

    void Act(CBattleChar& actor, CCharSkillData& skill) {
        if (!m_ctrl->HasValidTarget(actor, &skill) || skill.charges < 1) {
            return;
        }
        Check(Succeeded(m_ctrl->BuildActionRecords(actor, skill, m_param.audience)));
        m_ctrl->ApplyEffects(true, actor, skill, m_param.audience);
        Check(Succeeded(m_ctrl->SimulateAll(skill, actor, m_param.audience)));
        m_ctrl->ApplyPreviews(skill);
        CheckRecords();

        CBattleCtrl::SAudienceSums sums{skill.skill.data.approvalChange, skill.skill.data.headCountChange,
                                        skill.skill.data.shareChanges};
        m_ctrl->ConsumeCharges(actor, skill, sums);
        m_param.ApplyAudienceModifiers(sums.approval, sums.shares, sums.total);
        m_ctrl->ApplyHits(actor, skill);
        m_ctrl->ApplyEffects(false, actor, skill, m_param.audience);
        m_param.AddAudience(sums.approval);
        m_param.ChangeAudience(sums.total, sums.shares);
        CheckAudience();
    }

    void CheckRecords() {
        for (std::int32_t place = 0; place < 8; ++place) {
            const SBattleActionResult* const record = m_ctrl->GetActionRecord(place / 4, place % 4);
            Check(!record || std::abs(record->net) <= MaxBattleAmount);
        }
    }
    void CheckAudience() {
        const SBattleAudience& audience = m_param.audience;
        Check(m_param.approval >= 0 && m_param.approval <= 100);
        Check(audience.total >= audience.minimum && audience.total <= audience.maximum);
        Check(std::ranges::all_of(audience.shares, [](auto share) { return share >= 0; }));
        for (const CCharInfo& character : m_characters) {
            Check(character.GetHp() <= static_cast<std::uint32_t>(character.GetMaxHp()));
        }
    }

    CrtRandom m_random;
    const SCharDefineData m_define{.name = u"Anybody", .defineFlags = 8};
    std::deque<CSkillInfo> m_skills;
    std::deque<CCharGrowthTable> m_growths;
    std::deque<CCharInfo> m_characters;
    CBattleParam m_param;
    CBattleCtrl* m_ctrl = nullptr;
    SOutcome m_outcome;
};
