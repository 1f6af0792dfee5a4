#include "battlecommon/BattleSides.h"

#include <algorithm>

#include "CharDataAccess.h"
#include "app/Log.h"
#include "battlecommon/BattleSkill.h"

namespace {

constexpr std::int32_t NoSide = -1;

CBattleChar* FirstOf(const CBattleSides::Places& places) {
    const auto first = std::ranges::find_if(places, [](const CBattleChar* each) { return each && each->data; });
    return first == places.end() ? nullptr : *first;
}

/// Whether its target is a companion that was chosen, and not just whoever stands in front. Without a skill it is the
/// target of an earlier order, which the player may still repeat.
bool HelpsCompanion(const CBattleChar& member) {
    const CCharSkillData* const skill = member.currentSkill;
    return member.target.side == member.place.side && member.target.IsSingle() &&
           (!HoldsSkill(skill) || GetTargetType(skill->skill.data) != SkillTarget::OwnFront);
}

/// Those who stand come first, then those who are down.
int GetRank(const CBattleChar* character) {
    return !character ? 2 : character->IsDown() ? 1 : 0;
}

}  // namespace

HRESULT CBattleSides::SetupMember(std::int32_t side, std::int32_t slot, CCharInfo& character, bool group) {
    CBattleChar& member = Get(side).members.at(static_cast<std::size_t>(slot));
    if (const HRESULT hr = member.Setup({side, slot}, character, group, m_scripts); Failed(hr)) {
        return LogPrintHr(hr, Here(), LogType::Error, u"Battle Char Setup Error. [%d][%d]", side, slot);
    }
    return SetChar(side, slot, &member);
}

HRESULT CBattleSides::SetupMembers(std::int32_t side, std::int32_t slot, CCharInfo* character, bool oneCharacter) {
    if (!Exists(side, slot)) {
        return LogFail(E_INVALIDARG);
    }
    Get(side).oneCharacter = oneCharacter;
    const std::int32_t first = oneCharacter ? 0 : slot;
    const std::int32_t last = oneCharacter ? BattleSlotCount - 1 : slot;
    for (std::int32_t i = first; i <= last; ++i) {
        CBattleChar& member = Get(side).members[static_cast<std::size_t>(i)];
        MayFail(member.SetPartner(nullptr));
        member.Release();
        TRY(SetChar(side, i, nullptr));
        if (character) {
            TRY(SetupMember(side, i, *character, oneCharacter));
        }
    }
    return S_OK;
}

HRESULT CBattleSides::SetChar(std::int32_t side, std::int32_t slot, CBattleChar* character) {
    if (!Exists(side, slot)) {
        return LogFail(E_INVALIDARG);
    }
    Get(side).places[static_cast<std::size_t>(slot)] = character;
    if (character) {
        character->place = {side, slot};
    }
    return S_OK;
}

CBattleChar* CBattleSides::GetChar(std::int32_t side, std::int32_t slot) const {
    if (!Exists(side, slot)) {
        LogFail(E_INVALIDARG);
        return nullptr;
    }
    return Get(side).places[static_cast<std::size_t>(slot)];
}

HRESULT CBattleSides::SwapSlots(std::int32_t side, std::int32_t a, std::int32_t b) {
    if (!Exists(side, a) || !Exists(side, b)) {
        return LogFail(E_INVALIDARG);
    }
    Places places = GetPlaces(side);
    std::swap(places[static_cast<std::size_t>(a)], places[static_cast<std::size_t>(b)]);
    SetPlaces(side, places);
    return S_OK;
}

std::int32_t CBattleSides::CountMembers(std::int32_t side) const {
    if (!Exists(side, 0)) {
        LogPrint(Here(), LogType::Warning, u"Invalid Argument.");
        return 0;
    }
    return static_cast<std::int32_t>(
        std::ranges::count_if(Get(side).members, [](const CBattleChar& member) { return member.data != nullptr; }));
}

void CBattleSides::SaveFormation(std::int32_t side) {
    m_savedSide = side;
    m_savedPlaces = Get(side).places;
}

bool CBattleSides::IsFormationChanged() const {
    return m_savedSide != NoSide && Get(m_savedSide).places != m_savedPlaces;
}

