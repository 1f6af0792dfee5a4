#include "windowcontrol/GcBaseWindow.h"

#include <algorithm>

#include "app/Log.h"

namespace {

constexpr std::uint32_t LongestMove = 30000;
constexpr std::uint16_t Opaque = 255;

}  // namespace

HRESULT CGcBaseWindowB::Create(const CTexture& texture, const SPolyWindowSkin& frame,
                               const SPolyWindowSkin* secondFrame) {
    const std::array skins{&frame, secondFrame};
    for (Frame& each : m_frames) {
        each.exists = false;
    }
    for (std::size_t n = 0; n < m_frames.size(); ++n) {
        if (!skins[n]) {
            continue;
        }
        SPolyWindowSkin skin = *skins[n];
        skin.texture = &texture;
        TRY(LogHr(m_frames[n].window.SetSkin(skin)));
        m_frames[n].exists = true;
    }
    m_moveTime = DefaultMoveTime;
    m_target = {};
    EndMove();
    ApplyLayout();
    return S_OK;
}

void CGcBaseWindowB::SetMoveTime(std::uint32_t milliseconds) {
    m_moveTime = std::clamp<std::uint32_t>(milliseconds, 1, LongestMove);
}

void CGcBaseWindowB::MoveTo(POINT position, SIZE size, std::uint16_t opacity) {
    EndMove();
    m_target = {position, size, std::min(opacity, Opaque)};
    if (m_target != m_start) {
        m_progress.Set({1, 1}, {1, 1}, m_moveTime);
    }
    ApplyLayout();
}

void CGcBaseWindowB::MoveToRect(const RECT& rect, std::uint16_t opacity) {
    MoveTo({rect.left, rect.top}, {rect.Width(), rect.Height()}, opacity);
}

void CGcBaseWindowB::SetPosition(POINT position) {
    EndMove();
    m_start.position = m_target.position = position;
    ApplyLayout();
}

void CGcBaseWindowB::SetSize(SIZE size) {
    EndMove();
    m_start.size = m_target.size = size;
    ApplyLayout();
}

void CGcBaseWindowB::SetOpacity(std::uint16_t opacity) {
    EndMove();
    m_start.opacity = m_target.opacity = std::min(opacity, Opaque);
    ApplyLayout();
}

void CGcBaseWindowB::Update(std::uint32_t elapsed) {
    if (IsMoving()) {
        m_progress.Update(elapsed);
        ApplyLayout();
    }
}

SGcWindowLayout CGcBaseWindowB::GetLayout() const {
    const auto between = [part = m_progress.GetCurrent().a](std::int32_t from, std::int32_t to) {
        return from + static_cast<std::int32_t>(part * static_cast<float>(to - from));
    };
    return {{between(m_start.position.x, m_target.position.x), between(m_start.position.y, m_target.position.y)},
            {between(m_start.size.cx, m_target.size.cx), between(m_start.size.cy, m_target.size.cy)},
            between(m_start.opacity, m_target.opacity)};
}

void CGcBaseWindowB::EndMove() {
    m_start = m_target;
    m_progress.SetCurrent({});
    m_progress.Stop();
}

void CGcBaseWindowB::ApplyLayout() {
    const SGcWindowLayout layout = GetLayout();
    for (Frame& frame : m_frames) {
        frame.window.SetPosition(layout.position);
        frame.window.SetSize(layout.size);
        frame.window.SetAlpha(static_cast<std::uint8_t>(layout.opacity));
    }
}

HRESULT CGcBaseWindowB::Draw(Frame& frame, CGraphics& graphics) {
    const SIZE size = frame.window.GetSize();
    if (!frame.exists || size.cx <= 0 || size.cy <= 0) {
        return S_OK;
    }
    TRY(LogHr(frame.window.Draw(graphics)));
    return S_OK;
}
