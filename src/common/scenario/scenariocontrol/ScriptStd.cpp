#include "scenariocontrol/ScriptStd.h"

#include "app/FrameTimer.h"
#include "app/Log.h"
#include "scenariocontrol/ScenarioFlow.h"
#include "scenariocontrol/ScenarioInput.h"
#include "scenariocontrol/ScenarioTask.h"
#include "scenariocontrol/ScriptSharedCommands.h"

namespace {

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

/// Lasts its time, even in skip mode, unless it may be skipped and an input does so.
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

HRESULT CallFunction(ScriptCall& call) {
    call.CheckSkip();
    TRY(ScenarioCallFunction(&call.task));
    return call.GoOnAtCursor();
}

HRESULT Return(ScriptCall& call) {
    const HRESULT hr = ScenarioReturn(&call.task);
    if (hr == E_NO_MORE_ITEMS) {
        call.ReportMistake(Here(), u"nothing was called that could be left");
        return call.Next();
    }
    call.runAgain = Succeeded(hr);
    return hr;
}

template <typename Compare>
constexpr auto If = ScriptIf<ScriptCall, Compare>;

constexpr ScriptCommand Commands[] = {
    Command<Nop>(0),
    // These are arguments (ParamKind): the script passes over those that the command before them didn't take.
    Command<Nop, SkipCheck::No>(2),
    Command<Nop, SkipCheck::No>(3),
    Command<Nop, SkipCheck::No>(4),
    Command<Nop, SkipCheck::No>(5),
    Command<Nop, SkipCheck::No>(6),
    Command<Nop, SkipCheck::No>(7),
    Command<Nop, SkipCheck::No>(8),
    Command<Nop, SkipCheck::No>(9),
    LeavingCommand<Return>(10, "return"),
    Command<Nop, SkipCheck::No>(11, "nothing"),
    {{.id = 12, .name = "do"}, CallFunction},
    LeavingCommand<ScriptJump<ScriptCall>>(13, "jump"),
    Command<ScriptIfRv<ScriptCall>>(14, "if rv"),
    Command<If<std::equal_to<>>>(15, "if =="),
    Command<If<std::not_equal_to<>>>(16, "if !="),
    Command<If<std::less<>>>(17, "if <"),
    Command<If<std::greater<>>>(18, "if >"),
    Command<If<std::less_equal<>>>(19, "if <="),
    Command<If<std::greater_equal<>>>(20, "if >="),
    {{.id = 21}, ScenarioNotImplementedHandler},
    Command<ScriptSwitch<ScriptCall>>(22, "switch"),
    Command<ScriptCallLabel<ScriptCall>>(23, "call"),
    Command<ScriptIfRv<ScriptCall>>(24),
    Command<If<std::equal_to<>>>(25),
    Command<If<std::not_equal_to<>>>(26),
    Command<If<std::less<>>>(27),
    Command<If<std::greater<>>>(28),
    Command<If<std::less_equal<>>>(29),
    Command<If<std::greater_equal<>>>(30),
    {{.id = 31}, ScenarioNotImplementedHandler},
    Command<ScriptSwitch<ScriptCall>>(32),
    Command<IgnoreTwo>(54),
    Command<Wait>(102, "wait"),
    Command<Yield>(103, "yield"),
    {{.id = 147}, nullptr},  // must not be used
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

HRESULT ScriptRefuse(ScriptCall& /*call*/) {
    return LogFail(E_NOTIMPL);
}
