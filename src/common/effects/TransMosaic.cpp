#include "ScreenCopies.h"
#include "TransitionWork.h"
#include "directgraphics/DrawQuad.h"
#include "directgraphics/Graphics.h"
#include "directgraphics/ScreenCopy.h"
#include "window/GameWindow.h"

namespace {

/// The blocks of the old screen grow, those of the new one shrink.
class CTWork_Trans_Mosaic final : public CTWork_TransitionBase {
    void DrawPicture() override {
        if (GetElapsed() < GetDuration() / 2) {
            DrawScreenPicture(GetOldScreen());
        }
        const std::int32_t block = GetBlock();
        const auto scale = static_cast<float>(block);
        if (block <= 1 || Failed(CopyScreen())) {
            return;
        }
        // Blocks that the screen's edge cuts may be missing from the small copy. Copies that are drawn before it, one
        // pixel further right or down, fill them with what their neighbours show.
        for (const POINT place : {POINT{1, 1}, POINT{1, 0}, POINT{0, 1}, POINT{}}) {
            DrawCopy(place, GameWindow::ClientRect, 1 / scale);
        }
        if (Succeeded(CopyScreen())) {
            DrawCopy({}, {0, 0, GameWindow::ClientWidth / block + 1, GameWindow::ClientHeight / block + 1}, scale);
        }
    }

    std::int32_t GetBlock() const {
        constexpr float LargestBlock = 100;
        const float part = GetPart();
        const float size = GetElapsed() < GetDuration() / 2 ? 2 * part : 2 * (1 - part);
        return std::max(static_cast<std::int32_t>(LargestBlock * size * size * size), 1);
    }

    static void DrawCopy(POINT place, const RECT& source, float scale) {
        MayFail(GsDrawTexture(TheGraphics, std::nullopt, place.x, place.y, TheScreenCopyTexture.get(), source,
                              {.scaleX = scale, .scaleY = scale}));
    }
};

}  // namespace

HRESULT TransMosaicStart(const STransition& transition) {
    return TransitionStart<CTWork_Trans_Mosaic>(transition, 10);
}
