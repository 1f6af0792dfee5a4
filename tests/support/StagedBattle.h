// A fight of the sample between two groups of enemies, frame by frame and without the program around it: the computer
// commands both. Whoever makes one has the drawing device, the save parts and the tables already.
#pragma once

#include "Battle.h"
#include "BloomTexture.h"
#include "DataChar.h"
#include "app/CrtRand.h"
#include "app/FrameTimer.h"
#include "app/InputPlus.h"
#include "app/ThreadWorker.h"
#include "battlecommon/BattleParam.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/ScreenCopy.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "textcontrol/FontTable.h"
#include "threads/Clock.h"
#include "userinterface/UIFControl.h"
#include "windowcontrol/SkinDatabase.h"

class StagedBattle {
public:
    StagedBattle() {
        Clock::StartStepping();
        CrtSrand(1);
        TheThreadWorker.Start();
        FontTableRegisterAll(u"");
        GsCreateScreenCopyTexture(TheGraphics);
        for (CBloomTexture& texture : TheBloomTextures) {
            texture.Create(TheGraphics);
        }
        GsUIF::TheUIControl.ResetRoot();
        TheTaskController = std::make_unique<CTaskController>(GsUIF::TheUIControl, TheGraphics);
        TheTaskController->GetFirstRoot()->SetStep(TaskIdleProc);
    }
    ~StagedBattle() {
        TheTaskController.reset();
        GsUIF::TheUIControl.Clear();
        for (std::int32_t side = 0; side < BattleSideCount; ++side) {
            BattleReleaseSideMembers(param, side);
        }
        WindowSkinRelease();
        TheThreadWorker.Stop();
        for (CBloomTexture& texture : TheBloomTextures) {
            texture.Release();
        }
        TheScreenCopyTexture.reset();
        FontTableRemoveAll();
        Clock::StopStepping();
    }
    StagedBattle(const StagedBattle&) = delete;
    StagedBattle& operator=(const StagedBattle&) = delete;

    HRESULT Start(std::u16string_view group0, std::u16string_view group1) {
        constexpr AudienceShares shares{25, 25, 25, 25};
        constexpr std::int32_t script = 1, most = 100;
        JobId skins = 0;
        TRY(WindowSkinInitStart(skins));
        TRY(JobWait(skins));
        TRY(JobPoll(skins));
        TRY(LoadAdvPartyTables(0));
        std::int32_t side = 0;
        for (const std::u16string_view group : {group0, group1}) {
            PartyMembers members{};
            TRY(CreateAdvParty(group, {3, 3, 3, 3}, members));
            for (std::int32_t slot = 0; slot < BattleSlotCount; ++slot) {
                TRY(param.SetMember(side, slot, members.at(static_cast<std::size_t>(slot))));
            }
            TRY(param.SetSideAi(side++, false, script, false));
        }
        param.SetCommonScript(u"BtlCom");
        TRY(param.SetMode(0, -1));
        param.SetPhaseLimit(-1);
        TRY(param.SetInitiative(0));
        TRY(param.SetField(0));
        param.SetupAudience(0, most, most, &shares);
        param.SetAudience(most / 2);
        return TMake_Battle(*TheTaskController->GetFirstRoot(), m_battle, param);
    }

    /// False when the battle is over.
    bool Frame(std::uint32_t milliseconds) {
        Clock::Advance(milliseconds);
        TheFrameTimer.EndFrame();
        TheFrameTimer.Update();
        TheThreadWorker.AccountFrameTime(milliseconds);
        return TheTaskController->Frame() && BattleIsRunning(m_battle.Get());
    }

    CBattleParam param;

private:
    TaskSlot m_battle;
};
