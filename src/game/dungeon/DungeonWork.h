// The dungeon while the party is in it. In each frame one state runs. TMv_Main is the one in which the party walks;
// all others lead back to it, but for the ways out:
//
//     walking -> a thing is touched -> its symbol comes near -> a staging plays -> battle, treasure, spring or nothing
//     walking -> stairs -> next floor, home, or a pause that the title's "continue" takes up again
//
// Before a floor is built, and after much that happens on it, the quests' script runs (QuestCheckStart). Scripts run in
// the story's interpreter; the story, our parent, tells when they have ended.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "Dungeon.h"
#include "DungeonCockpit.h"
#include "DungeonCutIns.h"
#include "DungeonSound.h"
#include "DungeonSteps.h"
#include "MaskFade.h"
#include "MazeView.h"
#include "StatusMenu.h"
#include "app/OwnPress.h"
#include "battlecommon/BattleParam.h"
#include "user/PadVibration.h"
#include "windowcontrol/Dialogs.h"

struct SItemData;

class CTWork_Dungeon final : public ITaskWork {
public:
    CTWork_Dungeon(CTaskInfo& task, CTaskInfo& scenario);
    ~CTWork_Dungeon() override;

    /// On the floor that the record names, or in the room where the player chooses one.
    HRESULT Begin();

    // For scripts; see DungeonControl.h.
    SDungeonState& GetState() { return m_dungeon; }
    std::int32_t ChoiceTalk(std::int32_t table);
    void TalkOpen();
    void SetMessage(std::u16string_view text);
    void ReturnToSurface();

private:
    using Step = STaskResult (CTWork_Dungeon::*)(CTaskInfo&);

    template <Step State>
    void GoTo() {
        Enter(WorkProc<State>);
    }
    void Enter(TaskProc state);
    /// What a state returns: a failure ends the program, which then tells the player.
    static STaskResult Done(HRESULT hr) { return Failed(hr) ? TaskFail(hr) : TaskResult_Yield; }

    // The frame (DungeonWork.cpp).
    HRESULT Init(bool goesOn);
    STaskResult TMv_SceneLoadWait(CTaskInfo& task);
    STaskResult TMv_Main(CTaskInfo& task);
    STaskResult Draw(CTaskInfo& task);
    STaskResult DrawAllDead(CTaskInfo& task);
    int OnMessage(CTaskInfo& task, int message, std::intptr_t param);
    bool OnDeviceLost(CTaskInfo& task);
    bool OnDeviceReset(CTaskInfo& task);
    /// What is in sight, and all that moves while the party stands.
    void UpdateView();
    void UpdateFaces();
    HRESULT LoadViewScenes();
    void ReleaseViewScenes();
    void SetAreaMode(std::int32_t mode);
    void PlayMusic();

    // What it asks of the story.
    int Ask(DungeonParentRequest::Code code, std::int32_t slot = 0);
    /// A script that can't be started counts as stopped.
    HRESULT RunScript(std::u16string_view file, std::u16string_view label);
    bool HasScriptStopped();
    HRESULT VoiceSelectTalkStart();
    void HurryTalk();
    /// Once its script has ended.
    void CloseTalk();

    // Over the view.
    SEffectPlace Over(TaskSlot& slot, std::uint32_t above = 100);
    HRESULT Cover(std::int32_t mask, COLORREF color = White, std::uint32_t duration = 500);
    HRESULT Reveal(std::int32_t mask, COLORREF color = White, std::uint32_t duration = 500);
    HRESULT FadeFrom(COLORREF color);
    HRESULT CoverAtOnce(COLORREF color);
    HRESULT Tell(std::u16string_view text);
    HRESULT Query(SQueryDialogParam query);

    // Where the visit begins (DungeonFloorSteps.cpp).
    HRESULT BeginFloorSelect();
    HRESULT ChooseFloor();
    HRESULT StartOnFloor(std::int32_t floor);
    STaskResult TMv_FloorStartFadeWait(CTaskInfo& task);
    STaskResult TMv_FloorStart(CTaskInfo& task);
    STaskResult TMv_MaskFadeWait(CTaskInfo& task);

