// How a battle ends: everything leaves behind a black plane, the player sees what he has won, and gets it.
#include "BattleBG.h"
#include "BattleCharTask.h"
#include "BattleDrawActPoint.h"
#include "BattleDrawApproval.h"
#include "BattleDrawCockpit.h"
#include "BattleDrawSkillName.h"
#include "BattleDrawSong.h"
#include "BattleFlow.h"
#include "BattleInfoDraw.h"
#include "BattleMenu.h"
#include "BattlePartyEso.h"
#include "BattleResult.h"
#include "DataChar.h"
#include "GameTables.h"
#include "app/Log.h"

namespace {

constexpr std::uint32_t Cover = 500, LastCover = 1200;  // ms
constexpr std::int32_t Percent = 100;

struct SRewards {
    std::int64_t levels = 0, exp = 0, money = 0, count = 0;
};

/// What somebody of that level is worth.
const SCharGrowth* FindReward(const CCharInfo& enemy) {
    const auto level = static_cast<std::size_t>(enemy.status.level);
    return enemy.growth && level >= 1 && level <= enemy.growth->size() ? &(*enemy.growth)[level - 1] : nullptr;
}

SRewards SumRewards(const SBattleSide& side) {
    SRewards sum;
    for (const CCharInfo* const enemy : side.members) {
        if (const SCharGrowth* const reward = enemy ? FindReward(*enemy) : nullptr) {
            sum.levels += enemy->status.level;
            sum.exp += reward->exp;
            sum.money += reward->money;
            ++sum.count;
        }
    }
    return sum;
}

std::int32_t CalcExp(const CCharInfo& member, const SRewards& sum, std::int32_t expRate) {
    const auto difference = static_cast<int>(sum.levels / sum.count) - member.status.level;
    const SExpMagnification rate = TheGameTables().magnification.GetRate(difference);
    return rate.fixedExp > 0 ? rate.fixedExp
                             : static_cast<std::int32_t>(rate.expRate * sum.exp / Percent * expRate / Percent);
}

}  // namespace

HRESULT CBattleFlow::Win() {
    const CBattleParam& param = Param();
    const bool isMissed = param.victoryApproval > 0 && param.approval < param.victoryApproval;
    return End(isMissed ? BattleResult::Defeat : BattleResult::Victory);
}

HRESULT CBattleFlow::Lose() {
    return End(BattleResult::Defeat);
}

HRESULT CBattleFlow::Draw() {
    return End(BattleResult::Draw);
}

HRESULT CBattleFlow::ForceEnd() {
    if (TCtrlChild_BattlePlaneFilter_GetState(BattleSlot::PlaneFront) == PlaneState::Clear) {
        TRY(TCtrlChild_BattlePlaneFilter_Fade(BattleSlot::PlaneFront, Cover, PlaneState::Covered));
    }
    return Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::Draw);
}

HRESULT CBattleFlow::End(BattleResult result) {
    CBattleParam& param = Param();
    LogPrint(Here(), LogType::Information, u"Battle : ends with %d", static_cast<std::int32_t>(result));
    param.result = result;
    param.drops = {};
    if (!param.keepBgm) {
        BattlePlayBgm(0);
    } else if (param.song[0] > 0 || param.song[1] > 0) {
        BattlePlayBgm(param.bgm);
    }
    TRY(TCtrlChild_BattlePlaneFilter_Fade(BattleSlot::PlaneFront, LastCover, PlaneState::Covered));
    return Await({&CBattleFlow::AreFadesDone}, &CBattleFlow::EndTasks);
}

