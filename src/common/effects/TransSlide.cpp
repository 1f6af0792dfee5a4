#include "ScreenCopies.h"
#include "TransitionWork.h"
#include "directgraphics/ScreenCopy.h"
#include "window/GameWindow.h"

namespace {

class CTWork_Trans_Slide final : public CTWork_TransitionBase {
public:
    HRESULT Start(std::uint32_t duration, std::uint32_t direction, bool in) {
        m_outside = Directions[direction % Directions.size()];
        m_in = in;
        return CTWork_TransitionBase::Start(duration);
    }

private:
    static constexpr std::int32_t W = GameWindow::ClientWidth;
    static constexpr std::int32_t H = GameWindow::ClientHeight;
    static constexpr std::array<POINT, 8> Directions{
        {{0, -H}, {W, -H}, {W, 0}, {W, H}, {0, H}, {-W, H}, {-W, 0}, {-W, -H}}};

    void DrawPicture() override {
        const auto part = static_cast<std::int32_t>(GetElapsed() * 65536 / GetDuration());
        const POINT moved{part * m_outside.x >> 16, part * m_outside.y >> 16};
        if (!m_in) {
            DrawScreenPicture(GetOldScreen(), moved);
        } else if (Succeeded(CopyScreen())) {
            DrawScreenPicture(GetOldScreen());
            DrawScreenPicture(*TheScreenCopyTexture, {m_outside.x - moved.x, m_outside.y - moved.y});
        }
    }

    POINT m_outside;  // a place where a picture is just out of sight
    bool m_in = false;
};

}  // namespace

HRESULT TransSlideInStart(const STransition& transition, std::uint32_t direction) {
    return TransitionStart<CTWork_Trans_Slide>(transition, 1, direction, true);
}

HRESULT TransSlideOutStart(const STransition& transition, std::uint32_t direction) {
    return TransitionStart<CTWork_Trans_Slide>(transition, 1, direction, false);
}
