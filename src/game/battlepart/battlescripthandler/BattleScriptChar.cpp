// Commands of a character's script for the character itself. In scripts of a battle or a side there is none, unless the
// computer chooses for one: they then do nothing, and answers are 0 or stay what they were.
//
//     clip "alicia.eso", "wait", 1, 0, 0        # file, layer; loops, stops the queue behind it, is mirrored
#include <algorithm>

#include "app/Log.h"
#include "app/ThreadWorker.h"
#include "battlescript/BattleSkillChoice.h"
#include "battlescripthandler/BattleCommands.h"
#include "battlescripthandler/BattleLookups.h"
#include "threads/Clock.h"

namespace {

/// For handlers that need the character.
template <auto Function>
struct OnSelf;
template <typename... Arguments, HRESULT (*Function)(BattleCall&, CBattleChar&, Arguments...)>
struct OnSelf<Function> {
    static HRESULT Run(BattleCall& call, Arguments... arguments) {
        CBattleChar* const self = call.work.labelChar;
        return self ? Function(call, *self, arguments...) : call.Next();
    }
};
template <auto Function>
constexpr BattleCommand SelfCommand(std::uint16_t id, std::string_view name = {}) {
    return Command<OnSelf<Function>::Run>(id, name);
}

// What others see of it.

struct SClip {
    JapaneseText file, layer;
    std::int32_t loops, stops, reverse;

    SBattleClip Get() const { return {file.text, layer.text, loops > 0, stops > 0, reverse > 0}; }
};
void QueueClip(CBattleChar& self, const SClip& clip, const SBattleClip* attached) {
    const BattleLayer layer = self.Has(BattleCharFlag::ScriptToSubLayer) ? BattleLayer::Sub : BattleLayer::Main;
    MayFail(self.clips.QueueClip(layer, clip.Get(), attached));
}

HRESULT QueueClips(
    BattleCall& call, CBattleChar& self,
    const ScriptGroups<SClip, JapaneseText, JapaneseText, std::int32_t, std::int32_t, std::int32_t>& clips) {
    for (const SClip& clip : clips.entries) {
        QueueClip(self, clip, nullptr);
    }
    return call.Next();
}

struct SClipPair {
    SClip clip, attached;

