#include "ScreenCopies.h"
#include "TransitionWork.h"
#include "directgraphics/ScreenCopy.h"
#include "window/GameWindow.h"

namespace {

constexpr std::int32_t Width = GameWindow::ClientWidth;
constexpr std::int32_t Height = GameWindow::ClientHeight;

class CTWork_Trans_Scroll final : public CTWork_TransitionBase {
public:
    HRESULT Start(std::uint32_t duration, std::uint32_t direction, std::uint32_t distance) {
        m_direction = Directions[direction % Directions.size()];
        m_distance = std::min<std::uint32_t>(distance, m_direction.x != 0 ? Width : Height);
        return CTWork_TransitionBase::Start(duration);
    }

private:
    static constexpr std::array<POINT, 4> Directions{{{0, -1}, {1, 0}, {0, 1}, {-1, 0}}};

    void DrawPicture() override {
        const std::int64_t part = GetElapsed() * 65536 / GetDuration();
        const auto moved = static_cast<std::int32_t>(part * m_distance >> 16);
        const auto [x, y] = m_direction;
        if (Succeeded(CopyScreen())) {
            DrawScreenPicture(*TheScreenCopyTexture, {x * (moved - Width), y * (moved - Height)});
            DrawScreenPicture(GetOldScreen(), {x * moved, y * moved});
        }
    }

    POINT m_direction;
    std::uint32_t m_distance = 0;
};

}  // namespace

HRESULT TransScrollStart(const STransition& transition, std::uint32_t direction, std::uint32_t distance) {
    return TransitionStart<CTWork_Trans_Scroll>(transition, 1, direction, distance);
}