void CBattleSides::SetPlaces(std::int32_t side, const Places& places) {
    const Places before = GetPlaces(side);
    for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
        MayFail(SetChar(side, slot, places[static_cast<std::size_t>(slot)]));
    }
    // Blows hit whoever stands there now. Help is for the companion that was chosen, while it can reach her.
    ForEachMember([&](CBattleChar& member) {
        if (member.place.side == side && HelpsCompanion(member)) {
            const CBattleChar* const chosen = before[static_cast<std::size_t>(member.target.slot)];
            const bool isReached = chosen && chosen->IsDown() == Revives(member.currentSkill);
            member.target = isReached ? chosen->place : member.target;
        }
    });
}

HRESULT CBattleSides::CompactSide(std::int32_t side) {
    if (!Exists(side, 0)) {
        return LogFail(E_INVALIDARG);
    }
    Places places;
    auto next = places.begin();
    for (const int rank : {0, 1, 2}) {
        next = std::ranges::copy_if(GetPlaces(side), next, [rank](auto* each) { return GetRank(each) == rank; }).out;
    }
    SetPlaces(side, places);
    return HasSharedPartner(side) ? LogHr(LinkPartner(side, false)) : S_OK;
}

HRESULT CBattleSides::BringForward(std::int32_t side, std::int32_t slot, std::int32_t& oldFront) {
    Places places = Get(side).places;
    CBattleChar* const front = places[0];
    places[0] = places[static_cast<std::size_t>(slot)];
    std::copy(places.begin() + slot + 1, places.end(), places.begin() + slot);
    places.back() = front;
    SetPlaces(side, places);
    TRY(CompactSide(side));
    oldFront = front ? front->place.slot : 0;
    return S_OK;
}

HRESULT CBattleSides::MoveToFront(std::int32_t side, std::int32_t slot, std::int32_t& oldFront) {
    const CBattleChar* const character = GetChar(side, slot);
    if (slot == 0 || !character || character->IsDown()) {
        return S_FALSE;
    }
    return BringForward(side, slot, oldFront);
}

HRESULT CBattleSides::RotateFront(std::int32_t side, std::int32_t& oldFront) {
    const Places& places = GetPlaces(side);
    const auto next =
        std::find_if(places.begin() + 1, places.end(), [](const CBattleChar* each) { return each && !each->IsDown(); });
    return next == places.end() ? S_FALSE
                                : BringForward(side, static_cast<std::int32_t>(next - places.begin()), oldFront);
}

HRESULT CBattleSides::ReplaceDownedFront(std::int32_t side) {
    const CBattleChar* const front = GetChar(side, 0);
    std::int32_t oldFront = 0;
    if (front && front->IsDown() && RotateFront(side, oldFront) == S_OK) {
        CBattleChar& next = *GetChar(side, 0);  // what it has begun goes on
        next.Set(next.Has(BattleCharFlag::Started) ? BattleCharFlag::Acted : BattleCharFlag::JustStepped);
    }
    return CompactSide(side);
}

HRESULT CBattleSides::RebuildSide(std::int32_t side) {
    const CBattleChar* const first = FirstOf(GetPlaces(side));
    if (!first) {
        return LogFail(E_FAIL);
    }
    TRY(SetupMembers(side, 0, first->data, true));
    for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
        ResetSelections(side, slot);
    }
    return LinkPartner(side, false);
}

void CBattleSides::ResetSelections(std::int32_t side, std::int32_t slot) {
    CBattleChar* const character = GetChar(side, slot);
    if (!character) {
        return;
    }
    character->SelectSkill(0);
    character->SelectSpecialSkill(IsOneCharacter(side) && slot != 0 ? slot - 1 : 0);
    character->SelectItem(0);
    for (std::int32_t item = 0; item < static_cast<std::int32_t>(CCharInfo::BattleItemCount); ++item) {
        const CCharSkillData* const place =
            character->data ? character->data->GetBattleItemSlot(static_cast<std::size_t>(item)) : nullptr;
        if (HoldsSkill(place) && place->charges > 0) {
            character->SelectItem(item);
            break;
        }
    }
    if (character->GetContinuedSkill()) {
        character->chosen.specialSkill = -1;
    }
}

