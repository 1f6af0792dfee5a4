#include "battlecommon/BattleParam.h"

#include <algorithm>
#include <limits>

#include "ShopSaveData.h"
#include "app/Log.h"
#include "charinfo/CharInfo.h"

namespace {

constexpr std::int32_t ModeCount = 5;
constexpr std::int32_t FieldCount = 41;
constexpr std::size_t FieldNameLimit = 63;

CBattleParam* current = nullptr;

bool IsSide(std::int32_t side) {
    return side >= 0 && side < BattleSideCount;
}

template <typename T>
T Limit(std::int64_t value) {
    return static_cast<T>(
        std::clamp<std::int64_t>(value, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
}

}  // namespace

CBattleParam* GetBattleParam() {
    return current;
}

void SetBattleParam(CBattleParam* param) {
    current = param;
}

void CBattleParam::Clear() {
    ResetProgress();
    victoryApproval = 0;
    restrictFlaggedSkills = false;
    sides = {};
}

void CBattleParam::ResetProgress() {
    turnCount = 0;
    phaseCount = 0;
    result = BattleResult::Draw;
    exp = {};
    money = 0;
    drops = {};
    song = {};
}

HRESULT CBattleParam::SetMode(std::int32_t newMode, std::int32_t limitWord) {
    if (newMode < 0 || newMode >= ModeCount) {
        return E_INVALIDARG;
    }
    mode = newMode;
    phaseLimit = static_cast<std::uint32_t>(limitWord);
    return S_OK;
}

void CBattleParam::SetPhaseLimit(std::int32_t limit) {
    phaseLimit = std::min(static_cast<std::uint32_t>(limit), MaxPhases);
    phaseCount = 0;
    turnCount = 0;
}

HRESULT CBattleParam::SetInitiative(std::int32_t state) {
    if (state < 0 || state > static_cast<std::int32_t>(BattleInitiative::EnemyAlone)) {
        return E_INVALIDARG;
    }
    initiative = static_cast<BattleInitiative>(state);
    return S_OK;
}

HRESULT CBattleParam::SetField(std::int32_t index, std::u16string_view name, std::u16string_view subName) {
    if (index < -1 || index >= FieldCount) {
        return E_INVALIDARG;
    }
    fieldIndex = index;
    fieldName = name.substr(0, FieldNameLimit);
    fieldSubName = subName.substr(0, FieldNameLimit);
    return S_OK;
}

void CBattleParam::SetDropTable(const SDropBlock* table) {
    if (table) {
        dropTable = *table;
        return;
    }
    for (const std::size_t entry : {0, 1, 2, 5, 6, 7}) {
        dropTable[entry] = {};
    }
}

HRESULT CBattleParam::SetMember(std::int32_t side, std::int32_t slot, CCharInfo* character) {
    if (!IsSide(side) || slot < 0 || slot >= BattleSlotCount) {
        return E_INVALIDARG;
    }
    sides[static_cast<std::size_t>(side)].members[static_cast<std::size_t>(slot)] = character;
    if (character) {
        character->actionValue = -1;
        character->ResetSkillSlots();
    }
    return S_OK;
}

HRESULT CBattleParam::SetSideAi(std::int32_t side, bool isSingle, std::int32_t script, bool sideMarker) {
    if (!IsSide(side)) {
        return E_INVALIDARG;
    }
    SBattleSide& own = sides[static_cast<std::size_t>(side)];
    own.single = isSingle;
    own.aiScript = script;
    own.marker = sideMarker;
    return S_OK;
}

HRESULT CBattleParam::SetSidePartner(std::int32_t side, bool rframe, bool evantine, CCharInfo* character) {
    if (!IsSide(side) || !character) {
        return E_INVALIDARG;
    }
    SBattleSide& own = sides[static_cast<std::size_t>(side)];
    own.rframeMode = rframe;
    own.evantineMode = evantine;
    own.partner = character;
    own.single = false;
    return S_OK;
}

void CBattleParam::SetAudience(std::int32_t value) {
    approval = std::clamp(value, 0, 100);
}

void CBattleParam::AddAudience(std::int32_t delta) {
    SetAudience(approval + std::clamp(delta, -100, 100));
}

void CBattleParam::SetVictoryThreshold(std::int32_t value) {
    victoryApproval = std::clamp(value, 0, 100);
}

bool CBattleParam::GetSideSingleFlag(std::int32_t side) const {
    return IsSide(side) && sides[static_cast<std::size_t>(side)].single;
}

bool CBattleParam::GetSideControlWord(std::int32_t side) const {
    return IsSide(side) && sides[static_cast<std::size_t>(side)].marker;
}

void CBattleParam::SetupAudience(std::int16_t minimum, std::int16_t maximum, std::int16_t total,
                                 const AudienceShares* shares) {
    audience.SetRange(minimum, maximum, total);
    if (shares) {
        audience.shares = {0, 0, 0, 0, audience.total};
        audience.Redistribute(*shares);
    }
}

void CBattleParam::ApplyAudienceModifiers(std::int32_t& approvalDelta, AudienceShares& shareChanges,
                                          std::int32_t& totalDelta) const {
    const std::int64_t approvalPercent = audience.modifiers[SBattleAudience::ApprovalModifier].percent;
    const std::int64_t sharePercent = audience.modifiers[SBattleAudience::ShareModifier].percent;
    approvalDelta = Limit<std::int32_t>(approvalDelta + approvalDelta * approvalPercent / 100);
    for (std::int16_t& change : shareChanges) {
        change = Limit<std::int16_t>(change + change * sharePercent / 100);
    }
    totalDelta = Limit<std::int32_t>(sharePercent * totalDelta / 100);
}

void CBattleParam::ApplyExperience() {
    for (std::size_t i = 0; i < exp.size(); ++i) {
        if (CCharInfo* const member = sides[0].members[i]) {
            member->AddExp(exp[i]);
        }
    }
}

void CBattleParam::ApplyResultMoney() {
    AddMoney(money);
}

void CBattleParam::ReleaseMembers() {
    audience.ClearEffects();
    for (SBattleSide& side : sides) {
        for (CCharInfo* const member : side.members) {
            if (member) {
                member->ClearBuffs();
            }
        }
    }
}
