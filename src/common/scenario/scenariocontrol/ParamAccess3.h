// Arguments of script commands: decoding, the values and variables they stand for, and the parameters of the script
// functions that are being called.
//
// Command handlers don't come here: ScriptCommand.h hands them their arguments as C++ parameters.
#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "files/File.h"
#include "savecontrol/SavePart.h"
#include "scenariocontrol/CdReader31.h"

class CScenarioVariable;

enum class ParamKind : std::uint16_t {  ///< Kinds of argument records.
    Record = 2,
    Pool = 3,
    Integer = 4,
    Text = 5,
    Variable = 6,
    Parameter = 7,      ///< A reference to a parameter of the running script function.
    ParameterCopy = 8,  ///< What was passed there.
    Storage = 9,        ///< A number in a place of its own, which the called function may change.
};

enum class ParamType : std::int32_t {  ///< Types of decoded arguments, as saves store them.
    Record = 1,
    Pool = 2,
    Integer = 3,
    Text = 4,
    Variable = 5,
    Parameter = 6,
    Storage = 7,
};

struct SParamItem {
    ParamType type = ParamType::Integer;
    std::int32_t value = 0;   ///< The number, variable id, parameter index or pool offset; of a record, its value.
    std::uint16_t count = 0;  ///< The record's own.
    std::string text{};       ///< Code page 950.
};

using SParamStackFactor = std::vector<SParamItem>;  ///< The decoded arguments of one command.
using ScriptParamStack =
    std::deque<SParamStackFactor>;  ///< The calls of script functions; the innermost is at the front.

class CParamAccess3 {
public:
    static constexpr std::uint32_t TextFollows = 0xFFFFFFFF;  ///< A text's offset: right behind the text before it.

    CCdReader31 cursor;  ///< On the current command; on its last argument once they are decoded.
    ScriptParamStack stack;
    /// The current command's, until the next one decodes its own: what they name stays valid while the command waits.
    SParamStackFactor arguments;

    /// Drops the parameter stack. Ids from `firstLocalId` on name local variables.
    HRESULT SetVariableStores(CScenarioVariable* global, CScenarioVariable* local, std::uint32_t firstLocalId);

    /// Decodes the next n records.
    HRESULT ParamSetup(SParamStackFactor& out, std::size_t n);
    /// The current command's arguments become the parameters of a script function.
    HRESULT PushParams();
    void PopParams();  ///< An empty stack is logged and stays.

    /// None for what holds no number, and for what lies outside its store.
    std::optional<std::int32_t> GetInt(SParamItem& item);
    /// Null when the argument is no text.
    const std::string* GetString(SParamItem& item);
    /// The variable or storage that the argument names, to be read and written. Null when it names none.
    std::int32_t* GetValuePtr(SParamItem& item);
    /// The same, with all variables that follow it in its store.
    std::span<std::int32_t> GetValues(SParamItem& item);

    // Saves.
    static void ClearParamStack(ScriptParamStack& stack) { stack.clear(); }
    static HRESULT CopyParamStackSafe(ScriptParamStack& to, const ScriptParamStack& from);
    static HRESULT Write(File& file, const ScriptParamStack& stack);
    static HRESULT Read(File& file, ScriptParamStack& stack);  ///< Appends. On failure the stack stays as it was.

private:
    HRESULT Decode(const SScenarioRecord& record, SParamItem& out);
    HRESULT DecodeText(const SScenarioRecord& record, SParamItem& out);
    HRESULT DecodeParameter(const SScenarioRecord& record, SParamItem& out);
    /// Follows references to parameters through the open calls. Null when they lead nowhere.
    SParamItem* Follow(SParamItem& item);
    std::span<std::int32_t> FindVariable(std::uint32_t id) const;

    CScenarioVariable* m_global = nullptr;
    CScenarioVariable* m_local = nullptr;
    std::uint32_t m_firstLocalId = 0;
};

inline constexpr SavePartKey<ScriptParamStack> ParamStackSavePart{SavePart::ParamStack};
/// At start-up.
void JoinParamStackSavePart();
