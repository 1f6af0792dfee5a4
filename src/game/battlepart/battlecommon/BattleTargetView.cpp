#include "battlecommon/BattleTargetView.h"

#include <algorithm>

#include "battlecommon/BattleElement.h"
#include "battlecommon/BattleMenuLayout.h"
#include "battlecommon/BattleObjects.h"
#include "battlecommon/BattleSkill.h"

namespace {

/// Nobody's place for skills that reach no single one of a certain side.
SBattlePlace FindPlace(const CBattleChar& character, const SSkillData& skill) {
    const std::int32_t own = character.place.side, chosen = character.target.slot;
    switch (GetTargetType(skill)) {
        case SkillTarget::Self:
        case SkillTarget::OwnBack:
        case SkillTarget::Own:
            return {own, chosen};
        case SkillTarget::OwnFront:
            return {own, 0};
        case SkillTarget::EnemyFront:
            return {OtherSide(own), 0};
        case SkillTarget::EnemyBack:
        case SkillTarget::Enemy:
            return {OtherSide(own), chosen};
        default:
            return {-1, -1};
    }
}

CBattleChar* FindTarget(const CBattleChar& character, const CCharSkillData* skill) {
    if (!HoldsSkill(skill)) {
        return nullptr;
    }
    const CBattleCtrl& ctrl = TheBattleCtrl();
    const SBattlePlace place = FindPlace(character, skill->skill.data);
    if (place.side >= 0 && ctrl.HasFramePartner(place.side)) {
        const CBattleSides::Places& places = ctrl.GetPlaces(place.side);
        const auto linked = std::ranges::find_if(places, [](const CBattleChar* each) { return each && each->partner; });
        return linked == places.end() ? nullptr : *linked;
    }
    CBattleChar* const target = place.IsSingle() ? ctrl.GetChar(place) : nullptr;
    return target && target->data ? target : nullptr;
}

HRESULT DrawBeside(CBattleCharInfo& info, std::int32_t side, CBattleChar& target, std::int32_t shift, float alpha) {
    using namespace BattleMenuLayout;
    const std::int32_t other = OtherSide(side);
    POINT header = HeaderOf(other, 0, false), body = PanelOf(other, 0, false);
    header.y += shift;
    body.y += shift;
    return info.DrawCharacter(target, target.place, header, body, ToAlpha(alpha));
}

}  // namespace

bool CBattleTargetView::Update(const CBattleChar& character, const CCharSkillData* skill) {
    CBattleChar* const target = FindTarget(character, skill);
    if (target == m_target) {
        return false;
    }
    const float shown = m_comes.Value();
    m_old = std::exchange(m_target, target);
    m_oldShift = static_cast<std::int32_t>(8 * shown) - 8;
    m_goes.Set(0.25f, 0, 1, TweenMode::Decelerating);
    m_fades.Set(0.25f, 1 - shown, 1, TweenMode::Decelerating);
    m_comes.Set(0.2f, 0, 1, TweenMode::Decelerating);
    return target != nullptr;
}

void CBattleTargetView::Step() {
    StepAll(m_comes);
    if (!StepAll(m_goes, m_fades)) {
        m_old = nullptr;
    }
}

HRESULT CBattleTargetView::Draw(CBattleCharInfo& info, std::int32_t side, CBattleChar* instead) const {
    if (m_old) {
        TRY(DrawBeside(info, side, *m_old, m_oldShift + static_cast<std::int32_t>(15 * m_goes.Value()),
                       1 - m_fades.Value()));
    }
    CBattleChar* const target = instead ? instead : m_target;
    const float comes = m_comes.Value();
    return target ? DrawBeside(info, side, *target, static_cast<std::int32_t>(8 * comes) - 8, comes) : S_OK;
}
