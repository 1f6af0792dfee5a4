// What scripts of battles do to the battle as a whole, and ask of it.
#include <algorithm>

#include "BattlePartyEso.h"
#include "CharDataAccess.h"
#include "battlecommon/BattleCtrl.h"
#include "battlescripthandler/BattleCommands.h"
#include "battlescripthandler/BattleLookups.h"

namespace {

HRESULT Finish(BattleCall& call) {
    return call.End();
}

struct SField {
    std::int32_t index;
    std::u16string name, subName;
};
/// The caller may know the battlefield by its number or by its names alone. The list has both.
HRESULT ChangeField(BattleCall& call, std::int32_t selector, const std::optional<std::u16string>& /*name*/,
                    const ScriptGroups<SField, std::int32_t, std::u16string, std::u16string>& fields) {
    CBattleParam& param = *GetBattleParam();
    const std::int32_t index = selector < 0 ? param.fieldIndex : selector;
    const auto found = std::ranges::find_if(fields.entries, [&](const SField& field) {
        return index >= 0 ? field.index == index : field.name == param.fieldName && field.subName == param.fieldSubName;
    });
    if (found != fields.entries.end() && found->index >= 0) {
        TRY(LogHr(param.SetField(found->index, found->name, found->subName)));
    }
    return call.Next();
}

HRESULT GetField(BattleCall& call, std::int32_t& result) {
    result = GetBattleParam()->fieldIndex;
    return call.Next();
}

HRESULT ChangeAudience(BattleCall& call, std::int32_t total, std::int32_t share1, std::int32_t share2,
                       std::int32_t share3, std::int32_t share4) {
    AudienceShares changes{};
    std::ranges::transform(std::array{share1, share2, share3, share4}, changes.begin(),
                           [](std::int32_t share) { return static_cast<std::int16_t>(share); });
    GetBattleParam()->ChangeAudience(total, changes);
    return call.Next();
}

// One that can't be shown is left out.
HRESULT PlayCutIn(BattleCall& call, const JapaneseText& file, const JapaneseText& layer) {
    MayFail(TCtrlChild_BattleCharESO_Play(file.text, layer.text));
    return call.Next();
}
HRESULT PlayCutInWithPictures(BattleCall& call, const JapaneseText& file, const JapaneseText& layer,
                              const JapaneseText& from, const JapaneseText& to) {
    MayFail(TCtrlChild_BattleCharESO_Play(file.text, layer.text, from.text, to.text));
    return call.Next();
}

HRESULT Abort(BattleCall& call) {
    TheBattleCtrl().Set(BattleFlag::ForcedEnd);
    return call.Next();
}

HRESULT GetLargestShare(BattleCall& call, std::int32_t& result) {
    const AudienceShares& shares = GetBattleParam()->audience.shares;
    const auto largest = std::ranges::max_element(shares);
    result = static_cast<std::int32_t>(*largest > 0 ? largest - shares.begin() : std::ssize(shares) - 1);
    return call.Next();
}

HRESULT GetSharePercent(BattleCall& call, std::int32_t& result, std::int32_t share) {
    const SBattleAudience& audience = GetBattleParam()->audience;
    const auto index = static_cast<std::uint32_t>(share);
    result = index < audience.shares.size() && audience.total != 0 ? audience.shares[index] * 100 / audience.total : 0;
    return call.Next();
}

HRESULT FindCharacter(BattleCall& call, std::int32_t& result, std::int32_t sideCode, std::int32_t id) {
    constexpr std::int32_t lastId = 4;
    std::int32_t side = 0;
    TRY(BtlScriptResolveSide(call, sideCode, side));
    result = 0;
    const CBattleSides::Places& places = TheBattleCtrl().GetPlaces(side);
    const auto found = std::ranges::find_if(places, [&](const CBattleChar* character) {
        return character && !character->IsDown() && CharDataGetCharId(*character->data) == id;
    });
    if (id >= 0 && id <= lastId && found != places.end()) {
        result = static_cast<std::int32_t>(found - places.begin());
    }
    return call.Next();
}

HRESULT BringToFront(BattleCall& call, std::int32_t sideCode, std::int32_t slot) {
    std::int32_t side = 0;
    TRY(BtlScriptResolveSide(call, sideCode, side));
    const CBattleChar* const character = BtlScriptFindChar(side, slot);
    if (character && !character->IsDown()) {
        std::int32_t oldFront = 0;
        TRY(LogHr(TheBattleCtrl().MoveToFront(side, slot, oldFront)));
    }
    return call.Next();
}

HRESULT SetSong(BattleCall& call, std::int32_t song) {
    GetBattleParam()->song[TheBattleCtrl().currentSide != 0 ? 1 : 0] = song;
    return call.Next();
}

HRESULT GetCurrentSkill(BattleCall& call, std::int32_t& result) {
    result = BtlScriptGetSkillId(TheBattleCtrl().currentSkill);
    return call.Next();
}

/// Whose action runs; null between actions.
const CBattleChar* GetActor() {
    const CBattleChar* const actor = TheBattleCtrl().chain.Current();
    return actor && actor->data ? actor : nullptr;
}

HRESULT GetActorNumber(BattleCall& call, std::int32_t& result) {
    result = BtlScriptGetCharNumber(GetActor());
    return call.Next();
}
HRESULT GetTurn(BattleCall& call, std::int32_t& result) {
    result = GetActor() ? GetBattleParam()->turnCount + 1 : -1;
    return call.Next();
}
HRESULT GetPhase(BattleCall& call, std::int32_t& result) {
    result = GetActor() ? static_cast<std::int32_t>(GetBattleParam()->phaseCount) : -1;
    return call.Next();
}

HRESULT WaitForVoice(BattleCall& call, bool waits) {
    TheBattleCtrl().Set(BattleFlag::WaitsForVoice, waits);
    return call.Next();
}

constexpr BattleCommand Commands[] = {
    Command<Finish>(38, "finish"),
    Command<ChangeField>(39, "field"),
    Command<GetField>(40, "get-field"),
    Command<ChangeAudience>(41, "audience"),
    Command<PlayCutIn>(93, "cut-in"),
    Command<Abort>(105, "abort"),
    Command<GetLargestShare>(118, "get-largest-share"),
    Command<GetSharePercent>(119, "get-share"),
    Command<FindCharacter>(121, "find-character"),
    Command<BringToFront>(122, "to-front"),
    Command<SetSong>(124, "song"),
    Command<PlayCutInWithPictures>(125, "cut-in-with"),
    Command<GetCurrentSkill>(176, "get-current-skill"),
    Command<GetActorNumber>(177, "get-actor"),
    Command<GetTurn>(178, "get-turn"),
    Command<GetPhase>(179, "get-phase"),
    Command<WaitForVoice>(181, "wait-for-voice"),
};

}  // namespace

std::span<const BattleCommand> BattleCtrlCommands() {
    return Commands;
}
