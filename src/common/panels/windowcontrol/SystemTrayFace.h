// What the player sees of the system buttons.
#pragma once

#include <cstdint>
#include <span>

#include "directgraphics/GsSprite.h"
#include "userinterface/UIFItem.h"
#include "window/GameWindow.h"
#include "windowcontrol/PolyWindow.h"
#include "windowcontrol/SystemTrayArt.h"

/// In the order in which the art holds them.
enum class TrayLook : std::uint8_t { AtRest, Focused, Pressed, Unusable };

struct STrayButtonLook {
    bool isDrawn = true;
    TrayLook look = TrayLook::AtRest;
    bool isDim = false;
};

class CSystemTrayFace {
public:
    static constexpr POINT Place{0, GameWindow::ClientHeight - SystemTrayArt::Tray.cy};

    /// E_NOT_INITIALISED without the art.
    HRESULT Init();
    /// The buttons in the order of the art. `focus` may be null.
    void Draw(std::uint8_t alpha, std::span<const STrayButtonLook> buttons, const GsUIF::CItem* focus);

private:
    void DrawButtons(std::uint32_t alpha, std::span<const STrayButtonLook> buttons);
    void DrawFocus(std::uint8_t alpha, const GsUIF::CItem& focus);

    CGsSprite m_sprite;
    CPolyWindow m_ground, m_trim, m_wideFocus, m_smallFocus;
};
