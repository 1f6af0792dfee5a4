#pragma once

#include <utility>

#include "userinterface/UIFControl.h"

namespace GsUIF {

/// The input layer of a dialog or screen, which goes with it. Items that are created meanwhile lie in it.
class CInputLayer {
public:
    CInputLayer() = default;
    ~CInputLayer() { Pop(); }
    CInputLayer(const CInputLayer&) = delete;
    CInputLayer& operator=(const CInputLayer&) = delete;

    /// Once; the token is that of who holds the input for himself, else 0.
    bool Push(OwnerToken owner = 0) {
        m_owner = owner;
        m_isPushed = TheUIControl.PushInputLayer(owner);
        return m_isPushed;
    }
    /// Who follows in the same frame pushes his own: don't leave this to the destructor then.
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
