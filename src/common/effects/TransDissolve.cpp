#include "ScreenCopies.h"
#include "TransitionWork.h"
#include "directgraphics/ScreenCopy.h"

namespace {

class CTWork_Trans_Dissolve final : public CTWork_TransitionBase {
    void DrawPicture() override {
        const std::uint32_t elapsed = GetElapsed();
        const std::uint32_t half = GetDuration() / 2;
        if (elapsed >= half) {
            const std::uint32_t gone = (elapsed - half) * 255 / (GetDuration() - half);
            DrawScreenPicture(GetOldScreen(), {}, static_cast<std::uint16_t>(255 - gone), GsBlendAdd);
        } else if (Succeeded(CopyScreen())) {
            DrawScreenPicture(GetOldScreen());
            DrawScreenPicture(*TheScreenCopyTexture, {}, static_cast<std::uint16_t>(elapsed * 256 / half), GsBlendAdd);
        }
    }
};

}  // namespace

HRESULT TransDissolveStart(const STransition& transition) {
    return TransitionStart<CTWork_Trans_Dissolve>(transition, 1);
}