HRESULT CBattleSides::SetupPartner(std::int32_t side, CCharInfo* character) {
    CBattleChar& partner = Get(side).partner;
    partner.Release();
    return character ? partner.Setup({side, 0}, *character, false, m_scripts) : S_OK;
}

HRESULT CBattleSides::SetupFramePartner(std::int32_t side, bool on, CCharInfo* character) {
    Get(side).framePartner = on;
    if (const HRESULT hr = SetupPartner(side, on ? character : nullptr); Failed(hr)) {
        return LogPrintHr(hr, Here(), LogType::Error, u"RFrame Mode Setup Error. [%d]", side);
    }
    return S_OK;
}

HRESULT CBattleSides::SetupSharedPartner(std::int32_t side, bool on, CCharInfo* character) {
    Get(side).sharedPartner = on;
    if (const HRESULT hr = SetupPartner(side, on ? character : nullptr); Failed(hr)) {
        return LogPrintHr(hr, Here(), LogType::Error, u"Evantine Mode Setup Error. [%d]", side);
    }
    return S_OK;
}

HRESULT CBattleSides::LinkPartner(std::int32_t side, bool align) {
    CBattleChar& partner = Get(side).partner;
    if (!partner.data || !HasPartner(side)) {
        return S_OK;
    }
    const bool forAll = !HasFramePartner(side);
    std::int32_t level = forAll ? 1 : 0;
    for (CBattleChar* const member : GetPlaces(side)) {
        if (!member || !member->data) {
            continue;
        }
        const std::int32_t defineFlags = member->data->define ? member->data->define->defineFlags : 0;
        const bool links = forAll || (defineFlags & CharDefineFlag::HasPartner) != 0;
        if (links) {
            level = forAll ? std::max<std::int32_t>(level, member->data->status.level) : member->data->status.level;
        }
        TRY(member->SetPartner(links ? &partner : nullptr, !forAll));
    }
    if (align && level > 0) {
        TRY(LogHr(partner.data->SetLevel(level)));
        partner.data->HealByPercent(100);
        partner.data->RecoverSkillCharges(100);
        RecalcAll();
    }
    return S_OK;
}

void CBattleSides::RecalcAll() {
    ForEachMember([](CBattleChar& member) {
        if (member.data) {
            member.data->Recalc();
        }
    });
}

HRESULT CBattleSides::LoadAllCutins() {
    for (const SSide& side : m_sides) {
        for (CBattleChar* const character : side.places) {
            if (character && character->data && character->data->define) {
                TRY(character->pictures.LoadCutins(*character->data->define));
            }
        }
    }
    return S_OK;
}

void CBattleSides::ReleaseAllCutins() {
    ForEachMember([](CBattleChar& member) {
        member.pictures.ReleaseCutins();
        member.pictures.ReleaseExtraImage();
    });
}

void CBattleSides::RaiseDownedPlayers() {
    for (CBattleChar& member : m_sides[0].members) {
        if (member.data && member.IsDown()) {
            member.data->SetHp(1);
        }
    }
}

void CBattleSides::SelectNamePlates(std::span<bool> images) const {
    struct Sheets {
        std::size_t first, count, namesEach;
    };
    constexpr Sheets sheets[] = {{9, 8, 42}, {17, 10, 33}};
    for (const Sheets& kind : sheets) {
        std::ranges::fill(images.subspan(kind.first, kind.count), false);
    }
    for (const SSide& side : m_sides) {
        for (const CBattleChar* const character : side.places) {
            const std::int32_t name = character && character->data ? CharDataGetNamePlateId(*character->data) : -1;
            for (const Sheets& kind : sheets) {
                const std::size_t sheet = static_cast<std::uint32_t>(name) / kind.namesEach;
                if (sheet < kind.count) {
                    images[kind.first + sheet] = true;
                }
            }
        }
    }
}

void CBattleSides::ResetSides() {
    const auto reset = [](CBattleChar& member) {
        if (member.data) {
            member.data->ClearBuffs();
            MayFail(member.SetPartner(nullptr));
        }
        member.Release();
    };
    ForEachMember(reset);
    for (SSide& side : m_sides) {
        reset(side.partner);
        side.places = {};
        side.oneCharacter = side.framePartner = side.sharedPartner = false;
    }
    m_savedSide = NoSide;
    m_savedPlaces = {};
}
