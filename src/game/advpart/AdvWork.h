// The adventure while it runs: the interpreter, the story's screen, and the parts that the story opens. Script commands
// get it as a parameter and use its services; what it does by itself, it does in steps:
//
//     set up -> restore the screen -> fade in -> run -> ... -> tell the parent how it ended (SAdvPartResult)
//
// Leaving the running story for a menu, a shop or the save screen, the interpreter is paused: its command, with all
// that it waits for, stands still and goes on afterwards as if nothing had happened. The adventure moves before the
// interpreter, so that what a command starts is there before the next command runs.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string_view>

#include "AdvSaveData.h"
#include "StatusMenu.h"
#include "battlecommon/BattleParam.h"
#include "savedatawindow/SaveDataWindow.h"
#include "scenariocontrol/AdvScriptContext.h"
#include "user/PadVibration.h"
#include "windowcontrol/PanelEvent.h"
#include "windowcontrol/SkinInfo.h"
#include "windowcontrol/SystemTray.h"

struct DungeonParentRequest;
struct FieldMapParentRequest;
struct SAdvStartParam;

/// The adventure's tasks, in the order in which it ends them.
enum class AdvTask : std::uint8_t {
    // What ClearStage ends.
    Vibrate,
    Flash,
    Surprise,
    Shake,
    FocusLine,
    Smooth,
    Transition,
    Fade,
    Choices,
    Animation,
    // The rest.
    Menu,  ///< A pop-up menu. It tells its result with SPopupMenuEvent.
    Object3D,
    Theater,
    Dungeon,
    FieldMap,
    StatusMenu,
    Battle,
    Shop,
    Tray,
    Cover,  ///< Black over everything.
    Scenario,
    Window,
    WaitIcon,
    Count
};

/// What the message window's text is doing. The wait icon shows it.
enum class TextEndKind : std::uint8_t { None = 0, Voice = 1, Feeding = 2, Break = 3, Page = 4 };

/// What a script wants a battle to be.
struct SBattleStart {
    std::int32_t mode = 0;
    std::int32_t phaseLimit = 0;
    std::int32_t initiative = 0;
    std::int32_t field = 0;
    std::int16_t audienceMin = 0, audienceMax = 0, audienceTotal = 0;
    AudienceShares shares{};
    std::u16string enemies;
    std::int32_t enemyScript = 0;  ///< Below 1: the group's own.
    std::int32_t approval = 0;
    std::int32_t victoryThreshold = -1;
    std::int32_t partner = -1;  ///< A ready-made character; -1 for none.
    bool partnerMode = false;
};

class CTWork_Adventure final : public IAdvScriptContext {
public:
    ~CTWork_Adventure() override;

    /// Starts the interpreter, where the game state stands or at the given place, and then the first step.
    HRESULT SetupScenario(CTaskInfo& task, const SAdvStartParam* start);

    CTaskInfo* GetAdventureTask() const override { return m_task; }
    CTaskInfo* GetScenarioTask() const override { return GetTask(AdvTask::Scenario); }
    CTaskInfo* GetDungeonTask() const override { return GetTask(AdvTask::Dungeon); }
    CTaskInfo* GetFieldMapTask() const override { return GetTask(AdvTask::FieldMap); }

    TaskSlot& Slot(AdvTask task) { return m_tasks.at(static_cast<std::size_t>(task)); }
    /// Null while it doesn't exist.
    CTaskInfo* GetTask(AdvTask task) const { return m_tasks.at(static_cast<std::size_t>(task)); }

    CAdvSaveData record;  ///< What saves keep of the adventure itself.

    bool byMouse = false;            ///< The player's last command came from the mouse. Screens read and set it.
    bool eventDone = false;          ///< A script of the dungeon has ended. The dungeon clears it.
    bool autoWaitOff = false;        ///< The dungeon lets text pass without waiting.
    bool dungeonNormalText = false;  ///< The player turns the pages in the dungeon, too.

