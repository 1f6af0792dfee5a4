#pragma once

#include <cstdint>
#include <optional>

namespace GsUIF {

/// The place in a menu page to which the focus returns.
class CItemFocus {
public:
    void Set(std::uint16_t index) {
        if (!m_locked) {
            m_index = index;
        }
    }
    void Reset() {
        if (!m_locked) {
            m_index.reset();
        }
    }
    std::optional<std::uint16_t> Get() const { return m_index; }
    void Lock(bool lock) { m_locked = lock; }

private:
    std::optional<std::uint16_t> m_index;
    bool m_locked = false;
};

}  // namespace GsUIF