    // Quests and floors.
    /// Runs the quests' script, then builds the floor if a new one is due.
    template <Step Next>
    void QuestCheckStart() {
        m_afterQuestCheck = WorkProc<Next>;
        GoTo<&CTWork_Dungeon::TMv_QuestCheckWait>();
    }
    STaskResult TMv_QuestCheckWait(CTaskInfo& task);
    STaskResult TMv_QuestExecWait(CTaskInfo& task);
    void EndQuestCheck();
    STaskResult TMv_FloorMessageOpen(CTaskInfo& task);
    STaskResult TMv_FloorMessageWait(CTaskInfo& task);
    HRESULT QuestExecStart();
    HRESULT FloorLoad();
    HRESULT BuildFloor();
    HRESULT BuildFixedFloor(std::int32_t number, bool isExtra);
    std::int32_t ChooseBossMap();
    void ChooseNextFloor();
    HRESULT ShowFloor();

    // Stairs.
    void ReachStairs();
    STaskResult TMv_Stairs(CTaskInfo& task);
    STaskResult TMv_ContinueAnswer(CTaskInfo& task);
    STaskResult TMv_ReturnAnswer(CTaskInfo& task);
    STaskResult TMv_StairsCancel(CTaskInfo& task);
    STaskResult TMv_NextFloor(CTaskInfo& task);
    HRESULT ContinueQuery();
    HRESULT ReturnQuery();
    void TakeStairs();
    void EndDescent();
    HRESULT LeaveStairs();

    // Walking (DungeonMoves.cpp).
    HRESULT MoveUpdate();
    void StartMove();
    void Bump();
    HRESULT AdvanceMove();
    void AdvanceTurn();
    void CountStep();
    void LuckCountStep();
    void RareCountStep();
    void RareCountReset();
    void RevealAround();
    void RemoveObjectHere();
    SMazeObject* GetObjectHere();
    std::optional<CMazeObjectTable::Place> FindHere() const;

    // What a cell holds.
    HRESULT CellEvents();
    void Quieten();
    void TouchObject(CMazeObjectTable::Place place);
    std::int32_t MeetGuardian(const SMazeObject& guardian);
    std::int32_t MeetEnemy(const SMazeObject& enemy);
    std::int32_t FindTreasure(const SMazeObject& chest);
    std::int32_t FindQuestObject(const SMazeObject& object);
    std::int32_t ChooseEnemyStaging(std::int32_t grade) const;
    void FaceChange();
    void FaceChangeStop();
    void Comment();
    HRESULT Talk();
    void MeetMarker(std::uint8_t marker);
    void MapMessage(std::int32_t number);
    STaskResult TMv_QuestMessageWait(CTaskInfo& task);
    STaskResult TMv_ScriptStopWait(CTaskInfo& task);

    // Things that the party finds (DungeonFinds.cpp).
    STaskResult TMv_CellObjectChange(CTaskInfo& task);
    STaskResult TMv_SymbolZoomStart(CTaskInfo& task);
    STaskResult TMv_SymbolZoom(CTaskInfo& task);
    HRESULT EndSymbolZoom();
    HRESULT TreasureOpenQuery();
    STaskResult TMv_TreasureAnswer(CTaskInfo& task);
    HRESULT TreasureGetDialogOpen();
    STaskResult TMv_TreasureGetWait(CTaskInfo& task);
    HRESULT NoKeyMessage();
    STaskResult TMv_NoKeyWait(CTaskInfo& task);
    HRESULT HealSpring();
    static void HealParty(std::int32_t percent);
    STaskResult TMv_HealWait(CTaskInfo& task);

    // Stagings (DungeonStagings.cpp).
    void StartStaging(std::int32_t index);
    void ClearStaging();
    HRESULT EnsyutuUpdate();
    void BeginEnsyutu();
    void SkipEnsyutu();
    void SkipPart();
    void NextEnsyutuPart();
    bool EnsyutuPartLoad();
    STaskResult TMv_DungeonCutinESOLoadWait(CTaskInfo& task);
    HRESULT EndEnsyutu();
    HRESULT EndEncounterStaging();
    HRESULT EndVictoryStaging();
    HRESULT EndThingStaging();
    HRESULT HyperBattle();
    CockpitShutter PickShutter(CockpitShutter first);

