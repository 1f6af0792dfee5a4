// What a command's handler is called with, and the ways in which a command ends or waits.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "base/Result.h"
#include "tasksystem/TaskInfo.h"

class CParamAccess3;
class CTWork_Scenario;
struct ScriptCall;
struct SScenarioRecord;
struct ScriptForm;
struct ScriptPlace;

/// A failure stops the game with the exit error report.
using ScriptHandler = HRESULT (*)(ScriptCall& call);

/// Base of what a waiting command leaves on the interpreter. It is deleted when the next command starts, or when
/// another item takes its place.
class IScriptCommandWork {
public:
    virtual ~IScriptCommandWork() = default;
};

struct ScriptCall {
    static constexpr bool MayEndEarly = false;

    CTaskInfo& task;  ///< The interpreter's.
    CTWork_Scenario& work;
    bool runAgain = false;  ///< Whether the next handler runs in this frame already.

    // A handler returns what one of these gives.

    /// The command is done; the next one runs in this frame.
    HRESULT Next();
    /// The command is done; the next one runs in the next frame.
    HRESULT NextFrame();
    /// The cursor was moved, by a jump or a call: the script goes on there in this frame.
    HRESULT GoOnAtCursor();
    /// The script goes on there, or runs what is there and comes back.
    HRESULT GoTo(const ScriptPlace& place, const ScriptForm& form);
    /// The command waits: the handler is asked every frame from the next one on, and ends the command itself.
    HRESULT Wait(ScriptHandler poll);
    HRESULT Wait(std::unique_ptr<IScriptCommandWork> item, ScriptHandler poll);
    /// The command waits until this is true; it is asked every frame from the next one on.
    HRESULT WaitUntil(std::function<bool()> done);

    /// The item that this command left when it began to wait.
    template <typename T>
    HRESULT GetPending(T*& item) const {
        item = dynamic_cast<T*>(PendingItem());
        return item ? S_OK : LogWrongPending();
    }
    /// Whom the interpreter works for: the adventure.
    template <typename T>
    HRESULT GetOwner(T*& owner) const {
        owner = dynamic_cast<T*>(Owner());
        return owner ? S_OK : LogNoOwner();
    }

    CParamAccess3& Access() const;
    void CheckSkip();

private:
    IScriptCommandWork* PendingItem() const;
    ITaskWork* Owner() const;
    HRESULT LogWrongPending() const;  ///< E_POINTER without an item, E_WRONG_TYPE for another one.
    HRESULT LogNoOwner() const;
};
