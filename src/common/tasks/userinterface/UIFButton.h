#pragma once

#include "userinterface/UIFItem.h"

namespace GsUIF {

struct SButtonOptions {
    bool pressOnHold = false;  ///< Moving onto it with the mouse button held presses it.
    bool rightButton = false;  ///< The right mouse button works, too.
};

/// A push button. It draws nothing; its parent hears what happens.
class CButtonForm : public IItemHandler {
public:
    explicit CButtonForm(const SButtonOptions& options) : m_options(options) {}

    void OnKey(CItem& item, const SItemKeys& keys) override;
    void OnMouse(CItem& item, POINT position, bool inside) override;
    bool OnFocusLost(CItem& item, CItem* next) override;
    bool OnFocusGained(CItem& item, CItem* previous, bool byMouse) override;

private:
    enum class State { Idle, Focused, Pressed, PressedOutside };

    /// False when the keys are none of its business.
    bool KeyFocused(CItem& item, const SItemKeys& keys);
    void KeyPressed(CItem& item, const SItemKeys& keys);
    std::uint64_t MouseButtons() const;

    const SButtonOptions m_options;
    State m_state = State::Idle;
};

}  // namespace GsUIF
