// How scripts of battles steer themselves, and their arithmetic. A block of cases runs from the first case with that
// value to the next "break"; a case without one goes on with the next case of the same value:
//
//     select nTurn
//     case 1
//         add nShouts, 1
//         break
//     case 2
//         jump shout
//     select-end
#include "app/CrtRand.h"
#include "battlescripthandler/BattleCommands.h"
#include "scenariocontrol/ScriptSharedCommands.h"

namespace {

HRESULT Nop(BattleCall& call) {
    return call.Next();
}

/// Only damaged scripts come to an argument as if it were a command.
HRESULT StopAtArgument(BattleCall& call) {
    LogFail(E_FAIL);
    return call.End();
}

HRESULT Return(BattleCall& call) {
    return call.Return();
}

HRESULT Select(BattleCall& call, std::int32_t value) {
    call.SwitchValue() = value;
    return call.SkipTo(true);
}
HRESULT Case(BattleCall& call, std::int32_t value) {
    return value == call.SwitchValue() ? call.Next() : call.SkipTo(true);
}
HRESULT Break(BattleCall& call) {
    return call.SkipTo(false);
}

/// From 0 on, below n.
HRESULT Random(BattleCall& call, std::int32_t& target, std::int32_t n) {
    target = n == 0 ? target : CrtRand() % n;
    return call.Next();
}

template <typename Compare>
constexpr auto If = ScriptIf<BattleCall, Compare>;
template <ScriptOperator Apply>
constexpr auto Change = ScriptChange<BattleCall, Apply>;

constexpr BattleCommand Commands[] = {
    Command<Nop>(0),
    Command<StopAtArgument>(2),
    Command<StopAtArgument>(3),
    Command<StopAtArgument>(4),
    Command<StopAtArgument>(5),
    Command<StopAtArgument>(6),
    Command<StopAtArgument>(7),
    Command<StopAtArgument>(8),
    Command<StopAtArgument>(9),
    LeavingCommand<Return>(10, "return"),
    LeavingCommand<ScriptJump<BattleCall>>(11, "jump"),
    Command<ScriptIfRv<BattleCall>>(12, "if rv"),
    Command<If<std::equal_to<>>>(13, "if =="),
    Command<If<std::not_equal_to<>>>(14, "if !="),
    Command<If<std::less<>>>(15, "if <"),
    Command<If<std::greater<>>>(16, "if >"),
    Command<If<std::less_equal<>>>(17, "if <="),
    Command<If<std::greater_equal<>>>(18, "if >="),
    Command<ScriptSwitch<BattleCall>>(19, "switch"),
    Command<ScriptCallLabel<BattleCall>>(20, "call"),
    Command<ScriptIfRv<BattleCall>>(21),
    Command<If<std::equal_to<>>>(22),
    Command<If<std::not_equal_to<>>>(23),
    Command<If<std::less<>>>(24),
    Command<If<std::greater<>>>(25),
    Command<If<std::less_equal<>>>(26),
    Command<If<std::greater_equal<>>>(27),
    Command<ScriptSwitch<BattleCall>>(28),
    Command<Change<ScriptSet>>(29, "set"),
    Command<Change<ScriptAdd>>(30, "add"),
    Command<Change<ScriptSubtract>>(31, "subtract"),
    Command<Change<ScriptMultiply>>(32, "multiply"),
    Command<Change<ScriptDivide>>(33, "divide"),
    Command<Change<ScriptAnd>>(34, "and"),
    Command<Change<ScriptOr>>(35, "or"),
    Command<Change<ScriptXor>>(36, "xor"),
    Command<Random>(37, "random"),
    Command<Select>(85, "select"),
    Command<Nop>(BattleCommandId::EndOfCases, "select-end"),
    Command<Case>(BattleCommandId::Case, "case"),
    Command<Break>(88, "break"),
};

}  // namespace

std::span<const BattleCommand> BattleFlowCommands() {
    return Commands;
}