    /// A scene is shown again from the extras: nothing can be saved, and its end leads back there.
    bool IsRecollection() const { return m_isRecollection; }
    /// A part that a command has opened still runs; the command waits until it has ended.
    bool IsBusy() const { return m_isBusy; }

    // The message window. In the dungeon it is there only while somebody speaks, and in battles never.

    CTaskInfo* GetWindow() const { return GetTask(AdvTask::Window); }
    HRESULT ShowWindow(bool animate);
    HRESULT HideWindow(bool animate);
    bool IsWindowMoving() const;
    void StopWindowMotion();
    void ClearWindowText();
    /// Without decoration, if the player wants that while texts fly by.
    void SetWindowPlain(bool plain);
    /// Clears the page, and what the window shows of it.
    HRESULT ClearAllText();
    /// The page, and the window if there is one, take the skin's look, measures and place.
    HRESULT SetWindowSkin(std::u16string_view skin);

    // The wait icon, and how long automatic reading leaves a page.

    void SetTextEndKind(TextEndKind kind) { m_textEnd = kind; }
    /// With `on` there is an icon even when it has nothing special to tell.
    void SetWaitIconOnEmpty(bool on) { m_waitIconOnEmpty = on; }
    /// The icon follows auto and skip mode, the key for fast-forwarding, and the text. Called in each frame of the
    /// story.
    HRESULT UpdateWaitIcon();
    void HideWaitIcon();
    void StartAutoWait();

    // The system buttons, and what the player can do with them at any time.

    void EnableSystemTray();
    /// It is hidden until it is enabled again.
    void DisableSystemTray();
    /// Which buttons stay usable; see TrayButtons.
    void SetTrayBlockerHidden(std::uint32_t usable);
    std::uint32_t GetActionAvailability() const;  ///< TrayAvailability
    void SetActionFlag(CAdvSaveData::Flag flag, bool on);
    bool CanSaveNow() const;
    void KeepGame() const;
    /// This frame's input was for the system buttons.
    bool IsTrayButtonPressed();
    /// A menu or a screen opens as soon as the story waits for the player.
    bool IsActionWanted() const;
    /// Commands that wait for the player call this in each frame: it does what he wants of the system buttons. If
    /// `taken` is set, the command has to ignore all other input in this frame: a system button was used, or automatic
    /// reading still shows the page.
    HRESULT CheckSystemInput(bool& taken, bool keepModes = false);
    /// Such a command doesn't wait any more.
    void EndRest() { m_restFrames = 0; }
    void BeginStatusMenu();
    void BeginItemStorage();

    // The screen.

    /// False hides the panels, until the player wants them back.
    HRESULT SetUiVisible(bool visible);
    /// Ends theater and effects, and leaves neither figures nor text: whatever opens next is seen.
    HRESULT ClearStage();
    /// Makes an empty stage. Scripts show pictures in the dungeon and on the map, too.
    HRESULT NewStage();
    /// Makes the panels and a new stage.
    HRESULT CreateUi();
    void ReleaseUi();
    /// Gives back the video memory of what is hidden, while another screen needs it.
    HRESULT SuspendChildren();
    HRESULT ResumeChildren();
    /// A strength above 65535 counts as that. The duration is in milliseconds.
    HRESULT SetVibration(std::uint32_t motor, std::uint32_t strength, std::int32_t duration);

    // The 3D background and the theater (AdvScenes.cpp).

    /// Not yet visible.
    HRESULT Create3DObject(std::uint32_t drawPriority, std::u16string_view name);
    void Release3DObject();
    /// After a failure it has none.
    HRESULT Set3DObjectAnimation(std::u16string_view name, bool loops);
    void Clear3DObjectAnimation();
    // Both leave an empty stage, unless there is nothing to begin or to end.
    HRESULT BeginTheater();
    HRESULT EndTheater();

    // Other parts. The story goes on when they have ended.