    // Battles (DungeonBattles.cpp).
    HRESULT BeginBattle();
    STaskResult TMv_BattleWarning(CTaskInfo& task);
    STaskResult TMv_BattleMaskFade(CTaskInfo& task);
    STaskResult TMv_BattleFadeOut(CTaskInfo& task);
    STaskResult TMv_BattleCreate(CTaskInfo& task);
    STaskResult TMv_BattleWait(CTaskInfo& task);
    STaskResult TMv_BattleReturn(CTaskInfo& task);
    HRESULT CreateBattle();
    HRESULT TakePartyBack();
    void SettleObjectHere();
    HRESULT ReturnFromBattle();
    HRESULT EndBattle();
    std::int32_t ChooseVictoryStaging();
    void GoOnWithoutStaging();
    void GoOnAfterBattle();
    bool IsBeaten() const;
    HRESULT BeginAllDead();
    STaskResult TMv_AllDeadMessage(CTaskInfo& task);
    STaskResult TMv_AllDeadWait(CTaskInfo& task);

    // The ways out (DungeonLeaving.cpp).
    STaskResult TMv_ReturnScriptWait(CTaskInfo& task);
    STaskResult TMv_ReturnFadeOut(CTaskInfo& task);
    STaskResult TMv_ReturnEnd(CTaskInfo& task);
    HRESULT TyuudanSaveStart();
    STaskResult TMv_TyuudanSave(CTaskInfo& task);
    HRESULT RefuseSave();
    void StoreVisit();
    void KeepPicture();

    // The status menu (DungeonMenu.cpp).
    void StatusMenuRequest(bool itemsOnly);
    STaskResult TMv_StatusMenuDelay(CTaskInfo& task);
    STaskResult TMv_StatusMenuOpen(CTaskInfo& task);
    STaskResult TMv_StatusMenuReturn(CTaskInfo& task);
    STaskResult TMv_ItemUsedFade(CTaskInfo& task);
    STaskResult TMv_ItemReturn(CTaskInfo& task);
    HRESULT EndPlay();
    void OnStatusMenuNotify(SStatusMenuNotify& notify);
    void UseItem(const SItemData& item);

    CTaskInfo& m_task;
    CTaskInfo& m_scenario;
    TaskSlot m_maskFade, m_fade, m_floorSelect, m_dialog, m_battleTask, m_menu;

    SDungeonState m_dungeon;
    CDungeonSound m_sound;
    CMazeView m_view;
    CDungeonCockpit m_cockpit;
    CDungeonMoveInterface m_buttons;
    CPadVibration m_vibration;

    bool m_isLoading = true;  ///< The view's scenes are still loading.
    bool m_isTalkOpen = true;
    bool m_isScriptLost = false;
    bool m_isFirstTalk = true;
    bool m_isFirstFloor = true;
    bool m_isExtraNext = false;         ///< The next floor is one of the extra maps.
    std::uint32_t m_pictureFrames = 0;  ///< Frames left until the kept visit gets its picture; 0 when it has it.

    // Choosing a floor.
    bool m_isFloorSelect = false;
    bool m_isPanelOpen = false;
    std::size_t m_floorSelectLabel = 0;

    // Walking.
    SDungeonMove m_move;
    bool m_isRunLatched = false;  ///< A run has ended; the player lets go of the key before he goes on.
    std::uint32_t m_bumpTime = 0;
    std::uint32_t m_faceChange = 0;    ///< Milliseconds left.
    std::int32_t m_commentColumn = 0;  ///< How likely remarks are: see ChooseNextFloor.

    std::optional<CMazeObjectTable::Place> m_symbol;  ///< The one that the party has touched.
    bool m_isSymbolGone = false;                      ///< Until the battle is over.
    bool m_isSkipping = false;                        ///< The player skips the staging, part by part.
    std::uint32_t m_stepTime = 0;                     ///< How long the current surprise, zoom or descent has lasted.
    std::int32_t m_answer = 0;
    std::u16string m_message;
    TaskProc m_state = nullptr;
    TaskProc m_afterQuestCheck = nullptr, m_afterChange = nullptr;
    COwnPress m_rightClick{Button::MouseRight};
    CItemInfo* m_newItem = nullptr;

    CBattleParam m_battle;

    SStatusMenuResult m_menuResult;
    bool m_showsItemsOnly = false;
    bool m_isItemUsed = false;
};
