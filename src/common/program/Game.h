// What the program's frame calls in the game at its fixed points.
#pragma once

#include <cstdint>

#include "base/Result.h"

class CTaskInfo;
class IThreadJobHandlerInterface;

/// A game overrides what it has something to do for.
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

    virtual HRESULT SetupSaveData() { return S_OK; }                         ///< First of all when a game is started.
    virtual void ReleaseSaveData() {}                                        ///< At shutdown.
    virtual HRESULT ResetSaveData() { return S_OK; }                         ///< After the game state was cleared.
    virtual HRESULT OnGameClear(CTaskInfo& /*scriptTask*/) { return S_OK; }  ///< Before the clear record may be saved.
    /// After a slot was loaded; 0 when an adventure restarts itself.
    virtual HRESULT RestoreSaveData(int /*slot*/) { return S_OK; }
    virtual HRESULT ClearRestoreInfo() { return S_OK; }  ///< When an adventure starts.
    virtual void OnAdventureEnd() {}                     ///< When play moves on to another part.
};

/// Set by the program's entry before anything else runs.
extern CGame* TheGame;
