#include "BattleMenuBench.h"

#include "AppFolders.h"
#include "BattleMenu.h"
#include "BattlePlaneFilter.h"
#include "BenchScreen.h"
#include "DataChar.h"
#include "GameTables.h"
#include "SaveParts.h"
#include "TableBench.h"
#include "WindowBench.h"
#include "app/FrameTimer.h"
#include "app/ThreadWorker.h"
#include "battlecommon/BattleObjects.h"
#include "savecontrol/LocalSaveData.h"
#include "tasksystem/TaskControler.h"
#include "tasksystem/TaskUtility.h"
#include "textcontrol/FontTable.h"
#include "userinterface/UIFControl.h"

namespace {

/// The heroines on both sides.
HRESULT PrepareFight(CBattleParam& param) {
    SetBattleParam(&param);
    param.sides[1].aiScript = 1;
    TRY(TheBattleCtrl().Begin(BattleScripts::Leave));
    for (std::int32_t place = 0; place < BattleSideCount * BattleSlotCount; ++place) {
        const std::int32_t side = place / BattleSlotCount, slot = place % BattleSlotCount;
        CCharInfo* character = nullptr;
        TRY(CreateCharFromSetting(static_cast<std::uint32_t>(slot + 1), false, character));
        TRY(param.SetMember(side, slot, character));
        TRY(TheBattleCtrl().SetupMembers(side, slot, character, false));
        TheBattleCtrl().ResetSelections(side, slot);
    }
    TheBattleCtrl().StartTurnAp(0);
    return S_OK;
}

/// Until the player could choose.
HRESULT OpenMenu(CTaskInfo& battle) {
    constexpr int Frames = 200;
    TRY(FindBattleObjects()->images.Load());
    for (HRESULT failure = S_OK; !FindBattleObjects()->images.IsLoaded(failure);) {
        TRY(failure);
    }
    TRY(FindBattleObjects()->images.Update());
    for (const BattleSlot plane : {BattleSlot::PlaneFront, BattleSlot::PlaneMiddle, BattleSlot::PlaneBehind}) {
        TRY(TMake_BattlePlaneFilter(battle, plane));
    }
    TRY(TMake_BattleMenuTask(battle));
    for (int frame = 0; frame < Frames; ++frame) {
        TheFrameTimer.EndFrame();
        TheFrameTimer.Update();
        TheTaskController->Frame();
    }
    return S_OK;
}

}  // namespace

std::string MeasureBattleMenu() {
    BenchScreen screen(TheGraphics);
    AppFolders().data = SampleDataFolder();
    JoinSaveParts();
    if (!screen.Open() || Failed(LoadDataChar())) {
        return "no drawing device, or no sample game";
    }
    FontTableRegisterAll(u"");
    TheThreadWorker.Start();
    GsUIF::TheUIControl.ResetRoot();
    TheTaskController = std::make_unique<CTaskController>(GsUIF::TheUIControl, TheGraphics);
    TheTaskController->GetFirstRoot()->SetStep(TaskIdleProc);
    CreateBattleObjects();
    CTaskInfo* const battle = TaskCreate(nullptr);
    TaskAttachWork<CWork_Battle>(battle);
    battle->SetStep(TaskIdleProc);
    TaskAttach(nullptr, battle);
    BattleSetTopTask(battle);

    CBattleParam param;
    const bool isOpen = Succeeded(PrepareFight(param)) && Succeeded(OpenMenu(*battle));
    const std::string result = isOpen ? MeasureTaskDrawing(BattleTaskSlot(BattleSlot::Menu)) : "the menu doesn't open";

    TheTaskController.reset();
    TheBattleCtrl().End();
    SetBattleParam(nullptr);
    ReleaseBattleObjects();
    BattleSetTopTask(nullptr);
    TheLocalSaveData().Reset();
    ReleaseDataChar();
    GsUIF::TheUIControl.Clear();
    TheThreadWorker.Stop();
    FontTableRemoveAll();
    TheGraphics.Release();
    return result;
}
