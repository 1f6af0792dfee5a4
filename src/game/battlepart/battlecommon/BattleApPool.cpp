#include "battlecommon/BattleApPool.h"

#include <algorithm>
#include <numeric>

#include "app/Log.h"

void CBattleApPool::StartTurn() {
    for (const SReservation& reservation : m_reservations) {
        m_total -= reservation.confirmed ? reservation.amount : 0;
    }
    m_reservations.clear();
    m_total = std::min(std::max(m_total, 0) + TurnGain, MaxPoints);
}

std::int32_t CBattleApPool::GetFree() const {
    return std::accumulate(m_reservations.begin(), m_reservations.end(), m_total,
                           [](std::int32_t free, const SReservation& each) { return free - each.amount; });
}

HRESULT CBattleApPool::Reserve(std::int32_t amount, const CBattleChar* owner) {
    if (GetFree() < amount) {
        return S_FALSE;
    }
    if (m_reservations.size() == MaxReservations) {
        return LogFail(E_FAIL);
    }
    m_reservations.push_back({.amount = amount, .owner = owner, .confirmed = owner == nullptr});
    return S_OK;
}

void CBattleApPool::Confirm(const CBattleChar* owner) {
    const auto found = std::ranges::find(m_reservations, owner, &SReservation::owner);
    if (found != m_reservations.end()) {
        found->confirmed = true;
    }
}

void CBattleApPool::Cancel(const CBattleChar* owner) {
    const auto found = std::ranges::find(m_reservations, owner, &SReservation::owner);
    if (found != m_reservations.end()) {
        m_reservations.erase(found);
    }
}

CBattleApPool::SFound CBattleApPool::Find(const CBattleChar* owner, bool unconfirmedOnly) const {
    SFound found;
    for (const SReservation& reservation : m_reservations) {
        if (reservation.owner == owner) {
            found.amount = reservation.amount;
            return found;
        }
        found.before += unconfirmedOnly && reservation.confirmed ? 0 : reservation.amount;
    }
    return {};
}

const CBattleApPool::SReservation* CBattleApPool::GetAt(std::int32_t point) const {
    for (const SReservation& reservation : m_reservations) {
        if (point >= 0 && point < reservation.amount) {
            return &reservation;
        }
        point -= reservation.amount;
    }
    return nullptr;
}
