// What the program calls in the game at fixed points: at start-up and shutdown, and when a game begins, is loaded or
// ends.
#pragma once

#include <cstdint>

#include "base/Result.h"

class CTaskInfo;
class IThreadJobHandlerInterface;

/// A game overrides those for which it has something to do.
class CGame {
public:
    virtual ~CGame() = default;

    /// In the first step of the first task, before anything is loaded in the background.
    virtual HRESULT InitOnMainThread() { return S_OK; }
    /// Last stage of the start-up job, on the job thread. Looks at IsCancelRequested between its own stages and then
    /// answers E_CANCELLED.
    virtual HRESULT InitOnJobThread(IThreadJobHandlerInterface& /*handler*/) { return S_OK; }
    /// The last call into the game, right after ReleaseSaveData.
    virtual void Terminate() {}

    virtual HRESULT SetupSaveData() { return S_OK; }  ///< First of all when a game is started.
    virtual void ReleaseSaveData() {}                 ///< At shutdown.
    virtual HRESULT ResetSaveData() { return S_OK; }  ///< After the game state was cleared.
    /// When the story has been played to its end, before the player may save that.
    virtual HRESULT OnGameClear(CTaskInfo& /*scriptTask*/) { return S_OK; }
    /// After a slot was loaded; 0 when an adventure restarts itself.
    virtual HRESULT RestoreSaveData(int /*slot*/) { return S_OK; }
    /// When a game starts, or its save can't be loaded: forgets the place where it was to begin.
    virtual HRESULT ClearRestoreInfo() { return S_OK; }
    virtual void OnAdventureEnd() {}  ///< When play moves on to another part.
};

/// Set by the program's entry before anything else runs.
extern CGame* TheGame;