    SClipPair(JapaneseText file, JapaneseText layer, std::int32_t loops, std::int32_t stops, std::int32_t reverse,
              JapaneseText file2, JapaneseText layer2, std::int32_t loops2, std::int32_t stops2, std::int32_t reverse2)
        : clip{std::move(file), std::move(layer), loops, stops, reverse},
          attached{std::move(file2), std::move(layer2), loops2, stops2, reverse2} {}
};
HRESULT QueueClipPairs(
    BattleCall& call, CBattleChar& self,
    const ScriptGroups<SClipPair, JapaneseText, JapaneseText, std::int32_t, std::int32_t, std::int32_t, JapaneseText,
                       JapaneseText, std::int32_t, std::int32_t, std::int32_t>& pairs) {
    for (const SClipPair& pair : pairs.entries) {
        const SBattleClip attached = pair.attached.Get();
        const bool isThere = !attached.file.empty() && !attached.layer.empty();
        QueueClip(self, pair.clip, isThere ? &attached : nullptr);
    }
    return call.Next();
}

HRESULT SetQueueWindow(BattleCall& call, CBattleChar& self, std::int32_t count) {
    self.clips.SetQueueWindow(count);
    return call.Next();
}

HRESULT SetReactionVoice(BattleCall& call, CBattleChar& self, std::int32_t voice) {
    self.reactionVoice = static_cast<std::uint32_t>(voice);
    return call.Next();
}
HRESULT SetReactionText(BattleCall& call, CBattleChar& self, const std::u16string& text) {
    self.SetReactionText(text);
    return call.Next();
}
HRESULT LoadImage(BattleCall& call, CBattleChar& self, const JapaneseText& name) {
    TRY(LogHr(self.pictures.LoadExtraImage(name.text)));
    return call.Next();
}

/// The battle stands still meanwhile: what follows counts on the clips.
HRESULT LoadClips(CBattleChar& character) {
    for (const BattleLayer layer : {BattleLayer::Main, BattleLayer::Sub}) {
        TRY(LogHr(character.clips.PreloadLayer(layer)));
    }
    HRESULT failure = S_OK;
    while (!character.clips.AreClipsLoaded(failure)) {
        TRY(LogHr(failure));
        Clock::Sleep(1);
        TheThreadWorker.AccountFrameTime(1);  // in a run that plays itself jobs move only with it
    }
    return LogHr(failure);
}

HRESULT RunLabelOfOther(BattleCall& call, CBattleChar& self, const std::u16string& label) {
    if (self.linked) {
        self.linked->RunLabelToEnd(call.task, call.work, label);
        TRY(LoadClips(*self.linked));
    }
    return call.Next();
}
HRESULT GoToStopOfOther(BattleCall& call, CBattleChar& self) {
    if (self.linked) {
        MayFail(self.linked->clips.RestartNextClip(true, BattleLayer::Main));
        MayFail(self.linked->clips.SkipToStopClip(BattleLayer::Main));
    }
    return call.Next();
}

// What it is going to do.

HRESULT ChooseActions(BattleCall& call, CBattleChar& self, std::int32_t skill, std::int32_t item,
                      std::int32_t specialSkill) {
    BtlScriptSelectActionByIndex(self, {skill, item, specialSkill});
    return call.Next();
}
HRESULT ChooseSkill(BattleCall& call, CBattleChar& self, std::int32_t skill) {
    return ChooseActions(call, self, skill, 0, 0);
}
HRESULT ChooseItem(BattleCall& call, CBattleChar& self, std::int32_t item) {
    return ChooseActions(call, self, 0, item, 0);
}
HRESULT ChooseSpecialSkill(BattleCall& call, CBattleChar& self, std::int32_t specialSkill) {
    return ChooseActions(call, self, 0, 0, specialSkill);
}
HRESULT SetIdle(BattleCall& call, CBattleChar& self, bool idle) {
    self.Set(BattleCharFlag::NoAction, idle);
    return call.Next();
}

/// `Choice` gets the character's places, with null for those that can't be used now.
template <std::int32_t (*Choice)(SkillCandidates candidates)>
HRESULT SuggestSkill(BattleCall& call, std::int32_t& result) {
    const CBattleChar* const self = call.work.labelChar;
    result = 0;
    if (self && self->data) {
        const CBattleParam& param = *GetBattleParam();
        std::vector<const CCharSkillData*> candidates = BtlScriptGetPlaces(*self, BattleAction::ByPlace);
        for (const CCharSkillData*& slot : candidates) {
            const bool isUsable = slot->charges > 0 && slot->IsUsableAt(param.GetAudienceShare(self->place.side)) &&
                                  !slot->HasUnmetNegativeRequirement(param.audience.shares);
            slot = isUsable ? slot : nullptr;
        }
        result = Choice(candidates);
    }
    return call.Next();
}
std::int32_t ChooseLikeComputer(SkillCandidates candidates) {
    return BtlScriptAiChooseSkill(GetBattleParam()->audience.shares, candidates);
}

// What it has chosen, and what it could choose.

template <auto Question, BattleAction Action>
HRESULT AskChosen(BattleCall& call, std::int32_t& result) {
    result = Question(BtlScriptGetChosen(call.work.labelChar, Action));
    return call.Next();
}
template <auto Search, BattleAction Action>
HRESULT Find(BattleCall& call, std::int32_t& result, std::int32_t wanted) {
    result = Search(call.work.labelChar, Action, wanted);
    return call.Next();
}
template <BattleAction Action>
HRESULT FindByPowers(BattleCall& call, std::int32_t& result, std::int32_t power1, std::int32_t power2) {
    result = BtlScriptFindByValues(call.work.labelChar, Action, power1, power2);
    return call.Next();
}
/// Some questions have no answer for BattleAction::ByPlace.
HRESULT GiveNothing(BattleCall& call, std::int32_t& result) {
    result = 0;
    return call.Next();
}

// What it is, and what happens to it.

template <std::int32_t (*Question)(CBattleChar& self)>
HRESULT Ask(BattleCall& call, CBattleChar& self, std::int32_t& result) {
    result = Question(self);
    return call.Next();
}

template <std::int32_t Parameter>
std::int32_t GetParameter(CBattleChar& self) {
    return self.GetParam(Parameter);
}
std::int32_t GetChosenSkill(CBattleChar& self) {
    return BtlScriptGetSkillId(self.GetSelectedSkill());
}
std::int32_t GetChosenSpecialSkill(CBattleChar& self) {
    return BtlScriptGetSkillId(self.GetSelectedSpecialSkill());
}
std::int32_t GetCurrentSkill(CBattleChar& self) {
    return BtlScriptGetSkillId(self.currentSkill);
}
/// Below, within or above the rank that its skill asks for.
std::int32_t GetRankPosition(CBattleChar& self) {
    if (!HoldsSkill(self.currentSkill)) {
        return 0;
    }
    const SSkillData& skill = self.currentSkill->skill.data;
    return (self.rankCounter > skill.rankTop) - (self.rankCounter < skill.rankBase);
}
std::int32_t GetHitCount(CBattleChar& self) {
    return self.clips.GetHitEventCount();
}
std::int32_t IsUndone(CBattleChar& self) {
    return self.Has(BattleCharFlag::Cancelled | BattleCharFlag::GuardBroken);
}
std::int32_t IsSideOneCharacter(CBattleChar& self) {
    return TheBattleCtrl().IsOneCharacter(self.place.side);
}
std::int32_t DoesOwnSkill(CBattleChar& self) {
    const CCharSkillData* const running = TheBattleCtrl().currentSkill;
    return running && self.currentSkill && (IsSideOneCharacter(self) != 0 || running == self.currentSkill);
}
std::int32_t IsInFront(CBattleChar& self) {
    return self.IsFront();
}
std::int32_t GetNumber(CBattleChar& self) {
    return BtlScriptGetCharNumber(&self);
}
/// Of the target of its reaction, or else of its action.
std::int32_t GetNumberOfOther(CBattleChar& self) {
    return BtlScriptGetCharNumber(self.linked ? self.linked : BtlScriptFindChar(self.target.side, self.target.slot));
}
std::int32_t IsHitWeakly(CBattleChar& self) {
    return self.Has(BattleCharFlag::WeaknessHit);
}

HRESULT GetHpAfterDamage(BattleCall& call, CBattleChar& self, std::int32_t& result) {
    if (self.data) {
        const std::int64_t maxHp = self.data->GetMaxHp();
        const std::int64_t left = std::max<std::int64_t>(std::int64_t{self.data->GetHp()} - self.predictedDamage, 0);
        result = maxHp < 1 ? 0 : static_cast<std::int32_t>(left * 100 / maxHp);
    }
    return call.Next();
}

/// Where there is a character, the answer stays what it was.
HRESULT IsNobody(BattleCall& call, std::int32_t& result, std::int32_t /*action*/, std::int32_t sideCode,
                 std::int32_t /*slot*/, std::int32_t /*action2*/) {
    const CBattleChar* const self = call.work.labelChar;
    if (!self || !self->data) {
        std::int32_t side = 0;
        result = 1;
        TRY(BtlScriptResolveSide(call, sideCode, side));
    }
    return call.Next();
}

using enum BattleAction;

constexpr BattleCommand Commands[] = {
    SelfCommand<QueueClips>(48, "clip"),
    SelfCommand<Ask<GetChosenSkill>>(49, "get-skill"),
    SelfCommand<Ask<GetChosenSpecialSkill>>(50, "get-special"),
    SelfCommand<SetQueueWindow>(52, "clips-ahead"),
    SelfCommand<SetReactionVoice>(89, "reaction-voice"),
    SelfCommand<SetReactionText>(90, "reaction-text"),
    SelfCommand<Ask<GetCurrentSkill>>(91, "get-prepared-skill"),
    SelfCommand<Ask<GetRankPosition>>(92, "get-rank-position"),
    SelfCommand<Ask<GetHitCount>>(94, "get-hits"),
    SelfCommand<LoadImage>(95, "reaction-image"),
    SelfCommand<RunLabelOfOther>(96, "run-for-other"),
    SelfCommand<GoToStopOfOther>(97, "go-on-for-other"),
    SelfCommand<QueueClipPairs>(98, "clip-with"),
    SelfCommand<GetHpAfterDamage>(100, "get-hp-percent-left"),
    SelfCommand<Ask<IsUndone>>(101, "is-undone"),
    SelfCommand<Ask<DoesOwnSkill>>(102, "does-own-skill"),
    Command<IsNobody>(104, "is-nobody"),
    SelfCommand<Ask<GetParameter<0>>>(106, "get-level"),
    SelfCommand<Ask<GetParameter<3>>>(107, "get-hp"),
    SelfCommand<Ask<GetParameter<4>>>(108, "get-max-hp"),
    SelfCommand<Ask<GetParameter<5>>>(109, "get-hp-percent"),
    SelfCommand<Ask<GetParameter<2>>>(110, "get-exp"),
    SelfCommand<Ask<GetParameter<6>>>(111, "get-attack1"),
    SelfCommand<Ask<GetParameter<7>>>(112, "get-attack2"),
    SelfCommand<Ask<GetParameter<8>>>(113, "get-defence1"),
    SelfCommand<Ask<GetParameter<9>>>(114, "get-defence2"),
    SelfCommand<Ask<GetParameter<10>>>(115, "get-amplifier"),
    SelfCommand<Ask<GetParameter<1>>>(117, "get-character"),
    SelfCommand<Ask<IsSideOneCharacter>>(120, "is-alone"),
    SelfCommand<Ask<IsInFront>>(123, "is-front"),
    SelfCommand<ChooseActions>(126, "choose"),
    SelfCommand<ChooseSkill>(127, "choose-skill"),
    SelfCommand<ChooseItem>(128, "choose-item"),
    SelfCommand<ChooseSpecialSkill>(129, "choose-special"),
    Command<SuggestSkill<BtlScriptChooseStrongest>>(130, "find-strongest"),
    SelfCommand<SetIdle>(131, "idle"),
    Command<AskChosen<BtlScriptGetActionKindMask, Skill>>(142, "get-skill-kinds"),
    Command<AskChosen<BtlScriptGetActionKindMask, Item>>(143, "get-item-kinds"),
    Command<AskChosen<BtlScriptGetActionKindMask, SpecialSkill>>(144, "get-special-kinds"),
    Command<AskChosen<BtlScriptGetActionKindMask, ByPlace>>(145, "get-kinds"),
    Command<FindByPowers<Skill>>(146, "find-skill-by-powers"),
    Command<FindByPowers<Item>>(147, "find-item-by-powers"),
    Command<FindByPowers<SpecialSkill>>(148, "find-special-by-powers"),
    Command<GiveNothing>(149),
    Command<AskChosen<BtlScriptGetActionElement, Skill>>(150, "get-skill-flag"),
    Command<AskChosen<BtlScriptGetActionElement, Item>>(151, "get-item-flag"),
    Command<AskChosen<BtlScriptGetActionElement, SpecialSkill>>(152, "get-special-flag"),
    Command<AskChosen<BtlScriptGetActionElement, ByPlace>>(153, "get-flag"),
    Command<Find<BtlScriptFindUsableByElement, Skill>>(154, "find-skill-by-flag"),
    Command<Find<BtlScriptFindUsableByElement, Item>>(155, "find-item-by-flag"),
    Command<Find<BtlScriptFindUsableByElement, SpecialSkill>>(156, "find-special-by-flag"),
    Command<Find<BtlScriptFindUsableByElement, ByPlace>>(157, "find-by-flag"),
    Command<AskChosen<BtlScriptGetActionAttackKind, Skill>>(158, "get-skill-style"),
    Command<AskChosen<BtlScriptGetActionAttackKind, Item>>(159, "get-item-style"),
    Command<AskChosen<BtlScriptGetActionAttackKind, SpecialSkill>>(160, "get-special-style"),
    Command<GiveNothing>(161),
    Command<AskChosen<BtlScriptComparePowers, Skill>>(162, "compare-skill-powers"),
    Command<AskChosen<BtlScriptComparePowers, Item>>(163, "compare-item-powers"),
    Command<AskChosen<BtlScriptComparePowers, SpecialSkill>>(164, "compare-special-powers"),
    Command<GiveNothing>(165),
    Command<Find<BtlScriptFindUsableByMask, Skill>>(169, "find-skill-by-kinds"),
    Command<Find<BtlScriptFindUsableByMask, Item>>(170, "find-item-by-kinds"),
    Command<Find<BtlScriptFindUsableByMask, SpecialSkill>>(171, "find-special-by-kinds"),
    Command<GiveNothing>(172),
    SelfCommand<Ask<GetNumber>>(173, "get-number"),
    SelfCommand<Ask<GetNumberOfOther>>(174, "get-number-of-other"),
    SelfCommand<Ask<IsHitWeakly>>(175, "is-hit-weakly"),
    Command<SuggestSkill<ChooseLikeComputer>>(180, "find-any"),
};

}  // namespace

std::span<const BattleCommand> BattleCharCommands() {
    return Commands;
}
