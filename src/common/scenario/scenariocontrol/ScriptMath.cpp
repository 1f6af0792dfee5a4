// Commands that change variables. They take no time: the script goes on in the same frame.
#include "scenariocontrol/ScriptMath.h"

#include <climits>

#include "app/CrtRand.h"
#include "app/Log.h"
#include "scenariocontrol/ScenarioVariables.h"

namespace {

/// Arithmetic wraps, so it is done without signs.
constexpr std::int32_t Wrap(std::uint32_t value) {
    return static_cast<std::int32_t>(value);
}
constexpr std::uint32_t Bits(std::int32_t value) {
    return static_cast<std::uint32_t>(value);
}

void Set(std::int32_t& target, std::int32_t value) {
    target = value;
}
void Add(std::int32_t& target, std::int32_t value) {
    target = Wrap(Bits(target) + Bits(value));
}
void Sub(std::int32_t& target, std::int32_t value) {
    target = Wrap(Bits(target) - Bits(value));
}
void Mul(std::int32_t& target, std::int32_t value) {
    target = Wrap(Bits(target) * Bits(value));
}
void And(std::int32_t& target, std::int32_t value) {
    target &= value;
}
void Or(std::int32_t& target, std::int32_t value) {
    target |= value;
}
void Xor(std::int32_t& target, std::int32_t value) {
    target ^= value;
}

void Div(std::int32_t& target, std::int32_t value) {
    if (value == 0) {
        LogPrint(Here(), LogType::Error, u"a script divides by 0");
    } else if (value == -1) {
        target = Wrap(0 - Bits(target));  // the smallest number has no positive twin
    } else {
        target /= value;
    }
}

using Operator = void (*)(std::int32_t& target, std::int32_t value);

template <Operator Apply>
HRESULT Change(ScriptCall& call, std::int32_t& target, std::int32_t value) {
    Apply(target, value);
    return call.Next();
}

/// "rv" chooses the operand, from 1 on; without such an operand the target stays.
template <Operator Apply>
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
        value = Wrap(on ? Bits(value) | Mask(bit) : Bits(value) & ~Mask(bit));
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
HRESULT PutBits(ScriptCall& call, std::int32_t size, VariableArray variables, NumberList bits) {
    BitArray array(variables, size);
    if (!array.Covers(bits.Get())) {
        return LogFail(E_FAIL);
    }
    for (const std::int32_t bit : bits.Get()) {
        array.Put(bit, On);
    }
    return call.Next();
}

/// "rv" takes the value when the test holds.
template <bool All>
HRESULT TestBits(ScriptCall& call, std::int32_t size, std::int32_t value, VariableArray variables, NumberList bits) {
    const BitArray array(variables, size);
    if (!array.Covers(bits.Get())) {
        return LogFail(E_FAIL);
    }
    const auto isSet = [&](std::int32_t bit) { return array.Test(bit); };
    const bool holds = All ? std::ranges::all_of(bits.Get(), isSet) : std::ranges::any_of(bits.Get(), isSet);
    const HRESULT hr = holds ? ScenarioSetResult(value) : S_OK;
    return Failed(hr) ? hr : call.Next();
}

/// "rv" becomes a random number below n.
HRESULT Random(ScriptCall& call, std::int32_t n) {
    const HRESULT hr = ScenarioSetResult(n == 0 ? 0 : CrtRand() % n);
    return Failed(hr) ? hr : call.Next();
}

constexpr ScriptCommand Commands[] = {
    Command<Change<Set>>(33, "set"),
    Command<Change<Add>>(34, "add"),
    Command<Change<Sub>>(35, "subtract"),
    Command<Change<Mul>>(36, "multiply"),
    Command<Change<Div>>(37, "divide"),
    Command<Change<And>>(38, "and"),
    Command<Change<Or>>(39, "or"),
    Command<Change<Xor>>(40, "xor"),
    Command<ChangeByRv<Set>>(41, "set-by-rv"),
    Command<ChangeByRv<Add>>(42, "add-by-rv"),
    Command<ChangeByRv<Sub>>(43, "subtract-by-rv"),
    Command<ChangeByRv<Mul>>(44, "multiply-by-rv"),
    Command<ChangeByRv<Div>>(45, "divide-by-rv"),
    Command<ChangeByRv<And>>(46, "and-by-rv"),
    Command<ChangeByRv<Or>>(47, "or-by-rv"),
    Command<ChangeByRv<Xor>>(48, "xor-by-rv"),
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
