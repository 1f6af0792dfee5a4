// What the actors of the theater do, one thing after the other: a script with commands of its own, which the theater
// runs in each frame until it waits. ScriptCommand.h tells how commands are made.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

#include "savecontrol/ScenarioVariable.h"
#include "scenariocontrol/ScenarioFile.h"
#include "scenariocontrol/ScriptCommandTable.h"

class CAdvTheaterPlayer;
class CAdvTheaterScript;

/// What a command's handler is called with. It returns what one of the functions gives.
struct TheaterCall {
    static constexpr bool MayEndEarly = false;

    CAdvTheaterPlayer& player;
    CAdvTheaterScript& script;
    bool runAgain = false;

    /// The command is done; the next one runs in this frame.
    HRESULT Next();
    /// The command is done once this gives S_OK instead of S_FALSE; it is asked every frame from the next one on.
    HRESULT WaitUntil(std::function<HRESULT()> poll);
    /// The script ends here.
    HRESULT End();

    CParamAccess3& Access() const;
    /// Tells the script's author what is wrong with the command.
    template <typename... Args>
    void ReportMistake(const SSourceLocation& where, std::u16string_view format, const Args&... args) const {
        DebugErrorBox(where, DataFault::Error, DescribePlace(), format, args...);
    }

private:
    std::u16string DescribePlace() const;
};

class CAdvTheaterScript {
public:
    using CommandTable = CScriptTable<TheaterCall>;

    /// NAME.bin, where the story's scripts are. After a failure no script runs.
    HRESULT Load(std::u16string_view name);
    void Reset();
    /// What a command can't do is reported, and the next one follows.
    void Run(CAdvTheaterPlayer& player);
    bool IsRunning() const { return m_isRunning; }

private:
    friend TheaterCall;

    void DispatchCommand();
    void NextCommand();

    CScenarioFile m_files;
    std::u16string m_name;
    CScenarioVariable m_global, m_local;
    CParamAccess3 m_access;
    CommandTable::Handler m_handler = nullptr;  // null for a command that must not be used
    std::uint32_t m_offset = 0;                 // of the command
    std::function<HRESULT()> m_wait;
    bool m_isRunning = false;
};

/// By ids; the assembler needs it, too.
const CAdvTheaterScript::CommandTable& GetTheaterCommandTable();
