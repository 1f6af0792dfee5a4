#include "directgraphics/VideoMemRes.h"

#include "directgraphics/Graphics.h"

void CVideoMemRes::LeaveRegistry() {
    if (m_owner) {
        m_owner->Unregister(*this);
    }
}
