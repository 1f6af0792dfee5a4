#include "userinterface/ButtonLook.h"

namespace GsUIF {

std::optional<ButtonLook> ButtonLookAfter(ItemEvent event) {
    switch (event) {
        case ItemEvent::FocusByMouse:
        case ItemEvent::FocusByKeys:
        case ItemEvent::Clicked:
        case ItemEvent::Decided:
            return ButtonLook::Focused;
        case ItemEvent::Pressed:
            return ButtonLook::Pressed;
        case ItemEvent::DraggedOff:
        case ItemEvent::FocusLost:
            return ButtonLook::Normal;
        default:
            return std::nullopt;
    }
}

}  // namespace GsUIF
