// Commands that change variables. They take no time: the script goes on in the same frame.
#include "scenariocontrol/ScriptMath.h"

#include "app/CrtRand.h"
#include "app/Log.h"
#include "scenariocontrol/ScriptSharedCommands.h"
#include "scenariocontrol/WrappedMath.h"

void ScriptSet(std::int32_t& target, std::int32_t value) {
    target = value;
}
void ScriptAdd(std::int32_t& target, std::int32_t value) {
    target = WrapAdd(target, value);
}
void ScriptSubtract(std::int32_t& target, std::int32_t value) {
    target = WrapSubtract(target, value);
}
void ScriptMultiply(std::int32_t& target, std::int32_t value) {
    target = WrapMultiply(target, value);
}
void ScriptDivide(std::int32_t& target, std::int32_t value) {
    if (value == 0) {
        LogPrint(Here(), LogType::Error, u"a script divides by 0");
    } else {
        // The smallest number divided by -1 doesn't fit into 32 bits.
        target = value == -1 ? WrapSubtract(0, target) : target / value;
    }
}
void ScriptAnd(std::int32_t& target, std::int32_t value) {
    target &= value;
}
void ScriptOr(std::int32_t& target, std::int32_t value) {
    target |= value;
}
void ScriptXor(std::int32_t& target, std::int32_t value) {
    target ^= value;
}

namespace {

constexpr std::uint32_t Bits(std::int32_t value) {
    return static_cast<std::uint32_t>(value);
}

template <ScriptOperator Apply>
constexpr auto Change = ScriptChange<ScriptCall, Apply>;

/// "rv" chooses the operand, from 1 on; without such an operand the target stays.
template <ScriptOperator Apply>
HRESULT ChangeByRv(ScriptCall& call, std::int32_t& target, CParamCtrl3& arguments) {
    const std::int32_t* const rv = ScenarioFindVariable(ScenarioResultName);
    if (!rv) {
        return LogFail(E_FAIL);
    }
    if (*rv >= 1 && Bits(*rv) < arguments.Count()) {
        const std::optional<std::int32_t> value = arguments.GetInt(Bits(*rv));
        if (!value) {
            return LogFail(E_FAIL);
        }
        Apply(target, *value);
    }
    return call.Next();
}

constexpr std::int32_t BitsPerValue = 32;
constexpr std::int32_t ArraySizeLimit = 1000;

/// Bits in an array of `size` variables.
class BitArray {
public:
    BitArray(VariableArray variables, std::int32_t size) {
        if (size >= 1 && size <= ArraySizeLimit && Bits(size) <= variables.values.size()) {
            m_values = variables.values.first(Bits(size));
        }
    }

    bool Has(std::int32_t bit) const { return bit >= 0 && Bits(bit / BitsPerValue) < m_values.size(); }
    bool Test(std::int32_t bit) const { return (Bits(m_values[Bits(bit / BitsPerValue)]) & Mask(bit)) != 0; }
    void Put(std::int32_t bit, bool on) {
        std::int32_t& value = m_values[Bits(bit / BitsPerValue)];
        value = static_cast<std::int32_t>(on ? Bits(value) | Mask(bit) : Bits(value) & ~Mask(bit));
    }
    /// The array lies within its store, and all bits within the array.
    bool Covers(std::span<const std::int32_t> bits) const {
        return !m_values.empty() && std::ranges::all_of(bits, [this](std::int32_t bit) { return Has(bit); });
    }

private:
    static std::uint32_t Mask(std::int32_t bit) { return 1u << (bit % BitsPerValue); }

    std::span<std::int32_t> m_values;
};

template <bool On>
HRESULT PutBits(ScriptCall& call, std::int32_t size, VariableArray variables, const NumberList& bits) {
    BitArray array(variables, size);
    if (!array.Covers(bits.numbers)) {
        return LogFail(E_FAIL);
    }
    for (const std::int32_t bit : bits.numbers) {
        array.Put(bit, On);
    }
    return call.Next();
}

/// "rv" takes the value when the test holds.
template <bool All>
HRESULT TestBits(ScriptCall& call, std::int32_t size, std::int32_t value, VariableArray variables,
                 const NumberList& bits) {
    const BitArray array(variables, size);
    if (!array.Covers(bits.numbers)) {
        return LogFail(E_FAIL);
    }
    const auto isSet = [&](std::int32_t bit) { return array.Test(bit); };
    const bool holds = All ? std::ranges::all_of(bits.numbers, isSet) : std::ranges::any_of(bits.numbers, isSet);
    TRY(holds ? ScenarioSetResult(value) : S_OK);
    return call.Next();
}

/// "rv" becomes a random number below n.
HRESULT Random(ScriptCall& call, std::int32_t n) {
    TRY(ScenarioSetResult(n == 0 ? 0 : CrtRand() % n));
    return call.Next();
}

constexpr ScriptCommand Commands[] = {
    Command<Change<ScriptSet>>(33, "set"),
    Command<Change<ScriptAdd>>(34, "add"),
    Command<Change<ScriptSubtract>>(35, "subtract"),
    Command<Change<ScriptMultiply>>(36, "multiply"),
    Command<Change<ScriptDivide>>(37, "divide"),
    Command<Change<ScriptAnd>>(38, "and"),
    Command<Change<ScriptOr>>(39, "or"),
    Command<Change<ScriptXor>>(40, "xor"),
    Command<ChangeByRv<ScriptSet>>(41, "set-by-rv"),
    Command<ChangeByRv<ScriptAdd>>(42, "add-by-rv"),
    Command<ChangeByRv<ScriptSubtract>>(43, "subtract-by-rv"),
    Command<ChangeByRv<ScriptMultiply>>(44, "multiply-by-rv"),
    Command<ChangeByRv<ScriptDivide>>(45, "divide-by-rv"),
    Command<ChangeByRv<ScriptAnd>>(46, "and-by-rv"),
    Command<ChangeByRv<ScriptOr>>(47, "or-by-rv"),
    Command<ChangeByRv<ScriptXor>>(48, "xor-by-rv"),
    Command<PutBits<true>>(49, "set-bits"),
    Command<PutBits<false>>(50, "clear-bits"),
    Command<TestBits<true>>(51, "test-all-bits"),
    Command<TestBits<false>>(52, "test-any-bit"),
    Command<Random>(53, "random"),
};

}  // namespace

std::span<const ScriptCommand> ScriptMathCommands() {
    return Commands;
}
