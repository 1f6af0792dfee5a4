// The interpreter: a task that calls the current command's handler every frame. Handlers end their command, or wait,
// through their ScriptCall; the operations here are for those who start, move and interrupt the script from outside.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "scenariocontrol/ParamAccess3.h"
#include "scenariocontrol/ScenarioFile.h"
#include "scenariocontrol/ScriptCall.h"
#include "scenariocontrol/ScriptCommandTable.h"
#include "scenariocontrol/ScriptEffort.h"
#include "tasksystem/TaskInfo.h"
#include "tasksystem/TaskPriorities.h"

class CScenarioVariable;

inline constexpr std::uint32_t FirstLocalVariableId = 0x8000;

struct SScenarioTaskParam {
    TaskSlot* slot = nullptr;
    CTaskInfo* parent = nullptr;
    std::uint32_t movePriority = MovePriority::Scripts;
    CScenarioVariable* globalVariables = nullptr;
    CScenarioVariable* localVariables = nullptr;
    std::uint32_t firstLocalId = FirstLocalVariableId;
    const CScriptCommandTable* commands = nullptr;
    ITaskWork* owner = nullptr;  ///< For handlers that ask for it (GetOwner). Must outlive the interpreter.
};

class CTWork_Scenario : public ITaskWork {
public:
    CTWork_Scenario();

    CParamAccess3 access;  ///< The cursor, the variables and the parameters of the functions being called.

    const std::u16string& GetFileName() const { return m_fileName; }
    const Md5Digest& GetFileDigest() const { return m_digest; }
    std::uint32_t GetSourceLine() const { return 0; }  ///< Scripts carry no line numbers.

    ITaskWork* GetOwner() const { return m_owner; }
    void SetOwner(ITaskWork* owner) { m_owner = owner; }

    ScriptHandler GetHandler() const { return m_handler; }
    void SetHandler(ScriptHandler handler, ScriptHandler saved = nullptr);
    /// The saved handler becomes current; E_NO_MORE_ITEMS without one.
    HRESULT ResumeSavedHandler();

    IScriptCommandWork* GetPendingWork() const { return m_pending.get(); }
    void SetPendingWork(std::unique_ptr<IScriptCommandWork> item) { m_pending = std::move(item); }

    HRESULT SetVariableStores(CScenarioVariable* global, CScenarioVariable* local, std::uint32_t firstLocalId);
    void SetCommandTable(const CScriptCommandTable* commands);
    ScriptHandler GetCommandHandler(std::uint16_t id) const;

    /// At its beginning, or at the label. On failure the running file goes on.
    HRESULT OpenFile(std::u16string_view name, ScenarioLabelKind kind = ScenarioLabelKind::Entry,
                     std::u16string_view label = {});
    /// The handler of the command under the cursor becomes current.
    void DispatchCommand();
    /// The same, and the scene state learns where the script stands. Ends what the last command waited for.
    HRESULT DispatchCurrent();
    /// Ends the command; see ScenarioNextCommand.
    HRESULT NextCommand(bool* wrapped = nullptr, std::uint32_t extraCount = 0);
    void SeekSavedPosition();

    void BeginFrame() { m_effort.Begin(); }
    void CountMistake() { m_effort.AddMistake(); }
    HRESULT CheckEffort() const { return m_effort.Check(); }

private:
    CScenarioFile m_files;
    std::u16string m_fileName;
    Md5Digest m_digest{};
    ITaskWork* m_owner = nullptr;
    const CScriptCommandTable* m_commands = nullptr;
    ScriptHandler m_handler;
    ScriptHandler m_saved = nullptr;
    CScriptEffort m_effort;
    std::unique_ptr<IScriptCommandWork> m_pending;
};

/// Tells the interpreter's parent (TaskMsg_ChildEvent) that it has given the script up: the game would stand still.
struct SScriptNeverWaits : STaskEvent {
    std::u16string place;  ///< For the script's author.
};

/// A start of a file or a jump must follow before the task's next frame.
HRESULT ScenarioTaskCreate(const SScenarioTaskParam& param);

/// Ends the command and makes the next one current. `wrapped` tells whether the script ran off its end and begins
/// again. `extraCount` is the number of the command's arguments when nobody has decoded them: they are passed over.
HRESULT ScenarioNextCommand(CTaskInfo* task, bool* wrapped = nullptr, std::uint32_t extraCount = 0);
/// After a jump or a call: makes the command current that the cursor stands on.
HRESULT ScenarioDispatchCurrent(CTaskInfo* task);
/// Back to the position that the scene state holds.
HRESULT ScenarioSeekSavedPosition(CTaskInfo* task);

HRESULT ScenarioStartFileAtOffset(CTaskInfo* task, std::u16string_view file, std::uint32_t offset);
/// Without a label at its beginning.
HRESULT ScenarioStartFileAtLabel(CTaskInfo* task, std::u16string_view file, std::u16string_view label,
                                 ScenarioLabelKind kind = ScenarioLabelKind::Entry);

/// Whoever interrupts the script installs his own handler. When he is done, he installs ScenarioResumeHandler, with the
/// interrupted one as `saved`.
HRESULT ScenarioSetHandler(CTaskInfo* task, ScriptHandler handler, ScriptHandler saved = nullptr);
HRESULT ScenarioResumeHandler(ScriptCall& call);

/// Null on an error.
const Md5Digest* ScenarioGetFileDigest(CTaskInfo* task);
/// True when the running file differs from the one with this digest.
bool ScenarioCompareFileDigest(CTaskInfo* task, const Md5Digest& digest);

/// The handler before any start, and for ids that must not be used. It fails.
HRESULT ScenarioInvalidCommandHandler(ScriptCall& call);
/// Tells the player and goes on with the next command.
HRESULT ScenarioNotImplementedHandler(ScriptCall& call);
