// What a command's handler is called with, and the ways in which a command ends or waits.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "app/Log.h"
#include "base/Result.h"
#include "tasksystem/TaskInfo.h"

class CParamAccess3;
class CTWork_Scenario;
struct ScriptCall;
struct SScenarioRecord;
struct ScriptForm;
struct ScriptPlace;

/// A failure is reported as a mistake of the script, and the story goes on with the next command.
using ScriptHandler = HRESULT (*)(ScriptCall& call);

/// Base of what a waiting command leaves on the interpreter. It is deleted when the next command starts, or when
/// another item takes its place.
class IScriptCommandWork {
public:
    virtual ~IScriptCommandWork() = default;
};

/// When the command behind a wait begins.
enum class AfterWait : std::uint8_t { SameFrame, NextFrame };

struct ScriptCall {
    static constexpr bool MayEndEarly = false;

    CTaskInfo& task;  ///< The interpreter's.
    CTWork_Scenario& work;
    bool runAgain = false;     ///< Whether the next handler runs in this frame already.
    bool inputIsUsed = false;  ///< What the player did in this frame has had its effect: it cuts nothing else short.

    // A handler returns what one of these gives.

    /// The command is done; the next one runs in this frame.
    HRESULT Next();
    /// The command is done; the next one runs in the next frame.
    HRESULT NextFrame();
    /// The cursor was moved, by a jump or a call: the script goes on there in this frame.
    HRESULT GoOnAtCursor();
    /// Jumps to the place or calls it, as the form says. When there is no such place, the next command runs.
    HRESULT GoTo(const ScriptPlace& place, const ScriptForm& form);
    /// The command waits: the handler is asked every frame from the next one on, and ends the command itself.
    HRESULT Wait(ScriptHandler poll);
    HRESULT Wait(std::unique_ptr<IScriptCommandWork> item, ScriptHandler poll);
    /// The command waits until this is true; it is asked every frame from the next one on.
    HRESULT WaitUntil(std::function<bool()> done, AfterWait next = AfterWait::SameFrame);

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

    /// Tells the script's author in log and terminal what is wrong with the command, with the script's name and the
    /// command's line: call.ReportMistake(Here(), u"...%u", value). The story goes on without the effect.
    template <typename... Args>
    void ReportMistake(const SSourceLocation& where, std::u16string_view format, const Args&... args) const {
        const std::array<FormatArg, sizeof...(Args)> list{FormatArg(args)...};
        ReportMistakeV(where, format, list);
    }

    CParamAccess3& Access() const;
    void CheckSkip();

private:
    void ReportMistakeV(const SSourceLocation& where, std::u16string_view format,
                        std::span<const FormatArg> args) const;
    IScriptCommandWork* PendingItem() const;
    ITaskWork* Owner() const;
    HRESULT LogWrongPending() const;  ///< E_POINTER without an item, E_WRONG_TYPE for another one.
    HRESULT LogNoOwner() const;
};
