#include "battlecommon/BattleCtrl.h"

#include <algorithm>
#include <numeric>

#include "DataChar.h"
#include "EsoOnePlay.h"
#include "EsoScene.h"
#include "app/Log.h"
#include "text/Format.h"

namespace {

/// What a character keeps when a turn ends.
constexpr std::uint32_t KeptFlags = 0xFE | 0x4000 | 0x8000 | BattleCharFlag::NoAction | BattleCharFlag::Frozen |
                                    BattleCharFlag::ScriptToSubLayer | BattleCharFlag::Previewed | 0x80000000;
/// What the controller forgets when an action phase ends.
constexpr std::uint32_t PhaseFlags = BattleFlag::PhaseShown | BattleFlag::EffectApplied | BattleFlag::SecondHitSeen |
                                     BattleFlag::ConclusionShown | BattleFlag::ReactionAccepted |
                                     BattleFlag::ReactionMode;

/// Of its skills and special skills, by their styles.
void CountStyles(CCharInfo& character, std::array<std::int32_t, 4>& counts) {
    const auto count = [&](const CCharSkillData& slot) {
        const auto style = static_cast<std::uint32_t>(slot.skill.data.owner);
        if (HoldsSkill(&slot) && style < counts.size()) {
            ++counts[style];
        }
    };
    for (std::size_t i = 0; i < CCharInfo::SkillCount; ++i) {
        count(*character.GetSkillSlot(i));
    }
    for (std::size_t i = 0; i < CCharInfo::SpecialSkillCount; ++i) {
        count(*character.GetSpecialSkillSlot(i));
    }
}

}  // namespace

CBattleCtrl::CBattleCtrl() = default;

CBattleCtrl::~CBattleCtrl() = default;

HRESULT CBattleCtrl::Begin(BattleScripts scripts) {
    Reset();
    m_scripts = scripts;
    m_sharedPlayer = std::make_unique<CEsoOnePlay>();
    m_sharedPlayer->Initialize();
    TheEsoScene.camera.Reset();
    return S_OK;
}

void CBattleCtrl::End() {
    Reset();
    m_sharedPlayer.reset();
    CEsoOnePlay::StaticRelease();  // pictures and sounds, unless others play
}

void CBattleCtrl::Reset() {
    m_commonScript.Release();
    for (SAiScript& ai : m_aiScripts) {
        ai.name.clear();
        ai.script.Release();
    }
    chain.Clear();
    m_actions.Clear();
    m_frozen.clear();
    ResetSides();
    ResetCharDisplay();
    for (CBattleApPool& pool : m_ap) {
        pool.Clear();
    }
    flags = 0;
    timing = BattleTiming::None;
    currentSide = aiSide = -1;
    rowChangeCost = {2, 2};
    audienceShift = {};
    currentSkill = nullptr;
    currentTarget = nullptr;
    hitLabel.clear();
    hitKindLabel.clear();
    answerLabel.clear();
    actorNumberPos = ActorNumberPos;
}

void CBattleCtrl::ClearHitState() {
    Set(BattleFlag::EffectApplied | BattleFlag::SecondHitSeen | BattleFlag::ConclusionShown, false);
    actorNumberPos = ActorNumberPos;
}

void CBattleCtrl::SetActorNumberPos(std::int32_t x, std::int32_t y) {
    if (x > 0 && y > 0) {
        actorNumberPos = {x, y};
    }
}

HRESULT CBattleCtrl::LoadCommonScript(std::u16string_view name) {
    const std::u16string_view wanted = name.empty() ? u"BtlCom" : name;
    if (const HRESULT hr = m_commonScript.Load(wanted); Failed(hr)) {
        return LogPrintHr(hr, Here(), LogType::Error, u"Failed Load Common Script. [%s]", wanted);
    }
    return S_OK;
}

HRESULT CBattleCtrl::RunCommonScriptLabel(CTaskInfo& task, CWork_Battle& work, std::u16string_view label) {
    return m_commonScript.Run(task, work, label);
}

HRESULT CBattleCtrl::LoadAiScripts(std::int32_t id0, std::int32_t id1) {
    const std::array ids{id0, id1};
    for (std::size_t side = 0; side < ids.size(); ++side) {
        SAiScript& ai = m_aiScripts[side];
        if (ids[side] == 0 || !ai.name.empty()) {
            continue;
        }
        const std::u16string name = Format(u"BtlAI_%03d", ids[side]);
        if (const HRESULT hr = ai.script.Load(name); Failed(hr)) {
            DebugErrorBox(Here(), DataFault::Error, u"battle", u"Failed Load AI Script. [%s] hr%08x", name, hr);
            continue;  // all act as they did last
        }
        ai.name = name;
    }
    return S_OK;
}

HRESULT CBattleCtrl::RunAiScriptLabel(std::int32_t side, CTaskInfo& task, CWork_Battle& work,
                                      std::u16string_view label) {
    SAiScript& ai = m_aiScripts.at(static_cast<std::size_t>(side));
    return ai.name.empty() ? S_OK : ai.script.RunToEnd(task, work, label);
}

