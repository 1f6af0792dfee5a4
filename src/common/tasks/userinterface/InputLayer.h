#pragma once

#include <utility>

#include "userinterface/UIFControl.h"

namespace GsUIF {

/// An input layer (see CControl::PushInputLayer) that a dialog or screen owns. Items that are created while it is
/// pushed lie in it.
class CInputLayer {
public:
    CInputLayer() = default;
    ~CInputLayer() { Pop(); }
    CInputLayer(const CInputLayer&) = delete;
    CInputLayer& operator=(const CInputLayer&) = delete;

    /// Call it once. `owner` is the token of CControl::AcquireOwner, or 0 without one.
    bool Push(OwnerToken owner = 0) {
        m_owner = owner;
        m_isPushed = TheUIControl.PushInputLayer(owner);
        return m_isPushed;
    }
    /// Call it yourself when another screen may push its layer in the same frame: if this one were popped after that,
    /// by the destructor, the new screen's items would be deaf.
    void Pop() {
        if (std::exchange(m_isPushed, false)) {
            TheUIControl.PopInputLayer(m_owner);
        }
    }

private:
    OwnerToken m_owner = 0;
    bool m_isPushed = false;
};

}  // namespace GsUIF