    /// The player goes on in the dungeon or on the map: he sees it, whatever a script has left in front.
    HRESULT UncoverPart();
    /// Afterwards the story goes on at the label; without a file, in the running one.
    void StartDungeon(std::u16string_view file, std::u16string_view label);
    /// Drops the calls that an event of the dungeon has left open: the story only returns from its own.
    HRESULT ForgetEventCalls();
    void StartFieldMap();
    HRESULT SetFieldMapReturn(std::u16string_view file, std::u16string_view label);
    /// Though the player has chosen nothing. The script goes on when the story has its screen again.
    void CloseFieldMap();
    void StartShop(std::uint32_t mode);
    HRESULT StartBattle(const SBattleStart& start);
    /// The last one, with its outcome.
    const CBattleParam& GetBattle() const { return m_battleParam; }

    // The end of this adventure.

    void ReturnToTitle();
    HRESULT EndToLoadSlot(std::int32_t slot);
    // Back to a recovery point, for another try. E_NOT_FOUND, and the story goes on, when none was stored.
    HRESULT RetryFromRecoveryPoint3();      ///< With the party healed.
    HRESULT RevertToRecoveryPoint1State();  ///< What the player has got and done meanwhile stays.

private:
    // Starting (AdvWork.cpp).
    HRESULT StartScenario(const SAdvStartParam& start);
    HRESULT ResumeScenario();
    HRESULT StartAtLabel();
    HRESULT RestoreParamStack();
    HRESULT BeginFadeIn();
    static bool IsFromSave();
    STaskResult StepGiveUp(CTaskInfo& task);
    STaskResult StepLostLabel(CTaskInfo& task);
    STaskResult StepBuildScreen(CTaskInfo& task);
    STaskResult StepFadeIn(CTaskInfo& task);
    STaskResult StepRun(CTaskInfo& task);
    HRESULT RestoreGame();
    HRESULT RestoreText();
    HRESULT RestoreEffects();

    int OnMessage(CTaskInfo& task, int message, std::intptr_t param);
    HRESULT OnSaveRequest();
    int OnChildEvent(STaskEvent& event);
    int OnTrayNotify(SPanelEvent& event);
    void Want(std::int32_t action);

    // The panels (AdvPanels.cpp).
    HRESULT CreateSystemTray();
    void UpdateActionAvailability();
    HRESULT CreateWaitIcon();
    HRESULT CreateMessageWindow();
    HRESULT ApplyPageSkin();
    HRESULT SetWaitIcon(WaitIconState state);
    std::int32_t CalcAutoWait() const;

    // Scenes in space (AdvScenes.cpp).
    HRESULT Restore3DObject();
    void Remember3DObject();

    // What stops the story (AdvActions.cpp).
    void KeepAtRest();
    void PauseScript();
    void ResumeScript();
    STaskResult GoOn(CTaskInfo& task);
    void BeginAction(TaskProc firstStep);
    STaskResult StepHideWindows(CTaskInfo& task);
    STaskResult StepWindowsHidden(CTaskInfo& task);
    STaskResult StepSettings(CTaskInfo& task);
    STaskResult StepBackLog(CTaskInfo& task);
    /// Calls `open`, one of the functions below, as soon as no other screen is about to open.
    STaskResult OpenScreen(CTaskInfo& task, HRESULT (CTWork_Adventure::*open)(), TaskProc afterwards);
    HRESULT OpenSettings();
    HRESULT OpenBackLog();
    HRESULT OpenSaveWindow();
    HRESULT SaveQuickly();
    HRESULT AskQuickLoad();
    HRESULT OpenWholeStatusMenu();
    HRESULT OpenStorage();
    HRESULT OpenMenu(std::uint32_t flags, std::u16string_view closingQuestion);
    STaskResult StepSave(CTaskInfo& task);
    STaskResult StepLoad(CTaskInfo& task);
    STaskResult StepSaveWindow(CTaskInfo& task);
    STaskResult StepSaveWindowClosed(CTaskInfo& task);
    STaskResult StepCaptureForQuickSave(CTaskInfo& task);
    STaskResult StepQuickSave(CTaskInfo& task);
    STaskResult StepQuickLoadQuery(CTaskInfo& task);
    STaskResult StepQuickLoadAnswer(CTaskInfo& task);
    STaskResult StepStatusMenu(CTaskInfo& task);
    STaskResult StepItemStorage(CTaskInfo& task);
    STaskResult StepStatusMenuClosed(CTaskInfo& task);
    STaskResult StepGoOn(CTaskInfo& task) { return GoOn(task); }