HRESULT CBattleCtrl::ReserveApForSlot(std::int32_t side, std::int32_t amount, std::int32_t slot) {
    const CBattleChar* const character = GetChar(side, slot);
    return character ? Ap(side).Reserve(amount, character) : LogFail(E_FAIL);
}

bool CBattleCtrl::CalcAudienceShift(const AudienceShares& shares, AudienceShares& changes) const {
    std::array<std::int32_t, 4> counts{};
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        for (CBattleChar* const character : GetPlaces(side)) {
            if (character && !character->IsDown()) {
                CountStyles(*character->data, counts);
            }
        }
    }
    changes = {};
    const auto known =
        static_cast<std::int32_t>(counts.size() - static_cast<std::size_t>(std::ranges::count(counts, 0)));
    if (known == 0 || known == static_cast<std::int32_t>(counts.size())) {
        return false;
    }
    std::int32_t free = 0;
    for (std::size_t style = 0; style < counts.size(); ++style) {
        if (counts[style] == 0) {
            changes[style] = static_cast<std::int16_t>(-(shares[style] / 2));
            free += shares[style] / 2;
        }
    }
    for (std::size_t style = 0; style < counts.size(); ++style) {
        if (counts[style] > 0) {
            changes[style] = static_cast<std::int16_t>(free / known);
        }
    }
    changes[0] = static_cast<std::int16_t>(changes[0] + free % known);
    return changes != AudienceShares{};  // whom nobody could take goes back to the first style
}

void CBattleCtrl::EndMemberPhase(CBattleChar& member) {
    member.UseSelectedItem();
    member.rankCounter = 0;
    member.linked = member.reactingTo = nullptr;
    member.reactionKind = ReactionKind::None;
    member.ResetSkillRanks();
    if (!member.data) {
        return;
    }
    if (member.Has(BattleCharFlag::LosesEffects)) {
        member.data->ClearBuffs();
        member.Set(BattleCharFlag::LosesEffects, false);
    }
    if (member.IsFront() || !IsOneCharacter(member.place.side)) {
        member.data->TickBuffs();  // where all places are one character, once
    }
}

void CBattleCtrl::EndActionPhase() {
    ResetCharDisplay();
    chain.Clear();
    ForEachMember([this](CBattleChar& member) { EndMemberPhase(member); });
    RecalcAll();
    Set(PhaseFlags, false);
    currentSkill = nullptr;
    currentTarget = nullptr;
    actorNumberPos = ActorNumberPos;
}

void CBattleCtrl::EndTurn() {
    chain.Clear();
    ForEachMember([](CBattleChar& member) {
        if (member.useItem && !member.useItemSkill.HasMissingCharges()) {  // it wasn't used
            member.useItem->PutBack();
        }
        member.currentSkill = nullptr;
        member.SetActionRecord(nullptr);
        member.rankCounter = 0;
        member.linked = member.reactingTo = nullptr;
        member.reactionKind = ReactionKind::None;
        member.ResetSkillRanks();
        member.flags &= KeptFlags;
    });
    RecalcAll();
    GetItemInfoCtrl().MergeStacks(BagContainer, &GetSkillInfoCtrl());
}

void CBattleCtrl::ResetCharDisplay() {
    ForEachMember([](CBattleChar& member) {
        member.clips.ReleaseClips();
        member.clips.SetEsoPosition(0, 0, 0);
        member.clips.SetEsoAlpha(1);  // the menu can close while somebody changes places
    });
    CBattleClips::ReleasePictures();
    if (m_sharedPlayer) {
        m_sharedPlayer->Release();
        m_sharedPlayer->Initialize();
    }
}

HRESULT CBattleCtrl::FreezeChar(CBattleChar& character) {
    const BattleLayer layer = character.GetLayer();
    TRY(character.clips.SkipToStopClip(layer));
    character.Set(BattleCharFlag::Frozen);
    return LogHr(character.clips.PreloadLayer(layer));
}

HRESULT CBattleCtrl::FreezeChain() {
    HRESULT first = S_OK;
    chain.ForEach([&](CBattleChar& character) {
        const HRESULT hr = FreezeChar(character);
        first = Failed(first) ? first : hr;
    });
    return Failed(first) ? first : S_OK;
}

HRESULT CBattleCtrl::FreezeAll(bool on) {
    if (!on) {
        for (CBattleChar* const character : m_frozen) {
            character->Set(BattleCharFlag::Frozen, false);
        }
        m_frozen.clear();
        return S_OK;
    }
    HRESULT first = S_OK;
    ForEachMember([&](CBattleChar& member) {
        if (member.data && !member.Has(BattleCharFlag::Frozen)) {
            const HRESULT hr = FreezeChar(member);
            first = Failed(first) ? first : hr;
            m_frozen.push_back(&member);
        }
    });
    return Failed(first) ? first : S_OK;
}

void CBattleCtrl::ResetExtraWindows() {
    ForEachMember([](CBattleChar& member) { member.clips.SetExtraWindow(0); });
}
