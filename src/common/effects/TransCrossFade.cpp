#include "TransitionWork.h"

namespace {

class CTWork_Trans_CrossFade final : public CTWork_TransitionBase {
    void DrawPicture() override {
        DrawScreenPicture(GetOldScreen(), {}, static_cast<std::uint16_t>(256 - GetElapsed() * 256 / GetDuration()));
    }
};

}  // namespace

HRESULT TransCrossFadeStart(const STransition& transition) {
    return TransitionStart<CTWork_Trans_CrossFade>(transition, 1);
}
