#include "scenariocontrol/ScriptStd.h"

#include "app/FrameTimer.h"
#include "app/Log.h"
#include "savecontrol/LocalSaveData.h"
#include "scenariocontrol/ScenarioFlow.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioTask.h"
#include "scenariocontrol/ScenarioVariables.h"
#include "text/Text.h"

namespace {

using OptionalFile = const std::optional<std::u16string>&;

HRESULT Nop(ScriptCall& call) {
    return call.Next();
}

/// The rest of the script runs from the next frame on.
HRESULT Yield(ScriptCall& call) {
    return call.NextFrame();
}

HRESULT IgnoreTwo(ScriptCall& call, std::int32_t, const std::u16string&) {
    return call.Next();
}
HRESULT IgnoreAll(ScriptCall& call, CParamCtrl3&) {
    return call.Next();
}

/// Lasts its time, unless it may be skipped and the player does.
HRESULT Wait(ScriptCall& call, std::int32_t milliseconds, bool skippable) {
    if (!skippable) {
        SetSkipState(false);
    }
    return call.WaitUntil([left = std::max(milliseconds, 0), skippable]() mutable {
        const bool skipped = ScenarioCheckSkip();
        left -= static_cast<std::int32_t>(TheFrameTimer.GetElapsed());
        return left <= 0 || (skippable && skipped);
    });
}

HRESULT GoTo(ScriptCall& call, HRESULT moved) {
    return Failed(moved) ? moved : call.GoOnAtCursor();
}

HRESULT Jump(ScriptCall& call, const std::u16string& label, OptionalFile file) {
    return GoTo(call, ScenarioJump(&call.task, file.value_or(u""), label));
}

HRESULT CallFunction(ScriptCall& call) {
    ScenarioCheckSkip();
    return GoTo(call, ScenarioCallFunction(&call.task));
}

HRESULT Return(ScriptCall& call) {
    const HRESULT hr = ScenarioReturn(&call.task);
    call.runAgain = Succeeded(hr);
    return hr;
}

/// What a branch does: the value in its command's record.
enum class BranchForm : std::int32_t { Jump = 1, Call = 2 };

/// Where a branch leads; the return label is the argument behind the file.
struct Target {
    std::u16string label;
    std::u16string file;
};

HRESULT Branch(ScriptCall& call, RecordValue form, const Target& target, const std::string* returnLabel) {
    if (form.value == static_cast<std::int32_t>(BranchForm::Jump)) {
        return GoTo(call, ScenarioJump(&call.task, target.file, target.label));
    }
    if (form.value != static_cast<std::int32_t>(BranchForm::Call) || !returnLabel) {
        return LogFail(E_FAIL);
    }
    return GoTo(call, ScenarioCall(&call.task, target.file, target.label, MbToWide(*returnLabel)));
}

bool IsBranchForm(RecordValue form) {
    return form.value == static_cast<std::int32_t>(BranchForm::Jump) ||
           form.value == static_cast<std::int32_t>(BranchForm::Call);
}

HRESULT BranchIf(ScriptCall& call, bool condition, RecordValue form, const Target& target,
                 const std::string* returnLabel) {
    if (!IsBranchForm(form)) {
        return LogFail(E_FAIL);
    }
    return condition ? Branch(call, form, target, returnLabel) : call.Next();
}

template <typename Compare>
HRESULT If(ScriptCall& call, RecordValue form, std::int32_t a, std::int32_t b, const std::u16string& label,
           OptionalFile file, CParamCtrl3& arguments) {
    constexpr std::size_t ReturnLabel = 4;
    return BranchIf(call, Compare()(a, b), form, {label, file.value_or(u"")}, arguments.GetString(ReturnLabel));
}

HRESULT IfRv(ScriptCall& call, RecordValue form, std::int32_t value, const std::u16string& label, OptionalFile file,
             CParamCtrl3& arguments) {
    constexpr std::size_t ReturnLabel = 3;
    const std::int32_t* const rv = ScenarioFindVariable(ScenarioResultName);
    if (!rv) {
        return LogFail(E_FAIL);
    }
    return BranchIf(call, *rv == value, form, {label, file.value_or(u"")}, arguments.GetString(ReturnLabel));
}

HRESULT CallLabel(ScriptCall& call, RecordValue form, const std::u16string& returnLabel, const std::u16string& label,
                  OptionalFile file) {
    if (form.value != static_cast<std::int32_t>(BranchForm::Call)) {
        return LogFail(E_FAIL);
    }
    return GoTo(call, ScenarioCall(&call.task, file.value_or(u""), label, returnLabel));
}

/// The value, the default's label and file, then the cases of three arguments each: value, label, file.
HRESULT Switch(ScriptCall& call, RecordValue form, std::int32_t value, CParamCtrl3& arguments) {
    constexpr std::size_t FirstCase = 3, CaseSize = 3;
    const std::size_t behindCases =
        arguments.Count() - (form.value == static_cast<std::int32_t>(BranchForm::Call) ? 1 : 0);
    std::size_t label = 1;
    for (std::size_t at = FirstCase; at + CaseSize <= behindCases; at += CaseSize) {
        const std::optional<std::int32_t> caseValue = arguments.GetInt(at);
        if (!caseValue) {
            return LogFail(E_FAIL);
        }
        if (*caseValue == value) {
            label = at + 1;
            break;
        }
    }
    const std::string* const chosen = arguments.GetString(label);
    if (behindCases < FirstCase || !chosen) {
        return LogFail(E_FAIL);
    }
    const std::string* const file = arguments.GetString(label + 1);
    return Branch(call, form, {MbToWide(*chosen), file ? MbToWide(*file) : std::u16string()},
                  arguments.GetString(behindCases));
}

constexpr ScriptCommand Commands[] = {
    Command<Nop>(0),
    // Argument records that a command left standing.
    Command<Nop, SkipCheck::No>(2),
    Command<Nop, SkipCheck::No>(3),
    Command<Nop, SkipCheck::No>(4),
    Command<Nop, SkipCheck::No>(5),
    Command<Nop, SkipCheck::No>(6),
    Command<Nop, SkipCheck::No>(7),
    Command<Nop, SkipCheck::No>(8),
    Command<Nop, SkipCheck::No>(9),
    Command<Return>(10, "return"),
    Command<Nop, SkipCheck::No>(11, "nothing"),
    {12, "do", CallFunction, {}},
    Command<Jump>(13, "jump"),
    Command<IfRv>(14, "if rv"),
    Command<If<std::equal_to<>>>(15, "if =="),
    Command<If<std::not_equal_to<>>>(16, "if !="),
    Command<If<std::less<>>>(17, "if <"),
    Command<If<std::greater<>>>(18, "if >"),
    Command<If<std::less_equal<>>>(19, "if <="),
    Command<If<std::greater_equal<>>>(20, "if >="),
    {21, {}, ScenarioNotImplementedHandler, {}},
    Command<Switch>(22, "switch"),
    Command<CallLabel>(23, "call"),
    Command<IfRv>(24),
    Command<If<std::equal_to<>>>(25),
    Command<If<std::not_equal_to<>>>(26),
    Command<If<std::less<>>>(27),
    Command<If<std::greater<>>>(28),
    Command<If<std::less_equal<>>>(29),
    Command<If<std::greater_equal<>>>(30),
    {31, {}, ScenarioNotImplementedHandler, {}},
    Command<Switch>(32),
    Command<IgnoreTwo>(54),
    Command<Wait>(102, "wait"),
    Command<Yield>(103, "yield"),
    Command<IgnoreAll, SkipCheck::No>(344),
};

struct IdRange {
    std::uint16_t first;
    std::uint16_t last;
};
constexpr IdRange UnusedIds[] = {{176, 258}, {260, 268}, {273, 286}, {288, 293}, {297, 306},
                                 {308, 313}, {315, 317}, {319, 325}, {327, 331}};

constexpr std::size_t UnusedCount = [] {
    std::size_t count = 0;
    for (const IdRange& range : UnusedIds) {
        count += range.last - range.first + 1u;
    }
    return count;
}();

constexpr std::array<ScriptCommand, UnusedCount> UnusedCommands = [] {
    std::array<ScriptCommand, UnusedCount> commands{};
    std::size_t at = 0;
    for (const IdRange& range : UnusedIds) {
        for (std::uint16_t id = range.first; id <= range.last; ++id) {
            commands[at++] = Command<Nop>(id);
        }
    }
    return commands;
}();

}  // namespace

std::span<const ScriptCommand> ScriptStdCommands() {
    return Commands;
}
std::span<const ScriptCommand> ScriptUnusedCommands() {
    return UnusedCommands;
}
