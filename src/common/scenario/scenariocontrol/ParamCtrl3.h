// The arguments of the current command, by their index.
#pragma once

#include "scenariocontrol/ParamAccess3.h"

class CParamCtrl3 {
public:
    explicit CParamCtrl3(CParamAccess3& access) : m_access(access) {}

    HRESULT ParamSetup(std::size_t n) { return m_access.ParamSetup(m_access.arguments, n); }
    std::size_t Count() const { return m_access.arguments.size(); }

    /// Null for one that is not there.
    const SParamItem* GetItem(std::size_t i) const { return i < Count() ? &m_access.arguments[i] : nullptr; }
    // Nothing for an argument of another kind or one that is not there.
    std::optional<std::int32_t> GetInt(std::size_t i) const {
        return i < Count() ? m_access.GetInt(m_access.arguments[i]) : std::nullopt;
    }
    const std::string* GetString(std::size_t i) const {
        return i < Count() ? m_access.GetString(m_access.arguments[i]) : nullptr;
    }
    std::int32_t* GetValuePtr(std::size_t i) const {
        return i < Count() ? m_access.GetValuePtr(m_access.arguments[i]) : nullptr;
    }
    std::span<std::int32_t> GetValues(std::size_t i) const {
        return i < Count() ? m_access.GetValues(m_access.arguments[i]) : std::span<std::int32_t>();
    }

private:
    CParamAccess3& m_access;
};
