// What the program's frame calls in the game at its fixed points.
#pragma once

#include <cstdint>

#include "base/Result.h"

class CTaskInfo;
class IThreadJobHandlerInterface;

class CGame {
public:
    virtual ~CGame() = default;

    /// In the first step of the first task, before anything is loaded in the background.
    virtual HRESULT InitOnMainThread() = 0;
    /// Last stage of the start-up job, on the job thread. Looks at IsCancelRequested between its own stages and then
    /// answers E_CANCELLED.
    virtual HRESULT InitOnJobThread(IThreadJobHandlerInterface& handler) = 0;
    /// The last call into the game, right after ReleaseSaveData.
    virtual void Terminate() = 0;

    virtual HRESULT SetupSaveData() = 0;                     ///< First of all when a game is started or restarted.
    virtual void ReleaseSaveData() = 0;                      ///< At shutdown.
    virtual HRESULT ResetSaveData() = 0;                     ///< After the game state was cleared.
    virtual HRESULT OnGameClear(CTaskInfo& scriptTask) = 0;  ///< Before the player may save the clear record.
    virtual HRESULT RestoreSaveData(int slot) = 0;  ///< After a slot was loaded; 0 when an adventure restarts itself.
    virtual HRESULT ClearRestoreInfo() = 0;         ///< When an adventure starts.
    virtual void OnAdventureEnd() = 0;              ///< When play moves on to another part.
};

/// Set by the program's entry before anything else runs.
extern CGame* TheGame;
