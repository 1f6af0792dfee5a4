#include "charinfo/CharSkillData.h"

#include <algorithm>

#include "charinfo/ShareColor.h"
#include "skillinfo/SkillInfoCtrl.h"

namespace {

constexpr std::int32_t NoSkillId = -1;
constexpr std::size_t KeyLimit = 64;

}  // namespace

void CCharSkillData::SetSkill(CSkillInfo* from, bool fill, CCharInfo* owner) {
    source = from;
    charges = 0;
    turns = 0;
    if (!from) {
        skill.Clear();
        modifiers = {};
        useExp = 0;
        return;
    }
    skill = *from;
    skill.owner = owner;
    charges = fill ? skill.data.charges : 0;
    useExp = 1;
}

void CCharSkillData::Refresh(const SSkillModifier& newModifiers) {
    if (!source) {
        return;
    }
    if (source->IsReleased()) {
        Clear();
        return;
    }
    modifiers = newModifiers;
    CCharInfo* const owner = skill.owner;
    skill = *source;
    skill.owner = owner;
    turns = 0;
    useExp = 1;
    skill.ApplyCharacterModifiers(modifiers);
}

void CCharSkillData::SetRate(std::int16_t percent) {
    levelRate = percent;
    Refresh();
}

void CCharSkillData::CopyFrom(const CCharSkillData& other) {
    source = other.source;
    skill = other.skill;
    charges = other.charges;
    turns = other.turns;
    levelRate = other.levelRate;
    levelRate2 = other.levelRate2;
    useExp = 0;
}

int CCharSkillData::RecoverCharges(int percent) {
    const int recovered = (GetMaxCharges() * percent + 99) / 100;
    AddCharges(recovered);
    return recovered;
}

void CCharSkillData::AddCharges(int count) {
    charges = std::min(charges + count, GetMaxCharges());
}

bool CCharSkillData::UseCharge(bool consume) {
    if (charges < 1) {
        return false;
    }
    charges -= consume ? 1 : 0;
    turns = skill.data.own.duration;
    used = true;
    return true;
}

bool CCharSkillData::TickDuration(int passed) {
    if (turns < 0) {
        return false;
    }
    turns -= passed;
    if (turns > 0) {
        return false;
    }
    Clear();
    return true;
}

void CCharSkillData::AddExp(int amount, bool force) {
    useExp += amount;
    const std::int16_t needed = skill.data.neededExp;
    if (IsEmpty() || (!force && (needed == 0 || needed == -1 || useExp < needed))) {
        return;
    }
    CCharInfo* const owner = skill.owner;
    MayFail(skill.CopyFromBase());
    skill.owner = owner;
    useExp = 0;
}

bool CCharSkillData::IsUsableAt(int approval) const {
    return !IsEmpty() && skill.data.requiredApproval <= approval;
}

bool CCharSkillData::MeetsRequirements(const Shares& shares) const {
    const auto meets = [](std::int16_t required, std::int16_t share) { return required <= 0 || required <= share; };
    return !IsEmpty() && std::ranges::equal(skill.data.requiredShares, shares, meets);
}

bool CCharSkillData::HasUnmetNegativeRequirement(const Shares& shares) const {
    const auto meets = [](std::int16_t change, std::int16_t share) { return change >= 0 || -change <= share; };
    return !IsEmpty() && !std::ranges::equal(skill.data.shareChanges, shares, meets);
}

std::uint32_t CCharSkillData::GetChargeColorArgb() const {
    return GetShareColorArgb(charges, GetMaxCharges());
}

HRESULT CCharSkillData::Write(CLsBinary2& out) const {
    out.ResetCrc();
    TRY(out.WriteNumbers(source ? source->data.id : NoSkillId));
    TRY(out.WriteStringW(source ? source->data.key.View() : u"none"));
    const std::uint32_t level = source ? static_cast<std::uint16_t>(source->data.level) : 0;
    TRY(out.WriteNumbers(level, charges));
    return out.WriteCrc();
}

HRESULT CCharSkillData::Read(CLsBinary2& in, const CSkillInfoCtrl& skills, CCharInfo* owner) {
    Clear();
    in.ResetCrc();
    std::int32_t id = 0, savedCharges = 0;
    std::uint32_t level = 0;
    std::u16string key;
    TRY(in.ReadNumbers(id));
    TRY(in.ReadStringW(key, KeyLimit));
    TRY(in.ReadNumbers(level, savedCharges));
    TRY(in.CheckCrc());
    if (id == NoSkillId) {
        return S_OK;
    }
    // The id doesn't tell which sort it is: tables may give unique skills ids as high as those of random ones.
    CSkillInfo* const random = id > 0 ? skills.FindRandomSkill(key, id) : nullptr;
    SetSkill(random ? random : skills.FindSkill(key, static_cast<std::int16_t>(level)), false, owner);
    charges = source ? savedCharges : 0;
    return S_OK;
}