    void ChooseFromMenu(std::int32_t item);
    HRESULT AskTitle();
    STaskResult StepTitleQuery(CTaskInfo& task);
    STaskResult StepTitleQueryAnswer(CTaskInfo& task);

    // Other parts (AdvChildParts.cpp).
    int OnDungeonRequest(const DungeonParentRequest& request);
    HRESULT OpenTalk();
    HRESULT ClearTalk();
    HRESULT OnFieldMapRequest(const FieldMapParentRequest& request);
    HRESULT GoToPlace(const FieldMapParentRequest& request);
    HRESULT EndPlay(std::int32_t slot);
    HRESULT ClearForPart();
    HRESULT ReturnFromPart();
    HRESULT LeaveDungeon();
    STaskResult StepShop(CTaskInfo& task);
    STaskResult StepShopRunning(CTaskInfo& task);
    STaskResult StepDungeon(CTaskInfo& task);
    STaskResult StepDungeonRunning(CTaskInfo& task);
    STaskResult StepFieldMap(CTaskInfo& task);
    STaskResult StepFieldMapOpening(CTaskInfo& task);
    STaskResult StepFieldMapRunning(CTaskInfo& task);

    // Battles (AdvBattle.cpp).
    HRESULT SetupBattle(const SBattleStart& start);
    HRESULT ReleaseGuests();
    STaskResult StepBattle(CTaskInfo& task);
    STaskResult StepBattleOpening(CTaskInfo& task);
    STaskResult StepBattleRunning(CTaskInfo& task);
    HRESULT LeaveBattle();

    // The end (AdvEnd.cpp).
    HRESULT CoverBlack();
    HRESULT FadeOut();
    STaskResult End(CTaskInfo& task, std::int32_t kind, std::uint32_t slot = 0);
    STaskResult StepLoadSlot(CTaskInfo& task);
    STaskResult StepLoadSlotAfterFade(CTaskInfo& task);
    STaskResult StepToTitle(CTaskInfo& task);
    STaskResult StepTitleAfterFade(CTaskInfo& task);
    STaskResult StepRestart(CTaskInfo& task);
    void Restart();

    /// For the pictures that are there at the same time: a place and a colour in front of all take one each, a figure
    /// half of one.
    static constexpr std::uint32_t StoryPages = 6;
    static constexpr std::u16string_view StandardSkin = u"Normal";
    static constexpr std::uint32_t FadePriority = 0x8FFFFFFF;

    CTaskInfo* m_task = nullptr;
    std::array<TaskSlot, static_cast<std::size_t>(AdvTask::Count)> m_tasks;
    CPadVibration m_vibration;

    bool m_isRecollection = false;
    bool m_isBusy = true;
    bool m_isTrayEnabled = false;
    std::int32_t m_wanted = TrayCode::None;  ///< What the player has asked for last, at the time below.
    std::uint32_t m_wantedAt = 0;
    std::uint32_t m_restFrames = 0;  ///< For how long the story has waited for the player.

    TextEndKind m_textEnd = TextEndKind::None;
    bool m_waitIconOnEmpty = false;
    std::optional<std::array<bool, 4>> m_hiddenPanels;  ///< While the stage is seen alone: which of them come back.

    std::int32_t m_answer = 0;
    SSaveDataWindowParam m_saveWindow;
    SStatusMenuResult m_statusMenuResult;
    std::uint32_t m_shopMode = 0;
    std::uint32_t m_slotToLoad = 0;
    CBattleParam m_battleParam;
    CCharInfo* m_partner = nullptr;  ///< Fights only in this battle.
};
