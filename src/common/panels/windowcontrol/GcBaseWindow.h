// What the windows of the status menu and the shop have in common.
#pragma once

#include <array>
#include <cstdint>

#include "windowcontrol/GcWindowMotion.h"
#include "windowcontrol/PolyWindow.h"

struct SGcWindowLayout {
    POINT position;
    SIZE size;
    std::int32_t opacity = 0;
    bool operator==(const SGcWindowLayout&) const = default;
};

/// One or two frames that move, resize and fade together, always in the same time.
class CGcBaseWindowB {
public:
    virtual ~CGcBaseWindowB() = default;

    /// The frames are cut from the texture, which must outlive the window. It starts without size and transparent.
    HRESULT Create(const CTexture& texture, const SPolyWindowSkin& frame, const SPolyWindowSkin* secondFrame = nullptr);

    // How far each frame stays inside the window.
    void SetFrameArea(const RECT& insets) { m_frames[0].window.SetInsets(insets); }
    void SetFrameArea2(const RECT& insets) { m_frames[1].window.SetInsets(insets); }

    /// Clamped to 1 to 30000 ms.
    void SetMoveTime(std::uint32_t milliseconds);
    /// A move that is still running jumps to its end first. Opacity above 255 counts as 255.
    void MoveTo(POINT position, SIZE size, std::uint16_t opacity);
    void MoveToRect(const RECT& rect, std::uint16_t opacity);
    // At once; a running move jumps to its end.
    void SetPosition(POINT position);
    void SetSize(SIZE size);
    void SetOpacity(std::uint16_t opacity);

    void Update(std::uint32_t elapsed);
    bool IsMoving() const { return m_progress.IsMoving(); }
    SGcWindowLayout GetLayout() const;

    HRESULT DrawFrame(CGraphics& graphics) { return Draw(m_frames[0], graphics); }
    HRESULT DrawFrame2(CGraphics& graphics) { return Draw(m_frames[1], graphics); }

private:
    struct Frame {
        CPolyWindow window;
        bool exists = false;
    };

    static HRESULT Draw(Frame& frame, CGraphics& graphics);
    void EndMove();
    void ApplyLayout();

    std::array<Frame, 2> m_frames;
    SGcWindowLayout m_start;
    SGcWindowLayout m_target;
    CGcWindowMotion m_progress;  ///< From 0 at the start to 1 at the target.
    std::uint32_t m_moveTime = DefaultMoveTime;

    static constexpr std::uint32_t DefaultMoveTime = 100;
};
