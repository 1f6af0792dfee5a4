// The course of a battle: the steps of its top task. Each does one thing and names the next one, which runs in the same
// frame (GoOn), in the next one (GoOnLater), or as soon as all that it waits for has happened (Await):
//
//     HRESULT CBattleFlow::DeclareAction() {
//         TRY(...);
//         return Await({AreAnimationsReady, AreFadesDone}, &CBattleFlow::ExecuteAction);
//     }
//
// A failure ends the game. The files go by what happens: BattleStart, BattleTurns, BattleAi, BattlePhaseAct,
// BattleResolve, BattleReactions, BattleEnd; how it is shown is told by BattlePresentation.
#pragma once

#include <array>
#include <initializer_list>
#include <vector>

#include "BattlePlaneFilter.h"
#include "battlecommon/BattleCtrl.h"
#include "battlecommon/BattleObjects.h"
#include "battlecommon/BattleTask.h"

/// Everything that characters are to show soon is loaded.
bool BattleAreCharAnimsDone();

class CBattleFlow final : public CWork_Battle {
public:
    using Step = HRESULT (CBattleFlow::*)();
    using Wait = bool (CBattleFlow::*)();

    /// Of the running battle; null outside of one.
    static CBattleFlow* Find();

    explicit CBattleFlow(CTaskInfo& task) : m_task(task) {}

    STaskResult RunStep(CTaskInfo& task);
    static STaskResult Release(CTaskInfo& task);

    HRESULT Begin(CBattleParam& param);
    HRESULT Setup();

    // Answers to the events of animations and of the command menu (BattleEvent).
    HRESULT OnHit();
    HRESULT OnShowResults();
    HRESULT OnApplyEffect(POINT position);
    HRESULT OnSecondHit();
    HRESULT OnFlash();
    HRESULT ShowHud(bool show);
    HRESULT OnMenuEvent(const SBattleEvent& event);

private:
    HRESULT GoOn(Step step);
    HRESULT GoOnLater(Step step);
    HRESULT Await(std::initializer_list<Wait> waits, Step step);
    /// Nothing happens until somebody names a step.
    HRESULT Rest() { return GoOnLater(nullptr); }
    /// Runs a label of the common script. `closesWindow`: the message window goes afterwards.
    HRESULT RunLabel(std::u16string_view name, bool closesWindow, Step next);
    HRESULT StepLabel();
    HRESULT EndLabel();

    // What a step waits for.
    bool AreAnimationsReady() { return BattleAreCharAnimsDone(); }
    bool IsCharScriptDone();
    bool AreFadesDone() { return BattleAreFadesDone(); }
    bool IsPauseOver();
    bool IsVoiceOver();
    bool IsVoiceOrPauseOver();
    bool IsNextFrame();
    bool IsActorAtRest();
    bool IsActorIdle();
    bool IsTargetDone();
    bool AreNumbersDone();
    bool ArePosChangesDone();
    bool IsConclusionOver();
    bool IsInterruptOver();
    bool IsFumbleOver();
    bool IsResultOver();
    bool IsBannerOver();
    bool IsPhaseBannerOver();

    // Start (BattleStart.cpp).
    HRESULT SetupSide(std::int32_t side, bool align);
    void HideShadows(std::int32_t side);
    HRESULT CheckParam();
    HRESULT CheckSide(std::int32_t side);
    HRESULT MakePlanes();
    HRESULT MakeWindow();
    HRESULT LoadScript();
    HRESULT ChooseField();
    HRESULT MakeStage();
    HRESULT WaitForResources();
    HRESULT MakeLayers();
    HRESULT WaitForParty();
    HRESULT ShowCondition();
    HRESULT Greet();
    HRESULT WaitForRelease();
    HRESULT StepOpening();
    HRESULT MakeHud();

    // Turns (BattleTurns.cpp).
    HRESULT StartTurn();
    HRESULT ChoosePhase();
    HRESULT StartPhase();
    HRESULT EndTurn();
    HRESULT BeginActions();
    HRESULT ApplyAudienceShift(std::int32_t top);  ///< `top`: where the player is told.
    HRESULT PrepareCommands();
    HRESULT OpenMenu();
    HRESULT MenuOpened();
    HRESULT WaitForMenuKeys();
    HRESULT CloseMenu();
    HRESULT CommandsClosed();
    HRESULT TakeCommands();
    HRESULT CommandMenuOpened();
    HRESULT CommandMenuClosed();
    void TakeSideCommands(std::int32_t side);
    HRESULT ResetHudPlaces(bool isMenu);

    // The computer's side (BattleAi.cpp).
    HRESULT ChooseForAi(Step next);
    HRESULT ChangeAiFormation();
    HRESULT RunAiLabels();
    HRESULT ChooseAiActions();
    HRESULT ChooseAiAction(CBattleChar& character);

    // Actions (BattlePhaseAct.cpp).
    HRESULT TurnStartActions();
    HRESULT PhaseStartActions();
    HRESULT AttackActions();
    HRESULT PhaseEndActions();
    HRESULT EndActions();
    HRESULT StartAction();
    HRESULT CheckAction(Step next);
    HRESULT EnterActor();
    HRESULT FocusActor();
    HRESULT ShowBanner();
    HRESULT WaitForActor();
    HRESULT DeclareAction();
    HRESULT Declare();
    HRESULT ActionDeclared();
    HRESULT ExecuteAction();
    HRESULT ActionExecuted();
    HRESULT PlaySkill();
    HRESULT SkillShown();
    HRESULT SkillPlays();
    HRESULT SkillPlayed();
    HRESULT FinishAction();
    HRESULT CloseAction();
    HRESULT CancelAction();
    HRESULT CoverAfterAction(const CBattleChar* next);
    HRESULT ChangePositions();
    HRESULT ChangePosition(CBattleChar& character);
    HRESULT ForcePositions();
    HRESULT AfterAction();
    HRESULT EndSongs();
    HRESULT GoOnWithTiming();

