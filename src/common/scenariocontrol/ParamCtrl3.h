// The decoded arguments of one command, for as long as its handler runs.
#pragma once

#include "scenariocontrol/ParamAccess3.h"

class CParamCtrl3 {
public:
    explicit CParamCtrl3(CParamAccess3& access) : m_access(access) {}

    HRESULT ParamSetup(std::size_t n) { return m_access.ParamSetup(m_items, n); }

    std::size_t Count() const { return m_items.size(); }
    std::optional<std::int32_t> GetInt(std::size_t i) const;
    const std::string* GetString(std::size_t i) const;  ///< Null when argument i is no text or not there.
    std::int32_t* GetValuePtr(std::size_t i);           ///< Null when argument i names no place for a value.
    std::span<std::int32_t> GetValues(std::size_t i, std::size_t count);

private:
    CParamAccess3& m_access;
    SParamStackFactor m_items;
};