HRESULT CBattleFlow::EndTasks() {
    TCtrlChild_BattleBG_End();
    TCtrlChild_BattleApproval_End();
    TCtrlChild_BattleAudience_End();
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        TCtrlChild_BattleCockpit_End(side);
        TCtrlChild_BattleActPoint_End(side);
        TCtrlChild_BattleSkillName_End(side, false);
        if (TCtrlChild_BattleSong_Exists(side)) {
            TCtrlChild_BattleSong_Switch(side, false);
        }
    }
    for (const BattleSlot slot :
         {BattleSlot::CharScript, BattleSlot::PhaseState, BattleSlot::ChangePhase, BattleSlot::StartString,
          BattleSlot::PartyEso, BattleSlot::EffectString, BattleSlot::ActorDamage}) {
        BattleTaskEnd(BattleGetTaskSlot(slot));
    }
    for (const BattleSlot slot : {BattleSlot::Info, BattleSlot::SelectInfo, BattleSlot::ActionInfo}) {
        TCtrlChild_BattleInfo_Close(slot, false);
    }
    TCtrlChild_BattleMenu_End();
    TaskKill(BattleGetTaskSlot(BattleSlot::MessageWindow));
    TaskKill(BattleGetTaskSlot(BattleSlot::Choice));
    for (std::int32_t i = 0; i < BattleSideCount * BattleSlotCount; ++i) {
        TCtrlChild_BattleChar_End(BattleGetTaskSlot(BattleSlot::Characters + i));
    }
    Ctrl().ReleaseAllCutins();
    TCtrlChild_BattleCharESO_End();
    Ctrl().EndTurn();
    ReturnMembers();
    const CBattleParam& param = Param();
    const bool hasNothing = param.victoryApproval < 1 && param.result != BattleResult::Victory;
    return GoOnLater(hasNothing ? &CBattleFlow::EndPlanes : &CBattleFlow::ShowRewards);
}

/// Gives them back in the order in which they stand now; after a defeat, in that in which they came.
void CBattleFlow::ReturnMembers() {
    if (Param().result == BattleResult::Defeat) {
        return;
    }
    for (std::int32_t side = 0; side < BattleSideCount; ++side) {
        SBattleSide& target = Param().sides.at(static_cast<std::size_t>(side));
        target.members = {};
        const std::int32_t count = target.single ? 1 : BattleSlotCount;
        for (std::int32_t slot = 0; slot < count; ++slot) {
            const CBattleChar* const character = Ctrl().GetChar(side, slot);
            target.members.at(static_cast<std::size_t>(slot)) = character ? character->data : nullptr;
        }
    }
}

void CBattleFlow::ComputeRewards() {
    CBattleParam& param = Param();
    param.drops = {};
    param.money = 0;
    param.exp = {};
    if (param.result != BattleResult::Victory) {
        return;
    }
    LogHr(CreateDrops(param.dropTable, DropPart::First, false, param.dropBonus, param.drops[0]));
    if (param.secondDrops) {
        LogHr(CreateDrops(param.dropTable, DropPart::Second, true, param.dropBonus, param.drops[1]));
        FollowDrops(param.drops[0]);
    }
    const SRewards sum = SumRewards(param.sides[1]);
    param.money = static_cast<std::int32_t>(sum.money * param.moneyRate / Percent);
    for (std::size_t slot = 0; slot < param.exp.size() && sum.count > 0; ++slot) {
        const CCharInfo* const member = param.sides[0].members.at(slot);
        if (member && !member->IsDead()) {
            param.exp.at(slot) = CalcExp(*member, sum, param.expRate);
        }
    }
}

HRESULT CBattleFlow::ShowRewards() {
    ComputeRewards();
    TRY(TMake_BattleResult(m_task, Param()));
    return Await({&CBattleFlow::IsResultOver}, &CBattleFlow::EndPlanes);
}

bool CBattleFlow::IsResultOver() {
    return !TaskIsActive(BattleGetTaskSlot(BattleSlot::Result));
}

HRESULT CBattleFlow::EndPlanes() {
    for (const BattleSlot plane : {BattleSlot::PlaneBehind, BattleSlot::PlaneMiddle, BattleSlot::PlaneFront}) {
        TCtrlChild_BattlePlaneFilter_End(plane);
    }
    return GoOnLater(&CBattleFlow::Finish);
}

HRESULT CBattleFlow::Finish() {
    if (!AreSubTasksGone()) {
        return S_OK;
    }
    CBattleParam& param = Param();
    Ctrl().RaiseDownedPlayers();
    param.ApplyExperience();
    param.ApplyResultMoney();
    param.drops = {};  // a stack that is held stays when it is emptied, and would later take along the skill it had
    GetItemInfoCtrl().MergeStacks(BagContainer, &GetSkillInfoCtrl());
    param.ReleaseMembers();
    Ctrl().RecalcAll();  // the menus show values without the battle's effects
    Ctrl().End();
    TRY(Rest());
    m_task.SetStep(BattleTaskEndStep);
    return S_OK;
}
