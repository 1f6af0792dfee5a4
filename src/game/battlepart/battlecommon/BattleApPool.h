// The Active Points of one side. What characters plan to do is reserved, and paid when the next turn starts.
#pragma once

#include <cstdint>
#include <vector>

#include "base/Result.h"

class CBattleChar;

class CBattleApPool {
public:
    static constexpr std::int32_t TurnGain = 4;
    static constexpr std::int32_t MaxPoints = 5;
    static constexpr std::size_t MaxReservations = 5;

    struct SReservation {
        std::int32_t amount = 0;
        const CBattleChar* owner = nullptr;  ///< Null for a change of the line-up.
        bool confirmed = false;              ///< Only what is confirmed is paid.
    };

    void Clear() { *this = {}; }
    void StartTurn();

    std::int32_t GetTotal() const { return m_total; }
    std::int32_t GetFree() const;

    /// S_FALSE when too few points are free; E_FAIL for a sixth reservation. Without an owner it is confirmed.
    HRESULT Reserve(std::int32_t amount, const CBattleChar* owner);
    void Confirm(const CBattleChar* owner);
    void Cancel(const CBattleChar* owner);  ///< The first one of the owner.

    struct SFound {
        std::int32_t before = 0;  ///< Points reserved before it.
        std::int32_t amount = 0;
    };
    /// Zeros when there is none.
    SFound Find(const CBattleChar* owner, bool unconfirmedOnly) const;
    /// The reservation to which a point belongs, counted from 0; null beyond.
    const SReservation* GetAt(std::int32_t point) const;

private:
    std::int32_t m_total = 0;
    std::vector<SReservation> m_reservations;  // in the order in which they were made
};
