// The script by which a battle, a side or a character acts. Whoever runs it names a label; it then runs until it ends
// or waits. Scripts of battles share their variables with the story's.
//
// BattleCall.h is for those who write commands.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Result.h"
#include "scenariocontrol/ParamAccess3.h"
#include "scenariocontrol/ScenarioFile.h"

class CTaskInfo;
class CWork_Battle;
struct BattleCall;
struct ScriptForm;
struct ScriptPlace;

class CBattleScript {
public:
    /// NAME.bin in "bscp.arc". After a failure the script is the one that it was.
    HRESULT Load(std::u16string_view name);
    void Release();

    bool HasLabel(std::u16string_view label);
    /// Without a label it goes on where it waits. S_FALSE while it waits. A label that is missing is only a line in the
    /// log, and a script that couldn't be loaded has none.
    HRESULT Run(CTaskInfo& task, CWork_Battle& work, std::u16string_view label);
    /// What it waits for is forgotten.
    void Stop() { m_run = {}; }
    /// Runs the label to its end at once, whatever the script is doing: it then goes on, or waits on, where it was.
    /// Text doesn't wait there, and what waits for the player ends the run.
    HRESULT RunToEnd(CTaskInfo& task, CWork_Battle& work, std::u16string_view label);

private:
    friend BattleCall;
    using Handler = HRESULT (*)(BattleCall& call);
    static constexpr std::u16string_view Archive = u"bscp.arc";

    struct SCaller {
        std::u16string file;
        std::u16string returnLabel;
    };
    /// How far a label has come, with all that it takes to go on.
    struct SRun {
        CScenarioFile files{Archive};
        std::u16string file{};
        CParamAccess3 access{};
        SScenarioRecord command{};
        Handler handler = nullptr;  ///< The command's.
        bool isAtEnd = false;       ///< It ran off the end of its file.
        std::vector<SCaller> callers{};
        std::int32_t switchValue = 0;
        std::function<HRESULT()> wait{};  ///< S_FALSE while it still waits.
        bool hasWaited = false;           ///< `wait` has said once that it still waits.
    };

    HRESULT Step(CTaskInfo& task, CWork_Battle& work);
    HRESULT RunCommands(CTaskInfo& task, CWork_Battle& work);
    /// A mistake of the script ends its label; the battle goes on.
    HRESULT ReportStopped(HRESULT hr, std::u16string_view label) const;

    // Moves of the cursor.
    HRESULT OpenFile(std::u16string_view name);
    HRESULT Dispatch();
    HRESULT Advance(std::size_t records);
    /// Without a file the label lies in the running one.
    HRESULT Jump(const ScriptPlace& place);
    HRESULT Call(const ScriptPlace& place, const std::u16string& returnLabel);
    HRESULT Return();

    std::u16string m_name;
    CScenarioFile m_own;  ///< Of that name: each run begins there.
    SRun m_run;
};