    // What an action does (BattleResolve.cpp).
    HRESULT Resolve();
    HRESULT LeavePresented();
    HRESULT ResolveClips();
    HRESULT AnswerAction(CBattleChar& target);
    HRESULT ResolveAtOnce();
    HRESULT ShowHitKind();
    HRESULT HitReady();
    HRESULT ResolveHit();
    HRESULT PlayHit();
    HRESULT WaitForHit();
    HRESULT Conclude();
    HRESULT ShowResult();
    HRESULT CommentHit();
    HRESULT NumbersShown();
    HRESULT TargetState();
    HRESULT AfterHit();
    HRESULT TargetFalls();
    HRESULT TargetFallen();
    HRESULT TargetIsBack();
    HRESULT ApplyAction();
    HRESULT ShowHitResults(bool withNumbers);
    HRESULT AnimateBars(const SBattleActionResult& record, bool perEvent);
    HRESULT ShowActorNumber(const SBattleActionResult& record);
    HRESULT ShowPartyNumbers(const SBattleActionResult& shown);
    void MoveAnswerOn(CBattleChar& target);
    /// What the skill costs and does to those it hits, and how their guards change the audience.
    HRESULT ApplySkillAudience();

    // Reactions (BattleReactions.cpp).
    HRESULT AskAtDeclaration();
    HRESULT AskBeforeHit();
    HRESULT ShowDefence();
    HRESULT AskAtDefence();
    HRESULT DefenceChosen();
    HRESULT DefenceRefused();
    HRESULT AskAfterResult();
    HRESULT ReactionsAsked();
    HRESULT StartReactions();
    HRESULT ContinueChain();
    HRESULT ResumeAction();
    HRESULT DropAction(CBattleChar& character);
    HRESULT CutIn();
    HRESULT CutInDeclare();
    HRESULT CutInMoves();
    HRESULT CutInSkill();
    HRESULT CutInDone();
    Step m_afterReactions = nullptr;

    // How it is shown (BattlePresentation.cpp).
    std::u16string_view GetSkillLabel() const;
    std::u16string_view GetSpeechLabel() const;
    std::u16string_view GetAnswerLabel(CBattleChar& target) const;
    std::u16string_view GetHitKind() const;
    enum class Pass : std::uint8_t { Resolution, Preview };
    HRESULT ComputeResults(Pass pass);
    void FocusTarget();
    HRESULT UpdateAudience();
    HRESULT MoveAudience(std::int32_t approval, std::int32_t total, const AudienceShares& shares);
    HRESULT ShowSkillName(const CBattleChar& character, const CCharSkillData& skill);
    HRESULT SelectStage(bool presentedFirst);
    HRESULT PlaySideSong();
    HRESULT SetPhaseState();
    HRESULT WipeSide(PlaneState target);
    HRESULT StartAnimation(CBattleChar& character, BattleLayer layer);
    HRESULT ResumeAnimation(CBattleChar& character, BattleLayer layer);
    void RunCharLabel(CBattleChar& character, std::u16string_view name, bool ofPartner = true);
    void RunAnswer(CBattleChar& target, std::u16string_view name);

    // End (BattleEnd.cpp).
    HRESULT Win();
    HRESULT Lose();
    HRESULT Draw();
    HRESULT ForceEnd();
    HRESULT End(BattleResult result);
    HRESULT EndTasks();
    HRESULT ShowRewards();
    HRESULT EndPlanes();
    HRESULT Finish();
    void ComputeRewards();
    void ReturnMembers();

    CBattleCtrl& Ctrl() const { return TheBattleCtrl(); }
    CBattleParam& Param() const { return *GetBattleParam(); }
    CBattleChar* Actor() const { return Ctrl().chain.Current(); }
    CBattleChar* Target() const { return Ctrl().currentTarget; }
    bool IsPictureClear() const {
        return TCtrlChild_BattlePlaneFilter_GetState(BattleSlot::PlaneMiddle) == PlaneState::Clear;
    }

    CTaskInfo& m_task;
    Step m_step = nullptr;
    bool m_runsAgain = false;
    std::array<Wait, 6> m_waits{};
    std::size_t m_waitCount = 0, m_waitsDone = 0;
    Step m_afterLabel = nullptr;
    Step m_afterAi = nullptr;
    bool m_isLabelRunning = false;
    bool m_hasPassedFrame = false;
    std::array<bool, BattleSideCount> m_hasActed{};   ///< In this turn.
    std::array<bool, BattleSideCount> m_hasChosen{};  ///< The computer, in this turn.
    CBattleChar* m_presented = nullptr;               ///< Who is in the picture.
    std::vector<const CBattleChar*> m_prepared;       ///< Whose action has had the effects that come before its hit.
};

/// Plays the track and fades out all other music. Below 1 it only fades out. What can't be played is only logged.
void BattlePlayBgm(std::int32_t track);
/// Before the next action: the displays of both sides forget what they have previewed.
void BattleRefreshCockpits();
/// Begins to load the clips that are queued for the character, if there are any. BattleResumeCharAnim plays them.
HRESULT BattleStartCharAnimTask(CTaskInfo& battle, CBattleChar& character, BattleLayer layer);
HRESULT BattleResumeCharAnim(CBattleChar& character, BattleLayer layer);
